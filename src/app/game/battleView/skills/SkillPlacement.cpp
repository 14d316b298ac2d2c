/*
 * Works out where a skill's effect stands, and how it is turned, stretched and mirrored.
 * setEfxNodeTransform leads: it asks getEfxPosByType for the point, adds the offset, and only then
 * asks rotationOf and scaleOf, which measure from that shifted point to their aims. Points are in
 * the space of the battle view's contentNode until they are turned into the space of the effect's
 * parent. Named types from the record are looked up in enums, and a missing name falls back to a
 * default instead of failing.
 */
#include "app/game/battleView/skills/SkillActionBase.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"
#include "engine/base/Random.h"

#include <numbers>

// Where effects stand, and how they are turned, stretched and mirrored.
namespace game {

using BattleDef::AreaPositionType;
using Target = BattleDef::SkillEffectTargetType;

namespace {

BattleDef::EfxPos posOf(const Value &name)
{
	// An unknown or missing name gets the default of decomposeEfxPosType, so a bad row still leads
	// to some position.
	auto type = BattleDef::SkillEffectPositionType(name.text());
	return type ? BattleDef::decomposeEfxPosType(*type) : BattleDef::decomposeEfxPosType();
}

// Gives 0 for a missing or unknown name. The callers read 0 as "no such type", so they count the
// real members from 1.
template <class Enum> int memberOf(const Value &name)
{
	return membersOf<Enum>().value(name.text()).value_or(0);
}

} // namespace

Point SkillActionBase::unitPos(const Value &reference, int areaPosition) const
{
	if (reference["row"]) // a gem
		return battleView->getGemUnitPos(reference["row"].toInt(), reference["col"].toInt(), areaPosition);
	// A unit without a node is replaced by the centre of its side, and areaPosition no longer
	// counts then.
	auto unit = battleView->getCharNodeByInfo(reference);
	return unit ? unit->getPositionByType(areaPosition)
				: battleView->getTeamAreaPos(reference["battleSide"].toText(), AreaPositionType::CENTER);
}

// A hero is but a card below the board: what surrounds a caster stands over it.
Point SkillActionBase::standInPos(int areaPosition) const
{
	auto caster = getCasterNode();
	// The box is for attackers with a node. Other casters use their own unit, and without a caster
	// it is the middle of the screen.
	if (!caster || getCasterBattleSide() != BattleDef::BattleSide::ATTACKER)
		return getCaster() ? unitPos(getCaster(), areaPosition) : getEfxPosByType("SCREEN_AREA_CENTER", {});
	// Measured from the card's position, the box runs from x -150 to 150 and from y 0 to 500.
	constexpr double width = 300, height = 500;
	return caster->node.getPosition() + BattleView::getAreaPos({-width / 2, 0, width, height}, areaPosition);
}

Point SkillActionBase::getEfxPosByType(const Value &efxPosType, const Value &param) const
{
	auto [type, area] = posOf(efxPosType);
	switch (type) {
	case Target::TARGET_UNIT:
	// Targets count from 1, and a record that names no index means the first one.
	case Target::TARGET_UNIT_UNIT: return unitPos(getTarget(param["targetIndex"].toInt(1)), area);
	case Target::PRETARGET_UNIT: return unitPos(getTarget(param["preTargetIndex"].toInt(1)), area);
	case Target::MAINTARGET_UNIT:
	case Target::MAINTARGET_UNIT_UNIT: return unitPos(getTarget(getMainTargetIndex()), area);
	case Target::CASTER_UNIT:
	case Target::CASTER_UNIT_UNIT: return getCaster() ? unitPos(getCaster(), area) : getEfxPosByType("SCREEN_AREA_CENTER", {});
	case Target::CASTER_STANDIN: return standInPos(area);
	case Target::TARGET_AREA: return battleView->getTeamAreaPos(getTargetBattleSide(), area);
	case Target::CASTER_AREA: return battleView->getTeamAreaPos(getCasterBattleSide(), area);
	case Target::GEM_UNIT: return battleView->getGemUnitPos(param["gemRow"].toInt(1), param["gemCol"].toInt(1), area);
	case Target::GEM_AREA: return battleView->getGemAreaPos(area);
	case Target::SCREEN_AREA: {
		// The world's origin, seen from contentNode, is the corner of the screen. So the area
		// still fits the screen when contentNode has been moved.
		Point corner = battleView->contentNode->toNode({});
		Size screen = battleView->node.getContentSize();
		return BattleView::getAreaPos({corner.x, corner.y, screen.width, screen.height}, area);
	}
	default: return battleView->getFieldAreaPos(area);
	}
}

// Picks the parent of the effect. efxAboveUI goes before everything else; the _UNIT_UNIT types
// hang the effect on the unit's node, so that it moves along with the unit. If that unit has no
// node, the common container takes the effect.
Ref<Node> SkillActionBase::getEfxTargetNode(const Value &efxPosType, const Value &param) const
{
	if (param["efxAboveUI"].toBool())
		return battleView->child("effectsAboveUI");
	ViewRef<BattleChar> unit;
	switch (posOf(efxPosType).targetType) {
	case Target::TARGET_UNIT_UNIT: unit = getTargetNode(param["targetIndex"].toInt(1)); break;
	case Target::MAINTARGET_UNIT_UNIT: unit = getTargetNode(getMainTargetIndex()); break;
	case Target::CASTER_UNIT_UNIT: unit = getCasterNode(); break;
	default: break;
	}
	return unit ? Ref<Node>(&unit->node) : battleView->effectContainer;
}

void SkillActionBase::setEfxNodeTransform(const Effect &effect, const Value &param) const
{
	Point at = getEfxPosByType(param["efxPosType"], param);
	if (const Value &offset = param["offset"]) {
		Point by{offset["x"].toReal(), offset["y"].toReal()};
		// Offsets are written for targets on the defenders' side. For attackers, {x 10, y 40}
		// becomes (10, -40) with flipOffsetY; without it x1 and y1 replace their counterparts, so
		// x1 = 5 alone gives (5, 40).
		if (getTargetBattleSide() == BattleDef::BattleSide::ATTACKER)
			by =
				offset["flipOffsetY"].toBool() ? Point{by.x, -by.y} : Point{offset["x1"].toReal(by.x), offset["y1"].toReal(by.y)};
		at = at + by;
	}
	Node &node = *effect.node;
	// The way leads through world coordinates because the parent may be a unit, the container or
	// the layer above the UI. The node must have its parent before this is called.
	node.setPosition(node.getParent()->toNode(battleView->contentNode->toWorld(at)));
	if (const Value &place = param["nodeAniOffset"]; place && effect.nodeAni)
		effect.nodeAni->setPosition({place["x"].toReal(), place["y"].toReal()});
	if (const Value &scale = param["nodeAniScale"]; scale && effect.nodeAni)
		effect.nodeAni->setScale(scale["x"].toReal(1), scale["y"].toReal(1));
	if (auto rotation = rotationOf(at, param))
		node.setRotation(*rotation);
	Point scale = scaleOf(node, at, param);
	auto target = posOf(param["efxPosType"]).targetType;
	// An aimed effect keeps its full size on a card, as a stretched one would otherwise end short
	// of its aim. One with "_hit" in its name counts as an impact and is shrunk even if it is
	// turned.
	bool isOnUnit = target == Target::TARGET_UNIT || target == Target::TARGET_UNIT_UNIT,
		 flies = param["efxRotationType"] && param["efxName"].toText().find("_hit") == std::string::npos;
	constexpr double onCard = 0.62; // heroes' cards stand close together
	if (isOnUnit && !flies && getTargetBattleSide() == BattleDef::BattleSide::ATTACKER)
		scale = scale * onCard;
	node.setScale(scale.x, scale.y);
}

std::optional<double> SkillActionBase::rotationOf(Point at, const Value &param) const
{
	using Rotation = BattleDef::SkillEffectRotationType;
	// A fixed angle in the record goes before the rotation type.
	if (param.has("rotation"))
		return param["rotation"].toReal();
	int type = memberOf<Rotation>(param["efxRotationType"]);
	if (!type)
		return {};
	if (type == Rotation::Random360)
		return randomWhole(0, 360);
	// Types run in blocks of four: the block chooses the aim, the place within it the way the
	// picture looks. Type 6 gives 5 / 4 = 1, the pre-target, and 5 % 4 = 1, a picture that looks
	// down. The enum's order must match both arrays.
	static constexpr const char *aims[] = {"TARGET_UNIT_CENTER", "PRETARGET_UNIT_CENTER", "TARGET_AREA_CENTER",
										   "CASTER_UNIT_CENTER"};
	static constexpr double art[] = {90, 270, 180, 0}; // which way its picture looks: up, down, left, right
	Point way = getEfxPosByType(aims[(type - 1) / 4], param) - at;
	if (way.length() < 1)
		return {}; // it is there already
	// Angles of the node grow clockwise, those of atan2 counterclockwise, hence the minus. A
	// picture that looks up, with its aim straight to the right, gets 90 - 0 = 90; with its aim
	// straight above it gets 90 - 90 = 0.
	return art[(type - 1) % 4] - std::atan2(way.y, way.x) * 180 / std::numbers::pi;
}

Point SkillActionBase::scaleOf(const Node &node, Point at, const Value &param) const
{
	static constexpr const char *aims[] = {"TARGET_UNIT_CENTER", "PRETARGET_UNIT_CENTER", "CASTER_UNIT_CENTER"};
	// The factor that makes a picture of the given length reach its aim: 200 long and 500 away
	// gives 2.5. Without a type or a length there is no stretch, which also keeps the division
	// from meeting 0.
	auto stretch = [&](int type, double length) -> std::optional<double> {
		if (!type || length == 0)
			return {};
		return (getEfxPosByType(aims[type - 1], param) - at).length() / length;
	};
	auto x = stretch(memberOf<BattleDef::SkillEffectScaleXType>(param["efxScaleXType"]), param["efxSize"]["x"].toReal());
	auto y = stretch(memberOf<BattleDef::SkillEffectScaleYType>(param["efxScaleYType"]), param["efxSize"]["y"].toReal());

	using FlipX = BattleDef::SkillEffectFlipXType;
	using FlipY = BattleDef::SkillEffectFlipYType;
	int typeX = memberOf<FlipX>(param["efxFlipXType"]), typeY = memberOf<FlipY>(param["efxFlipYType"]);
	bool isAtHeroes = getTargetBattleSide() == BattleDef::BattleSide::ATTACKER,
		 isByHeroes = getCasterBattleSide() == BattleDef::BattleSide::ATTACKER;
	// FlipXEvenIndex mirrors targets 2, 4 and so on, the other type the odd ones. Target 3 is
	// mirrored only by the latter, and without a targetIndex neither does anything.
	bool flipX = typeX && param["targetIndex"] && (param["targetIndex"].toInt() % 2 == 0) == (typeX == FlipX::FlipXEvenIndex);
	bool flipY = typeY == FlipY::FlipYAll || (typeY == FlipY::FlipYTargetAttacker && isAtHeroes) ||
				 (typeY == FlipY::FlipYTargetDefender && !isAtHeroes) || (typeY == FlipY::FlipYCasterAttacker && isByHeroes) ||
				 (typeY == FlipY::FlipYCasterDefender && !isByHeroes);
	// A flipX or flipY in the record overrules the type, in both directions.
	flipX = param["flipX"].toBool(flipX);
	flipY = param["flipY"].toBool(flipY);
	// A mirrored axis without a stretch becomes -1, whatever scale the node had. An axis that is
	// not mirrored keeps the node's scale.
	return {flipX ? -x.value_or(1) : x.value_or(node.getScaleX()), flipY ? -y.value_or(1) : y.value_or(node.getScaleY())};
}

} // namespace game
