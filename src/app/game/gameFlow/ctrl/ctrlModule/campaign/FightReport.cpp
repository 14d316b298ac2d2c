#include "app/game/gameFlow/ctrl/ctrlModule/campaign/FightReport.h"

#include "app/common/helpers/settings.h"
#include "engine/files/Json.h"

namespace game {

std::string FightReport::key() const
{
	return "Game:" + name_ + ":report:" + playerID_ + "-string";
}

void FightReport::enter(const std::string &playerID)
{
	if (playerID == playerID_)
		return;
	playerID_ = playerID;
	Value kept = Json::decode(ZadaDConfigGet(key()).toText()).value;
	request = kept["request"].toText();
	asked = Json::fromStored(kept["asked"]);
	number++;
}

void FightReport::open(std::string newRequest, Value newAsked)
{
	request = std::move(newRequest);
	asked = std::move(newAsked);
	number++;
	ZadaDConfigSet(key(), Json::encode(Value::table({{"request", request}, {"asked", Json::toStored(asked)}})));
}

void FightReport::close()
{
	asked = {};
	ZadaDConfigSet(key(), {});
}

} // namespace game
