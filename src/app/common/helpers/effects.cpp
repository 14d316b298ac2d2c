#include "app/common/helpers/effects.h"

#include "app/common/helpers/animations.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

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
			if (auto picture = dynamic_cast<Sprite *>(one.get()); picture && picture->getSpriteFrame() && picture->getSpriteFrame()->name == "icon_hourglass")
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
