/*
 * Lends out effect nodes by layout name: play takes one from the pool or creates it, puts it in
 * place, runs its animation and hands it back at the last frame. Between uses a node stays in the
 * container, hidden and paused.
 */
#include "app/game/battleView/gems/GemEffects.h"

#include "app/common/helpers/animations.h"

#include <algorithm>

namespace game {

Ref<Node> GemEffects::getOrCreateGemEffectNode(const std::string &layout, int zOrder)
{
	if (layout.empty())
		return {};
	auto &free = pool_[layout];
	Ref<Node> node;
	while (!free.empty() && !node) {
		node = free.back();
		free.pop_back();
	}
	if (!node) {
		node = ZadaDCreateCreatorNode(layout);
		if (!node)
			return {};
		// The name is the key under which pushGemEffectNode puts the node back, so nobody may
		// rename it.
		node->setName(layout);
		container_->addChild(node, zOrder);
	}
	// The last user may have turned, stretched or faded it.
	node->resume(true);
	node->setVisible(true);
	node->setOpacity(255);
	node->setScale(1);
	node->setRotation(0);
	return node;
}

void GemEffects::pushGemEffectNode(const Ref<Node> &node)
{
	if (!node)
		return;
	node->setVisible(false);
	node->stopAllActions();
	node->pause(true);
	pool_[node->getName()].push_back(node);
}

Ref<Node> GemEffects::play(const std::string &layout, Point at, int zOrder, uint8_t leastShine)
{
	Ref<Node> node = getOrCreateGemEffectNode(layout, zOrder);
	if (!node)
		return {};
	node->setPosition(at);
	// With shine at 60 and leastShine at 115 the node gets 115.
	node->setShine(std::max(shine, leastShine));
	auto playing = ZadaDPlayCreatorAnim(*this, {.target = node});
	if (playing.action)
		playing.action->setLastFrameCallback(*this, [this, node, action = playing.action.get()] {
			action->setLastFrameCallback(*this, {});
			pushGemEffectNode(node);
		});
	else
		pushGemEffectNode(node);
	return node;
}

void GemEffects::clear()
{
	for (auto &[layout, nodes] : pool_)
		for (auto &node : nodes)
			node->removeFromParent();
	pool_.clear();
}

} // namespace game
