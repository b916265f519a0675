#include <gmock/gmock.h>

#include "board/GemManager.h"
#include "engine/MeshView.h"
#include "support/Stage.h"

using GemTest = Stage;

TEST_F(GemTest, BodiesArePackedSideBySideUntilTheyGo) {
  const auto scene = Make("<entity><GemManager/></entity>");
  const auto manager = scene->Get<GemManager>();
  auto gem = [&](const char* body) {
    const auto made = Make("<entity><MeshView/></entity>", scene);
    made->Get<engine::MeshView>()->SetMesh(engine::Mesh::Read("gem", body));
    made->Add<GemObject>();
    return made;
  };
  const auto square = gem("v 0 0 0\nv 1 0 0\nv 1 1 0\nv 0 1 0\nf 1 2 3 4\n");
  const auto triangle = gem("v 0 0 0\nv 2 0 0\nv 0 2 0\nf 1 2 3\n");
  Frame();
  EXPECT_THAT(manager->Indices(), testing::ElementsAre(0, 1, 2, 0, 2, 3, 4, 5, 6));
  EXPECT_EQ(manager->Vertices().size(), 7u);
  ASSERT_EQ(manager->MeshObjects().size(), 2u);
  EXPECT_EQ(manager->MeshObjects()[1].indicesOffset, 6);
  EXPECT_EQ(manager->MeshObjects()[1].indicesCount, 3);

  triangle->SetPosition({3, 0, 0});
  Frame();
  EXPECT_EQ(manager->MeshObjects()[1].localToWorldMatrix[12], 3);

  engine::Destroy(square);
  triangle->SetActive(false);
  Frame(2);
  EXPECT_TRUE(manager->MeshObjects().empty() && manager->Vertices().empty() && manager->Indices().empty());
}
