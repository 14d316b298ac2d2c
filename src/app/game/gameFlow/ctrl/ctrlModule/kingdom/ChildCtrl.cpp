/*
 * Keeps the player's children as the server last told them and derives what each can do next, its
 * present vitality and when more comes. Records enter through keep(), which replaces a child as a
 * whole, restarts its cooldown and announces a changed level. childSync empties the list first,
 * while childChange and the answers to requests merge into it. Vitality isn't counted up in the
 * records: getVitality() works it out from a stored value and a time, and the cooldown of
 * waitForVitality() tells the screens when a point is due.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ChildCtrl.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/settings.h"
#include "app/common/read/childRead.h"
#include "app/common/ui/showWhenIdle.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "engine/base/Format.h"

namespace game {

const Controller<ChildCtrl> childCtrlEntry{"ChildCtrl", Stage::EARLY};

const Hint waiting{
	gHintType::CHILD_HEAD,
	[](const Value &index) { return ctrl<ChildCtrl>().getWaitingCount(index.toInt()); },
	{"MESSAGE_PRINCE_TRAINCHILD", "MESSAGE_PRINCE_VITALITY_RECOVER", "MESSAGE_PRINCE_DEL_CHILD", "MESSAGE_PRINCE_REDNTC"}};

constexpr const char *quickGrow = "ChildCtrl:isShowCheckQuickGrowBox-integer", // since when; 0: off
	*rapidBox = "ChildCtrl:isShowCheckRapidBox-integer";
constexpr int talents = 3;

// --- places

ChildPtr ChildCtrl::getChildByIdx(int index) const
{
	// Places count from 1. Anything outside the list gives null, and so does getChild() for an
	// unknown ID, because getChildIndex() then returns 0.
	return index >= 1 && index <= getChildCount() ? data_.childs[size_t(index) - 1] : nullptr;
}
ChildPtr ChildCtrl::getChild(int64_t uniqueID) const
{
	return getChildByIdx(getChildIndex(uniqueID));
}
int ChildCtrl::getChildIndex(int64_t uniqueID) const
{
	for (int index = 1; index <= getChildCount(); index++)
		if (getChildByIdx(index)->uniqueID == uniqueID)
			return index;
	return 0;
}
int ChildCtrl::getMaxChildCount()
{
	return childRead::getRules()["places"].toInt();
}
int64_t ChildCtrl::getUnlockDiamond() const
{
	// Lists in the rules count from 1 as well: with bagUnlockNum 2 the third price is read.
	return childRead::getRules()["placePrice"].at(data_.bagUnlockNum + 1).toWhole();
}

// --- how far one is

int ChildCtrl::getChildState(const Child &child)
{
	// The level at which each phase ends. With 10, 20 and 30, a child in phase 2 trains up to
	// level 19 and waits for its gift at 20; in phase 3 it is ready for troops at 30.
	Value ends = childRead::getRules()["phaseLevels"];
	if (child.level < ends.at(child.phase).toInt())
		return childState::useTrain;
	return child.phase < int(ends.size()) ? childState::useGift : childState::useTroops;
}
int64_t ChildCtrl::getExpNeed(int level)
{
	return childRead::getRules()["expNeed"].at(level).toWhole();
}
int ChildCtrl::getMaxLevel()
{
	// There is an entry for each level that can be left, so 99 entries make 100 the highest level.
	return int(childRead::getRules()["expNeed"].size()) + 1;
}

int ChildCtrl::getMaxVitality()
{
	return childRead::getRules()["vitality"].toInt();
}
Value ChildCtrl::getCDLogicID(const Child &child)
{
	return "childVitality" + std::to_string(child.uniqueID);
}
int ChildCtrl::getVitality(const Child &child) const
{
	// vitalityTime is when the next point comes, not when the last one came. With 2 stored, a
	// maximum of 5 and a recoverTime of 600, there are 3 points at that moment, 4 after 600
	// seconds and 5 after 1200. Before it, or with a time of 0, the stored value holds.
	int64_t passed = serviceFunctions::systemTime() - child.vitalityTime;
	if (!child.vitalityTime || passed < 0)
		return child.vitality;
	return int(std::min<int64_t>(getMaxVitality(),
								 int64_t(child.vitality) + 1 + passed / childRead::getRules()["recoverTime"].toWhole(1)));
}
int64_t ChildCtrl::nextVitalityTime(const Child &child) const
{
	// Each point gained since the record moves the next one by a recoverTime: with 2 stored and 3
	// by now, it comes one recoverTime after vitalityTime. The result is 0 when vitality is full
	// or doesn't recover.
	int64_t vitality = getVitality(child);
	return vitality < getMaxVitality()
			   ? child.vitalityTime + (vitality - child.vitality) * childRead::getRules()["recoverTime"].toWhole()
			   : 0;
}

int64_t ChildCtrl::getTotalRecoverTime() const
{
	int64_t latest = 0;
	// The moment when the last child is full, or 0 if nobody recovers. One interval less is needed
	// than points are missing, since the first point comes at vitalityTime itself: from 2 to 5
	// takes two intervals.
	for (const ChildPtr &child : data_.childs)
		if (nextVitalityTime(*child))
			latest = std::max(latest, child->vitalityTime + (getMaxVitality() - 1 - child->vitality) *
																childRead::getRules()["recoverTime"].toWhole());
	return latest;
}

// The cooldown tells when a point has come, and begins again until there are all.
void ChildCtrl::waitForVitality(int64_t uniqueID)
{
	ChildPtr child = getChild(uniqueID);
	if (!child)
		return;
	// A new record may have moved the time or filled the child up, so the old cooldown must go in
	// either case.
	gCdMgr->stopCd(getCDLogicID(*child));
	int64_t next = nextVitalityTime(*child);
	if (next)
		gCdMgr->startCd(*this, getCDLogicID(*child), double(next), [this, uniqueID] {
			// The callback holds the ID and looks the child up again, because keep() replaces the
			// object with each record.
			waitForVitality(uniqueID);
			// The child may be gone by now: take() removes children without stopping their
			// cooldowns.
			ChildPtr rested = getChild(uniqueID);
			if (!rested)
				return;
			// Full vitality is news again. The mark has to be cleared before the message below, on
			// which the red dot is counted anew.
			if (getVitality(*rested) == getMaxVitality())
				data_.isChecked = false;
			send("MESSAGE_PRINCE_VITALITY_RECOVER", {{"child", toRecord(*rested)}, {"isReduce", false}});
		});
	send("MESSAGE_PRINCE_REFRESH_TIMER", {{"child", toRecord(*child)}});
}

int ChildCtrl::getWaitingCount(int index) const
{
	int count = 0;
	for (int i = 1; i <= getChildCount(); i++) {
		const Child &child = *data_.childs[size_t(i) - 1];
		// Full vitality counts until the player has looked; a due gift or troops count regardless.
		// A child with both counts once. Index 0 adds up all children, another index gives 0 or 1.
		bool isLively = !data_.isChecked && getVitality(child) == getMaxVitality();
		if (index == 0 || index == i)
			count += getChildState(child) != childState::useTrain || isLively;
	}
	return count;
}

void ChildCtrl::setIsCheckView()
{
	if (!std::exchange(data_.isChecked, true))
		send("MESSAGE_PRINCE_REDNTC");
}

// --- lessons

int64_t ChildCtrl::getVitalityRecoverItem()
{
	return childRead::getRules()["restoreItem"].toWhole();
}
int64_t ChildCtrl::getQuickGrowCostItemCount(const Child &child)
{
	Value rules = childRead::getRules();
	// Divides and rounds up. With 95 experience missing and 10 for a lesson, 10 lessons are
	// needed; at 4 vitality for an item that costs 3 items.
	auto times = [](int64_t whole, int64_t part) { return (whole + part - 1) / part; };
	int64_t lessons = times(getExpNeed(child) - child.exp, rules["trainExp"].toWhole(1));
	// At least one lesson is charged, even if no experience is missing. Levels up to freeLevels
	// cost nothing.
	return child.level <= rules["freeLevels"].toInt() ? 0 : times(std::max<int64_t>(lessons, 1), rules["vitality"].toWhole(1));
}
bool ChildCtrl::quickLvMaxFree() const
{
	return serviceFunctions::systemTime() >= data_.quickFreeTime;
}
bool ChildCtrl::quickGrowIsChecked() const
{
	return ZadaDConfigGet(quickGrow, {.byUID = true}).toWhole() > 0;
}
void ChildCtrl::setGrowIsChecked(bool on)
{
	ZadaDConfigSet(quickGrow, on ? serviceFunctions::systemTime() : 0, {.byUID = true});
}

bool ChildCtrl::canQuickTrain() const
{
	return std::any_of(data_.childs.begin(), data_.childs.end(),
					   [this](auto &child) { return getChildState(*child) == childState::useTrain && getVitality(*child) > 0; });
}
bool ChildCtrl::isShowCheckRapidBox() const
{
	// What is stored is the time when the player declined the box, so it stays away for the rest
	// of that day and comes back on the next.
	return !serviceFunctions::isSameDay(ZadaDConfigGet(rapidBox, {.byUID = true}).toWhole(), serviceFunctions::systemTime());
}
void ChildCtrl::setNotShowRapidBox()
{
	ZadaDConfigSet(rapidBox, serviceFunctions::systemTime(), {.byUID = true});
}

// --- talents and troops

Value ChildCtrl::getTroopBase(const Child &child, int troopsType)
{
	for (const Value &row : gConfig->getServerTable("guard_base").items())
		if (row["troopsType"] == troopsType && row["camp"] == child.faction)
			return row;
	return {};
}

bool ChildCtrl::isTroopCanCommand(const Child &child, const Value &troop)
{
	// Each talent has to reach its own limit. The child's talents count from 0 here, the config's
	// list from 1.
	for (int i = 0; i < talents; i++)
		if (child.talent[size_t(i)] < troop["talentAttributeLimitClient"].at(i + 1).toInt())
			return false;
	return true;
}

int ChildCtrl::getChildRecommendation(const Child &child)
{
	Value preview = childRead::getChildGuardPreviewCfg(child.rarity);
	for (int gear = 1; gear <= talents; gear++) { // it opens the way to another troop
		// A point counts if it is flagged, above the present talent and within reach of the gift:
		// with talent 40 and a bonus of 15, from 41 to 55. The first such gear wins.
		int talent = child.talent[size_t(gear) - 1], gifted = talent + childRead::getGiftBonus(child.phase, gear);
		for (const Value &point : preview.at(gear).items())
			if (point.at(1).toInt() && point.at(2).toInt() > talent && point.at(2).toInt() <= gifted)
				return gear;
	}
	// No gift opens anything, so the strongest talent is advised, the first one if several are
	// equal.
	return int(std::max_element(child.talent.begin(), child.talent.end()) - child.talent.begin()) + 1;
}

// --- what the server tells

void ChildCtrl::onMessageRegister()
{
	push("childSync", [this](const Value &content) {
		// Children that the sync doesn't list are dropped this way. keep() then takes all of them
		// for new ones, so a sync announces no risen levels.
		data_.childs.clear();
		data_.quickFreeTime = content["quickFreeTime"].toWhole();
		take(content);
	});
	push("childChange", [this](const Value &content) { take(content); });
	push("childBorn", [this](const Value &content) { celebrateBirth(content["child"]); });
}

void ChildCtrl::take(const Value &content)
{
	for (const Value &record : content["childs"].items())
		keep(record);
	for (const Value &id : content["delIDs"].items())
		std::erase_if(data_.childs, [&](auto &child) { return id == child->uniqueID; });
	// Numbers that the message leaves out keep their value, so a childChange may carry just what
	// is different.
	data_.bagUnlockNum = content["bagUnlockNum"].toInt(data_.bagUnlockNum);
	data_.nextBirth = content["nextBirth"].toWhole(data_.nextBirth);
	// Sent after each sync or change, even if no child was removed; the red dot is counted again
	// on it.
	send("MESSAGE_PRINCE_DEL_CHILD");
}

ChildPtr ChildCtrl::keep(const Value &record)
{
	auto told = fromRecord<Child>(record);
	// Other methods read three talents without asking for the size, so a short list is filled up
	// and a long one cut.
	told.talent.resize(3); // whatever a server tells
	// Children are const and get replaced, not edited: whoever still holds the former pointer goes
	// on seeing the former state.
	auto child = std::make_shared<const Child>(std::move(told));
	// The level has to be read before the replacement. A new child is compared with itself and so
	// announces no rise.
	int index = getChildIndex(child->uniqueID), before = index ? data_.childs[size_t(index) - 1]->level : child->level;
	// Logged while the former record is still in its place, so that both vitalities can be
	// compared.
	if (developer::isBuild())
		vitality_debug_log.push_back(
			format("%d %s: %d, %s\n", {serviceFunctions::systemTime(), child->name, getVitality(*child),
									   index ? Value(getVitality(*data_.childs[size_t(index) - 1])) : Value("new")}));
	if (index)
		data_.childs[size_t(index) - 1] = child;
	else
		data_.childs.push_back(child);
	// Comes after storing, because it finds the child by its ID in the list.
	waitForVitality(child->uniqueID);
	if (child->level != before)
		send("MESSAGE_PRINCE_UP_LEVEL", {{"child", record}});
	return child;
}

void ChildCtrl::celebrateBirth(const Value &child)
{
	// This announces the birth but doesn't store the child, which enters the list through keep().
	send("MESSAGE_PRINCE_NEW_CHILD", {{"child", child}});
	showWhenIdle(*this, "ChildBornView", child);
}

void ChildCtrl::setBirthSeen(int64_t uniqueID)
{
	request("newsSeen", Value::table({{"what", "child " + std::to_string(uniqueID)}}));
}

void ChildCtrl::resetData(bool backToLogin)
{
	bool hasSeen = data_.isChecked && !backToLogin; // a lost link changes nothing about that
	// The cooldowns must be stopped while the children are still there, since their names are made
	// from the IDs.
	for (const ChildPtr &child : data_.childs)
		gCdMgr->stopCd(getCDLogicID(*child));
	data_ = {};
	data_.isChecked = hasSeen;
}

// --- requests

static Value about(int64_t uniqueID)
{
	return Value::table({{"uniqueID", uniqueID}});
}
static void tellAnswered(int = 0)
{
	// Told on success and on failure alike, so that a waiting screen learns of either. The unused
	// number lets this serve as the failure callback too.
	send("MESSAGE_PRINCE_TRAINCHILD_RET");
}

void ChildCtrl::reqTrainChild(int64_t uniqueID, bool isQuick)
{
	Value asked = about(uniqueID);
	asked.set("isQuick", isQuick);
	request(
		"childTrain", asked,
		[this, isQuick](const Value &content) {
			// Stored before any message goes out, so that listeners who ask this class get the new
			// state.
			ChildPtr child = keep(content["child"]);
			// The former level comes with the answer, so the comparison below doesn't depend on
			// which record was stored here until now.
			int oldLevel = content["oldLevel"].toInt();
			data_.quickFreeTime = content["quickFreeTime"].toWhole();
			tellAnswered();
			if (!isQuick)
				send("MESSAGE_PRINCE_VITALITY_RECOVER", {{"child", content["child"]}, {"isReduce", true}});
			send("MESSAGE_PRINCE_TRAINCHILD", {{"child", content["child"]},
											   {"styleData", content["styleData"]},
											   {"isGift", false},
											   {"isUpLev", child->level > oldLevel},
											   {"oldLevels", Value::table({{child->uniqueID, oldLevel}})}});
			if (content["miracleType"])
				send("MESSAGE_PRINCE_MIRACLE",
					 {{"miracleType", content["miracleType"]}, {"miracleCount", content["miracleCount"]}});
		},
		tellAnswered);
}

void ChildCtrl::reqRecoverVitality(int64_t uniqueID)
{
	request("childRecoverVitality", about(uniqueID), [this](const Value &content) {
		keep(content["child"]);
		send("MESSAGE_PRINCE_VITALITY_RECOVER", {{"child", content["child"]}, {"isReduce", false}});
	});
}

void ChildCtrl::reqQuickTrain()
{
	request("childQuickTrain", Value::table(), [this](const Value &content) {
		Value before = Value::table(), vitality = Value::table(), miracles = Value::table();
		for (const Value &record : content["childs"].items())
			if (ChildPtr old = getChild(record["uniqueID"].toWhole())) {
				// The old record and its vitality must be taken before keep() replaces the child.
				// Children that aren't in the list are neither noted nor stored.
				before.set(old->uniqueID, toRecord(*old));
				vitality.set(old->uniqueID, getVitality(*old));
				keep(record);
			}
		for (const Value &miracle : content["miracles"].items())
			miracles.set(miracle["uniqueID"], miracle);
		send("MESSAGE_PRINCE_VITALITY_RECOVER", {{"isOneKey", true}, {"oldVitality", vitality}});
		send("MESSAGE_PRINCE_QUICK_TRAIN",
			 {{"changedChildren", content["childs"]}, {"changedChildrenOldData", before}, {"miracleData", miracles}});
	});
}

void ChildCtrl::reqPhaseGift(int64_t uniqueID, int giftRow)
{
	Value asked = about(uniqueID);
	asked.set("giftRow", giftRow);
	request(
		"childPhaseGift", asked,
		[this](const Value &content) {
			ChildPtr child = keep(content["child"]);
			int oldLevel = content["oldLevel"].toInt();
			send("MESSAGE_PRINCE_TRAINCHILD", {{"child", content["child"]},
											   {"styleData", content["styleData"]},
											   {"isGift", true},
											   {"isUpLev", child->level > oldLevel},
											   {"oldLevels", Value::table({{child->uniqueID, oldLevel}})}});
		},
		[](int) { send("MESSAGE_PRINCE_GIFT_FAIL"); });
}

void ChildCtrl::reqNameChild(int64_t uniqueID, const std::string &name)
{
	Value asked = about(uniqueID);
	asked.set("name", name);
	request("childName", asked, [this](const Value &content) {
		keep(content["child"]);
		send("MESSAGE_PRINCE_NAME_CHANGED", {{"child", content["child"]}});
	});
}

void ChildCtrl::reqUnlockBagIndex()
{
	request("childUnlockBag", Value::table({{"bagUnlockNum", data_.bagUnlockNum}}), [this](const Value &content) {
		data_.bagUnlockNum = content["bagUnlockNum"].toInt();
		send("MESSAGE_PRINCE_UNLOCK_SPACE");
	});
}

void ChildCtrl::reqLeadTroops(int64_t uniqueID)
{
	// Fetched before asking: the child may have left the list when the answer comes, but this
	// pointer still knows its name.
	ChildPtr captain = getChild(uniqueID);
	request(
		"childLeadTroops", about(uniqueID),
		[captain](const Value &content) {
			tellAnswered();
			send("MESSAGE_PRINCE_TROOPS_AWARD",
				 {{"troopsID", content["troopsID"]}, {"rarity", content["rarity"]}, {"captain", captain ? captain->name : ""}});
		},
		tellAnswered);
}

} // namespace game
