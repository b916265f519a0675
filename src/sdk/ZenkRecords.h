#pragma once
// What goes to the studio's backend and comes back, member by member.

#include <map>
#include <optional>
#include <string>

#include "engine/Json.h"

struct AuditInfo {
  std::string lastUpdated, lastLoadTime, loadLoadCountry, loadLoadCity, serverCountry, serverCity, lastLoadLat,
      lastLoadLong, lastLoadDevice, lastLoadOS;
  double lastLoadAppVersion = 0;
  std::string installOs, phoneNo, PNToken, sessionId, userEngagementId;

  static AuditInfo OfThisDevice(const std::string& phoneNo = "", const std::string& PNToken = "");

  FIELDS(lastUpdated, lastLoadTime, loadLoadCountry, loadLoadCity, serverCountry, serverCity, lastLoadLat, lastLoadLong,
         lastLoadDevice, lastLoadOS, lastLoadAppVersion, installOs, phoneNo, PNToken, sessionId, userEngagementId)
};

struct ZenkUserCallMethod {
  std::string pid, accessToken, duid, snid, method;
  engine::Json payload;
  AuditInfo auditInfo;

  FIELDS(pid, accessToken, duid, snid, method, payload, auditInfo)
};

struct ZenkFetchFriends {
  std::string pid, accessToken;

  FIELDS(pid, accessToken)
};

struct ZenkFriendRequest {
  std::string pidSender, pidReceiver, accessToken;

  FIELDS(pidSender, pidReceiver, accessToken)
};

struct ZenkRemoveFriend {
  std::string pidSelf, pidToRemove, accessToken;

  FIELDS(pidSelf, pidToRemove, accessToken)
};

struct ZenkUserEngagementEvent {
  std::string pid, accessToken, method, payload;

  FIELDS(pid, accessToken, method, payload)
};

struct GenericPopupData {
  bool show = false;
  std::string title, message, buttonText, imageUrl, buttonClickRedirectUrl;
  bool isSoft = false;

  FIELDS(show, title, message, buttonText, imageUrl, buttonClickRedirectUrl, isSoft)
};

struct PlayerLoadResponse {
  std::string pid;
  bool isNewUser = false;
  std::string accessToken, avTalkAppId;
  int updateType = 0;
  std::int64_t expiryTime = 0;
  std::map<std::string, std::string> zenkData, cohortsData, expVariantData;
  engine::Json configs, playerData, data;
  GenericPopupData genericPopupData;

  FIELDS(pid, isNewUser, accessToken, avTalkAppId, updateType, expiryTime, zenkData, cohortsData, expVariantData,
         configs, playerData, data, genericPopupData)
};

struct FriendData {
  std::string snid;  // only of friends from the social network
  std::string pid;
  bool isOnline = false;
  engine::Json friendData;

  FIELDS(snid, pid, isOnline, friendData)
};

struct FriendRequests {
  std::map<std::string, FriendData> sent, received;

  FIELDS(sent, received)
};

struct PlayerFriends {
  std::map<std::string, FriendData> fbFriends, guestFriends;
  FriendRequests friendRequests;

  FIELDS(fbFriends, guestFriends, friendRequests)
};

struct PlayerFriendsResponse {
  std::string pid;
  PlayerFriends friends;

  FIELDS(pid, friends)
};
