#pragma once

#include "engine/draw/Mesh3D.h"
#include "engine/draw/Texture.h"
#include "engine/node/Node.h"

namespace engine {

// What one camera sees: takes things in space while their tree is walked, then draws them in the right order.
//
// Solid things come first, in the order of the tree; then all that light shines through, the farthest first.
class View3D {
public:
	struct Frame { // where the camera's picture comes to: these points of a flat place
		Rect points;
		Affine world;
	};
	View3D(Painter &painter, const Matrix &toEye, const Matrix &lens, const Frame &frame, uint16_t flag);
	~View3D(); // draws
	View3D(const View3D &) = delete;
	static View3D *current(); // that takes what is drawn now; null: things are drawn flat

	void add(class Node3D &node, const DrawState &state);
	Matrix toEye() const { return toEye_; }
	Matrix toPicture() const { return toPicture_; }
	// The flat place at which something upright shows itself that stands there; nothing when that is behind the eye.
	std::optional<Affine> uprightAt(const Matrix &place) const;
	bool takeDepth() { return std::exchange(forgetsDepth_, false); } // whether nothing has been drawn yet that hides other things

private:
	struct Seen {
		Matrix place;
		double distance;
		bool transparent;
		Node3D *node;
		const DrawState *state;
	};
	Painter &painter_;
	Matrix toEye_, toFlat_, toPicture_;
	uint16_t flag_;
	bool forgetsDepth_ = true;
	View3D *outer_; // the current one before
	std::vector<Seen> seen_;
};

// A node that stands in space: x to the right, y up, z towards the viewer. Its children do so from there.
//
// Below a World3D it is seen by the cameras in there. Anywhere else it stands among flat nodes: their points are its
// units, the screen is the plane z = 0, and it is drawn at its place in their order. Positions, scales and turns of
// Node are its own too, so the usual actions move it; the content size and the anchor mean nothing here.
class Node3D : public Node {
public:
	const char *kind() const override { return "Node3D"; }

	Vec3 getPosition3D() const { return {getPositionX(), getPositionY(), z_}; }
	void setPosition3D(Vec3 position);
	double getPositionZ() const { return z_; }
	void setPositionZ(double z) { z_ = z; }
	Vec3 getScale3D() const { return {getScaleX(), getScaleY(), scaleZ_}; }
	void setScale3D(Vec3 scale);
	void setScale3D(double scale) { setScale3D({scale, scale, scale}); }
	Matrix matrix() const;                // to the parent
	void setMatrix(const Matrix &matrix); // of moves, turns and scales
	Matrix worldMatrix() const;           // to the world, or to the screen's points

	// Only cameras with one of these bits draw it; all do by default.
	uint16_t getCameraMask() const { return cameraMask_; }
	void setCameraMask(uint16_t mask, bool descendants = true);

	virtual bool isTransparent() const { return false; }
	virtual void drawSeen(Painter &, View3D &, const DrawState &, const Matrix & /*place*/) {} // when its turn has come

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	void drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last) override;
	virtual bool isSeen() const { return false; } // has a picture of its own
	Ref<Node> makeClone() const override { return make<Node3D>(); }
	void copyTo(Node &copy) const override;

private:
	double z_ = 0, scaleZ_ = 1;
	uint16_t cameraMask_ = 0xffff;
};

// Shows a mesh: a plane, a part of a figure. Texture, program (setProgramState) and blend are each model's own.
class Model3D : public Node3D {
public:
	Model3D() = default;
	explicit Model3D(const Ref<Mesh3D> &mesh) : mesh_(mesh) {}
	const char *kind() const override { return "Model3D"; }

	void setMesh(const Ref<Mesh3D> &mesh) { mesh_ = mesh; }
	const Ref<Mesh3D> &getMesh() const { return mesh_; }
	void setTexture(const Ref<Texture> &texture) { texture_ = texture; }
	const Ref<Texture> &getTexture() const { return texture_; }
	void setTransparent(bool transparent) { transparent_ = transparent; } // drawn after solid things, the farthest first
	bool isTransparent() const override { return transparent_; }
	void setDepthTest(bool test) { depthTest_ = test; }
	void setDepthWrite(bool write) { depthWrite_ = write; }
	void setCullFace(bool cull) { cull_ = cull; } // off by default: both sides are seen
	// The mesh's skins follow these from where they stand now. They stand in this world, mostly below this model; a
	// clone has none.
	void setJoints(const std::vector<Ref<Node3D>> &joints);

	void drawSeen(Painter &painter, View3D &view, const DrawState &state, const Matrix &place) override;

protected:
	bool isSeen() const override { return !!mesh_; }
	Ref<Node> makeClone() const override { return make<Model3D>(mesh_); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	Ref<Mesh3D> mesh_;
	Ref<Texture> texture_;
	struct Joint {
		Ref<Node3D> node;
		Matrix unbound; // from the model to the joint, as they stood at the beginning
	};
	std::vector<Joint> joints_;
	bool transparent_ = false, depthTest_ = true, depthWrite_ = true, cull_ = false;
};

// Flat nodes in space: whatever it holds is drawn upright, smaller when it is far away. Nothing hides a part of it.
class Billboard : public Node3D {
public:
	const char *kind() const override { return "Billboard"; }
	bool isTransparent() const override { return true; }
	void drawSeen(Painter &painter, View3D &view, const DrawState &state, const Matrix &place) override;

protected:
	void draw(Painter &, const DrawState &, bool) override {}
	void drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last) override;
	Ref<Node> makeClone() const override { return make<Billboard>(); }

private:
	DrawState placed_; // of the children, at their place in the picture
};

} // namespace engine
