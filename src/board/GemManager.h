#pragma once
// Gems: their bodies are packed side by side, so that a shader can follow a ray through all of them at once.

#include <array>
#include <cstdint>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

// Makes the body of the MeshView beside it a gem.
class GemObject : public engine::Component {
 protected:
  void OnEnable() override;
  void OnDisable() override;
};

class GemManager : public engine::Component {
 public:
  // As the shader reads it
  struct MeshObject {
    std::array<float, 16> localToWorldMatrix;  // column by column
    std::int32_t indicesOffset, indicesCount;  // of its triangles
  };
  static_assert(sizeof(MeshObject) == 72);

  static void RegisterObject(const engine::Ref<GemObject>& gem);
  static void UnregisterObject(const engine::Ref<GemObject>& gem);

  // One for each gem, in the order in which they came. Empty before the first frame and while it is switched off.
  const std::vector<MeshObject>& MeshObjects() const { return meshObjects_; }
  const std::vector<engine::Vec3>& Vertices() const { return vertices_; }  // each in the space of its gem
  const std::vector<std::int32_t>& Indices() const { return indices_; }    // three vertices for a triangle

 protected:
  void OnFrame() override;
  void OnDisable() override;

 private:
  void BuildMeshObjectBuffers();

  std::vector<MeshObject> meshObjects_;
  std::vector<engine::Vec3> vertices_;
  std::vector<std::int32_t> indices_;
  std::uint64_t builtFor_ = 0;  // the state of all gems that is packed
};
