/*
 * Builds a sphere as a grid of rings from the bottom pole to the top, then joins neighbouring grid
 * points into triangles.
 */
#include "app/common/primitive/sphere.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"

namespace game {

MeshData createSphere(double radius, int segments)
{
	log(format("segments = %d", {segments}));
	MeshData mesh;
	for (int lat = 0; lat <= segments; lat++)
		for (int lon = 0; lon <= segments; lon++) {
			// The last lon repeats the place of the first with a u of 1 instead of 0, so the
			// texture closes. segments must be above 0.
			double theta = lat * math::PI / segments, phi = lon * 2 * math::PI / segments - math::PI / 2;
			for (double part : {std::sin(phi) * std::sin(theta), -std::cos(theta), std::cos(phi) * std::sin(theta)}) {
				mesh.normals.push_back(part);
				mesh.vertices.push_back(part * radius);
			}
			mesh.uv.push_back(static_cast<double>(lon) / segments);
			mesh.uv.push_back(static_cast<double>(lat) / segments);
		}
	for (int lat = 0; lat < segments; lat++)
		for (int lon = 0; lon < segments; lon++) {
			// A ring has segments + 1 points: with 32 segments, lat 1 and lon 0 give a = 33 and b
			// = 66.
			int a = lat * (segments + 1) + lon, b = a + segments + 1;
			mesh.triangles.insert(mesh.triangles.end(), {a, a + 1, b, a + 1, b + 1, b});
		}
	mesh.minPos = {-radius, -radius, -radius};
	mesh.maxPos = {radius, radius, radius};
	mesh.boundingRadius = radius;
	return mesh;
}

MeshData sphere_meshData()
{
	MeshData ball = createSphere(1), written;
	// Bounds and radius are not carried over and keep their defaults.
	for (auto list : {&MeshData::vertices, &MeshData::normals, &MeshData::uv})
		for (double number : ball.*list)
			(written.*list).push_back(std::round(number * 1e6) / 1e6);
	written.triangles = ball.triangles;
	written.is3d = true;
	return written;
}

} // namespace game
