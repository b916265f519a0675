#pragma once
// The list behind every long list: it has cells only for the items that can be seen, and fills them anew as items come
// into view.
//
//   list_->totalCount = players_.size();
//   list_->ResetFillAction();
//   list_->OnFill.Add(this, &FriendsPopup::FillCell);  // (int index, const Ref<Entity>& cell)
//   list_->RefillCells();
//
// Its content carries a layout: a column, a row or, for lists that scroll up and down, a grid.

#include "engine/Align.h"
#include "engine/ScrollView.h"
#include "engine/Template.h"

// Who is added to the fillers comes behind those who are there, and these come once more: so a list that is bound anew
// forgets them first.
class FillEvent : public engine::Event<int, const engine::Ref<engine::Entity>&> {
 public:
  template <class O, class F>
  void Add(O* owner, F function) {
    Untyped().Repeat();
    Event::Add(owner, std::move(function));
  }
};

class Quennet : public engine::ScrollView {
 public:
  Quennet() { horizontal = false; }

  int totalCount = 0;  // items; below 0 the list has no end, nor a beginning
  FillEvent OnFill;
  engine::Event<int, const engine::Ref<engine::Entity>&> OnDockElementContentFill;
  void ResetFillAction();  // forgets who fills

  // Builds the cells anew, from item `offset` on. `fillViewRect` leaves no gap behind the last item; `drawAll` keeps a
  // cell for every item.
  void RefillCells(int offset = 0, bool fillViewRect = false, bool drawAll = false);
  // So that the last item seen is the one `offset` before the end.
  void RefillCellsFromEnd(int offset = 0);
  void RefreshCells();  // fills those that are there, without moving
  void ClearCells();    // forgets the items, and who fills
  // The cell at a place among those that are there.
  engine::Ref<engine::Entity> GetView(int place) const { return Content()->Child(place); }

  // Until the item is the first in view, or the list can go no further.
  void SrollToCell(int index, float unitsPerSecond);
  // 0 at the first item, 1 at the last, so a list that goes down counts the other way than a plain scroll view does.
  // Estimated from the cells that are there.
  engine::Vec2 NormalizedPosition() const override;

  // One item's row, such as the player's own, can be docked: while the real one is out of view, a copy of it stays at
  // the edge behind which that lies.
  void UpdateDockedElementIndex(int index);
  void ClearDockedElement();

 protected:
  void OnCreate() override;
  Area MeasureArea() const override;
  void MoveContent(engine::Vec2 way) override;
  void Show(engine::Vec2 position, engine::Vec2 axes) override;

 private:
  // Lengths along the way from the first item to the last.
  struct Span {
    float view = 0;
    float before = 0, after = 0;  // how far something reaches out of the view at each end; negative where it does not
  };
  struct Lines {
    int cells = 1;  // in each
    float spacing = 0, paddingBefore = 0, paddingAfter = 0;
  };
  enum class End : std::uint8_t { First, Last };

  float Along(engine::Vec2 size) const { return horizontal ? size.x : size.y; }
  engine::Vec2 WayOf(float towardsLast) const {
    return horizontal ? engine::Vec2{-towardsLast, 0} : engine::Vec2{0, towardsLast};
  }
  Span LookAt(const engine::Rect& place, const engine::Rect& view) const;
  Span LookAtCells() const;
  Span LookAtItem(int index) const;  // one that has a cell
  float Gap(End end) const;          // in the view, where cells are missing
  float Hidden(End end) const;       // what can be scrolled into view there, as far as there are cells
  Lines GetLines() const;
  float LineLength(const engine::Entity& cell) const;  // with the spacing behind it

  bool IsItem(int index) const { return totalCount < 0 || (index >= 0 && index < totalCount); }
  bool HasCells() const { return itemTypeStart_ != itemTypeEnd_; }
  void Fill(int item, End grows, bool drawAll);
  bool AddLine(End end);
  void RemoveLine(End end);
  void RemoveHidden(End end);
  void FitContent(End changed);
  engine::Ref<engine::Entity> Pool();
  engine::Ref<engine::Entity> TakeCell();
  void ReturnCell(const engine::Ref<engine::Entity>& cell);

  void MoveItems(float towardsLast) { MoveContent(WayOf(towardsLast)); }
  void Recycle();
  void Rest();
  engine::Routine Scroll(int index, float speed);
  bool ScrollTowards(int index, float way);  // true when it has arrived

  void FillDockedElement();
  void UpdateDockedElementPosition();

  engine::Template prefabSource_, itemPrefab_;  // of a cell, and of the docked row where that is another
  int poolSize_ = 5;                            // cells that are made in advance
  float threshold_ = 0;                         // how far cells may lie out of view before they are used again
  bool reverseDirection_ = false;               // begins at the last item
  engine::Edges dockOffset_;                    // between the edges of the view and the docked row

  int itemTypeStart_ = 0, itemTypeEnd_ = 0;  // the items that have cells; the second is the one behind the last
  bool drawsAll_ = false;
  engine::Ref<engine::Entity> pool_;
  engine::Ref<engine::Entity> dockElement_;
  int dockElementIndex_ = -1;

  FIELDS(prefabSource_, itemPrefab_, poolSize_, threshold_, reverseDirection_, dockOffset_)
};

using RecyclingListView = Quennet;
