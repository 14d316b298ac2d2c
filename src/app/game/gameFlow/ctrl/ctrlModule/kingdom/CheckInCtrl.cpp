/*
 * Mirrors the server's check-in record and answers questions about it with the help of the config
 * tables. The answer to a request announces the result and a box reward, if there is one; the
 * record itself changes when checkInSync replaces it whole. MESSAGE_DAILYCHECKIN_UPDATE follows
 * each such change, and the red dots at the end are worked out again on it.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CheckInCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/localized/i18n.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "engine/base/Fields.h"

namespace game {

const Controller<CheckInCtrl> checkInCtrlEntry{"CheckInCtrl", Stage::EARLY};

namespace {

constexpr int stages = 3;

Value rewardRow(int index)
{
	return gConfig->getServerConfig("daily_checkin_reward", index, true);
}
Value buffText(int index)
{
	// Index 0 stands for no result, so no row is looked up for it.
	Value text = index ? rewardRow(index)["buffText"] : Value();
	return text ? i18nt(text) : Value("");
}
bool isToday(int64_t time)
{
	// A time of 0 means that it hasn't happened yet and must not be compared as a day.
	return time && serviceFunctions::isSameDay(time, serviceFunctions::systemTime());
}

} // namespace

bool CheckInCtrl::isCheckInToday() const
{
	return isToday(data_.checkInTime);
}
bool CheckInCtrl::isSeniorToday() const
{
	return isToday(data_.seniorTime);
}
Value CheckInCtrl::getBuffDesc() const
{
	return isSeniorToday() ? buffText(data_.seniorIndex) : Value("");
}
Value CheckInCtrl::getOldBuffDesc() const
{
	return buffText(data_.oldIndex);
}

int CheckInCtrl::getBoxState(int boxID) const
{
	// Collected boxes come first, since their days are still reached: with 7 days and a dayNum of
	// 5 a box is full until its ID is in boxIDs, then empty.
	if (std::ranges::find(data_.boxIDs, boxID) != data_.boxIDs.end())
		return boxState::empty;
	return data_.days >= gConfig->getServerConfig("daily_checkin_accumulate", boxID, true)["dayNum"].toInt() ? boxState::full
																											 : boxState::close;
}

int64_t CheckInCtrl::getExchangeItemID() const
{
	return gConfig->getServerConfig("daily_checkin_variable", 1, true)["cost"].at(1).at(2).toWhole();
}

Value CheckInCtrl::getItemRewardsConfig() const
{
	Value rows = Value::list();
	for (int stage = 1; stage <= stages; stage++)
		rows.push(gConfig->getServerConfig("daily_checkin_item", stage, true));
	// Rows 4 to 6 repeat the three stages with the paid chances. Each is cloned, because values
	// share their content and set() would otherwise change the free row as well.
	for (int stage = 1; stage <= stages; stage++) {
		Value row = rows.at(stage).clone();
		row.set("name", "checkin_token_" + std::to_string(stage));
		row.set("probability", row["seniorProbability"]);
		rows.push(row);
	}
	return rows;
}

Value CheckInCtrl::getBuffRewardsConfig() const
{
	std::map<std::string, Value> byPicture; // of the constellation
	Value rows = Value::list(), table = gConfig->getServerTable("daily_checkin_reward");
	// There is a row for each constellation and stage: 36 rows make 12 constellations, and a stage
	// chance of 0.6 leaves 0.05 for each of them.
	double constellations = double(table.size()) / stages; // each is as likely as the others
	for (const Value &row : table.items()) {
		Value &one = byPicture[row["constellation"].toText()];
		if (!one) {
			one =
				Value::table({{"picture", row["constellation"]}, {"probability", Value::list()}, {"rewardShow", Value::list()}});
			// The map and the list share this table, so what is pushed into it below shows in the
			// result, which keeps the order of first appearance.
			rows.push(one);
		}
		Value chance = gConfig->getServerConfig("daily_checkin_item", row["stage"], true)["seniorProbability"];
		Value(one["probability"]).push(chance.at(1).toReal() / constellations);
		Value(one["rewardShow"]).push(row["buffText"]);
	}
	return rows;
}

// --- requests

void CheckInCtrl::ask(bool isSenior)
{
	requestAlone("checkIn", Value::table({{"isSenior", isSenior}}), [isSenior](const Value &content) {
		send("MESSAGE_DAILYCHECKIN_CHECKIN",
			 {{"isSenior", isSenior}, {"rewardIndex", content["rewardIndex"]}, {"reward", content["reward"]}});
		if (!content["boxReward"].empty())
			send("MESSAGE_DAILYCHECKIN_BOXREWARD", {{"reward", content["boxReward"]}});
	});
}

void CheckInCtrl::onMessageRegister()
{
	push("checkInSync", [this](const Value &content) {
		data_ = fromRecord<Data>(content);
		send("MESSAGE_DAILYCHECKIN_UPDATE");
	});
	// A new day changes nothing in the record, but isToday() now answers differently, so whoever
	// shows it has to ask again.
	listen("MESSAGE_MAINSCEN_NEWDAY", [](const Value &) { send("MESSAGE_DAILYCHECKIN_UPDATE"); });
}

void CheckInCtrl::resetData(bool)
{
	data_ = {};
}

// --- red dots

namespace {

bool isOpen()
{
	return ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::DAILY_CHECKIN);
}
const Hint free_{gHintType::CHECKIN_FREE_BUTTON,
				 [](const Value &) { return isOpen() && !ctrl<CheckInCtrl>().isCheckInToday(); },
				 {"MESSAGE_DAILYCHECKIN_UPDATE"}};
const Hint senior{gHintType::CHECKIN_SENIOR_BUTTON, // who has paid means for it, and hasn't asked the stars for a buff today
				  [](const Value &) {
					  auto &checkIn = ctrl<CheckInCtrl>();
					  return isOpen() && !checkIn.isSeniorToday() &&
							 ctrl<PlayerBagCtrl>().getItemNum(checkIn.getExchangeItemID()) > 0;
				  },
				  {"MESSAGE_DAILYCHECKIN_UPDATE", "MESSAGE_SERVER_ITEM_NUM_CHANGE"}};

} // namespace

} // namespace game
