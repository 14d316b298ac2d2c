/*
 * Tells about a campaign stage before it is fought: its enemies, rewards, suggested power and
 * cost, with the ways to fight it or to sweep it. updateView fills the whole box from sectionID_,
 * while most messages refresh just the part they touch. A challenge goes through the check, the
 * story told before the battle and then the choice of troops. SectionInfoAdvView adds two tabs for
 * the normal and the advanced stage; switching swaps sectionID_ and fills the same box again.
 */
#include "app/game/battleChapterView/SectionInfoView.h"

#include "app/common/ConfigManager.h"
#include "app/common/ItemInfo.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/power.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/publicResourceRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/battleChapterView/SectionItem.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/stages/monsterHeadItem.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterLocalCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterTool.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBattleMapCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/troopSelect/PartyDraft.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Alignment.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<SectionInfoView> sectionInfoViewScreen{"SectionInfoView"};
const Screen<SectionInfoAdvView> advancedScreen{"SectionInfoAdvView"};

SectionInfoView::SectionInfoView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	child<Button>("btnChallenge")->setClickCallback([this] { startChallenge(); }, "sound_common_confirmed");
	child<Button>("btnSweep")->setClickCallback([this] { onSweep(); });
	child<Button>("btnRewardPreview")->setClickCallback([this] {
		gUIMgr->showBox("SectionRewardPreviewView", Value::table({{"sectionID", sectionID_}}));
	});
	UIUtil::setLayoutResourceTip(child<Widget>("nodePower"), {.title = 790079, .desc = 790080}, child("iconPower"));
}

void SectionInfoView::onMessageListener()
{
	for (const char *changed : {"MESSAGE_RESOURCE_CHANGE_SYNC", "MESSAGE_PVE_STAMTAIN_SYNC"})
		listen(changed, [this] { updateCost(); });
	for (const char *changed : {"MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_FREE_SWEEP_UPDATE", "MESSAGE_TRADE_SUBSCRIBE_UPDATE"})
		listen(changed, [this] { updateSweepCount(); });
	listen("MESSAGE_HERO_PARTY_RESET", [this] { updatePower(); });
	for (const char *changed : {"MESSAGE_CHAPTER_ACT_MONSTER_SYNC", "MESSAGE_ACTIVITY_BATTLE_MAP_SYNC"})
		listen(changed, [this] {
			updateMonsters();
			updateCost();
		});
	// A victory changes stars, rewards and the right to sweep at once, so everything is filled
	// anew.
	listen("MESSAGE_SECTION_FINISH", [this] { updateView(); });
}

void SectionInfoView::onInit(const Args &args)
{
	sectionID_ = args.sectionID;
	chapterID_ = mainSectionRead::getChapter(sectionID_);
	updateView();
}

Value SectionInfoView::getChapterData() const
{
	return ChapterTool::mainChapterData(sectionID_);
}

void SectionInfoView::updateView()
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	showStage(*this, sectionID_);
	child("btnRewardPreview")->setVisible(!mainSectionRead::getCfg(sectionID_)["rewardDetail"].empty());
	showField();
	auto stars = campaign.getSectionFirstPassRewardInfo(chapterID_, sectionID_);
	showStars(*child("nodeFirstReward"), stars.current, stars.maximum);
	if (Value token = mainChapterRead::getRewardTokenType(chapterID_))
		UIUtil::setLayoutResourceTip(child<Widget>("nodeFirstReward"), {.resTab = ItemInfo::from(token)});
	bool canSweep = campaign.canSweep(chapterID_, sectionID_) && !gGameGuide->hasGuide();
	// Has to be set before updateSweepCount, which shows the cost only if this button is visible.
	child("btnSweep")->setVisible(canSweep);
	child("btnChallenge")->setPositionX(child(canSweep ? "placeBeside" : "placeAlone")->getPositionX());
	updateSweepCount();
	updateMonsters();
	updateRewards();
	updatePower();
	updateCost();
}

