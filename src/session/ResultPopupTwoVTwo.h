#pragma once
// How a game of two teams has ended.

#include <string>

#include "lobby/PopupBase.h"

struct PlayerEndMeta;
struct WinMeta;
class ProfilePicComponent;
namespace engine {
class Label;
}  // namespace engine

// Both pairs. The local player stands on the left of his.
class ResultCardTwoVTwo : public engine::Component {
 public:
  void SetWinTeamProfile(const PlayerEndMeta& left, const PlayerEndMeta& right);
  void SetLoseTeamProfile(const PlayerEndMeta& left, const PlayerEndMeta& right);
  void RushLayer(bool isRush);
  void SetRushScore(int winScore, int loseScore);

 private:
  using Picture = engine::Ref<ProfilePicComponent>;
  using Text = engine::Ref<engine::Label>;

  Picture WinTeamLeft, WinTeamRight, LoseTeamLeft, LoseTeamRight;
  Text WinTeamLeftName, WinTeamRightName, LoseTeamLeftName, LoseTeamRighNamet;
  Text LeftWinAmount, RightWinAmount, WinTeamRushScore, LoseTeamRushScore;
  engine::Ref<engine::Entity> WinTeamRushLayer, LoseTeamRushLayer;

  FIELDS(WinTeamLeft, WinTeamRight, LoseTeamLeft, LoseTeamRight, WinTeamLeftName, WinTeamRightName, LoseTeamLeftName,
         LoseTeamRighNamet, LeftWinAmount, RightWinAmount, WinTeamRushScore, LoseTeamRushScore, WinTeamRushLayer,
         LoseTeamRushLayer)
};

class ResultPopupTwoVTwo : public PopupBase {
 public:
  void SetResults(const WinMeta& results, bool justToRefresh);
  void LobbyButton();
  void NextButton();

 private:
  engine::Ref<ResultCardTwoVTwo> resultCardTwoVTwo_;
  engine::Ref<engine::Entity> WinnerLayer, ResultLayer;  // the title for winners, and that for others
  engine::Ref<engine::Button> Nextbutton, Spectatebutton, Rematchbutton;

  OPERATIONS(LobbyButton, NextButton)
  FIELDS(resultCardTwoVTwo_, WinnerLayer, ResultLayer, Nextbutton, Spectatebutton, Rematchbutton)
};
