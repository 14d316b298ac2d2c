#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/ConfigManager.h"
#include "app/common/UnlockLogic.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/tradeRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/CdDef.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBattleMapCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SubscribeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

#include <algorithm>

namespace game {

const Controller<ChapterBattleCtrl> chapterBattleCtrlEntry{"ChapterBattleCtrl", Stage::EARLY};

// --- conditions that other systems and chapters may have

namespace {

bool isWon(int id) // a chapter or a stage
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	int chapterID = mainSectionRead::getChapter(id);
	return chapterID ? campaign.isFinishSection(chapterID, id) : campaign.isFinishChapter(id);
}

bool isWonAny(const Value &condition)
{
	for (size_t i = 2; i <= condition.size(); i++)
		if (isWon(condition.at(int64_t(i)).toInt()))
			return true;
	return false;
}

bool areWonAll(const Value &condition)
{
	for (size_t i = 2; i <= condition.size(); i++)
		if (!isWon(condition.at(int64_t(i)).toInt()))
			return false;
	return true;
}

UnlockCondition::Text tells(int text, const char *argument)
{
	return [=](const Value &condition) {
		std::string names;
		for (size_t i = 2; i <= condition.size(); i++) {
			int id = condition.at(int64_t(i)).toInt(), name = mainSectionRead::getName(id);
			names += (names.empty() ? "" : i18n("list_comma")) + i18n(name ? name : mainChapterRead::getChapterName(id));
		}
		return i18nt(text, {{argument, names}});
	};
}

const std::vector<const char *> afterVictories{"MESSAGE_CHAPTER_DATA_SYNC"};
const UnlockCondition chapterAll{ConditionTypeEnum::CHAPTER_FINISH_AND, areWonAll, tells(450059, "chapters"), afterVictories};
const UnlockCondition chapterAny{ConditionTypeEnum::CHAPTER_FINISH_OR, isWonAny, tells(450058, "chapters"), afterVictories};
const UnlockCondition sectionAll{ConditionTypeEnum::SECTION_FINISH_AND, areWonAll, tells(450143, "sections"), afterVictories};
const UnlockCondition sectionAny{ConditionTypeEnum::SECTION_FINISH_OR, isWonAny, tells(450060, "sections"), afterVictories};

Value variable(const char *name)
{
	return gConfig->getServerConfig("pve_variable", 1, true)[name];
}

} // namespace

// --- the server's side

void ChapterBattleCtrl::onMessageRegister()
{
	push("pveSync", [this](const Value &content) {
		chapters_.clear();
		for (const Value &chapter : content["chapters"].items())
			take(chapter);
		rareNums_.clear();
		for (const Value &one : content["rareNums"].items())
			rareNums_[one["world"].toInt()] = one["num"].toInt();
		send("MESSAGE_CHAPTER_ACT_MONSTER_SYNC");
		send("MESSAGE_CHAPTER_DATA_SYNC");
		for (const Value &chapter : content["chapters"].items())
			send("MESSAGE_CHAPTER_SYNC", {{"chapterID", chapter["chapterID"]}});
	});
	push("pveRareMonster", [this](const Value &content) {
		rareNums_[content["world"].toInt()] = content["rareNum"].toInt();
		Value all = rareReward_ ? rareReward_ : Value::list();
		for (const Value &thing : content["reward"].items())
			all.push(thing);
		rareReward_ = all;
		send("MESSAGE_CHAPTER_ACT_MONSTER_SYNC");
	});
	push("pveSectionPass", [](const Value &content) {
		send("MESSAGE_SECTION_FINISH", {{"chapterID", content["chapterID"]},
										{"chapterAdvID", content["chapterAdvID"]},
										{"sectionID", content["sectionID"]}});
		if (content["status"] == SectionStatus::BATTLE_COMPLETE)
			send("MESSAGE_CHAPTER_FINISH", {{"chapterID", content["chapterID"]}});
		else
			send("MESSAGE_SECTION_UNLOCK");
	});
	push("pveStaminaSync", [](const Value &content) {
		gCdMgr->stopCd(CdDef::PVE_STA);
		gCdMgr->startCd(CdDef::PVE_STA, content["nextStaEndTime"].toReal());
		gCdMgr->stopCd(CdDef::FREE_SWEEP);
		gCdMgr->startCd(CdDef::FREE_SWEEP, content["nextFreeSweepTime"].toReal());
		send("MESSAGE_PVE_STAMTAIN_SYNC");
		send("MESSAGE_FREE_SWEEP_UPDATE");
	});
	gCdMgr->setStaminaRule(*this, CdDef::PVE_STA,
						   {.restore = [this] { restoreStamina(); },
							.isMax = [this] { return isStaminaMax(); },
							.interval = [] { return variable("staminaCD").toReal(); },
							.message = "MESSAGE_PVE_STAMTAIN_SYNC"});
	gCdMgr->setStaminaRule(*this, CdDef::FREE_SWEEP,
						   {.restore = [this] { restoreFreeSwee(); },
							.isMax = [this] { return isMaxFreeSwee(); },
							.interval = [] { return variable("initFreeSweepCD").toReal(); },
							.message = "MESSAGE_FREE_SWEEP_UPDATE"});
}

