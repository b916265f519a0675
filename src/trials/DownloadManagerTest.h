#pragma once
// Asks for several downloads at once, one of them more important than the others. What comes lies in the data folder,
// under Configurations/BaseConfiguration. See assets/scenes/DownloadTest.xml.

#include "engine/Component.h"

class DownloadManagerTest : public engine::Component {
 public:
  void SampleDownloadManager();

  OPERATIONS(SampleDownloadManager)
};
