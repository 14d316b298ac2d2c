#pragma once

#include "app/common/math/Vec.h"

namespace game {

// Triangles for the 3D test screens. All lists are flat; indices count from 0.
struct MeshData {
	std::vector<double> vertices, normals; // three numbers a vertex
	std::vector<double> uv;                // two
	std::vector<double> colors = {};       // four of 0 to 1, or none
	std::vector<int> triangles;            // three indices
	math::Vec3 minPos, maxPos;             // only of a made sphere
	double boundingRadius = 0;
	bool is3d = false; // drawn as a 3D object
};

// A ball in so many rings of so many pieces, seen from outside; its texture's seam lies on the -x side.
MeshData createSphere(double radius = 0.5, int segments = 32);
// That of radius 1 and 32 segments, with the six decimals of a written mesh.
MeshData sphere_meshData();

} // namespace game
