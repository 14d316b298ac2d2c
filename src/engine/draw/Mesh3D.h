#pragma once

#include "engine/draw/DrawState.h"
#include "engine/draw/Matrix.h"

#include <memory>
#include <vector>

namespace engine {

// Triangles or lines in space that stay on the GPU once they have been drawn. Model3D nodes show them; several may share one.
class Mesh3D : public Object {
public:
	struct Corner {
		float x = 0, y = 0, z = 0, u = 0, v = 0;    // u and v from the upper left
		float nx = 0, ny = 0, nz = 0;               // where the surface looks; without it no light falls on it
		uint8_t r = 255, g = 255, b = 255, a = 255; // premultiplied
	};
	std::vector<Corner> corners;
	// A corner of a figure with bones goes with up to four joints of its model, with each as far as it weighs of 255. Weights
	// after one that is 0 don't count.
	struct Skin {
		uint8_t joints[4] = {}, weights[4] = {255, 0, 0, 0};
	};
	std::vector<Skin> skins; // one a corner; or none, and the mesh is stiff
	static constexpr size_t mostJoints = 60;
	std::vector<uint16_t> indices; // from 0; three a triangle or two a line
	bool lines = false;

	// All of them about the origin, unless told otherwise.
	// One unit wide and high; looks along z. Its picture is laid out on it so many times.
	static Ref<Mesh3D> plane(Point pictures = {1, 1});
	static Ref<Mesh3D> box(Color color = {});                  // one unit in each direction
	static Ref<Mesh3D> ball(Color color = {});                 // of that width
	static Ref<Mesh3D> cone(Color color = {}, double top = 0); // as wide and high, its point upwards; top: how wide it ends
	struct Line {
		Vec3 from, to;
		Color color;
	};
	static Ref<Mesh3D> of(const std::vector<Line> &lines);

	// --- for the GL layer
	struct GpuSide {
		uint64_t owner = 0;
		uint32_t corners = 0, indices = 0, skins = 0;
		std::weak_ptr<std::vector<GpuSide>> dropped; // where names go when the mesh ends
	};
	GpuSide gpu;

protected:
	void onDispose() override;
};

// A mesh as it is seen at one place of the picture.
struct SeenMesh {
	Ref<Mesh3D> mesh;
	Matrix toPicture; // from the mesh to the target, perspective included
	Matrix toEye;     // from the mesh to what the eye has at the origin, looking along -z
	Tint tint;
	bool depthTest = true, depthWrite = true; // what is nearer hides it; it hides what is farther
	bool forgetsDepth = false;                // nothing that has been drawn before hides it or what follows
	bool hidesBack = false;                   // triangles seen clockwise aren't drawn
	std::vector<float> joints = {};           // of a mesh with skins: where each has come to, three rows of a matrix
};

} // namespace engine
