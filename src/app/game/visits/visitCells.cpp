/*
 * Fills a row with cells for what a visit has brought and lets them appear in turn. showResources
 * adds an item cell for each resource, with a miracle's extra counted in; showPartners adds a
 * VisitMateItem for each gain of favour or closeness, hidden at first. reveal then goes through
 * the children the row has at that moment, so it has to come after both. A partner's cell opens on
 * the state before the gain and, if it was set up as animated, runs its bar to the present one,
 * where arrive() puts the exact final numbers.
 */
#include "app/game/visits/visitCells.h"

#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/visitRead.h"
#include "app/common/ui/BarLight.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/items/CommonItemBase.h"
#include "app/game/commonView/items/ItemNewQuickLookTipView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/visits/levelProgress.h"
#include "app/game/visits/visitLooks.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"
#include "server/ResourceEnum.h"

namespace game {

// A partner's head over a bar: favour that grows until he or she has been won, closeness after that.
class VisitMateItem : public baseView {
public:
	// Holds the state after the gain; the one before it is worked out from these. For favour both
	// levels stay 0, and need() then gives the same amount whatever level it is asked about.
	struct Growth {
		int areaID = 0; // where it was
		int64_t partnerID = 0, gain = 0, value = 0;
		int oldLevel = 0, level = 0; // 0: it is favour
		int64_t need(int of) const
		{
			return level ? beautyRead::getInitialExpNeed(beautyRead::getBeautyRarity(partnerID), of)
						 : visitRead::getPartnerFavorabilityNeed(partnerID);
		}
	};
	explicit VisitMateItem(Node &layout) : baseView(layout) { child<ProgressBar>("progressMate")->as<BarLight>(); }

	void init(const Growth &growth, const Ref<ScrollView> &scroll, bool isAnimated)
	{
		growth_ = growth;
		isArmed_ = isAnimated;
		int faction = beautyRead::getBeautyFaction(growth.partnerID);
		child<Sprite>("bgMateColor")->setSpriteFrame(heroRead::getHeroFrameSColor(faction), false);
		child<Sprite>("frameMate")->setSpriteFrame(heroRead::getHeroFrameS(faction), false);
		child<Sprite>("iconMate")
			->setSpriteFrame(ctrl<BeautyCtrl>().getBeautyAvatarCfg(growth.partnerID)["headL"].toText(), false);
		child("iconHeart")->setVisible(growth.level);
		// An animated cell starts with the old state and "+0", so that the bar doesn't jump back
		// when grow() begins. Otherwise the final state stands there at once.
		LevelProgress start = isAnimated ? before() : LevelProgress{growth.level, growth.value};
		show(start, isAnimated ? 0 : growth.gain);
		Ref<Button> button = child<Button>("btnMateItem");
		button->passDrags();
		button->setCheckScroll(scroll);
		button->setClickCallback([this] { explain(); });
	}
	// It is called from arrive(), which is reached through grow(). A cell set up without animation
	// never gets there, so nothing may wait for this callback then.
	void setProgressEndCallback(std::function<void()> callback) { progressEnd_ = std::move(callback); } // once, after the bar
	void runAnimation()
	{
		ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_report_05", .addToObj = child("nodeAppearAni"), .isAutoRemove = true});
		// The flag is used up here, so the bar runs once for one init(), even if the cell appears
		// again.
		if (std::exchange(isArmed_, false))
			node.after(growth_.level ? 0.5 : 0.3, [this] { grow(); });
	}

private:
	LevelProgress before() const
	{
		if (growth_.level && growth_.oldLevel == growth_.level) // also at the highest, where nothing is left to gain
			return {growth_.level, std::max<int64_t>(growth_.value - growth_.gain, 0)};
		// Example: level 3 with 20, after a gain of 50, where level 2 asks for 100: 20 - 50 = -30,
		// and a level back -30 + 100 = 70, so it began at level 2 with 70. Favour has level 0, so
		// no level is taken back and the value just stops at 0.
		return progressBefore({growth_.level, growth_.value}, growth_.gain, [this](int level) { return growth_.need(level); });
	}
	void show(LevelProgress progress, int64_t gained)
	{
		int64_t need = growth_.need(progress.level);
		// A need of 0 means that nothing is left to reach: the bar is full, and nothing is divided
		// by 0.
		child<ProgressBar>("progressMate")
			->setPercent(need > 0 ? std::min(100.0, 100.0 * double(progress.value) / double(need)) : 100);
		child<Label>("labLevel")->setString(growth_.level ? std::to_string(progress.level) : "");
		showGain(gained);
	}
	void showGain(int64_t gained) { child<Label>("labelExp")->setString("+" + std::to_string(gained)); }
	void arrive()
	{
		show({growth_.level, growth_.value}, growth_.gain);
		// The callback is taken out of the member before it is called, so it can't run twice, and
		// it may set a new one.
		if (auto told = std::exchange(progressEnd_, {}))
			told();
	}
	void grow()
	{
		LevelProgress start = before();
		if (start.level == growth_.level && start.value == growth_.value) // a bar that has no way tells of no arrival
			return arrive();
		constexpr int64_t mostLevels = 100; // that a bar runs through
		// A longer way is skipped and the end shown at once.
		if (growth_.level > start.level + mostLevels)
			return arrive();
		UIUtil::playBarChangeAction(
			{.bar = child<ProgressBar>("progressMate"),
			 .startLevel = std::max(start.level, 1),
			 .startValue = double(start.value),
			 .toLevel = std::max(growth_.level, 1),
			 .toValue = double(growth_.value),
			 .levelValue = [growth = growth_](int level) { return double(growth.need(level)); },
			 .maxLevel = std::max(growth_.level, 1) + 1},
			[this, start](double value, double, int level) {
				// What has been gained so far is the present value less the first one, plus the
				// needs of the levels passed. From level 2 with 70 to level 3 with 20, where level
				// 2 asks for 100: 20 - 70 + 100 = 50. The clamp below keeps the text within the
				// real gain when the start was cut off at 0.
				int64_t gained = int64_t(value) - start.value;
				for (int passed = std::max(start.level, 1); passed < level; passed++)
					gained += growth_.need(passed);
				showGain(std::clamp<int64_t>(gained, 0, growth_.gain));
				child<Label>("labLevel")->setString(growth_.level ? std::to_string(level) : "");
			},
			[this] { arrive(); }, "VisitMateItem" + std::to_string(growth_.areaID) + "," + std::to_string(growth_.partnerID));
	}
	void explain()
	{
		Value title = growth_.level ? i18nt(449040) : i18nt(449038, {{"num1", growth_.value}, {"num2", growth_.need(0)}});
		Value text = growth_.level ? i18nt(449041) : i18nt(449039, {{"name", visits::partnerName(growth_.partnerID)}});
		gUIMgr->showTip<ResourceTips>()->show({.title = title, .desc = text}, *child("btnMateItem"));
	}

