/*
 * Draws a stage's sign from its status and, the first time a stage becomes the next one, plays how
 * it comes open. setInfo() has to come first, since the rest reads the ids and the type it stores;
 * updateStatus() then either calls show() at once or starts playUnlock(), which ends in show() as
 * well. Which openings have been seen is kept in the player's settings, not in the sign. The
 * warning bubble and the tip hang on child nodes of their own, and a new bubble has the tip placed
 * again, clear of it.
 */
#include "app/game/battleChapterView/SectionItem.h"

#include "app/common/button/HintButton.h"
#include "app/common/developer.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionBossRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/resourceRead.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SectionDef.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

using SectionDef::SectionType;
using Status = ChapterBattleCtrl::SectionStatus;

namespace {

// Seconds that the line takes to change colour, and also the wait between the burst and the new
// sign.
constexpr double NODELINE_ACTION_INTERVAL = 0.5;
constexpr double bubbleScale = 0.76; // so that it is as large as others on the enlarged sign
constexpr const char *unlocksSeen = "Game:sectionItem:sectionUnlockAnimation-table";

// By type: ahead, next, won, in each world; what plays when it comes open, and around the next one.
struct SectionLook {
	int type;
	// The first index of pictures, and that of loops, is 1 in world s2 and 0 elsewhere; the burst
	// is the same in both.
	const char *pictures[2][3], *burst, *loops[2];
};
constexpr SectionLook looks[] = {{SectionType::NORMAL,
								  {{"icon_battlechapter_01", "icon_battlechapter_07", "icon_battlechapter_04"},
								   {"bg_battlechapter_33_3", "bg_battlechapter_33_2", "bg_battlechapter_33_1"}},
								  "effect_battlechapter_section_nrmal",
								  {"effect_battlechapter_section_nrmal_loop", "effect_battlechapter_section_nrmal_02"}},
								 {SectionType::ELITE,
								  {{"icon_battlechapter_02", "icon_battlechapter_08", "icon_battlechapter_05"},
								   {"bg_battlechapter_34_3", "bg_battlechapter_34_2", "bg_battlechapter_34_1"}},
								  "effect_battlechapter_section_rarely",
								  {"effect_battlechapter_section_rarely_loop", "effect_battlechapter_section_rarely_02"}},
								 {SectionType::STRONGHOLD, // and bosses
								  {{"icon_battlechapter_03", "icon_battlechapter_09", "icon_battlechapter_06"},
								   {"bg_battlechapter_35_3", "bg_battlechapter_35_2", "bg_battlechapter_35_1"}},
								  "effect_battlechapter_section_boss",
								  {"effect_battlechapter_section_boss_loop", "effect_battlechapter_section_boss_02_loop"}}};

bool hasCrest(int type)
{
	return type == SectionType::BOSS || type == SectionType::STRONGHOLD;
}

// A boss has no row of its own and takes the stronghold's. An unknown type gets the first row, so
// the reference is valid for any number.
const SectionLook &lookOf(int type)
{
	for (const SectionLook &look : looks)
		if (look.type == (hasCrest(type) ? int(SectionType::STRONGHOLD) : type))
			return look;
	return looks[0];
}

bool isSeen(int sectionID)
{
	return ZadaDConfigGet(unlocksSeen, {.byUID = true})[std::to_string(sectionID)]["isPlayed"].toBool();
}

void markSeen(int sectionID, bool isPlayed)
{
	// The whole table is read, one entry replaced and all of it written back; writing the entry
	// alone would lose what is noted for other stages.
	Value seen = ZadaDConfigGet(unlocksSeen, {.byUID = true});
	seen.set(std::to_string(sectionID), Value::table({{"isPlayed", isPlayed}}));
	ZadaDConfigSet(unlocksSeen, seen, {.byUID = true});
}

} // namespace

SectionItem::SectionItem(Node &layout) : View(layout)
{
	auto button = child<Button>("btnSection");
	button->enableClickSound(false);
	button->setActionTarget(Ref<Node>(&node));
}

