/*
 * Shows the two offers side by side and orders the one whose button is tapped. The offers table
 * names the nodes of each card, and setup, texts, countdown and points all loop over it, so both
 * cards are treated alike. The constructor wires buttons and the timer, and onInit fills the
 * cards. The result of an order isn't awaited here.
 */
#include "app/common/helpers/animations.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/PathProsperityRead.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/PathProperityCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/node/Actions.h"
#include "server/ActivityEnum.h"

namespace game {

namespace {

// Both ways to buy the pass of the path of prosperity. Its button orders it and closes the box; what comes then, comes to the
// path's own screen.
class PathProsperityUnlock : public touchPanel {
public:
	explicit PathProsperityUnlock(Node &layout) : touchPanel(layout)
	{
		// Only the kind of gift is captured; its goods are looked up at the moment of the tap.
		for (const Offer &offer : offers)
			child<Button>(offer.button)->setClickCallback([this, gift = offer.gift] {
				ctrl<PathProperityCtrl>().buyGift(PathProsperityRead::getProsperGift(gift).goodsID);
				closePanel();
			});
		for (const char *crown : {"nodeCrownAni1", "nodeCrownAni2"})
			ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_path_crown_light", .addToObj = child(crown), .loop = true});
		node.schedule([this](double) { updateTime(); }, 1);
	}
	void onInit()
	{
		for (const Offer &offer : offers)
			show(offer);
		// The timer first fires after a second, so the labels are filled here at once.
		updateTime();
		updatePoints();
	}

private:
	struct Offer { // its nodes
		PathProsperityRead::Gift gift;
		const char *card, *title, *time, *rewards, *button, *shine;
	};
	// The names must match the nodes of the layout, and their order that of the fields above, as
	// they are filled by position.
	static constexpr Offer offers[]{{PathProsperityRead::normal, "nodeNormal", "labNormalTitle", "labNormalTime",
									 "layoutNormalCenter", "btnNormalBuy", "nodeNormalTipAni"},
									{PathProsperityRead::senior, "nodeSenior", "labSeniorTitle", "labSeniorTime",
									 "layoutSeniorCenter", "btnSeniorBuy", "nodeSeniorTipAni"}};

	void onMessageListener() override
	{
		listen("MESSAGE_ACTIVITY_PAYTOTAL_UPDATE_BTNPOINT", [this] { updatePoints(); });
	}
	void show(const Offer &offer)
	{
		auto gift = PathProsperityRead::getProsperGift(offer.gift);
		setLocalString(child<Label>(offer.title), i18nt(gift.name));
		child<Button>(offer.button)->setTitleText(gGameSDK->getProductPricrInfo(gift.paymentID, gift.price).text);
		resItemFactory::createItemsWithParam({.resCfgs = gift.reward, .parent = child(offer.rewards), .unSort = true});
		UIUtil::fadeInShowNode(child(offer.card), {.fadeInTime = 0.25});
		// Makes a new action at each call, because one round of the sequence below needs two of
		// them.
		auto shine = [this, name = offer.shine] {
			return call([this, name] {
				ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_button_tips", .addToObj = child(name), .isAutoRemove = true});
			});
		};
		// Waits until the card has faded in, which takes 0.25 seconds. After that a round lasts
		// 0.5 + 2.5 = 3 seconds, with two flashes in it.
		child(offer.shine)->run(sequence({delay(0.4), forever(sequence({shine(), delay(0.5), shine(), delay(2.5)}))}));
	}
	void updateTime()
	{
		auto end = ctrl<PathProperityCtrl>().getEndTime();
		// Without a known end the labels stay as they are.
		if (!end)
			return;
		constexpr int open = 2; // its rewards stay a little longer; until then it tells the same time as the path itself
		Activity season = ctrl<ActivityCenterCtrl>().getActivity(ActivityEnum::PATH_PROSPER);
		int64_t until = season.stageCurrent == open ? season.getNextTimestamp() : *end;
		// This box doesn't close itself when time is up, so the rest is held at zero: an end at
		// 1000 and a clock at 1005 give 0 and not -5.
		auto left = double(std::max<int64_t>(0, until - ctrl<TimeCtrl>().getServerTime()));
		for (const Offer &offer : offers)
			setLocalString(child<Label>(offer.time), i18nt(848043, {{"time", ZadaDGetRemainTimeString(left)}}));
	}
	// Runs when the box opens and again with the message, so the points on both buttons follow a
	// change while it is open.
	void updatePoints()
	{
		for (const Offer &offer : offers)
			UIUtil::updateTotalPayPoint(*child(offer.button), PathProsperityRead::getProsperGift(offer.gift).goodsID);
	}
};

// The class is visible in this file alone; the main screen opens it by this name, so the two
// strings have to stay the same.
const Screen<PathProsperityUnlock> pathProsperityUnlockScreen{"PathProsperityUnlock"};

} // namespace

} // namespace game