	Growth growth_;
	bool isArmed_ = false;
	std::function<void()> progressEnd_;
};

// The bubble beside a thing gets a note: a miracle has made it more.
template <class Tip> static void tellMiracle()
{
	constexpr double above = 26;
	auto tip = gUIMgr->get<Tip>();
	// The tip may not be open, and then there is nothing to put a note on.
	if (!tip)
		return;
	Ref<Node> note = ZadaDCreateCreatorNode("nodeVisitMiracleTip");
	note->setAnchorPoint({0.5, 0.5});
	note->setPosition(tip->getTopPosition() + Point{0, above});
	tip->node.addChild(note);
}

void visits::showResources(Node &row, const VisitReward &reward, const Ref<ScrollView> &scroll, double scale)
{
	for (const Value &entry : reward.resources.items()) {
		ItemInfo thing = ItemInfo::from(entry);
		bool isMiracle = false;
		// Extras are matched by id: 10 of a thing with 5 extra become one cell of 15, marked as a
		// miracle's.
		for (const Value &extra : reward.extraResources.items())
			if (extra["id"] == thing.id) {
				thing.count += extra["count"].toWhole();
				isMiracle = true;
			}
		auto cell = CommonItemBase::create();
		cell->refreshData({.tItemInfo = thing, .itemScale = scale, .nodeScroll = scroll, .isHideReplaceRes = true});
		if (isMiracle) {
			Ref<Node> mark = ZadaDCreateCreatorNode("visitMiracle");
			cell->node.addChild(mark);
			// The cell keeps this handler, so it holds a bare pointer; an owning one would keep
			// the cell alive through itself.
			cell->setCustomTouchHandler([cell = cell.get()](const ItemInfo &touched) {
				// This comes first, since it opens the tip that tellMiracle() then looks up by its
				// type.
				cell->defaultTouchHandler();
				if (touched.type == ResourceTypeEnum::ITEM)
					tellMiracle<ItemNewQuickLookTipView>();
				else
					tellMiracle<ResourceTips>();
			});
		}
		cell->prepareAppearAni();
		row.addChild(Ref<Node>(&cell->node));
	}
	resItemFactory::layOut(row);
}

void visits::showPartners(Node &row, const VisitReward &reward, const Ref<ScrollView> &scroll, bool isAnimated)
{
	auto add = [&](const VisitMateItem::Growth &growth) {
		Ref<Node> cell = ZadaDCreateCreatorNode("nodeMateItem");
		cell->as<VisitMateItem>()->init(growth, scroll, isAnimated);
		// It stays hidden until reveal() shows it, also when nothing is animated.
		cell->setVisible(false);
		row.addChild(cell);
	};
	for (const VisitReward::Favor &one : reward.favorList)
		add({.areaID = reward.areaID, .partnerID = one.partnerID, .gain = one.addFavor, .value = one.curFavor});
	for (const VisitReward::Intimacy &one : reward.haremIntimateList)
		add({.areaID = reward.areaID,
			 .partnerID = one.partnerID,
			 .gain = one.addIntimate,
			 .value = one.intimateExp,
			 .oldLevel = one.intimateOldLv,
			 .level = one.intimateNowLv});
	resItemFactory::layOut(row);
}

void visits::reveal(Node &row, double after)
{
	constexpr double apart = 0.1;
	for (const Ref<Node> &cell : row.getChildren()) {
		// The name tells the two kinds of cell apart; whatever is called otherwise is taken for an
		// item cell.
		if (cell->getName() == "nodeMateItem")
			row.after(after, [cell, row = &row] {
				cell->setVisible(true);
				// The row is laid out again whenever a partner's cell becomes visible.
				resItemFactory::layOut(*row);
				cell->as<VisitMateItem>()->runAnimation();
			});
		else
			row.after(after, [cell] { cell->as<CommonItemBase>()->showAppearAni(); });
		// With after = 0 the third cell starts at 0.2.
		after += apart;
	}
}

} // namespace game