void SectionItem::setInfo(int chapterID, int sectionID, std::function<void()> clicked)
{
	// The sign may still be playing for the stage it showed before. Without this the pending steps
	// would go on under the new ids, and isPlaying_ would hold back the next status.
	stopAnimation();
	chapterID_ = chapterID;
	sectionID_ = sectionID;
	// The guide's number was meant for the previous stage.
	guideFirstRewardNum_ = {};
	type_ = mainSectionRead::getType(sectionID);
	node.setScale(hasCrest(type_) ? 1.2 : 1);
	child<Button>("btnSection")->setClickCallback(std::move(clicked));
	child<Label>("labNum")->setString(std::to_string(mainSectionRead::getNumber(sectionID)));
	developer::showLabel(node, std::to_string(sectionID),
						 {node.getContentSize().width / 2, node.getContentSize().height / 2 + 58});
	HintButton::extend(child<Button>("btnSection"), gHintType::SECTION_DUEL).setHintConditionParam(sectionID);
}

void SectionItem::updateStatus(int status, bool forcePlayAnimation)
{
	status_ = status;
	// Forgetting the stage makes the test below succeed if it is the next one. With another status
	// nothing plays now, but the cleared mark lets it play once the stage becomes the next.
	if (forcePlayAnimation) {
		stopAnimation();
		markSeen(sectionID_, false);
	}
	// Done before the early return, so the stars are up to date even while the opening plays.
	updateFirstReward();
	// While it plays, a repeated call must neither start it again nor call show(), which would
	// turn the sign before the burst.
	if (status == Status::BATTLE_ING && (isPlaying_ || !isSeen(sectionID_))) {
		if (!isPlaying_)
			playUnlock();
		return;
	}
	stopAnimation();
	show(status);
}

void SectionItem::show(int status)
{
	// Relies on the order of the statuses: below BATTLE_ING is ahead, above it is won.
	bool isCurrent = status == Status::BATTLE_ING, isAhead = status < Status::BATTLE_ING;
	bool isBeyondSea = mainChapterRead::getChapterWorld(chapterID_) == ChapterDef::WorldType::s2;
	child<Sprite>("imgSectionBg")->setSpriteFrame(lookOf(type_).pictures[isBeyondSea][isAhead ? 0 : isCurrent ? 1 : 2], false);
	child("nodeLock")->setVisible(isAhead && !hasCrest(type_)); // a crest has its crown there
	child("labNum")->setVisible(!isAhead && !hasCrest(type_));
	Value field = mainSectionRead::getFieldEffect(sectionID_); // what lies on the battlefield
	child("iconFieldEffect")->setVisible(field && !isAhead);
	if (field)
		child<Sprite>("iconFieldEffect")->setSpriteFrame(resourceRead::getIcon(field["showIcon"].toWhole()), false);
	child("nodePrisoner")->setVisible(prisonRead::getAnySectionPrisoner(sectionID_));
	child<Sprite>("iconPrisonerFrame")
		->setSpriteFrame("icon_battlechapter_" + std::to_string(isAhead     ? 13
																: isCurrent ? 15
																			: 14),
						 false);
	colorLine(!isAhead);
	Ref<Node> loop = child("nodeLoopAni");
	loop->removeAllChildren(); // it ends when the map is left
	if (isCurrent)
		loop->addChild(ZadaDCreatAnimation(lookOf(type_).loops[isBeyondSea]));
	// Only the next stage calls out by itself. The other branch also removes a bubble left from an
	// earlier status and puts the sign back to its usual drawing order.
	if (isCurrent && mainSectionBossRead::isWarnAutoShow(sectionID_))
		showWarningNode();
	else
		stopWarning();
}

