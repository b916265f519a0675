#include "foundation/ColorButton.h"

#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Template.h"

using engine::Color;

COMPONENT(ColorButton)

namespace {

constexpr Color kWhite = Color::Bytes(0xFF, 0xFF, 0xFF), kInk = Color::Bytes(0x2A, 0x25, 0x50);

struct Look {
  const char* picture;
  engine::Color word, outline;
};
constexpr Look kLooks[] = {{"ui/button-green", kWhite, Color::Bytes(0x21, 0x8A, 0x4A)},
                           {"ui/button-blue", kWhite, Color::Bytes(0x22, 0x57, 0xC4)},
                           {"ui/button-red", kWhite, Color::Bytes(0xC2, 0x2F, 0x35)},
                           {"ui/button-yellow", kInk, Color::Bytes(0xFF, 0xC7, 0x3A)},
                           {"ui/button-violet", kWhite, Color::Bytes(0x56, 0x38, 0xD6)},
                           {"ui/button-grey", kWhite, Color::Bytes(0x8D, 0x82, 0xB0)},
                           {"ui/button-pale-blue", kWhite, Color::Bytes(0x64, 0x7F, 0xB8)}};

}  // namespace

void ColorButton::OnCreate() {
  Button::OnCreate();
  SetColor(color_);
}

void ColorButton::SetColor(ButtonColor color) {
  color_ = color;
  const Look& look = kLooks[static_cast<int>(color)];
  SetSprites({.pressed = engine::Sprite::Find(std::string(look.picture) + "-down"),
              .disabled = engine::Sprite::Find("ui/button-grey")});
  if (auto image = entity().Get<engine::Image>()) image->SetSprite(engine::Sprite::Find(look.picture));
  for (const auto& label : entity().AllInChildren<engine::Label>()) {
    label->SetTint(look.word);
    label->SetOutlineColor(look.outline);
  }
}
