/*
 * Each layer's position is worked out from the node's own and written anew whenever the node is
 * moved, so a position set on the child directly lasts only until then.
 */
#include "engine/node/ParallaxNode.h"

namespace engine {

void ParallaxNode::addChild(const Ref<Node> &child, int z, Point ratio, Point offset)
{
	Node::addChild(child, z);
	if (!child || child->getParent() != this)
		return; // which has been told
	layers_.push_back({child, ratio, offset});
	place(layers_.back());
}

void ParallaxNode::setPosition(Point position)
{
	Node::setPosition(position);
	for (auto &layer : layers_)
		place(layer);
}

void ParallaxNode::place(const Layer &layer) const
{
	Point at = getPosition();
	// The child already goes along with its parent, hence the minus 1: at x 100, ratio 0.2 and
	// offset 10 give -70.
	layer.node->setPosition(layer.offset.x + at.x * (layer.ratio.x - 1), layer.offset.y + at.y * (layer.ratio.y - 1));
}

void ParallaxNode::onChildrenChanged()
{
	std::erase_if(layers_, [this](auto &layer) { return layer.node->getParent() != this; });
}

Ref<Node> ParallaxNode::clone() const
{
	Ref<Node> copy = Node::clone();
	for (auto &layer : layers_) {
		// Layers are matched by index, which needs the copy's children in the same order.
		auto at = std::find(getChildren().begin(), getChildren().end(), layer.node) - getChildren().begin();
		static_cast<ParallaxNode &>(*copy).layers_.push_back({copy->getChildren()[size_t(at)], layer.ratio, layer.offset});
	}
	return copy;
}

void ParallaxNode::onDispose()
{
	layers_.clear();
	Node::onDispose();
}

} // namespace engine
