#pragma once

#include "app/game/gameFlow/sdk/GameChat.h"

#include <deque>

namespace game {

class GameSDK;
extern GameSDK *gGameSDK; // null before the root flow has made it

// The one owner of the maker's SDK: asks it, listens to it, and keeps what it tells of the account.
//
// The root flow makes it as its child "gameSDK" and stops it with the client; its listeners are its children.
// GameSDK.cpp has the calls, accounts.cpp who plays, reports.cpp what the maker's statistics are told.
class GameSDK : public vandoContext {
public:
	STEPS(GameSDK, s1, event, final)

	std::string deviceId;               // these three from the last login
	Value authId = 0, userId = 0;       // the first is a secret: it goes to the game's server and nowhere else
	Value accountInfo = Value::table(); // {userId}
	std::vector<int> platforms;         // accountPlatform members bound to the account
	Value appInfo = Value::table();
	int networkStatus = ZVKPexSDKEnum::AFNetworkReachabilityStatus::Unknown;
	GameChat chat;

	// One call. Puts out the answer, {args}, or nothing when it was refused. Tells upwards {event = "sdk_call", response,
	// session} at once and {event = "sdk_event", response} for each event; a listener never ends by itself.
	static TabOf<Value> tabSDK(std::string name, Value args = {});
	static Tab listener(const char *method, std::function<void(const Value &args)> told); // each event of a method
	void safeCall(const Tab &tab, const std::string &flowName); // in the place of the running child of that name

	// --- who plays
	TabOf<bool> tabLogin(); // up to three tries
	Tab tabUpdatePlayer();  // tells the SDK who the player is
	Tab tabShowPolicyTerms();
	void online();
	void reline();
	void offline();
	void setAppVersion(const std::string &version);
	void setAppLanguage(const std::string &code);
	void setLogLevel(int level);
	std::string getSdkVersion() const; // "": it doesn't tell
	std::optional<Value> getAppInfo();
	std::optional<Value> getUserInfo();
	void showUserCenter();
	void showBindAccountView();
	void showSwitchAccountView();
	void showStartNewGameView();
	void hidePolicyTerms();
	bool getAccountBindStatus(int platform) const;
	bool isAccountBind() const;
	bool currentUserIsBindGameCenter() const;
	std::vector<int> getBindPlatform() const;

	// --- buying, in payments.cpp. Goods are those of gift_config_new; DiamondCtrl orders and buys them.
	Value tProductList = Value::table(), tSubscriptonList = Value::table(); // the store's records, by its product id
	struct Price {
		double number = 0;
		std::string currency, text; // "$", "$4.99"; "": there is no price
	};
	struct Purchase {
		int purchaseState = -1; // 0: paid; the pay kit's own otherwise
		std::string message;
	};
	void getProductList();                          // asks the store; MESSAGE_TRADE_PRODUCT_LIST_UPDATE
	Value getProduct(const Value &productID) const; // {productId, displayPrice, currency}, or nothing
	Value getProductByPaymentID(int64_t paymentID) const;
	Price getProductPricrInfo(int64_t paymentID, const std::string &price = {}) const; // the store's, else the given one
	std::optional<Value> getPurchaseInfo(const std::string &sOrderID, int64_t nGoodsID, int64_t nCreateTime = 0) const;
	std::optional<Value> getSubscriptonInfo(const std::string &sOrderID, int64_t nGoodsID, int64_t nCreateTime = 0) const;
	TabOf<Purchase> tabPurchase(const std::string &sOrderID, int64_t nGoodsID, int64_t nCreateTime = 0);
	TabOf<Purchase> tabSubscribe(const std::string &sOrderID, int64_t nGoodsID, int64_t nCreateTime = 0);
	Tab tabGetProductList();
	Tab tabGetSubscriptionList();
	Tab tabGetSubscriptionStatus();
	Value getSubscripton(const Value &productID) const { return tSubscriptonList[productID.toText()]; }
	static Value transToGoodsDetail(const Value &content); // {items by id, gold: crystals} of a list of rewards
	void setGameReviewing(bool bReviewing);
	void restoreTransaction();

	// --- sharing and permissions, in sharing.cpp. Each ends in a message; a call that is refused in none.
	ENUM(ShareType, Link = 1, Photo);
	// config: {title, description, urlString, thumbImageURLString} of a link, {photoUrlString} of a picture. Without a platform
	// (ZanvikSharePlatform) the first that is bound to the account. MESSAGE_SDK_SHARE_WITH_PLATFORM_SUCCESS, _CANCEL or _FAIL
	// {shareType}.
	static Tab tabShare(std::optional<int> platform, const Value &config, int shareType = ShareType::Link);
	static Tab tabAccessForAudio();    // MESSAGE_SDK_ACCESS_AUDIO_SUCCESS or _FAIL
	static Tab tabAccessForAlbum();    // MESSAGE_SDK_ACCESS_ALBUM_SUCCESS or _FAIL
	static Tab tabOpenSystemSetting(); // MESSAGE_SDK_OPEN_SYSTEM_SETTING_SUCCESS or _FAIL
	void shareChatUI();
	void registerPushNotifications() { registerForPushNotifications(); }
	void registerForPushNotifications();
	void openPushNotificationsSettings();
	int getPushAuthorizationState() const;      // ZanvikPushAuthorizationStatus
	int getAuthorizationStatusForAlbum() const; // ZVKAutoriztionStatus
	int getAuthorizationStatusForAudio() const;
	int getUserNotificationType() const; // ZVKUserNotificationType

