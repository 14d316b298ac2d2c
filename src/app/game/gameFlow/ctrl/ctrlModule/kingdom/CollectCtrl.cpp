/*
 * Lets the player collect the kingdom's income at once while the server confirms it later.
 * updateUseTimes() records a tap in foresight_, reqContinualCollect() asks for it to be sent, and
 * send() lets one numbered batch out at a time, with a quick collection waiting behind it. The
 * server's counts come in through take(), which corrects foresight_, restarts the countdowns,
 * tells listeners and calls send() again for whatever had to wait. Yields are worked out anew on
 * each call.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/ConfigManager.h"
#include "app/common/UnlockLogic.h"
#include "app/common/helpers/richText.h"
#include "app/common/read/collectRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/constdef/CdDef.h"
#include "app/constdef/CollectConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AttributeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "engine/base/Fields.h"

namespace game {

const Controller<CollectCtrl> collectCtrlEntry{"CollectCtrl", Stage::EARLY};

namespace {

// Gathers what a collection's yield depends on, so that the total and the stage's part start from
// the same inputs. Attributes are read in pairs: the id from CollectAttributeType() goes into
// percent, the id right after it into value.
server::IncomeSources sourcesOf(int type)
{
	int share = CollectConfig::CollectAttributeType(type);
	return {.type = type,
			.base = collectRead::getCollectBaseCfg(type),
			.stage = mainSectionRead::getCfg(ctrl<ChapterBattleCtrl>().getFirstPassSection()),
			.milestones = gConfig->getServerTable("kingdom_power"),
			.highestPower = ctrl<KingdomPowerCtrl>().getHighestPower(),
			.percent = ctrl<CollectCtrl>().queryDispatchAttr(type) + ctrl<AttributeCtrl>().getValue(share),
			.value = ctrl<AttributeCtrl>().getValue(share + 1)};
}

} // namespace

// --- how often

int64_t CollectCtrl::getHasTimes(int type) const
{
	return foresight_.times(type, serverNow());
}
int64_t CollectCtrl::getTotleTimes(int type) const
{
	return foresight_.maxTimes(type);
}
int64_t CollectCtrl::getRemainTime(int type) const
{
	return foresight_.next(type, serverNow());
}

int CollectCtrl::getState(int type) const
{
	// Emptiness is tested first, so a kind with 0 of 0 times is NOTENOUGH and not FULL.
	int64_t left = getHasTimes(type);
	return left <= 0 ? StateTextType::NOTENOUGH : left >= getTotleTimes(type) ? StateTextType::FULL : StateTextType::NORMAL;
}

int64_t CollectCtrl::getRestoreMaxTimeEx() const
{
	// full() gives moments, not durations, and 0 for a kind that is full already. If two open
	// kinds fill up at 1000 and 1600 and it is 900 now, the later one counts and the result is 700
	// seconds.
	int64_t last = 0;
	for (int type : CollectConfig::UiType)
		if (isUnlockByType(type).isOpen)
			last = std::max(last, foresight_.full(type, serverNow()));
	return last ? last - serverNow() : 0;
}

CollectCtrl::Lock CollectCtrl::isUnlockByType(int type) const
{
	// A kind also stays locked while the server hasn't listed it, even when its conditions are
	// met.
	Value conditions = collectRead::getCollectBaseCfg(type)["unlock"];
	if (foresight_.isKnown(type) && UnlockLogic::isUnlock(conditions))
		return {true, {}};
	return {false, UnlockLogic::getUnlockDesc(conditions)};
}

void CollectCtrl::setTimeLabel(const Ref<Label> &label, int type, std::optional<int64_t> left, std::optional<int64_t> most) const
{
	// left and most let a caller show other numbers than the present ones. Less than 0 is shown as
	// 0, which has a text of its own.
	int64_t times = std::max<int64_t>(0, left.value_or(getHasTimes(type)));
	const char *text = times ? CollectConfig::TextTimes02 : CollectConfig::TextTimes01;
	ZadaDChangeTextToHtml(label);
	label->setString(i18n_html(text, Value::table({{"num1", times}, {"num2", most.value_or(getTotleTimes(type))}})));
}

// --- how much

CollectCtrl::Yield CollectCtrl::getItemBaseAddByType(int type) const
{
	// The same sources are totalled twice, with percent and value and without them. If that gives
	// 130 and 100, amount is 100 and extra is 30.
	server::IncomeSources sources = sourcesOf(type), bare = sources;
	bare.percent = bare.value = 0;
	Value resource = collectRead::getCollectResource(type);
	return {.totalNum = sources.total(),
			.kind = resource.at(1).toInt(),
			.id = resource.at(2).toWhole(),
			.amount = bare.total(),
			.extra = sources.total() - bare.total()};
}

int64_t CollectCtrl::getStageAdd(int type) const
{
	return sourcesOf(type).stageAdd();
}
int64_t CollectCtrl::getResType(int type) const
{
	return collectRead::getCollectResource(type).at(1).toWhole();
}

int64_t CollectCtrl::getMiracleValue(int type) const
{
	return server::withMiracle(getItemBaseAddByType(type).totalNum,
							   miracleRead::getMiracleAddIncome(getCollectionMiracleType(type)));
}

int64_t CollectCtrl::getForeseen(int type) const
{
	// With 5 unconfirmed uses, one of them a miracle, and yields of 100 and 250, this is 100 * 4 +
	// 250 * 1 = 650.
	Uses uses = getUseTimes(type);
	if (!uses.count)
		return 0;
	return getItemBaseAddByType(type).totalNum * (uses.count - uses.miracleTimes) + getMiracleValue(type) * uses.miracleTimes;
}

int CollectCtrl::getOccupationbyCollectType(int type) const
{
	return CollectConfig::HeroOccupationCfg(type);
}
int CollectCtrl::getDispatchHero(int type) const
{
	return ctrl<DispatchCtrl>().getDispatchHero(getOccupationbyCollectType(type));
}
int64_t CollectCtrl::queryDispatchAttr(int type) const
{
	// A share of 3 becomes 300, the unit in which sourcesOf() adds it to the attribute.
	return ctrl<DispatchCtrl>().getPlaceShare(getOccupationbyCollectType(type)) * int64_t(100);
}

// --- collecting

void CollectCtrl::updateUseTimes(int type, int64_t count, bool miracle)
{
	// This only records; nothing goes out before reqContinualCollect(). The countdown is set again
	// because the first use of a full store starts a wait that wasn't running.
	foresight_.use(type, count, miracle, serverNow());
	countDown(type);
}

void CollectCtrl::reqContinualCollect()
{
	wantsSending_ = true;
	send();
}

// One batch after the other; a quick collection waits for all of them.
void CollectCtrl::send()
{
	// Both wishes stay set while a batch is under way; take() and fail() come back here once it is
	// settled.
	if (foresight_.underWay())
		return;
	// The wish is lowered even when nothing is recorded, and the quick collection gets its turn at
	// once. If a batch does go out, wantsQuick_ stays set for a later call.
	if (std::exchange(wantsSending_, false))
		if (auto batch = foresight_.take())
			return request(*batch);
	if (!std::exchange(wantsQuick_, false))
		return;
	CtrlBase::request(
		"collectQuick", Value::table(),
		[this](const Value &content) {
			isQuickUnderWay_ = false;
			// Cloned, because whoever shows collectReward empties it, while the message below
			// passes on the original.
			collectReward = content["resultData"] ? content["resultData"].clone() : Value::list();
			game::send("MSSSAGE_SERVER_COLLECT_TIMESCHANGE", {{"isQuick", true}, {"resultData", content["resultData"]}});
		},
		[this](int) { isQuickUnderWay_ = false; });
}

void CollectCtrl::request(const CollectForesight::Batch &batch)
{
	Value uses = Value::list();
	for (auto &[type, use] : batch.uses)
		uses.push(Value::table({{"collectType", type}, {"count", use.count}, {"miracleTimes", use.miracleTimes}}));
	// Success needs no handler: the batch is released when collectSync or collectChange brings its
	// number. The lambda outlives batch, a local of send(), so it keeps the number by value.
	CtrlBase::request("collectContinual", Value::table({{"uses", uses}, {"batch", batch.number}}), {},
					  [this, number = batch.number](int code) {
						  if (code > 0) // else the link is lost, and the next login brings the server's counts
							  fail(foresight_.refuse(number));
					  });
}

void CollectCtrl::requestRequireQuickCollection()
{
	// Both wishes are set so that recorded taps go out before the quick collection.
	// isQuickUnderWay_ is raised already now, which keeps isSettled() false while it waits.
	wantsSending_ = wantsQuick_ = isQuickUnderWay_ = true;
	send();
}

// Tells which kinds fell back to the server's counts, after foresight_ has given back their uses.
// It ends with send(), because a refused batch no longer blocks what was waiting.
void CollectCtrl::fail(const std::vector<int> &types)
{
	if (types.empty())
		return;
	game::send("MSSSAGE_SERVER_COLLECT_GUIDE_FAIL", {{"resetTypes", types}});
	for (int type : types)
		tell(type);
	send();
}

// --- more times for things

std::vector<CollectCtrl::Cost> CollectCtrl::getCostItem(int type) const
{
	std::vector<Cost> ways;
	for (const Value &way : collectRead::getCollectBaseCfg(type)["recoverItems"].items())
		ways.push_back({way["item"], way["recoverID"].toInt()});
	return ways;
}

void CollectCtrl::requestUseItemRecoverTmp(int recoverID, int64_t count)
{
	// recoverID is one that getCostItem() gave.
	if (count > 0)
		CtrlBase::request("collectRecover", Value::table({{"recoverID", recoverID}, {"count", count}}));
}

// --- what the server tells

void CollectCtrl::onMessageRegister()
{
	// Both messages are merged in the same way: kinds that they don't list keep their counts.
	push("collectSync", [this](const Value &content) { take(content); });
	push("collectChange", [this](const Value &content) { take(content); });
	gLoadingMgr->addToWhiteList("collectContinual"); // the player taps on
}

void CollectCtrl::take(const Value &content)
{
	std::vector<CollectForesight::Kind> kinds;
	for (const Value &one : content["collects"].items())
		if (std::ranges::count(CollectConfig::UiType, one["collectType"].toInt())) // a newer server may have more of them
			kinds.push_back({.collectType = one["collectType"].toInt(),
							 .times = one["times"].toWhole(),
							 .maxTimes = one["maxTimes"].toWhole(),
							 .remainTime = one["remainTime"].toWhole(),
							 .miracleType = one["miracleType"].toInt(),
							 .interval = collectRead::getCollectBaseCfg(one["collectType"].toInt())["seconds"].toWhole()});
	// The order matters: sync() drops a confirmed batch, forget() gives back unsent taps of failed
	// kinds, and only then do tell() and fail() make others read the counts.
	foresight_.sync(kinds, content["batch"].toWhole());
	auto failTypes = fromRecord<std::vector<int>>(content["failTypes"]);
	std::erase_if(failTypes, [](int type) { return !std::ranges::count(CollectConfig::UiType, type); });
	foresight_.forget(failTypes);
	for (auto &kind : kinds)
		tell(kind.collectType);
	fail(failTypes);
	// A batch may just have been confirmed, so the next can go. fail() doesn't see to that when
	// its list is empty.
	send();
}

void CollectCtrl::tell(int type)
{
	countDown(type);
	game::send("MSSSAGE_SERVER_COLLECT_TIMESREPLY", {{"collectType", type}});
	game::send("MESSAGE_LOCAL_NOTIFY_UPDATE", {{"notifyName", "NOTIFICATION_COLLECTION_ALL_FULL"}});
}

void CollectCtrl::countDown(int type)
{
	// Types count from 1, so type 3 takes COLLECT_1 + 2. The old countdown is stopped in any case,
	// since a full kind has no next time. When one runs out, tell() leads back here, so they
	// follow each other until the kind is full.
	Value cd = CdDef::COLLECT_1 + type - 1;
	gCdMgr->stopCd(cd);
	if (int64_t next = getRemainTime(type))
		gCdMgr->startCd(*this, cd, double(next), [this, type] { tell(type); });
}

void CollectCtrl::resetData(bool)
{
	foresight_.clear();
	wantsSending_ = false;
	// Once it is sent, lowering isQuickUnderWay_ is left to the callbacks of the request.
	if (std::exchange(wantsQuick_, false)) // it hasn't been sent yet
		isQuickUnderWay_ = false;
	collectReward = Value::list();
	for (int type : CollectConfig::UiType)
		gCdMgr->stopCd(CdDef::COLLECT_1 + type - 1);
}

// --- red dots: what is full brings nothing more until it is collected

const Hint number{gHintType::COLLECT_NUM,
				  [](const Value &type) {
					  auto &collect = ctrl<CollectCtrl>();
					  int count = 0;
					  // Without a type all open kinds are counted; with one the result is 0 or 1.
					  for (int one : CollectConfig::UiType)
						  count += (!type || type == one) && collect.isUnlockByType(one).isOpen &&
								   collect.getState(one) == CollectDef::StateTextType::FULL;
					  return count;
				  },
				  {"MSSSAGE_SERVER_COLLECT_TIMESREPLY"}};
const HintSum building{gHintType::COLLECT_MAIN, [] { return std::vector<int>{gHintType::COLLECT_NUM}; }};

} // namespace game
