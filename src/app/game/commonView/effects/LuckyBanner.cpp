/*
 * Puts together a small banner from an EntryEffect figure, an invisible button, a strip with the
 * time left and, for the gift, a bubble that names the buff. build reads the buff once to choose
 * the figure, while the time label and the bubble keep asking the functions in options_ as they
 * run. That is why a changed buff needs a new banner, but a changed time doesn't.
 */
#include "app/game/commonView/effects/LuckyBanner.h"

#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/effects/EntryEffect.h"
#include "app/game/gameFlow/mgr/worldMapDefine.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// Indexed by Buff, so the order must follow that enum; the clamp before each use keeps the index
// between 0 and 3.
constexpr const char *tips[] = {"", "daily_reward_name_05", "daily_reward_name_06", "limitactivities_sectiontitle_03"};

Ref<Node> LuckyBanner::make(const Options &options)
{
	Ref<Node> banner = engine::make<Node>();
	banner->setScale(0.8);
	banner->as<LuckyBanner>()->build(options);
	return banner;
}

Ref<Node> LuckyBanner::luckyBlessShow(int showType, const std::function<RealTime()> &getRealTime)
{
	// At castle level 5 a tap shows a toast that names level 6; from 6 on it opens the event.
	auto enter = [] {
		if (ZadaDGetCastleLv() < CASTLE_LV6_LIMITED)
			ZadaDShowMsgTip(i18nt("common_text_1795", {{"num", CASTLE_LV6_LIMITED}}));
		else
			gUIMgr->show("eventLuckyBlessView");
	};
	return make({.art = Art::hat,
				 .getCurEffectType = [showType] { return showType; },
				 .getLeftTime = [=] { return showType > NONE ? getRealTime().time : getRealTime().actTime; },
				 .onTap = enter});
}

void LuckyBanner::build(const Options &options)
{
	// Kept as a member because the tap, the time and the bubble call these functions long after
	// build has returned.
	options_ = options;
	bool isGift = options.art == Art::gift;
	// Values outside the enum are pulled to its ends: 7 becomes 3 and dresses as "luckyBuff3", -1
	// becomes NONE.
	int buff = std::clamp(options.getCurEffectType(), int(NONE), int(TRAIN_SOLDIERS));
	EntryEffect::dress(Ref<Node>(&node), isGift ? "luckyDay" : buff == NONE ? "magicHat" : "luckyBuff" + std::to_string(buff));

	auto button = engine::make<Button>("bg_transparent.png");
	button->setContentSize(Size{100, 100});
	button->setPosition(0, isGift ? 25 : -10);
	button->setClickCallback([this] { options_.onTap(); });
	node.addChild(button, 0);

	double low = isGift ? -25 : -50;
	auto strip = engine::make<Sprite>("frame_recharge__sheer_time.png");
	strip->setScale(0.9, 0.8);
	strip->setPosition(0, low);
	node.addChild(strip, 5);
	auto time = engine::make<Label>("99:99:99", 20);
	time->setTextColor({196, 195, 157});
	time->setPosition(0, low);
	node.addChild(time, 5, "labTime");
	time->as<LiveText>()->show([this]() -> Value {
		// A gift without a buff shows zeros and doesn't ask getLeftTime; a hat without one still
		// shows its time.
		bool isIdle = options_.art == Art::gift && options_.getCurEffectType() == NONE;
		return isIdle ? Value("00:00:00") : ZadaDGetRemainTimeString(options_.getLeftTime());
	});
	if (isGift)
		showTip();
}

// For four seconds of every thirty-five a bubble names what goes better.
void LuckyBanner::showTip()
{
	auto bubble = engine::make<Node>();
	bubble->setPosition(0, 92);
	bubble->setScale(0);
	auto ground = engine::make<Sprite>("bg_tip_01", Size{190, 50});
	auto text = engine::make<Label>("", 20);
	bubble->addChild(ground, 0);
	bubble->addChild(text, 1);
	node.addChild(bubble, 6, "tip");
	// The buff is read anew in each round, while the bubble is still scaled to 0, so the text
	// doesn't change in view.
	bubble->run(forever(sequence({call([this, text] {
									  int buff = std::clamp(options_.getCurEffectType(), int(NONE), int(TRAIN_SOLDIERS));
									  setLocalString(*text, buff == NONE ? Value("") : i18nt(tips[buff]));
								  }),
								  scaleTo(0.5, 1), delay(4), scaleTo(0.5, 0), delay(30)})));
}

} // namespace game
