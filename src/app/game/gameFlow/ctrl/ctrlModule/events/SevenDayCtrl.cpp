/*
 * Works out the state of each present from the table seven_login and the last sevenDaySync. Taking
 * presents only sends a request; the sync changes data_, and its message renews the hint.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/SevenDayCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/mainBars/mainBtn.h"

#include <algorithm>

namespace game {

const Controller<SevenDayCtrl> sevenDayCtrlEntry{"SevenDayCtrl", Stage::EARLY};
static const MainBtnWay sevenDayButton{SystemDef::SystemID::SEVENLOGIN, {.isOver = [] { return ctrl<SevenDayCtrl>().isOver(); }}};

constexpr int presentHint = 13103;
static const Hint present{
	presentHint, [](const Value &) { return ctrl<SevenDayCtrl>().countWaiting(); }, {"MESSAGE_SEVENDAY_UPDATE"}};

std::vector<SevenDayCtrl::Day> SevenDayCtrl::getAllList() const
{
	std::vector<Day> days;
	for (const Value &row : gConfig->getServerTable("seven_login").items()) {
		int64_t day = row["loginTime"].toWhole();
		// With loginDays 3 and rewardData {1, 2}, days 1 and 2 are taken, day 3 waits, and day 4
		// is neither.
		bool isGet = std::ranges::find(data_.rewardData, day) != data_.rewardData.end();
		days.push_back({row, isGet, !isGet && day <= data_.loginDays});
	}
	return days;
}

int SevenDayCtrl::countWaiting() const
{
	return int(std::ranges::count_if(getAllList(), &Day::waits));
}

bool SevenDayCtrl::isOver() const
{
	// An empty table also counts as over.
	return std::ranges::all_of(getAllList(), &Day::isGet);
}

void SevenDayCtrl::reqReward()
{
	request("sevenDayReward", Value::table(), [this](const Value &content) {
		send("MESSAGE_SEVENDAY_GETREWARD");
		gameUtil::showIfAny(content["reward"]);
	});
}

void SevenDayCtrl::onMessageRegister()
{
	push("sevenDaySync", [this](const Value &content) {
		// Must be asked before data_ is replaced, since the button is told only when the answer
		// flips.
		bool wasOver = isOver();
		data_ = fromRecord<Data>(content);
		send("MESSAGE_SEVENDAY_UPDATE");
		if (isOver() != wasOver)
			send("MESSAGE_MAIN_BTN_LIMIT_SHOW_HIDE");
	});
}

} // namespace game
