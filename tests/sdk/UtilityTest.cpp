#include <gmock/gmock.h>

#include "engine/Files.h"
#include "sdk/URIHandler.h"
#include "sdk/Utility.h"
#include "support/Stage.h"

using namespace testing;

namespace {

class UtilityTest : public Stage {
 protected:
  static std::string Entry(std::string name, std::string content) {
    std::string size = fmt::format("{:011o}", content.size());
    name.resize(124);
    size.resize(512 - 124);
    content.resize((content.size() + 511) / 512 * 512);
    return name + size + content;
  }
};

TEST_F(UtilityTest, AnArchiveGetsAnotherTopFolderAndStaysInIt) {
  const std::string archive = Entry("pkg/", "") + Entry("./pkg/x/a.txt", "a") +
                              Entry("top.txt", std::string(512, 't')) + Entry("pkg/../../out.txt", "bad") +
                              Entry("/etc/out", "bad") + Entry("pkg/b", "b");
  Utility::ExtractTar(archive + std::string(1024, '\0'), "data", "out");
  EXPECT_EQ(engine::Files::Read("data/out/x/a.txt"), "a");
  EXPECT_EQ(engine::Files::Read("data/out/b"), "b");
  EXPECT_THAT(engine::Files::List("data/out"), ElementsAre("b", "top.txt", "x"));
  EXPECT_THAT(engine::Files::List(""), ElementsAre("data"));
  EXPECT_THROW(Utility::ExtractTar(archive.substr(0, 1024), "data", "cut"), std::runtime_error);
}

TEST_F(UtilityTest, APackedFileIsUnpackedOnce) {
  const unsigned char packed[] = {0x1f, 0x8b, 0x8, 0x0,  0x0,  0x0,  0x0,  0x0, 0x2, 0xff, 0xcb,
                                  0xc8, 0x4,  0x0, 0xac, 0x2a, 0x93, 0xd8, 0x2, 0x0, 0x0,  0x0};  // "hi"
  engine::Files::Write("levels-final.gz", {reinterpret_cast<const char*>(packed), sizeof(packed)});
  EXPECT_EQ(Utility::UncompressFile("levels-final.gz", "in"), "in/levels");
  EXPECT_EQ(engine::Files::Read("in/levels"), "hi");
  EXPECT_EQ(Utility::UncompressFile("levels-final.gz", "in"), "");
  engine::Files::Write("cut.gz", {reinterpret_cast<const char*>(packed), 12});
  EXPECT_THROW(Utility::UncompressFile("cut.gz", "in"), std::runtime_error);
}

TEST_F(UtilityTest, ALinkWaitsForWhoeverAskedForItsCampaign) {
  URIHandler& links = URIHandler::getInstance();
  links.checkAndParseURIAppsFlyer({{"campaign", "spring"}});
  links.checkAndParseURI();  // nobody has yet
  std::string led;
  links.registerPathPrefixAndCallback("spring", [&](const auto& parameters) { led += parameters.at("campaign"); });
  links.checkAndParseURI();
  links.checkAndParseURI();
  EXPECT_EQ(led, "spring");
}

}  // namespace
