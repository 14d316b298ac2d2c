#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceBossRead.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/effects/resultGround.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceBossCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/AllianceEnum.h"
#include "server/ResourceEnum.h"

// The chests that a raid boss has left, when he is gone.
namespace game {

namespace {

// How a chest opens, and when its content is seen.
struct Opening {
	const char *layout;
	double shown;
};
Opening openingOf(const ItemInfo &content, bool isRare)
{
	constexpr int splendid = 5; // a rarity
	if (!isRare)
		return {"effect_titancase_small", 17.0 / 60};
	bool isSplendid = content.type == ResourceTypeEnum::ITEM && itemRead::getItemBase(content.id)["rarity"].toInt() >= splendid;
	return isSplendid ? Opening{"effect_titancase_big_max", 104.0 / 60} : Opening{"effect_titancase_big", 40.0 / 60};
}

std::vector<ItemInfo> contentOf(const Value &chests)
{
	std::vector<ItemInfo> things;
	for (const Value &chest : chests.items())
		if (Value thing = chest["resource"].at(1))
			things.push_back(ItemInfo::from(thing));
	return things;
}

// Closed chests under one button, which opens all of them, once. Then they are forgotten, and the same button leaves.
class BossChests : public touchPanel {
public:
	struct Args {
		Value record = {}; // what the boss has brought; nothing: what the last one has
		static Args from(const Value &data) { return {data}; }
	};
	explicit BossChests(Node &layout) : touchPanel(layout)
	{
		setCantNavigateBack();
		child<Button>("btnOpen")->setClickCallback([this] { isOpen_ ? closePanel() : open(); });
	}
	void onInit(const Args &args)
	{
		const Value told = args.record ? args.record : ctrl<AllianceBossCtrl>().getClientRewardInfo();
		isOpen_ = false;
		isStored_ = !args.record;
		setAutoClose(false);
		child("nodeBottomTips")->setVisible(false);
		child<Sprite>("iconStage")->setSpriteFrame(allianceBossRead::getImageNameOfDamageRank(told["resultRank"].toInt()), false);
		showChests(told);
		auto button = child<Button>("btnOpen");
		button->setLocalTitleText(i18nt(861000));
		button->setTouchEnabled(false);
		UIUtil::fadeInShowNode(button, {.fadeInTime = fadeTime, .callback = [button] { button->setTouchEnabled(true); }});
	}

protected:
	virtual void showChests(const Value &told) = 0;
	void show(const Ref<Node> &grid, const std::vector<ItemInfo> &things)
	{
		resItemFactory::createItemsWithParam({.resCfgs = things, .parent = grid, .scale = 0.9, .unSort = true});
		UIUtil::fadeInShowNode(grid, {.fadeInTime = fadeTime});
	}
	// The rare ones stand first.
	void showClosed(const Ref<Node> &grid, const std::vector<ItemInfo> &rare, const std::vector<ItemInfo> &others)
	{
		closed_ = grid;
		contents_ = rare;
		contents_.insert(contents_.end(), others.begin(), others.end());
		rareCount_ = rare.size();
		show(grid, contents_);
		covered_.clear();
		for (size_t i = 0; i < contents_.size(); i++)
			cover(*grid->getChildren()[i], i < rareCount_);
	}

private:
	static constexpr double fadeTime = 1.0 / 3;

