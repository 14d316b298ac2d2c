#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceBossRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/JumpDef.h"
#include "app/game/allianceBossView/bossWidgets.h"
#include "app/game/battleView/BattleSettlement.h"
#include "app/game/battleView/SettlementPanel.h"
#include "app/game/commonView/CommonItemView.h"
#include "app/game/commonView/commonAutoScrollList.h"
#include "app/game/commonView/commonTableUI.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/Button.h"
#include "server/ServerEnum.h"

#include <algorithm>

// What fights against the raid boss bring: after each of them, and when he is gone.
namespace game {

namespace {

AllianceBossCtrl &data() { return ctrl<AllianceBossCtrl>(); }

// The end of a battle against him, whatever it was: he has less health than before.
class AllianceBossRewardView : public SettlementPanel {
public:
	explicit AllianceBossRewardView(Node &layout) : SettlementPanel(layout)
	{
		child<Button>("btnBackToMap")->setClickCallback([this] { selectJump(JumpDef::JumpID::BATTLE, Value::table({{"focusAllianceBoss", true}})); });
		child<Button>("btnChallengeAgain")->setClickCallback([this] {
			bool isThere = data().getIsValidState() && data().getBossInfo_bossID();
			selectJump(JumpDef::JumpID::BATTLE,
					   Value::table({{"focusAllianceBoss", true}, {"enterAllianceBossDetailView", isThere}}));
		});
	}
	void onInit(const Args &args)
	{
		const Value &outcome = args.outcome, told = outcome["info"]["allianceBossInfo"];
		bool isTimeOver = outcome["resultTag"] == BattleResultEnum::TIME_OUT;
		child<Sprite>("imgResult")->setSpriteFrame(outcome["isWin"] ? "text_victory_01" : isTimeOver ? "text_timeover_01" : "text_defeat_01", false);
		int bossID = data().getBossInfo_bossID();
		allianceBoss::showBoss(*this, bossID);
		allianceBoss::showHealth(*this, bossID, told["leftHp"].toWhole());
		for (auto [label, field] : {std::pair("labCurrDamage", "currDamage"), {"labTotalDamage", "totalDamage"}, {"labDamageRank", "damageRank"}})
			child<Label>(label)->setString(told[field].toText());
		Ref<Node> state = child("nodeState");
		constexpr double seconds = 0.42, way = 50;
		Point home = state->getPosition();
		state->setCascadeOpacityEnabledEx(true);
		state->setOpacity(0);
		state->setPosition(home.x, home.y + way);
		state->run(together({moveTo(seconds, home), fadeIn(seconds)}));
	}
};
const Screen<AllianceBossRewardView> rewardScreen{"AllianceBossRewardView"};
const BattleSettlement settlement{BattleTypeEnum::ALLIANCE_BOSS, settleOn<AllianceBossRewardView>};

// He is gone: what he was, what everybody has done, and then the chests.
class AllianceBossSettleView : public touchPanel {
public:
	explicit AllianceBossSettleView(Node &layout) : touchPanel(layout)
	{
		setCantNavigateBack();
		setAutoClose(false);
		child<Button>("btnGo")->setClickCallback([this] {
			closePanel();
			gUIMgr->showBox("AllianceBossChestViewNew");
		});
	}
	void onInit(const Args &)
	{
		const Value told = data().getClientRewardInfo();
		if (!told)
			return;
		int bossID = told["bossID"].toInt();
		allianceBoss::showBoss(*this, bossID);
		allianceBoss::showHealth(*this, bossID, told["leftHp"].toWhole());
		allianceBoss::showOutcome(*this, told["bossStatus"].toInt());
		allianceBoss::showDamages(*this, fromRecord<std::vector<AllianceBossCtrl::Damage>>(told["topInfo"]));
		child<Label>("labCumulativeDamage")->setString(ZadaDConvertNumberWithIndentation(told["totalDamage"].toReal()));
		auto badge = child<Sprite>("imgCombatEvaluation");
		badge->setSpriteFrame(allianceBossRead::getImageNameOfDamageRank(told["resultRank"].toInt()), false);
		badge->setScale(3);
		badge->setOpacity(20);
		badge->run(together({sequence({scaleTo(0.2, 0.85), scaleTo(1.0 / 6, 1)}), fadeIn(2.0 / 15)}));
	}
};
const Screen<AllianceBossSettleView> settleScreen{"AllianceBossSettleView"};

// The chests that he has left. They are opened together, once.
class AllianceBossChestViewNew : public touchPanel {
public:
	explicit AllianceBossChestViewNew(Node &layout) : touchPanel(layout)
	{
		setCantNavigateBack();
		setAutoClose(false);
		child<Button>("btnOpen")->setClickCallback([this] { isOpen_ ? closePanel() : open(); });
	}
	void onInit(const Args &)
	{
		const Value told = data().getClientRewardInfo();
		isOpen_ = false;
		child<Sprite>("iconStage")->setSpriteFrame(allianceBossRead::getImageNameOfDamageRank(told["resultRank"].toInt()), false);
		bool isDown = told["bossStatus"] == AllianceBossStatusEnum::DOWN;
		child<Sprite>("imgResult")->setSpriteFrame(isDown ? "text_victory_01" : "text_defeat_01", false);
		show("stageItemList", contentOf(told["bossReward"]));
		std::vector<ItemInfo> hidden = contentOf(told["starReward"]);
		for (const Value &rare : told["spReward"].items())
			hidden.insert(hidden.begin(), ItemInfo::from(rare));
		show("starItemList", hidden);
		for (const Ref<Node> &cell : child("starItemList")->getChildren())
			close(*cell);
		child<Button>("btnOpen")->setLocalTitleText(i18nt(861000));
	}

private:
	static std::vector<ItemInfo> contentOf(const Value &chests)
	{
		std::vector<ItemInfo> things;
		for (const Value &chest : chests.items())
			if (Value thing = chest["resource"].at(1))
				things.push_back(ItemInfo::from(thing));
		return things;
	}
	void show(const char *grid, const std::vector<ItemInfo> &things)
	{
		resItemFactory::createItemsWithParam({.resCfgs = things, .parent = child(grid), .scale = 0.9, .unSort = true});
	}
	void close(Node &cell) // a chest stands over what it holds
	{
		auto chest = make<Sprite>("icon_chest_5");
		chest->setContentSize(cell.getContentSize());
		chest->setPosition(cell.getContentSize().width / 2, cell.getContentSize().height / 2);
		cell.addChild(chest, 20, "chest");
	}
	void open()
	{
		constexpr double untilSeen = 0.8;
		child<Button>("btnOpen")->setEnabled(false);
		double wait = 0.1;
		for (const Ref<Node> &cell : child("starItemList")->getChildren()) {
			if (auto chest = cell->childByName("chest"))
				chest->run(sequence({delay(wait), together({scaleTo(0.2, 1.6), fadeOut(0.2)}), removeSelf()}));
			wait += 0.04;
		}
		node.after(untilSeen, [this] {
			isOpen_ = true;
			setAutoClose(true);
			child<Button>("btnOpen")->setEnabled(true);
			child<Button>("btnOpen")->setLocalTitleText(i18nt(160003));
			data().clearStoredRewarInfo();
		});
	}
	bool isOpen_ = false;
};
const Screen<AllianceBossChestViewNew> chestScreen{"AllianceBossChestViewNew"};

class CaptureRow : public View {
public:
	struct Record {
		std::string title, image; // stars, or a grade's picture
		Value things;
		bool isNow = false;
	};
	using View::View;
	void init(const Record &row, int)
	{
		child("baseNow")->setVisible(row.isNow);
		child<Label>("labDifficulty")->setString(row.title);
		child("iconStar")->setVisible(row.image.empty());
		child("imgStage")->setVisible(!row.image.empty());
		if (!row.image.empty())
			child<Sprite>("imgStage")->setSpriteFrame(row.image, false);
		resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(row.things), .parent = child("nodeItemList"), .scale = 0.76});
	}
};

