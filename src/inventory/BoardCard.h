#pragma once
// A board to look at, to buy and to use. The inventory has it as a row (inventory/BoardRow), the store as a card
// (store/BoardCard):
//
//   engine::Template::Find("store/BoardCard").Make(cards)->Get<BoardCard>()->Initialize(packId, false);
//
// From then on it follows what happens to its board by itself.

#include "engine/Component.h"

namespace engine {
class Label;
}
class ColorButton;
class ItemPicture;

class BoardCard : public engine::Component {
 public:
  void Initialize(const std::string& orderPackId, bool isFromInventory);
  const std::string& PackId() const { return viewNameID; }

 private:
  void Refresh();
  void PreviewClicked();
  void OnButton();  // in the store all of the card is one, as long as the board isn't his

  std::string viewNameID;
  bool isInventoryCard = true;

  engine::Ref<engine::Label> HeaderText;
  engine::Ref<ItemPicture> BoardImage;
  engine::Ref<ColorButton> button;
  engine::Ref<engine::Entity> EquipedSection, lockedSection_, CollectedLayer;

  OPERATIONS(PreviewClicked, OnButton)
  FIELDS(HeaderText, BoardImage, button, EquipedSection, lockedSection_, CollectedLayer)
};
