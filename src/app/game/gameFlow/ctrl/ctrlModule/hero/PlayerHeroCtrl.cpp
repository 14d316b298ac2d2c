#include "app/game/gameFlow/ctrl/ctrlModule/hero/PlayerHeroCtrl.h"

namespace game {

const Controller<PlayerHeroCtrl> playerHeroCtrlEntry{"PlayerHeroCtrl", Stage::EARLY};

void PlayerHeroCtrl::requestGetPlayerHero(int64_t playerID)
{
	if (playerID_ != playerID)
		heroes_.clear();
	playerID_ = playerID;
	request("playerHeroGet", Value::table({{"uid", playerID}}), [this, playerID](const Value &content) {
		if (playerID != playerID_) // somebody else was asked for meanwhile
			return;
		heroes_.clear();
		for (const Value &record : content["heroInfos"].items()) {
			auto hero = fromRecord<Hero>(record);
			hero.id = 0; // the player's own may have the same
			heroes_.push_back(std::make_shared<const Hero>(hero));
		}
		send("MESSAGE_TEAMASSIST_PLAYER_HERO");
	});
}

HeroPtr PlayerHeroCtrl::getHeroInfo(int heroID) const
{
	for (const HeroPtr &hero : heroes_)
		if (hero->getHeroID() == heroID)
			return hero;
	return nullptr;
}

void PlayerHeroCtrl::resetData(bool)
{
	playerID_ = 0;
	heroes_.clear();
}

} // namespace game
