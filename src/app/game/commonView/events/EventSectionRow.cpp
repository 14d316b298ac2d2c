/*
 * Shows one section of a chapter as a row and leads from it to the team choice. bind() must come
 * first, as it sets the style, list and callback that the rest uses. init() then weighs the
 * section's index against the passed one and gets one of three states, from which pictures,
 * buttons, note and enemies follow. Later messages refresh only the cost and the note. The free
 * functions decide whether a section may start, whether a finished chapter earns its tip, and
 * which row a list shows first.
 */
#include "app/game/commonView/events/EventSectionRow.h"

#include "app/common/developer.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/power.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/activityRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ChapterDef.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/stages/monsterHeadItem.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "server/BattleEnum.h"

namespace game {

static constexpr Color lockedColor{178, 178, 178};

// The layout's own colour is kept because showNote() overwrites it, and needs it back when the
// note shows no grade or the row is locked.
EventSectionRow::EventSectionRow(Node &row) : baseView(row), nameColor_(child<Label>("labNote")->getTextColor()) {}

void EventSectionRow::bind(const SectionStyle &style, const Ref<ScrollView> &list, std::function<void(const Record &)> clicked)
{
	// Only the address is kept, so the style has to outlive the row.
	style_ = &style;
	list_ = list;
	clicked_ = std::move(clicked);
	auto start = child<Button>("btnSection");
	start->passDrags();
	start->setCheckScroll(list);
	// section_ is read at the tap, so a row that has been filled again passes on its present
	// section.
	start->setClickCallback([this] { clicked_(section_); }, ""); // what comes of it has a sound of its own
	auto lock = child<Button>("btnLock");
	lock->passDrags();
	lock->setCheckScroll(list);
	lock->setClickCallback([this] {
		ZadaDShowMsgTip(i18nt(781024));
		playLock(*child("iconLock"));
	});
	auto limits = child<Button>("btnLimit");
	limits->setCheckScroll(list);
	limits->setClickCallback([this] { showLimits(); });
}

void EventSectionRow::init(const Record &section, int)
{
	section_ = section;
	const Value row = activitySectionRead::getCfg(section.sectionID);
	int next = ctrl<ActivityChapterCtrl>().getPassedSectionIndex(section.chapterID) + 1;
	child<Label>("numSection")->setString(std::to_string(section.index));
	developer::showLabel(node, std::to_string(section.sectionID), {90, 14}, 18);
	child<Label>("numPower")->setString(ZadaDConvertNumberWithIndentation(row["powerSug"].toReal()));
	child("btnLimit")->setVisible(activitySectionRead::isShowLimit(section.sectionID));
	// With 3 sections passed, next is 4: index 3 is passed, 4 is current, 5 is locked.
	State state = section.index < next ? passed : section.index == next ? current : locked;
	showState(state);
	showEnemies(state);
	showRewards();
	child("layoutReward")->setCascadeColorEnabledEx(true);
	// White is set explicitly, to undo the grey when the same row was locked before.
	child("layoutReward")->setColor(state == locked ? lockedColor : Color{255, 255, 255});
	updateStamina();
}

void EventSectionRow::onMessageListener()
{
	listen("MESSAGE_RESOURCE_CHANGE_SYNC", [this] { updateStamina(); });
	// The grade is worked out anew each time, so the note follows the heroes without another
	// init().
	for (const char *message : heroGrown)
		listen(message, [this] { showNote(); });
}

void EventSectionRow::updateStamina()
{
	ItemInfo cost = ItemInfo::from(activitySectionRead::getCfg(section_.sectionID)["challengeNeed"].at(1));
	// A battle of this section that has already begun costs nothing more, so the row shows 0. The
	// three keys match those that startEventSection() puts into the battle's data.
	if (ctrl<BattleBaseCtrl>().hasBegun(Value::table({{"battleType", BattleTypeEnum::ACTIVITY_CHAPTER},
													  {"chapterID", section_.chapterID},
													  {"sectionID", section_.sectionID}})))
		cost.count = 0;
	child<Sprite>("iconConsumption")->setSpriteFrame(ResourceHelper::GetResourceImg(cost), false);
	auto number = child<Label>("numConsumption");
	number->setString(groupThousands(cost.count));
	// Having exactly the cost is enough: 10 needed and 10 left takes the enough font.
	number->setFontModelName(cost.count <= ctrl<PlayerResourceCtr>().getPVENum() ? style_->enough : style_->missing);
}

void EventSectionRow::showState(State state)
{
	const SectionStyle::Look &look = state == passed ? style_->passed : state == current ? style_->current : style_->locked;
	child<Sprite>("bgSection")->setSpriteFrame(look.badge, false);
	child<Sprite>("bgFrame")->setSpriteFrame(look.frame, false);
	child("numSection")->setVisible(state == current);
	child("iconLock")->setVisible(state == locked);
	child("btnLock")->setVisible(state == locked);
	child("iconComplete")->setVisible(state == passed);
	child("ingNode")->setVisible(state != passed);
	child("btnSection")->setVisible(state == current || (state == passed && style_->passedHasButton));
	// Where the style gives passed rows a button, it is there but can't be seen. Its tap ends in
	// startEventSection(), which refuses a section that isn't next.
	child("btnSection")->setOpacity(state == passed ? 0 : 255);
	// Has to be set before showNote(), which reads it; the hero messages call showNote() later
	// with no state of their own.
	state_ = state;
	showNote();
	updateSectionAnimation(state == current);
}

void EventSectionRow::showNote()
{
	Value row = activitySectionRead::getCfg(section_.sectionID);
	PowerGrade grade = ZadaDRecommendPowerDesc(row["powerSug"].toReal());
	// A passed row has a fixed text. Otherwise the section's own name goes first, and 0 there lets
	// the power grade speak.
	int name = state_ == passed ? 727006 : row["name"].toInt();
	setLocalString(child<Label>("labNote"), i18nt(name ? name : grade.text));
	bool hasColor = !name && state_ != locked; // a locked row is too dim for it
	child<Label>("labNote")->setTextColor(hasColor ? grade.color() : nameColor_);
}

void EventSectionRow::updateSectionAnimation(bool isCurrent)
{
	constexpr const char *effect = "effect_battlechapter_section_nrmal_loop";
	Ref<Node> badge = child("bgSection");
	// A row may be filled again with another state, so a loop left from its time as the current
	// one is taken off.
	if (Ref<Node> running = badge->childByName(effect); running && !isCurrent)
		running->removeFromParent();
	if (!isCurrent)
		return;
	auto made = ZadaDPlayCreatorAnim(*this, {.layout = effect, .addToObj = badge, .addCheck = true, .loop = true});
	if (made.node)
		made.node->setPosition(badge->getContentSize().width / 2, badge->getContentSize().height / 2);
}

// The enemies of a section that has been won have gone.
void EventSectionRow::showEnemies(State state)
{
	// Some layouts have no place for enemies; their rows skip this step.
	Ref<Node> heads = node.find("layoutMonster");
	if (!heads)
		return;
	// Without this, heads would pile up each time the row is filled.
	heads->removeAllChildren();
	heads->setVisible(state != passed);
	for (const Value &monster : activitySectionRead::getCfg(section_.sectionID)["monsterShow"].items()) {
		Ref<Node> head = loadLayout("monsterHeadItem");
		head->as<monsterHeadItem>()->init({.monster = monster.toInt(), .sectionID = section_.sectionID});
		heads->addChild(head);
	}
	heads->setCascadeColorEnabledEx(true);
	heads->setColor(state == locked ? lockedColor : Color{255, 255, 255});
}

void EventSectionRow::showRewards()
{
	resItemFactory::createItemsWithParam({.resCfgs = activitySectionRead::getRewardShow(section_.sectionID),
										  .parent = child("layoutReward"),
										  .scale = 0.6,
										  .scrollView = list_,
										  .unSort = true});
}

void EventSectionRow::showLimits()
{
	gUIMgr->showBox("LimitView", activitySectionRead::getCfg(section_.sectionID));
}

Value barredHeroes(int chapterID)
{
	auto heroes = ctrl<ActivityChapterCtrl>().getChapterHeroUnable(chapterID);
	if (heroes.empty())
		return {};
	Value barred = Value::table();
	// A set keyed by hero: 12 and 30 become {12: true, 30: true}.
	for (int heroID : heroes)
		barred.set(heroID, true);
	return barred;
}

bool startEventSection(const ActivityChapterCtrl::Section &section)
{
	auto &events = ctrl<ActivityChapterCtrl>();
	Activity event = events.getActivityChapterByID(section.chapterID);
	// Comes before the check of the section, so that an event that is over gives false whichever
	// section was tapped.
	if (!event || !events.isOpen(event)) {
		soundAux->playName("sound_common_error");
		ZadaDShowMsgTip(i18nt(450010));
		return false;
	}
	if (!events.isNextSection(section.chapterID, section.sectionID)) {
		soundAux->playName("sound_common_error");
		// True although nothing begins: false would make the caller treat the event as over.
		return true;
	}
	soundAux->playName("sound_raids_challenge");
	Value data = Value::table(
		{{"sectionID", section.sectionID},
		 {"chapterID", section.chapterID},
		 {"chapterType", ChapterDef::ChapterType::ACTIVITY},
		 {"battleType", BattleTypeEnum::ACTIVITY_CHAPTER},
		 {"title", i18nt(781118, {{"level", activityChapterRead::getTitle(section.chapterID)}, {"num", section.index}})}});
	// No battle starts here yet. The team choice gets the battle's data as chapterData, with the
	// barred heroes, rule type and suggested power beside it.
	gUIMgr->show("ActivityChapterTroopSelectView",
				 Value::table({{"chapterData", data},
							   {"filterHeroList", barredHeroes(section.chapterID)},
							   {"ruleType", activityChapterRead::getCfg(section.chapterID)["ruleType"]},
							   {"power", activitySectionRead::getCfg(section.sectionID)["powerSug"]}}));
	return true;
}

void showNextChapterTip(int chapterID)
{
	Activity activity = ctrl<ActivityChapterCtrl>().getActivityChapterByID(chapterID);
	if (!activity || !ctrl<ActivityChapterCtrl>().isFinishChapter(chapterID) || !activityChapterRead::getNextChapterID(chapterID))
		return;
	// The round is part of the key, so chapter 12 in round 3 and in round 4 have separate flags,
	// and the tip can come again.
	std::string key = "Game:ActivitySectionList:isPassViewShowed_chapterID" + std::to_string(chapterID) + "_round" +
					  std::to_string(activity.getRoundCurrent()) + "-bool";
	if (ZadaDConfigGet(key, {.byUID = true}).toBool())
		return;
	gUIMgr->showBox("ActivitySectionPassedView", Value::table({{"chapterID", chapterID}}));
	ZadaDConfigSet(key, true, {.byUID = true});
}

int firstRow(int current, int rows, int fitting)
{
	// With 10 rows and 4 fitting, current 3 gives 1, current 6 gives 6, and current 10 gives 7,
	// which fills the last page with rows 7 to 10.
	return current < fitting ? 1 : std::min(current, rows - fitting + 1);
}

} // namespace game
