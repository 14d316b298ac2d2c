/*
 * Runs a battle from its record to the final report. operate() holds each operation against the
 * phase and hands it to a handler, which checks first, then writes the operation to commandList_,
 * changes units and board, and tells action trees. A gem move goes on through eliminate() and
 * endPlayerMove(), which close the heroes' round, play the enemies' one and open the next; skills,
 * items and GM changes leave the round open. settleOutcome() then turns fallen sides into the next
 * wave, a revival offer or the end. wave_ counts from 1 and team(1) reads waves_[wave_ - 1], so
 * nothing may ask for the enemies' team before the first wave has begun.
 */
#include "battle/Battle.h"

using engine::Value;

namespace battle {

static constexpr int rulesVersion = 3; // told in the report; raised whenever the same operations could end otherwise

Battle::Battle(std::shared_ptr<const BattleConfig> config, const Value &record)
	: config_(std::move(config)), formula_(config_->formula(record["formulaBattleType"].toInt())), record_(record.clone())
{
	rand_.SetSeed(static_cast<uint64_t>(record["randSeed"].toWhole()));
	roundLimit_ = std::max(0, record["roundLimit"].toInt());
	// Units are numbered from 1 in the order of the list. unit() and endRound() take that number
	// less one as an index, so a team may not be reordered or lose members later.
	auto makeTeam = [&](const Value &units, int side) {
		std::vector<Unit> made;
		for (const Value &unit : units.items())
			made.emplace_back(unit, *config_, side, static_cast<int>(made.size()) + 1);
		return made;
	};
	attackers_ = makeTeam(record["attacker"]["teamConfig"].at(1), 0);
	for (const Value &wave : record["defender"]["teamConfig"].items())
		waves_.push_back(makeTeam(wave, 1));
	// When there are fewer counters than skill groups, the last counter serves for the rest: {2,
	// 3} for four groups gives 2, 3, 3, 3. Without any, the groups keep what they were made with.
	if (const Value &counters = record["cdCounterInit"]; !counters.empty())
		for (auto &wave : waves_)
			for (Unit &unit : wave)
				for (size_t i = 0; i < unit.skillGroups.size(); i++)
					unit.skillGroups[i].cdCounter = counters.at(std::min(i + 1, counters.size())).toInt();
	// An item without a number counts as one, a negative number as none; without a skill of its
	// own it gets the one that the configuration names for it.
	for (const Value &item : record["attacker"]["itemInfos"].items())
		items_.push_back({item["itemID"].toInt(), std::max(0, item["num"].toInt(1)),
						  item["itemSkillID"].toInt(config_->skillOfItem(item["itemID"].toInt()))});
	tell(ActionNode(ActionEnum::GAME_BEGIN));
}

bool Battle::operate(int opType, const Value &opParam)
{
	bool accepted = false;
	stirs_ = 0;
	switch (opType) {
	case OpType::START_GAME:
		// An accepted start leaves Phase::ready through beginWave(), so a second one is refused.
		// Without heroes or waves there would be nobody to make teams of.
		if ((accepted = phase_ == Phase::ready && !attackers_.empty() && !waves_.empty()))
			begin();
		break;
	case OpType::SWAP_GEM:
	case OpType::USE_GEM: accepted = swapOrUseGem(opType, opParam); break;
	case OpType::USE_SKILL: accepted = phase_ == Phase::input && useSkill(opParam); break;
	case OpType::USE_ITEM: accepted = phase_ == Phase::input && useItem(opParam); break;
	case OpType::GM_PROP_CHANGE: accepted = phase_ == Phase::input && changeProperty(opParam); break;
	case OpType::GM_BUFF_CHANGE: accepted = phase_ == Phase::input && changeBuff(opParam); break;
	case OpType::REBIRTH: accepted = phase_ == Phase::fallen && rebirth(); break;
	case OpType::FLEE:
	case OpType::OVER:
		// Giving up counts as a victory of the enemies, and is possible also while a revival is on
		// offer.
		if ((accepted = phase_ == Phase::input || phase_ == Phase::fallen))
			gameOver(1);
		break;
	default: break; // matches go on by themselves here, and enemies decide for themselves
	}
	// Gem moves are left out, since swapOrUseGem() has told its own refusal; a second root would
	// answer the same operation twice.
	if (!accepted && opType != OpType::SWAP_GEM && opType != OpType::USE_GEM)
		refuse(opType, opParam, phase_ == Phase::over ? "the battle is over" : "not allowed now");
	return accepted;
}

// A refused move is answered by an elimination without a boom list, everything else by this.
void Battle::refuse(int opType, const Value &opParam, const char *why)
{
	ActionNode root(ActionEnum::DATA_SYNC_AFTER_MOVE, Value::table({{"refused", true}, {"opType", opType}, {"reason", why}}));
	if (opParam.isTable() && opParam["caster"].isTable())
		root.param.set("caster", opParam["caster"].clone());
	if (opType == OpType::USE_ITEM)
		root.param.set("itemID", opParam["itemID"].toWhole());
	tell(root);
}

static void record(Value &commandList, int opType, const Value &opParam)
{
	commandList.push(Value::table({{"opType", opType}, {"opParam", opParam ? opParam.clone() : Value::table()}}));
}

// --- waves and rounds

// Tells a root and, when an effect in it made gems match, what they do.
void Battle::step(const ActionNode &root)
{
	tell(root);
	if (boardStirred_)
		eliminate();
}

void Battle::begin()
{
	record(commandList_, OpType::START_GAME, {});
	// Heroes counted by element, which is also the place in the list, from 1: two heroes of
	// element 3 and one of element 5 make {0, 0, 2, 0, 1, 0}. Other elements aren't counted.
	Value heroNum = Value::list({0, 0, 0, 0, 0, 0});
	for (const Unit &hero : attackers_)
		if (int faction = hero.faction(); faction >= 1 && faction <= 6)
			heroNum.set(faction, heroNum.at(faction).toInt() + 1);
	// The board gets the battle's own generator, the one whose draws gameOver() reports as
	// randomTimes. One more or one fewer draw shifts whatever is drawn after it.
	board_.init({.eliminateWeightCfg = record_["eliminateWeightCfg"],
				 .initWeightCfg = record_["initWeightCfg"],
				 .heroNumList = heroNum,
				 .gemSpawnList = record_["gemSpawnList"],
				 .boardData = record_["boardData"],
				 .gemKindCfgs = config_->gemKindCfgs(),
				 .nRand = &rand_});
	beginWave();
}

void Battle::beginWave()
{
	// Must come before everything else here, because team(1) means the wave that wave_ points to.
	// round_ starts at 0 since beginRound(0) raises it to 1.
	wave_++;
	round_ = 0;
	phase_ = Phase::input;
	ActionNode begin(ActionEnum::BATTLE_BEGIN, Value::table({{"battleCount", wave_}}));
	enterFields(begin);
	tell(begin);
	for (int side : {0, 1}) {
		Value units = Value::list();
		for (const Unit &unit : team(side))
			units.push(unit.teamRecord());
		tell(ActionNode(ActionEnum::TEAM_ENTER,
						Value::table({{"battleCount", wave_}, {"battleSide", sideName(side)}, {"teamConfig", units}})));
	}
	tell(ActionNode(ActionEnum::GEM_BOARD, board_.refused()));
	beginRound(0);
}

void Battle::beginRound(int side)
{
	roundSide_ = side;
	// The enemies' round shares the number of the heroes' round before it. round_ starts anew with
	// each wave, totalRound runs on through the battle.
	if (side == 0) {
		round_++;
		stats_.totalRound++;
	}
	ActionNode root(ActionEnum::ROUND_BEGIN, Value::table({{"round", round_}, {"battleSide", sideName(side)}}));
	if (side == 0 && round_ == 1)
		enterPassives(root);
	for (Unit &unit : team(side)) {
		unit.weakHits = 0;
		// Only living enemies go further: here their cooldowns fall by one, not below 0, and they
		// gain a share of their full mana for the new round.
		if (unit.dead || side == 0)
			continue;
		for (SkillGroup &group : unit.skillGroups)
			group.cdCounter = std::max(0, group.cdCounter - 1);
		root.add(ActionEnum::ROUND_BEGIN_SKILL_GROUP_CD,
				 Value::table({{"target", unit.reference()}, {"counters", unit.counters()}}));
		gainMana(unit, shareOf(unit.manaMax(), formula_.manaPerRound), GenerateManaType::ROUND, root);
	}
	if (side == 0) {
		for (Unit &enemy : team(1))
			enemy.weakHits = 0;
		moveWeakPoints(1, root);
		// Asks for totalRound, not round_: the fields pause only in the very first round of the
		// battle, not in the first one of a later wave.
		if (stats_.totalRound > 1)
			fieldRound(root);
	}
	for (Unit &unit : team(side))
		trigger(BuffRow::roundBegin, unit, nullptr, root);
	step(root);
	// After the enemies' opening nothing is settled here, because endPlayerMove() still has to
	// close their round and settles then.
	if (side == 0)
		settleOutcome();
}

// Passive buffs lie on the units from the start: the heroes' from the first wave on, but what they put on
// their enemies anew in each.
void Battle::enterPassives(ActionNode &parent)
{
	for (int side : {0, 1})
		for (Unit &unit : team(side)) {
			if (unit.dead)
				continue;
			// Gives the buffs to one unit if "only" is set, otherwise to the whole list. Whoever
			// can't be reached is passed over, and so is an id without a row.
			auto give = [&](const std::vector<int> &buffs, std::vector<Unit> &units, const Unit *only) {
				for (int id : buffs)
					if (const BuffRow *row = config_->buff(id))
						for (Unit &other : units)
							if ((!only || only == &other) && other.reachable())
								addBuff(other, *row, &unit, 0, parent);
			};
			for (int id : unit.passives)
				if (const SkillPassiveRow *row = config_->skillPassive(id)) {
					// Enemies are new in each wave, but the heroes are the same units throughout:
					// from the second wave on their own passives would be put on them twice.
					if (side == 1 || wave_ == 1) {
						give(row->buffs, team(side), &unit);
						give(row->teamBuffs, team(side), nullptr);
					}
					give(row->enemyBuffs, team(1 - side), nullptr);
				}
		}
	// A second pass, so that whatever is set off by entering finds the passive buffs of both sides
	// already in place.
	for (int side : {0, 1})
		for (Unit &unit : team(side))
			trigger(BuffRow::enter, unit, nullptr, parent);
}

void Battle::endRound(int side)
{
	ActionNode root(ActionEnum::ROUND_END, Value::table({{"round", round_}, {"battleSide", sideName(side)}}));
	// With one side down the round is still closed, counted and told, only nothing more happens in
	// it.
	if (!sideFallen(0) && !sideFallen(1)) {
		// Noted before anything at the end of the round can fell a unit. Who had 0 then and has 2
		// afterwards is raised to 3; who already had some keeps his number.
		std::vector<int> ghosts;
		for (const Unit &unit : team(side))
			ghosts.push_back(unit.ghostRounds);
		// Followers of the heroes strike here, at the end of the round; those of an enemy strike
		// in enemiesMove(), right after his own skill.
		if (side == 0)
			for (Unit &hero : attackers_)
				followersAttack(hero, root);
		for (Unit &unit : team(side))
			trigger(BuffRow::roundEnd, unit, nullptr, root);
		for (Unit &unit : team(side)) // who falls at the end of a round has all of his still before him
			unit.ghostRounds += unit.ghostRounds && !ghosts[static_cast<size_t>(unit.uniqueID) - 1];
		ageBuffs(side, root);
		if (side == 0)
			gemRounds(root);
	}
	// Counts the rounds of each side, through all waves, and this is what roundLimit_ is compared
	// with: a limit of 3 allows heroes, enemies and heroes again.
	roundEnds_++;
	// -1 stands for "between rounds". settleOutcome() and rebirth() read it so as not to end the
	// same round twice.
	roundSide_ = -1;
	step(root);
}

bool Battle::sideFallen(int side) const
{
	// A team without units counts as fallen.
	for (const Unit &unit : side ? waves_[wave_ - 1] : attackers_)
		if (!unit.dead)
			return false;
	return true;
}

void Battle::enemiesMove()
{
	ActionNode move(ActionEnum::CHARACTER_MOVE, Value::table({{"round", round_}, {"battleSide", sideName(1)}}));
	for (Unit &enemy : team(1)) {
		// Asked again for each enemy, since the one before him may have felled the last hero.
		if (enemy.dead || sideFallen(0))
			continue;
		// Being stunned costs the whole turn, the followers' attack included, and is over with it.
		if (enemy.stunned) {
			enemy.stunned = false;
			continue;
		}
		if (SkillGroup *group = enemy.nextSkillGroup())
			castGroup(enemy, *group, nullptr, move);
		// His own skill may have cost the enemy his life, or ended the heroes'; then his followers
		// stay still.
		if (!enemy.dead && !sideFallen(0))
			followersAttack(enemy, move);
	}
	for (const Unit &enemy : team(1))
		if (!enemy.dead)
			move.add(ActionEnum::SKILL_GROUP_CD_SYNC,
					 Value::table({{"target", enemy.reference()}, {"counters", enemy.counters()}}));
	syncData(move);
	step(move);
}

void Battle::endPlayerMove()
{
	// each step may fell one side or the other; then the rest of the round is left out
	auto goesOn = [&] { return phase_ == Phase::input && !sideFallen(0) && !sideFallen(1); };
	endRound(0);
	if (goesOn() && !(roundLimit_ && roundEnds_ >= roundLimit_)) {
		beginRound(1);
		if (goesOn())
			enemiesMove();
		// Without asking goesOn(): a round that was begun has to be closed, whoever fell in it.
		endRound(1);
	}
	// totalRound counts the heroes' rounds only, so with a maxRound of 30 the enemies still answer
	// the 30th, and no 31st begins.
	if (goesOn() && !(roundLimit_ && roundEnds_ >= roundLimit_) && stats_.totalRound < formula_.maxRound)
		beginRound(0);
	else
		settleOutcome();
}

void Battle::settleOutcome()
{
	// Once the heroes have fallen or the battle is over there is nothing left to decide.
	if (phase_ != Phase::input)
		return;
	// The enemies are looked at first, so if both sides are down the wave is won. In the last wave
	// that wins the battle; otherwise the next one begins, and the settling at the end of its
	// beginRound(0) finds the heroes still down.
	if (sideFallen(1)) {
		// A skill or an item can win in the middle of a round, which must end before the wave
		// does. After a gem move endPlayerMove() has already closed it.
		if (roundSide_ >= 0)
			endRound(roundSide_);
		tell(ActionNode(ActionEnum::BATTLE_END, Value::table({{"battleCount", wave_}})));
		if (wave_ < static_cast<int>(waves_.size()))
			beginWave();
		else
			gameOver(0);
	} else if (sideFallen(0)) {
		phase_ = Phase::fallen;
		tell(ActionNode(ActionEnum::REBIRTH_CHECK,
						Value::table({{"rebirthTimes", rebirthTimes_}, {"isLastRound", isLastRound()}})));
	} else if (roundSide_ < 0) { // between rounds with both sides standing: a limit was reached
		gameOver(1);
	}
}

// This round ends with a revival: is there another one to fight on in?
bool Battle::isLastRound() const
{
	// A round still open counts as ended, because rebirth() closes it before the next: with a
	// limit of 4 and 3 ends so far, an open round is the last one. A limit of 0 is none.
	return (roundLimit_ && roundEnds_ + (roundSide_ >= 0) >= roundLimit_) || stats_.totalRound >= formula_.maxRound;
}

bool Battle::rebirth()
{
	if (isLastRound())
		return false;
	record(commandList_, OpType::REBIRTH, {});
	ActionNode root(ActionEnum::REBIRTH, Value::table({{"rebirthTimes", ++rebirthTimes_}}));
	for (Unit &hero : attackers_)
		revive(hero, hero.healthMax(), root);
	step(root);
	// Has to be set before beginRound(0), whose settleOutcome() does nothing in any other phase.
	// The enemies get no round in between: the open one is closed and the heroes begin anew.
	phase_ = Phase::input;
	if (roundSide_ >= 0)
		endRound(roundSide_);
	beginRound(0);
	return true;
}

// How well it went, for those who reward more than a victory.
Value Battle::figures() const
{
	// Ratios are in ten-thousandths. Enemies of all waves count, also those not reached yet: 3
	// fallen of 8 make 3750. The 1 below the line keeps an empty side from dividing by zero.
	int64_t enemies = 0, fallen = 0, health = 0, healthMax = 0;
	for (const std::vector<Unit> &wave : waves_)
		for (const Unit &enemy : wave) {
			enemies++;
			fallen += enemy.dead;
		}
	for (const Unit &hero : attackers_) {
		health += hero.health();
		healthMax += hero.healthMax();
	}
	return Value::table({{"wave", wave_},
						 {"round", round_},
						 {"rebirthTimes", rebirthTimes_},
						 {"enemyRatio", fallen * 10000 / std::max<int64_t>(1, enemies)},
						 {"healthRatio", health * 10000 / std::max<int64_t>(1, healthMax)},
						 {"comboNum", stats_.highestCombo()},
						 {"specialNum", stats_.specialsUsed()}});
}

int Battle::rules()
{
	return rulesVersion;
}

void Battle::gameOver(int winner)
{
	// No way leads out of this phase, so operate() refuses whatever comes after it.
	phase_ = Phase::over;
	won_ = winner == 0;
	Value left = Value::table();
	for (const Unit &enemy : enemies())
		left.set(std::to_string(enemy.uniqueID), enemy.health());
	Value bigData = figures();
	tell(ActionNode(ActionEnum::GAME_OVER, Value::table({{"winnerSide", sideName(winner)},
														 {"recordData", stats_.recordData(attackers_, waves_)},
														 {"commandList", commandList_.clone()},
														 {"killData", stats_.killData()},
														 {"bigData", bigData},
														 {"version", rulesVersion},
														 {"bUseGmCom", usedGmCommand_},
														 {"defLeftHp", left},
														 {"spGemData", stats_.spGemData()},
														 {"randomTimes", rand_.times()}})));
}

// What the units have left, for whoever keeps books beside the trees.
void Battle::syncData(ActionNode &parent)
{
	Value param = Value::table();
	for (int side : {0, 1}) {
		Value list = Value::list();
		for (const Unit &unit : team(side))
			list.push(
				Value::table({{"uniqueID", unit.uniqueID}, {"healthCurrent", unit.health()}, {"manaCurrent", unit.mana()}}));
		param.set(sideName(side), list);
	}
	parent.add(ActionEnum::DATA_SYNC_AFTER_MOVE, param);
}

// --- operations

Unit *Battle::unit(const Value &reference)
{
	int side = sideNumber(reference["battleSide"]), id = reference["uniqueID"].toInt();
	// Before the first wave there is no enemy team to look into. A fallen unit is found like any
	// other, so callers have to ask for that themselves.
	if (side < 0 || !wave_ || id < 1 || id > static_cast<int>(team(side).size()))
		return nullptr;
	return &team(side)[id - 1];
}

Unit *Battle::unitAt(const Value &place)
{
	int side = sideNumber(place["battleSide"]);
	if (side >= 0 && wave_)
		for (Unit &unit : team(side))
			if (unit.index == place["index"].toInt())
				return &unit;
	return nullptr;
}

bool Battle::swapOrUseGem(int opType, const Value &opParam)
{
	auto gemAt = [&](const char *name) { return board_.getGemByRC(opParam[name]["row"].toInt(), opParam[name]["col"].toInt()); };
	// The phase is asked first, so that the board isn't touched out of turn. Once the board
	// accepts, it has changed already, and from there on nothing may refuse.
	bool accepted =
		phase_ == Phase::input &&
		(opType == OpType::SWAP_GEM ? board_.exchangeGem(gemAt("curGem"), gemAt("targetGem")) : board_.useGem(gemAt("curGem")));
	if (!accepted) {
		// Before the first wave the board isn't set up, so the answer is empty.
		tell(ActionNode(ActionEnum::ELIMINATE_ATTACK, wave_ ? board_.refused() : Value::table()));
		return false;
	}
	record(commandList_, opType, opParam);
	for (Unit &hero : attackers_)
		hero.hasCast = false;
	eliminate();
	endPlayerMove();
	return true;
}

bool Battle::canCast(const Unit &hero) const
{
	if (phase_ != Phase::input || hero.dead || hero.mana() < hero.manaMax() || hero.is(Attribute::UN_SKILL) ||
		hero.is(Attribute::IN_CONFUSION))
		return false;
	return const_cast<Unit &>(hero).activeSkill() != nullptr;
}

bool Battle::useSkill(const Value &opParam)
{
	Unit *caster = unit(opParam["caster"]);
	// canCast() also makes sure that there is an active skill, which is why it is used further
	// down without another check.
	if (!caster || caster->side != 0 || !canCast(*caster))
		return false;
	record(commandList_, OpType::USE_SKILL, opParam);
	// an enemy that fell meanwhile is no reason to refuse: the skill finds another
	Unit *chosen = unit(opParam["target"]);
	ActionNode move(ActionEnum::CHARACTER_MOVE, Value::table({{"round", round_}, {"battleSide", sideName(0)}}));
	caster->hasCast = true;
	castGroup(*caster, *caster->activeSkill(), chosen, move);
	step(move);
	settleOutcome();
	return true;
}

// Whether it makes any difference to a unit now. Nobody heals the healthy, nor who can't be healed.
bool Battle::changes(const EffectRow &effect, const Unit &target)
{
	using E = EffectTypeEnum;
	// A share of -10000 takes away the full 100 percent, so nothing would arrive even without a
	// ban.
	auto isOpen = [&](int ban, int share) { return !target.is(ban) && target.attributes[share] > -10000; };
	bool canHeal = target.health() < target.healthMax() && isOpen(Attribute::UN_CURE, Attribute::CURED_PERCENT);
	// A good effect takes what isn't a debuff, any other takes debuffs. Passive buffs stay where
	// they are.
	auto isTaken = [&](const Buff &buff) { return !buff.row->passive && buff.row->debuff != effect.good; };
	switch (effect.type) {
	case E::CURE:
	case E::DIRECT_CURE: return canHeal;
	// A negative value costs health, which makes a difference even to the healthy.
	case E::HP_PER_CHANGE: return effect.value < 0 || canHeal;
	case E::INCREASE_MANA:
	case E::DIRECT_MANA: return target.mana() < target.manaMax() && isOpen(Attribute::UN_MANA, Attribute::MANA_SPEED);
	case E::DECREASE_MANA: return target.mana() > 0;
	case E::REVIVAL: return target.dead;
	case E::DISPERSE:
	case E::STEAL_BUFF: return std::ranges::any_of(target.buffs, isTaken);
	default: return true;
	}
}

const Battle::Item *Battle::carried(int itemID) const
{
	auto item = std::ranges::find_if(items_, [&](const Item &i) { return i.id == itemID && i.num > 0; });
	return item == items_.end() ? nullptr : &*item;
}

std::vector<const Unit *> Battle::targetsOfItem(int itemID) const
{
	std::vector<const Unit *> found;
	const Item *item = carried(itemID);
	const ItemSkillRow *skill = item ? config_->itemSkill(item->skill) : nullptr;
	if (phase_ != Phase::input || !skill)
		return found;
	auto taunts = [](const Unit &unit) { return unit.reachable() && unit.is(Attribute::TAUNT_STATUS); };
	auto helps = [&](const TargetRow &target, const std::vector<EffectRow> &effects, const Unit &unit) {
		// What is meant for the fallen needs a dead unit, everything else one that can be reached.
		if (target.pick == TargetRow::fallen ? !unit.dead : !unit.reachable())
			return false;
		if (target.side == TargetRow::board) // whoever is chosen
			return true;
		if (target.side != (unit.side ? TargetRow::enemy : TargetRow::own) ||
			(target.faction && target.faction != unit.faction()))
			return false;
		if (unit.side && target.pick != TargetRow::all && !taunts(unit) && std::ranges::any_of(enemies(), taunts))
			return false; // it would strike the one who protects him
		// One effect that would do something is enough. The empty Cast means that conditions are
		// tested without a caster.
		return std::ranges::any_of(effects, [&](auto &effect) { return holds(effect, {}, unit) && changes(effect, unit); });
	};
	for (int side : {0, 1})
		if (!skill->targetParam || skill->targetParam == (side ? HeroTargetType::DEFENDER : HeroTargetType::ATTACKER))
			for (const Unit &unit : side ? enemies() : attackers_)
				if (std::ranges::any_of(skill->skillEffect, [&](auto &use) {
						const SkillEffectRow *row = config_->skillEffect(use.first);
						return row && helps(row->target, row->effects, unit);
					}))
					found.push_back(&unit);
	return found;
}

// Where it would do nothing it is refused, and isn't used up.
bool Battle::useItem(const Value &opParam)
{
	int itemID = opParam["itemID"].toInt();
	std::vector<const Unit *> targets = targetsOfItem(itemID);
	// A target in the list proves that the item is carried and has a skill row; the lines below
	// rely on both.
	if (targets.empty())
		return false;
	Unit *chosen = nullptr;
	if (const Value &target = opParam["target"]; target.has("uniqueID")) {
		int side = target["targetParam"].toInt() == HeroTargetType::DEFENDER;
		chosen = unit(Value::table({{"battleSide", sideName(side)}, {"uniqueID", target["uniqueID"]}}));
		// A reference to nobody gives null, which isn't in the list either, so it is refused here
		// too.
		if (std::ranges::find(targets, chosen) == targets.end())
			return false;
	} else { // the hero who needs it most, or the enemy in front
		auto order = [](const Unit *unit) { return unit->side ? unit->y : unit->healthShare(); };
		chosen = const_cast<Unit *>(*std::ranges::min_element(targets, {}, order));
	}
	// Written down only now that nothing can refuse any more, since commandList_ holds accepted
	// operations only.
	record(commandList_, OpType::USE_ITEM, opParam);
	Item &item = const_cast<Item &>(*carried(itemID));
	item.num--;
	stats_.items[item.id]++;
	ActionNode root(ActionEnum::USE_ITEM, Value::table({{"itemID", item.id}}));
	ActionNode group = root.add(ActionEnum::ITEM_SKILL_GROUP, Value::table({{"itemSkillID", item.skill}, {"itemID", item.id}}));
	Cast cast{.side = 0, .chosen = chosen, .manaType = GenerateManaType::BE_USED_ITEM};
	runEffects(config_->itemSkill(item.skill)->skillEffect, cast, group);
	step(root);
	settleOutcome();
	return true;
}

// {battleSide, index, attrKey, attrValue}
bool Battle::changeProperty(const Value &opParam)
{
	Unit *target = unitAt(opParam);
	int attribute = Attribute::fromKey(opParam["attrKey"].text());
	if (!target || target->dead || target->ghostRounds || attribute == Attribute::COUNT || !opParam["attrValue"].isNumber())
		return false;
	record(commandList_, OpType::GM_PROP_CHANGE, opParam);
	usedGmCommand_ = true;
	target->hasCast = false;
	ActionNode root(ActionEnum::GM_PROPERTY_CHANGE, opParam.clone());
	// The status is a count of causes, so the size of the value doesn't matter: 5 adds one, 0 or
	// less takes one away.
	if (int64_t value = opParam["attrValue"].toWhole(); attribute == Attribute::TAUNT_STATUS) // one cause more or less
		change(*target, attribute, value > 0 ? 1 : -1, root);
	else
		set(*target, attribute, value, root);
	step(root);
	settleOutcome();
	return true;
}

// {battleSide, index, changeType: 1 add, 2 delete, 3 set its life, buffID, life}
bool Battle::changeBuff(const Value &opParam)
{
	Unit *target = unitAt(opParam);
	const BuffRow *row = config_->buff(opParam["buffID"].toInt());
	int type = opParam["changeType"].toInt(), life = std::clamp(opParam["life"].toInt(), 0, 999);
	if (!target || !target->reachable() || !row || type < 1 || type > 3)
		return false;
	// Finds the first buff of this row, and is asked anew at each use rather than keeping an
	// iterator.
	auto lies = [&] {
		return std::find_if(target->buffs.begin(), target->buffs.end(), [&](const Buff &buff) { return buff.row == row; });
	};
	// Deleting and setting need a buff that is there; this check is what lets both branches below
	// use lies() without asking again.
	if (type != 1 && lies() == target->buffs.end())
		return false;
	record(commandList_, OpType::GM_BUFF_CHANGE, opParam);
	usedGmCommand_ = true;
	ActionNode root(ActionEnum::GM_BUFF_CHANGE, opParam.clone());
	if (type == 1) {
		addBuff(*target, *row, nullptr, life, root);
	} else if (type == 2) {
		removeBuff(*target, lies() - target->buffs.begin(), root);
	} else {
		Buff &buff = *lies();
		// At least one round stays: a life of 0 becomes 1 here, and 2000 was cut to 999 above.
		// Deleting is a change type of its own.
		buff.lifeCurrent = std::max(1, life);
		root.add(ActionEnum::BUFF_LIFE_UPDATE, Value::table({{"target", target->reference()},
															 {"buffID", row->id},
															 {"lifeCurrent", buff.lifeCurrent},
															 {"lifeCfg", buff.lifeCfg}}));
	}
	step(root);
	settleOutcome();
	return true;
}

} // namespace battle
