#pragma once
// Dresses a themed board in the pictures of the table's theme.

#include <string>

#include "board/BoardComponents.h"
#include "foundation/AbstractController.h"
#include "foundation/Enums.h"

class BoardController : public AbstractController<BoardController> {
 public:
  static constexpr const char* BoardAssetBasePath = "Sprite/Board/";
  static constexpr const char* kPlainBoard = "default";  // the one without a theme

  bool IsEligibleForThemedBuckets() const { return true; }
  bool IsEligibleForThemedBoards() const;
  int GetThemedBucketMinId() const { return IsEligibleForThemedBoards() ? 1 : 0; }
  static std::string Drawn(const std::string& board);  // the plain one in place of one without pictures

  // The cards on which boards are chosen are made as soon as there is a player, so that they come at once.
  void InitiateThemedBucketsPreload() { Start(PreloadThemedBuckets()); }

  void InitBoard(RuleType rule, GameType game, const engine::Ref<BoardComponents>& board);

  // Of the latest theme: it has pictures for coloured tiles, so that cells need no tint.
  bool IsColouredSpritePresent() const { return isColouredSpritePresent_; }

 private:
  engine::Routine PreloadThemedBuckets();

  bool isColouredSpritePresent_ = true;
  bool isHomeArrowLoaded_ = false;
};
extern template void AbstractController<BoardController>::Make();