void SectionInfoView::updateMonsters()
{
	Ref<Node> row = child("nodeMonster");
	row->removeAllChildren();
	for (const Value &entry : mainSectionRead::getCfg(sectionID_)["monsterShow"].items()) {
		Ref<Node> head = loadLayout("monsterHeadItem");
		head->as<monsterHeadItem>()->init({.monster = entry.at(1).toInt(), .isBoss = entry.at(2) == 1, .sectionID = sectionID_});
		row->addChild(head);
	}
	auto &event = ctrl<ActivityBattleMapCtrl>();
	int world = mainChapterRead::getChapterWorld(chapterID_);
	if (!event.isOpenActivityByWorld(world) || ctrl<ChapterBattleCtrl>().getRareMonsterNum(world) >= event.getMostToday(world))
		return;
	Ref<Node> raider = loadLayout("monsterHeadItem"); // he may hide here
	raider->as<monsterHeadItem>()->init(
		{.monster = event.getBattleCfg(event.getActivityByWorld(world).id)["rareMonster"].toInt()});
	// This head leads to the raiders' own view. The world is copied into the callback, as the
	// local is gone by the time of a tap.
	raider->find<Button>("btnHead")->setClickCallback(
		[world] { gUIMgr->showBox("ChapterMonsterView", Value::table({{"world", world}})); });
	row->addChild(raider);
}

static void showThings(Node &row, const std::vector<ItemInfo> &things, double scale)
{
	showStageRewards(row, things);
	// With a wish of 1, four things keep their full size, since 4.8 / 4 is 1.2, and six shrink to
	// 0.8. With a wish of 0.75, six keep it and eight shrink to 0.6. An empty list counts as one
	// thing, so nothing is divided by zero.
	row.setScale(std::min(scale, 4.8 / double(std::max<size_t>(1, things.size())))); // so many find room
}

// What a victory brings. The first one brings other things than those after it, so until then both stand there, one below the
// other, and the box is higher.
void SectionInfoView::updateRewards()
{
	constexpr double usual = 130, both = usual + higher_, small = 0.75;
	bool isWon = ctrl<ChapterBattleCtrl>().isFinishSection(chapterID_, sectionID_);
	showThings(*child("rowFirst"), mainSectionRead::getFirstRewardShow(sectionID_), small);
	showThings(*child("rowAgain"), mainSectionRead::getRewardShow(sectionID_), isWon ? 1 : small);
	for (const char *part : {"nodeFirst", "labAgain"})
		child(part)->setVisible(!isWon);
	child("bgReward")->setContentSize(child("bgReward")->getContentSize().width, isWon ? usual : both);
	// Reckoned from the fixed height_ and not from the present size, so repeated updates don't add
	// up. The box grows by the same higher_ as the reward background within it.
	child("nodeMain")->setContentSize(child("nodeMain")->getContentSize().width, height_ + (isWon ? 0 : higher_));
}

// Of the party that would go.
static double partyPower()
{
	auto &parties = ctrl<HeroPartyCtrl>();
	return HeroPartyCtrl::getPower(
		parties.getParty(HeroPartyCtrl::PartyType::CUSTOMIZE, parties.getUseBattlePartyGroupID(BattleTypeEnum::PVE_CHAPTER)));
}

// Of the strongest whom the stage's rules let in.
static double strongestPower(int sectionID)
{
	Value limitID = gConfig->getServerConfig("battle_section", sectionID, true)["arrayLimitID"];
	// A stage without a limit is open to all heroes, so the total of the top five will do. With a
	// limit some of them may be shut out, and a draft has to find who remains.
	if (!limitID)
		return ctrl<heroCtrl>().getHeroTopFiveTotalPower();
	PartyDraft draft;
	// The limit must be in the draft before fill, which chooses under it.
	draft.limit = gConfig->getServerConfig("array_limit", limitID, true);
	draft.fill(ctrl<heroCtrl>().getStrongestHeroes(1000));
	return HeroPartyCtrl::getPower(draft.party());
}

