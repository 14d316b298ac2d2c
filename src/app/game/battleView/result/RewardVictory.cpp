/*
 * Sorts what was won into experience, resources, things and heroes, and plays their appearance.
 * init has to come before showWinAni: it fills addExp_ and the sums in slots_, which showExp and
 * showResource read later, and creates the cells that the list animation reveals. The sums are
 * added to and not reset, so a second init would count on top of the first.
 */
#include "app/game/battleView/result/RewardVictory.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/publicResourceRead.h"
#include "app/constdef/ItemDef.h"
#include "app/game/commonView/items/CommonItemBase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/ProgressBar.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

// The node is made transparent at once, so it isn't seen during its delay; the opacity cascades,
// so its children fade with it.
void fadeInLater(Node &node, double seconds)
{
	node.setCascadeOpacityEnabledEx(true);
	node.setOpacity(0);
	node.run(sequence({delay(seconds), fadeIn(0.3)}));
}

// "+0" grows to "+1,600" within a second.
void rollNumber(Label &label, int64_t target)
{
	label.setString("+0");
	if (target > 0)
		label.run(change(1, [target](Node &node) -> Progress {
			// Rounded up, so the number leaves +0 with the first bit of progress and ends on the
			// target.
			return [&node, target](double part) {
				auto shown = int64_t(std::ceil(part * double(target)));
				static_cast<Label &>(node).setString("+" + groupThousands(shown));
			};
		}));
}

Ref<Action> growBar(double from, double to)
{
	return change(std::max(0.5, std::abs(to - from) / 100), [=](Node &node) -> Progress {
		return [&node, from, to](double part) { static_cast<ProgressBar &>(node).setPercent(from + (to - from) * part); };
	});
}

} // namespace

RewardVictory::RewardVictory(Node &layout) : View(layout)
{
	items_ = {.scrollView = child<ScrollView>("scrollView"), .mask = child("btnItemMask")};
	heroes_ = {.scrollView = child<ScrollView>("heroScrollView"), .mask = child("btnHeroMask")};
	slots_ = {{ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, "nodeCoin"},
			  {ResourceTypeEnum::FOOD, ResourceIDEnum::FOOD, "nodeBread"},
			  {ResourceTypeEnum::FEAT, ResourceIDEnum::FEAT, "nodeTroops"}};
}

void RewardVictory::init(const Value &battleData, const Value &rewards)
{
	updateItemReward(rewards);
	if (battleData["battleType"] == int(BattleTypeEnum::HUNT)) // where nobody can join
		child("blockHeroes")->setVisible(false);
	showStars(battleData);
}

// Experience and resources have places of their own; the rest becomes cells, the rarest first.
void RewardVictory::updateItemReward(const Value &rewards)
{
	Value items = Value::list(), heroes = Value::list();
	for (const Value &reward : rewards.items()) {
		ItemInfo one = ItemInfo::from(reward);
		// Slots are matched by type alone, so several rewards of one type add up to a single
		// number.
		auto slot = std::find_if(slots_.begin(), slots_.end(), [&](const Slot &known) { return known.type == one.type; });
		if (slot != slots_.end())
			slot->num += one.count;
		else if (one.type == ResourceTypeEnum::PLAYER_EXP)
			addExp_ += one.count;
		else
			(one.type == ResourceTypeEnum::HERO ? heroes : items).push(reward);
	}
	for (const Slot &slot : slots_)
		child(slot.node)->setVisible(slot.num > 0);
	child("blockResources")->setVisible(std::ranges::any_of(slots_, [](const Slot &slot) { return slot.num > 0; }));
	auto sorted = [](Value &list) {
		ItemDef::SortReward(list);
		std::vector<ItemInfo> things;
		// at counts from 1, and the list is read from its end: what SortReward puts last becomes
		// the first cell.
		for (int64_t i = int64_t(list.size()); i > 0; i--) {
			things.push_back(ItemInfo::from(list.at(i)));
			// The tag gets a Value of its own, because push_back may move the elements of things
			// while it is being read.
			if (Value tag = things.back().tag) // what came with a hero stands beside him
				things.push_back(ItemInfo::from(tag));
		}
		return things;
	};
	RewardViewAni::createList(*items_.scrollView, sorted(items));
	RewardViewAni::createList(*heroes_.scrollView, sorted(heroes));
	child("labNoHero")->setVisible(heroes.empty());
	child("labNoItem")->setVisible(items.empty());
}

