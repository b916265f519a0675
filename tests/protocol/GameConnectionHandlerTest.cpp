#include <gmock/gmock.h>

#include "foundation/Telemetry.h"
#include "protocol/GameConnectionHandler.h"
#include "protocol/OfflineConnection.h"
#include "protocol/SessionQuestions.h"
#include "support/Stage.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Echoes what players say.
class Echo : public OfflineServer {
 public:
  bool HasSession(const std::string& id) const override { return sessions.contains(id); }
  void OnConnectionCreated(OfflineConnection& connection) override {
    sessions[connection.URL()] = &connection;
    connection.OfflineOnOpen();
  }
  void OnMessage(OfflineConnection& connection, const std::string& text) override {
    connection.OfflineOnMessage(connection.URL().substr(0, 10) + text);
  }
  void CloseConnection(OfflineConnection& connection) override { sessions.erase(connection.URL()); }

  std::map<std::string, engine::Ref<OfflineConnection>> sessions;
};

class OfflineGameTest : public Stage {
 protected:
  OfflineGameTest() {
    AskSession().offlineServer = [this] { return &server; };
  }
  engine::Ref<GameConnectionHandler> Player(const std::string& name) {
    auto handler = engine::Entity::Create(name)->Add<GameConnectionHandler>();
    handler->OnOpenListener(
        {handler.Get(), [=, this](const GameWsOpenEventArgs&) { told.push_back(name + " opened"); }});
    handler->OnCloseListener([=, this](const std::string&) { told.push_back(name + " closed"); });
    handler->OnMessageListener([=, this](const std::string& text) { told.push_back(name + " heard " + text); });
    handler->ConnectToOfflineServer();
    return handler;
  }
  std::vector<std::string> Told() { return std::exchange(told, {}); }

  Echo server;
  std::vector<std::string> told;
};

TEST_F(OfflineGameTest, PlayersTalkToTheServerInTheApp) {
  auto ann = Player("ann"), bob = Player("bob");
  EXPECT_THAT(Told(), IsEmpty());
  Frame();
  EXPECT_THAT(Told(), ElementsAre("ann opened", "bob opened"));
  EXPECT_NE(ann->SessionId(), bob->SessionId());

  EXPECT_FALSE(ann->SendPacket("hi"));
  EXPECT_THAT(Told(), IsEmpty());
  Frame();
  EXPECT_THAT(Told(), ElementsAre("ann heard localhost_hi"));

  Step(60);  // however quiet it is
  EXPECT_FALSE(ann->IsReconnecting());
  ann->Close();
  EXPECT_THAT(server.sessions, testing::SizeIs(1));
  EXPECT_FALSE(ann->SendPacket("hi"));
  Frame();
  EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(OfflineGameTest, AListenerThatFailsLeavesTheRestToTheNextFrame) {
  auto ann = Player("ann");
  ann->OnMessageListener([&](const std::string& text) {
    told.push_back(text);
    if (text == "localhost_1") throw std::runtime_error("bad message");
  });
  for (const char* text : {"1", "2", "3"}) ann->SendPacket(text);
  Frame();
  EXPECT_THAT(Told(), ElementsAre("ann opened", "localhost_1"));
  EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
  Frame();
  EXPECT_THAT(Told(), ElementsAre("localhost_2", "localhost_3"));
}

TEST_F(OfflineGameTest, ASessionInUseIsNotGivenAgain) {
  struct Crowded : Echo {
    bool HasSession(const std::string& id) const override { return asked++ < 3 || Echo::HasSession(id); }
    mutable int asked = 0;
  } crowded;
  AskSession().offlineServer = [&] { return &crowded; };
  Player("ann");
  EXPECT_EQ(crowded.asked, 4);
}

}  // namespace