void SectionInfoView::updatePower()
{
	double power = mainSectionRead::getCfg(sectionID_)["powerSug"].toReal();
	// The grade sets the suggested power against the strongest party possible, not the one now
	// chosen; the chosen one counts below, for the limit.
	PowerGrade grade = ZadaDRecommendPowerDesc(power, strongestPower(sectionID_));
	child<Label>("lblPower")->setString(ZadaDConvertNumberWithIndentation(power));
	for (const char *label : {"labDifficult", "labLimitDifficult"}) { // who may enter a hard stage isn't sure to win it
		setLocalString(child<Label>(label), i18nt(grade.text));
		child<Label>(label)->setColor(grade.color());
	}
	double least = mainSectionRead::getPowerLimit(sectionID_);
	// One of the two blocks is seen: the suggested power where the stage has no limit, the limit
	// where it has one.
	child("nodePower")->setVisible(!least);
	child("nodePowerLimit")->setVisible(least > 0);
	child<Label>("labPowerLimit")->setString(ZadaDConvertNumberWithIndentation(least));
	// Reaching the limit exactly is enough: for a limit of 50000 a party of 49999 gets the colour
	// of grade 5, one of 50000 that of grade 1.
	child<Label>("labPowerLimit")->setColor(PowerGrade{.grade = partyPower() < least ? 5 : 1}.color());
}

// How often it can be swept without a fight: free sweeps are used before tickets.
void SectionInfoView::updateSweepCount()
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	bool isFree = campaign.isFreeSweeUI();
	ItemInfo ticket = ItemInfo::from(mainSectionRead::getCfg(sectionID_)["sweepCost"].at(1));
	child("nodeCostRes")->setVisible(child("btnSweep")->isVisible());
	UIUtil::setLayoutResourceTip(child<Widget>("nodeCostRes"),
								 isFree ? UIUtil::ResourceTip{.title = 120058, .desc = 120059}
										: UIUtil::ResourceTip{.resTab = ticket},
								 child("iconCostRes"));
	child<Sprite>("iconCostRes")
		->setSpriteFrame(isFree ? publicResourceRead::getResourceIcon(ResourceIDEnum::FREE_SWEEP)
								: ResourceHelper::GetResourceImg(ticket),
						 false);
	// Free sweeps are told as what is left and the most there can be, such as 2 and 3; for tickets
	// it is the number alone, with its thousands grouped.
	std::string count = isFree
							? i18n(140032, Value::table({{"num1", campaign.getFreeSwee()}, {"num2", campaign.getMaxFreeSwee()}}))
							: groupThousands(ResourceHelper::GetResourceValue(ticket));
	child<Label>("labCostRes")->setString(count);
}

// What lies on the battlefield, if anything does. A tap tells what it does.
void SectionInfoView::showField()
{
	Value skill = mainSectionRead::getFieldEffect(sectionID_);
	Ref<Node> place = child("nodeFieldEffect");
	// Hidden for a stage without an effect, since the same box may have shown one for the other
	// difficulty.
	place->setVisible(bool(skill));
	if (!skill)
		return;
	childOf<Sprite>(*place, "iconFieldEffect")->setSpriteFrame(resourceRead::getIcon(skill["showIcon"].toWhole()), false);
	setLocalString(childOf<Label>(*place, "labFieldEffect"), i18nt(skill["name"]));
	// Set anew whenever the view is filled, so a tap tells of the stage now shown. The callback
	// holds its own skill and place.
	childOf<Button>(*place, "btnFieldEffect")->setClickCallback([skill, place] {
		if (auto tip = gUIMgr->showBox<ResourceTips>())
			tip->show({.title = skill["name"], .desc = skill["showText"]}, *place);
	});
}

void SectionInfoView::updateCost()
{
	auto need = ChapterBattleCtrl::getChallengeNeed(sectionID_);
	// A stage costs nothing if it has no price or if its battle has already begun. The empty list
	// is caught here, so need[0] below is read only when there is an entry.
	bool isFree = need.empty() || ctrl<BattleBaseCtrl>().hasBegun(getChapterData());
	showPrice(*child<Button>("btnChallenge"), isFree ? Cost() : Cost(need[0]));
}

void SectionInfoView::startChallenge()
{
	Value data = getChapterData();
	// A refusal has already been told to the player, and the box stays open.
	if (!ChapterTool::defaultCheckBattleSection(data))
		return;
	closePanel();
	// The callback holds the record itself and nothing of this panel, which has been closed by
	// then.
	ChapterTool::tellPlotBefore(data, mainSectionRead::getBattleBeforePlot(sectionID_),
								[data] { gUIMgr->show("ChapterTroopSelectView", Value::table({{"chapterData", data}})); });
}

