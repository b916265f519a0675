#include "session/PreGameCard.h"

#include "engine/Label.h"
#include "foundation/Numbers.h"
#include "foundation/Texts.h"
#include "localisation/QJLanguageSupport.h"
#include "profile/Flag.h"
#include "profile/ProfilePicComponent.h"
#include "session/GameController.h"
#include "session/ResultCard.h"

bool IsMe(const GamePlayer& player) { return &player == TheGame().Me(); }

void PreGameCard::ShowPlayer(const GamePlayer& player, bool withBet) {
  constexpr int kNameLength = 8;
  Player->SetActive(true);
  Name->SetRich(false);
  if (IsMe(player))
    Write(*Name, "YOU_TOKEN");
  else
    Name->SetText(Utils::TruncateString(player.Name, kNameLength, ".."));

  ProfilePicObj->SetProfilePicture(player.Snuid, player.SnAvt, player.ProfilePicURL);
  WearColor(*ProfilePicObj, player.Index);
  Flag->SetFlag(player.CountryCode);
  Coinlayer->SetActive(withBet);
  CoinAmount->SetText(Utils::GetLocaleNumber(TheGame().BetAmount, {.compressToK = true, .maxDecimalPoints = 1}));
}