// A stage of the campaign has up to three, all of them for the first victory.
void RewardVictory::showStars(const Value &battleData)
{
	// Stays 0 outside the campaign, which hides all three places.
	int stars = 0;
	if (battleData["battleType"] == int(BattleTypeEnum::PVE_CHAPTER))
		stars = ctrl<ChapterBattleCtrl>()
					.getSectionFirstPassRewardInfo(battleData["chapterID"].toInt(), battleData["sectionID"].toInt())
					.maximum;
	for (int i = 1; i <= 3; i++) {
		Ref<Node> place = child("star" + std::to_string(i)), star = place->find("star");
		place->setVisible(i <= stars);
		star->setScale(0);
		auto flash = [this, place, star] {
			auto light =
				ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_item_rare_appear", .addToObj = place, .isAutoRemove = true});
			if (light.node)
				light.node->setPosition(star->getPosition());
		};
		// The stars start at 0.37, 0.59 and 0.81 seconds, and the flash goes off just as its star
		// begins to grow.
		star->run(sequence({delay(0.15 + 0.22 * i), call(flash), eased(scaleTo(0.35, 1), "EaseBackOut")}));
	}
}

void RewardVictory::showExp()
{
	// The player's experience already contains the reward, so the state before it is worked back
	// from addExp_. A negative result means that the reward reached across a level.
	auto &player = ctrl<PlayerBaseCtr>();
	int64_t current = player.getExp(), whole = player.getExpMax(), before = current - addExp_;
	bool isFull = whole <= current;
	auto label = child<Label>("txtExpNumAdd");
	label->setFontModelName(isFull ? "106_JINGSHI" : "06_CHANGGUI");
	rollNumber(*label, addExp_);
	child("labExpFull")->setVisible(isFull);
	if (auto sign = node.find("iconExp")) // or the lord's head
		sign->setGray(isFull);
	auto bar = child<ProgressBar>("progressAdd");
	auto share = [](int64_t part, int64_t of) {
		// A maximum of 0 counts as a full bar, which also avoids a division by zero.
		return of > 0 ? std::clamp(100.0 * double(part) / double(of), 0.0, 100.0) : 100.0;
	};
	if (isFull)
		return bar->setPercent(100);
	if (before >= 0) {
		bar->setPercent(share(before, whole));
		bar->run(growBar(share(before, whole), share(current, whole)));
		return;
	}
	int64_t former = PlayerBaseCtr::getPlayerLevelCfg(player.getLevel() - 1)["levelUpExp"].toWhole(); // a level was gained
	// With 30 experience now, 50 won and 200 needed for the former level, before is -20: the bar
	// grows from 90 to 100, then from 0 to the share that 30 has in the new level.
	bar->run(sequence({growBar(share(former + before, former), 100), growBar(0, share(current, whole))}));
}

void RewardVictory::showResource()
{
	for (const Slot &slot : slots_) {
		Ref<Node> place = child(slot.node);
		auto most = ctrl<PlayerResourceCtr>().getResourceMax(slot.id);
		// Where getResourceMax gives nothing there is no limit to reach, and the resource doesn't
		// count as full.
		bool isFull = most && ctrl<PlayerResourceCtr>().getResource(slot.id) >= *most;
		childOf<Sprite>(*place, "iconRes")->setSpriteFrame(publicResourceRead::getResourceIcon(slot.id), false);
		childOf<Node>(*place, "labFull")->setVisible(isFull);
		childOf<Node>(*place, "iconRes")->setGray(isFull);
		auto number = childOf<Label>(*place, "numAdd");
		number->setFontModelName(isFull ? "106_JINGSHI" : "06_CHANGGUI");
		rollNumber(*number, slot.num);
	}
}

void RewardVictory::showWinAni(vandoContext &c)
{
	fadeInLater(*child("nodeReward"), 0);
	showExp();
	// The resources follow at 0.06, 0.12 and 0.18 seconds, the frame of the things at 0.3 and that
	// of the heroes at 0.4. The cells have a tab of their own in the caller's context.
	double wait = 0;
	for (const Slot &slot : slots_)
		fadeInLater(*child(slot.node), wait += 0.06);
	showResource();
	for (const char *part : {"bgItemReward", "labelItemReward", "labNoItem"})
		fadeInLater(*child(part), 0.3);
	for (const char *part : {"bgHeroReward", "labelHeroReward", "labNoHero"})
		fadeInLater(*child(part), 0.4);
	c.call("tabShowReward", RewardViewAni::tabShowReward(items_, heroes_));
}

} // namespace game
