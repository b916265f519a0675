// The studio's backend, as a small peer plays it.

#include <gmock/gmock.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "sdk/QJException.h"
#include "sdk/ZenkApiCalls.h"
#include "support/Peers.h"
#include "support/Stage.h"

using namespace testing;

namespace {

class ZenkApiCallsTest : public Stage {
 protected:
  ZenkApiCallsTest() { Configure(server.Address("http")); }

  static void Configure(const std::string& address) {
    engine::Assets::Provide("dadur/qjsdkconfig/config.json",
                            fmt::format(R"({{"QJ_Zenk":{{"CurrentServerDetails":"{}"}}}})", address));
  }
  template <class T>
  T Wait(engine::Pending<T> pending) {
    EXPECT_TRUE(peers::Until(*world, [&] { return pending.IsDone(); }));
    return pending.Take();
  }

  int status = 200;
  std::string answer;
  peers::Peer server{[this](peers::Wire& wire) {
    const peers::Request request = wire.ReadRequest();
    wire.Note(request.line + request.body);
    wire.Reply(status, answer, "Connection: close\r\n");
  }};
};

TEST_F(ZenkApiCallsTest, AReplyWithoutDataGivesTheLastData) {
  answer = R"({"pid":"7","data":{"a":1}})";
  Wait(ZenkApiCalls::Instance().zenkMethodCall({.method = "load"}));
  answer = R"({"pid":"7","data":{}})";
  const PlayerLoadResponse reply = Wait(ZenkApiCalls::Instance().zenkMethodCall({.pid = "é"}));
  EXPECT_EQ(reply.pid, "7");
  EXPECT_EQ(reply.data["a"].Int(), 1);
  EXPECT_THAT(server.Notes()[1], HasSubstr(R"(POST /methodCall HTTP/1.1{"pid":"\u00e9",)"));
}

TEST_F(ZenkApiCallsTest, AFailureTellsWhatTheServerSaidOrThatThereIsNone) {
  using Step = ZenkApiCalls::FriendStep;
  status = 500;
  answer = R"({"errorCode":3,"errorMessage":"x","httpCode":500})";
  auto code = [&] {
    try {
      Wait(ZenkApiCalls::Instance().friendRequest(Step::Accept, "secret", "1", "2"));
    } catch (const QJException& error) {
      EXPECT_THAT(error.what(), Not(HasSubstr("secret")));
      return error.apiError ? error.apiError->errorCode : 0;
    }
    return -1;
  };
  EXPECT_EQ(code(), 3);
  answer = "<html>";
  EXPECT_EQ(code(), 0);
  EXPECT_THAT(server.Notes()[0], StartsWith("POST /acceptFriendRequest "));
}

TEST_F(ZenkApiCallsTest, WithoutAServerThereIsAnErrorOfItsOwn) {
  Configure("http://127.0.0.1:1");
  try {
    Wait(ZenkApiCalls::Instance().fetchFriends("secret", "1"));
    FAIL();
  } catch (const QJException& error) {
    EXPECT_EQ(error.apiError.value().errorCode, ApiError::kNoConnection);
  }
}

TEST_F(ZenkApiCallsTest, FilesGoAlongInAForm) {
  engine::Files::Write("log", "bytes\r\n");
  answer = "{}";
  Wait(ZenkApiCalls::Instance().zenkMethodCall({.pid = "7"},
                                               {{.paramName = "lo\"g", .fileName = "log", .mime = "text/plain"}}));
  const std::string form = server.Notes()[0];
  EXPECT_THAT(form, HasSubstr("\r\nContent-Disposition: form-data; name=\"pid\"\r\n\r\n7\r\n--"));
  EXPECT_THAT(form, HasSubstr("name=\"log\"; filename=\"log\"\r\nContent-Type: text/plain\r\n\r\nbytes\r\n\r\n--"));
  EXPECT_THAT(form, EndsWith("--\r\n"));
  EXPECT_THROW(Wait(ZenkApiCalls::Instance().zenkMethodCall({}, {{.fileName = "none"}})), QJException);
}

}  // namespace
