#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/academyRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"

namespace game {

const Controller<AcademyCtrl> academyCtrlEntry{"AcademyCtrl", Stage::EARLY};

namespace {

int stateAt(int64_t end)
{
	return end <= serverNow() ? AcademyCtrl::seatState::complete : AcademyCtrl::seatState::patched;
}
Value triggerKey(int pos)
{
	return pos == 0 ? Value("AcademyTourCDType") : Value("academyData" + std::to_string(pos));
}

void tellState(int pos, int heroID, int state)
{
	send("MESSAGE_ACADEMY_SEAT_STATE_CHANGE", {{"pos", pos}, {"heroID", heroID}, {"state", state}});
}

} // namespace

// --- asking

bool AcademyCtrl::getIsPosLimit() const
{
	return academyRead::getPosLimit(data_.academyLv) <= data_.posNum;
}

int AcademyCtrl::getSeatState(int pos) const
{
	if (pos > data_.posNum)
		return seatState::locked;
	auto seat = getSeatData(pos);
	return !seat ? seatState::empty : seat->isComplete ? seatState::complete : stateAt(seat->end());
}

std::optional<AcademyCtrl::Seat> AcademyCtrl::getSeatData(int pos) const
{
	auto seat = data_.academyData.find(pos);
	return seat == data_.academyData.end() ? std::nullopt : std::optional(seat->second);
}

int64_t AcademyCtrl::getRemainTime(int pos) const
{
	auto seat = getSeatData(pos);
	return seat ? seat->end() - serverNow() : 0;
}

int AcademyCtrl::getCompleteCount() const
{
	int count = 0;
	for (int pos = 1; pos <= data_.posNum; pos++)
		count += getSeatState(pos) == seatState::complete;
	return count;
}

std::vector<int> AcademyCtrl::getEmptyPos() const
{
	std::vector<int> free;
	for (int pos = 1; pos <= data_.posNum; pos++)
		if (!data_.academyData.contains(pos))
			free.push_back(pos);
	return free;
}

int64_t AcademyCtrl::getAllSeatRecoverTime() const
{
	int64_t last = 0;
	for (auto &[pos, seat] : data_.academyData)
		last = std::max(last, seat.end());
	return last - serverNow();
}

int AcademyCtrl::getHeroStudyState(int heroID) const
{
	if (data_.tourData && data_.tourData->heroID == heroID)
		return studyState::tour;
	bool isReading =
		std::any_of(data_.academyData.begin(), data_.academyData.end(), [&](auto &one) { return one.second.heroID == heroID; });
	return isReading ? studyState::reading : studyState::none;
}

int AcademyCtrl::getSeatStateByHeroID(int heroID) const
{
	if (data_.tourData && data_.tourData->heroID == heroID)
		return stateAt(data_.tourData->end());
	for (auto &[pos, seat] : data_.academyData)
		if (seat.heroID == heroID)
			return stateAt(seat.end());
	return seatState::empty;
}

int AcademyCtrl::getTourSeatState() const
{
	return data_.tourData ? stateAt(data_.tourData->end()) : seatState::empty;
}
int64_t AcademyCtrl::getTourRemainTime() const
{
	return data_.tourData ? data_.tourData->end() - serverNow() : 0;
}

// --- what the server tells

void AcademyCtrl::onMessageRegister()
{
	push("academyDataAllNtc", [this](const Value &content) { take(content); });
	listen("MESSAGE_MAINSCEN_NEWDAY", [this](const Value &) { newDay(); });
}

void AcademyCtrl::take(const Value &content)
{
	for (auto &seat : fromRecord<std::vector<Seat>>(content["academyData"]))
		data_.academyData[seat.posID] = seat;
	data_.academyLv = content["academyLv"].toInt();
	data_.lastAcademyLv = content["lastAcademyLv"].toInt();
	setTourData(fromRecord<std::optional<Tour>>(content["tourData"]));
	data_.curTourCount = content["curTourCount"].toInt();
	data_.tourCountMax = content["tourCountMax"].toInt();
	data_.posNum = std::clamp(content["posNum"].toInt(), 0, maxSeat);
	data_.overList = fromRecord<std::vector<Over>>(content["overList"]);
	data_.offlineTime = content["offTime"].toWhole();
	send("MESSAGE_ACADEMY_SHOW");
	send("MESSAGE_LOCAL_NOTIFY_UPDATE", {{"notifyName", "NOTIFICATION_ACADEMY"}});
	refreshTrigger();
}

// The server tells both until they have been seen.
void AcademyCtrl::resetOfflineReward()
{
	if (!std::exchange(data_.overList, {}).empty())
		request("newsSeen", Value::table({{"what", "books"}}));
}
void AcademyCtrl::setTourGiftSeen()
{
	request("newsSeen", Value::table({{"what", "tourGifts"}}));
}

void AcademyCtrl::setTourData(std::optional<Tour> tour)
{
	data_.tourData = tour;
	if (tour && tour->heroID)
		ZadaDConfigSet("Game:Academy:saveDefaultSeatHeros-table", tour->heroID, {.byUID = true});
	send("MESSAGE_LOCAL_NOTIFY_UPDATE", {{"notifyName", "NOTIFICATION_ACADEMY_TOUR"}});
}

void AcademyCtrl::setAcademyData(int pos, std::optional<Seat> seat)
{
	if (seat)
		data_.academyData[pos] = *seat;
	else
		data_.academyData.erase(pos);
	send("MESSAGE_LOCAL_NOTIFY_UPDATE", {{"notifyName", "NOTIFICATION_ACADEMY"}});
}

void AcademyCtrl::newDay()
{
	if (!ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::LIBRARY))
		return;
	resetCurTourCount();
	reqAcademyGiftData();
	send("MESSAGE_ACADEMY_NEW_DAY", {{"pos", 0}});
}