void SectionInfoView::onSweep()
{
	// Decided by the same question as the icon and count in updateSweepCount, so the box that
	// opens fits the cost shown beside the button.
	gUIMgr->showBox(ctrl<ChapterBattleCtrl>().isFreeSweeUI() ? "SectionSweepFreeView" : "SectionSweepView",
					Value::table({{"sectionID", sectionID_}}));
}

// --- two of a kind

SectionInfoAdvView::SectionInfoAdvView(Node &layout) : SectionInfoView(layout)
{
	for (size_t i = 0; i < std::size(difficulties); i++) {
		auto button = child(difficulties[i].node)->find<Button>("btnDifficult");
		button->setLocalTitleText(i18nt(difficulties[i].title));
		// The index is kept and not the stage, because sectionOf depends on the stage shown at the
		// time of the tap.
		button->setClickCallback([this, i] { switchDifficult(sectionOf(i)); });
	}
}

void SectionInfoAdvView::onInit(Args args)
{
	// Gives 0 for a stage that isn't an advanced one. If an advanced stage is asked for while it
	// is locked, the box opens on its normal one instead.
	int normal = mainChapterRead::getSectionByAdvanced(args.sectionID);
	if (normal && !ctrl<SectionLocalCtrl>().isUnlock(ChapterTool::mainChapterData(args.sectionID)))
		args.sectionID = normal;
	SectionInfoView::onInit(args);
}

int SectionInfoAdvView::sectionOf(size_t difficulty) const
{
	// Works from either of the two: if 201 is the advanced stage of 101, both lead to the base
	// 101, and then difficulty 0 gives 101 and 1 gives 201.
	int normal = mainChapterRead::getSectionByAdvanced(sectionID_), base = normal ? normal : sectionID_;
	return difficulty ? mainChapterRead::getAdvancedBySection(base) : base;
}

void SectionInfoAdvView::switchDifficult(int sectionID)
{
	if (sectionID == sectionID_)
		return;
	if (!ctrl<SectionLocalCtrl>().isUnlock(ChapterTool::mainChapterData(sectionID))) {
		// The tip stands at the tab that was tapped: the comparison gives 1 for the advanced stage
		// and 0 for the normal one, which is the index of its node.
		if (auto tip = gUIMgr->showBox<ResourceTips>())
			tip->show({.title = 790104, .desc = 790105}, *child(difficulties[sectionID == sectionOf(1)].node));
		return;
	}
	// chapterID_ stays as it is, so both stages of a pair have to belong to the same chapter.
	sectionID_ = sectionID;
	updateView();
}

void SectionInfoAdvView::updateView()
{
	// Has to come first: it sets the height of nodeMain, from which the position below is
	// reckoned.
	SectionInfoView::updateView();
	// The lower part stays where it is, with the choice, when the box of the other one is higher.
	auto box = child("nodeMain")->as<Aligned>();
	Alignment rule = box->rule();
	// Before the first victory the height is height_ + higher_ and the shift is 0; after it the
	// height is height_ and the shift is -higher_ / 2. Half the difference in height moves the
	// middle just so far that one edge stays in place.
	rule.y.middle.value = (child("nodeMain")->getContentSize().height - height_ - higher_) / 2;
	box->set(rule);
	for (size_t i = 0; i < std::size(difficulties); i++) {
		Ref<Node> place = child(difficulties[i].node);
		int sectionID = sectionOf(i);
		bool isChosen = sectionID == sectionID_,
			 isOpen = ctrl<SectionLocalCtrl>().isUnlock(ChapterTool::mainChapterData(sectionID));
		auto button = place->find<Button>("btnDifficult"); // a tab: a game's other page, and no way on
		button->setBright(isChosen);
		place->find("iconLock")->setVisible(!isOpen);
		// Asked for the tab's own stage and not for sectionID_, so both tabs show their stars
		// whichever is chosen.
		auto count = ctrl<ChapterBattleCtrl>().getSectionFirstPassRewardInfo(chapterID_, sectionID);
		showStars(*place->find("stars"), count.current, count.maximum);
	}
}

} // namespace game
