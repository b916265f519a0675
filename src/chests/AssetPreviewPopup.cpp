#include "chests/AssetPreviewPopup.h"

#include "chests/AssetPreviewSteps.h"
#include "chests/FragmentBar.h"
#include "chests/InventoryController.h"
#include "chests/ItemStage.h"
#include "config/ConfigurationController.h"
#include "config/ExperimentController.h"
#include "engine/Label.h"
#include "foundation/Clock.h"
#include "foundation/ColorButton.h"
#include "foundation/Feedback.h"
#include "foundation/FixedMap.h"
#include "foundation/KeyTables.h"
#include "foundation/SoundManager.h"
#include "foundation/Telemetry.h"
#include "lobby/PopupSteps.h"
#include "localisation/QJLanguageSupport.h"

COMPONENT(AssetPreviewPopup)

ActionPtr ActionShowAssetPreviewPopup::Create(const std::string& viewName, InventoryCardType type,
                                              const engine::Callback<>& claim, const std::string& source) {
  return OpenPopup<AssetPreviewPopup>(
      "ActionShowAssetPreviewPopup", POPUPS.ASSET_PREVIEW_POPUP,
      [=](AssetPreviewPopup& popup) { popup.Initialize(viewName, type, claim, source); });
}

namespace {

using enum InventoryCardState;
using enum InventoryCardType;

constexpr const char* kDiceLand = "DICE_LAND";  // shows it without a button

const ConfigurationController& Configurations() { return ConfigurationController::Instance(); }
InventoryController& Inventory() { return InventoryController::Instance(); }

void Click(const char* sound) { SoundManager::Instance().PlaySound(sound, SOUNDPOOL::COMMON); }

void Write(engine::Label& label, const std::string& token) {
  QJLanguageSupport::Of(label).UpdateTokenAndRefresh(token);
}

struct Answer {
  const char* token;
  ButtonColor color;
};
constexpr Answer kClose{"OKAY_TOKEN", ButtonColor::Violet};

// What the button says. Nothing about things that only the season pass brings.
const Answer* AnswerTo(InventoryCardState state) {
  static constexpr FixedMap<InventoryCardState, Answer, 7> answers{
      {{{LOCKED, kClose},
        {PURCHASE_MONEY, kClose},
        {FRAGMENTS_COLLECTING, kClose},
        {EQUIPPED, {"EQUIPPED_TEXT_TOKEN", ButtonColor::Pale}},
        {OWNED, {"EQUIP_NOW_TOKEN", ButtonColor::Green}},
        {PURCHASE_ADS, {"SPECTATE_TOKEN", ButtonColor::Blue}},
        {FRAGMENTS_COMPLETE, {"COLLECT_TEXT_TOKEN", ButtonColor::Green}}}}};
  return answers.Find(state);
}

}  // namespace

// ---- Showing

void AssetPreviewPopup::Initialize(const std::string& viewName, InventoryCardType type, const engine::Callback<>& claim,
                                   const std::string& source) {
  if (viewName != viewName_) current_ = 0;
  viewName_ = viewName;
  type_ = type;
  claim_ = claim;
  source_ = source;
  assetId_ = type == DICE || type == FRAME ? Inventory().GetAssetId(viewName, type) : "";
  Write(*title, Inventory().GetTitle(assetId_.empty() ? viewName : assetId_, type));
  ShowItem();
  ShowState();
}

void AssetPreviewPopup::ShowItem() {
  emojis_.clear();
  if (type_ == EMOJIPACK) {
    const auto& packs = Configurations().EmojiPackConfiguration().EmojiPackList;
    if (auto pack = packs.find(viewName_); pack != packs.end()) emojis_ = pack->second.emojis;
  }
  const int count = static_cast<int>(emojis_.size());
  if (current_ >= count) current_ = 0;
  leftArrow->SetActive(current_ > 0);
  rightArrow->SetActive(current_ < count - 1);
  if (type_ == EMOJIPACK || type_ == EMOJI)
    item->Show(EMOJI, count > 0 ? emojis_[static_cast<std::size_t>(current_)] : viewName_);
  else
    item->Show(type_, assetId_);
  ShowTime();
}

// A lent frame runs out.
void AssetPreviewPopup::ShowTime() {
  const std::int64_t left = type_ == FRAME ? Inventory().GetRentableFrameTimeLeft(assetId_) : 0;
  time->SetActive(left > 0);
  Cancel("time");
  if (left <= 0) return;
  timeText->SetText(Utils::FormatTwoTime(left / 1000, true));
  After("time", 1, [this] { ShowTime(); });
}

void AssetPreviewPopup::ShowState() {
  state_ = Inventory().GetCardState(viewName_, type_);
  Write(*description, Description());
  ShowRarity();
  ShowProgress();
  ShowButton();
}

std::string AssetPreviewPopup::Description() const {
  switch (type_) {
    case DICE:
      return Configurations().DiceConfiguration().GetDiceInfo(assetId_).description;
    case FRAME:
      return Configurations().FrameConfiguration().GetFrameInfo(assetId_).Description;
    case EMOJIPACK:
      return Inventory().GetAdsDescription(viewName_, type_);
    default:
      return type_ == EMOJI ? "UNLOCK_EMOJI_TOKEN" : "";
  }
}

