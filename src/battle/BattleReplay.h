#pragma once

#include "battle/Battle.h"

namespace battle {

class BattleUnitUtils;

// A fight as it stood when it began: all that decides how it can go. Who lets it begin keeps this; heroes who grow meanwhile
// don't change it.
struct Fight {
	engine::Value team;     // {heroInfos, troopInfos} with their levels, as makewarPartyPackaging takes them
	engine::Value defender; // the same of another lord; nothing: the enemies of the stage
	engine::Value setting;  // what it has of its own, as makeStage and makeVersus take it
	int sectionID = 0;
	int64_t randSeed = 0;
	bool isMale = true;
	// What has been paid for since: revivals, and things by item id.
	int rebirthTimes = 0;
	std::map<int, int> items;
	int rules = 0; // Battle::rules() when it began; by other rules it can't be played again
	FIELDS(team, defender, setting, sectionID, randSeed, isMale, rebirthTimes, items, rules)
};

// How a fight went, by the rules and not by the word of whoever tells of it.
struct FightResult {
	std::string fault; // why nobody can have fought like that; "": it is sound, and the rest holds
	bool isWon = false;
	engine::Value figures; // what GAME_OVER tells: recordData, killData, bigData, defLeftHp, spGemData, randomTimes...
	int64_t totalDamage() const { return figures["recordData"]["attacker"]["totalDamage"].toWhole(); }
	int totalRound() const { return figures["recordData"]["totalRound"].toInt(); }
};

// Plays a reported fight again. operations: the commandList of GAME_OVER, a list of {opType, opParam}. A player who has given up,
// run out of time or left his heroes fallen isn't in it: the fight then stands where the operations end, and is lost.
//
// Any operation that the rules refuse, that was not paid for or that is a developer's makes the whole report unsound. It takes
// some milliseconds, however long the list is.
FightResult playAgain(const std::shared_ptr<const BattleConfig> &config, const BattleUnitUtils &units, const Fight &fight,
					  const engine::Value &operations);

} // namespace battle
