/*
 * Builds a stage's node tree from its map table. loadMapStage walks the actors, and addActor makes
 * each node, gives it a body and transform, hangs it on its parent and descends into its children.
 * On the way it collects the places and nodes of the dogs and wasp combs for the caller. Collision
 * masks come from the separate physics table, looked up by the body's tag.
 */
#include "app/game/TinyGame/TinySaveDogMapUtils.h"

#include "app/game/TinyGame/TinySaveDogDefines.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/files/Json.h"

namespace game::TinySaveDogMapUtils {

using namespace TinySaveDogDefines;

// --- bodies

namespace {

Point toPoint(const Value &record)
{
	return {record["x"].toReal(), record["y"].toReal()};
}

Size toSize(const Value &record)
{
	// Files may write a side as w or width; the short name wins if both are there.
	auto side = [&](const char *shortName, const char *longName) {
		return record.has(shortName) ? record[shortName].toReal() : record[longName].toReal();
	};
	return {side("w", "width"), side("h", "height")};
}

std::vector<Point> toPoints(const Value &list)
{
	std::vector<Point> points;
	// Value lists count from 1. Anything that is not a list gives no points.
	for (size_t i = 1; list.isList() && i <= list.size(); i++)
		points.push_back(toPoint(list.at(int64_t(i))));
	return points;
}

std::optional<PhysicsShape> createPhysicsShape(const Value &data)
{
	const Value &given = data["material"];
	engine::PhysicsMaterial material{given["density"].toReal(0.1), given["restitution"].toReal(1), given["friction"].toReal(0)};
	Point offset = toPoint(data["offset"]);
	double border = data["border"].toReal();
	std::string type = data["type"].toText();
	if (type == "Circle")
		return PhysicsShape::circle(data["radius"].toReal(), material, offset);
	if (type == "Box")
		return PhysicsShape::box(toSize(data["size"]), material, offset);
	if (type == "Polygon")
		return PhysicsShape::polygon(toPoints(data["points"]), material, offset);
	if (type == "EdgeSegment")
		return PhysicsShape::edgeSegment(toPoint(data["pointA"]), toPoint(data["pointB"]), material, border);
	if (type == "EdgeBox")
		return PhysicsShape::edgeBox(toSize(data["size"]), material, border, offset);
	if (type == "EdgePolygon")
		return PhysicsShape::edgePolygon(toPoints(data["points"]), material, border);
	if (type == "EdgeChain")
		return PhysicsShape::edgeChain(toPoints(data["points"]), material, border);
	// An unknown type gives no shape; addPhysics logs it and goes on with the others.
	return {};
}

void addPhysics(const Value &physics, Node &node, const Value &physicsConfigs)
{
	if (!physics)
		return;
	PhysicsBody &body = PhysicsBody::attach(node);
	for (const Value &data : physics["shapes"].items())
		if (auto shape = createPhysicsShape(data))
			body.addShape(*shape);
		else
			log("TinySaveDogMapUtils: no such shape: " + Json::encode(data));
	body.setDynamic(physics["dynamic"].toBool());
	if (physics.has("tag")) {
		body.tag = physics["tag"].toInt();
		// The tag must be set first, since it selects the masks. A body without a tag in the data
		// keeps the masks it has.
		setBodyBitmask(body, physicsConfigs);
	}
}

} // namespace

void setBodyBitmask(PhysicsBody &body, const Value &physicsConfigs)
{
	const Value &masks = physicsConfigs["groupBitmaskList"][body.tag];
	// The order matches the three numbers of a mask entry. One that is missing or not a number
	// leaves its mask as it was; -1 turns into all 32 bits set.
	uint32_t *places[] = {&body.category, &body.contactTest, &body.collision};
	for (int i = 0; i < 3; i++)
		if (const Value &mask = masks.at(i + 1); mask.isNumber())
			*places[i] = uint32_t(mask.toWhole());
}

// --- nodes

namespace {

Ref<Node> createActorNode(const Value &actor)
{
	// Some actors keep name and transform in a nested node record, others in the object itself.
	const Value &object = actor["object"], &look = object["node"] ? object["node"] : object;
	std::string type = actor["object_type"].toText(), kind = object["spriteType"].toText();
	Ref<Node> node;
	if (type == "Sprite") {
		auto sprite = make<Sprite>();
		if (std::string frame = object["spriteFrameName"].toText();
			!frame.empty() && (kind == "Simple" || kind == "Custom" || kind == "Raw"))
			sprite->setSpriteFrame(frame);
		node = sprite;
	} else if (type == "Node") {
		node = make<Node>();
	} else {
		// An unknown type gives no node, and addActor then leaves out its children too.
		return {};
	}
	if (look.has("name"))
		node->setName(look["name"].toText());
	node->setVisible(look["enabled"].toBool());
	return node;
}

void setTransform(const Value &look, Node &node)
{
	if (look.has("position"))
		node.setPosition(toPoint(look["position"]));
	if (look.has("rotationSkewX") || look.has("rotationSkewY")) {
		Point skew{look["rotationSkewX"].toReal(), look["rotationSkewY"].toReal()};
		// 30 and 30 is a turn by 30 degrees, whereas 30 and 0 really slants the node.
		if (skew.x == skew.y) // a plain turn
			node.setRotation(skew.x);
		else
			node.setSkew(skew);
	}
	node.setScale(look["scaleX"].toReal(node.getScaleX()), look["scaleY"].toReal(node.getScaleY()));
	if (look.has("anchorPoint"))
		node.setAnchorPoint(toPoint(look["anchorPoint"]));
	if (look.has("contentSize"))
		node.setContentSize(toSize(look["contentSize"]));
}

void addActor(const Value &actor, Node &parent, const Value &physicsConfigs, StageNodes &made)
{
	const Value &object = actor["object"];
	Ref<Node> node = createActorNode(actor);
	if (node) {
		addPhysics(actor["physics"], *node, physicsConfigs);
		setTransform(object["node"] ? object["node"] : object, *node);
		parent.addChild(node);
		Point anchor = parent.getAnchorPoint(); // from which places are written
		// Written places count from the parent's anchor, but a child's position counts from the
		// parent's lower left corner. In a 100 by 60 parent anchored at its middle, (10, -5)
		// becomes (60, 25). The parent's size and anchor must therefore be set before its children
		// are added.
		node->setPosition(node->getPosition() +
						  Point{anchor.x * parent.getContentSize().width, anchor.y * parent.getContentSize().height});
		for (const Value &child : actor["children"].items())
			addActor(child, *node, physicsConfigs, made);
	}
	auto enter = [&](std::vector<Point> &places, std::vector<Ref<Node>> &nodes) {
		// This is the place as written, without the anchor shift. It is entered even if no node
		// was made, so the list of places can be longer than that of nodes.
		places.push_back(toPoint(object["position"]));
		if (node)
			nodes.push_back(node);
	};
	if (object["name"] == Value("nodeDog"))
		enter(made.dogPosList, made.dogNodeList);
	else if (object["name"] == Value("nodeWaspComb"))
		enter(made.waspCombPosList, made.waspCombNodeList);
}

} // namespace

StageNodes loadMapStage(const Value &mapData, Node &nodeStageRoot, const Value &physicsConfigs)
{
	StageNodes made;
	for (const Value &actor : mapData["actors"].items())
		addActor(actor, nodeStageRoot, physicsConfigs, made);
	return made;
}

} // namespace game::TinySaveDogMapUtils
