#pragma once
// A board to look at, to buy and to use. The inventory has it as a row (chests/BoardRow), the store as a card
// (store/BoardCard):
//
//   engine::Template::Find("store/BoardCard").Make(cards)->Get<BoardCard>()->Initialize(packId, false);
//
// From then on it follows what happens to its board by itself.

#include "chests/InventoryRecords.h"
#include "engine/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
class ColorButton;
class ItemPicture;

class BoardCard : public engine::Component {
 public:
  void Initialize(const std::string& orderPackId, bool isFromInventory);

  const std::string& ViewNameID() const { return viewNameID; }

 private:
  void Refresh() { Initialize(viewNameID, isInventoryCard); }
  void ResetCard();
  void PreviewClicked();
  void OnBuyBtnClick();
  void OnUseBtnClick();
  void OnActivateClicked();

  std::string viewNameID;
  InventoryCardState cardState = InventoryCardState::LOCKED;
  bool isInventoryCard = true;

  OPERATIONS(PreviewClicked, OnBuyBtnClick, OnUseBtnClick, OnActivateClicked)
};
