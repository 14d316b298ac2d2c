/*
 * Plays a short film in place of an advert and answers the SDK's advert calls on the desktop. The
 * handlers share one Adverts state: a preload sets its flag after a delay, and show spends the
 * flag and opens the view with a callback that turns actions into SDK events. The view asks the
 * server to begin, shows the lines one after another, and then asks for the reward until it gets a
 * final answer. Once the film is presented, closing it ends with DidDismiss, told from onDestroy.
 */
#include "app/common/Cd/TimeText.h"
#include "app/common/ConfigManager.h"
#include "app/common/helpers/timers.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/errorCodeRead.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/AdvertisementCtrl.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexSDKEnum.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <cmath>

// Adverts on a machine without an advert kit: a short film of the game's own, which tells of itself as the kit's adverts do.
namespace game {

using ZVKPexSDKEnum::showAdActionType;

namespace {

// The film that the server hands out. Watched to its end, it is paid for; closed early, it isn't.
class AdvertFilmView : public basePanel {
public:
	// A box opened from plain data has no listener: told stays empty, and tell() then does
	// nothing.
	struct Args {
		std::string uuid;
		std::function<void(int action)> told = {}; // showAdActionType
		static Args from(const Value &data) { return {data["uuid"].toText()}; }
	};
	explicit AdvertFilmView(Node &layout) : basePanel(layout)
	{
		setIsHidePrePanel(false);
		child<Button>("btnClose")->setClickCallback([this] { onNavigateBack(); });
		child("nodeFigure")->addChild(figure_->getNode());
	}
	void onInit(const Args &args)
	{
		args_ = args;
		c().call("film", flow(this, &AdvertFilmView::play));
	}

private:
	Flow<> play(Context &c)
	{
		Value ask = Value::table({{"uuid", args_.uuid}});
		// A request may come back without a code. That differs from 0 as well, so a lost link
		// counts as a failed start.
		RequestResult begun = co_await c.call("begin", gGameServer->tabRequest("adBegin", ask));
		if (begun.code != 0) {
			tell(showAdActionType::DidFailToPresent);
			closePanel();
			co_return;
		}
		// From here on a wish to close brings up the question, and the end is told as DidDismiss.
		// Before this, onNavigateBack does nothing, and a failed start closes without a dismissal.
		isPresented_ = true;
		tell(showAdActionType::DidPresent);
		Value film = gConfig->getServerConfig("ad_film", begun.content["filmID"], true);
		double seconds = begun.content["seconds"].toReal();
		begin(film, seconds);
		for (const Value &line : film["lines"].items()) {
			setLocalString(child<Label>("labText"), i18nt(line));
			figure_->playAnimClick();
			// The lines share the time equally: 15 seconds and 5 lines give 3 seconds each, so the
			// last one ends with the countdown. Without lines the loop is skipped, and so is the
			// division.
			co_await g_t::delay(seconds / double(film["lines"].size()));
		}
		// Code 0 pays and ends the loop. A positive code ends it without a reward, unless it is
		// AD_TOO_EARLY. That one, a negative code or none at all leads to another try a second
		// later, with the same uuid.
		for (bool isAnswered = false; !isAnswered;) { // a lost link heals
			RequestResult paid = co_await c.call("paid", gGameServer->tabRequest("adWatched", ask));
			bool isTooEarly =
				errorCodeRead::getCodeEnum(paid.code.value_or(0)) == "AD_TOO_EARLY"; // the server's clock may be a second behind
			isAnswered = paid.code >= 0 && !isTooEarly;
			if (paid.code == 0) {
				tell(showAdActionType::DidEarnReward);
				ctrl<AdvertisementCtrl>().takeReward(paid.content);
			}
			if (!isAnswered)
				co_await g_t::delay(1);
		}
		closePanel();
	}
	void begin(const Value &film, double seconds)
	{
		child<Sprite>("imgScene")->setSpriteFrame(film["scene"].toText(), false);
		setLocalString(child<Label>("labName"), i18nt(film["name"]));
		gameUnitViewsUtils::updateAvatarPalaceView(*figure_, film["avatar"].toInt());
		auto labTime = child<Label>("labTime");
		// Rounded up, so that 2.3 seconds left read as 3 and 0 appears only when the time is up.
		labTime->as<TimeText>()->setInfo(
			[labTime](double left) { setLocalString(labTime, i18nt("ad_left", {{"num", int64_t(std::ceil(left))}})); });
		labTime->as<TimeText>()->startCountdown(seconds);
	}
	// Nothing here halts the film while the question stands: play() runs on and may still reach
	// the reward and close the panel by itself.
	void onNavigateBack() override
	{
		if (isPresented_)
			question_ = showCommonMsgTip(*this, {.msg = i18nt("ad_close_early"),
												 .okTxt = i18nt("ad_go_on"),
												 .cancelTxt = i18nt("ad_end"),
												 .cancelHandler = [this] { closePanel(); }});
	}
	void onDestroy(bool, bool) override
	{
		// The film may end while the question is still open, so the question is taken away with
		// the panel.
		if (question_)
			question_->closePanel();
		// The exchange makes sure that the dismissal is told at most once.
		if (std::exchange(isPresented_, false))
			tell(showAdActionType::DidDismiss);
	}
	void tell(int action) const
	{
		if (args_.told)
			args_.told(action);
	}