void ChapterBattleCtrl::take(const Value &chapter)
{
	chapters_[chapter["chapterID"].toInt()] = chapter;
}

void ChapterBattleCtrl::reqUnlockChapter(int chapterID, OwnedCall<bool> callback)
{
	auto done = [this, chapterID, callback](const Value &content) {
		take(content["chapter"]);
		send("MESSAGE_CHAPTER_DATA_SYNC");
		send("MESSAGE_CHAPTER_SYNC", {{"chapterID", chapterID}});
		send("MESSAGE_CHAPTER_UNLOCK", {{"chapterID", chapterID}});
		callback(true);
	};
	request("pveUnlockChapter", Value::table({{"chapterID", chapterID}}), done, [callback](int) { callback(false); });
}

void ChapterBattleCtrl::reqChapterProgressReward(int chapterID)
{
	request("pveProgressReward", Value::table({{"chapterID", chapterID}}), [this, chapterID](const Value &content) {
		if (chapters_.contains(chapterID))
			chapters_[chapterID].set("boxIndexs", content["boxIndexs"]);
		send("MESSAGE_PVE_PROGRESS_REWARD", {{"chapterID", chapterID}, {"reward", content["reward"]}});
	});
}

void ChapterBattleCtrl::resetData(bool)
{
	chapters_.clear();
	cacheMapType_.reset();
	rareNums_.clear();
	rareReward_ = {};
}

// --- chapters

Value ChapterBattleCtrl::getChaptersInfo(int chapterID) const
{
	auto found = chapters_.find(chapterID);
	return found == chapters_.end() ? Value() : found->second.clone();
}

std::vector<int> ChapterBattleCtrl::getAllChaptersInfo(int world) const
{
	auto all = mainChapterRead::getChaptersByWorld(world);
	std::erase_if(all, [this](int id) { return !isOpenChapter(id); });
	return all;
}

int ChapterBattleCtrl::getFirstCurChapter(int world) const
{
	auto all = mainChapterRead::getChaptersByWorld(world);
	for (int id : all)
		if (isCurChapter(id))
			return id;
	for (int id : all)
		if (canOpenChapter(id))
			return id;
	int furthest = getCurChapterID(world);
	return furthest || all.empty() ? furthest : all.front();
}

int ChapterBattleCtrl::getWorldToGoOn() const
{
	for (int world : {ChapterDef::WorldType::s1, ChapterDef::WorldType::s2})
		if (int next = getFirstCurChapter(world); isCurChapter(next) || canOpenChapter(next))
			return world;
	return 0;
}

int ChapterBattleCtrl::getCurChapterID(int world) const
{
	auto open = getAllChaptersInfo(world);
	return open.empty() ? 0 : open.back();
}

int ChapterBattleCtrl::getFurthestPassChapter(int world) const
{
	int furthest = 0;
	for (int id : getAllChaptersInfo(world))
		if (isFinishChapter(id))
			furthest = id;
	return furthest;
}

bool ChapterBattleCtrl::isCurChapter(int chapterID) const
{
	return isOpenChapter(chapterID) && !isFinishChapter(chapterID);
}

bool ChapterBattleCtrl::canOpenChapter(int chapterID) const
{
	Value row = mainChapterRead::getCfg(chapterID);
	return row && !isOpenChapter(chapterID) && UnlockLogic::isUnlock(row["unlock"]);
}

bool ChapterBattleCtrl::isFinishChapter(int chapterID) const
{
	return getChaptersInfo(chapterID)["status"] == SectionStatus::BATTLE_COMPLETE;
}

// --- stages

int ChapterBattleCtrl::getCurPrgSection(int chapterID) const
{
	return getChaptersInfo(chapterID)["sectionID"].toInt();
}
int ChapterBattleCtrl::getCurPrgSectionStatus(int chapterID) const
{
	return getChaptersInfo(chapterID)["status"].toInt();
}

int ChapterBattleCtrl::getCurPrgAdvSection(int chapterID) const
{
	int last = getChaptersInfo(chapterID)["advSectionID"].toInt();
	bool isNext = !last;
	for (auto [normal, advanced] : mainChapterRead::getCfg(chapterID)["advanced"].entries()) {
		if (isNext)
			return advanced.toInt();
		isNext = advanced == last;
	}
	return 0;
}

