#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Enum.h"

namespace game {

// The player's formations, by what they are for.
class HeroPartyCtrl : public CtrlBase {
public:
	ENUM(PartyType, ACTIVE = 1, CUSTOMIZE, PVP, TOURNAMENT, GROUP);

	// A party: {index, partyName, heroInfos [{posID, heroID}], troopInfos, itemInfos}. Nothing when there is none.
	Value getHeroPartyByType(int partyType) const; // parties by their number
	Value getParty(int partyType = PartyType::ACTIVE, int index = 1) const { return getHeroPartyByType(partyType)[index]; }
	// The same with all that a battle needs to know of each hero: level, quality, skillLv, breakLv, talentLv, positionLv.
	static Value getBattleParty(const Value &party);
	static int getPower(const Value &party); // of all in it together
	void reqHeroPartyReset(int partyType, int index, const Value &party); // keeps another formation; then MESSAGE_HERO_PARTY_RESET

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	Value parties_ = Value::table(); // by type, by number
};

} // namespace game
