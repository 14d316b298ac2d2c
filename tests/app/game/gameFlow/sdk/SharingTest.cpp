/*
 * Checks how the end of a share reaches the rest of the game, and two answers about the device.
 * For each result a handler is put in that ends the share at once, and listeners write down which
 * of the three messages was sent. The text they leave shows a missing message as well as a doubled
 * one.
 */
#include "app/common/gameMessageManager.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "engine/media/DeviceFacts.h"
#include "support/Game.h"

using namespace game;
using ZVKPexSDKEnum::ZanvikShareResult;

namespace {
struct SharingTest : test::Game {};
} // namespace

TEST_F(SharingTest, EachEndOfSharingIsToldOnceAndOnlySuccessIsReported)
{
	waitFor("btnStart");
	std::string heard;
	for (const char *how : {"SUCCESS", "CANCEL", "FAIL"})
		listen(*gGameSDK, std::string("MESSAGE_SDK_SHARE_WITH_PLATFORM_") + how, [&heard, how](const Value &message) {
			// Appended and not assigned, so an end that is told twice would read "SUCCESSSUCCESS"
			// and fail.
			heard += how;
			EXPECT_EQ(message["shareType"], int(GameSDK::ShareType::Link)); // unless it is said otherwise
		});
	struct {
		int result;
		const char *message;
	} cases[] = {{ZanvikShareResult::Success, "SUCCESS"},
				 {ZanvikShareResult::Cancel, "CANCEL"},
				 {ZanvikShareResult::Uninstalled, "FAIL"},
				 {ZanvikShareResult::NotPlatformParameter, "FAIL"},
				 {99, ""}};
	for (auto &one : cases) {
		// The result is copied into the handler, which answers the session before it returns its
		// response.
		gPexToSDK->add(MethodName_Share_shareLinkWithPlatfrom, [result = one.result](auto session, auto &) {
			gPexToSDK->answer(session, Value::table({{"result", result}}));
			return ZVKPexToSDK::Response();
		});
		heard.clear();
		gGameSDK->safeCall(GameSDK::tabShare(ZVKPexSDKEnum::ZanvikSharePlatform::Twitter, Value::table({{"title", "Come"}})),
						   "appShare");
		wait(0.2);
		EXPECT_EQ(heard, one.message);
	}
	// Counted over the five cases together: the one success is reported, while the cancelled,
	// failed and unknown ends are not.
	EXPECT_EQ(gPexToSDK->argsOf(MethodName_Report_reportShare).size(), 1u);
	EXPECT_EQ(gPexToSDK->argsOf(MethodName_Share_shareLinkWithPlatfrom).back()["title"], "Come");

	EXPECT_EQ(gGameSDK->getDeviceId(), -1); // nobody answers on a desktop
	engine::device().platform = "android";
	gPexToSDK->add(MethodName_Push_pushAuthorizationState, [](auto, auto &) { return ZVKPexToSDK::Response{.data = 2}; });
	// The handler answers 2 both times, yet as android the game is expected to give 0 and then as
	// desktop 2.
	EXPECT_EQ(gGameSDK->getPushAuthorizationState(), 0);
	engine::device().platform = "desktop";
	EXPECT_EQ(gGameSDK->getPushAuthorizationState(), 2);
}
