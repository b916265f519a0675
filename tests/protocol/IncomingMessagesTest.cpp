// What the texts of game servers mean.

#include <gmock/gmock.h>

#include "challenges/Achievement.h"
#include "foundation/QJLogger.h"
#include "foundation/Questions.h"
#include "protocol/GameInMessagesFactory.h"
#include "protocol/GameMessages.h"
#include "protocol/RoomStateMessages.h"
#include "protocol/RoomUpdateMessages.h"
#include "protocol/SocialMessages.h"
#include "protocol/TurnMessages.h"
#include "support/Outside.h"
#include "support/Stage.h"

using GameInMessagesFactory::Decode;
using testing::ElementsAre;

namespace {

class IncomingMessages : public Stage {
 protected:
  IncomingMessages() {
    outside::Record(*world);
    QJLogger::InitFirebase();
    outside::Take();
  }
  void Play(RuleType rules) {
    Ask().ruleType = [rules] { return rules; };
  }

  // The packet of that class from the parameters; a message of another class fails the test.
  template <class T>
  T Read(std::string_view id, std::string_view parameters) {
    auto packet = Decode(fmt::format(R"({{"MI":"{}","MP":{}}})", id, parameters));
    auto* made = dynamic_cast<T*>(packet.get());
    if (!made) throw std::runtime_error("not the expected packet");
    return std::move(*made);
  }
  template <class T>
  T ReadUpdate(std::string_view parameters) {
    auto update = Read<RoomUpdatePacket>("RU", parameters);
    return std::move(dynamic_cast<T&>(*update.HackyPacket));
  }

  static std::vector<std::string> TakeReports() {
    std::vector<std::string> all = outside::Take();
    std::erase_if(all, [](const std::string& line) { return !line.starts_with("error "); });
    return all;
  }

