#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/allianceBossRead.h"
#include "server/ResourceEnum.h"

namespace game {

const Controller<PlayerResourceCtr> playerResourceCtrEntry{"PlayerResourceCtr", Stage::EARLY};

int64_t PlayerResourceCtr::getResource(int64_t id) const
{
	auto count = counts_.find(id);
	return count == counts_.end() ? 0 : count->second;
}

std::optional<int64_t> PlayerResourceCtr::getResourceMax(int64_t id) const
{
	if (id == ResourceIDEnum::PVP_STA)
		return gConfig->getServerConfig("public_variable", 1, true)["PVPStaMax"].toWhole();
	if (id == ResourceIDEnum::BOSS_STA)
		return allianceBossRead::variable_get_allianceBossMaxTimes();
	if (id != ResourceIDEnum::PVE_STA)
		return {};
	return gConfig->getServerConfig("pve_variable", 1, true)["staminaMax"].toWhole();
}

int64_t PlayerResourceCtr::getDiamond() const
{
	return getResource(ResourceIDEnum::CRYSTAL);
}
int64_t PlayerResourceCtr::getPVENum() const
{
	return getResource(ResourceIDEnum::PVE_STA);
}

void PlayerResourceCtr::onMessageRegister()
{
	push("resourceSync", [this](const Value &content) {
		take(content["resources"]);
		send("MESSAGE_RESOURCE_INFO_SYNC");
	});
	push("resourceChange", [this](const Value &content) {
		take(content["resources"]);
		send("MESSAGE_RESOURCE_CHANGE_SYNC");
	});
}

void PlayerResourceCtr::restore(int64_t id)
{
	counts_[id]++;
	send("MESSAGE_RESOURCE_CHANGE_SYNC");
}

void PlayerResourceCtr::take(const Value &resources)
{
	bool isWarehouse = false;
	for (const Value &one : resources.items()) {
		int64_t id = one["id"].toWhole();
		counts_[id] = one["count"].toWhole();
		isWarehouse |= id == ResourceIDEnum::GOLD || id == ResourceIDEnum::FOOD || id == ResourceIDEnum::FEAT;
	}
	if (isWarehouse)
		send("MESSAGE_WAREHOUSE_RESOURCE_SYNC");
}

void PlayerResourceCtr::resetData(bool)
{
	counts_.clear();
}

} // namespace game
