/*
 * Draws a mesh of the game's own, or calls back for custom drawing. setMesh() checks the indices
 * and turns them into plain triangles with bounds; draw() moves the corners into the world only
 * after a change and otherwise passes on the ones it kept.
 */
#include "engine/draw/MeshNode.h"

#include "engine/base/Log.h"

namespace engine {

void MeshNode::setMesh(Mesh mesh)
{
	mesh_ = std::move(mesh);
	// Emptied before the check, so a rejected mesh draws nothing rather than the previous one.
	triangles_.clear();
	redraw_ = true;
	std::vector<uint16_t> indices = mesh_.indices;
	if (indices.empty())
		for (size_t i = 0; i < mesh_.positions.size(); i++)
			indices.push_back(uint16_t(i));
	size_t count = mesh_.positions.size();
	if (count > 65535 || std::any_of(indices.begin(), indices.end(), [&](uint16_t i) { return i >= count; })) {
		reportTrouble("a mesh has " + std::to_string(count) + " corners, which its indices don't fit");
		return;
	}
	if (!mesh_.strip) {
		// Drops an unfinished triangle: 7 indices become 6.
		indices.resize(indices.size() / 3 * 3);
		triangles_ = std::move(indices);
	} else {
		// Indices 0, 1, 2, 3 give the triangles 0, 1, 2 and 1, 2, 3.
		for (size_t i = 2; i < indices.size(); i++)
			triangles_.insert(triangles_.end(), {indices[i - 2], indices[i - 1], indices[i]});
	}
	bounds_ = {};
	for (size_t i = 0; i < count; i++) {
		Rect point{mesh_.positions[i].x, mesh_.positions[i].y, 0, 0};
		// The first point replaces the empty rectangle, which would otherwise pull the origin into
		// the bounds.
		bounds_ = i ? bounds_.unite(point) : point;
	}
}

void MeshNode::draw(Painter &painter, const DrawState &state, bool changed)
{
	if (triangles_.empty() || (cull_ && !painter.sees(state.world.box(bounds_))))
		return;
	// The exchange stands first so that the flag is cleared even when changed is set.
	if (std::exchange(redraw_, false) || changed) {
		corners_.resize(mesh_.positions.size());
		for (size_t i = 0; i < corners_.size(); i++) {
			Point at = state.world(mesh_.positions[i]);
			// Texture and colour lists may be shorter than the positions; the rest is plain and
			// takes the node's tint.
			Point texture = i < mesh_.texture.size() ? mesh_.texture[i] : Point{Vertex::plain, 0};
			corners_[i] = {float(at.x), float(at.y), float(texture.x), float(texture.y),
						   i < mesh_.colors.size() ? state.tintOf(mesh_.colors[i]) : state.tint};
		}
	}
	painter.triangles(state.material(texture_ ? texture_.get() : nullptr), corners_.data(), corners_.size(), triangles_.data(),
					  triangles_.size());
}

void MeshNode::copyTo(Node &copy) const
{
	auto &other = static_cast<MeshNode &>(copy);
	// Through setMesh(), so the copy gets triangles and bounds too.
	other.setMesh(mesh_);
	other.texture_ = texture_;
	other.cull_ = cull_;
	Node::copyTo(copy);
}

void MeshNode::onDispose()
{
	texture_ = nullptr;
	Node::onDispose();
}

void CustomDrawNode::draw(Painter &painter, const DrawState &state, bool)
{
	// Callback and transform are captured by value, so the closure needs neither this node nor the
	// state later.
	if (callback_)
		painter.custom([callback = callback_, world = state.world] { callback(world); });
}

void CustomDrawNode::copyTo(Node &copy) const
{
	static_cast<CustomDrawNode &>(copy).callback_ = callback_;
	Node::copyTo(copy);
}

void CustomDrawNode::onDispose()
{
	callback_ = {};
	Node::onDispose();
}

} // namespace engine
