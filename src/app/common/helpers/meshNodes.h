#pragma once

#include "app/common/primitive/sphere.h"
#include "engine/base/Value.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/MeshNode.h"
#include "engine/draw/Sprite.h"

// Nodes that show triangles of their own with a GPU program: flat shapes, things in space, bands and flags.
namespace game {

struct ShownMesh {
	Ref<Node> node; // a MeshNode, or a Model3D for a mesh in space
	Ref<ProgramState> programState;
};
// The program by its name; its settings as ZadaDSetProgramStateParam takes them.
ShownMesh ZadaDCreateMeshNode(const MeshData &mesh, Size size, const std::string &shader, const Value &param = {});

// The same from a file of res/meshes: a record with meshData (vertices, uv, triangles, normals, colors, is3d), shader, param, and
// how it stands: position, scale, scaleZ, rotation (of three angles), rotation2D; additive or blend (two factors), depthTest,
// notAutoCull; showRect draws its bounds.
ShownMesh ZadaDCreateMeshNodeByCfg(const std::string &file, const Ref<Node> &parentNode = nullptr);
// The bounds of such a mesh as a text, which also goes to the console and to meshData/ in the writable folder.
std::string ZadaDGetMeshBounds(const std::string &file);

// A band of that height on the left of a closed polygon's edges, with uneven sides and round corners. Where a node is given, its
// place in the parent decides how uneven they are, so that bands of neighbours fit together. The points of the strip come in
// pairs, the one on the polygon first.
std::vector<Point> ZadaDConvertBoundaryData(const Node *node, std::vector<Point> polygon, double boundaryHeight);

// Such a band with a picture that repeats along it; updateCurveNode() gives it another polygon. isDebugDraw draws the polygon and
// the strip over it.
Ref<MeshNode> ZadaDCreateCurveNode(const std::string &picture, const std::vector<Point> &polygon, Color color = {},
								   bool isDebugDraw = false);
Ref<MeshNode> ZadaDCreateCurveNode(const Sprite &shown, const std::vector<Point> &polygon, Color color = {},
								   bool isDebugDraw = false); // with the picture that a node shows
void updateCurveNode(MeshNode &node, const std::vector<Point> &polygon, Color color = {});
void updateCurveStrip(MeshNode &node, std::vector<Point> boundaryData, Color color = {}); // with a strip that is known already

// A picture that waves like a flag, more towards its right end.
struct Wave {
	int segments = 20;
	std::optional<double> A = {}, w = {}; // how far, and how closely: else a tenth of the height, and one and a half waves
	double phi = 0, speed = 70;
};
Ref<MeshNode> ZadaDCreateWaveNode(const std::string &picture, const Wave &wave = {});
Ref<MeshNode> ZadaDCreateWaveNode(const Sprite &shown, const Wave &wave = {});

} // namespace game