// A sign may stand close to the screen's edge, or right below the chapter's title: the bubble gives way.
static void keepInView(Node &bubble, const Node &place)
{
	constexpr double margin = 10, title = 217, belowSign = -150;
	Point origin = place.toWorld({0, 0});
	// Screen length of one unit of the place; the lower bound keeps the divisions below from
	// dividing by zero when the map is scaled to nothing.
	double scale = std::max(0.01, place.toWorld({1, 0}).x - origin.x);
	Size screen = director().screen().size, size = bubble.getContentSize();
	double half = size.width * bubbleScale * scale / 2;
	// With scale 1, a screen 750 wide and a bubble of 300, half is 114 and x stays within 124 and
	// 626: a sign at 60 gets its bubble moved 64 to the right. The inner max keeps the upper bound
	// from falling under the lower one on a narrow screen, which std::clamp doesn't allow.
	double x = std::clamp(origin.x, margin + half, std::max(margin + half, screen.width - margin - half));
	// On a screen 1334 high the limit is 1117. A bubble 200 high takes up 152, so above a sign at
	// 1000 it would reach 1152 and is hung below instead, by its top edge.
	bool isBelow = origin.y + size.height * bubbleScale * scale > screen.height - title;
	bubble.setAnchorPoint({0.5, isBelow ? 1.0 : 0.0});
	bubble.setPosition((x - origin.x) / scale, isBelow ? belowSign : 0);
	if (Ref<Node> ground = bubble.find("bgWarning"))
		ground->setScaleY(isBelow ? -1 : 1);
	if (Ref<Node> words = bubble.find("nodeWords")) // beside the bubble's tip
		words->setPositionY(size.height / 2 + (isBelow ? -8 : 8));
}

void SectionItem::stopWarning()
{
	child("nodeWarning")->removeAllChildren();
	node.setLocalZOrder(0);
}

// His row may name another bubble than the usual one, and what burns or glows behind his head.
void SectionItem::showWarningNode()
{
	stopWarning();
	Value row = mainSectionBossRead::getCfg(sectionID_);
	Ref<Node> place = child("nodeWarning"),
			  bubble = row ? ZadaDCreateCreatorNode(row["prefabName"].toText("sectionBossWarning")) : Ref<Node>();
	if (!bubble)
		return;
	// Signs are siblings; without a higher order a neighbour drawn later would cover the bubble.
	node.setLocalZOrder(10);
	if (auto head = bubble->find<Sprite>("imgAvatar"))
		head->setSpriteFrame(resourceRead::getAvatarHeadL(row["avatarID"].toInt()), false);
	if (auto words = bubble->find<Label>("labTip"))
		setLocalString(words, i18nt(row["textTip"]));
	if (Ref<Node> behind = bubble->find("nodeBgAni"); behind && row["effectName"])
		if (Ref<Node> effect = ZadaDCreatAnimation(row["effectName"].toText()))
			behind->addChild(effect);
	place->addChild(bubble);
	keepInView(*bubble, *place);
	// The bubble itself holds this callback, so it gets plain pointers: a Ref to the bubble in
	// there would keep it alive for good.
	bubble->schedule([bubble = bubble.get(), place = place.get()](double) { keepInView(*bubble, *place); }); // the map moves
	bubble->setScale(0);
	// Pops up from nothing to 0.76, then swells to about 0.79 and back without end.
	bubble->run(sequence({eased(scaleTo(0.3, bubbleScale), "EaseBackOut"),
						  forever(sequence({scaleTo(0.8, bubbleScale * 1.04), scaleTo(0.8, bubbleScale)}))}));
	// A copy is needed: showBeeTipNode() begins by resetting beeTip_, and a reference into it
	// would lose the place before it is read.
	if (auto tip = beeTip_) // it gives way
		showBeeTipNode(*tip);
}

