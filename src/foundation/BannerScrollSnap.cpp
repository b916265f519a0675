#include "foundation/BannerScrollSnap.h"

#include "engine/Button.h"
#include "engine/Template.h"
#include "engine/Time.h"
#include "foundation/Telemetry.h"

using namespace engine;

COMPONENT(PaginationDotIndicator)
COMPONENT(BannerScrollSnap)
COMPONENT(BannerPaginationIndicator)

namespace {

constexpr float kArrived = 0.1f;  // units

template <class T>
Entity& EntityOf(const Ref<T>& one) {
  return dynamic_cast<Component&>(*one).entity();
}

void CountTurn(const char* direction) {
  Telemetry::CountV2({.counter = "button",
                      .count = 1,
                      .kingdom = "special_offers_pagination",
                      .phylum = "store",
                      .classs = direction});
}

}  // namespace

void PaginationDotIndicator::Show(bool isSelected) {
  selected_->SetActive(isSelected);
  unSelected_->SetActive(!isSelected);
}

// ---- Set-up

void BannerScrollSnap::OnCreate() {
  if (prevButton_) prevButton_->click.Add(this, &BannerScrollSnap::PreviousScreen);
  if (nextButton_) nextButton_->click.Add(this, [this] { NextScreen(); });
}

void BannerScrollSnap::Init(const Cells& cells, const Indicators& indicators, bool enableInfiniteScroll,
                            float autoRotateDelay) {
  if (cells.empty() || (!indicators.empty() && indicators.size() != cells.size())) return;
  cells_ = cells;
  indicators_ = indicators;
  isInfinite_ = enableInfiniteScroll && Count() > 2;
  movementType = isInfinite_ ? MovementType::Unrestricted : MovementType::Clamped;
  autoRotateDelay_ = autoRotateDelay;
  autoRotate_ = autoRotateDelay > 0;
  page_ = std::clamp(startingScreen_, 0, Count() - 1);
  phase_ = Phase::Resting;
  StopMovement();
  Arrange();
  ShowButtons();

  for (int i = 0; i < Count(); ++i) {
    const auto at = static_cast<std::size_t>(i);
    EntityOf(cells_[at]).SetActive(true);
    cells_[at]->OnSetUp(i);
    if (!indicators_.empty()) indicators_[at]->OnSetUp(i);
  }
  for (const auto& cell : cells_) cell->OnCenterBannerChanged(page_);
  Ref<BannerPaginationIndicator> dots = entity().Get<BannerPaginationIndicator>();
  if (dots && !indicators_.empty()) dots->SetUp(*this, indicators_);
  if (bannerPageIndicatorHolder_) bannerPageIndicatorHolder_->SetActive(!indicators_.empty() && Count() > 1);

  SetEnabled(Count() > 1);
  StopAutoScroll();
  StartAutoScroll();
}

void BannerScrollSnap::Init(const Template& cell, int count, const Template& indicator, bool enableInfiniteScroll,
                            float autoRotateDelay) {
  if (!cell) return;
  Cells cells;
  Indicators indicators;
  for (int i = 0; i < count; ++i) {
    cells.push_back(cell.Make(Content())->Get<IBannerSnapCell>());
    if (indicator && bannerPageIndicatorHolder_)
      indicators.push_back(indicator.Make(bannerPageIndicatorHolder_)->Get<IBannerPageIndicator>());
  }
  Init(cells, indicators, enableInfiniteScroll, autoRotateDelay);
}

void BannerScrollSnap::ResetBannerScrollSnap() {
  StopAutoScroll();
  SetEnabled(false);
  for (const auto& cell : cells_)
    if (cell) Destroy(EntityOf(cell));
  for (const auto& indicator : indicators_)
    if (indicator) Destroy(EntityOf(indicator));
  cells_.clear();
  indicators_.clear();
  phase_ = Phase::Resting;
  page_ = 0;
}

// ---- Where the pages are

float BannerScrollSnap::Place() const { return -Content()->Anchored().x / pageWidth_; }

