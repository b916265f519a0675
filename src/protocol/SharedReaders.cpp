#include "protocol/SharedReaders.h"

#include "foundation/NextDice.h"
#include "foundation/QJLogger.h"
#include "foundation/Questions.h"
#include "protocol/PacketConstants.h"

using engine::Json;
namespace FID = PacketConstants::FID;

bool IsParchisiMode() {
  RuleType rules = Ask().ruleType();
  return rules == RuleType::NONE || rules == RuleType::PARCHEESI || rules == RuleType::PARCHISI_RUSH ||
         rules == RuleType::PARCHISI_SPANISH;
}

void ReadPawnPositions(const Json& pawns, PawnPositionMap& to) {
  for (const auto& [key, position] : pawns.Members())
    if (auto pawnId = WholeNumber(key)) to[*pawnId] = position.Int();
}

void ReadHighlights(const Json& highlights, PawnHighlightMap& to, MoveIndexMap* moveIndexes) {
  for (const auto& [key, pawns] : highlights.Members()) {
    int moveValue = KeyNumber(key);
    ReadValue(pawns, to[moveValue] = {});
    if (moveIndexes && pawns.Size() > 0) (*moveIndexes)[moveValue] = pawns[pawns.Size() - 1]["moveIndex"].Int();
  }
}

void CaptureMetaInfo::UpdateApplicablePawnProgressInfo(std::vector<PawnProgressInfo>& progress) const {
  std::optional<int> position = Ask().pawnPosition(UserIndex, PawnId);
  if (!position) return;
  for (PawnProgressInfo& move : progress) {
    if (move.FinalPos != *position) continue;
    move.HasCaptured = true;
    return;
  }
}

void ReadMovements(const Json& data, std::vector<PawnProgressInfo>& progress, std::vector<CaptureMetaInfo>& captures) {
  ReadAlways(data, {{FID::PROGRESS_META, progress}});
  for (const Json& item : data[FID::CAPTURE_META].Items()) {
    CaptureMetaInfo& capture = captures.emplace_back();
    ReadValue(item, capture);
    capture.UpdateApplicablePawnProgressInfo(progress);
  }
}

void ReadNextDice(const Json& data, PowerupDice& single, DoubleDice& two) {
  const bool hasTwo = IsParchisiMode();
  const int companion = data[FID::ASSET_NUM].Int();
  for (const auto& [key, values] : data[FID::NEXT_DICE_META].Members()) {
    if (hasTwo) {
      std::vector<int>& dice = two[std::string(key)];
      for (const Json& die : values.Items()) dice.push_back(KeyNumber(die.Text()));
    } else if (int scrambled = KeyNumber(key)) {
      for (const Json& powerup : values.Items())
        single[powerup.Text()] = Utils::decodeNum(scrambled, companion, Ask().roomNumber());
    }
  }
}

void ReadReRollDice(const Json& data, std::size_t fewest, DoubleDice& to) {
  if (!data.Has(FID::REROLL_VALUE)) return;
  Json dice = data[FID::REROLL_VALUE];
  if (!dice.IsList())
    QJLogger::LogException("DiceRollAckPacket::Deserialize Parcheesi dice Re Roll parsing error!!");
  else if (dice.Size() < fewest)
    QJLogger::LogException("DiceRollAckPacket::Deserialize NextDiceReRollMeta parsing error!!");
  else
    to["0"] = {dice[0].Int(), dice[1].Int()};
}

bool ReadDice(const Json& data, int& single, std::array<int, 2>& two) {
  if (!data.Has(FID::DICE_ROLL)) return true;
  Json dice = data[FID::DICE_ROLL];
  if (!IsParchisiMode())
    single = dice.IsList() ? dice[0].Int() : dice.Int();
  else if (dice.IsList())
    two = {dice[0].Int(), dice[1].Int()};
  else
    return false;
  return true;
}

void ReadWinner(const Json& data, bool& hasPlayerWinInfo, WinMeta& winMeta) {
  ReadPresent(data, {{FID::PLAYER_WON, hasPlayerWinInfo}});
  if (hasPlayerWinInfo && !data[FID::WIN_META].IsNull()) winMeta.Deserialize(data[FID::WIN_META]);
}
