#include "app/common/helpers/effects.h"

#include "app/common/ShaderUtil.h"
#include "app/common/helpers/animations.h"
#include "engine/base/Log.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/MeshNode.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/node/View.h"
#include "engine/space/Node3D.h"

#include <cmath>

namespace game {

void ZadaDShowCountDownIconAni(const Ref<Node> &icon)
{
	constexpr int turning = 60101; // the tag of its action
	constexpr double runs = 1.5, turns = 0.5;
	if (icon && !icon->getActionByTag(turning))
		icon->run(forever(sequence({delay(runs), eased(rotateBy(turns, 180), "EaseSineInOut")})), turning);
}

void turnHourglassBeside(const Node &label)
{
	if (Node *parent = label.getParent())
		for (const Ref<Node> &one : parent->getChildren())
			if (auto picture = dynamic_cast<Sprite *>(one.get());
				picture && picture->getSpriteFrame() && picture->getSpriteFrame()->name == "icon_hourglass")
				ZadaDShowCountDownIconAni(one);
}

void ZadaDFadeINOUT(const Ref<Node> &node, const Blink &options)
{
	if (!node)
		return;
	bool isBetween = options.beginOpacity && options.endOpacity;
	double dark = isBetween ? *options.endOpacity : 0, bright = isBetween ? *options.beginOpacity : 255;
	node->run(forever(
		sequence({fadeTo(options.fadeOut, dark), delay(options.delay), fadeTo(options.fadeIn, bright), delay(options.delay)})));
}

// --- particles

static void start(ParticleSystem &system, const EffectEntry &entry)
{
	system.setPositionType(entry.posType);
	system.setTotalParticles(entry.tp.value_or(int(std::floor(system.getTotalParticles() * entry.tpScale))));
	system.setName(entry.name);
	if (entry.delay > 0)
		system.startAfter(entry.delay);
}

void ZadaDSetParticleAutoCull(const NodeList &nodes, bool culls)
{
	for (const Ref<Node> &node : nodes)
		if (auto *system = dynamic_cast<ParticleSystem *>(node.get()))
			system->setAutoCull(culls);
		else if (auto *mesh = dynamic_cast<MeshNode *>(node.get()))
			mesh->setAutoCull(culls);
}

static NodeList childrenOfEffect(const Node &layout)
{
	auto effect = layout.find("nodeEffect");
	return effect ? effect->getChildren() : NodeList();
}

Ref<Node> ZadaDCreateEffectNode(const std::vector<EffectEntry> &entries, const std::string &folder, bool autoRemoveOnFinish)
{
	Ref<Node> container = make<Node>();
	for (auto &entry : entries) {
		Ref<ParticleSystem> system = entry.fileName.empty() ? ParticleSystem::named(folder + entry.plist) : nullptr;
		Ref<Node> part = system ? Ref<Node>(system) : entry.fileName.empty() ? nullptr : ZadaDCreateCreatorNode(entry.fileName);
		if (!part)
			continue;
		if (system) {
			system->setAutoRemoveOnFinish(autoRemoveOnFinish);
			start(*system, entry);
		}
		part->setPosition(entry.pos);
		part->setScale(entry.scale.x, entry.scale.y);
		part->setRotation(entry.rotate);
		if (entry.blend)
			part->setBlendFunc(*entry.blend);
		if (entry.autocull)
			ZadaDSetParticleAutoCull(system ? NodeList{part} : NodeList(childrenOfEffect(*part)), *entry.autocull);
		if (!entry.shader.empty()) {
			part->setProgramState(make<ProgramState>(ShaderUtil::getOrCreateProgram(entry.shader)));
			ZadaDSetProgramStateParam(part->getProgramState(), entry.param);
		}
		container->addChild(part, entry.zorder);
	}
	return container;
}

static void eachSystem(const Node &container, void (ParticleSystem::*act)())
{
	for (const Ref<Node> &child : NodeList(container.getChildren()))
		if (auto system = dynamic_cast<ParticleSystem *>(child.get()))
			(system->*act)();
}

void ZadaDResetEffectNode(const Node &container)
{
	eachSystem(container, &ParticleSystem::resetSystem);
}
void ZadaDStopEffectNode(const Node &container)
{
	eachSystem(container, &ParticleSystem::stopSystem);
}

void ZadaDResetEffectTime(const Ref<ParticleSystem> &system, double seconds)
{
	if (system)
		system->schedule([system = system.get()](double) { system->resetSystem(); }, seconds);
}

namespace {

// What a figure has on its bones, by group.
class EffectPu : public View {
public:
	using View::View;
	std::map<std::string, NodeList> groups;
};

} // namespace

void ZadaDCreatePuEffect(Node &figure, const BoneEffects &effects, const std::string &group)
{
	NodeList &made = figure.as<EffectPu>()->groups[group];
	if (!made.empty()) {
		for (const Ref<Node> &effect : made)
			effect->setVisible(true);
		return;
	}
	for (auto [bone, entries] : effects) {
		Ref<Node> place = figure.find(bone);
		if (!place) {
			reportTrouble("no bone for an effect: " + bone);
			continue;
		}
		for (EffectEntry &entry : entries) // what has been given off goes along: there is no flat ground to leave it on
			entry.posType = ParticleSystem::PositionType::grouped;
		auto sign = make<Billboard>();
		sign->addChild(ZadaDCreateEffectNode(entries), 0);
		place->addChild(sign, 0);
		made.push_back(sign);
	}
}

void ZadaDCreatePuEffectGroups(Node &figure, const std::vector<std::string> &groups,
							   const std::map<std::string, BoneEffects> &effects)
{
	for (const std::string &group : groups)
		if (auto found = effects.find(group); found != effects.end())
			ZadaDCreatePuEffect(figure, found->second, group);
}

void VellHidePuEffect(Node &figure, const std::vector<std::string> &groups, bool removes)
{
	auto &made = figure.as<EffectPu>()->groups;
	for (const std::string &group : groups)
		if (auto found = made.find(group); found != made.end()) {
			for (const Ref<Node> &effect : found->second)
				removes ? effect->removeFromParent() : effect->setVisible(false);
			if (removes)
				made.erase(found);
		}
}

// --- effects that are always the same

void ZadaDCreateFireEffectNode(const Ref<Node> &left, const Ref<Node> &right)
{
	if (!left || !right)
		return;
	for (const Ref<Node> &brazier : {left, right})
		brazier->addChild(ZadaDCreateEffectNode({{.plist = "et_flame1_display.plist", .pos = {33.78, 41.28}, .scale = {1.5, 1.5}},
												 {.plist = "et_flame2_display.plist", .pos = {34.25, 70.5}, .scale = {2.5, 2.5}},
												 {.plist = "et_flame3_display.plist", .pos = {36.07, 106.15}}}),
						  2);
}

void ZadaDRechargeBtnEffect(Node &button)
{
	constexpr const char *name = "effect_recharge_button";
	if (button.childByName(name))
		return;
	Ref<Node> glitter = ZadaDCreateEffectNode({{.plist = "et_vip_button.plist"}});
	glitter->setPosition(button.getContentSize().width / 2, button.getContentSize().height / 2);
	button.addChild(glitter, 2, name);
}

Ref<Node> ZadaDGetFightingEffect(bool hasSparks)
{
	constexpr double raises = 35.0 / 60, strikes = 5.0 / 60, rests = 80.0 / 60, apart = 61;
	Ref<Node> fight = make<Node>();
	Ref<Node> sparks = hasSparks ? ZadaDCreateEffectNode({{.plist = "et_kegongdatx_hit.plist"}}) : nullptr;
	if (sparks) {
		sparks->setPosition(0, 50);
		ZadaDStopEffectNode(*sparks);
		fight->addChild(sparks, 1);
	}
	for (bool isLeft : {true, false}) {
		auto sword = make<Sprite>("image_fighting_sword");
		sword->setFlippedX(!isLeft);
		sword->setAnchorPoint({isLeft ? 0.0 : 1.0, 0});
		sword->setPosition(isLeft ? -apart : apart, 0);
		sword->run(forever(sequence({rotateTo(raises, isLeft ? -40 : 36.5), rotateTo(strikes, 0), call([isLeft, sparks] {
										 if (isLeft && sparks)
											 ZadaDResetEffectNode(*sparks);
									 }),
									 delay(rests)})));
		fight->addChild(sword);
	}
	return fight;
}

JetFire ZadaDGetCommonJetFireNode(bool isMirrored)
{
	JetFire jet{ZadaDCreateEffectNode({{.plist = "et_dixintanxian_02.plist", .pos = {0, -30}, .scale = {1.4, 1.4}}})};
	jet.node->setScale(isMirrored ? -1 : 1, 1);
	return jet;
}

void JetFire::fadeIn(double seconds) const
{
	ZadaDResetEffectNode(*node);
	node->run(together({engine::fadeIn(seconds), scaleTo(seconds, node->getScaleX(), 1)}));
}

void JetFire::fadeOut(double seconds) const
{
	constexpr double flat = 0.2;
	ZadaDStopEffectNode(*node);
	node->run(together({engine::fadeOut(seconds), scaleTo(seconds, node->getScaleX(), flat)}));
}

// Its sides, each drawn from the left or right corner on as far as the part of it says.
static void drawDiamond(DrawNode &diamond, double width, Color color, double part = 1)
{
	constexpr double thick = 4;
	double x = width / 2, y = width / 4;
	diamond.clear();
	for (double side : {-1, 1})
		for (double up : {-1, 1})
			diamond.line({side * x, 0}, {side * x * (1 - part), up * y * part}, color, thick);
}

Ref<Node> ZadaDCreateDiamondNode(double width, bool isAnimated)
{
	constexpr double glows = 1;
	auto diamond = make<DrawNode>();
	drawDiamond(*diamond, width, {90, 200, 255, 255});
	if (isAnimated)
		ZadaDFadeINOUT(diamond, {.fadeIn = glows, .fadeOut = glows, .delay = 0, .beginOpacity = 255, .endOpacity = 120});
	return diamond;
}

Ref<Node> ZadaDCreateActionDiamondNode(double width, bool isAnimated, Color color)
{
	constexpr double grows = 2;
	auto diamond = make<DrawNode>();
	drawDiamond(*diamond, width, color);
	if (isAnimated)
		diamond->run(forever(change(grows, [diamond = diamond.get(), width, color](Node &) {
			return [diamond, width, color](double part) { drawDiamond(*diamond, width, color, part); };
		})));
	return diamond;
}

// --- motions

Ref<Node> ZadaDCreateEllipseRunNode(const Ref<Node> &runner, const EllipseRun &options)
{
	Ref<Node> track = make<Node>();
	if (!runner)
		return track;
	track->addChild(runner);
	runner->setPosition(options.a, 0);
	runner->run(forever(change(2 / options.speed, [options](Node &node) {
		return [options, &node](double fraction) {
			double angle = 2 * M_PI * (options.clockwise ? -fraction : fraction);
			node.setPosition(options.a * std::cos(angle), options.b * std::sin(angle));
		};
	})));
	return track;
}

Ref<Node> ZadaDFingerAction(const Finger &options)
{
	constexpr double tap = 1; // a pass of the layout's timeline
	Ref<Node> finger = ZadaDCreatAnimation("animationFinger", nullptr, {.loop = !options.stopAction});
	if (!finger)
		return {};
	for (const char *part : {"hand", "ring"})
		if (Ref<Node> found = finger->find(part);
			found && (part == std::string_view("ring") ? options.hideEffect : options.hideFinger))
			found->setVisible(false);
	if (options.times > 0)
		finger->run(sequence({delay(options.times * tap), hide()}));
	return finger;
}

} // namespace game
