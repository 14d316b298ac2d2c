#pragma once

#include "engine/draw/Painter.h"
#include "engine/node/Node.h"

namespace engine {

// Draws its children into a texture as large as the screen and shows that in their place, so that a program of the
// node (setProgramState) works on all of them as one picture. Switched off, it is a plain node.
class GridNode : public Node {
public:
	const char *kind() const override { return "GridNode"; }
	void setGridActive(bool active);
	bool isGridActive() const { return active_; }
	void setGridRect(const Rect &world); // only that much of the picture is shown; empty: all of it
	const Rect &getGridRect() const { return rect_; }

protected:
	void drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last) override;
	Ref<Node> makeClone() const override { return make<GridNode>(); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	bool active_ = true;
	Rect rect_;
	Ref<Texture> pages_[2]; // of children of negative z and of the others
};

} // namespace engine
