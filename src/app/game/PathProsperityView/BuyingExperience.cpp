/*
 * Sells levels of the path for crystals. updateView reads the present level and gives the chooser
 * its range; the chooser reports a number of levels to preview, which works out the experience,
 * the price and the rewards and keeps the first two for buy. When the experience changes, the
 * listener announces a gained level and starts the choice over from the new one.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/PathProsperityRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/PathProsperityView/PathProsperityLvUp.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/countChooser.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/PathProperityCtrl.h"
#include "engine/draw/Sprite.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

// Levels of the path of prosperity for crystals: how many, what they cost, and the rewards that they bring.
class BuyingExperience : public touchPanel {
public:
	explicit BuyingExperience(Node &layout) : touchPanel(layout)
	{
		chooser_->setTakesMost(true);
		chooser_->setWithoutNumber(1);
		// Set before onInit gives the chooser its range, so that no choice goes unseen. preview
		// has no other caller, so without this neither price nor rewards would be worked out.
		chooser_->setChangeCallback([this](int64_t levels) { preview(int(levels)); });
		child<Button>("btnBuy")->setClickCallback([this] { buy(); });
	}
	void onInit() { updateView(); }

private:
	void onMessageListener() override
	{
		// The new level must be compared before updateView, which overwrites level_; the other way
		// round no rise would ever show. Experience that brings no new level just refreshes the
		// screen.
		listen("MESSAGE_PATH_PROSPER_EXP_UPDATE", [this](const Value &message) {
			if (int level = message["prosperLv"].toInt(); level > level_)
				gUIMgr->showBox<PathProsperityLvUp>({level});
			updateView();
		});
	}
	void onRestore() override { updateView(); }

	void updateView()
	{
		auto &path = ctrl<PathProperityCtrl>();
		level_ = path.getProsperLv();
		// With a top level of 50 and the player at 47, three levels are left. At 50 nothing is
		// left to sell and the screen closes, also right after the purchase that got there.
		int most = PathProsperityRead::getPathProsperityRewardLv() - level_;
		if (most <= 0)
			return closePanel();
		for (const char *crown : {"iconBefore", "iconAfter"})
			child<Sprite>(crown)->setSpriteFrame(path.getIsPay() ? "icon_path_advcorwn_21.png" : "icon_path_comcorwn_21.png",
												 false);
		setLocalString(child<Label>("labBeforeLv"), i18nt(848022, {{"num", level_}}));
		// level_ is already up to date here, as preview counts from it.
		chooser_->init(most, 1);
	}

	void preview(int levels)
	{
		auto &path = ctrl<PathProperityCtrl>();
		int64_t each = PathProsperityRead::getPathProsperityExpPerDiamond();
		// Starts below zero by the progress already made, so that it is not paid for twice. With
		// 30 gained and needs of 100 and 150, two levels take -30 + 100 + 150 = 220.
		experience_ = -path.getProsperExp();
		std::vector<ItemInfo> rewards;
		auto add = [&](const Value &more) {
			for (const Value &one : more.items())
				rewards.push_back(ItemInfo::from(one));
		};
		// Begins at the level after the present one and includes the last chosen: level 5 with two
		// chosen adds up 6 and 7. The advanced rewards are listed only for a player who has paid
		// for them.
		for (int level = level_ + 1; level <= level_ + levels; level++) {
			experience_ += PathProsperityRead::getProsperRewardExpNeed(level);
			add(PathProsperityRead::getProsperRewardComReward(level, path.getRewardIndex()));
			if (path.getIsPay())
				add(PathProsperityRead::getProsperRewardAdvReward(level, path.getRewardIndex()));
		}
		// Rounds up, as whole crystals are paid: 220 experience at 8 each is 27.5, and (220 + 7) /
		// 8 gives 28.
		price_ = (experience_ + each - 1) / each;
		setLocalString(child<Label>("labAfterLv"), i18nt(848022, {{"num", level_ + levels}}));
		setLocalString(child<Label>("labDesc"), i18nt(848020, {{"num1", levels}, {"num2", experience_}}));
		child<Label>("labelNum")->setString(std::to_string(price_));
		// Exactly the price is enough; below it the number turns red.
		bool isEnough = ctrl<PlayerResourceCtr>().getDiamond() >= price_;
		child<Label>("labelNum")->setTextColor(isEnough ? Color{255, 255, 255} : Color{255, 120, 100});
		showRewards(rewards);
	}

	void showRewards(const std::vector<ItemInfo> &rewards)
	{
		constexpr int columns = 5;
		constexpr double seconds = 0.5;
		auto scroll = child<ScrollView>("ScrollView");
		scroll->as<commonAutoScrollList>()->updateScrollView(
			cellsOf<CommonItemView>(child("CommonItemView"), rewards,
									[scroll](CommonItemView &cell, const auto &, int) { cell.setScroll(scroll); }),
			{.columns = columns, .cellSize = Size{106, 104}});
		// Has to follow the update, since the bottom depends on how many rows the new rewards
		// fill.
		scroll->scrollToBottom(seconds); // the last levels bring most
	}

	void buy()
	{
		// The handler holds its own copy of the experience, so what it requests is what was chosen
		// when the box opened, even if experience_ changes meanwhile. The request carries
		// experience, not levels or crystals.
		ZadaDShowConditionBuyLimit(
			*this, {.cost = Value::list({int(ResourceTypeEnum::CRYSTAL), int(ResourceIDEnum::CRYSTAL), price_}),
					.handler = [experience = experience_] { ctrl<PathProperityCtrl>().reqBuyProsperExp(experience); },
					.msg = i18nt(848034, {{"num", price_}})});
	}

	// Looked up before the body of the constructor runs, which already sets it up.
	ViewRef<countChooser> chooser_ = child("chooser")->as<countChooser>();
	// The level that updateView last read; the listener measures a rise against it.
	int level_ = 1;
	int64_t experience_ = 0, price_ = 0; // of what is chosen
};

const Screen<BuyingExperience> buyingExperienceScreen{"BuyingExperience"};

} // namespace

} // namespace game