	Args args_;
	bool isPresented_ = false;
	ViewRef<CommonMsgTip> question_; // whether to end it early
	ViewRef<gameUnitBaseView> figure_ = gameUnitViewsUtils::createAvatarPalaceView();
};

const Screen<AdvertFilmView> advertFilmViewScreen{"AdvertFilmView"};

using Response = ZVKPexToSDK::Response;

// Owns the loading timer and holds the flag. The handlers share it through a shared pointer, so it
// lasts as long as one of them does.
struct Adverts : Owner {
	bool isLoaded = false;
};

// The answer of isReady and the events of show both use these fields, so a caller finds the unit
// it asked for in either.
Value facts(const Value &asked)
{
	return Value::table(
		{{"adNetworkClassName", "desktop"}, {"adForm", "film"}, {"adPlatform", "desktop"}, {"adUnitID", asked["adUnitID"]}});
}

const DesktopPart adverts{[](ZVKPexToSDK &sdk) {
	constexpr double loadingTime = 2;
	auto state = std::make_shared<Adverts>();
	// These settings mean nothing to the film: they are accepted with an empty response and have
	// no effect.
	for (const char *name : {MethodName_AdSDK_setTestDeviceIdentifiers, MethodName_AdSDK_setApplicationVolume,
							 MethodName_AdSDK_setApplicationMuted, MethodName_AdSDK_setMaxAdContentRating,
							 MethodName_AdSDK_tagForChildDirectedTreatment, MethodName_AdSDK_showAdInspector})
		sdk.add(name, [](auto, auto &) { return Response(); });
	sdk.add(MethodName_AdSDK_init, [&sdk](auto session, auto &) {
		sdk.answer(session, Value::table({{"success", true}}));
		return Response();
	});
	// Asking doesn't use the advert up. Unlike hasLoadedAd below, which answers true or false,
	// this refuses when nothing is loaded.
	sdk.add(MethodName_AdSDK_isReady, [state](auto, auto &args) {
		return state->isLoaded ? Response{.data = facts(args)} : Response{.code = ZVKPexToSDK::refused};
	});
	sdk.add(MethodName_AdSDK_hasLoadedAd, [state](auto, auto &) { return Response{.data = state->isLoaded}; });
	sdk.add(MethodName_AdSDK_preloadWithinfos, [&sdk, state](auto session, auto &) {
		ZadaDCreateDelayTimer(
			*state,
			[&sdk, &isLoaded = state->isLoaded, session] {
				// Set before the event goes out, so that a listener that calls show at once isn't
				// refused.
				isLoaded = true;
				sdk.event(session, Value::table({{"results", Value::list({Value::table({{"errorCode", 0}})})}}));
			},
			loadingTime);
		return Response();
	});
	sdk.add(MethodName_AdSDK_show, [&sdk, state](auto session, auto &args) {
		// One preload is good for one show: the flag is taken away here, and another show is
		// refused until the next preload is through.
		if (!std::exchange(state->isLoaded, false))
			return Response{.code = ZVKPexToSDK::refused};
		auto told = [&sdk, session, about = facts(args)](int action) {
			// Each action gets its own copy, so that about stays unchanged and no two events share
			// one table.
			Value event = about.clone();
			event.set("action", action);
			sdk.event(session, event);
		};
		gUIMgr->showBox<AdvertFilmView>({args["ext"]["uuid"].toText(), told});
		return Response();
	});
}};

} // namespace

} // namespace game