// --- requests

void AcademyCtrl::reqAcademyGiftData()
{
	request("academyGetShow", Value::table(), [this](const Value &content) {
		if (!content.empty())
			send("MESSAGE_ACADEMY_TOUR_GIFT", {{"data", content}});
	});
}

void AcademyCtrl::reqAcademyStartReadBook(int pos, int heroID)
{
	startReading(isGuide_ ? "academyGuideStartReadBook" : "academyStartReadBook", {{pos, heroID}}, "MESSAGE_ACADEMY_SET_HERO");
}

void AcademyCtrl::reqAcademyQuickStartReadBook(const std::vector<Dispatch> &dispatchData)
{
	startReading("academyStartReadBook", dispatchData, "MESSAGE_ACADEMY_QUICK_SET");
}

void AcademyCtrl::reqAcademyQuickStartReadBook()
{
	std::vector<int> free = getEmptyPos();
	if (free.empty()) {
		ZadaDShowMsgTip(i18nt("没有空位"));
		return;
	}
	std::vector<Dispatch> dispatchData;
	for (const HeroPtr &hero : ctrl<heroCtrl>().getHeroArray())
		if (dispatchData.size() < free.size())
			dispatchData.push_back({free[dispatchData.size()], hero->heroID});
	reqAcademyQuickStartReadBook(dispatchData);
}

void AcademyCtrl::startReading(const char *name, const std::vector<Dispatch> &dispatchData, const char *message)
{
	request(name, Value::table({{"dispatchData", toRecord(dispatchData)}}), [this, message](const Value &content) {
		for (auto &seat : fromRecord<std::vector<Seat>>(content["academyData"])) {
			setAcademyData(seat.posID, seat);
			addTrigger(seat.posID, seat.heroID, seat.end());
			tellState(seat.posID, seat.heroID, seatState::patched);
		}
		send(message, {{"academyData", content["academyData"]}});
	});
}

void AcademyCtrl::reqAcademyEndReadBook(int pos)
{
	endReading({pos});
}

void AcademyCtrl::reqAcademyQuickEndReadBook()
{
	std::vector<int> over;
	for (auto &[pos, seat] : data_.academyData)
		if (getSeatState(pos) == seatState::complete)
			over.push_back(pos);
	endReading(over);
}

void AcademyCtrl::endReading(const std::vector<int> &posIDs)
{
	request("academyEndReadBook", Value::table({{"posIDs", posIDs}}), [this](const Value &content) {
		for (auto &over : fromRecord<std::vector<Over>>(content["academyOverData"]))
			freeSeat(over.posID, over.heroID);
		send("MESSAGE_ACADEMY_GET_AWARD", {{"academyOverData", content["academyOverData"]}});
	});
}

