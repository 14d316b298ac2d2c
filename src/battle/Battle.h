#pragma once

#include <deque>

#include "battle/ActionNode.h"
#include "battle/BattleStats.h"
#include "battle/BattleUnit.h"
#include "battle/NRand.h"
#include "battle/gem/GemBoard.h"

namespace battle {

// One battle: takes the player's operations and tells what comes of them in action trees.
//
// A battle runs in waves, a wave in rounds of both sides. In his round the player uses skills and items
// as he likes and ends it with one move on the gem board; then the enemies act. Everything that happens
// is decided here and told once, in the order in which it is to be shown; Battle knows no time, no
// picture and no player. Its parts: Battle.cpp the flow, BattleGems.cpp the board, BattleSkills.cpp
// skills, items and targets, BattleEffects.cpp damage, cure, mana and all else an effect does to a unit,
// BattleBuffs.cpp what lies on units, BattleFields.cpp field skills and followers.
class Battle {
public:
	// record: {randSeed, formulaBattleType, roundLimit, fieldIDs [by wave], fieldSkills [further ones],
	//   eliminateWeightCfg, initWeightCfg, gemSpawnList, boardData, cdCounterInit [rounds],
	//   attacker {teamConfig [team], itemInfos [{itemID, num, itemSkillID?}]}, defender {teamConfig [team by wave]}}
	// A team is a list of units as BattleUnitUtils makes them: {hero {attributes, heroID, skillGroups, skillPassive},
	// unitDataType, avatarID; enemies also xMin, xMax, y}.
	Battle(std::shared_ptr<const BattleConfig> config, const engine::Value &record);

	enum class Phase { ready, input, fallen, over }; // before START_GAME; the player's turn; all heroes fell; ended
	Phase phase() const { return phase_; }
	bool won() const { return won_; }

	// Carries out one operation; false when it is not allowed now, and then nothing has changed. Either
	// way at least one root is told.
	bool operate(int opType, const engine::Value &opParam);
	std::deque<engine::Value> roots; // told, not yet fetched

	// For whoever plays: the state as the player may see it.
	const std::vector<Unit> &heroes() const { return attackers_; }
	const std::vector<Unit> &enemies() const { return waves_.empty() ? none_ : waves_[wave_ ? wave_ - 1 : 0]; }
	const GemBoard &board() const { return board_; }
	bool canCast(const Unit &hero) const;
	// Those for whom a thing that was brought along would change anything now: it can be used on them and on nobody else.
	std::vector<const Unit *> targetsOfItem(int itemID) const;
	int round() const { return round_; }
	int wave() const { return wave_; }
	int64_t randomTimes() const { return rand_.times(); }
	const BattleStats &stats() const { return stats_; }
	static int rules(); // their version, raised whenever the same operations could end otherwise

private:
	// What one use of a skill, item, buff or gem carries from its first effect to its last.
	struct Cast {
		Unit *caster = nullptr; // null: the board, an item or the field
		Unit *power = nullptr;  // whose attack counts and whose deed it is; missing: the caster's
		int side = 0;           // whose it is
		Unit *chosen = nullptr; // the target that the player picked
		Unit *cause = nullptr;  // the unit that set a buff off
		int manaType = GenerateManaType::EFFECT;
		bool direct = false; // counts as a hero's own damage
		int skillID = 0;     // the effect row at work
		int share = 10000;   // of what its rows say: more with a hero's better skill
		int64_t damageDone = 0;
		Unit *doer() const { return power ? power : caster; }
	};
	struct Blow {
		int64_t amount = 0;
		bool critical = false, weakPoint = false;
		int restrain = RestrainType::NORMAL;
	};
	struct Targets {
		std::vector<Unit *> units, protects;
		bool taunted = false;
	};

	// flow
	void begin();
	void beginWave();
	void beginRound(int side);
	void enterPassives(ActionNode &parent);
	void endRound(int side);
	void enemiesMove();
	void endPlayerMove(); // the player's round is over: the enemies' one, up to his next
	void settleOutcome(); // after anything that may have felled units: next wave, revive offer or end
	bool sideFallen(int side) const;
	void gameOver(int winner);
	engine::Value figures() const;
	void tell(const ActionNode &root) { roots.push_back(root.value); }
	void step(const ActionNode &root);
	void refuse(int opType, const engine::Value &opParam, const char *why);
	void syncData(ActionNode &parent);
	std::vector<Unit> &team(int side) { return side ? waves_[wave_ - 1] : attackers_; }
	Unit *unit(const engine::Value &reference);
	Unit *unitAt(const engine::Value &place); // {battleSide, index}

	// operations
	bool swapOrUseGem(int opType, const engine::Value &opParam);
	bool useSkill(const engine::Value &opParam);
	bool useItem(const engine::Value &opParam);
	bool isLastRound() const;
	bool rebirth();
	bool changeProperty(const engine::Value &opParam);
	bool changeBuff(const engine::Value &opParam);

