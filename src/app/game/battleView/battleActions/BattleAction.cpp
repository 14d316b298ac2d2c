/*
 * Turns a node of an action tree into a running tab. of() picks the class by the node's actType;
 * the steps then mark the node as playing, run its own detail, run its subActions in the chosen
 * order and mark it as played. Children go through tabSubAction(), so each order differs only in
 * when it starts them. tabInsertion() lets listeners put a tab of their own into the flow.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/gameMessageManager.h"
#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/skills/SkillAction.h"
#include "engine/base/Log.h"
#include "engine/base/Zones.h"

namespace game {

using BattleDef::PerformOrderType;

std::map<std::string, BattleAction::Make, std::less<>> &BattleAction::all()
{
	// Created on first use, so classes can be entered even while other globals are still being
	// constructed.
	static std::map<std::string, Make, std::less<>> classes;
	return classes;
}

Tab BattleAction::of(const Value &actionData, const ViewRef<BattleView> &battleView, const Ref<SkillAction> &skill)
{
	auto row = BattleDef::ActTypeConfig(actionData["actType"].toInt());
	std::string name = row ? row->name : "BattleAction";
	// A type without a class falls back to the plain BattleAction, so its children are still
	// played.
	auto found = all().find(name);
	if (found == all().end())
		reportOnce("battle action " + name, "nobody plays " + name + " yet");
	// Points at the key inside the static map or at a literal; a pointer into the local name would
	// not outlive this call.
	const char *zone = found == all().end() ? "BattleAction" : found->first.c_str();
	auto make = found == all().end() ? []() -> BattleAction * { return new BattleAction(); } : found->second;
	// The shared_ptr has no owner and merely points at the step table, so nothing is deleted with
	// the tab. The lambda makes a new action each time it is called.
	return Tab(std::shared_ptr<const StepTable>(std::shared_ptr<void>(), &stepTable()), [=]() -> vandoContext * {
		BattleAction *action = make();
		action->name_ = name;
		action->zoneName = zone;
		action->actionData = actionData;
		action->actParam = actionData["actParam"];
		action->battleView = battleView;
		action->skill = skill;
		return action;
	});
}

void BattleAction::s1()
{
	// Both flags are set here and reversed in s4, after tabAction() has ended.
	actionData.set("isPlaying", true);
	actionData.set("isPlayed", false);
	setupSubPerformOrder();
}

void BattleAction::s2()
{
	call("s3", flow(this, &BattleAction::tabAction));
}

void BattleAction::s4()
{
	actionData.set("isPlaying", false);
	actionData.set("isPlayed", true);
}

static void tellStep(const std::string &name, const char *step, const Value &node)
{
	BattleLogs::tell([&] { return name + ":" + step + " " + std::string(battle::ActionEnum::name(node["actType"].toInt())); });
}

Flow<> BattleAction::tabAction(Context &c)
{
	tellStep(name_, "tabAction s1", actionData);
	co_await c.call("s2", flow(this, &BattleAction::tabBattleAction));
}

Flow<> BattleAction::tabBattleAction(Context &c)
{
	tellStep(name_, "tabBattleAction s1", actionData);
	co_await callDetail(c);
	tellStep(name_, "tabBattleAction s3", actionData);
	Value children = actionData["subActions"]; // read now: the detail may have changed them
	switch (subPerformOrderType) {
	case PerformOrderType::SEQUENCE: co_await c.call("subs_seq", tabSubActions_Sequence(children)); break;
	case PerformOrderType::SEQUENCE_DELAY:
		co_await c.call("subs_seqdelay", tabSubActions_SeqDelay(children, subPerform_seqDelay));
		break;
	default: co_await c.call("subs_para", tabSubActions_Parallel(children));
	}
}

Flow<> BattleAction::tabBattleActionDetail(Context &)
{
	// The flow ends as soon as play() returns, so the children follow without a pause.
	play();
	co_return;
}

Call BattleAction::callDetail(Context &c)
{
	// Kept out of the coroutine on purpose of scope: here the zone ends when this function
	// returns, whereas a local in tabBattleAction() would live on through the waiting.
	Zone zone(zoneName);
	return c.call("s2", flow([this](Context &inner) { return tabBattleActionDetail(inner); }));
}

Tab BattleAction::tabSubActions_Sequence(const Value &children)
{
	return flow([this, children](Context &c) -> Flow<> {
		int index = 0;
		for (const Value &child : children.items()) {
			index++;
			co_await c.call("ss_" + std::to_string(index), tabSubAction(child, index));
		}
	});
}

Tab BattleAction::tabSubActions_Parallel(const Value &children)
{
	// All children are called in one step without awaiting any; the index keeps their names apart.
	return Tab{{"s1", [this, children](Context &c) {
					int index = 0;
					for (const Value &child : children.items()) {
						index++;
						c.call("ss_" + std::to_string(index) + "ss", tabSubAction(child, index));
					}
				}}};
}

Tab BattleAction::tabSubActions_SeqDelay(const Value &children, double delay)
{
	return Tab{{"s1", [this, children, delay](Context &c) {
					int index = 0;
					for (const Value &child : children.items()) {
						index++;
						// Delays count from the common start, not from the end of the previous
						// child: with 0.5 the first three begin at 0, 0.5 and 1 s.
						c.call("ss_" + std::to_string(index) + "ss",
							   g_t::seq(g_t::delay((index - 1) * delay), tabSubAction(child, index)));
					}
				}}};
}

Tab BattleAction::tabInsertion(const std::string &word, Value record)
{
	return flow([word, record](Context &c) mutable -> Flow<> {
		auto answer = std::make_shared<Value>();
		// Shared by the handler and the flow. The first non-empty answer wins, and later ones are
		// ignored.
		c.registerMsg("MESSAGE_BATTLE_BA_APPENDTAB_" + word, [answer](const Value &message) {
			if (!*answer)
				*answer = message["tab"];
		});
		// Sent only after the handler is registered, since a listener may answer while the message
		// is still being sent.
		record.set("msg", "MESSAGE_BATTLE_BA_START_" + word);
		gMessage->send(record);
		co_await g_t::delay(0);
		gMessage->remove(c);
		// No answer, or one that holds no Tab, inserts nothing.
		if (const Tab *tab = answer->as<Tab>())
			co_await c.call("inserted", *tab);
	});
}

} // namespace game
