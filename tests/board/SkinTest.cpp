#include "board/Dice.h"
#include "board/DiceSkin.h"
#include "board/PlayerComponent.h"
#include "config/ConfigurationController.h"
#include "engine/Animator.h"
#include "engine/Image.h"
#include "profile/ProfilePicComponent.h"
#include "session/GamePlayer.h"
#include "support/Stage.h"

namespace {

class SkinTest : public Stage {
 protected:
  SkinTest() { ConfigurationController::Instance().PreloadConfigurations(); }
  std::string Faces() const { return seat.GetInChildren<engine::MeshView>()->GetSprite().Name(); }

  engine::Entity& seat = *Make(R"(<include template="board/Seat"/>)");
};

TEST_F(SkinTest, ASeatShowsTheDiceAndTheFrameOfItsPlayer) {
  GamePlayer player;
  player.QuestAssetUsed = {{"dice", "5"}, {"frame", "3"}};
  auto sit = [&] {
    seat.Get<PlayerComponent>()->SetDiceId(player);
    seat.Get<PlayerComponent>()->ProfilePicComponent->SetInventoryFrameId(player);
  };
  sit();
  EXPECT_EQ(Faces(), "bundles/diceroyal/faces");
  EXPECT_TRUE(seat.Find("Picture/Frame")->IsActive());
  EXPECT_FALSE(seat.Find("Picture/Rim")->IsActive());

  player.QuestAssetUsed = {{"dice", "of a newer catalogue"}, {"frame", "too"}};
  sit();
  EXPECT_EQ(Faces(), "bundles/diceclassic/faces");
  seat.Find("Die")->SetActive(true);
  Frame();
  EXPECT_EQ(seat.Find("Die")->GetInChildren<Dice>()->DiceId(), "of a newer catalogue");  // its sound is still used
  EXPECT_FALSE(seat.Find("Picture/Frame")->IsActive());
  EXPECT_TRUE(seat.Find("Picture/Rim")->IsActive());
}

TEST_F(SkinTest, ADoubleMakesADieShine) {
  seat.Find("Die")->SetActive(true);
  seat.Get<PlayerComponent>()->SetDiceSkin("10");
  const engine::Ref<DiceSkin> die = seat.Find("Die")->GetInChildren<DiceSkin>();
  die->PlayAnimation(6, false, true);
  EXPECT_FALSE(die->entity().GetInChildren<engine::Animator>());
  for (int time = 0; time < 2; ++time) {
    die->PlayAnimation(2, true, true);
    Frame(2);
    EXPECT_EQ(die->entity().GetInChildren<engine::Animator>()->State(), "Shine");
    Step(1);
    EXPECT_EQ(die->entity().GetInChildren<engine::Animator>()->State(), "Still");
  }
  seat.Get<PlayerComponent>()->SetDiceSkin("2");
  Frame();
  die->PlayAnimation(2, true, true);
  EXPECT_FALSE(die->entity().GetInChildren<engine::Animator>());
}

}  // namespace
