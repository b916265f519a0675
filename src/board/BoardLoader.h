#pragma once
// Makes the board of a game: the plain one, or the one that themes dress.

#include "engine/Picture.h"
#include "engine/Template.h"
#include "foundation/AbstractController.h"

namespace engine {
class Camera;
class Label;
}  // namespace engine

class BoardLoader : public AbstractController<BoardLoader> {
 public:
  using Board = engine::Ref<engine::Entity>;

  bool IsUsingDefaultBoard() const;
  const std::string& GetBoardID();  // the theme of the running game

  // The latest board goes before the next one comes. None when its template is missing.
  Board GetParchisiBoard(const engine::Ref<engine::Camera>& camera);
  Board GetParchisiRushBoard(const engine::Ref<engine::Camera>& camera);
  void ClearPreviousInstances();
  void MoveBoard(const Board& board);  // down, for the ad above it

  engine::Color GetGameSceneUITextColor() const;

  // Behind the scores of a rush game
  engine::Sprite RedBanner, GreenBanner, BlueBanner, YellowBanner;

 protected:
  void Initialize() override;

 private:
  Board Make(const char* plain, const char* themed, Board& chosen, const engine::Ref<engine::Camera>& camera);

  Board chosenParchisiBoard_, chosenParchisiRushBoard_;
  std::string boardId_ = "default";
  engine::Color EmojiTextColor;
};
extern template void AbstractController<BoardLoader>::Make();

// A label that takes the text colour of the board in use.
class BoardColorPicker : public engine::Component {
 protected:
  void OnStart() override;
};
