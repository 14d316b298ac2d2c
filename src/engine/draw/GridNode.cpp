/*
 * Draws a range of children into a page, then puts that page on the target as one quad with the
 * node's program and blend. While inactive, it leaves drawing to Node and holds no pages.
 */
#include "engine/draw/GridNode.h"

namespace engine {

void GridNode::setGridActive(bool active)
{
	active_ = active;
	if (!active)
		pages_[0] = pages_[1] = nullptr;
}

void GridNode::setGridRect(const Rect &world)
{
	rect_ = world;
}

void GridNode::drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last)
{
	if (!active_) {
		Node::drawChildren(painter, state, first, last);
		return;
	}
	Ref<Texture> &page = pages_[first > 0];
	painter.pushPage(page);
	Node::drawChildren(painter, state, first, last);
	painter.popPage();
	// Cut to the view, which the page covers; if nothing is left, no quad is made.
	Rect all = painter.view(), shown = rect_ == Rect() ? all : all.intersect(rect_);
	Material material;
	material.texture = page.get();
	material.program = getProgramState().get();
	if (ownLook())
		material.blend = ownLook()->blend;
	Vertex *to = shown.width > 0 && shown.height > 0 ? painter.quads(material, 1) : nullptr;
	for (int i = 0; to && i < 4; i++) { // pages stand bottom up
		// Bit 0 of i picks right, bit 1 top. In a view from x = 100, 800 wide, a corner at 300
		// gets 0.25.
		Point at{i & 1 ? shown.right() : shown.x, i & 2 ? shown.top() : shown.y};
		*to++ = {float(at.x), float(at.y), float((at.x - all.x) / all.width), float((at.y - all.y) / all.height), {}};
	}
}

void GridNode::copyTo(Node &copy) const
{
	auto &other = static_cast<GridNode &>(copy);
	other.active_ = active_;
	other.rect_ = rect_;
	Node::copyTo(copy);
}

void GridNode::onDispose()
{
	pages_[0] = pages_[1] = nullptr;
	Node::onDispose();
}

} // namespace engine
