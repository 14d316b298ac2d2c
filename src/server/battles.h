#pragma once

#include "engine/base/Claim.h"
#include "server/Player.h"

namespace server {

// The battles of a feature: a raid boss, the stages of an event, a ranked challenge. They are begun, revived in and reported by
// the requests of all battles (battle.cpp); this says what is the feature's own. It stands in the feature's file:
//
//	const HostedBattles raid{{.battleType = BattleTypeEnum::ALLIANCE_BOSS,
//							  .mayBegin = mayRaid, .begin = beginRaid, .end = endRaid}};
//
// `asked` is what battleBegin was sent: {battleType, chapterID, sectionID, party, bossID...}. Fights against another lord's
// stored team have requests of their own: versus.h.
struct BattleKind {
	int battleType = 0;

	// Whether it may be fought now: the name of an error, or "". Asked again for a battle that broke off, which costs nothing
	// then.
	std::function<std::string(Player &player, const Value &asked)> mayBegin;

	// Pays, or refuses, and gives what the battle has of its own, as the answer of battleBegin tells it to the client:
	// {sectionID: a row of battle_section with its waves and limits; leftHp, strength, timeLimit, roundLimit, fieldIDs,
	// elimWeightID, defender}, all optional.
	std::function<Answer(Player &player, const Value &asked)> begin;

	// It is over: books what it brings, once, and gives the answer of battleEnd. battle: what was asked, with `begin`, what begin
	// gave, and `rebirthTimes`. isWin is in the answer already. The server has played the reported fight again (replay.h):
	// btResult holds what came out there, and a report that nobody can have fought was refused.
	std::function<Value(Player &player, const Value &battle, const Value &btResult)> end;

	// It broke off, and another battle has begun in its place: gives back what is due beside the stage's failStaReturn. Optional.
	std::function<void(Player &player, const Value &battle)> giveUp = {};
};

struct HostedBattles {
	explicit HostedBattles(BattleKind kind, engine::Place place = engine::Place::current())
	{
		engine::claim("host of battles", kind.battleType, place);
		all()[kind.battleType] = std::move(kind);
	}
	static std::map<int, BattleKind> &all(); // by BattleTypeEnum
};

// How well it went, from the report's bigData: {enemyRatio, healthRatio (in ten-thousandths), comboNum,
// specialNum, rebirthTimes, wave, round}.
Value battleFigures(const Value &btResult);

} // namespace server
