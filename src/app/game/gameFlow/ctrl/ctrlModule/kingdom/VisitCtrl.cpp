/*
 * Keeps the player's state for visits to the city and turns requests and pushes into bus messages.
 * visitSync and visitChange both replace the basic data through take, while partners, the wanted
 * list and those won on visits come from request answers and outlast a push. Stamina grows locally
 * by a countdown rule between pushes. Dots and daily questions are remembered in the user's
 * settings instead.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/UnlockLogic.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/visitRead.h"
#include "app/constdef/CdDef.h"
#include "app/constdef/VisitDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/PrisonCtrl.h"
#include "server/VisitEnum.h"

#include <algorithm>

namespace game {

const Controller<VisitCtrl> visitCtrlEntry{"VisitCtrl", Stage::EARLY};

// The condition holds the area at place 2 and the level needed at place 3. An area without a
// record counts as level 1, so a condition for level 1 is met even before any data has come.
const UnlockCondition areaLevel{
	VisitConditionEnum::AREA_LEVEL,
	[](const Value &condition) { return ctrl<VisitCtrl>().getBuildingLevel(condition.at(2).toInt()) >= condition.at(3).toInt(); },
	[](const Value &condition) {
		Value area = i18nt(visitRead::getAreaCfg(condition.at(2).toInt())["nameID"]);
		return i18nt("visit_area_level", {{"area", area}, {"level", condition.at(3)}});
	},
	{"MESSAGE_SERVER_VISIT_DATA_SYNC", "MESSAGE_SERVER_VISIT_UPDATE"}};

constexpr const char *wantedStay = "visitWanted"; // a countdown

// The flag lies in the settings under the user's id, not in data_, so resetData leaves it and the
// dot is still right after another login.
static void markWanted(bool isNew)
{
	ZadaDConfigSet(VisitDef::STORAGE_RECORD_ARRAST_RED, isNew, {.byUID = true});
	send("MESSAGE_SERVER_VISIT_ARRAST_RED");
}
void VisitCtrl::setWantedSeen()
{
	markWanted(false);
}

void VisitCtrl::onMessageRegister()
{
	push("visitSync", [this](const Value &content) {
		take(content);
		send("MESSAGE_SERVER_VISIT_DATA_SYNC");
	});
	push("visitChange", [this](const Value &content) {
		// Has to be compared before take overwrites lastWanted. visitSync makes no such
		// comparison: after a reset lastWanted is 0, and any earlier search would look new.
		bool isNewWanted = content["lastWanted"].toWhole() > data_.lastWanted;
		take(content);
		send("MESSAGE_SERVER_VISIT_UPDATE");
		send("MESSAGE_SERVER_VISIT_POINT_UPDATE");
		if (isNewWanted)
			markWanted(true);
	});
	gCdMgr->setStaminaRule(*this, CdDef::VISIT_STA,
						   {.restore = [this] { restoreStamina(); },
							.isMax = [this] { return getStamina() >= getStaminaMaxVal(); },
							.interval = [] { return double(visitRead::getRecoveryTime()); },
							.message = "MESSAGE_SERVER_VISIT_STAMINA_UPDATE"});
}

void VisitCtrl::take(const Value &content)
{
	data_.stamina = content["stamina"].toWhole();
	data_.visitPoint = content["visitPoint"].toWhole();
	data_.wantedUnlock = content["wantedUnlock"].toBool();
	data_.lastWanted = content["lastWanted"].toWhole();
	data_.wantedUntil = content["wantedUntil"].toWhole();
	engine::readRecord(content["boxIDs"], data_.boxIDs);
	engine::readRecord(content["areas"], data_.areas);
	// Both countdowns are stopped before they start anew, so that the end time just told replaces
	// the former one.
	gCdMgr->stopCd(CdDef::VISIT_STA);
	gCdMgr->startCd(CdDef::VISIT_STA, content["nextStaEndTime"].toReal());
	gCdMgr->stopCd(wantedStay);
	// Nothing is pushed for the moment the last wanted one gets away, so the countdown sends the
	// dot's message itself and listeners can look again.
	gCdMgr->startCd(*this, wantedStay, double(data_.wantedUntil), [] { send("MESSAGE_SERVER_VISIT_ARRAST_RED"); });
	send("MESSAGE_SERVER_VISIT_STAMINA_UPDATE");
}

int64_t VisitCtrl::getStaminaMaxVal() const
{
	return visitRead::getVisitConfigCfg()["staminaMax"].toWhole();
}
double VisitCtrl::getRestoreMaxTime() const
{
	int64_t missing = getStaminaMaxVal() - getStamina();
	// The point in progress counts with its remaining time, the others in full: at 7 of 10, with
	// 120 seconds left and 300 for each point, it takes 120 + 2 * 300 = 720 seconds.
	return missing <= 0 ? 0 : gCdMgr->getSTACdTime(CdDef::VISIT_STA) + double((missing - 1) * visitRead::getRecoveryTime());
}
void VisitCtrl::restoreStamina()
{
	// The inner min stops growth at the maximum; the outer max keeps stamina that already lies
	// above it. With a maximum of 10, 9 becomes 10, while 10 and 12 stay as they are.
	data_.stamina = std::max(data_.stamina, std::min(data_.stamina + 1, getStaminaMaxVal()));
}
bool VisitCtrl::getIsBoxReceive(int index) const
{
	return std::ranges::count(data_.boxIDs, index) > 0;
}

int VisitCtrl::getBuildingLevel(int areaID) const
{
	// Areas without a record are at level 1, the same default that Area has; getBuildingExp gives
	// 0 for them.
	auto found = std::ranges::find(data_.areas, areaID, &Area::areaID);
	return found == data_.areas.end() ? 1 : found->level;
}
int64_t VisitCtrl::getBuildingExp(int areaID) const
{
	auto found = std::ranges::find(data_.areas, areaID, &Area::areaID);
	return found == data_.areas.end() ? 0 : found->exp;
}

bool VisitCtrl::isVisitPartner(int64_t partnerID) const
{
	return std::ranges::count(data_.married, partnerID) > 0;
}

// --- questions before a visit

static const char *askedAt(bool isOneTouch)
{
	// Separate keys let the player silence the question for single visits and still be asked
	// before visiting everywhere at once.
	return isOneTouch ? "Game:VisitCtrl:allAskedAt-integer" : "Game:VisitCtrl:askedAt-integer";
}
bool VisitCtrl::canShowCheckTipForCallIn(bool isOneTouch, bool) const
{
	int64_t asked = ZadaDConfigGet(askedAt(isOneTouch), {.byUID = true}).toWhole();
	// What is stored is the time of the player's choice, not a flag, so the question comes back by
	// itself on another day.
	return ctrl<PrisonCtrl>().isPrisonerMax() && !serviceFunctions::isSameDay(asked, serviceFunctions::systemTime());
}
void VisitCtrl::setShowCheckTipTimeForCallIn(bool isOneTouch)
{
	ZadaDConfigSet(askedAt(isOneTouch), serviceFunctions::systemTime(), {.byUID = true});
}

// --- requests

void VisitCtrl::visit(const char *name, const Value &asked, const char *message)
{
	request(
		name, asked,
		[this, message](const Value &answer) {
			// Partners won are noted before the message goes out, so whoever hears it can already
			// ask isVisitPartner. The list grows until resetData.
			for (const Value &partner : answer["result"]["visitReward"]["marryPartnerList"].items())
				data_.married.push_back(partner.toWhole());
			send(message, {{"result", answer["result"]}});
		},
		[](int) { send("MESSAGE_SERVER_VISIT_BUILD_REFUSED"); });
}
void VisitCtrl::requestVisitBuilding(int areaID, int visitType)
{
	visit("visitBuilding", Value::table({{"areaID", areaID}, {"visitType", visitType}}), "MESSAGE_SERVER_VISIT_BUILD_NORMAL");
}
void VisitCtrl::requestVisitAssignBuilding(int64_t partnerID, int areaID)
{
	visit("visitAssign", Value::table({{"partnerID", partnerID}, {"areaID", areaID}}), "MESSAGE_SERVER_VISIT_BUILD_ASSIGN");
}
void VisitCtrl::requestGuideVisitBuilding()
{
	request(
		"visitGuide", Value::table(),
		[](const Value &answer) { send("MESSAGE_SERVER_VISIT_GUIDE", {{"areaID", answer["areaID"]}}); },
		[](int) { send("MESSAGE_SERVER_VISIT_BUILD_REFUSED"); });
}
void VisitCtrl::requestVisitBuildingAll()
{
	request("visitBuildingAll", Value::table(), [this](const Value &answer) {
		// Set before the message, so that its listeners find it true. It stays so until
		// setVisitAllUEFlag or resetData clears it.
		data_.animatesBatch = true;
		send("MESSAGE_SERVER_VISIT_BUILD_ONEKEY", {{"result", answer}});
	});
}
void VisitCtrl::requestActiveBox(int index)
{
	request("visitActiveBox", Value::table({{"boxID", index}}),
			[](const Value &answer) { gameUtil::commonShowReward({.rewards = answer["reward"]}); });
}
void VisitCtrl::requestRecoverStaByItem(int64_t count)
{
	request("visitRecoverSta", Value::table({{"count", count}}));
}

void VisitCtrl::requestGetCompanionData()
{
	request("visitPartners", Value::table(), [this](const Value &answer) {
		takePartners(answer);
		send("MESSAGE_SERVER_VISIT_PARTNER_LIST");
	});
}
void VisitCtrl::syncCurPartnerInfo()
{
	// Fetches the same list as requestGetCompanionData but sends no message, so open views aren't
	// told.
	request("visitPartners", Value::table(), [this](const Value &answer) { takePartners(answer); });
}
void VisitCtrl::takePartners(const Value &content)
{
	// Starts a fresh map, which drops partners no longer listed. Even an empty answer leaves the
	// optional filled, which tells "asked, nobody there" from "not asked yet".
	data_.partners.emplace();
	for (const Value &record : content["partners"].items())
		data_.partners->emplace(record["partnerID"].toWhole(), fromRecord<Beauty>(record));
}

void VisitCtrl::updateWantedList()
{
	request("visitWanted", Value::table(), [this](const Value &answer) {
		data_.wanted = fromRecord<std::vector<Wanted>>(answer["list"]);
		send("MESSAGE_SERVER_VISIT_ARRAST_UPDATE");
	});
}
void VisitCtrl::requestVisitCaptureCriminal(int64_t id)
{
	request(
		"visitCapture", Value::table({{"id", id}}),
		[this, id](const Value &answer) {
			// The list may never have been fetched, and then there is nothing to strike out.
			// Otherwise the captive is removed here at once, without asking the server for the
			// list again.
			if (data_.wanted)
				std::erase_if(*data_.wanted, [id](const Wanted &one) { return one.id == id; });
			send("MESSAGE_SERVER_VISIT_ARRAST_PRISONER", {{"prisonerID", answer["prisonerID"]}, {"reward", answer["reward"]}});
		},
		[this](int code) {
			// A positive code makes the list be fetched anew, which ends with the ARRAST_UPDATE
			// message; with other codes it stays as it is.
			if (code > 0) // he may have run away meanwhile
				updateWantedList();
		});
}

} // namespace game
