#pragma once
// Sends friends a lucky key: each of them one a day, or all at once; others get a link.

#include <optional>

#include "engine/Entity.h"
#include "popups/PopupBase.h"
#include "social/Friends.h"

class ColorButton;
class NameInGold;
class ProfilePicComponent;
class Quennet;
namespace engine {
class Label;
class TextInput;
}  // namespace engine

// A friend in the list. Cells are used again, so each showing sets all of it.
class LuckyViralInviteFriendCard : public engine::Component {
 public:
  void Initialize(const InvitableFriend& who, bool canSend);
  engine::Callback<const std::string&> OnSend;  // by his user id

 private:
  void SendViralKey() { OnSend(id_); }

  std::string id_;
  engine::Ref<ProfilePicComponent> picture_;
  engine::Ref<NameInGold> Name;
  engine::Ref<ColorButton> SendButton;
  engine::Ref<engine::Entity> sent_;

  OPERATIONS(SendViralKey)
  FIELDS(picture_, Name, SendButton, sent_)
};

class LuckyChestSendKeysPopup : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override;

 private:
  void FitHeight(bool hasList);
  void SearchFriend();
  void OnFillItem(int index, const engine::Ref<engine::Entity>& cell);
  void Send(const std::vector<std::string>& ids);
  void Update();
  void OnSendAll();
  void OnWhatsAppSendKey();

  std::vector<InvitableFriend> friends_, found_;  // by name; those that the search leaves
  std::optional<engine::RectPlace> fullPlace_;    // of the content, with a list
  engine::Ref<engine::Entity> SearchLayer, middle_, NoFriendsText;
  engine::Ref<engine::TextInput> SearchInputText;
  engine::Ref<Quennet> ScrollLayer;
  engine::Ref<ColorButton> sendAllButton;

  OPERATIONS(SearchFriend, OnSendAll, OnWhatsAppSendKey)
  FIELDS(SearchLayer, middle_, NoFriendsText, SearchInputText, ScrollLayer, sendAllButton)
};