	// the board
	void eliminate(); // the step after an accepted move or a match, and all that follow
	void gemAttacks(ActionNode &root, const std::vector<Gem> &burst);
	void gemAttack(ActionNode &root, const Gem &gem, int64_t power, bool haveHero);
	void boardChange(const EffectRow &effect, int side, ActionNode &parent);
	void gemRounds(ActionNode &parent); // gems that count down

	// skills
	void castGroup(Unit &caster, SkillGroup &group, Unit *chosen, ActionNode &parent);
	void runEffects(const SkillEffectList &list, Cast &cast, ActionNode &group);
	void skillAttack(const SkillEffectRow &row, int skillIndex, Cast &cast, ActionNode &parent);
	Targets choose(const TargetRow &row, const Cast &cast);
	void sortTargets(int by, std::vector<Unit *> &units); // TargetRow::Pick; the first ones are meant

	// effects
	void apply(const EffectRow &effect, Cast &cast, Unit &target, ActionNode &hit);
	static bool holds(const EffectRow &effect, const Cast &cast, const Unit &target);
	static bool changes(const EffectRow &effect, const Unit &target);
	bool happens(const EffectRow &effect, const Cast &cast, const Unit &target);
	int64_t amountOf(const EffectRow &effect, const Cast &cast, const Unit &target) const;
	Blow blow(int64_t base, const Cast &cast, int faction, const Unit &target, bool plain);
	int64_t hurt(Unit &target, const Blow &blow, Cast &cast, ActionNode &parent, engine::Value gem = {});
	void cure(Unit &target, int64_t amount, Cast &cast, ActionNode &parent);
	void gainMana(Unit &target, int64_t amount, int type, ActionNode &parent);
	void costMana(Unit &target, int64_t amount, ActionNode &parent);
	void die(Unit &target, Cast &cast, ActionNode &parent);
	void revive(Unit &target, int64_t health, ActionNode &parent);
	void change(Unit &target, int attribute, int64_t delta, ActionNode &parent);
	void set(Unit &target, int attribute, int64_t value, ActionNode &parent);
	void takeForm(Unit &target, const ReincarnationRow &row, int life, ActionNode &parent);
	void leaveForm(Unit &target, ActionNode &parent);
	void swapPlaces(Unit &target, ActionNode &parent);
	void spatter(const EffectRow &effect, Cast &cast, Unit &target, ActionNode &hit);

	// buffs
	void addBuff(Unit &target, const BuffRow &row, const Unit *caster, int life, ActionNode &parent, int share = 10000);
	void removeBuff(Unit &target, size_t index, ActionNode &parent);
	static void tellBuff(int kind, const Unit &target, const Buff &buff, ActionNode &parent); // how it is now
	void removeFallenBuffs(Unit &target, ActionNode &parent);
	void ageBuffs(int side, ActionNode &parent);
	void trigger(int on, Unit &owner, Unit *cause, ActionNode &parent);
	int weakColumnOf(const Unit &target);
	void moveWeakPoints(int side, ActionNode &parent);

	// fields and followers
	struct Field {
		const FieldSkillRow *row = nullptr;
		int loopRound = 2, leftRound = 2, triggerTimes = 0;
	};
	void enterFields(ActionNode &parent);
	void fieldRound(ActionNode &parent);
	static void tellRounds(const Field &field, ActionNode &parent);
	void createFollowers(Unit &owner, const EffectRow &effect, const Cast &cast, ActionNode &parent);
	int64_t followersTake(Unit &owner, int64_t damage, ActionNode &parent);
	void followersAttack(Unit &owner, ActionNode &parent);

	std::shared_ptr<const BattleConfig> config_;
	const Formula &formula_;
	engine::Value record_;
	NRand rand_;
	GemBoard board_;
	std::vector<Unit> attackers_;
	std::vector<std::vector<Unit>> waves_; // enemies; all made at the start and kept, since buffs name their casters
	std::vector<Unit> none_;
	std::vector<Field> fields_;
	struct Item {
		int id = 0, num = 0, skill = 0;
	};
	std::vector<Item> items_;
	const Item *carried(int itemID) const;
	BattleStats stats_;
	engine::Value commandList_ = engine::Value::list();
	Phase phase_ = Phase::ready;
	int wave_ = 0, round_ = 0, roundSide_ = 0, roundLimit_ = 0, roundEnds_ = 0, rebirthTimes_ = 0;
	int depth_ = 0;             // of effects that set off effects
	bool boardStirred_ = false; // an effect changed the board, which may match now
	int stirs_ = 0;             // how often since the last operation
	bool usedGmCommand_ = false, won_ = false;
};

// value x share, in ten-thousandths; both may be as large as the rules let them grow
inline int64_t shareOf(int64_t value, int64_t tenThousandths)
{
	return value / 10000 * tenThousandths + value % 10000 * tenThousandths / 10000;
}
int restrainOf(int faction, int other); // RestrainType of a hit by one element on another

} // namespace battle