int ChapterBattleCtrl::getSectionStatus(int chapterID, int sectionID) const
{
	if (int normal = mainChapterRead::getSectionByAdvanced(sectionID)) {
		int next = getCurPrgAdvSection(chapterID);
		if (!next || sectionID < next)
			return SectionStatus::BATTLE_COMPLETE;
		return sectionID == next && isFinishSection(chapterID, normal) ? SectionStatus::BATTLE_ING : SectionStatus::BATTLE_NONE;
	}
	auto all = mainChapterRead::getSectionPrg(chapterID);
	auto place = std::find(all.begin(), all.end(), sectionID),
		 current = std::find(all.begin(), all.end(), getCurPrgSection(chapterID));
	if (place == all.end() || current == all.end() || place > current)
		return SectionStatus::BATTLE_NONE;
	return place < current ? SectionStatus::BATTLE_COMPLETE : getCurPrgSectionStatus(chapterID);
}

bool ChapterBattleCtrl::isFinishSection(int chapterID, int sectionID) const
{
	return getSectionStatus(chapterID, sectionID) > SectionStatus::BATTLE_ING;
}

int ChapterBattleCtrl::getFinishSectionNum(int chapterID) const
{
	auto all = mainChapterRead::getSectionPrg(chapterID);
	return int(std::count_if(all.begin(), all.end(), [&](int id) { return isFinishSection(chapterID, id); }));
}

int ChapterBattleCtrl::getFirstPassSection() const
{
	int furthest = 0;
	for (auto &[chapterID, info] : chapters_)
		for (int id : mainChapterRead::getSectionPrg(chapterID))
			if (isFinishSection(chapterID, id))
				furthest = std::max(furthest, id);
	return furthest;
}

ChapterBattleCtrl::Posts ChapterBattleCtrl::getPosts() const
{
	Posts taken;
	for (int id : mainSectionRead::getAllPostSectionID())
		if (isFinishSection(mainSectionRead::getChapter(id), id)) {
			Value row = mainSectionRead::getPvpPostCfg(id);
			taken.count++;
			taken.taxAdd += row["taxAdd"].toInt();
			taken.harvestAdd += row["harvestAdd"].toInt();
		}
	return taken;
}

ViewRef<basePanel> ChapterBattleCtrl::showSectionInfoView(int sectionID, bool isAni) const
{
	if (Value post = mainSectionRead::getPvpPostCfg(sectionID))
		return gUIMgr->showBox(post["duelID"] ? "SectionDuelInfoView" : "SectionStrongholdInfoView",
							   Value::table({{"sectionID", sectionID}}));
	bool hasTwo = mainSectionRead::isAdvSection(sectionID) || mainChapterRead::getAdvancedBySection(sectionID);
	return gUIMgr->showBox(hasTwo ? "SectionInfoAdvView" : "SectionInfoView",
						   Value::table({{"sectionID", sectionID}, {"isAni", isAni}}));
}

// --- first victories

ChapterBattleCtrl::Count ChapterBattleCtrl::getSectionFirstPassRewardInfo(int chapterID, int sectionID) const
{
	int maximum = mainSectionRead::getRewardTokenNum(sectionID);
	return {isFinishSection(chapterID, sectionID) ? maximum : 0, maximum};
}

ChapterBattleCtrl::Count ChapterBattleCtrl::getBothFirstPassRewardInfo(int chapterID, int sectionID) const
{
	Count sum = getSectionFirstPassRewardInfo(chapterID, sectionID);
	if (int advanced = mainChapterRead::getAdvancedBySection(sectionID)) {
		Count more = getSectionFirstPassRewardInfo(chapterID, advanced);
		sum.current += more.current;
		sum.maximum += more.maximum;
	}
	return sum;
}

ChapterBattleCtrl::Count ChapterBattleCtrl::getChapterFirstPassRewardInfo(int chapterID) const
{
	Count sum;
	for (int id : mainChapterRead::getSectionPrg(chapterID)) {
		Count one = getBothFirstPassRewardInfo(chapterID, id);
		sum.current += one.current;
		sum.maximum += one.maximum;
	}
	return sum;
}

bool ChapterBattleCtrl::isReceivedProgressReward(int chapterID, int index) const
{
	for (const Value &opened : getChaptersInfo(chapterID)["boxIndexs"].items())
		if (opened == index)
			return true;
	return false;
}

int ChapterBattleCtrl::getRareMonsterNum(int world) const
{
	auto found = rareNums_.find(world);
	return found == rareNums_.end() ? 0 : found->second;
}

void ChapterBattleCtrl::reqActMonsterLog(int world)
{
	request("pveMonsterLog", Value::table({{"world", world}}),
			[](const Value &content) { send("MESSAGE_CHAPTER_ACT_MONSTER_LOG", {{"recordList", content["recordList"]}}); });
}

