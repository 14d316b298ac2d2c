/*
 * Passes requests to the maker's SDK through gPexToSDK and starts the listeners that live as long
 * as the game. A call takes one of two ways: SDKCall is a flow of its own whose answer and events
 * come later through callbacks, while megabytes() reads its number from the reply at once. The
 * step s1() sets gGameSDK first, then initialises the bridge, and only then sends settings and
 * starts listeners, so that order has to stay.
 */
#include "app/game/gameFlow/sdk/GameSDK.h"

#include "app/common/ConfigManager.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"

namespace game {

GameSDK *gGameSDK = nullptr;

namespace {

// A copy for the log, without what would let its reader play as somebody else or find him.
Value masked(const Value &value)
{
	// The walk goes over the original while the copy is changed, so no entry moves under the loop.
	// Nested tables are masked too: {args: {userId: 7, level: 3}} becomes {args: {userId: "***",
	// level: 3}}. Only these three key names are covered, so a new private field has to be added
	// to the test.
	Value copy = value.clone();
	for (auto [key, item] : value.entries())
		if (key == "authId" || key == "userId" || key == "deviceId")
			copy.set(key, "***");
		else if (item.isTable() || item.isList())
			copy.set(key, masked(item));
	return copy;
}

// One call on its way.
class SDKCall : public vandoContext {
public:
	STEPS(SDKCall, s1, event, final)
	SDKCall(std::string name, Value args) : method_(std::move(name)), args_(std::move(args)) {}

private:
	void s1()
	{
		// Both callbacks hold this object's address, so they must not outlive it; final() sees to
		// that.
		auto call = gPexToSDK->Pex2SDK(*this, {.name = method_,
											   .args = args_,
											   .cb = [this](const Value &answer) { onAnswer(answer); },
											   .cbEvent = [this](const Value &event_) { onEvent(event_); }});
		session_ = call.session;
		Value response = Value::table({{"code", call.response.code}, {"data", call.response.data}});
		// Sent before the code is tested, so the parent hears of a refused call too. A refused one
		// then stops without output(), and whoever waits gets no value.
		upwardNotify(Value::table({{"event", "sdk_call"}, {"response", response}, {"session", session_}}));
		if (call.response.code != ZVKPexToSDK::accepted)
			stop();
	}
	void onAnswer(const Value &answer)
	{
		log("======callback:" + method_ + Json::encode(masked(answer)));
		// Set before stop(), because final() reads it to decide whether the session still has to
		// be unregistered. The masked copy is for the log alone; output() hands on the full
		// answer.
		isAnswered_ = true;
		output(answer);
		stop();
	}
	void onEvent(const Value &event_)
	{
		log("=====event:" + method_ + Json::encode(masked(event_)));
		upwardNotify(Value::table({{"event", "sdk_event"}, {"response", event_}}));
	}
	void final()
	{
		// A call that was refused, or stopped while waiting, takes its callbacks back here.
		if (!isAnswered_)
			gPexToSDK->unregister(session_);
		log("========= tabMachine:(GameSDK:tabSDK):" + method_ + " final =========");
	}

	std::string method_;
	Value args_;
	ZVKPexToSDK::Session session_ = 0;
	bool isAnswered_ = false;
};

int64_t megabytes(const char *question, int64_t otherwise)
{
	// A refusal gives the caller's fallback, so a reader can't tell it from a real figure: 0 for
	// disk space may mean a full disk or no reply.
	auto response = gPexToSDK->Pex2SDK(question);
	return response.code == ZVKPexToSDK::accepted ? response.data.toWhole() : otherwise;
}

} // namespace

TabOf<Value> GameSDK::tabSDK(std::string name, Value args)
{
	return Tab::of<SDKCall>(std::move(name), std::move(args));
}

void GameSDK::s1()
{
	gGameSDK = this;
	gPexToSDK->init();
	setLogLevel(ZVKPexSDKEnum::LogLevel::LevelError);
	setAppLanguage(gConfig->getLanguage());
	// Captures nothing and goes through gGameSDK, since gConfig can call it after this object has
	// ended and final() has set the pointer to null. The later steps don't depend on the SDK and
	// run in either case.
	gConfig->languageChosen = [](const std::string &language, bool dontInitIM) {
		if (gGameSDK) {
			gGameSDK->setAppLanguage(language);
			if (!dontInitIM && !gGameSDK->deviceId.empty()) // before a login there is no chat
				gGameSDK->chat.IMInit();
		}
		if (gGameFlowContext && gGameFlowContext->gameLogin) // or a reconnect would set the former one again
			gGameFlowContext->gameLogin->setLoginInfoLang(language);
		FirebaseCrashlytics::getInstance().languageSet();
		soundAux->loadLanguageAcb();
	};
	getAppInfo();
	getNetworkStatus();
	safeCall(tabAccountListener(), "accountListner");
	listenToSupport();
	safeCall(tabPayInit(), "payInit");
	safeCall(tabRequestBizInfo(), "requestBizInfo");
	listenToPush();
	safeCall(chat.tabVisibleListener(), "tabIMVisibleListener");
	if (device().platform == "android")
		safeCall(listener(MethodName_Update_init,
						  [this](const Value &args) {
							  // Once true it stays true: a later event with another action adds
							  // false and changes nothing.
							  bIsUpateInited |= args["action"] == ZVKPexSDKEnum::UpdateCallBackAction::initResult;
						  }),
				 "updateListener");
}

void GameSDK::safeCall(const Tab &tab, const std::string &flowName)
{
	// Stopping comes first; the other way round it would end the child just started.
	stop(flowName);
	call(flowName, tab);
}

int GameSDK::getNetworkStatus()
{
	using Status = ZVKPexSDKEnum::AFNetworkReachabilityStatus;
	switch (device().connection) {
	case DeviceFacts::none: return networkStatus = Status::NotReachable;
	case DeviceFacts::wifi: return networkStatus = Status::ReachableViaWiFi;
	case DeviceFacts::mobile: return networkStatus = Status::ReachableViaWWAN;
	}
	// Reached when the connection is none of the three cases, so networkStatus is written on every
	// path.
	return networkStatus = Status::Unknown;
}

int64_t GameSDK::getAvailableMemory() const
{
	return megabytes(MethodName_ToolKit_getAvailableMemory, 4096);
}
int64_t GameSDK::getUsedMemory() const
{
	return megabytes(MethodName_ToolKit_getUsedMemory, 0);
}
int64_t GameSDK::getAvailableDiskSpace() const
{
	return megabytes(MethodName_ToolKit_getAvailableDiskSpace, 0);
}
int64_t GameSDK::getTotalMemory() const
{
	return megabytes(MethodName_ToolKit_getTotalMemory, 8192);
}

} // namespace game
