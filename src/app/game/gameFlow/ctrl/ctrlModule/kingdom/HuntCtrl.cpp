#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/HuntCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/things.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "engine/files/localSettingRead.h"

#include <algorithm>

namespace game {

const Controller<HuntCtrl> huntCtrlEntry{"HuntCtrl", Stage::EARLY};

namespace {

constexpr const char *seenDay = "Game:Hunt:seenDay-integer";

Value variable(const char *name)
{
	return gConfig->getServerConfig("hunt_variable", 1, true)[name];
}

const Hint lodge{gHintType::HUNT, [](const Value &) { return int(ctrl<HuntCtrl>().isWaiting()); }, {"MESSAGE_HUNT_INFO"}};

} // namespace

// --- beasts

std::vector<HuntCtrl::Quarry> HuntCtrl::getQuarries()
{
	std::vector<Quarry> all;
	for (auto [stage, row] : gConfig->getServerTable("hunt_quarry").entries())
		all.push_back({stage.toInt(), row["monster"].toInt(), row["powerSug"].toReal(), thingsOf(row["reward"])});
	return all;
}

Value HuntCtrl::getName(const Quarry &quarry)
{
	return i18nt(monsterStateRead::getName(quarry.monster));
}

std::optional<HuntCtrl::Quarry> HuntCtrl::getNext() const
{
	for (const Quarry &quarry : getQuarries())
		if (!isBeaten(quarry.stage))
			return quarry;
	return {};
}

int64_t HuntCtrl::getNewDay()
{
	return TimeTools::ConversionTimeToTime_TomorrowZero(serviceFunctions::systemTime());
}

bool HuntCtrl::isWaiting() const
{
	return hasBeatenAny() && data_.left >= variable("huntsADay").toInt() &&
		   ZadaDConfigGet(seenDay, {.byUID = true}) != TimeTools::today();
}

void HuntCtrl::markSeen()
{
	if (!isWaiting())
		return;
	ZadaDConfigSet(seenDay, TimeTools::today(), {.byUID = true});
	send("MESSAGE_HUNT_INFO");
}

void HuntCtrl::reqQuick()
{
	request("huntQuick", {}, [](const Value &content) {
		send("MESSAGE_HUNT_INFO", {{"hunts", content["hunts"]}, {"reward", content["reward"]}});
	});
}

// --- the shelf

std::vector<HuntCtrl::Goods> HuntCtrl::getShelf() const
{
	std::vector<Goods> all;
	for (const Value &row : gConfig->getServerTable("hunt_shop").items()) {
		int taken = all.size() < data_.taken.size() ? data_.taken[all.size()] : 0;
		all.push_back({ItemInfo::from(row["thing"]), row["count"].toInt() - taken, row["isSpecial"].toInt() != 0});
	}
	return all;
}

ItemInfo HuntCtrl::getDrawNeed()
{
	return ItemInfo::from(variable("drawNeed").at(1));
}

std::vector<ItemInfo> HuntCtrl::getSoldOutReward()
{
	return thingsOf(variable("soldOutReward"));
}

int HuntCtrl::getMostDraws() const
{
	ItemInfo need = getDrawNeed();
	int64_t lying = 0;
	for (const Goods &goods : getShelf())
		lying += goods.left;
	return int(std::min({variable("mostDraws").toWhole(), lying, getResourceOrItemNum(need.id) / need.count}));
}

void HuntCtrl::reqDraw(int times, const Presentation::Playing &playing)
{
	request("huntDraw", Value::table({{"times", times}}), [playing](const Value &content) {
		send("MESSAGE_HUNT_LOTTERY", {{"places", content["places"]}, {"reward", content["reward"]}});
		if (!content["soldOutReward"].empty())
			send("MESSAGE_HUNT_SOLDOUT_REWARD", {{"reward", content["soldOutReward"]}});
	});
}

// ---

bool HuntCtrl::isSwitchOn(const char *setting)
{
	return developer::isBuild() && localSettings().getItem(setting).toBool();
}

void HuntCtrl::onMessageRegister()
{
	push("huntSync", [this](const Value &content) {
		Data was = std::exchange(data_, fromRecord<Data>(content));
		send("MESSAGE_HUNT_INFO");
		if (data_.shelf != was.shelf || data_.taken != was.taken)
			send("MESSAGE_HUNT_SHOP_LIST");
	});
}

} // namespace game