void AcademyCtrl::freeSeat(int pos, int heroID)
{
	setAcademyData(pos, {});
	deleteTrigger(pos);
	tellState(pos, heroID, seatState::empty);
}

void AcademyCtrl::reqAcademyPromptlyOver(int posID)
{
	request("academyPromptlyOver", Value::table({{"posID", posID}}), [this](const Value &content) {
		auto seat = fromRecord<Seat>(content["academyData"]);
		setAcademyData(seat.posID, seat);
		tellState(seat.posID, seat.heroID, seatState::complete);
	});
}

void AcademyCtrl::requestAcademyCancelRead(int posID)
{
	request("academyCancelRead", Value::table({{"posID", posID}}), [this](const Value &content) {
		if (auto seat = getSeatData(content["posID"].toInt()))
			freeSeat(seat->posID, seat->heroID);
	});
}

void AcademyCtrl::reqAcademyBuyPos()
{
	request("academyBuyPos", Value::table({{"posNum", getPosNum()}}), [this](const Value &content) {
		data_.posNum = std::clamp(content["posNum"].toInt(), 0, maxSeat);
		send("MESSAGE_ACADEMY_NEW_SEAT");
	});
}

void AcademyCtrl::reqAcademyAbroad(int heroID)
{
	request("academyAbroad", Value::table({{"heroID", heroID}}), [this](const Value &content) {
		auto tour = fromRecord<Tour>(content["tourData"]);
		setTourData(tour);
		data_.curTourCount = content["tourCount"].toInt();
		send("MESSAGE_ACADEMY_TOUR");
		addTrigger(0, tour.heroID, tour.end());
		tellState(0, tour.heroID, seatState::patched);
	});
}

void AcademyCtrl::reqAcademyOverAbroad()
{
	if (!data_.tourData)
		return;
	request("academyOverAbroad", Value::table({{"heroID", data_.tourData->heroID}}), [this](const Value &content) {
		int heroID = content["tourOverData"]["heroID"].toInt();
		deleteTrigger(0);
		if (data_.tourData && data_.tourData->heroID == heroID)
			setTourData({});
		tellState(0, heroID, seatState::empty);
		send("MESSAGE_ACADEMY_TOUR_OVER", {{"data", content}});
	});
}

void AcademyCtrl::reqAcademyLevelUp()
{
	request("academyLevelUp", Value::table(), [this](const Value &content) {
		data_.academyLv = content["academyLv"].toInt();
		data_.lastAcademyLv = content["lastAcademyLv"].toInt();
		data_.tourCountMax = content["tourCountMax"].toInt();
		send("MESSAGE_ACADEMY_UP_LEV");
	});
}

void AcademyCtrl::requestAcademyUseKnowledgeItem(int heroID, int64_t num)
{
	request("academyUseKnowledgeItem", Value::table({{"heroID", heroID}, {"num", num}}));
}

// --- the moment at which something ends

void AcademyCtrl::addTrigger(int pos, int heroID, int64_t end)
{
	deleteTrigger(pos);
	if (end <= 0)
		return;
	triggers_.insert(pos);
	gCdMgr->startCd(*this, triggerKey(pos), static_cast<double>(end),
					[this, pos, heroID] { tellState(pos, heroID, getSeatStateByHeroID(heroID)); });
}

void AcademyCtrl::deleteTrigger(int pos)
{
	triggers_.erase(pos);
	gCdMgr->stopCd(triggerKey(pos));
}

void AcademyCtrl::clearTrigger()
{
	for (int pos : std::exchange(triggers_, {}))
		gCdMgr->stopCd(triggerKey(pos));
}

void AcademyCtrl::refreshTrigger()
{
	clearTrigger();
	if (data_.tourData)
		addTrigger(0, data_.tourData->heroID, data_.tourData->end());
	for (auto &[pos, seat] : data_.academyData)
		addTrigger(pos, seat.heroID, seat.end());
}

void AcademyCtrl::resetData(bool)
{
	data_ = {};
	clearTrigger();
}

} // namespace game
