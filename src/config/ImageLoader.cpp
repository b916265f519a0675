#include "config/ImageLoader.h"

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