// Beside the stage, where the tip covers no other one, none of their stars, no flag and no words of its enemy, and is on the
// screen.
static Point placeForTip(const Node &stage, Size tip)
{
	// Distances are in the stage's own units, from its middle. A tip 200 wide gets away = 174 and
	// half = 118, so its arrow ends 56 from the middle. A stage in the left half of the screen
	// tries its right side first, and the other way round.
	constexpr double arrow = 18, stars = 36, gap = 74;
	Size room = stage.getContentSize(), screen = director().screen().size;
	Point middle{room.width / 2, room.height / 2};
	double away = tip.width / 2 + gap, side = stage.toWorld(middle).x <= screen.width / 2 ? away : -away,
		   half = tip.width / 2 + arrow;
	Ref<Node> flag = stage.find("nodePrisoner");
	Size cloth = flag->getContentSize();
	Point flagAt = stage.toNode(flag->toWorld({cloth.width / 2, cloth.height / 2})) - middle;
	Ref<Node> speech = stage.find("nodeWarning");
	Size words;
	Point wordsAt;
	if (!speech->getChildren().empty()) {
		Ref<Node> bubble = speech->getChildren().front();
		// Reckoned with the final scale, since the bubble may still be growing from 0.
		words = {bubble->getContentSize().width * bubbleScale, bubble->getContentSize().height * bubbleScale};
		wordsAt = stage.toNode(speech->toWorld(bubble->getPosition())) - middle;
		// From the anchor to the bubble's middle: half its height up when it stands above the sign
		// (anchor 0), half down when it hangs below (anchor 1).
		wordsAt.y += words.height * (0.5 - bubble->getAnchorPoint().y);
	}
	// Two boxes overlap when their middles are nearer than half the sum of their sizes, both
	// across and upwards; the tip's half width counts the arrow on both sides.
	auto isFree = [&](Point at) {
		if (words.width > 0 && std::abs(at.x - wordsAt.x) < half + words.width / 2 &&
			std::abs(at.y - wordsAt.y) < (tip.height + words.height) / 2)
			return false;
		if (flag->isVisible() && std::abs(at.x - flagAt.x) < half + cloth.width / 2 &&
			std::abs(at.y - flagAt.y) < (tip.height + cloth.height) / 2)
			return false;
		if (stage.toWorld(middle + at - Point{half, 0}).x < 0 || stage.toWorld(middle + at + Point{half, 0}).x > screen.width)
			return false;
		for (auto &other : stage.getParent()->getChildren()) {
			// Siblings as wide as this one are taken for other stages; the rest of the map's
			// children don't count.
			if (other.get() == &stage || !other->isVisible() || other->getContentSize().width != room.width)
				continue;
			Point apart = other->getPosition() - stage.getPosition() - at;
			// A stage above the tip needs 36 more, for the stars under it. With a tip 80 high and
			// signs of 100, one from 90 below to 126 above is in the way.
			if (std::abs(apart.x) < half + room.width / 2 && apart.y < (tip.height + room.height) / 2 + stars &&
				apart.y > -(tip.height + room.height) / 2)
				return false;
		}
		return true;
	};
	// Up to 20 places, the first free one wins: near before far, then the heights in this order,
	// and at each height the preferred side before the other.
	for (double farther : {1.0, 1.2}) // beyond the flag
		for (double up : {20.0, -10.0, 50.0, -40.0, 80.0})
			for (double x : {side * farther, -side * farther})
				if (isFree({x, up}))
					return {x, up};
	// Nothing is free: the preferred side is taken although something gets covered.
	return {side, 20};
}

void SectionItem::showBeeTipNode(const MiniGameDogCtrl::Place &place)
{
	stopBeeTip();
	Ref<Node> tip = loadLayout("miniGameUnlockTip"), holder = child("nodeBeeTip");
	// Direction 0 means that the place is to be found here; any other comes with its own
	// coordinates.
	Point at = place.direction ? Point{place.x, place.y} : placeForTip(node, tip->getContentSize());
	// 2 points left and 1 right. Otherwise the arrow follows the side: a tip to the right of the
	// sign points left, back at it.
	bool pointsLeft = place.direction == 2 || (place.direction != 1 && at.x >= 0);
	auto left = tip->find("imgArrowLeft"), right = tip->find("imgArrowRight");
	left->setVisible(pointsLeft);
	right->setVisible(!pointsLeft);
	if (place.direction > 2) { // up or down
		// Either arrow may be the visible one, depending on x. Turned by opposite angles, both end
		// up pointing the same way.
		double turn = place.direction == 3 ? 90 : -90;
		left->setRotation(-turn);
		right->setRotation(turn);
	}
	setLocalString(tip->find<Label>("labTips"), i18nt(155180, {{"num", ctrl<MiniGameDogCtrl>().getFirstLockSectionNum()}}));
	tip->find<Button>("btnTip")->setClickCallback([] { ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::MINIGAME_DOG); });
	tip->setAnchorPoint({0.5, 0.5});
	tip->setPosition(at);
	holder->addChild(tip);
	// Kept so that showWarningNode() can place the tip anew when a bubble appears.
	beeTip_ = place;
	node.setLocalZOrder(10);
}

