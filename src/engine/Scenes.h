#pragma once
// Scenes are templates of their own under "scenes/". Loads finish in the order in which they were requested, each at
// the start of a frame: first the creation hooks of its objects, then OnLoaded, then their OnStart.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Event.h"

namespace engine {

struct Scene {
  std::string name;
  int index = -1;  // in the list of the build; -1 for a scene that is not in it
  std::vector<Entity*> roots;
};

enum class LoadMode : std::uint8_t { Single, Additive };

// A load on its way. Held back, it waits until `allowActivation` is set.
struct SceneLoad {
  std::string name;
  LoadMode mode = LoadMode::Additive;
  bool allowActivation = true;
  bool isDone = false;
  Event<> OnCompleted;
};

class Scenes {
 public:
  // The scenes of the build, in their order.
  static void SetBuild(std::vector<std::string> names);

  static std::shared_ptr<SceneLoad> Load(std::string_view name, LoadMode mode = LoadMode::Additive);
  // Its objects are destroyed; of two scenes of that name it takes the older.
  static void Unload(std::string_view name);

  // Loaded scenes in the order of loading, without gaps.
  static int Count();
  static const Scene* At(int index);
  static const Scene* Find(std::string_view name);  // the newest of that name
  static const Scene& Active();                     // new objects without a parent join it
  static void SetActive(const Scene& scene);
  static void Move(Entity& root, const Scene& to);

  static Event<const Scene&, LoadMode>& OnLoaded();
  static Event<const Scene&>& OnUnloaded();
  static Event<const Scene&>& OnActiveChanged();
};

}  // namespace engine
