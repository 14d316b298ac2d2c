/*
 * Shows one stage in a box before it is fought, and starts the fight. onInit() stores the section
 * and lets the show methods fill their own parts, each reading its data anew from the tables and
 * controllers. That is why a message needs to call just the part it concerns: stamina renews the
 * cost, grown heroes renew the difficulty. The end of the event closes the box.
 */
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/power.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/adventureRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/adventureViews/AdventureChapterMainView.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/events/sceneArt.h"
#include "app/game/commonView/stages/monsterHeadItem.h"
#include "app/game/commonView/stages/stageBox.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterLocalCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/AdventureChapterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"
#include "server/BattleEnum.h"

namespace game {

namespace {

// A stage of the adventure before it is fought: who waits there, what it brings the first time and again, and what it costs.
class AdventureSectionInfoView : public touchPanel {
public:
	// AdventureChapterMainItem opens the box with a table, which from() turns into this struct.
	struct Args {
		int sectionID = 0;
		static Args from(const Value &data) { return {data["sectionID"].toInt()}; }
	};
	explicit AdventureSectionInfoView(Node &layout) : touchPanel(layout)
	{
		setIsHidePrePanel(false);
		child<Button>("btnChallenge")
			->setClickCallback(
				[this] {
					Value section = Value::table({{"sectionID", sectionID_}});
					// The box closes just when a story will come first: the stage has one, it
					// hasn't been played and the stage isn't passed. In the other cases it stays
					// open beneath the choice of a team.
					if (adventureSectionRead::getBattleBeforePlot(sectionID_) &&
						!ctrl<ChapterLocalCtrl>().getPlotIsPlayed(section) && !isPassed())
						closePanel(); // else the way back from the choice of a team leads here
					startAdventureSection(sectionID_);
				},
				"sound_common_confirmed");
		UIUtil::createSpriteResourceTip(child("iconPower"), {child("lblPower")}, {.title = 790079, .desc = 790080});
	}
	void onInit(const Args &args)
	{
		// Has to come first, as the methods called below take the stage from this field and not
		// from a parameter.
		sectionID_ = args.sectionID;
		Value row = adventureSectionRead::getCfg(sectionID_);
		setLocalString(child<Label>("lblSectionName"), i18nt(adventureSectionRead::getName(sectionID_)));
		showSceneArt(*child<Sprite>("nodeImage"), row["sceneShow"]);
		child<Label>("lblPower")->setString(ZadaDConvertNumberWithIndentation(row["powerSug"].toReal()));
		showDifficulty();
		// A null limit hides the button. The click handler is replaced each time with its own copy
		// of the text key, so it fits the stage now shown.
		Value limit = mainSectionRead::getLimitText(sectionID_); // whom the stage bars
		child("btnLimit")->setVisible(bool(limit));
		child<Button>("btnLimit")->setClickCallback([limit] { ZadaDShowMsgTip(i18nt(limit)); });
		showEnemies(row["monsterShow"]);
		showRewards();
		showCost();
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_ADVENTURE_STAMINA_SYNC", [this] { showCost(); });
		for (const char *message : heroGrown)
			listen(message, [this] { showDifficulty(); });
		listen("MESSAGE_ACTIVITY_ADVENTURE_SYNC", [this] {
			if (ctrl<ActivityCenterCtrl>().getActivity(ctrl<AdventureChapterCtrl>().getActivityID()).isEnd())
				closePanel();
		});
	}
	// Asked from the controller on each call rather than kept, so the reward rows and the button
	// follow the progress of that moment.
	bool isPassed() const
	{
		return ctrl<AdventureChapterCtrl>().isFinishSection(adventureSectionRead::getChapter(sectionID_), sectionID_);
	}
	// Turns the suggested power into a grade with a text and a colour. The grade can change
	// without a change of stage, so it is worked out again on each of the heroGrown messages.
	void showDifficulty() // for the heroes as they are now
	{
		double power = adventureSectionRead::getCfg(sectionID_)["powerSug"].toReal();
		PowerGrade grade = ZadaDRecommendPowerDesc(power);
		setLocalString(child<Label>("labDifficult"), i18nt(grade.text));
		child<Label>("labDifficult")->setTextColor(grade.color());
	}
	void showEnemies(const Value &monsters)
	{
		Ref<Node> heads = child("nodeMonster");
		heads->removeAllChildren();
		// Each entry holds the monster in at(1) and a boss mark in at(2): an entry of 1001 and 1
		// gives a head for monster 1001 as a boss, and another second value an ordinary one.
		for (const Value &entry : monsters.items()) {
			Ref<Node> head = loadLayout("monsterHeadItem");
			head->as<monsterHeadItem>()->init(
				{.monster = entry.at(1).toInt(), .isBoss = entry.at(2) == 1, .sectionID = sectionID_});
			heads->addChild(head);
		}
	}
	// What the first victory has brought stays there, grey and ticked.
	void showRewards()
	{
		auto first = adventureSectionRead::getRewardFDShow(sectionID_);
		// Works on the local list, which is then moved into the row. A thing that already has an
		// extra mark keeps it.
		for (ItemInfo &thing : first)
			if (!thing.extra)
				thing.extra = 3; // once only
		showStageRewards(*child("rowFirst"), std::move(first));
		// The tint comes after showStageRewards(), since it is laid on the cells that call has put
		// into the row.
		if (isPassed())
			for (const Ref<Node> &reward : child("rowFirst")->getChildren())
				UIUtil::SetHSL(*reward->find("cell"), {0, -76, -19}, true);
		child("iconHook")->setVisible(isPassed());
		// Rewards for repeating appear only after the first victory, and the row is filled just
		// when it is shown.
		bool isAgain = isPassed() && adventureSectionRead::isRepeat(sectionID_);
		child("nodeAgain")->setVisible(isAgain);
		if (isAgain)
			showStageRewards(*child("rowAgain"), adventureSectionRead::getRewardRepeatShow(sectionID_));
	}
	void showCost()
	{
		ItemInfo cost = adventureSectionRead::getChallengeNeed(sectionID_);
		// A fight that has already begun costs nothing more. A stage with a cost of 1 then shows
		// 0, and even with no stamina left it gets the normal colour, as 0 <= 0.
		if (ctrl<BattleBaseCtrl>().hasBegun(Value::table({{"battleType", BattleTypeEnum::ADVENTURE_CHAPTER},
														  {"chapterID", adventureSectionRead::getChapter(sectionID_)},
														  {"sectionID", sectionID_}})))
			cost.count = 0;
		auto icon = child<Sprite>("iconCost");
		auto number = child<Label>("labCost");
		icon->setSpriteFrame(ResourceHelper::GetResourceImg(cost), false);
		number->setString(groupThousands(cost.count));
		number->setTextColor(cost.count <= ctrl<AdventureChapterCtrl>().getStamina() ? paperPrice : paperUnaffordable);
		// Created last, so the tip shows the same count as the label, including the 0 for a fight
		// under way.
		UIUtil::createSpriteResourceTip(icon, {number}, {.resTab = cost});
	}
	int sectionID_ = 0;
};

// Registers the box under the name that the path's items pass to showBox(), so they need no header
// for it.
const Screen<AdventureSectionInfoView> adventureSectionInfoViewScreen{"AdventureSectionInfoView"};

} // namespace

} // namespace game