  // The fields that a packet takes by name, after reading.
  template <class T>
  std::string Fields(std::string_view id, std::string_view parameters) {
    return engine::ToJson(Read<T>(id, parameters));
  }
};

// All keys of the messages that are no more than keys and fields, and what an empty one gives.
TEST_F(IncomingMessages, PlainOnesAreTablesOfKeysAndFields) {
  struct Case {
    std::string text, expected;
  };
  const Case cases[] = {
      {Fields<HeartBeatPacket>("HB", R"({"RI":"r"})"), R"({"RoomId":"r"})"},
      {Fields<CloseConnectionAckPacket>("CK", R"({"CI":70,"GM":3})"), R"({"Coins":70,"Cash":3})"},
      {Fields<CloseConnectionAckPacket>("CK", R"({"Coins":-1,"Cash":-1})"), R"({"Coins":0,"Cash":0})"},
      {Fields<ForceKickPacket>("FK", R"({"RI":"r","CI":70,"RRT":true,"KD":true})"),
       R"({"RoomId":"r","Coins":70,"RetryReceipt":true,"Disconnect":true})"},
      {Fields<ForceKickPacket>("FK", R"({"RRT":1,"KD":"true"})"),
       R"({"RoomId":"","Coins":0,"RetryReceipt":false,"Disconnect":false})"},
      {Fields<RematchAckPacket>("RMA", R"({"RI":"r","II":"i","IR":1,"TI":9,"VAEN":true,"AVCN":"t","PD":["a","b"]})"),
       R"({"RoomId":"r","InstanceId":"i","IsVideoAudioEnabled":true,"AgoraToken":"t","IsRematchAvailable":true,)"
       R"("Timer":9,"Pids":["a","b"]})"},
      {Fields<RematchAckPacket>("RMA", R"({"PD":"a"})"),
       R"({"RoomId":"","InstanceId":"","IsVideoAudioEnabled":false,"AgoraToken":"","IsRematchAvailable":false,)"
       R"("Timer":0,"Pids":[]})"},
      {Fields<RematchRequestAckPacket>("RMI", R"({"SD":"s","RI":"r","AR":5,"BAMT":500,"TI":9,"FN":"Ann","GID":3,)"
                                              R"("MID":9,"UI":"p","AVCN":"t","VAEN":true})"),
       R"({"Snuid":"s","RoomId":"r","Avatar":5,"BetAmount":500,"Timer":9,"Name":"Ann","GType":3,"RType":9,"Pid":"p",)"
       R"("AgoraToken":"t","IsVideoAudioEnabled":true})"},
      {Fields<RematchRequestAckPacket>("RMI", R"({"AR":"5"})"),
       R"({"Snuid":"","RoomId":"","Avatar":-1,"BetAmount":0,"Timer":0,"Name":"","GType":0,"RType":0,"Pid":"",)"
       R"("AgoraToken":"","IsVideoAudioEnabled":false})"},
      {Fields<RematchDeclineAckPacket>("RMD", R"({"RI":"r","PD":"p"})"), R"({"RoomId":"r","Pid":"p"})"},
      {Fields<AutoplayPacket>("AP", R"({"II":"i","RI":"r","UI":"p","IN":2,"AP":0})"),
       R"({"InstanceId":"i","RoomId":"r","Pid":"p","Index":2,"Autoplay":true})"},
      {Fields<ReplaceWithBotMessage>("RWB", R"({"RBT":9000,"UI":"p"})"), R"({"timer":9000,"pid":"p"})"},
      {Fields<ReplaceWithBotMessage>("RTWB", R"({"RBT":9000,"UI":"p"})"), R"({"timer":9000,"pid":"p"})"},
      {Fields<InGameInvitePacket>("IGI", R"({"UI":"p","RI":"r","BAMT":500,"GID":1,"MID":11,"AD":"a","SA":"s",)"
                                         R"("SHU":true,"TI":7,"VAEN":true,"AVCN":"t"})"),
       R"({"Pid":"p","RoomId":"r","GameT":1,"BetAmount":500,"InviteAddress":"a","SslInviteAddress":"s","TimeInMs":7,)"
       R"("RuleT":11,"ShowUpdate":true,"IsVideoAudioChatEnabled":true,"AgoraToken":"t"})"},
      {Fields<InGameInvitePacket>("IGI", R"({"UI":"p","BAMT":500,"AD":"a"})"),
       R"({"Pid":"p","RoomId":"","GameT":0,"BetAmount":0,"InviteAddress":"","SslInviteAddress":"","TimeInMs":0,)"
       R"("RuleT":0,"ShowUpdate":false,"IsVideoAudioChatEnabled":false,"AgoraToken":""})"},
      {Fields<FriendRequestUpdatePacket>("FU", R"({"RI":"r","PD":"p","PDII":"q","SD":"s","SDII":"t","PT":27,"DT":-1})"),
       R"({"RoomId":"r","Pid":"p","Pid2":"q","Snuid":"s","Snuid2":"t","Packet":27,"Delta":-1})"},
      {Fields<InGameVideoChatInviteUpdatePacket>("VCU", R"({"RI":"r","PT":45})"),
       R"({"RoomId":"r","Pid":"","Pid2":"","Snuid":"","Snuid2":"","Packet":45,"Delta":0})"},
      {Fields<FriendRequestNudgePacket>("FRN", R"({"RI":"r","PD":"p","AFNC":2,"II":"i"})"),
       R"({"RoomId":"r","Pid":"p","Condition":2,"GameInstanceId":"i"})"},
      {Fields<ProfileGetPacket>("VP", R"({"RI":"r","UI":"p","IN":1,"HW":2,"HP":3,"HPP":4,"XP":5,"TE":6,"OOW":7,)"
                                      R"("TTW":8,"FPW":9,"PCC":10,"LEV":11})"),
       R"({"RoomId":"r","Pid":"p","Index":1,"GamesWon":2,"GamesPlayed":3,"GamesPlayedParcheesi":4,"Xp":5,)"
       R"("TotalEarning":6,"OneV1Win":7,"TwoV2Win":8,"FourPWin":9,"PawnsCaptured":10,"Level":11})"},
      {Fields<PlayerJoinVideoEnabledRoomUpdate>("PJVER", R"({"RI":"r","UI":"p","HDP":true,"IOC":true})"),
       R"({"RoomId":"r","Pid":"p","HDP":true,"IOC":true})"},
      {Fields<SocialInPacket>("SO", R"({"PT":1,"RI":"r","PI":"p","SMS":["a","b"],"AFM":[true,false],)"
                                    R"("SMA":["1|Hi","2|Well played|x","3"]})"),
       R"({"PacketType":1,"RoomId":"r","receiverId":"p","messages":["a","b"],"areFastMsgs":[true,false],)"
       R"("socialMessageArray":["Hi","Well played"]})"},
      {Fields<SocialInPacket>("SO", R"({"SMS":["a","b"]})"),
       R"({"PacketType":0,"RoomId":"","receiverId":"","messages":["a","b"],"areFastMsgs":[false,false],)"
       R"("socialMessageArray":[]})"},
      {Fields<QuestNotificationPacket>("QN", R"({"UI":"p","RI":"r","QTI":"q","QTP":4})"),
       R"({"Pid":"p","RoomId":"r","TaskId":"q","TaskProgress":4})"},
      {Fields<AchievementNotificationPacket>("ACN", R"({"UI":"p","RI":"r","ATI":7,"QTP":"4"})"),
       R"({"Pid":"p","RoomId":"r","TaskId":"","TaskProgress":0})"},
      {Fields<TaskProgressNotificationPacket>(
           "TPN", R"({"UI":"p","RI":"r","GTP":{"miniEvents":{"1":2,"35":3},"vorlPass":[4,5]}})"),
       R"({"packetData":"","pid":"p","roomId":"r","miniEventsProgress":{"taskProgression":5,"taskType":35},)"
       R"("vorlPassProgress":{"taskProgression":9}})"},
      {Fields<TaskProgressNotificationPacket>("TPN", "{}"),
       R"({"packetData":"","pid":"","roomId":"","miniEventsProgress":null,"vorlPassProgress":null})"},
      {Fields<LevelUpdatePacket>("LU", R"({"XP":900,"LC":10,"NLB":20,"LE":5})"),
       R"({"XP":900,"LC":10,"NLB":20,"LE":5})"},
      {Fields<RoomPlayerGiftPacket>("PG", R"({"UI":"p","NI":"q","CI":1,"CG":2,"GM":3,"RD":"rose","RoomId":"r"})"),
       R"({"RoomId":"r","Pid":"","FromUserId":"p","ToUserId":"q","CashInHand":1,"CashInGame":2,"Gems":3,)"
       R"("GiftId":"rose"})"},
      {Fields<BuyCollectibleResponsePacket>("BCP", R"({"ID":"d1","T":"dice","CI":1,"CG":2,"GM":3})"),
       R"({"ItemId":"d1","ItemType":"dice","CashInHand":1,"CashInGame":2,"Gems":3})"},
      {Fields<BuyCollectibleResponsePacket>("BCP", R"({"ID":"d1"})"),
       R"({"ItemId":"","ItemType":"","CashInHand":0,"CashInGame":0,"Gems":0})"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
  EXPECT_NO_THROW(Read<RejoinPacket>("RP", "{}"));
}

TEST_F(IncomingMessages, AreKnownByTheirExactId) {
  for (std::string_view text : {R"({"MI":"ra","MP":{}})", R"({"MI":1,"MP":{}})", R"({"MP":{}})", R"("RA")", "[1]", "RA",
                                "", R"({"MI":"jr","MP":{}})"})
    EXPECT_FALSE(Decode(text)) << text;
  for (std::string_view text :
       {R"({"MI":"RA)", R"({"MI":"RA","MP":{"TIN":[{"teamId":"1"},{"teamId":"1"}]}})",
        R"({"MI":"RA","MP":{"TIN":[{}]}})", R"({"MI":"RA","MP":{"SLL":4}})", R"({"MI":"RA","MP":{"PI":{"p":7}}})"})
    EXPECT_ANY_THROW(Decode(text)) << text;
  EXPECT_TRUE(Decode(R"({"MI":"RA"})"));
}

// ---- Rooms

constexpr std::string_view kRoom = R"({
      "RI":"r","II":"i","SK":"s","UI":"p","IN":2,"BAMT":500,"TI":9000,"GTR":60000,"RS":3,"CI":"host","PKY":"code",
      "DSI":true,"TPT":2,"IR":true,"RMT":5000,"SRB":true,"AVCN":"t","VAEN":true,"FBR":true,"RRV":[2,5,6],
      "GPL":[{"giftId":"rose","costType":"coin","price":50},{"giftId":"car","costType":"cash","price":5,"isPremium":true}],
      "CEC":[12,40],"CET":1,"CU":true,"SLL":[11,16],"MID":11,"GID":4,"PTT":2,
      "RF":{"wa":900,"was":[600,300],"dr":10000,"pt":15000,"px":2,"hx":3,"wx":[20,10]},
      "PSC":{"p":{"rank":1,"gameScore":40,"ownScore":30,"lastUpdatedTime":77}},"RWI":{"1":600,"x":5},
      "TIN":[{"teamId":"A","teamName":"Reds","teamMembers":["p","q"]}]})";