// --- sweeps

bool ChapterBattleCtrl::canSweep(int chapterID, int sectionID) const
{
	return isFinishSection(chapterID, sectionID) && !mainSectionRead::isStronghold(sectionID);
}
int ChapterBattleCtrl::getFirstPassSweepSection(int world) const
{
	int furthest = 0;
	for (int chapterID : getAllChaptersInfo(world))
		for (int id : mainChapterRead::getSectionPrg(chapterID))
			if (canSweep(chapterID, id))
				furthest = id;
	return furthest;
}

bool ChapterBattleCtrl::isUnlockFreeSwee() const
{
	return ctrl<SubscribeCtrl>().hasSubscribeByType(SubscribeCtrl::SubscribeType::MONTH);
}
int ChapterBattleCtrl::getFreeSwee() const
{
	return int(ctrl<PlayerResourceCtr>().getResource(ResourceIDEnum::FREE_SWEEP));
}
int ChapterBattleCtrl::getMaxFreeSwee() const
{
	return variable("freeSweepMax").toInt();
}
void ChapterBattleCtrl::restoreFreeSwee()
{
	ctrl<PlayerResourceCtr>().restore(ResourceIDEnum::FREE_SWEEP);
}

std::vector<int64_t> ChapterBattleCtrl::getChapterGiftList(int chapterID) const
{
	std::vector<int64_t> gifts = tradeRead::getChapterGifts(chapterID);
	std::erase_if(gifts, [this](int64_t giftID) {
		return !isFinishChapter(tradeRead::getGiftCfg(giftID)["chapterID"].toInt()) || !ctrl<DiamondCtrl>().isGiftOnSale(giftID);
	});
	return gifts;
}

static Value eventNeed(int sectionID)
{
	int world = mainChapterRead::getChapterWorld(mainSectionRead::getChapter(sectionID));
	auto &event = ctrl<ActivityBattleMapCtrl>();
	return event.isOpenActivityByWorld(world) ? event.getBattleCfg(event.getActivityByWorld(world).id)["challengeNeed"] : Value();
}

bool ChapterBattleCtrl::isEventNeed(int sectionID)
{
	return bool(eventNeed(sectionID));
}

std::vector<ItemInfo> ChapterBattleCtrl::getChallengeNeed(int sectionID)
{
	std::vector<ItemInfo> need = mainSectionRead::getChallengeNeed(sectionID);
	if (Value event = eventNeed(sectionID); event && !need.empty())
		need = resItemFactory::thingsOf(event);
	return need;
}

std::vector<ItemInfo> ChapterBattleCtrl::getSweepCost(int sectionID, bool isFree)
{
	std::vector<ItemInfo> cost = getChallengeNeed(sectionID);
	if (isFree)
		cost.push_back(ItemInfo::from(Value::list({ResourceTypeEnum::FREE_SWEEP, ResourceIDEnum::FREE_SWEEP, 1})));
	else
		for (const Value &one : mainSectionRead::getCfg(sectionID)["sweepCost"].items())
			cost.push_back(ItemInfo::from(one));
	return cost;
}

bool ChapterBattleCtrl::isEnoughFreeSweeSta(int sectionID) const
{
	return std::ranges::all_of(getChallengeNeed(sectionID),
							   [](const ItemInfo &one) { return ResourceHelper::GetResourceValue(one) >= one.count; });
}

int ChapterBattleCtrl::getSweepMax(int sectionID, bool isFree) const
{
	int64_t most = 1000;
	for (const ItemInfo &one : getSweepCost(sectionID, isFree))
		if (one.count > 0)
			most = std::min(most, ResourceHelper::GetResourceValue(one) / one.count);
	return int(most);
}

// --- stamina

int64_t ChapterBattleCtrl::getStamina() const
{
	return ctrl<PlayerResourceCtr>().getPVENum();
}
bool ChapterBattleCtrl::isStaminaMax() const
{
	return getStamina() >= variable("staminaMax").toWhole();
}
void ChapterBattleCtrl::restoreStamina()
{
	ctrl<PlayerResourceCtr>().restore(ResourceIDEnum::PVE_STA);
}

double ChapterBattleCtrl::getRestoreTime(int64_t stamina) const
{
	int64_t missing = stamina - getStamina();
	if (missing <= 0 || stamina > variable("staminaMax").toWhole())
		return 0;
	return gCdMgr->getCdTime(CdDef::PVE_STA) + double(missing - 1) * variable("staminaCD").toReal();
}
double ChapterBattleCtrl::getRestoreMaxTime() const
{
	return getRestoreTime(variable("staminaMax").toWhole());
}

} // namespace game
