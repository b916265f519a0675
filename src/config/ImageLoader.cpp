#include "config/ImageLoader.h"

#include "config/ConfigurationController.h"
#include "engine/Bundle.h"
#include "engine/Entity.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/SpriteView.h"

COMPONENT(ImageLoader)

engine::Routine ImageLoader::LoadImage(std::string url, std::string path) {
  const engine::HttpReply reply = co_await engine::Http::Download(url);
  std::optional<engine::Picture> picture;
  if (reply.IsContent()) picture = co_await engine::Work([text = reply.text] { return engine::Picture::Decode(text); });
  if (!picture) co_return;
  if (auto view = entity().Get<engine::SpriteView>()) view->SetSprite(engine::Sprite::Of(std::move(*picture)));
  engine::Files::Write(path.substr(std::min(path.find_first_not_of('/'), path.size())), reply.text);
}

engine::Routine ImageLoader::GetAssetBundle(Bundle result) {
  constexpr const char* kSample = "/assets/unity_asset_bundles/Android/dice/1/aquadice";
  const std::string& servers = ConfigurationController::Instance().BaseConfiguration().CloudfrontBaseAddress;
  const engine::HttpReply reply = co_await engine::Http::Download(servers + kSample);
  try {
    result.Finish(reply.IsContent() ? engine::Bundle::Read("sample", reply.text) : nullptr);
  } catch (...) {
    result.Fail(std::current_exception());  // it is damaged
  }
}

engine::Routine ImageLoader::GetAssetBundleCached(Bundle result) {
  result.Finish(nullptr);
  co_return;
}
