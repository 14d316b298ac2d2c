/*
 * Builds animated node trees from rows of the client table entry_effect. make and dress look up a
 * row and hand its layers to build, which makes a node for each, adds it, goes down into nested
 * layers and has play start what moves. The steps of a row become actions, and while these run
 * they may call trigger, which restarts or starts other layers by name. For that, build and play
 * fill late_ and once_, which one EntryEffect keeps for its whole tree, so those names count for
 * all levels together.
 */
#include "app/game/commonView/effects/EntryEffect.h"

#include "app/common/Cd/TimeText.h"
#include "app/common/ConfigManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/effects.h"
#include "app/common/timeTrigger.h"
#include "engine/base/Log.h"
#include "engine/draw/Animation.h"
#include "engine/draw/Sprite.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/space/Keyframes.h"
#include "engine/space/SceneTable.h"
#include "engine/text/Label.h"
#include "engine/text/TextLayout.h"
#include "engine/widget/Button.h"

namespace game {

namespace {

constexpr double framesPerSecond = 60, opaque = 255;

Point pointOf(const Value &pair)
{
	return {pair.at(1).toReal(), pair.at(2).toReal()};
}
// One number serves both sides: 0.8 gives {0.8, 0.8}. A list of 1 and 0.5 gives {1, 0.5}, and a
// missing scale gives `without` twice.
Point scaleOf(const Value &scale, double without = 1) // a number for both sides, or one each
{
	return scale.isList() ? pointOf(scale) : Point{scale.toReal(without), scale.toReal(without)};
}

// Each row holds, from index 1 on, the plist, x, y, scale, rotation and z order.
Ref<Node> particlesOf(const Value &rows)
{
	std::vector<EffectEntry> entries;
	for (const Value &row : rows.items())
		entries.push_back({.plist = row.at(1).toText(),
						   .pos = {row.at(2).toReal(), row.at(3).toReal()},
						   .scale = scaleOf(row.at(4)),
						   .rotate = row.at(5).toReal(),
						   .zorder = row.at(6).toInt()});
	return ZadaDCreateEffectNode(entries);
}

// "frames": [pattern, first, last], as often as "times", and with "isBack" once more the first: all of it in the step's time.
Ref<Action> picturesOf(const Value &row, double seconds)
{
	const Value &frames = row["frames"];
	auto pictures = animationOf(frames.at(1).text(), frames.at(2).toInt(), frames.at(3).toInt(), 0);
	// A copy, because the loop below appends to the list it would otherwise be reading from.
	auto once = pictures->frames;
	// Without pictures the step still takes its time, and the division below can't be by zero.
	if (once.empty())
		return delay(seconds);
	for (int i = 1; i < row["times"].toInt(1); i++)
		pictures->frames.insert(pictures->frames.end(), once.begin(), once.end());
	if (row["isBack"].toBool())
		pictures->frames.push_back(once.front());
	// Ten pictures shown twice and then the first again make 21; in a step of 0.7 seconds each
	// stays for a thirtieth of a second.
	pictures->secondsPerFrame = seconds / double(pictures->frames.size());
	return animate(pictures);
}

} // namespace

Ref<Node> EntryEffect::make(const std::string &name)
{
	Value row = gConfig->getClientTable("entry_effect")[name];
	if (!row) {
		reportTrouble("no dressing is called " + name);
		return {};
	}
	Ref<Node> made = engine::make<Node>();
	if (Value size = row["button"]) { // its picture can't be seen
		auto button = engine::make<Button>("bg_transparent.png");
		button->setContentSize(Size{size.at(1).toReal(), size.at(2).toReal()});
		button->enableClickAction(!row["isStill"].toBool());
		made = button;
	}
	made->setPosition(pointOf(row["at"]));
	made->setScale(row["scale"].toReal(1));
	made->as<EntryEffect>()->build(*made, row["layers"]);
	return made;
}

// A direct row puts its layers into the target itself and returns the target, so the position,
// scale and button of its head go unused. Any other row becomes a child at z -1, and an unknown
// name is reported by make.
Ref<Node> EntryEffect::dress(const Ref<Node> &target, const std::string &name)
{
	if (!target)
		return {};
	if (Value row = gConfig->getClientTable("entry_effect")[name]; row["isDirect"].toBool()) {
		target->as<EntryEffect>()->build(*target, row["layers"]);
		return target;
	}
	Ref<Node> made = make(name);
	if (made)
		target->addChild(made, -1);
	return made;
}

bool EntryEffect::isAround(const std::string &name)
{
	Value row = gConfig->getClientTable("entry_effect")[name];
	return row["isAround"].toBool();
}

void EntryEffect::setTime(const Ref<Node> &dressing, double seconds)
{
	if (!dressing)
		return;
	Ref<Node> label = dressing->childByName("labelTime");
	// Made at the first call and found by its name at later ones, so that a new time goes to the
	// same label.
	if (!label) {
		auto made = engine::make<Label>("00:00:00", 20);
		made->setTextColor({196, 195, 157});
		made->setPosition(dressing->getContentSize().width / 2, 13);
		dressing->addChild(made, 5, "labelTime");
		label = made;
	}
	// The label gets the end as a moment on the server's clock: with 60 seconds left at 1000 it is
	// 1060.
	if (seconds >= 0)
		label->as<TimeText>()->startTimestamp(gTimeTrigger->serverTime() + seconds);
}

void EntryEffect::build(Node &on, const Value &layers)
{
	for (const Value &row : layers.items()) {
		std::string name = row["name"].toText();
		// Only the row is kept; trigger makes the node at the first burst that names it.
		if (row["isLate"].toBool()) {
			late_[name] = row;
			continue;
		}
		if (Ref<Node> former = name.empty() ? nullptr : on.childByName(name)) // a second dressing takes the place of the first
			former->removeFromParent();
		Ref<Node> layer = makeLayer(row);
		// Its nested layers and its motions are left out with it.
		if (!layer)
			continue;
		on.addChild(layer, row["z"].toInt(), name);
		// This replaces the position that makeLayer took from "at".
		if (row["isCentred"].toBool())
			layer->setPosition(on.getContentSize().width / 2, on.getContentSize().height / 2);
		build(*layer, row["layers"]);
		play(layer, row);
	}
}

// The first key found, in this order, decides what the layer is. A row with none of them becomes
// an empty node, which can still carry nested layers and move them together.
Ref<Node> EntryEffect::makeLayer(const Value &row)
{
	Ref<Node> layer;
	if (row["image"]) {
		layer = engine::make<Sprite>(row["image"].text());
	} else if (row["particles"]) {
		layer = particlesOf(row["particles"]);
	} else if (row["text"]) {
		auto label = engine::make<Label>(row["text"].text(), row["size"].toReal(20));
		label->setTextColor(readColor(row["color"].text()).value_or(Color{255, 255, 255}));
		layer = label;
	} else if (row["spine"]) {
		auto figure = engine::make<Skeleton>(row["spine"].at(1).toText(), row["spine"].at(2).toText());
		figure->setAnimation(0, row["spine"].at(3).toText(), true);
		layer = figure;
	} else if (row["layout"]) {
		layer = ZadaDCreatAnimation(row["layout"].text(), nullptr, {.loop = !row["isOnce"].toBool()});
	} else if (row["model"]) {
		std::string file = row["model"].toText();
		auto model = loadModel(file);
		if (auto clip = modelClip(file))
			model->run(clip);
		layer = model;
	} else {
		layer = engine::make<Node>();
	}
	if (!layer)
		return layer;
	if (row["anchor"])
		layer->setAnchorPoint(pointOf(row["anchor"]));
	layer->setPosition(pointOf(row["at"]));
	if (row["scale"])
		layer->setScale(scaleOf(row["scale"]).x, scaleOf(row["scale"]).y);
	layer->setRotation(row["turn"].toReal());
	// Tables give opacity as a share: 0.6 becomes 153, and a missing one means fully opaque.
	layer->setOpacity(opaque * row["opacity"].toReal(1));
	return layer;
}

void EntryEffect::play(const Ref<Node> &layer, const Value &row)
{
	// A list gives both ends as shares, so 0.2 and 1 blink between 51 and 255; any other true
	// value leaves the range to the helper.
	if (const Value &blink = row["blink"]; blink.isList())
		ZadaDFadeINOUT(layer, {.beginOpacity = opaque * blink.at(1).toReal(), .endOpacity = opaque * blink.at(2).toReal()});
	else if (blink)
		ZadaDFadeINOUT(layer);
	if (row["loop"])
		layer->run(forever(steps(row["loop"])));
	// Nothing runs yet: these steps wait until a step somewhere in the tree names this layer in
	// "start".
	if (row["once"])
		once_[row["name"].toText()] = row["once"];
}

Ref<Action> EntryEffect::steps(const Value &rows)
{
	std::vector<Ref<Action>> all;
	for (const Value &row : rows.items())
		all.push_back(step(row));
	return sequence(all);
}

Ref<Action> EntryEffect::step(const Value &row)
{
	// "t" counts frames at 60 a second, so 30 lasts half a second.
	double seconds = row["t"].toReal() / framesPerSecond;
	std::vector<Ref<Action>> changes;
	// With both given, "to" wins over "by"; "ease" bends only this move, not the other changes of
	// the step.
	if (row["to"] || row["by"]) {
		Ref<Action> move = row["to"] ? moveTo(seconds, pointOf(row["to"])) : moveBy(seconds, pointOf(row["by"]));
		changes.push_back(row["ease"] ? eased(move, row["ease"].text()) : move);
	}
	if (row["scale"])
		changes.push_back(scaleTo(seconds, scaleOf(row["scale"]).x, scaleOf(row["scale"]).y));
	if (row.has("turn"))
		changes.push_back(rotateTo(seconds, row["turn"].toReal()));
	if (row["turnBy"])
		changes.push_back(rotateBy(seconds, row["turnBy"].toReal()));
	if (row.has("fade"))
		changes.push_back(fadeTo(seconds, opaque * row["fade"].toReal()));
	if (row["frames"])
		changes.push_back(picturesOf(row, seconds));
	// The changes of one step run side by side for the same time; a step without changes is a
	// pause.
	Ref<Action> change = changes.empty() ? delay(seconds) : changes.size() == 1 ? changes.front() : together(changes);
	// Asked with has(), since false is an instruction too: it hides the layer. It comes before the
	// change, so that a motion starts already visible.
	if (row.has("visible"))
		change = sequence({row["visible"].toBool() ? show() : hide(), change});
	// Wrapped around last and therefore run first: other layers are triggered, then this one is
	// shown or hidden, then it changes.
	if (row["burst"] || row["start"])
		change = sequence({call([this, row] { trigger(row); }), change});
	return change;
}

void EntryEffect::trigger(const Value &row)
{
	// A layer that is already there is reset. A late one is made now and added to the top node,
	// whatever level its row stood on, so its position counts from there; the next burst finds it
	// by name.
	for (const Value &name : row["burst"].items()) {
		if (Ref<Node> burst = node.find(name.text()))
			ZadaDResetEffectNode(*burst);
		else if (auto late = late_.find(name.toText()); late != late_.end())
			node.addChild(makeLayer(late->second), late->second["z"].toInt(), name.text());
	}
	for (const Value &name : row["start"].items())
		if (Ref<Node> other = node.find(name.text()))
			other->run(steps(once_[name.toText()]));
}

} // namespace game