void AssetPreviewPopup::ShowRarity() {
  struct Rarity {
    const char* token;
    engine::Color words;
  };
  static constexpr Rarity rarities[] = {{"CHEST_COMMON_TEXT_TOKEN", engine::Color::Bytes(0x45, 0x5F, 0x7D)},
                                        {"CHEST_RARE_TEXT_TOKEN", engine::Color::Bytes(0x5F, 0x22, 0x8E)},
                                        {"CHEST_EPIC_TEXT_TOKEN", engine::Color::Bytes(0x9A, 0x3C, 0x0A)}};
  const bool isOn =
      ExperimentController::Instance().GetVariantForExperiment(ExperimentNames::CHEST_FRAGMENT_GRANT_V1) > 1;
  const auto found = WordIndex(Inventory().GetPurchaseInfo(viewName_, type_).rarity, {"COMMON", "RARE", "EPIC"});
  rarity->entity().Parent()->SetActive(isOn && found);
  if (!isOn || !found) return;
  rarity->SetTint(rarities[*found].words);
  Write(*rarity, rarities[*found].token);
}

// Films that were watched, or fragments; of a thing that is his already those that are left over.
void AssetPreviewPopup::ShowProgress() {
  const bool isFilm = state_ == PURCHASE_ADS, isHis = state_ == OWNED || state_ == EQUIPPED;
  const bool isOfFragments =
      state_ != LOCKED && Inventory().GetPurchaseInfo(viewName_, type_).purchaseWithNew == PurchaseType::FRAGMENTS;
  const int most = Inventory().GetMaxProgress(viewName_, type_);
  const int now = isFilm          ? Inventory().GetProgress(viewName_, assetId_, type_)
                  : isOfFragments ? Inventory().GetFragmentProgress(viewName_, assetId_, type_)
                                  : 0;
  const bool isShown = isFilm || (isOfFragments && (!isHis || now > 0));
  bar->entity().SetActive(isShown);
  if (!isShown) return;
  isHis ? bar->CountExtra(now, now) : bar->Count(now, now, most);
  if (isOfFragments && (isHis || now > most)) return Write(*description, "KEEP_COLLECTING_FRAGMENTS_TEXT_TOKEN");
  if (const std::string own = Inventory().GetAdsDescription(viewName_, type_); !own.empty()) Write(*description, own);
}

void AssetPreviewPopup::ShowButton() {
  const Answer* answer = source_ == kDiceLand ? nullptr : AnswerTo(state_);
  Utils::HideSpinner(button->entity());
  button->entity().SetActive(answer != nullptr);
  if (!answer) return;
  button->SetColor(answer->color);
  Write(*button->entity().Find("Face")->Get<engine::Label>(), answer->token);
}

void AssetPreviewPopup::OnPopupEnable() {
  wasTouched_ = false;
  Inventory().OnInventoryChanged.Remove(this, &AssetPreviewPopup::ShowState);
  Inventory().OnInventoryChanged.Add(this, &AssetPreviewPopup::ShowState);
  Telemetry::Count({"popup", 1, "asset_preview_popup", InventoryController::GetTypeString(type_), assetId_, source_});
}

void AssetPreviewPopup::OnPopupDisable() {
  Inventory().OnInventoryChanged.Remove(this, &AssetPreviewPopup::ShowState);
  Cancel("time");
  item->Clear();
}

// ---- Taps

void AssetPreviewPopup::OnStart() {
  Popup()->AddCloseListener(this, [this] { Count("asset_preview_close"); });
}

void AssetPreviewPopup::Count(const char* what, int count) const {
  Telemetry::Count({"button", count, what, InventoryController::GetTypeString(type_), assetId_, source_});
}

void AssetPreviewPopup::Turn(int step) {
  Click(SOUNDS::CLICK_1);
  Count(step < 0 ? "asset_preview_next" : "asset_preview_prev", current_);  // the names by which they are known
  const int next = current_ + step;
  if (next < 0 || next >= static_cast<int>(emojis_.size())) return;
  current_ = next;
  ShowItem();
}

void AssetPreviewPopup::OnInnerBoxClicked() {
  ShowItem();  // plays once more
  if (!std::exchange(wasTouched_, true))
    Telemetry::Count({"debug", 1, "asset_preview_play", InventoryController::GetTypeString(type_), assetId_});
}

void AssetPreviewPopup::OnButton() {
  if (state_ == OWNED) return Equip();
  if (state_ == FRAGMENTS_COMPLETE) return Claim();
  Close();
}

void AssetPreviewPopup::Equip() {
  Click(SOUNDS::CLICK_2);
  Inventory().OnEquipClicked(assetId_, viewName_, type_);
  Hide();
  Count("asset_preview_equip");
}

void AssetPreviewPopup::Claim() {
  Hide();
  claim_();
}

void AssetPreviewPopup::Close() {
  Click(SOUNDS::CLICK_2);
  Hide();
  Count("asset_preview_close");
}

void AssetPreviewPopup::Hide() { PopupController::Instance().HidePopup(POPUPS.ASSET_PREVIEW_POPUP); }