	// --- adverts that pay, in adverts.cpp. What one brings comes from the server, as adSuccessSync.
	std::string getDefaultUnitID() const; // "" on a desktop
	void ADInit();                        // once a run; "ad_init_flag-bool" is true from then on
	std::optional<Value> isReady(const std::string &unitID, const std::string &placementID = "0", const std::string &uuid = "",
								 bool isClick = false);
	bool hasLoadedAd(const std::string &unitID) const;
	void preloadAD(const std::string &unitID = {},
				   const std::string &placementID = "0"); // MESSAGE_ADVERTISEMENT_UPDATE when it is there
	void showAD(bool isClick = false, const std::string &unitID = {}, const std::string &placementID = "0");
	void showADError(int errorCode) const; // under a developers' switch
	void setTestDeviceIdentifiers();
	void setApplicationVolume(std::optional<double> volume = {}); // 0 to 1; unless given, that of the music
	void setApplicationMuted();
	void setMaxAdContentRating();
	void tagForChildDirectedTreatment();
	void showAdInspector();
	ENUM(AdState, NONE, LOADING, LOADED, FAILED, SHOWN);
	int testPreloadAdState = AdState::NONE; // for the developers' panel

	// --- the SDK's own pages and the network, in support.cpp
	void showFAQ();
	void showMyIssues(const std::string &entry); // from where: "Setting"
	void showFAQSection(int sectionCode);
	void showSingleFAQ(int code);
	void showCommunity();
	void showQuestionNaireView(const std::string &url);
	void showLotteryViewWithPlayerId(const std::string &playerId, const std::string &playerName, int serverId,
									 const Value &codes);
	void showEventNoticeView();
	void showH5Page(const std::string &url);
	int getSDKReachabilityStatus() const; // AFNetworkReachabilityStatus, as the SDK sees it
	Value getDeviceId() const;            // -1: it doesn't tell
	std::string getDeviceLanguage() const;
	int faqUnReadMessageNum = 0;            // answers of the customer service; MESSAGE_SDK_FAQ_UNREAD_MESSAGE
	std::deque<std::string> pushEventCache; // screens that support pages have asked for
	void pushSupportEvent();                // opens the first of them

	// --- the large file that Android's store keeps beside the game, in expansion.cpp
	bool bIsUpateInited = false;         // the store's way to it is ready
	Value checkOBB() const;              // false: it is here; nothing: nobody can tell
	void checkAndDownloadOBB() const;    // without hearing how that goes
	static Tab tabCheckAndDownloadOBB(); // tells upwards {event = "obb_event_progress", "..._result"..., response}
	std::string getObbFilePath() const;  // "": there is none

	// --- what the maker's statistics are told
	void reportFinishGuide();
	void reportLevel(int level);
	void reportStartCheckout();
	void reportCancelPay();
	void reportPay(const Value &purchase);
	void reportJoinGroup();
	void reportAlliance();
	void reportPvp();
	void reportEnterGameStore();
	void reportEnterGiftBagStore();
	void reportGetGift();
	void reportConsumerGold();
	void reportShare();
	void reportCustomEvent(const Value &eventName, const Value &parameters = {}, std::vector<int> platforms = {}); // none: all
	void ZVKReportEvent(const std::string &eventName, const Value &parameters);
	void ZVKReportError(const std::string &errorName, const std::string &errorMsg);

	// --- the device
	int getNetworkStatus();             // AFNetworkReachabilityStatus, as the device sees it
	int64_t getAvailableMemory() const; // in megabytes, as the others
	int64_t getUsedMemory() const;
	int64_t getTotalMemory() const;
	int64_t getAvailableDiskSpace() const;

private:
	void s1();
	void final() { gGameSDK = nullptr; }
	Tab tabAccountListener();
	void onAccountEvent(const Value &event);
	void listenToSupport();
	void listenToPush();
	void listenToUnread();
	void onSupportEvent(int action);
	Tab tabPayInit();
	Tab tabRequestBizInfo();
	Flow<> takeList(Context &c, std::string method, Value args, Value GameSDK::*list);
	Flow<Purchase> pay(Context &c, std::string method, std::optional<Value> info);
	Flow<bool> login(Context &c);
	Tab tabInitAD();
	Tab tabPreloadAD(const std::string &unitID, const std::string &placementID);
	Tab tabShowAD(const std::string &unitID, const std::string &placementID, const std::string &uuid);
	int64_t lastPreloadCallTime = 0;
};

} // namespace game
