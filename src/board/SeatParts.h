#pragma once
// Parts of a seat that other features bring. Their views stand in the seat's template.

// What flies to the player for an event.
class ISeatTrail {
 public:
  virtual ~ISeatTrail() = default;
  virtual void Reset() = 0;
};