void SectionItem::stopBeeTip()
{
	child("nodeBeeTip")->removeAllChildren();
	beeTip_.reset();
}

void SectionItem::colorLine(bool isPassed, double seconds)
{
	Color color = isPassed ? mainChapterRead::getPassedLineColor(chapterID_) : mainChapterRead::getUnpassedLineColor(chapterID_);
	for (auto &dot : dots_) {
		// A tint still running would paint over the colour set here.
		dot->stopAllActions();
		if (seconds > 0)
			dot->run(tintTo(seconds, color));
		else
			dot->setColor(color);
	}
}

// The way there lights up, a burst, and the sign is another one.
void SectionItem::playUnlock()
{
	// Back to the look of a stage ahead, with the line unlit, so that there is something to change
	// from; status_ keeps the real status for the end.
	show(Status::BATTLE_NONE);
	isPlaying_ = true;
	// Noted at the start, so a player who leaves halfway doesn't get it again.
	markSeen(sectionID_, true);
	double line = dots_.empty() ? 0 : NODELINE_ACTION_INTERVAL;
	// With a line: it lights up from 0.3 to 0.8 seconds, the burst comes at 0.8, the new sign at
	// 1.3, and all is over at 1.9. Without dots both waits are 0: burst at once, sign at 0.5, over
	// at 1.1.
	node.run(sequence({delay(line ? 0.3 : 0), call([this, line] {
						   if (!line)
							   return;
						   colorLine(true, line);
						   soundAux->playName("sound_battle_section_pass01");
					   }),
					   delay(line), call([this] {
						   ZadaDPlayCreatorAnim(
							   *this, {.layout = lookOf(type_).burst, .addToObj = child("nodeBurst"), .isAutoRemove = true});
						   soundAux->playName("sound_battle_section_pass02");
					   }),
					   delay(NODELINE_ACTION_INTERVAL), call([this] {
						   show(status_);
						   // show() has just made the icon appear at full strength; it is to fade
						   // in instead.
						   child("iconFieldEffect")->setOpacity(0);
						   child("iconFieldEffect")->run(fadeIn(0.3));
					   }),
					   delay(0.6), call([this] { isPlaying_ = false; })}));
}

// Leaves the sign as it stands: dots stopped halfway keep the colour they had reached until show()
// colours them again.
void SectionItem::stopAnimation()
{
	node.stopAllActions();
	child("nodeBurst")->removeAllChildren();
	for (auto &dot : dots_)
		dot->stopAllActions();
	isPlaying_ = false;
}

void SectionItem::updateFirstReward()
{
	auto count = ctrl<ChapterBattleCtrl>().getBothFirstPassRewardInfo(chapterID_, sectionID_);
	// The guide's number counts only while a main step is running; afterwards the real stars
	// return without anyone clearing it.
	if (guideFirstRewardNum_ && gGameGuide->hasMainStep())
		count.current = *guideFirstRewardNum_;
	showStars(*child("nodeFirstReward"), count.current, count.maximum);
}

void showStars(Node &row, int current, int maximum)
{
	constexpr Color unlit{64, 54, 92};
	int place = 0;
	// The order of the children is the order of the stars. With current 2 and maximum 3, the first
	// two are lit, the third is dark and a fourth would be hidden.
	for (auto &star : NodeList(row.getChildren())) {
		place++;
		star->setVisible(place <= maximum);
		star->setColor(place > current ? unlit : Color());
	}
}

} // namespace game