TEST_F(IncomingMessages, RoomStateTellsTheWholeTable) {
  auto room = Read<RoomJoinAckPacket>("RA", kRoom);
  EXPECT_EQ(engine::ToJson(room),
            R"({"RoomId":"r","InstanceId":"i","SessionKey":"s","UserId":"p","CurrentIndex":2,"BetAmount":500,)"
            R"("RoomInfo":{"WinAmount":900,"DiceRollTimer":10000,"PawnTimer":15000,"PawnXp":2,"HomeXp":3,)"
            R"("WinXp":[20,10],"WinAmounts":[600,300]},"State":3,"Timer":9000,"GameRuleType":11,"GameType":4,)"
            R"("PrivateGameType":2,"TeamPartnerType":2,"SafeLocations":[11,16],"hostPid":"host","PrivateKey":"code",)"
            R"("IsReRollActive":true,"AvConfig":"t","IsVideoAudioEnabled":true,"IsFirstBotRoom":true,)"
            R"("IsRematchAvailable":true,"RematchTimer":5000,"HasPlayerWinInfo":false,"WinMeta":{"UserId":"",)"
            R"("Index":-1,"Rank":0,"Rewards":0,"RewardsMeta":[],"PiggyUserContribution":0,)"
            R"("PiggyGameContribution":0,"ChestWinnerId":"","ChestSlotIndex":"","ChestCount":0,"ChestType":""},)"
            R"("TimerLeft":60000,"DisableSimulation":true})");
  EXPECT_THAT(room.NextDiceReRollMeta.at("0"), ElementsAre(2, 5));
  ASSERT_EQ(room.GiftPriceList.size(), 2u);
  EXPECT_EQ(room.GiftPriceList[0].CostType, "coin");
  EXPECT_EQ(room.GiftPriceList[1].Cost, 5);
  EXPECT_TRUE(room.GiftPriceList[1].IsPremium);
  EXPECT_THAT(room.CollectionEventModel_.AllCollectables_, ElementsAre(12, 40));
  EXPECT_EQ(room.CollectionEventModel_.CollectionEventType_, CollectionEventType::MINI_EVENT);
  EXPECT_EQ(room.PlayerScoreInfoMap.at("p").OwnScore, 30);
  EXPECT_THAT(room.Rewards, ElementsAre(std::pair(1, 600), std::pair(0, 5)));
  EXPECT_EQ(room.TeamMap.at("A").TeamName(), "Reds");
  EXPECT_TRUE(room.TeamMap.at("A").HasUser("q"));
  EXPECT_FALSE(room.PlayerInfoMap);
}

TEST_F(IncomingMessages, RoomStateKeepsItsDefaultsForUnknownTypes) {
  auto room = Read<RoomJoinAckPacket>("RA", R"({"MID":0,"GID":0,"PTT":-1,"PI":{},"PWM":null,"RRV":[4]})");
  EXPECT_EQ(room.GameRuleType, RuleType::PARCHEESI);
  EXPECT_EQ(room.GameType, GameType::TYPE_1v1);
  EXPECT_EQ(room.PrivateGameType, GameType::NONE);
  EXPECT_EQ(room.State, RoomState::UNINITIALIZED);
  EXPECT_EQ(room.CurrentIndex, -1);
  EXPECT_FALSE(room.HasPlayerWinInfo);
  EXPECT_THAT(room.NextDiceReRollMeta.at("0"), ElementsAre(4, 0));
  EXPECT_TRUE(room.PlayerInfoMap && room.PlayerInfoMap->empty());
}

TEST_F(IncomingMessages, RoomStateOfTheServerInTheAppComesUnderFieldNames) {
  auto room = Read<RoomJoinAckPacket>("RA", R"({"RoomId":"Local_Game_1","InstanceId":"i","State":3,"SessionKey":"0",)"
                                            R"("SLL":[4],"CurrentIndex":1,"TimerLeft":-1,"PI":{"p":{"pid":"p"}},)"
                                            R"("RoomInfo":"{\"WinAmount\":0}","GameType":4,"GameRuleType":10})");
  EXPECT_EQ(room.RoomId, "Local_Game_1");
  EXPECT_EQ(room.State, RoomState::ACTIVE);
  EXPECT_EQ(room.CurrentIndex, 1);
  EXPECT_EQ(room.TimerLeft, -1);
  EXPECT_FALSE(room.RoomInfo);
  EXPECT_EQ(room.GameType, GameType::TYPE_PRIVATE);
  EXPECT_EQ(room.GameRuleType, RuleType::PARCHISI_RUSH);
  EXPECT_EQ(room.PlayerInfoMap->at("p").pid, "p");
}

