#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Enum.h"

namespace game {

// The player's parties, by what they are for and by number.
//
// A party is a record {index, partyName, heroInfos [{posID, heroID}], troopInfos [{posID, troopUID}], itemInfos [{posID,
// itemID, count}]}; the guard of a place stands beside its hero. Without items it takes the usual ones along; one of itemID 0
// says that it takes none. What is given is a copy.
class HeroPartyCtrl : public CtrlBase {
public:
	ENUM(PartyType,
		 ACTIVE = 1, // for fights with limits of their own: kept on this device only, by limit
		 CUSTOMIZE,  // the player's own ones, for most fights
		 PVP, TOURNAMENT, GROUP, TITAN);
	static constexpr int places = 5, itemPlaces = 4;

	Value getHeroPartyByType(int partyType) const; // parties by their number
	Value getParty(int partyType = PartyType::CUSTOMIZE, int index = 1) const { return getHeroPartyByType(partyType)[index]; }
	static int getPartySeatNum(int partyType = PartyType::CUSTOMIZE);
	Value getPartyName(int partyType, int index) const; // as the player has named it, else a text
	// Which of the player's own parties fought last in battles of that kind (BattleTypeEnum).
	int getUseBattlePartyGroupID(int battleType) const;
	void setUseBattlePartyGroupID(int index, int battleType) const;
	Value getLimitParty(int limitID) const; // an empty one at first
	void setLimitParty(int limitID, const Value &party);

	// The same party with all that a battle needs to know of each hero (level, quality, skillLv, breakLv, talentLv, positionLv)
	// and guard (troopsID, level), and no more items than the bag has.
	static Value getBattleParty(const Value &party);
	static Value getLentParty(const Value &heroIDs, int level); // lent for a fight, the first one stands at the left
	static int getPower(const Value &party);                    // of all in it together
	static int getTeamPower(const Value &team); // the same of anybody's, as getBattleParty() and the server tell it
	static std::map<int, int> getTeamAttacks(const Value &team); // of such a team: {element: attack of its heroes}
	static Value getUsualItems();                                // itemInfos of a party without a choice of its own
	static Value getItems(const Value &party);                   // its choice while the bag has some of it, else the usual ones
	static int getHeroPartyItemNum(int64_t itemID);              // how many of it come along

	// Keeps another party; then `done` and MESSAGE_HERO_PARTY_RESET {isChange, index, partyType}.
	void reqHeroPartyReset(int partyType, int index, const Value &party, std::function<void()> done = {});

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	Value parties_ = Value::table(); // by type, by number
};

} // namespace game
