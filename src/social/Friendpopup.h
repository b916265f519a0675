#pragma once
// The player's friends: to play with, to invite to his table, and to part from.

#include <optional>
#include <set>

#include "engine/Entity.h"
#include "popups/PopupBase.h"
#include "social/FriendsCard.h"

class ColorButton;
class QJLanguageSupport;
class Quennet;
namespace engine {
class Label;
class TextInput;
}  // namespace engine

// One of the two tabs, with the number of those who are there.
class FriendsTab : public engine::Component {
 public:
  void Choose(bool isChosen);
  void ShowCount(int count);  // nothing for 0

 private:
  engine::Ref<engine::Entity> on_, off_, badge_;
  engine::Ref<engine::Label> count_;

  FIELDS(on_, off_, badge_, count_)
};

class Friendpopup : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  enum class TabType { TYPE_FRIEND, TYPE_INGAME, TYPE_REMOVE };  // of the network, from games; the same, to part from

  void OnPopupEnable() override;
  void OnPopupDisable() override;

  // ---- What is new meanwhile
  void OnStatusUpdate(const std::string& pid);  // he has come, gone, sat down or left the table
  void OnFriendListFetchComplete();             // or somebody was added

 private:
  // ---- Tabs
  void Fb();
  void Daru();
  void EditFrieds();
  void ChooseTab(TabType tab);
  bool IsOfNetwork() const { return tabType_ == TabType::TYPE_FRIEND; }
  bool IsRemoving() const { return tabType_ == TabType::TYPE_REMOVE; }
  void ShowLayers();
  void UpdateNotif();
  void SetRewardLook();
  void LeaveRoomForAd();

  // ---- The list
  void LoadList();
  void Search();
  void OnFillItem(int index, const engine::Ref<engine::Entity>& cell);
  bool IsMarked(const std::string& pid) const;
  FriendsCard::Use Use() const;

  // ---- Taps
  void OnButtonClicked(const std::string& pid);
  void OnTogglePressed(const std::string& pid, bool isOn);
  void OnInviteAllClicked();
  void CancelBtn() { Daru(); }
  void DeleteBtn();
  void OnRemoved(bool areGone);
  void OnInviteClicked();
  void OnFAddClick();
  void OnSearchClicked(bool isWriting);

  bool insideGame_ = false;
  std::optional<engine::RectPlace> fullPlace_;  // of the content, without an ad above
  std::string player_;                          // whose friends were shown last
  TabType tabType_ = TabType::TYPE_FRIEND;
  std::vector<std::string> pids_, found_;  // all of the tab in their order, and those that the search leaves
  std::set<std::string> marked_;           // invited since the popup was opened, or to be removed

  engine::Ref<FriendsTab> friendsTab_, gamesTab_;
  engine::Ref<engine::TextInput> search_;
  engine::Ref<QJLanguageSupport> heading_, inviteText_, deleteText_;
  engine::Ref<Quennet> list_;
  engine::Ref<engine::Entity> searchRow_, edit_, addFriends_, middle_, noGameFriends_, noNetworkFriends_, connect_;
  engine::Ref<engine::Entity> invitePlate_, removeRow_, inviteCoins_, inviteCash_;
  engine::Ref<ColorButton> inviteAll_, delete_;

  FIELDS(friendsTab_, gamesTab_, search_, heading_, inviteText_, list_, searchRow_, edit_, addFriends_, middle_,
         noGameFriends_, noNetworkFriends_, connect_, invitePlate_, removeRow_, inviteCoins_, inviteCash_, inviteAll_,
         delete_, deleteText_)
  OPERATIONS(Fb, Daru, EditFrieds, Search, OnInviteAllClicked, CancelBtn, DeleteBtn, OnInviteClicked, OnFAddClick,
             OnSearchClicked)
};
