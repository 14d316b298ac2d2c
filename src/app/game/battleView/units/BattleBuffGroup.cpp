/*
 * Keeps the buff icons of one unit in step with the actions that add and remove buffs. Two maps
 * share the buff id as key: counts_ tells how often a buff lies on the unit, icons_ holds the one
 * icon that stands for it however often that is. An icon leaves icons_ when its last layer goes,
 * shrinks, and then waits in unusedIcons_ until a new buff needs one. A new icon and a finished
 * removal both end in updateAlign, which places the icons by ascending id.
 */
#include "app/game/battleView/units/BattleBuffGroup.h"

#include "app/common/read/skillRead.h"
#include "app/game/commonView/effects/colorFlash.h"
#include "engine/base/Log.h"
#include "engine/draw/DrawNode.h"
#include "engine/node/Actions.h"

namespace game {

constexpr double iconScale = 1.25, cellWidth = 21 * iconScale, cellHeight = 24 * iconScale;

BattleBuffNode::BattleBuffNode(Node &on) : View(on), icon_(make<Sprite>())
{
	node.setContentSize(cellWidth, cellHeight);
	node.setAnchorPoint({0.5, 0.5});
	icon_->setContentSize(21, 24);
	icon_->setPosition(cellWidth / 2, cellHeight / 2);
	node.addChild(icon_, 0, "icon");
	node.setCascadeOpacityEnabled(true);
}

void BattleBuffNode::init(const Value &buff)
{
	buffData = buff;
	icon_->setSpriteFrame(skillRead::getSkillBuffIconRes(buff["buffID"].toInt()), false);
	icon_->setScale(0);
}

void BattleBuffNode::playBuffShow()
{
	// A reused icon may still carry its last movement. From 0 it grows to 1.875 in 0.1 s, then
	// settles at 1.25, where 21 x 24 fills the cell.
	icon_->stopAllActions();
	icon_->setScale(0);
	icon_->run(sequence({scaleTo(0.1, iconScale * 1.5), scaleTo(0.1, iconScale)}));
	playColorFlash(*icon_, {}, 0.1, 0.1);
}

void BattleBuffNode::playBuffHide(std::function<void()> done)
{
	icon_->stopAllActions();
	icon_->run(sequence({scaleTo(0.2, 0), call(std::move(done))}));
}

// --- what is shown

void BattleBuffGroup::addBuff(const Value &buff)
{
	int id = buff["buffID"].toInt();
	// After a removal that came too early the count is -1; this add brings it to 0 and shows
	// nothing, the next one brings it to 1 and shows the icon.
	if (++counts_[id] <= 0)
		return log("buff " + std::to_string(id) + " was removed before it came");
	// For a new id this lookup leaves an empty entry, which must be filled before updateAlign
	// walks the map.
	if (Icon shown = icons_[id])
		return shown->updateBuff(buff);
	Icon icon = getBuffNode();
	icon->init(buff);
	icon->playBuffShow();
	icons_[id] = icon;
	updateAlign();
}

void BattleBuffGroup::removeBuff(int buffID)
{
	if (--counts_[buffID] > 0)
		return;
	auto found = icons_.find(buffID);
	if (found == icons_.end())
		return;
	Icon icon = found->second;
	// Erased before it has shrunk, so the same buff coming back meanwhile gets another icon.
	icons_.erase(found);
	icon->playBuffHide([this, weak = icon.get()] { // the icon's own action: both are there
		weak->node.setVisible(false);
		unusedIcons_.emplace_back(weak);
		updateAlign();
	});
}

void BattleBuffGroup::updateBuffLife(const Value &buff)
{
	auto found = icons_.find(buff["buffID"].toInt());
	if (found == icons_.end())
		return;
	for (const char *field : {"lifeCurrent", "lifeCfg"})
		found->second->buffData.set(field, buff[field]);
}

void BattleBuffGroup::updateBuffParam(int buffID, const Value &templateInfo)
{
	auto found = icons_.find(buffID);
	if (found != icons_.end() && templateInfo)
		found->second->buffData.set("templateInfo", templateInfo);
}

void BattleBuffGroup::clear()
{
	for (auto &[id, icon] : icons_)
		icon->node.removeFromParent();
	icons_.clear();
	counts_.clear();
}

Value BattleBuffGroup::getBuffDataList() const
{
	Value list = Value::list();
	// The battle state runs ahead: a buff still shown here may already be gone there, and is left
	// out.
	for (auto &[id, icon] : icons_)
		if (Value known = logical_buffDatas_[id])
			list.push(known);
	return list;
}

// --- where

void BattleBuffGroup::setIsDebug(bool isDebug)
{
	constexpr double size = 10;
	// The mark itself is the state, so a repeated call adds no second one.
	if (isDebug == getIsDebug())
		return;
	if (!isDebug)
		return node.childByName("debugNode")->removeFromParent();
	auto mark = make<DrawNode>();
	mark->point({}, size, {255, 0, 0});
	node.addChild(mark, 100, "debugNode");
}

BattleBuffGroup::Icon BattleBuffGroup::getBuffNode()
{
	if (unusedIcons_.empty()) {
		Ref<Node> made = make<Node>();
		node.addChild(made);
		return made->as<BattleBuffNode>();
	}
	Icon icon = unusedIcons_.back();
	unusedIcons_.pop_back();
	icon->node.setVisible(true);
	return icon;
}

Point BattleBuffGroup::placeOf(GroupType groupType, int index)
{
	// Index 5 on a hero's card is {-26.25, 26.25}, one column to the left; beside an enemy, with 4
	// to a row, it is {39.375, 45}, the middle of its cell.
	if (groupType == GroupType::Hero)
		return {-cellWidth * (index / 4), cellWidth * (index % 4)};
	int columns = groupType == GroupType::Boss ? 10 : 4;
	return {cellWidth * (index % columns + 0.5), cellHeight * (index / columns + 0.5)};
}

void BattleBuffGroup::updateAlign()
{
	int index = 0;
	for (auto &[id, icon] : icons_)
		icon->node.setPosition(placeOf(groupType_, index++));
}

} // namespace game