TEST_F(IncomingMessages, ReturningPlayersGetTheRoomAgain) {
  auto back = Read<ReconnectAckPacket>("RK", R"({"RI":"r","RL":true})");
  EXPECT_EQ(back.RoomId, "r");
  EXPECT_TRUE(back.Success);
  EXPECT_FALSE(Read<ReconnectAckPacket>("RK", "{}").Success);

  EXPECT_EQ(Fields<ReinitializeAckPacket>("RIA", R"({"RI":"r","II":"i","IN":1,"TI":2,"GTR":3,"RS":3,)"
                                                 R"("RWB":{"prevPid":"p","newId":"bot","newPid":"x"}})"),
            R"({"RoomId":"r","InstanceId":"i","State":3,"CurrentIndex":1,"Timer":2,"TimerLeft":3,)"
            R"("ReplaceInfo":{"PrevPid":"p","NewPid":"bot"}})");
}

TEST_F(IncomingMessages, RoomUpdatesHoldOneOfFiveKinds) {
  auto seated = ReadUpdate<JoinTablePacket>(R"({"PT":8,"RI":"r","IN":2,"TI":-1999,"UI":"p","RMS":2,"ASC":7,)"
                                            R"("UPP":{"0":12,"1":-1,"x":3},"TIN":[{"teamId":"A"}]})");
  EXPECT_EQ(std::tuple(seated.RoomId, seated.Index, seated.Timer, seated.UserId), std::tuple("r", 2, -1, "p"));
  EXPECT_EQ(seated.RematchStat, RematchStatus::ACCEPT);
  EXPECT_EQ(seated.AutoStartCountDown, 7);
  EXPECT_THAT(seated.PawnIndexes, ElementsAre(std::pair(0, 12), std::pair(1, -1)));
  EXPECT_TRUE(seated.TeamMap.contains("A"));

  auto left = ReadUpdate<UserLeavePacket>(R"({"PT":9,"UI":"p","NI":1,"CI":"q","PSC":{"q":{"rank":2}}})");
  EXPECT_EQ(std::tuple(left.Pid, left.NextIndex, left.NewHostPid), std::tuple("p", 1, "q"));
  EXPECT_EQ(left.PlayerScoreInfoMap.at("q").Rank, 2);
  EXPECT_EQ(ReadUpdate<UserLeavePacket>(R"({"PT":9})").NextIndex, 0);

  auto starts = ReadUpdate<CountdownStartPacket>(R"({"PT":13,"RI":"r","II":"i","TI":5000,"SNLR":true})");
  EXPECT_EQ(std::tuple(starts.RoomId, starts.InstanceId, starts.Timer), std::tuple("r", "i", 5000));
  EXPECT_TRUE(starts.ShowNoLeaguesRewardNotification);

  auto stands = ReadUpdate<StandupPacket>(R"({"PT":15,"RI":"r","IN":1,"NI":2,"TI":3,"UI":"p","STR":"idle"})");
  EXPECT_EQ(std::tuple(stands.RoomId, stands.Index, stands.NextIndex, stands.Timer), std::tuple("r", 1, 2, 3));
  EXPECT_EQ(std::tuple(stands.UserId, stands.StandupReason), std::tuple("p", "idle"));
  EXPECT_EQ(ReadUpdate<StandupPacket>(R"({"PT":15})").NextIndex, -1);

  auto answer = ReadUpdate<UserStartPacket>(R"({"PT":33,"IDR":true,"IR":true,"CST":true})");
  EXPECT_TRUE(answer.IsRoomDestroyed && answer.IsRematch && answer.IsPlayerStartAccepted);

  EXPECT_FALSE(Read<RoomUpdatePacket>("RU", R"({"PT":10})").HackyPacket);
  EXPECT_FALSE(Read<RoomUpdatePacket>("RU", "{}").HackyPacket);
}

// ---- Players

constexpr std::string_view kStart = R"({"II":"i","RI":"r","IN":1,"GTR":2,"TI":3,"RRC":4,"RRP":5,"RF":{"wa":6},
      "PI":{"p":{"pid":"p","snid":1,"snuid":"s","name":"Ann","cashInHand":100,"inHand":70,"gems":9,"state":5,"index":2,
        "avt":3,"snavt":4,"level":5,"captures":6,"dice":[5],"rolling":true,"autoplay":true,"ctr":"IN","fbPhotoUrl":"u",
        "highlight":{"5":[{"userIndex":0,"pawnId":1,"moveIndex":2},{"userIndex":0,"pawnId":3,"moveIndex":1}]},
        "questAssetUsed":{"dice":"d1"},"queuedTurns":1,"sixRolledInTurn":2,"pawns":{"0":12,"x":4},
        "powerups":{"7":{"levelUnlock":"3"}},"powerupCount":8,"powerupPrice":9,"nextPowerupPrice":10,"reRollCount":11,
        "reRollPrice":12,"nameInGold":true,"league":13,"teamId":"A","gameCompleted":true,"rank":14,"gameScore":15,
        "lastScoreUpdatedTime":16,"debugDiceVal":17,"doubleDebugDiceVal":[6],"lastRecievedGift":"rose",
        "previousDiceRoll":[3,4],"move":[{"MoveCount":10,"Available":false},{"MoveCount":4,"Available":false},
        {"MoveCount":3,"Priority":10,"Available":true}]}}})";

