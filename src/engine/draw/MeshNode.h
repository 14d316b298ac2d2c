#pragma once

#include "engine/draw/Painter.h"
#include "engine/node/Node.h"

namespace engine {

// Draws triangles of its own, plain or with a texture, mostly with a GPU program (setProgramState).
class MeshNode : public Node {
public:
	struct Mesh {
		std::vector<Point> positions;
		std::vector<Point> texture;    // 0 to 1, from the top left; or none
		std::vector<Color> colors;     // or none
		std::vector<uint16_t> indices; // from 0, three a triangle; none: the positions in turn
		bool strip = false;            // each index after the second adds a triangle
	};
	MeshNode() = default;
	explicit MeshNode(Mesh mesh) { setMesh(std::move(mesh)); }
	const char *kind() const override { return "MeshNode"; }

	void setMesh(Mesh mesh); // one whose indices lead nowhere is reported and left out
	const Mesh &getMesh() const { return mesh_; }
	void setTexture(const Ref<Texture> &texture) { texture_ = texture; }
	const Ref<Texture> &getTexture() const { return texture_; }
	Rect getBounds() const { return bounds_; }
	void setAutoCull(bool cull) { cull_ = cull; } // what lies outside the picture is left out; on by default

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<MeshNode>(); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	Mesh mesh_;
	std::vector<uint16_t> triangles_;
	std::vector<Vertex> corners_;
	Ref<Texture> texture_;
	Rect bounds_;
	bool cull_ = true, redraw_ = true;
};

// Draws with GL calls of its own each frame, at its place among the other nodes.
class CustomDrawNode : public Node {
public:
	using Callback = std::function<void(const Affine &world)>;
	explicit CustomDrawNode(Callback callback = {}) : callback_(std::move(callback)) {}
	const char *kind() const override { return "CustomDrawNode"; }
	void setCallback(Callback callback) { callback_ = std::move(callback); }

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<CustomDrawNode>(); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	Callback callback_;
};

} // namespace engine
