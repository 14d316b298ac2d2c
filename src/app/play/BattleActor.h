#pragma once

#include "app/play/Actor.h"

#include "engine/base/Value.h"

namespace game {

// Plays a battle as a person would: looks for a good move, drags the gem, taps heroes who can cast. For scripts and tests.
class BattleActor {
public:
	explicit BattleActor(Actor actor) : actor_(actor) {}

	// Any stage of the tables, with the team or else the active party, without the server; false: there is no such stage. The
	// board begins with these gems, by element x 10000 + kind x 100 + effect.
	bool begin(int stage, const Value &gems = {});
	static bool open(int stage, const Value &gems = {}, const Value &team = {}); // the same, without waiting for it
	bool duel(int duelID); // as its rival's screen stands once both have come; false: there is no such rival
	bool chooseTeam(int level, const Value &heroIDs); // lent for the next stages, the first one to the left; false: who is that?
	static bool isOver();                             // no battle runs, or it has been decided
	static bool isMyTurn();
	bool waitForTurn(double seconds = 60);                               // false: it is over, or nothing moves any more
	void move(const Value &operation);                                   // {opType, opParam {curGem, targetGem?}}
	void move();                                                         // the best one
	bool cast();                                                         // taps a hero who can; false: nobody can
	void set(bool isEnemy, const std::string &attribute, int64_t value); // of all on that side
	// As it looks, for no harm, by the hero whose skill it is or else the first; enemies' by the first enemy. false: nobody
	// knows it.
	bool showSkill(int skillGroupID);
	// A row of skill_show, by the first hero on all enemies, beside the figure whose number it bears; enemies' by the first of
	// them.
	bool showEffect(const std::string &id);
	bool isShowingEffect() const;
	bool fall(bool isEnemy);       // the first one falls, as he looks then; false: there is none
	void playRound();              // all that can cast, then the move
	void playOn(int rounds = 200); // to its end

private:
	Actor actor_;
	Value team_;               // a party
	size_t effectsBefore_ = 0; // that were there when the one to be shown began
};

} // namespace game
