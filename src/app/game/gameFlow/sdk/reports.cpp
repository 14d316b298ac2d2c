/*
 * Hands statistics events to the platform SDK through gPexToSDK. Each report method picks its
 * event by a MethodName constant and, where it has details, packs them into one table;
 * tellReporter then makes the call. The SDK's response is dropped there, so a caller can't learn
 * whether a report was accepted.
 */
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "engine/base/Log.h"

// What the maker's statistics are told.
namespace game {

namespace {

void tellReporter(const char *method, const Value &args = {})
{
	gPexToSDK->Pex2SDK(method, args);
}

} // namespace

void GameSDK::reportFinishGuide()
{
	tellReporter(MethodName_Report_reportFinishGuide);
}
void GameSDK::reportLevel(int level)
{
	tellReporter(MethodName_Report_reportLevel, Value::table({{"level", level}}));
}
void GameSDK::reportStartCheckout()
{
	tellReporter(MethodName_Report_reportStartCheckout);
}
void GameSDK::reportCancelPay()
{
	tellReporter(MethodName_Report_reportCancelPay);
}
void GameSDK::reportPay(const Value &purchase)
{
	tellReporter(MethodName_Report_reportPay, Value::table({{"purchase", purchase}}));
}
void GameSDK::reportJoinGroup()
{
	tellReporter(MethodName_Report_reportJoinGroup);
}
void GameSDK::reportAlliance()
{
	tellReporter(MethodName_Report_reportAlliance);
}
void GameSDK::reportPvp()
{
	tellReporter(MethodName_Report_reportPvp);
}
void GameSDK::reportEnterGameStore()
{
	tellReporter(MethodName_Report_reportEnterGameStore);
}
void GameSDK::reportEnterGiftBagStore()
{
	tellReporter(MethodName_Report_reportEnterGiftBagStore);
}
void GameSDK::reportGetGift()
{
	tellReporter(MethodName_Report_reportGetGift);
}
void GameSDK::reportConsumerGold()
{
	tellReporter(MethodName_Report_reportConsumerGold);
}
void GameSDK::reportShare()
{
	tellReporter(MethodName_Report_reportShare);
}

void GameSDK::reportCustomEvent(const Value &eventName, const Value &parameters, std::vector<int> to)
{
	// An empty list stands for every member of ZVKTrackPlatform. The list was taken by value, so
	// filling it leaves the caller's own untouched.
	if (to.empty())
		for (auto &platform : membersOf<ZVKPexSDKEnum::ZVKTrackPlatform>())
			to.push_back(platform.value);
	// Missing parameters go out as an empty table, so the SDK finds a table under that key either
	// way.
	tellReporter(MethodName_Report_reportCustomEvent, Value::table({{"eventName", eventName.toText()},
																	{"parameters", parameters ? parameters : Value::table()},
																	{"platforms", Value(to)}}));
	std::string names;
	// The comma comes before each number but the first: platforms 1 and 3 are logged as "1,3".
	for (int platform : to)
		names += (names.empty() ? "" : ",") + std::to_string(platform);
	log("reportCustomEvent " + eventName.toText() + " " + names);
}

void GameSDK::ZVKReportEvent(const std::string &eventName, const Value &parameters)
{
	// Unlike reportCustomEvent, this passes the parameters on as they are, even when there are
	// none, and names no platforms.
	tellReporter(MethodName_Report_ZVKReportEvent, Value::table({{"eventName", eventName}, {"parameters", parameters}}));
}

void GameSDK::ZVKReportError(const std::string &errorName, const std::string &errorMsg)
{
	tellReporter(MethodName_Report_ZVKReportError, Value::table({{"errorName", errorName}, {"errorMsg", errorMsg}}));
}

} // namespace game
