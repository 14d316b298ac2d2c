#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/battleView/BattleDef.h"
#include "app/game/battleView/skills/SkillAction.h"
#include "engine/base/Claim.h"
#include "engine/node/View.h"

namespace game {

class BattleView;

// Base of what plays the nodes of an action tree, a class for each kind of node, in a file of its name:
//
//	class BattleActionHeroCostMana : public BattleAction {
//		void play() override { ... }
//	};
//	const BattleActionClass<BattleActionHeroCostMana> battleActionHeroCostManaEntry{"BattleActionHeroCostMana"};
//
// It shows its own node, then plays the node's children in one of three orders, and ends when all that it started has
// ended; so a whole tree plays by itself. A kind overrides only what it changes: play() for what happens at once, or
// tabBattleActionDetail() for what takes time. Nothing is decided here: every number comes with the node.
class BattleAction : public vandoContext {
public:
	GAME_STEP_TABLE(BattleAction, nullptr, s1, s2, s4)
	const char *className() const override { return name_.c_str(); }

	// What plays this node, with the presentation that it belongs to, if any. A kind without a class yet only plays its children.
	static Tab of(const Value &actionData, const ViewRef<BattleView> &battleView, const Ref<SkillAction> &skill = nullptr);

	using Make = BattleAction *(*)();
	static std::map<std::string, Make, std::less<>> &all(); // by class name; filled before main(), never changed after

protected:
	virtual void setupSubPerformOrder() {} // sets the two below; may read and sort the children
	int subPerformOrderType = BattleDef::PerformOrderType::PARALLEL;
	double subPerform_seqDelay = 0; // between the starts of two children

	virtual void play() {}
	virtual Flow<> tabBattleActionDetail(Context &c); // the kind's own part, before its children; calls play()
	virtual Flow<> tabBattleAction(Context &c);       // detail, then children
	virtual Flow<> tabAction(Context &c);             // all of it
	virtual Tab tabSubAction(const Value &child, int /*index*/) { return of(child, battleView); }

	Call callDetail(Context &c);           // await it. What it does before it waits is measured for developers
	const char *zoneName = "BattleAction"; // for a kind that shows its part elsewhere: Zone zone(zoneName)

	Tab tabSubActions_Sequence(const Value &children);
	Tab tabSubActions_Parallel(const Value &children);
	Tab tabSubActions_SeqDelay(const Value &children, double delay);

	// For one frame, any feature may answer MESSAGE_BATTLE_BA_START_word with MESSAGE_BATTLE_BA_APPENDTAB_word
	// {tab}, a packed Tab, which is played before the action goes on.
	Tab tabInsertion(const std::string &word, Value record = Value::table());

	Value actionData, actParam; // the node's own records: flags may be written into them
	ViewRef<BattleView> battleView;
	Ref<SkillAction> skill;

private:
	void s1();
	void s2();
	void s4();
	std::string name_;
};

template <class T> struct BattleActionClass {
	explicit BattleActionClass(std::string name, Place place = Place::current())
	{
		claim("battle action", name, place);
		BattleAction::all().emplace(std::move(name), []() -> BattleAction * { return new T(); });
	}
};

} // namespace game
