#include "engine/Object.h"

#include <deque>

#include "engine/Entity.h"

namespace engine {
namespace {

struct Cells {
  std::deque<detail::Cell> all;
  std::vector<detail::Cell*> free;
  std::uint64_t lastId = 0;
  std::uint64_t destroys = 0;
};

Cells& AllCells() {
  static Cells* cells = new Cells;  // outlives every static object that holds a Ref
  return *cells;
}

}  // namespace

std::uint64_t DestroyCount() { return AllCells().destroys; }

Object::Object() {
  Cells& cells = AllCells();
  if (cells.free.empty()) {
    cell_ = &cells.all.emplace_back();
  } else {
    cell_ = cells.free.back();
    cells.free.pop_back();
  }
  *cell_ = {this, ++cells.lastId, 0};
}

Object::~Object() {
  *cell_ = {};
  AllCells().free.push_back(cell_);
}

void Object::MarkDestroyed() {
  if (!cell_->destroyedAt) cell_->destroyedAt = ++AllCells().destroys;
}

void detail::ThrowNone(const std::type_info& type) {
  std::string_view name = type.name();  // such as N6engine5LabelE; good enough to find it
  throw std::logic_error(fmt::format("used a Ref to a {} that is not set or long gone", name));
}

Entity* detail::ToEntity(Object* object) { return dynamic_cast<Entity*>(object); }

}  // namespace engine
