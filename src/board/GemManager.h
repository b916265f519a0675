#pragma once
// Gems are so clear that light goes through one into the next: their material follows its rays through all of them at
// once. So their bodies are packed together, in the layout that its shader reads.

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/MeshView.h"

struct GemBuffer {
  std::size_t count = 0, stride = 0;  // elements, bytes of each
  std::vector<std::byte> bytes;
};

// On a body that is a gem.
class GemObject : public engine::Component {
 public:
  // What its material gets. The buffers are the same for all gems.
  std::map<std::string, std::shared_ptr<const GemBuffer>> buffers;
  int _MeshIndex = 0;  // its own element of "_MeshObjects"

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

// Packs them anew whenever one comes, goes or moves.
class GemManager : public engine::Component {
 public:
  static void RegisterObject(GemObject& gem);
  static void UnregisterObject(GemObject& gem);

  struct MeshObject {
    std::array<float, 16> localToWorldMatrix{};  // column by column
    std::int32_t indicesOffset = 0, indicesCount = 0;
  };
  static_assert(sizeof(MeshObject) == 72 && sizeof(engine::Vec3) == 12);

 protected:
  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;

 private:
  using Buffer = std::shared_ptr<GemBuffer>;

  void BuildMeshObjectBuffers();
  void SetMaterialParameters();
  void SaveScreenshot();
  engine::Routine Save(std::string path);

  Buffer _meshObjectBuffer, _vertexBuffer, _indexBuffer;  // none for no gems
};
