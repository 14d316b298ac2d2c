#include "app/common/gameMessageManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/LinkCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"

// What a phone's SDK tells by itself: of its pages of support, of the network and of pushed messages.
namespace game {

using ZVKPexSDKEnum::ZVKGameSupportAction;

Tab GameSDK::listener(const char *method, std::function<void(const Value &args)> told)
{
	return Tab{{"s1", [method](Context &c) { c.call("s2", tabSDK(method)); }},
			   {"s2_event", [told = std::move(told)](Context &, const Value &message) {
					if (message["event"] == "sdk_event")
						told(message["response"]["args"]);
					return false;
				}}};
}

void GameSDK::listenToSupport()
{
	safeCall(listener(MethodName_Support_setGameSupportCallback, [this](const Value &args) { onSupportEvent(args["action"].toInt()); }),
			 "supportListener");
	safeCall(listener(MethodName_Support_setReachabilityStatusChangeBlock,
					  [this](const Value &args) {
						  networkStatus = args["networkStatus"].toInt(ZVKPexSDKEnum::AFNetworkReachabilityStatus::Unknown);
						  log("the network has changed: " + std::to_string(networkStatus));
						  if (hasCtrl<LinkCtrl>())
							  ctrl<LinkCtrl>().checkAndDoQuickPing();
					  }),
			 "reachabilityStatusChangeListener");
	safeCall(listener(MethodName_Push_registerDidReceiveMessageCallback,
					  [](const Value &args) { log("a pushed message: " + args["action"].toText() + " " + Json::encode(args["data"])); }),
			 "tabRegisterDidReceiveMessageCallback");
}

// Of the account that has just logged in.
void GameSDK::listenToUnread()
{
	safeCall(listener(MethodName_FAQ_setUnreadMessageBlock,
					  [this](const Value &args) {
						  if (!args.has("unreadCount"))
							  return;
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
	case ZVKGameSupportAction::OpenGameMall: pushEventCache.push_back("TradeMainView"); break;
	case ZVKGameSupportAction::OpenEventCenter: pushEventCache.push_back("ActivityCenterView"); break;
	case ZVKGameSupportAction::OpenGameMailList: pushEventCache.push_back("MailListView"); break;
	case ZVKGameSupportAction::OpenGameInfoCenter: gPexToSDK->Pex2SDK(MethodName_Support_showEventNoticeView); break;
	case ZVKGameSupportAction::PauseMusic: soundAux->pauseAll(); break;
	case ZVKGameSupportAction::ResumeMusic: soundAux->restoreAll(); break;
	default: break;
	}
}

void GameSDK::pushSupportEvent()
{
	if (pushEventCache.empty())
		return;
	std::string viewName = std::move(pushEventCache.front());
	pushEventCache.pop_front();
	gUIMgr->show(viewName);
}

} // namespace game