TEST_F(IncomingMessages, PlayersComeWithTheirTurn) {
  Play(RuleType::PARCHEESI);
  auto start = Read<BootCollectPacket>("BC", kStart);
  EXPECT_EQ(engine::ToJson(start), R"({"InstanceId":"i","RoomId":"r","CurrentIndex":1,"TimerLeft":2,"Timer":3,)"
                                   R"("RInfo":{"WinAmount":6,"DiceRollTimer":0,"PawnTimer":0,"PawnXp":0,"HomeXp":0,)"
                                   R"("WinXp":[],"WinAmounts":[]},"reRollCount":4,"reRollPrice":5})");
  const PlayerInfo& p = start.PlayerInfoMap->at("p");
  EXPECT_EQ(std::tuple(p.pid, p.snid, p.snuid, p.name, p.ctr, p.fbPhotoUrl, p.TeamId, p.lastRecievedGift),
            std::tuple("p", 1, "s", "Ann", "IN", "u", "A", "rose"));
  EXPECT_EQ(std::tuple(p.cashInHand, p.gems, p.index, p.avatar, p.snavt, p.level, p.Captures, p.PendingDiceRoll),
            std::tuple(70, 9, 2, 3, 4, 5, 6, 5));
  EXPECT_EQ(
      std::tuple(p.queuedTurns, p.sixRolledInTurn, p.powerupCount, p.powerupPrice, p.NextPowerupPrice, p.ReRollCount,
                 p.ReRollPrice, p.league, p.rank, p.gameScore, p.ownScore, p.lastScoreUpdatedTime, p.DebugDiceVal),
      std::tuple(1, 2, 8, 9, 10, 11, 12, 13, 14, 15, 15, 16, 17));
  EXPECT_TRUE(p.rolling && p.autoplay && p.nameInGold && p.SelfGameCompleted);
  EXPECT_EQ(p.state, UserGameState::ACTIVE);
  EXPECT_THAT(p.PawnHighlight.at(5), ElementsAre(PawnIdentifier{0, 1}, PawnIdentifier{0, 3}));
  EXPECT_EQ(p.MoveIndexMap.at(5), 1);
  EXPECT_EQ(p.questAssetUsed.at("dice"), "d1");
  EXPECT_THAT(p.pawnIndexes, ElementsAre(std::pair(0, 12)));
  EXPECT_EQ(p.Powerups->at("7"), "3");
  EXPECT_THAT(p.DoubleDebugDiceVal, ElementsAre(-1, -1));
  EXPECT_THAT(p.PreviousDiceRoll, ElementsAre(3, 4));
  ASSERT_EQ(std::pair(p.extraMoves.size(), p.AvailableValues.size()), std::pair(1ul, 1ul));
  EXPECT_EQ(p.extraMoves[0].MoveCount, 10);
  EXPECT_EQ(p.AvailableValues[0].MoveCount, 3);
  EXPECT_FALSE(p.achievementData);

  Play(RuleType::CLASSIC);
  PlayerInfo classic;
  classic.Deserialize(engine::Json::Parse(
      R"({"state":3,"cashInHand":100,"doubleDebugDiceVal":[6,5],"move":[{"MoveCount":3,"Available":true}]})"));
  EXPECT_EQ(classic.state, UserGameState::INACTIVE);
  EXPECT_EQ(classic.cashInHand, 100);
  EXPECT_FALSE(classic.Powerups);
  EXPECT_TRUE(classic.DoubleDebugDiceVal.empty() && classic.AvailableValues.empty());
}

TEST_F(IncomingMessages, WhoEntersTheRoomShowsHisAchievementsInHisVariant) {
  const std::string text = R"({"RI":"r","UI":"p","SI":1,"SD":"s","FN":"Ann","LEV":2,"AR":3,"CTR":"IN","LE":4,"SAI":5,)"
                           R"("CI":6,"photoURL":"u","NIG":true,"AVCN":"t","QAU":{"dice":"d1"},)"
                           R"("DLP":{"currentLevel":7},"ACV":3,"ACD":{"t1":{"progress_quantity":8,"reward":1}}})";
  auto plain = Read<RoomJoinUpdatePacket>("RE", text);
  EXPECT_EQ(engine::ToJson(plain),
            R"({"RoomId":"r","Pid":"p","Snid":1,"Snuid":"s","Name":"Ann","Level":2,"Country":"IN","Coins":6,)"
            R"("NameInGold":true,"Avatar":3,"SnAvt":5,"SnPhotoUrl":"u","League":4,"AgoraToken":"t"})");
  EXPECT_EQ(plain.questAssetUsed.at("dice"), "d1");
  EXPECT_FALSE(plain.AchievementData);
  EXPECT_EQ(plain.DiceLandProgress.currentLevel, 0);

  auto config = std::make_shared<AchievementConfig>();
  config->TaskList["2"] = {"t2", "t1"};
  config->TaskConfiguration["t1"].Variant = config->TaskConfiguration["t2"].Variant = "1";
  Achievement own({}, "2");
  own.UpdateConfig(config, {});
  Ask().achievement = [&own] { return &own; };
  Ask().isDiceLandOn = [] { return true; };
  auto shown = Read<RoomJoinUpdatePacket>("RE", text);
  EXPECT_EQ(shown.DiceLandProgress.currentLevel, 7);
  ASSERT_TRUE(shown.AchievementData && shown.AchievementData->Config());
  EXPECT_EQ(shown.AchievementData->TaskData().begin()->first, "t2");
  EXPECT_EQ(shown.AchievementData->TaskData().at("t1").progressQuantity_, 8);
  EXPECT_EQ(shown.AchievementData->Config()->TaskConfiguration.at("t1").Variant, "3");
  EXPECT_EQ(config->TaskConfiguration.at("t1").Variant, "1");

  PlayerInfo seated;
  seated.Deserialize(engine::Json::Parse(R"({"achievementId":"","achievementData":{"t1":{"reward":1}}})"));
  EXPECT_EQ(seated.achievementData->Id(), "2");
  EXPECT_EQ(seated.achievementData->TaskData().at("t1").rewardedTaskQuantity_, 0);

  Read<RoomJoinUpdatePacket>("RE", R"({"ACD":{"t1":7}})");
  EXPECT_EQ(TakeReports().size(), 1u);
}

// ---- Turns

