#pragma once
// What friends bring by links: referral codes, lucky keys, requests of the social network. They wait here until the
// lobby can claim them.

#include "actions/IAction.h"
#include "engine/Event.h"
#include "foundation/AbstractController.h"
#include "foundation/Enums.h"
#include "foundation/OrderedMap.h"
#include "social/ReferralLinks.h"

struct EarnChipsResponse;
struct LuckyKeyClaimResponse;
struct PromoData;
struct ReceiptGetResponse;
struct UserGetResponse;
struct UserReferralData;
template <class T>
struct ResponsePayload;

class PromoController : public AbstractController<PromoController> {
 public:
  void OnUserGetResponse(const UserGetResponse& reply);
  void OnReceiptGerRespnse(const ReceiptGetResponse& receipt);

  // ---- Codes from links. They wait until the servers know the player and he is in the lobby.
  void OnLuckyKeyCode(const std::string& code);
  void OnWhatsappLinkCode(const std::string& code, const std::string& source);  // a referral, whatever brought it
  void OnFacebookLink(const std::string& requestId);

  bool canClaimWhatsAppReferral() const { return !whatsAppCode_.text.empty(); }
  bool canClaimLuckyKey() const { return !luckyKeyCode_.text.empty(); }
  bool canShowFtueOnLobby() const;  // no code waits

  // In the lobby: claims one of the codes, if asked to; tells the player of a friend who has come by his own, and shows
  // him the popup that the server has defined.
  void CheckAndShowPromoPopup(bool checkRefCode);
  void ClaimLuckyKey(const std::string& code) { ClaimKey({code}); }

  // ---- Popups that the server defines
  static bool CanShow(const PromoData& promo);           // its kind is known, and its picture is there
  static std::string PictureOf(const PromoData& promo);  // its file in the data folder; empty without a fitting name
  void OnPromoUIActionTrigger(const PromoData& promo);   // goes its way within the app: /store/coins
  void ShowUpdatePromoPopup();                           // a friend plays what this app is too old for

  // ---- Those who have followed the player's invitations, and what they bring him. It is saved with him.
  const UserReferralData& ReferralData() const;  // an empty one when the server tells of none
  void SetReferralData(const UserReferralData& data);
  bool UserEligibleForInvitePopupOnResultScreen() const;  // he has played enough of late

  // Asks for what a friend's code brings (WhatsApp, whatever brought it), or for what waits for those who have joined
  // (LinkSharing). False when nothing is asked for.
  bool ClaimPromotionReward(PromotionType type, const std::string& code, const std::string& source) {
    return Claim(type, {code, source}, nullptr);
  }
  engine::Event<> OnPromotionClaimed;  // or refused
  // What has been collected; ReferralData still tells how it was before.
  engine::Event<const UserReferralData&> OnReferralCollected;
  std::int64_t ReferalBonusGrant() const { return refGrant_; }  // coins for each of the two
  bool CanEnterCode() const { return CanUsePromo(PromotionType::WhatsApp) && !IsReferalShowed; }

  bool CanUsePromo(PromotionType type) const;
  bool IsReferralIncentivesEnabled() const;
  bool IsPromoSharingEnabled() const;
  void SetReferralLinks();  // fetches those that the player shares
  std::string GetLuckyKeyUrl() const { return links_.OfLuckyKey(); }
  bool IsReferalShowed = false;      // one was claimed in this run
  bool IsInvitingAfterGame = false;  // he has shared his code from a result; telemetry counts all later ones so

 private:
  struct Code {
    std::string text, source;
    bool isQuiet = false;  // he isn't told that it was wrong
  };

  void ClaimWaitingCode();
  void ClaimKey(const Code& code);
  void OnKeyClaimed(ResponsePayload<LuckyKeyClaimResponse>& reply, const Code& code);
  bool Claim(PromotionType type, const Code& code, Code* home);  // where it has waited; null for one that he has typed
  void OnClaimed(ResponsePayload<EarnChipsResponse>& reply, const Code& code, Code* home);
  static void TellFailure(bool isLost, const Code& code, Code* home);
  static void Tell(const ActionPtr& popup, const Code* home);
  void CongratulateOnFriend();
  void OfferServerPopup();
  void DownloadPicture(const PromoData& promo);

  std::string pid_;                                 // whose all of this is
  Code luckyKeyCode_, whatsAppCode_, fbRequestId_;  // the last one of a request in the social network
  Code tableCode_;                                  // of who has invited him to a private table
  ReferralLinks links_;
  bool hideReferralCode_ = false;  // he may enter none any more
  std::int64_t refGrant_ = 0;
  OrderedMap<PromotionType, int> promotionUsedCountMap_;
};
extern template void AbstractController<PromoController>::Make();
