#pragma once
// A player's corner where time counts: his score, his rank, and the sword that a capture sends to him.

#include "board/DaruBase.h"
#include "board/Side.h"

// A place from 1 to 4 that rolls over when it changes; 0 shows none.
class Rank : public engine::Component {
 public:
  void RankAnimation(int newRank, int playerIndex);  // the player's index, for who wears a crown
  void SetRankWithoutAnimation(int newRank);
  void Reset() { SetRankWithoutAnimation(0); }
  void ResetText();
  bool IsRankChanging = false;  // the number has begun to roll; whoever plays the sound clears it

 protected:
  void OnCreate() override;
  void OnStart() override { ResetText(); }

 private:
  using Slot = engine::Ref<engine::Entity>;
  void Roll(const Slot& from, const engine::Vec2& leaveTo, int newRank);

  Slot UppeText, MiddleText, LowerText;
  engine::Vec2 upPos_, midPos_, lwPos_;
  int currentRank_ = 0;

  FIELDS(UppeText, MiddleText, LowerText)
};

class RushBase : public DaruBase {
 public:
  engine::Ref<Rank> GetRank() const;
  virtual void RankUpdateAnimation(int rank, int playerIndex);
  void ScoreIncrementAnimation(int score, engine::Callback<> onComplete);
  void SetScoreWithoutAnimation(int score);
  // A sword flies from there to the base.
  void KillSwordAnim(const engine::Vec3& from) override;

  void UpdateColor(const engine::Color& color) override;
  void Reset() override;
  void ShowPlayerInfo() override;
  void ShowPlayerInfoOffline(bool computerMode) override;
  void HidePlayerInfo() override;
  void OnPlayerLeft() override {}

 protected:
  virtual engine::Sprite BannerFor(Side side) const;
  void ShowScore(bool shown);

  engine::Ref<engine::SpriteView> bannerSprite;
  float swordAnimationDuration = 0.6f;

 private:
  using Object = engine::Ref<engine::Entity>;
  engine::Ref<engine::Label> ScoreText() const;

  Object ScoreObj, RankObj, SwordObject, ScoreBg;
  engine::Template swordTemplate_;
  engine::Sprite RedBanner, GreenBanner, BlueBanner, YellowBanner;
  float LeftmostTilePosition = -5.69f, RightmostTilePosition = 5.69f;

  FIELDS(bannerSprite, swordAnimationDuration, ScoreObj, RankObj, SwordObject, ScoreBg, swordTemplate_, RedBanner,
         GreenBanner, BlueBanner, YellowBanner, LeftmostTilePosition, RightmostTilePosition)
};

// With two dice the leader wears a crown instead of a number.
class ParchisiRushBase : public RushBase {
 public:
  ParchisiRushBase() { swordAnimationDuration = 0.5f; }
  void ShowRankCrown();
  void HideRankCrown();

  void ShowPlayerInfo() override;
  void ShowPlayerInfoOffline(bool computerMode) override;
  void HidePlayerInfo() override;

 protected:
  engine::Sprite BannerFor(Side side) const override;

 private:
  engine::Ref<engine::Entity> RankCrown;

  FIELDS(RankCrown)
};
