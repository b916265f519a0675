#pragma once
// What friends bring by links: referral codes, lucky keys, requests of the social network. They wait here until the
// lobby can claim them.

#include <map>

#include "engine/Event.h"
#include "foundation/AbstractController.h"
#include "foundation/Enums.h"
#include "foundation/OrderedMap.h"
#include "social/ShareLinkController.h"

struct EarnChipsResponse;
struct ReceiptGetResponse;
struct UserGetResponse;
struct UserReferralData;
template <class T>
struct ResponsePayload;

class PromoController : public AbstractController<PromoController> {
 public:
  void OnUserGetResponse(const UserGetResponse& reply);
  void OnReceiptGerRespnse(const ReceiptGetResponse& receipt);

  // ---- From links
  void OnLuckyKeyCode(const std::string& code);
  void OnWhatsappLinkCode(const std::string& code, const std::string& source);  // a referral, whatever brought it
  void OnFacebookLink(const std::string& requestId);

  bool canClaimWhatsAppReferral() const { return !whatsAppCode_.empty(); }
  bool canClaimLuckyKey() const { return !luckyKeyCode_.empty(); }
  bool canShowFtueOnLobby() const { return ShouldShowErrorPopup && !canClaimWhatsAppReferral() && !canClaimLuckyKey(); }

  void ShowUpdatePromoPopup();  // in the lobby: a friend plays what this app is too old for

  // ---- Those who have followed the player's invitations, and what they bring him. It is saved with him.
  const UserReferralData& ReferralData() const;  // an empty one when the server tells of none
  void SetReferralData(const UserReferralData& data);
  bool UserEligibleForInvitePopupOnResultScreen() const;  // he has played enough of late

  // Asks for what a friend's code brings (WhatsApp, whatever brought it), or for what waits for those who have joined
  // (LinkSharing). False when nothing is asked for.
  bool ClaimPromotionReward(PromotionType type, const std::string& code, const std::string& source);
  engine::Event<> OnPromotionClaimed;  // or refused
  // What has been collected; ReferralData still tells how it was before.
  engine::Event<const UserReferralData&> OnReferralCollected;
  std::int64_t ReferalBonusGrant() const { return refGrant_; }  // coins for each of the two
  bool CanEnterCode() const { return CanUsePromo(PromotionType::WhatsApp) && !IsReferalShowed; }

  bool CanUsePromo(PromotionType type) const;
  bool IsReferralIncentivesEnabled() const;
  bool IsPromoSharingEnabled() const;
  void SetReferralLinks();             // those that the player shares; they are kept
  std::string GetLuckyKeyUrl() const;  // the link that brings a friend a lucky key
  bool ShouldShowErrorPopup = true;    // after a claim that failed
  bool IsReferalShowed = false;        // one was claimed in this run
  bool IsInvitingAfterGame = false;    // he has shared his code from a result; telemetry counts all later ones so

 private:
  void OnClaimed(ResponsePayload<EarnChipsResponse>& reply, bool isErrorShown);
  void LinkGeneratedCallback(const std::string& url, ShareType type);

  std::map<ShareType, engine::RoutineHandle> links_;  // on their way
  std::string luckyKeyCode_, whatsAppCode_, source_, fbRequestId_;
  std::map<std::string, std::string> luckyKeyUrls_;  // by the player's lucky code
  bool hideReferralCode_ = false;                    // he may enter none any more
  std::int64_t refGrant_ = 0;
  OrderedMap<PromotionType, int> promotionUsedCountMap_;
};
extern template void AbstractController<PromoController>::Make();
