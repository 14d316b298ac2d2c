#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ProduceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "server/CityEnum.h"

namespace game {

// What has been made or learned and waits to be fetched.
constexpr int trainingCampHint = 14402;

const Hint workshopHint{
	gHintType::PRODUCE,
	[](const Value &) { return int(ctrl<ProduceCtrl>().getDoneCount(server::houseOf(SynthesisTypeEnum::ALCHEMY))); },
	{"MESSAGE_SERVER_PRODUCE_DATACHANGE", "MESSAGE_SERVER_PRODUCE_OVER"}};
const Hint campHint{
	trainingCampHint,
	[](const Value &) { return int(ctrl<ProduceCtrl>().getDoneCount(server::houseOf(SynthesisTypeEnum::TRAINING))); },
	{"MESSAGE_SERVER_PRODUCE_DATACHANGE", "MESSAGE_SERVER_PRODUCE_OVER"}};

} // namespace game