constexpr std::string_view kRoll = R"({"RI":"r","UI":"p","IN":1,"NI":2,"DR":[3,4],"PW":true,"TI":9000,"WT":true,
    "PUC":1,"PUP":2,"PUI":"7","NPP":3,"RNP":4,"RRV":[3,5,6],"PHI":"8","SSH":false,"DRC":5,"RRC":6,"RRP":7,
    "IsInReRollTimeOut":true,"FPC":true,"GL":8,"TSP":2,"NDM":{"166":["0","7"],"0":["1"],"x":["2"]},
    "RRN":{"RRNC":true,"RRNID":3,"RRNT":2500},"CEC":[12],"PSC":{"p":{"rank":1}},
    "PH":{"3":[{"userIndex":1,"pawnId":0,"moveIndex":1},{"userIndex":1,"pawnId":2,"moveIndex":0}]},
    "PM":{"PRM":[{"userIdx":1,"pawnId":0,"finalPos":20,"xp":2,"moveNo":3,"movementArray":[19,20],"moveIndex":1},
                 {"userIdx":1,"pawnId":1,"finalPos":20}],
          "CM":[{"userIdx":3,"pawnId":2,"finalPos":-1,"movementArray":[-1]}],"SCM":[{"userIdx":1,"pawnId":3}]},
    "PWM":{"UI":"p","USR":1,"RW":600,"PUC":2,"PGC":3,"CWI":"p","CSI":"1","CTC":4,"CT":"GOLD",
           "COB":{"chestType":"GOLD","coinRange":[5,10],"opensAfterMilliseconds":9223372036854775807},
           "RWM":{"2":{"p":"p","n":"Ann","s":"s","a":1,"snid":2,"sa":3,"r":1,"rw":600,"gs":40,"frameId":"f"},"0":{}}}})";

TEST_F(IncomingMessages, ARollTellsDiceMovesAndWinner) {
  Play(RuleType::PARCHEESI);
  Ask().pawnPosition = [](int seat, int pawn) { return seat == 3 && pawn == 2 ? std::optional(20) : std::nullopt; };
  auto roll = Read<DiceRollAckPacket>("DRA", kRoll);
  EXPECT_EQ(
      engine::ToJson(roll),
      R"({"RoomId":"r","Pid":"p","Index":1,"NextIndex":2,"DiceRoll":0,"HasPlayerWinInfo":true,"WinMeta":{"UserId":"p",)"
      R"("Index":0,"Rank":1,"Rewards":600,"RewardsMeta":[{"UserId":"p","Name":"Ann","Snuid":"s","Avatar":1,"Snid":2,)"
      R"("SnAvatarId":3,"Index":2,"Rank":1,"Reward":600,"GameScore":40,"FrameId":"f"},{"UserId":"","Name":"",)"
      R"("Snuid":"","Avatar":0,"Snid":0,"SnAvatarId":0,"Index":0,"Rank":0,"Reward":0,"GameScore":0,"FrameId":""}],)"
      R"("PiggyUserContribution":2,"PiggyGameContribution":3,"ChestWinnerId":"p","ChestSlotIndex":"1","ChestCount":4,)"
      R"("ChestType":"GOLD"},"Timer":9000,"IsWasteTurn":true,"PawnProgressArray":[{"PawnId":0,"UserIndex":1,)"
      R"("FinalPos":20,"Xp":2,"MovementArray":[19,20],"MoveNo":3,"MoveIndex":1,"HasCaptured":true},{"PawnId":1,)"
      R"("UserIndex":1,"FinalPos":20,"Xp":0,"MovementArray":[],"MoveNo":0,"MoveIndex":0,"HasCaptured":false}],)"
      R"("CaptureInfoArray":[{"PawnId":2,"UserIndex":3,"FinalPos":-1,"Xp":0,"MovementArray":[-1],"MoveNo":0}],)"
      R"("SelfCaptureInfoArray":[{"PawnId":3,"UserIndex":1,"FinalPos":0,"Xp":0,"MovementArray":[],"MoveNo":0}],)"
      R"("PowerupCount":1,"PowerupPrice":2,"PowerupId":"7","NextPowerupPrice":3,"NextReRollPrice":4,)"
      R"("PowerupHighlightId":"8","shouldShowPawnHighlight":false,"Counter":5,"ReRollCount":6,"ReRollPrice":7,)"
      R"("isInReRollTimeOut":true,"isFromProcessChaal":true,"GemsLeft":8})");
  EXPECT_THAT(roll.DoubleDiceRoll, ElementsAre(3, 4));
  EXPECT_THAT(roll.NextDiceReRollMeta.at("0"), ElementsAre(3, 5));
  EXPECT_THAT(roll.PawnHighlight.at(3), ElementsAre(PawnIdentifier{1, 0}, PawnIdentifier{1, 2}));
  EXPECT_EQ(roll.MoveIndexMap.at(3), 0);
  EXPECT_EQ(roll.PlayerScoreInfoMap.at("p").Rank, 1);
  EXPECT_EQ(std::pair(roll.reRollNudgeMetaData.NudgeId, roll.reRollNudgeMetaData.NewReRollTimer), std::pair(3, 2500));
  EXPECT_TRUE(roll.reRollNudgeMetaData.ShouldShowNudge);
  EXPECT_THAT(roll.WinMeta.ChestObj.coinRange, ElementsAre(5, 10));
  EXPECT_EQ(roll.WinMeta.ChestObj.opensAt, std::numeric_limits<std::int64_t>::max());
}