void BannerScrollSnap::Arrange() {
  panel_ = Viewport()->Size();
  pageWidth_ = std::max(std::floor(panel_.x) * pageStep_, 1.0f);
  const float width = pageWidth_ * static_cast<float>(Count() - 1) + panel_.x;
  Content()->SetPlace({.min = {0, 0},
                       .max = {0, 1},
                       .pivot = {0, 0.5f},
                       .at = {-pageWidth_ * static_cast<float>(page_), 0},
                       .size = {width, 0}});
  MoveContent({});
}

// In an endless carousel each page stands where it is nearest to the view.
void BannerScrollSnap::MoveContent(Vec2 way) {
  ScrollView::MoveContent(way);
  for (int i = 0; i < Count(); ++i) {
    const Ref<IBannerSnapCell>& cell = cells_[static_cast<std::size_t>(i)];
    if (!cell) continue;
    auto place = static_cast<float>(i), all = static_cast<float>(Count());
    if (isInfinite_) place += all * std::round((Place() - place) / all);
    const RectPlace wanted{
        .min = {0, 0.5f}, .max = {0, 0.5f}, .pivot = {0, 0.5f}, .at = {place * pageWidth_, 0}, .size = panel_};
    if (!(EntityOf(cell).Place() == wanted)) EntityOf(cell).SetPlace(wanted);
  }
}

int BannerScrollSnap::CurrentPage() const {
  if (cells_.empty()) return 0;
  const int page = page_ % Count();
  return page < 0 ? page + Count() : page;
}

void BannerScrollSnap::SetPage(int page) {
  const int before = CurrentPage();
  page_ = page;
  ShowButtons();
  if (CurrentPage() == before) return;
  for (const auto& cell : Cells(cells_))
    if (cell) cell->OnCenterBannerChanged(CurrentPage());
  OnSelectionPageChangedEvent.Raise(CurrentPage());
}

void BannerScrollSnap::ShowButtons() {
  if (prevButton_) prevButton_->SetInteractable(isInfinite_ || page_ > 0);
  if (nextButton_) nextButton_->SetInteractable(isInfinite_ || page_ < Count() - 1);
}

// ---- Turning

void BannerScrollSnap::NextScreen(bool fromAutoScroll) {
  if (cells_.empty() || (!isInfinite_ && page_ >= Count() - 1)) return;
  TurnTo(page_ + 1);
  if (!fromAutoScroll) CountTurn("right");
}

void BannerScrollSnap::PreviousScreen() {
  if (cells_.empty() || (!isInfinite_ && page_ <= 0)) return;
  TurnTo(page_ - 1);
  CountTurn("left");
}

void BannerScrollSnap::GoToScreen(int page) {
  if (page < 0 || page >= Count()) return;
  int way = page - CurrentPage();
  if (isInfinite_ && 2 * std::abs(way) > Count()) way += way > 0 ? -Count() : Count();
  TurnTo(page_ + way);
}

void BannerScrollSnap::TurnTo(int page) {
  StopAutoScroll();
  StopMovement();
  Begin(Phase::Gliding);
  SetPage(isInfinite_ ? page : std::clamp(page, 0, Count() - 1));
}

void BannerScrollSnap::Begin(Phase phase) {
  if (std::exchange(phase_, phase) == Phase::Resting) OnSelectionChangeStartEvent.Raise();
}

void BannerScrollSnap::OnFrame() {
  if (cells_.empty()) return;
  if (!(panel_ == Viewport()->Size())) Arrange();
  if (phase_ == Phase::Drifting) {
    const int nearest = static_cast<int>(std::nearbyint(Place()));  // from halfway to the even one
    SetPage(nearest);
    if (!IsDragging() && std::abs(Velocity().x) <= swipeVelocityThreshold_) TurnTo(nearest);
  }
  if (phase_ == Phase::Gliding) Glide();
}

