#include "pass/SeasonArt.h"

#include "pass/VorlPassController.h"

void ShowSeasonArt(const engine::Ref<engine::Entity>& place, engine::Template VorlPassAssetConfig::* art,
                   const char* ownArt) {
  const auto& look = VorlPassController::Instance().AssetBundleData();
  const bool isThere = look && (*look).*art;
  const std::string name = isThere ? VorlPassController::Data()->theme.assetBundleName : "own";
  const auto old = place->Child(0);
  if (old && old->Name() == name) return;
  if (old) engine::Destroy(old);
  (isThere ? (*look).*art : engine::Template::Find(ownArt)).Make(place)->SetName(name);
}