TEST_F(IncomingMessages, TheRulesOfTheGameDecideHowDiceAreRead) {
  Play(RuleType::CLASSIC);
  Ask().roomNumber = [] { return 100; };
  auto one = Read<DiceRollAckPacket>("DRA", kRoll);  // 166 = 4 + 31 * 2 + 100
  EXPECT_THAT(one.PowerupDiceMeta, ElementsAre(std::pair("0", 4), std::pair("7", 4)));
  EXPECT_EQ(one.DiceRoll, 3);
  EXPECT_TRUE(one.NextDiceMeta.empty() && one.MoveIndexMap.empty() && one.SelfCaptureInfoArray.empty());
  EXPECT_EQ(Read<DiceRollAckPacket>("DRA", R"({"DR":4})").DiceRoll, 4);
  EXPECT_EQ(Read<PawnMoveAckPacket>("PPA", kRoll).MoveIndexMap.at(3), 0);
  for (auto [text, dice] : {std::pair(R"({"DR":6})", 6), {R"({"DR":[6]})", 6}, {R"({"DR":[0]})", 0}})
    EXPECT_EQ(Read<GameEndPacket>("GE", text).DiceRoll, dice);

  Play(RuleType::PARCHISI_SPANISH);
  auto two = Read<PawnMoveAckPacket>("PPA", R"({"NDM":{"0":["x","3"]}})");
  EXPECT_THAT(two.NextDiceMeta.at("0"), ElementsAre(0, 3));
  EXPECT_TRUE(two.PowerupDiceMeta.empty());
  EXPECT_THAT(Read<GameEndPacket>("GE", R"({"DR":[6,5]})").DoubleDiceRoll, ElementsAre(6, 5));
  EXPECT_THAT(Read<GameEndPacket>("GE", R"({"DR":6})").DoubleDiceRoll, ElementsAre(0, 0));
}

TEST_F(IncomingMessages, ReportDiceOfTheWrongShapeAndGoOn) {
  Play(RuleType::PARCHEESI);
  const std::pair<std::string_view, std::string> cases[] = {
      {R"({"DR":4,"RI":"r"})", "DiceRollAckPacket::Deserialize Parcheesi dice roll parsing errr"},
      {R"({"RRV":[3],"RI":"r"})", "DiceRollAckPacket::Deserialize NextDiceReRollMeta parsing error!!"},
      {R"({"RRV":3,"RI":"r"})", "DiceRollAckPacket::Deserialize Parcheesi dice Re Roll parsing error!!"},
  };
  for (const auto& [text, error] : cases) {
    auto roll = Read<DiceRollAckPacket>("DRA", text);
    EXPECT_EQ(roll.RoomId, "r");
    EXPECT_THAT(roll.DoubleDiceRoll, ElementsAre(0, 0));
    EXPECT_TRUE(roll.NextDiceReRollMeta.empty());
    EXPECT_THAT(TakeReports(), ElementsAre("error " + error));
  }
}

TEST_F(IncomingMessages, AMoveTellsThePawnsAndTheWinner) {
  Ask().pawnPosition = [](int, int) { return 20; };
  auto move = Read<PawnMoveAckPacket>(
      "PPA", R"({"RI":"r","II":"i","UI":"p","IN":1,"NI":2,"PHI":"8","PC":5,"TI":9,"PW":false,"PWM":{"UI":"p"},)"
             R"("PRM":[{"finalPos":20}],"CM":[{"userIdx":3}]})");
  EXPECT_EQ(std::tuple(move.RoomId, move.InstanceId, move.Pid, move.PowerupHighlightId),
            std::tuple("r", "i", "p", "8"));
  EXPECT_EQ(std::tuple(move.Index, move.NextIndex, move.Counter, move.Timer), std::tuple(1, 2, 5, 9));
  EXPECT_TRUE(move.PawnProgressArray.at(0).HasCaptured);
  EXPECT_EQ(move.CaptureInfoArray.at(0).UserIndex, 3);
  EXPECT_EQ(move.WinMeta.Index, -1);

  // As the server in the app tells a winner
  auto won = Read<PawnMoveAckPacket>("PPA", R"({"HasPlayerWinInfo":true,"WinMeta":{"UserId":"p","Index":2},)"
                                            R"("PawnProgressArray":[{"FinalPos":-2,"MovementArray":[70,-2]}]})");
  EXPECT_EQ(std::pair(won.WinMeta.UserId, won.WinMeta.Index), std::pair(std::string("p"), 2));
  EXPECT_EQ(won.PawnProgressArray.at(0).FinalPos, -2);
}

TEST_F(IncomingMessages, AMoveQueryTellsTheCellsWithinReach) {
  auto reply =
      Read<MoveQueryResponsePacket>("MQR", R"({"RoomId":"r","Index":2,"MPO":{"5":[{"userIdx":2,"cellId":9}]}})");
  EXPECT_EQ(std::pair(reply.RoomId, reply.Index), std::pair(std::string("r"), 2));
  EXPECT_THAT(reply.MovePosMap.at(5), ElementsAre(CellIdentifier{2, 9}));
}

// ---- The end

TEST_F(IncomingMessages, AGameEndsWithItsLastMoveAndTheWinner) {
  Play(RuleType::PARCHEESI);
  auto end = Read<GameEndPacket>(
      "GE", R"({"RI":"r","II":"i","UI":"p","IN":1,"INDR":true,"IR":true,"RMT":5,"PUC":6,"PUP":7,"PUI":"8","GC":9,)"
            R"("PM":{"PRM":[{"finalPos":20}],"SCM":[{"pawnId":3}]},"PSC":{"p":{"gameScore":4}},"PWM":{"RWM":7}})");
  EXPECT_EQ(std::tuple(end.RoomId, end.InstanceId, end.Pid, end.PowerupId), std::tuple("r", "i", "p", "8"));
  EXPECT_EQ(std::tuple(end.Index, end.RematchTimer, end.PowerupCount, end.PowerupPrice, end.GamesCompleted),
            std::tuple(1, 5, 6, 7, 9));
  EXPECT_TRUE(end.IsInDiceRoll && end.IsRematchAvailable);
  EXPECT_EQ(end.SelfCaptureArray.at(0).PawnId, 3);
  EXPECT_EQ(end.PlayerScoreInfoMap.at("p").Score, 4);
  EXPECT_EQ(end.WinMeta.Index, 0);
  EXPECT_EQ(Read<GameEndPacket>("GE", "{}").WinMeta.Index, -1);

  auto rewards = Read<InGameRewardsPacket>(
      "IGR", R"({"RI":"r","IGRF":3,"ER":{"coins":500},"COLR":{"dice":["d1","d2"],"frame":7}})");
  EXPECT_EQ(rewards.RewardFor, InGameRewardFor::FTUE_SECOND_PAWN_HOME_REROLL);
  EXPECT_EQ(rewards.EconomyRewards.at("coins"), 500);
  EXPECT_THAT(rewards.CollectableRewards.at("dice"), ElementsAre("d1", "d2"));
  EXPECT_TRUE(rewards.CollectableRewards.at("frame").empty());
  EXPECT_TRUE(Read<InGameRewardsPacket>("IGR", R"({"ER":500})").EconomyRewards.empty());
}

