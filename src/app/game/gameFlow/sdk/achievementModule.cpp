/*
 * Passes the player's earned achievements to the phone's achievement service through calls to
 * native code, with one native class for Android and another for iOS. Entering the game on a phone
 * first starts the native side and then uploads what has been earned so far. Whether the player is
 * connected comes back later through two native callbacks, which reach the module by its global
 * pointer and store the answer in its flags. The list to upload is worked out from the
 * controller's current achievements and the table that holds the service's ids.
 */
#include "app/game/gameFlow/sdk/achievementModule.h"

#include "app/common/ConfigManager.h"
#include "app/common/util/display.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/AchievementCtrl.h"
#include "app/game/gameFlow/sdk/nativeCallbacks.h"
#include "engine/base/Log.h"
#include "engine/media/DeviceFacts.h"

namespace game {

AchievementModule *achievementModule = nullptr;

namespace {

const Manager<AchievementModule> achievementModuleEntry{"achievementModule", Stage::BEFORE};

constexpr const char *google = "AchievementModule", *apple = "RTBGameCenter";

const NativeCallback googleTells{"achievementModule_adnroid_callBackisConnect", [](const Value &answer) {
									 // An answer that comes before s1() has set the pointer, or
									 // after the module is gone, is dropped.
									 if (achievementModule)
										 achievementModule->isGoogleBinding = answer == "true";
								 }};
// init() calls this callback by the same text, so the two must be changed together.
const NativeCallback appleTells{"achievementModule_ios_callBackisConnect", [](const Value &answer) {
									if (achievementModule)
										achievementModule->isAppleIDBinding = bool(answer);
								}};

void unlock(const std::string &id)
{
	if (isandroid())
		device().callNative(google, "unlockAchi", Value::list({id}));
	else if (isios())
		device().callNative(apple, "unlockAchievement", Value::table({{"pid", id}, {"percent", "100"}}));
}

} // namespace

// Reaching an id in a chain means that the smaller ids of the same achievementType are done. With
// 11, 12 and 13 in one chain and achievementId 13, the result holds 11 and 12, and 13 too if
// isComplete.
Value achiProductRead::getForwardListID(int achievementId, bool isComplete)
{
	Value earned = Value::table();
	int type = gConfig->getServerTable("achievement")[achievementId]["achievementType"].toInt();
	for (auto [id, row] : gConfig->getClientTable("achi_product").entries()) // in each chain ids grow
		if (gConfig->getServerTable("achievement")[id]["achievementType"] == type &&
			(id.toInt() < achievementId || (isComplete && id == achievementId)))
			earned.set(id, row[device().platform]);
	return earned;
}

AchievementModule::~AchievementModule()
{
	// If another module has taken over the pointer by now, it must stay as it is.
	if (achievementModule == this)
		achievementModule = nullptr;
}

void AchievementModule::s1()
{
	achievementModule = this;
}

void AchievementModule::onEnterGame()
{
	if (device().isDesktop())
		return;
	init();
	upLoadList();
}

void AchievementModule::init() const
{
	log("achievementModule init");
	if (isandroid()) {
		device().callNative(google, "initGoogleAchi");
	} else if (isios()) {
		const char *told = "achievementModule_ios_callBackisConnect";
		device().callNative(apple, "registCallBackFunc",
							Value::table({{"isConnectCallBack", ValueFunction([told](const ValueList &arguments) {
											   NativeCallback::call(told, arguments.empty() ? Value() : arguments.front());
											   return Value();
										   })}}));
		// Asked after the callback is registered, or the answer could find nobody listening.
		device().callNative(apple, "judgeConnect");
	}
}

void AchievementModule::unlockAchi(const std::string &id) const
{
	log("achievementModule unlockAchi " + id);
	unlock(id);
}

void AchievementModule::showAchiBoard() const
{
	log("achievementModule showAchiBoard");
	if (isandroid())
		device().callNative(google, "showGoogleAchi");
	else if (isios())
		device().callNative(apple, "openGameCenter");
}

void AchievementModule::upLoadList() const
{
	log("achievementModule upLoadList");
	if (device().isDesktop())
		return;
	// Keyed by number, so 9 goes before 10, and an id that turns up twice is sent once.
	std::map<int, std::string> earned;
	auto &own = ctrl<AchievementCtrl>();
	for (auto &one : own.getList()) {
		bool isComplete = own.getCurProgress(one.achievementType) >= own.getCompleteValue(one.achievementType);
		for (auto [id, product] : achiProductRead::getForwardListID(one.curAchievementID, isComplete).entries())
			earned[id.toInt()] = product.toText();
	}
	std::string joined;
	for (auto &[id, product] : earned) {
		log("achievement " + product);
		// iOS is told of one achievement per call, while Android gets a single text such as "a,b"
		// after the loop.
		if (isios())
			unlock(product);
		joined += (joined.empty() ? "" : ",") + product;
	}
	if (isandroid() && !joined.empty())
		device().callNative(google, "upDateGoogleAchiList", Value::list({joined}));
}

} // namespace game
