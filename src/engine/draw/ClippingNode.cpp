/*
 * Draws the children between pushing a stencil to the painter and popping it again. The stencil is
 * either a part of this node, which moves with it, or a node that has its parent elsewhere and is
 * drawn at that parent's place.
 */
#include "engine/draw/ClippingNode.h"

#include "engine/draw/Painter.h"

namespace engine {

void ClippingNode::setStencil(const Ref<Node> &stencil)
{
	if (stencil == stencil_)
		return;
	// A stencil that lives elsewhere keeps its parent.
	if (stencil_ && stencil_->getParent() == this)
		stencil_->removeFromParent();
	stencil_ = stencil;
	if (stencil_ && !stencil_->getParent())
		addPart(stencil_);
}

void ClippingNode::drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last)
{
	if (!stencil_) {
		Node::drawChildren(painter, state, first, last);
		return;
	}
	painter.pushStencil(
		[&] {
			DrawState place;
			const Node *parent = stencil_->getParent();
			place.world = state.world;
			place.version = state.version;
			if (parent != this) { // who moves it, moves it without this node knowing
				place.world = parent ? parent->worldTransform() : Affine();
				place.settle();
			}
			stencil_->visitAnyway(painter, place);
		},
		inverted_, threshold_ < 1 ? threshold_ : -1);
	Node::drawChildren(painter, state, first, last);
	painter.popClip();
}

void ClippingNode::copyTo(Node &copy) const
{
	auto &other = static_cast<ClippingNode &>(copy);
	other.inverted_ = inverted_;
	other.threshold_ = threshold_;
	// An own stencil is cloned along; one from elsewhere is shared by both nodes.
	if (stencil_)
		other.setStencil(stencil_->getParent() == this ? stencil_->clone() : stencil_);
	Node::copyTo(copy);
}

void ClippingNode::onDispose()
{
	Node::onDispose();
	stencil_ = nullptr;
}

} // namespace engine
