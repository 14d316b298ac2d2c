/*
 * Keeps listening to what the SDK reports by itself, and opens its pages. listener builds a Tab
 * that subscribes to one SDK method and passes the arguments of its events to a function. Support
 * events either act at once or leave a view's name in pushEventCache, from which pushSupportEvent
 * shows one view per call. Pages are opened without looking at the response, while the questions
 * at the end return the SDK's answer or a fallback.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/LinkCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"

// What a phone's SDK tells by itself: of its pages of support, of the network and of pushed messages.
namespace game {

using ZVKPexSDKEnum::ZVKGameSupportAction;

Tab GameSDK::listener(const char *method, std::function<void(const Value &args)> told)
{
	// The subscription runs as the child "s2", and its events come back to the handler named after
	// it, "s2_event". The two names must be changed together.
	return Tab{{"s1", [method](Context &c) { c.call("s2", tabSDK(method)); }},
			   {"s2_event", [told = std::move(told)](Context &, const Value &message) {
					// Other events of the child are ignored. Unlike answered in the sharing code,
					// this calls told for each event, not once.
					if (message["event"] == "sdk_event")
						told(message["response"]["args"]);
					return false;
				}}};
}

void GameSDK::listenToSupport()
{
	safeCall(listener(MethodName_Support_setGameSupportCallback,
					  [this](const Value &args) { onSupportEvent(args["action"].toInt()); }),
			 "supportListener");
	safeCall(listener(MethodName_Support_setReachabilityStatusChangeBlock,
					  [this](const Value &args) {
						  using Status = ZVKPexSDKEnum::AFNetworkReachabilityStatus;
						  // An answer without a usable status counts as Unknown.
						  networkStatus = args["networkStatus"].toInt(Status::Unknown);
						  // Whatever is neither offline nor Wi-Fi is treated as mobile, Unknown
						  // included, so that a doubtful network is taken for one that may cost
						  // money. It is set before the calls below, which then find the new
						  // state.
						  device().connection = networkStatus == Status::NotReachable       ? DeviceFacts::none
												: networkStatus == Status::ReachableViaWiFi ? DeviceFacts::wifi
																							: DeviceFacts::mobile; // may cost
						  log("the network has changed: " + std::to_string(networkStatus));
						  // The phone can report a change when LinkCtrl or gGameHDRes doesn't
						  // exist, so both are tested.
						  if (hasCtrl<LinkCtrl>())
							  ctrl<LinkCtrl>().checkAndDoQuickPing();
						  if (gGameHDRes)
							  gGameHDRes->checkWifiAutoDown();
					  }),
			 "reachabilityStatusChangeListener");
}

void GameSDK::listenToPush()
{
	safeCall(listener(MethodName_Push_registerDidReceiveMessageCallback,
					  [](const Value &args) {
						  log("a pushed message: " + args["action"].toText() + " " + Json::encode(args["data"]));
					  }),
			 "tabRegisterDidReceiveMessageCallback");
}

// Of the account that has just logged in.
void GameSDK::listenToUnread()
{
	safeCall(listener(MethodName_FAQ_setUnreadMessageBlock,
					  [this](const Value &args) {
						  // An event without a count leaves the last known number alone instead of
						  // resetting it to 0.
						  if (!args.has("unreadCount"))
							  return;
						  // Both copies are set before the message goes out, so that listeners
						  // read the new number from either.
						  faqUnReadMessageNum = gGlobalVal->RedCustomerService = args["unreadCount"].toInt();
						  send("MESSAGE_SDK_FAQ_UNREAD_MESSAGE");
					  }),
			 "FAQUnreadMessageListener");
	// Its pages want a listener, too; the game itself shows nothing of what is unread there.
	safeCall(listener(MethodName_Community_setUnreadMessageBlock, [](const Value &) {}), "CommunityUnreadMessageListener");
}

void GameSDK::onSupportEvent(int action)
{
	switch (action) {
	// The game's own views are only queued here, by name; they open when pushSupportEvent is
	// called.
	case ZVKGameSupportAction::OpenGameMall: pushEventCache.push_back("TradeMainView"); break;
	case ZVKGameSupportAction::OpenEventCenter: pushEventCache.push_back("ActivityCenterView"); break;
	case ZVKGameSupportAction::OpenGameMailList: pushEventCache.push_back("MailListView"); break;
	case ZVKGameSupportAction::OpenGameInfoCenter: showEventNoticeView(); break;
	// These act on music, effects and voices alike, and need soundAux to exist. Resuming also
	// lifts a pause that was set for another reason.
	case ZVKGameSupportAction::PauseMusic: soundAux->pauseAll(); break;
	case ZVKGameSupportAction::ResumeMusic: soundAux->restoreAll(); break;
	default: break;
	}
}

void GameSDK::pushSupportEvent()
{
	if (pushEventCache.empty())
		return;
	// The name is taken out before the view is shown, so a further call made while it opens gets
	// the next one. With "TradeMainView" and "MailListView" queued, the first call shows the
	// former and the second the latter.
	std::string viewName = std::move(pushEventCache.front());
	pushEventCache.pop_front();
	gUIMgr->show(viewName);
}

// --- pages

void GameSDK::showFAQ()
{
	gPexToSDK->Pex2SDK(MethodName_FAQ_showFAQ);
}
void GameSDK::showMyIssues(const std::string &entry)
{
	gPexToSDK->Pex2SDK(MethodName_FAQ_showMyIssues, Value::table({{"entry", entry}}));
}
void GameSDK::showFAQSection(int sectionCode)
{
	gPexToSDK->Pex2SDK(MethodName_FAQ_showFAQSection, Value::table({{"sectionCode", sectionCode}}));
}
void GameSDK::showSingleFAQ(int code)
{
	gPexToSDK->Pex2SDK(MethodName_FAQ_showSingleFAQ, Value::table({{"code", code}}));
}
void GameSDK::showCommunity()
{
	gPexToSDK->Pex2SDK(MethodName_Community_showCommunity);
}
void GameSDK::showEventNoticeView()
{
	gPexToSDK->Pex2SDK(MethodName_Support_showEventNoticeView);
}
void GameSDK::showH5Page(const std::string &url)
{
	gPexToSDK->Pex2SDK(MethodName_Support_showH5Page, Value::table({{"url", url}}));
}

void GameSDK::showQuestionNaireView(const std::string &url)
{
	log("onGoToClick " + url);
	gPexToSDK->Pex2SDK(MethodName_Support_showQuestionNaireView, Value::table({{"url", url}}));
}

void GameSDK::showLotteryViewWithPlayerId(const std::string &playerId, const std::string &playerName, int serverId,
										  const Value &codes)
{
	gPexToSDK->Pex2SDK(
		MethodName_Support_showLotteryViewWithPlayerId,
		Value::table({{"playerId", playerId}, {"playerName", playerName}, {"serverId", serverId}, {"codes", codes}}));
}

// --- questions

static Value asked(const char *method, const Value &otherwise)
{
	// Data is used only from an accepted call. Otherwise the caller's own fallback is returned, so
	// each question decides what no answer looks like.
	auto response = gPexToSDK->Pex2SDK(method);
	return response.code == ZVKPexToSDK::accepted ? response.data : otherwise;
}

int GameSDK::getSDKReachabilityStatus() const
{
	constexpr int unknown = ZVKPexSDKEnum::AFNetworkReachabilityStatus::Unknown;
	// Unknown is given twice: once for a call that isn't accepted, once for accepted data that
	// holds no number.
	return asked(MethodName_Support_getCurrentReachabilityStatus, unknown).toInt(unknown);
}
Value GameSDK::getDeviceId() const
{
	// The fallback is the number -1, so callers must not take the result for text without
	// checking.
	return asked(MethodName_Support_getDeviceId, -1);
}
std::string GameSDK::getDeviceLanguage() const
{
	return asked(MethodName_Support_getDeviceLanguage, "").toText();
}

} // namespace game