	void cover(Node &cell, bool isRare) // a chest stands in the place of what it holds
	{
		auto &content = covered_.emplace_back();
		for (const Ref<Node> &part : cell.getChildren())
			if (part->isVisible())
				content.push_back(part);
		setSeen(content, false);
		Size size = cell.getContentSize();
		auto ground = make<Sprite>(isRare ? "frame_item_05" : "frame_item_01"),
			 chest = make<Sprite>(isRare ? "icon_chest_2" : "icon_chest_5");
		ground->setContentSize(size);
		ground->setPosition(size.width / 2, size.height / 2);
		ground->setCascadeOpacityEnabled(true);
		chest->setPosition(size.width / 2, size.height / 2);
		ground->addChild(chest);
		cell.addChild(ground, 20, "chest");
	}
	static void setSeen(const std::vector<Ref<Node>> &content, bool isSeen)
	{
		for (const Ref<Node> &part : content)
			part->setVisible(isSeen);
	}
	void open()
	{
		constexpr double untilSeen = 0.8;
		child<Button>("btnOpen")->setEnabled(false);
		for (size_t i = 0; i < contents_.size(); i++)
			if (auto chest = closed_->getChildren()[i]->childByName("chest"))
				burst(closed_->getChildren()[i], *chest, i);
		node.after(untilSeen, [this] {
			isOpen_ = true;
			setAutoClose(true);
			child("nodeBottomTips")->setVisible(true);
			UIUtil::fadeInShowNode(child("nodeBottomTips"), {.fadeInTime = fadeTime});
			child<Button>("btnOpen")->setEnabled(true);
			child<Button>("btnOpen")->setLocalTitleText(i18nt(160003));
			if (isStored_)
				ctrl<AllianceBossCtrl>().clearStoredRewarInfo();
		});
	}
	void burst(const Ref<Node> &cell, Node &chest, size_t index) // not all at the same moment
	{
		constexpr double soonest = 0.1, step = 0.01, gone = 0.2;
		Opening opening = openingOf(contents_[index], index < rareCount_);
		double start = soonest + step * double(index * 7 % 26);
		node.after(start, [this, cell, opening] {
			auto playing = ZadaDPlayCreatorAnim(*this, {.layout = opening.layout, .addToObj = cell, .isAutoRemove = true});
			if (playing.node)
				playing.node->setPosition(cell->getContentSize().width / 2, cell->getContentSize().height / 2);
		});
		chest.run(sequence({delay(start), scaleTo(opening.shown - gone, 1.12),
							call([content = covered_[index]] { setSeen(content, true); }),
							together({scaleTo(gone, 1.5), fadeOut(gone)}), removeSelf()}));
	}

	bool isOpen_ = false, isStored_ = true;
	Ref<Node> closed_;
	std::vector<ItemInfo> contents_;
	std::vector<std::vector<Ref<Node>>> covered_; // what shows of each, as soon as its chest is open
	size_t rareCount_ = 0;
};

// What everybody gets stands closed, what the member's own grade brings beside it, face up.
class AllianceBossChestViewNew : public BossChests {
public:
	using BossChests::BossChests;

private:
	void showChests(const Value &told) override
	{
		showResultWord(child<Label>("imgResult"),
					   told["bossStatus"] == AllianceBossStatusEnum::DOWN ? Outcome::victory : Outcome::defeat);
		UIUtil::showLimitedNumberNode(*child("layoutDifficult"), allianceBossRead::boss_get_star(told["bossID"].toInt()));
		show(child("stageItemList"), contentOf(told["bossReward"]));
		showClosed(child("starItemList"), resItemFactory::thingsOf(told["spReward"]), contentOf(told["starReward"]));
		constexpr double aboveAndBelow = 264;
		child("nodeMain")
			->setContentSize(child("nodeMain")->getContentSize().width,
							 child("nodeBlocks")->getContentSize().height + aboveAndBelow);
	}
};
const Screen<AllianceBossChestViewNew> chests{"AllianceBossChestViewNew"};

// The older form: what the member's grade brings is closed as well.
class AllianceBossChestView : public BossChests {
public:
	using BossChests::BossChests;

private:
	void showChests(const Value &told) override
	{
		showClosed(child("layoutItem"), resItemFactory::thingsOf(told["spReward"]), contentOf(told["bossReward"]));
		constexpr double least = 250, head = 88, foot = 20, aboveAndBelow = 210;
		double ground = std::max(least, head + child("layoutItem")->getContentSize().height + foot);
		child("itemContent")->setContentSize(child("itemContent")->getContentSize().width, ground);
		child("nodeMain")->setContentSize(child("nodeMain")->getContentSize().width, ground + aboveAndBelow);
	}
};
const Screen<AllianceBossChestView> olderChests{"AllianceBossChestView"};

} // namespace

} // namespace game
