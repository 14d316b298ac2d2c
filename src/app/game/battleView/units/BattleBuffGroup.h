#pragma once

#include "engine/base/Value.h"
#include "engine/draw/Sprite.h"
#include "engine/node/View.h"

namespace game {

// The icon of one kind of buff on a unit. It pops up in white light, and shrinks away.
class BattleBuffNode : public View {
public:
	explicit BattleBuffNode(Node &on);
	void init(const Value &buff);
	void updateBuff(const Value &buff) { buffData = buff; }
	void playBuffShow();
	void playBuffHide(std::function<void()> done);
	Value buffData;

private:
	Ref<Sprite> icon_;
};

// The icons of the buffs that lie on a unit, by their ids: in rows beside an enemy, in columns on a hero's card.
//
// What is shown follows the actions as they play; a buff that was added twice has to be removed twice. What the
// information panels tell is the battle state's list, which is ahead of that.
class BattleBuffGroup : public View {
public:
	enum class GroupType { Enemy, Hero, Boss };
	using View::View;

	void init(GroupType groupType) { groupType_ = groupType; }
	void setLogicalBuffDatas(const Value &buffsByID) { logical_buffDatas_ = buffsByID; } // the very map, kept live by its owner
	Value getBuffDataList() const; // the logical records of the buffs that are shown

	// Records of actions: {buffID, lifeCurrent, lifeCfg, templateInfo}
	void addBuff(const Value &buff);
	void removeBuff(int buffID);
	void updateBuffLife(const Value &buff);
	void updateBuffParam(int buffID, const Value &templateInfo);
	void clear(); // whose unit has become another one

	void setIsDebug(bool isDebug); // a red point where they begin
	bool getIsDebug() const { return bool(node.childByName("debugNode")); }

	static Point placeOf(GroupType groupType, int index); // from 0

private:
	using Icon = ViewRef<BattleBuffNode>;
	Icon getBuffNode();
	void updateAlign();

	GroupType groupType_ = GroupType::Enemy;
	std::map<int, Icon> icons_; // of shown buffs
	std::map<int, int> counts_; // how often each lies on the unit; below 0 after a removal that nothing went before
	std::vector<Icon> unusedIcons_;
	Value logical_buffDatas_;
};

} // namespace game
