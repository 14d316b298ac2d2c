#pragma once

#include "battle/BattleEnums.h"
#include "battle/Key.h"

namespace battle {

// A node of an action tree while it is being told: {actType, actParam, subActions}. Copies are the same node.
class ActionNode {
public:
	explicit ActionNode(int kind, engine::Value actParam = engine::Value::table())
		: param(std::move(actParam)), children_(engine::Value::list()),
		  value(engine::Value::table({{"actType"_key, kind}, {"actParam"_key, param}, {"subActions"_key, children_}}))
	{
	}
	ActionNode add(int kind, engine::Value actParam = engine::Value::table())
	{
		ActionNode child(kind, std::move(actParam));
		children_.push(child.value);
		return child;
	}
	size_t size() const { return children_.size(); }

	engine::Value param;

private:
	engine::Value children_;

public:
	engine::Value value;
};

} // namespace battle
