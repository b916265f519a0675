#include "board/GemManager.h"

#include "engine/Entity.h"
#include "engine/MeshView.h"
#include "engine/Service.h"
#include "engine/World.h"

COMPONENT(GemObject)
COMPONENT(GemManager)

namespace {

struct Gems : engine::System {
  std::vector<engine::Ref<GemObject>> all;
  std::uint64_t version = 1;  // grows when one comes or goes
};

std::array<float, 16> MatrixOf(const GemObject& gem) {
  const engine::Affine& to = gem.entity().World();
  return {to.x.x, to.x.y, to.x.z, 0, to.y.x,  to.y.y,  to.y.z,  0,
          to.z.x, to.z.y, to.z.z, 0, to.at.x, to.at.y, to.at.z, 1};
}

}  // namespace

void GemObject::OnEnable() { GemManager::RegisterObject(this); }
void GemObject::OnDisable() { GemManager::UnregisterObject(this); }

void GemManager::RegisterObject(const engine::Ref<GemObject>& gem) {
  Gems& gems = engine::The<Gems>();
  gems.all.push_back(gem);
  ++gems.version;
}

void GemManager::UnregisterObject(const engine::Ref<GemObject>& gem) {
  Gems& gems = engine::The<Gems>();
  std::erase(gems.all, gem);
  ++gems.version;
}

void GemManager::OnFrame() {
  const Gems& gems = engine::The<Gems>();
  const bool isBuilt =
      builtFor_ == gems.version && std::ranges::equal(gems.all, meshObjects_, [](const auto& gem, const auto& packed) {
        return MatrixOf(*gem) == packed.localToWorldMatrix;
      });
  if (isBuilt) return;
  BuildMeshObjectBuffers();
  builtFor_ = gems.version;
}

void GemManager::BuildMeshObjectBuffers() {
  meshObjects_.clear();
  vertices_.clear();
  indices_.clear();
  for (const engine::Ref<GemObject>& gem : engine::The<Gems>().all) {
    const auto view = gem->entity().Get<engine::MeshView>();
    const engine::Mesh mesh = view ? view->GetMesh() : engine::Mesh();
    const auto base = static_cast<std::int32_t>(vertices_.size()), start = static_cast<std::int32_t>(indices_.size());
    std::ranges::copy(mesh.Points(), std::back_inserter(vertices_));
    for (int index : mesh.Triangles()) indices_.push_back(base + index);
    meshObjects_.push_back({MatrixOf(*gem), start, static_cast<std::int32_t>(indices_.size()) - start});
  }
}

void GemManager::OnDisable() {
  meshObjects_ = {};
  vertices_ = {};
  indices_ = {};
  builtFor_ = 0;
}
