#pragma once
// Text on the screen.

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Align.h"
#include "engine/Canvas.h"
#include "engine/Picture.h"
#include "engine/TextTags.h"

namespace engine {

// Its tint is the colour of the letters. Characters that the font lacks come from another one by themselves, and text
// from right to left runs so.
class Label : public Graphic {
 public:
  Label();
  ~Label() override;

  const std::string& Text() const { return text_; }
  void SetText(std::string_view text);
  // Whether tags and a written "\n" count (see TextTags.h); off for names and chat of other people.
  bool IsRich() const { return rich_; }
  void SetRich(bool rich) { Set(rich_, rich); }
  // A text of other people, to stand harmless inside a rich one.
  static std::string Escape(std::string_view text) { return EscapeTags(text); }

  // A token names a text in the player's language. Who knows languages sets the hook, which gives the label its text;
  // without one the token is shown. A text that is set before the label first appears wins over its template's token.
  const std::string& Token() const { return token_; }
  void SetToken(std::string_view token);
  using TokenHook = void (*)(Label& label, const std::string& token);
  static void SetTokenHook(TokenHook hook);  // null for none

  // Letters. The size is in units; spacings are hundredths of it.
  const std::string& Font() const { return font_; }
  void SetFont(std::string_view name) { Set(font_, std::string(name)); }
  float FontSize() const { return size_; }
  void SetFontSize(float size) { Set(size_, size); }
  // Shrinks a text that does not fit, down to the smallest size.
  bool IsAutoSize() const { return autoSize_; }
  void SetAutoSize(bool on) { Set(autoSize_, on); }
  float SmallestSize() const { return smallest_; }
  void SetSmallestSize(float size) { Set(smallest_, size); }
  // Then ends one that still does not fit in "…".
  bool EndsInDots() const { return endsInDots_; }
  void SetEndsInDots(bool on) { Set(endsInDots_, on); }
  float Outline() const { return outline_; }  // units
  void SetOutline(float width) { Set(outline_, width); }
  Color OutlineColor() const { return outlineColor_; }
  void SetOutlineColor(Color color) { Set(outlineColor_, color); }
  // Of characters that come from another font, in parts of the usual outline; 0 gives them that of the others.
  void SetBorrowedOutline(float part) { Set(borrowedOutline_, part); }
  float LetterSpacing() const { return letterSpacing_; }
  void SetLetterSpacing(float spacing) { Set(letterSpacing_, spacing); }
  float WordSpacing() const { return wordSpacing_; }
  void SetWordSpacing(float spacing) { Set(wordSpacing_, spacing); }
  float LineSpacing() const { return lineSpacing_; }
  void SetLineSpacing(float spacing) { Set(lineSpacing_, spacing); }

  // Place in the rectangle; left and right change places where the player reads from right to left.
  Horizontal HorizontalAlign() const { return horizontal_; }
  void SetHorizontalAlign(Horizontal align) { Set(horizontal_, align); }
  Vertical VerticalAlign() const { return vertical_; }
  void SetVerticalAlign(Vertical align) { Set(vertical_, align); }
  // For who knows the language of the text. Without it lines run as most of their letters do.
  std::optional<bool> RightToLeft() const { return rightToLeft_; }
  void SetRightToLeft(std::optional<bool> on) { Set(rightToLeft_, on); }
  bool Wraps() const { return wraps_; }
  void SetWraps(bool wraps) { Set(wraps_, wraps); }
  const Edges& Margins() const { return margins_; }
  void SetMargins(const Edges& margins) { Set(margins_, margins); }

  // Pictures for <sprite=0> and on, or by name
  const std::vector<Sprite>& Sprites() const { return sprites_; }
  void SetSprites(std::vector<Sprite> sprites) { Set(sprites_, std::move(sprites)); }

  // As wide as the text without wrapping; as high as it is at the present width.
  Vec2 PreferredSize() override;
  // In how many parts of its size the text is shown; below 1 when it had to shrink.
  float ShownScale();
  // The id of the link at a place in the label's own space; "" for none.
  std::string LinkAt(Vec2 point);
  // For whoever edits a text without tags, in units of UTF-16 and in the label's own space.
  Rect CaretAt(int unit);                // the place of a caret before that unit, without width
  int UnitAt(Vec2 point);                // where a finger puts it
  std::pair<int, int> LineAt(int unit);  // the first and the last caret of its line
  bool RunsLeft();                       // as all lines of the text do
  void Draw(Painter& painter, const Color& colour) override;

 protected:
  void OnCreate() override;
  void OnDisable() override;

 private:
  struct Shown;

  template <class T>
  void Set(T& field, T value) {
    if (field == value) return;
    field = std::move(value);
    Changed();
  }
  void Changed();
  Rect Box() const;              // its rectangle without the margins
  float Upright(float x) const;  // from the label's own space to that of its letters, and back
  void Read();                   // brings the text block up to date
  void Arrange();
  void Fill(std::size_t letters);  // the text block, with so many of them
  bool Fits(Vec2 box, float scale) const;
  float FittingScale(Vec2 box) const;
  void WriteLetters(Painter& painter, float scale);
  Sprite FindSprite(const std::string& key) const;

  std::string text_, token_;
  bool rich_ = true;
  std::string font_;
  float size_ = 46;
  bool autoSize_ = false;
  float smallest_ = 32;
  bool endsInDots_ = false;
  float outline_ = 0;
  Color outlineColor_ = Color::Bytes(0x2A, 0x25, 0x50);
  float borrowedOutline_ = 0;
  float letterSpacing_ = 0, wordSpacing_ = 0, lineSpacing_ = 0;
  Horizontal horizontal_ = Horizontal::Centre;
  Vertical vertical_ = Vertical::Centre;
  std::optional<bool> rightToLeft_;
  bool wraps_ = true;
  Edges margins_;
  std::vector<Sprite> sprites_;
  std::unique_ptr<Shown> shown_;

  FIELDS(text_, token_, rich_, font_, size_, autoSize_, smallest_, endsInDots_, outline_, outlineColor_, letterSpacing_,
         wordSpacing_, lineSpacing_, horizontal_, vertical_, wraps_, margins_, sprites_)
};

}  // namespace engine