void BannerScrollSnap::Glide() {
  const float seconds = useTimeScale_ ? Time::Delta() : Time::RealDelta();
  const float way = (Place() - static_cast<float>(page_)) * pageWidth_;
  MoveContent({way * Clamp01(transitionSpeed_ * seconds), 0});
  if (std::abs(Place() - static_cast<float>(page_)) * pageWidth_ >= kArrived) return;
  page_ = CurrentPage();
  Arrange();
  phase_ = Phase::Resting;
  OnSelectionChangeEndEvent.Raise(page_);
  StartAutoScroll();
}

// ---- By itself

void BannerScrollSnap::StartAutoScroll() {
  if (autoRotate_ && autoRotateDelay_ > 0 && Count() > 1 && !rotation_) rotation_ = Start(Rotate());
}

Routine BannerScrollSnap::Rotate() {
  for (;;) {  // a turn ends this, and its end begins it anew
    co_await Seconds(autoRotateDelay_);
    NextScreen(true);
  }
}

void BannerScrollSnap::OnEnable() {
  ScrollView::OnEnable();
  StartAutoScroll();
}

void BannerScrollSnap::OnDisable() {
  EndPassedDrag();
  ScrollView::OnDisable();
}

// ---- Fingers

void BannerScrollSnap::OnTouchDown(const Touch& touch) {
  ScrollView::OnTouchDown(touch);
  touch.Tell(objectToPassTouch_, &Draggable::OnTouchDown);
}

void BannerScrollSnap::OnBeginDrag(const Touch& touch) {
  if (IsDragging() || passedDrag_) return;
  StopAutoScroll();
  const Vec2 way = touch.at - touch.start;
  if (objectToPassTouch_ && std::abs(way.y) > passThroughDirection_ * Length(way)) {
    passedDrag_ = touch;
    touch.Tell(objectToPassTouch_, &Draggable::OnBeginDrag);
    return;
  }
  draggedPage_ = page_;
  ScrollView::OnBeginDrag(touch);
  Begin(Phase::Drifting);
}

void BannerScrollSnap::OnDrag(const Touch& touch) {
  if (!passedDrag_) return ScrollView::OnDrag(touch);
  if (passedDrag_->finger != touch.finger) return;
  passedDrag_ = touch;
  touch.Tell(objectToPassTouch_, &Draggable::OnDrag);
}

void BannerScrollSnap::OnEndDrag(const Touch& touch) {
  if (passedDrag_ && passedDrag_->finger == touch.finger) {
    EndPassedDrag();
    return StartAutoScroll();
  }
  const bool wasDragging = IsDragging();
  ScrollView::OnEndDrag(touch);
  if (!wasDragging || IsDragging()) return;
  CountTurn(touch.delta.x > 0 ? "left" : "right");
  if (!useHardSwipe_) return;
  const float way = (Place() - static_cast<float>(draggedPage_)) * pageWidth_;
  TurnTo(std::abs(way) > fastSwipeThreshold_ ? draggedPage_ + (way > 0 ? 1 : -1) : draggedPage_);
}

void BannerScrollSnap::EndPassedDrag() {
  if (auto drag = std::exchange(passedDrag_, {})) drag->Tell(objectToPassTouch_, &Draggable::OnEndDrag);
}

// ---- Dots

void BannerPaginationIndicator::SetUp(BannerScrollSnap& carousel, const BannerScrollSnap::Indicators& indicators) {
  pageIndicators_ = indicators;
  carousel.OnSelectionPageChangedEvent.Remove(this, &BannerPaginationIndicator::OnPageChanged);
  carousel.OnSelectionPageChangedEvent.Add(this, &BannerPaginationIndicator::OnPageChanged);
  OnPageChanged(carousel.CurrentPage());
}

void BannerPaginationIndicator::OnPageChanged(int page) {
  if (page >= static_cast<int>(pageIndicators_.size())) return;
  for (int i = 0; const auto& indicator : pageIndicators_) {
    const bool isSelected = i++ == page;
    if (!indicator) continue;
    if (isSelected) {
      indicator->OnPageSelected();
    } else {
      indicator->OnPageDeselected();
    }
  }
}
