#include "session/ResultPopupTwoVTwo.h"

#include "actions/ActionController.h"
#include "actions/PreGameSteps.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "foundation/Numbers.h"
#include "foundation/SoundManager.h"
#include "lobby/ProfilePicComponent.h"
#include "localisation/QJLanguageSupport.h"
#include "session/GameController.h"
#include "session/ResultCard.h"
#include "startup/UserController.h"

COMPONENT(ResultCardTwoVTwo)
COMPONENT(ResultPopupTwoVTwo)

namespace {

GameController& Session() { return GameController::Instance(); }
void Click() { SoundManager::Instance().PlaySound(SOUNDS::CLICK_1, SOUNDPOOL::COMMON); }

bool IsMine(const PlayerEndMeta& player) {
  const UserModel* user = UserController::GetCurrentUser();
  return user && user->Pid == player.UserId;
}

void Show(const PlayerEndMeta& player, ProfilePicComponent& picture, engine::Label& name) {
  picture.ResetUI();
  picture.SetProfilePicture(player.Snuid, player.SnAvatarId);
  WearColor(picture, player.Index);
  name.SetRich(false);
  if (IsMine(player))
    QJLanguageSupport::Of(name).UpdateTokenAndRefresh("YOU_TOKEN");
  else
    name.SetText(player.Name);
}

}  // namespace

void ResultCardTwoVTwo::SetWinTeamProfile(const PlayerEndMeta& left, const PlayerEndMeta& right) {
  if (IsMine(right)) return SetWinTeamProfile(right, left);
  Show(left, *WinTeamLeft, *WinTeamLeftName);
  Show(right, *WinTeamRight, *WinTeamRightName);
  WinTeamLeft->SetCrown();
  WinTeamRight->SetCrown();
  LeftWinAmount->SetText(Utils::GetLocaleNumber(left.Reward));
  RightWinAmount->SetText(Utils::GetLocaleNumber(right.Reward));
}

void ResultCardTwoVTwo::SetLoseTeamProfile(const PlayerEndMeta& left, const PlayerEndMeta& right) {
  if (IsMine(right)) return SetLoseTeamProfile(right, left);
  Show(left, *LoseTeamLeft, *LoseTeamLeftName);
  Show(right, *LoseTeamRight, *LoseTeamRighNamet);
  const Game* game = Session().Game();
  for (const auto& [player, picture] : {std::pair(&left, LoseTeamLeft), std::pair(&right, LoseTeamRight)}) {
    const GamePlayer* seated = game ? game->GetPlayerById(player->UserId) : nullptr;
    if (seated && !seated->IsPlayerLeave()) continue;
    picture->PlayerLeftOn();
    LoseTeamRushLayer->SetActive(false);
  }
}

void ResultCardTwoVTwo::RushLayer(bool isRush) {
  WinTeamRushLayer->SetActive(isRush);
  LoseTeamRushLayer->SetActive(isRush);
}

void ResultCardTwoVTwo::SetRushScore(int winScore, int loseScore) {
  WinTeamRushLayer->SetActive(winScore >= 0);
  LoseTeamRushLayer->SetActive(loseScore >= 0);
  WinTeamRushScore->SetText(std::to_string(winScore));
  LoseTeamRushScore->SetText(std::to_string(loseScore));
}

void ResultPopupTwoVTwo::SetResults(const WinMeta& results, bool justToRefresh) {
  ActionController::Instance().RunAction(ActionShow2v2PreGameStart::Create(false));
  std::vector<PlayerEndMeta> players = InFinishingOrder(results);
  players.resize(4);  // two pairs, also when a record is missing
  const auto mine = std::find_if(players.begin(), players.end(), IsMine);
  const bool hasWon = mine != players.end() && mine->Rank == 1;
  WinnerLayer->SetActive(hasWon);
  ResultLayer->SetActive(!hasWon);
  if (hasWon && !justToRefresh) SoundManager::Instance().PlaySound(SOUNDS::WIN_POPUP, SOUNDPOOL::COMMON);

  ResultCardTwoVTwo& card = *resultCardTwoVTwo_;
  card.RushLayer(Session().IsRush());
  if (Session().IsRush())
    card.SetRushScore(players[0].GameScore + players[1].GameScore, players[2].GameScore + players[3].GameScore);
  card.SetWinTeamProfile(players[0], players[1]);
  card.SetLoseTeamProfile(players[2], players[3]);

  const Game* game = Session().Game();
  const bool isAmongFriends = Session().IsPrivate() || (game && game->TeamPartnerType == TeamPartnerType::FRIENDS);
  Nextbutton->entity().SetActive(!isAmongFriends);
  Rematchbutton->entity().SetActive(isAmongFriends && Session().AmIHost());
  Spectatebutton->entity().SetActive(isAmongFriends && !Session().AmIHost());
  Rematchbutton->SetInteractable(false);
  Spectatebutton->SetInteractable(false);
}

void ResultPopupTwoVTwo::LobbyButton() {
  Click();
  Session().Disconnect(true, false);
}

void ResultPopupTwoVTwo::NextButton() {
  Click();
  Session().OnNextGame(false);
}
