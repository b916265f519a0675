#pragma once
// The pictures of players that come from the net. Each is fetched once and then lies in the data folder, which the
// login clears now and then. Workers read, decode and scale them, so that a long list of faces takes the main thread no
// time.

#include <deque>
#include <map>
#include <string>

#include "engine/Picture.h"
#include "engine/Routine.h"
#include "foundation/AbstractController.h"

class ProfilePicDownloadController : public AbstractController<ProfilePicDownloadController> {
 public:
  // Ids come from other players, too: one that can't be the name of a file has no picture.
  static bool IsFileName(std::string_view id);

  // ---- Of the social network, by the player's id there
  bool ProfileExists(const std::string& snuid) const;
  std::string GetProfilePicUrl(const std::string& snuid) const;  // its file in the data folder, or ""
  static std::string AddressOf(const std::string& snuid, int size);
  // Tells the id once the file is there, and "" when there will be none.
  void QueueDownload(std::string snuid, engine::Callback<const std::string&> callback);

  // ---- To be shown
  enum class Shape { Whole, Round };
  using Listener = engine::Callback<const engine::Sprite&>;
  // At once for one of those shown last. A damaged file gives none.
  void Load(const std::string& file, Shape shape, Listener listener);
  void OnFileChanged(const std::string& file);  // a new one has come
  engine::Event<const std::string&> OnFileArrived;

 private:
  engine::Routine Download(std::string snuid, engine::Callback<const std::string&> callback);
  engine::Routine Read(std::string file, Shape shape);

  std::map<std::string, int> retryCount_;  // downloads that have failed
  struct Reading {
    std::vector<Listener> listeners;
    bool isOutdated = false;  // the file has changed since
  };
  std::map<std::string, Reading> reading_;  // by file
  struct Shown {
    std::string file;
    engine::Sprite picture;
  };
  std::deque<Shown> shown_;  // the last one first
};
extern template void AbstractController<ProfilePicDownloadController>::Make();