// The server in the app writes its replies by the same tables.
TEST_F(IncomingMessages, AreWrittenWithTheSameKeys) {
  std::vector<PawnProgressInfo> moves(1);
  moves[0].UserIndex = 1;
  moves[0].MovementArray = {4, 5};
  PawnHighlightMap highlights;
  highlights[5] = {{1, 2}};
  PlayerScoreInfoDictionary scores;
  scores["p"] = {.Rank = 1, .Score = 40, .OwnScore = 30};
  std::string text = MessageText("PPA", {{"UI", "p"}, {"PRM", moves}, {"PH", highlights}, {"PSC", scores}, {"NI", -1}});
  EXPECT_EQ(text, R"({"MI":"PPA","MP":{"UI":"p","PRM":[{"userIdx":1,"pawnId":0,"finalPos":0,"xp":0,"moveNo":0,)"
                  R"("movementArray":[4,5],"moveIndex":0}],"PH":{"5":[{"userIndex":1,"pawnId":2}]},)"
                  R"("PSC":{"p":{"rank":1,"gameScore":40,"lastUpdatedTime":0}},"NI":-1}})");
  auto packet = Decode(text);
  auto& answer = dynamic_cast<PawnMoveAckPacket&>(*packet);
  EXPECT_EQ(engine::ToJson(answer.PawnProgressArray), engine::ToJson(moves));
  EXPECT_EQ(answer.PawnHighlight, highlights);

  WinMeta winner{.UserId = "p", .Index = 2, .RewardsMeta = {{.Name = "Ann", .Index = 2}}};
  packet = Decode(MessageText("GE", {{"Pid", "p"}, {"PawnProgressArray", ByName{moves}}, {"WinMeta", winner}}));
  auto& end = dynamic_cast<GameEndPacket&>(*packet);
  EXPECT_EQ(engine::ToJson(end.PawnProgressArray), engine::ToJson(moves));
  EXPECT_EQ(engine::ToJson(end.WinMeta), engine::ToJson(winner));
}

// ---- Anything

constexpr std::string_view kOthers = R"({"PT":8,"RI":"r","UI":"p","TI":1999,"UPP":{"0":12},"TIN":[{"teamId":"A"}],
    "PD":["a"],"MPO":{"5":[{"userIdx":2,"cellId":9}]},"SMS":["a"],"AFM":[true],"SMA":["1|Hi"],"ER":{"coins":500},
    "GTP":{"miniEvents":{"1":2,"35":3},"vorlPass":[4,5]},"COLR":{"dice":["d1"]},"RWB":{"prevPid":"p"},"ID":"d","T":"t",
    "XP":2147483647,"LE":5,"RoomInfo":{"WinXp":[1]},"WinMeta":{"RewardsMeta":[{"Rank":1}]},
    "PawnProgressArray":[{"MovementArray":[1]}],"ACD":{"t1":{"reward":1}},"DLP":{"currentLevel":7}})";

// Every class reads changed parameters of every message; what it refuses, it refuses by an exception.
TEST_F(IncomingMessages, BrokenOnesCostAMessageAtMost) {
  Achievement own({}, "2");
  own.UpdateConfig(std::make_shared<AchievementConfig>(AchievementConfig{.TaskList = {{"2", {}}}}), {});
  Ask().achievement = [&own] { return &own; };
  Ask().isDiceLandOn = [] { return true; };
  Ask().pawnPosition = [](int, int) { return 20; };

  std::mt19937 random(1);
  auto pick = [&random](const auto& all) { return all[random() % std::size(all)]; };
  static constexpr std::string_view ids[] = {"RA",  "HB",  "GE",  "RK",  "RIA", "RE",   "RU", "DRA", "BC",
                                             "PPA", "AP",  "LU",  "PG",  "MQR", "CK",   "FK", "SO",  "VP",
                                             "QN",  "ACN", "RMA", "RMI", "RMD", "IGI",  "FU", "FRN", "RP",
                                             "VCU", "TPN", "IGR", "RWB", "BCP", "PJVER"};
  static constexpr std::string_view values[] = {
      "null", "true",  "0",      "-1",           "13",    "2147483648", "-9223372036854775808", "1e300", "[]",
      "{}",   "[[0]]", "[null]", R"({"a":[1]})", R"("")", R"("7")",     R"("\u0000|")"};
  static constexpr RuleType rules[] = {RuleType::CLASSIC, RuleType::PARCHEESI};
  int read = 0, refused = 0;
  for (int round = 0; round < 6000; ++round) {
    std::string text(pick(std::array{kRoom, kStart, kRoll, kOthers}));
    for (auto changes = 1 + random() % 3; changes > 0; --changes) {
      std::size_t from = text.find_first_of(":[,", random() % text.size());
      std::size_t to = text.find_first_of(",]}", from == text.npos ? from : from + 1);
      if (to == text.npos)
        text[random() % text.size()] ^= static_cast<char>(1 << random() % 8);
      else
        text.replace(from + 1, to - from - 1, pick(values));
    }
    Play(pick(rules));
    try {
      Decode(fmt::format(R"({{"MI":"{}","MP":{}}})", pick(ids), text));
      ++read;
    } catch (const std::exception&) {
      ++refused;
    }
  }
  EXPECT_GT(read, 1000);
  EXPECT_GT(refused, 1000);
}

}  // namespace
