#pragma once
// Parts of a seat that other features bring. Their views stand in the seat's template.

#include <string>

// What a player says, over his seat.
class ISeatBubble {
 public:
  virtual ~ISeatBubble() = default;
  virtual void showEmoji(const std::string& emoji) = 0;
  virtual void showMsg(const std::string& message) = 0;
  virtual void Reset() = 0;
};

class ISeatMute {
 public:
  virtual ~ISeatMute() = default;
  virtual void initializeMuteLayer(int playerIndex, bool isOffline) = 0;
};

// Ads that give the local player better dice.
class ISeatAds {
 public:
  virtual ~ISeatAds() = default;
  virtual void Initialize() = 0;
};

// What flies to the player for an event.
class ISeatTrail {
 public:
  virtual ~ISeatTrail() = default;
  virtual void Reset() = 0;
};