// What he can bring: by his stars, and by what one has done.
class AllianceBossCaptureView : public touchPanel {
public:
	explicit AllianceBossCaptureView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &)
	{
		Value rare = allianceBossRead::boss_getCfg(data().getBossInfo_bossID())["rareReward"];
		child("nodeRare")->setVisible(bool(rare));
		if (rare)
			child("nodeRare")->find("CommonItemView")->as<CommonItemView>()->init(ItemInfo::from(rare.at(1)));
		tabs_.init({.parent = child("nodeTabs"), .selectedIndex = 1, .tableChangleCallback = [this](int page, auto) { page == 1 ? showStars() : showGrades(); }});
	}

private:
	void show(const std::vector<CaptureRow::Record> &rows) { child("scrollView")->as<commonAutoScrollList>()->updateScrollView(cellsOf<CaptureRow>(child("nodeItem"), rows)); }
	void showStars()
	{
		std::vector<CaptureRow::Record> rows;
		for (const Value &row : allianceBossRead::boss_star_getTable().items())
			rows.push_back({"x" + row["ID"].toText(), "", row["reward"], row["ID"] == allianceBossRead::boss_get_star(data().getBossInfo_bossID())});
		setLocalString(child<Label>("labDesc"), i18nt(812051));
		show(rows);
	}
	void showGrades()
	{
		std::vector<CaptureRow::Record> rows;
		for (const Value &things : allianceBossRead::boss_getCfg(data().getBossInfo_bossID())["rewards"].items())
			rows.push_back({"", allianceBossRead::getImageNameOfDamageRank(int(rows.size()) + 1), things});
		setLocalString(child<Label>("labDesc"), i18nt(812048));
		show(rows);
	}
	commonTableUI tabs_;
};
const Screen<AllianceBossCaptureView> captureScreen{"AllianceBossCaptureView"};

} // namespace

} // namespace game
