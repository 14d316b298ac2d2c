#include "app/game/children/ChildChooseGiftView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/childRead.h"
#include "app/game/children/childLooks.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<ChildTalentsView> talents{"ChildTroopViewNew", "ChildTalentsView"};
const Screen<ChildChooseGiftView> gift{"ChildChooseGiftView"};

void ChildTalentsView::show(const Child &child, bool hasGift)
{
	child_ = child;
	gears_.clear();
	for (int gear = 1; gear <= int(child.talent.size()); gear++) {
		gears_.push_back(View::child("gear" + std::to_string(gear))->as<GearItem>());
		gears_.back()->init(child, gear, hasGift);
	}
	children::showStars(*this, child.rarity);
}

void ChildTalentsView::onShow(bool)
{
	constexpr double apart = 0.03, fades = 0.2, all = 0.32, button = 0.12;
	auto appear = [](Node &part, double after) {
		part.setCascadeOpacityEnabledEx(true);
		part.setOpacity(0);
		part.run(sequence({delay(after), fadeIn(fades)}));
	};
	appear(*child("nodeTitle"), 0);
	if (Ref<Node> btnGo = node.find("btnGo"))
		appear(*btnGo, button);
	for (size_t i = 0; i < gears_.size(); i++) {
		appear(gears_[i]->node, apart * double(i + 1));
		gears_[i]->child("nodeRecommend")->setOpacity(0); // it comes last
	}
	node.after(all, [this] {
		for (GearItem *gear : gears_)
			gear->playRecommended();
	});
}

ChildChooseGiftView::ChildChooseGiftView(Node &layout) : ChildTalentsView(layout)
{
	child<Button>("btnGo")->setClickCallback([this] { give(); });
	lock(false);
}

void ChildChooseGiftView::onInit(const Args &args)
{
	show(args.child, true);
	for (GearItem *gear : gears_)
		gear->child<Button>("btnTouch")->setClickCallback([this, number = gear->gear()] { choose(number); });
	selectGear = 0;
	choose(ChildCtrl::getChildRecommendation(child_));
}

void ChildChooseGiftView::onMessageListener()
{
	listen("MESSAGE_PRINCE_TRAINCHILD", [this](const Value &message) {
		constexpr double seen = 0.72;
		if (message["child"]["uniqueID"] != child_.uniqueID)
			return;
		gears_[size_t(selectGear) - 1]->playGiven();
		node.after(seen, [this] { closePanel(); });
	});
	listen("MESSAGE_PRINCE_GIFT_FAIL", [this] { lock(false); });
}

void ChildChooseGiftView::choose(int gear)
{
	if (gear == selectGear)
		return;
	selectGear = gear;
	for (GearItem *one : gears_)
		one->choose(one->gear() == gear);
}

void ChildChooseGiftView::give()
{
	if (!childRead::getGift(child_.phase, selectGear))
		return;
	lock(true);
	soundAux->playName("sound_quarters_childChooseGift");
	ctrl<ChildCtrl>().reqPhaseGift(child_.uniqueID, ChildCtrl::getGiftIndex(child_, selectGear));
}

} // namespace game
