/*
 * Plays the advert kit on a pretended android phone and checks how the game behaves around
 * adverts. The fixture's handlers say whether an advert is loaded and whether it may be shown, and
 * keep the session of the last show, through which tell() sends the kit's later events. One test
 * checks that the game stops waiting however an advert ends, the other how often adverts are
 * loaded ahead.
 */
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "engine/media/DeviceFacts.h"
#include "support/Game.h"

using namespace game;
using ZVKPexSDKEnum::showAdActionType;

namespace {

// A phone whose advert kit does as the test says.
struct AdvertsTest : test::Game {
	AdvertsTest()
	{
		logIn();
		wait(3);
		engine::device().platform = "android";
		gPexToSDK->add(MethodName_AdSDK_hasLoadedAd, [this](auto, auto &) { return ZVKPexToSDK::Response{.data = isLoaded}; });
		gPexToSDK->add(MethodName_AdSDK_preloadWithinfos, [](auto, auto &) { return ZVKPexToSDK::Response(); });
		gPexToSDK->add(MethodName_AdSDK_show, [this](auto session, auto &) {
			shown = session;
			return ZVKPexToSDK::Response{.code = accepts ? ZVKPexToSDK::accepted : ZVKPexToSDK::refused};
		});
	}
	~AdvertsTest() override { engine::device().platform = "desktop"; }
	void tell(int action)
	{
		gPexToSDK->event(shown, Value::table({{"action", action}}));
		wait(0.1);
	}
	// Either sign is enough: the loading screen is up, or the flow that shows the advert still
	// runs. Both must be gone before play goes on.
	bool isResting() { return gLoadingMgr->isShow() || gGameSDK->hasSub("GameSDK:showAD"); }

	bool isLoaded = true, accepts = true;
	ZVKPexToSDK::Session shown = 0;
};

} // namespace

TEST_F(AdvertsTest, HoweverAnAdvertEndsTheGameGoesOn)
{
	struct {
		bool accepts;
		std::vector<int> events;
	} cases[] = {{false, {}},
				 {true, {showAdActionType::DidPresent, showAdActionType::DidEarnReward, showAdActionType::DidDismiss}},
				 {true, {showAdActionType::DidPresent, showAdActionType::DidDismiss}},
				 {true, {showAdActionType::DidFailToPresent}},
				 {true, {showAdActionType::UnPreloadShow}}};
	for (auto &one : cases) {
		accepts = one.accepts;
		gGameSDK->showAD(true);
		wait(0.1);
		// A refused advert must not leave the game waiting, as no event will follow to release it.
		EXPECT_EQ(isResting(), one.accepts);
		for (int event : one.events)
			tell(event);
		EXPECT_FALSE(isResting()) << one.events.size();
	}
	// A uuid has 32 digits in groups of 8, 4, 4, 4 and 12, which with four dashes makes 36
	// characters.
	std::string uuid = gPexToSDK->argsOf(MethodName_AdSDK_show).back()["ext"]["uuid"].toText();
	EXPECT_EQ(uuid.size(), 36u);
	for (size_t dash : {8, 13, 18, 23})
		EXPECT_EQ(uuid[dash], '-') << uuid;

	size_t before = gPexToSDK->argsOf(MethodName_AdSDK_show).size();
	isLoaded = false;
	gGameSDK->showAD();
	EXPECT_EQ(gPexToSDK->argsOf(MethodName_AdSDK_show).size(), before); // none is there
}

TEST_F(AdvertsTest, AdvertsAreLoadedAheadEveryTwoMinutesAtMost)
{
	auto loads = [] { return gPexToSDK->argsOf(MethodName_AdSDK_preloadWithinfos).size(); };
	// More than two minutes pass first, so that a load made during the start can't hold back the
	// one counted here.
	wait(130);
	size_t before = loads();
	gGameSDK->preloadAD();
	wait(119);
	gGameSDK->preloadAD();
	EXPECT_EQ(loads(), before + 1);
	EXPECT_EQ(gGameSDK->testPreloadAdState, GameSDK::AdState::LOADING);
	// 119 and 2 seconds make 121 since the counted load, just past the limit of 120.
	wait(2);
	gGameSDK->preloadAD();
	EXPECT_EQ(loads(), before + 2);
}
