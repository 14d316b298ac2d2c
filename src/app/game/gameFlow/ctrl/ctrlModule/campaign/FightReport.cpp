/*
 * Keeps one unanswered report, in memory and on disk under a key made from the player's ID.
 * enter() has to name the player before open() or send() is used; an answer or a refusal then
 * clears both copies.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/FightReport.h"

#include "app/common/helpers/settings.h"
#include "app/game/gameFlow/MsgCenter.h"
#include "engine/files/Json.h"

namespace game {

std::string FightReport::key() const
{
	return "Game:" + name_ + ":report:" + playerID_ + "-string";
}

void FightReport::enter(const std::string &playerID)
{
	// The same player coming back keeps his number, so an answer still on its way counts.
	if (playerID == playerID_)
		return;
	playerID_ = playerID;
	Value kept = Json::decode(ZadaDConfigGet(key()).toText()).value;
	request_ = kept["request"].toText();
	asked_ = Json::fromStored(kept["asked"]);
	number_++;
}

void FightReport::open(std::string request, Value asked)
{
	request_ = std::move(request);
	asked_ = std::move(asked);
	number_++;
	ZadaDConfigSet(key(), Json::encode(Value::table({{"request", request_}, {"asked", Json::toStored(asked_)}})));
}

void FightReport::send(const Request &request, Answered answered)
{
	auto answer = [this, number = number_, answered = std::move(answered)](const Value &content) {
		if (number_ != number || !isOpen())
			return;
		// Closed first, so that a report which the callback opens isn't wiped.
		close();
		answered(content);
	};
	request(request_, asked_, answer, [answer](int code) {
		if (code != MsgCenter::notSent && code != MsgCenter::linkLost)
			answer({});
	});
}

void FightReport::close()
{
	asked_ = {};
	ZadaDConfigSet(key(), {});
}

} // namespace game
