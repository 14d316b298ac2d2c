/*
 * Builds nodes from triangles. Mesh records go from a JSON file through meshOf into a MeshData,
 * which becomes a flat MeshNode or a Model3D with a program state of its own. Bands start from a
 * closed polygon: ZadaDConvertBoundaryData walks its edges, alternating a long edge's middle with
 * a rounded corner, and updateCurveStrip lays the texture along the resulting pairs of points.
 * Waves are a straight strip whose settings go to the "wave" program. For bands the texture and
 * the program state must be on the node before its strip is updated.
 */
#include "app/common/helpers/meshNodes.h"

#include "app/common/ShaderUtil.h"
#include "app/common/helpers/curves.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/Pictures.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/node/Director.h"
#include "engine/space/Node3D.h"

namespace game {

namespace {

// Colours are four numbers a corner, from 0 to 1. A corner that the list doesn't fully cover gets
// the default Color. Numbers outside the range are clamped before the cast, which cuts off the
// fraction: 0.5 * 255 = 127.5 gives 127.
Color colorAt(const MeshData &mesh, size_t corner)
{
	if (mesh.colors.size() < corner * 4 + 4)
		return {};
	auto part = [&](size_t i) { return uint8_t(std::clamp(mesh.colors[corner * 4 + i], 0.0, 1.0) * 255); };
	return {part(0), part(1), part(2), part(3)};
}

// Reads two numbers for each position and each texture point. The loops stop before an incomplete
// group, so an odd number left at the end is dropped instead of being read past the list.
Ref<Node> flatNode(const MeshData &mesh)
{
	MeshNode::Mesh flat;
	for (size_t i = 0; i + 1 < mesh.vertices.size(); i += 2)
		flat.positions.push_back({mesh.vertices[i], mesh.vertices[i + 1]});
	for (size_t i = 0; i + 1 < mesh.uv.size(); i += 2)
		flat.texture.push_back({mesh.uv[i], mesh.uv[i + 1]});
	for (size_t i = 0; i + 3 < mesh.colors.size(); i += 4)
		flat.colors.push_back(colorAt(mesh, i / 4));
	flat.indices.assign(mesh.triangles.begin(), mesh.triangles.end());
	return make<MeshNode>(std::move(flat));
}

// Corners take three numbers of vertices and normals but two of uv. The lists may differ in
// length: vertices alone decide how many corners there are, and whatever is absent from the others
// becomes 0.
Ref<Node> spaceNode(const MeshData &mesh)
{
	auto solid = make<Mesh3D>();
	for (size_t i = 0; i < mesh.vertices.size() / 3; i++) {
		auto at = [&](const std::vector<double> &list, size_t index) { return index < list.size() ? float(list[index]) : 0; };
		Color color = colorAt(mesh, i);
		// The fraction is cut off here: a part of 200 with an alpha of 128 gives 200 * 128 / 255 =
		// 100. Alpha itself is stored unchanged.
		auto times = [&](uint8_t part) { return uint8_t(part * color.a / 255); }; // premultiplied
		solid->corners.push_back({at(mesh.vertices, i * 3), at(mesh.vertices, i * 3 + 1), at(mesh.vertices, i * 3 + 2),
								  at(mesh.uv, i * 2), at(mesh.uv, i * 2 + 1), at(mesh.normals, i * 3),
								  at(mesh.normals, i * 3 + 1), at(mesh.normals, i * 3 + 2), times(color.r), times(color.g),
								  times(color.b), color.a});
	}
	solid->indices.assign(mesh.triangles.begin(), mesh.triangles.end());
	return make<Model3D>(solid);
}

std::vector<double> realsOf(const Value &list)
{
	std::vector<double> numbers;
	for (const Value &item : list.items())
		numbers.push_back(item.toReal());
	return numbers;
}

MeshData meshOf(const Value &record)
{
	MeshData mesh{.vertices = realsOf(record["vertices"]),
				  .normals = realsOf(record["normals"]),
				  .uv = realsOf(record["uv"]),
				  .colors = realsOf(record["colors"])};
	for (const Value &index : record["triangles"].items())
		mesh.triangles.push_back(index.toInt());
	mesh.is3d = record["is3d"].toBool();
	return mesh;
}

// Gives an empty Value when the file can't be read or decoded, after reporting it under a key made
// of the file's name. Both callers test for that before they use the record.
Value readMesh(const std::string &file)
{
	auto read = Json::decode(files().read("meshes/" + file + ".json"));
	if (!read || !read.value)
		reportOnce("mesh " + file, "missing or broken mesh: " + file + " " + read.error);
	return read ? read.value : Value();
}

// The box in x and y alone; for a mesh in space the step of 3 skips z. The first corner replaces
// the default Rect, as uniting with it would pull the point 0,0 into bounds that may lie far from
// it. Without vertices the default Rect comes back.
Rect boundsOf(const MeshData &mesh)
{
	size_t step = mesh.is3d ? 3 : 2;
	Rect bounds;
	for (size_t i = 0; i + 1 < mesh.vertices.size(); i += step) {
		Rect corner{mesh.vertices[i], mesh.vertices[i + 1]};
		bounds = i == 0 ? corner : bounds.unite(corner);
	}
	return bounds;
}

} // namespace

// Without a program the result is empty, so a caller has to test node before using it. The state
// is put on the node first and then filled from param; both the node and the caller hold the same
// state, so later changes through programState reach the node.
ShownMesh ZadaDCreateMeshNode(const MeshData &mesh, Size size, const std::string &shader, const Value &param)
{
	Ref<Program> program = ShaderUtil::getOrCreateProgram(shader);
	if (!program)
		return {};
	ShownMesh made{mesh.is3d ? spaceNode(mesh) : flatNode(mesh), make<ProgramState>(program)};
	made.node->setContentSize(size);
	made.node->setProgramState(made.programState);
	ZadaDSetProgramStateParam(made.programState, param);
	return made;
}

ShownMesh ZadaDCreateMeshNodeByCfg(const std::string &file, const Ref<Node> &parentNode)
{
	Value cfg = readMesh(file);
	if (!cfg)
		return {};
	MeshData mesh = meshOf(cfg["meshData"]);
	ShownMesh made = ZadaDCreateMeshNode(mesh, {1, 1}, cfg["shader"].toText(), cfg["param"]);
	if (!made.node)
		return {};
	Node &node = *made.node;
	const Value &position = cfg["position"], &scale = cfg["scale"], &turn = cfg["rotation"];
	node.setPosition(position.at(1).toReal(), position.at(2).toReal());
	// The second factor falls back to the first, so a record with just one number, say 2, scales
	// by 2 both ways; with none, both are 1.
	node.setScale(scale.at(1).toReal(1), scale.at(2).toReal(scale.at(1).toReal(1)));
	if (turn)
		node.setRotation3D({turn.at(1).toReal(), turn.at(2).toReal(), turn.at(3).toReal()});
	if (cfg["rotation2D"])
		node.setRotation(cfg["rotation2D"].toReal());
	if (cfg["additive"].toBool())
		node.setBlendFunc(Blend::additive());
	// Comes after additive on purpose of order: a record that has both ends up with the factors of
	// blend. A factor that is left out takes the usual value for premultiplied colours.
	if (const Value &blend = cfg["blend"])
		node.setBlendFunc(
			{Blend::Factor(blend.at(1).toInt(Blend::one)), Blend::Factor(blend.at(2).toInt(Blend::oneMinusSrcAlpha))});
	if (auto flat = dynamic_cast<MeshNode *>(&node))
		flat->setAutoCull(!cfg["notAutoCull"].toBool());
	// Only a mesh in space has these settings. setScale3D takes x and y back from the node, so it
	// has to follow setScale above.
	if (auto model = dynamic_cast<Model3D *>(&node)) {
		model->setPositionZ(position.at(3).toReal());
		model->setScale3D({node.getScaleX(), node.getScaleY(), cfg["scaleZ"].toReal(1)});
		model->setDepthTest(cfg["depthTest"].toBool());
	}
	if (cfg["showRect"].toBool()) {
		auto outline = make<DrawNode>();
		outline->rectangle(boundsOf(mesh), {0, 0, 0, 0}, {255, 0, 255}, 1);
		node.addChild(outline, 4, "effectNodeSize");
	}
	if (parentNode)
		parentNode->addChild(made.node, 1);
	return made;
}

// The text is returned even when the file can't be written; that failure is only logged. A mesh
// that can't be read gives an empty text and writes nothing.
std::string ZadaDGetMeshBounds(const std::string &file)
{
	Value cfg = readMesh(file);
	if (!cfg)
		return {};
	Rect box = boundsOf(meshOf(cfg["meshData"]));
	auto pair = [](const char *name, double x, double y) { return format(std::string(name) + "={%f,%f},\n", {x, y}); };
	std::string text = "bounds={\n" + pair("maxPos", box.right(), box.top()) + pair("minPos", box.x, box.y) +
					   pair("center", box.centre().x, box.centre().y) + pair("size", box.width, box.height) + "},\n";
	std::string path = files().writablePath() + "meshData/" + file;
	log(path + "\n" + text);
	if (!files().write(path, text))
		log("can't write " + path);
	return text;
}

// --- bands

namespace {

// In points: drawn pictures may have several pixels for one.
Size sizeOf(const Texture &texture)
{
	Size size = director().pictures().sizeOf(texture.name());
	return size.width > 0 ? size : Size{double(texture.width()), double(texture.height())};
}

constexpr double corner = 60; // how far from a corner the band begins to bend

// One cross-section of the band: low is on the polygon's side, high on the far side.
struct Pair {
	Point low, high;
	Pair moved(Point by) const { return {low + by, high + by}; }
};

// An edge with its direction and the offset that leads across the band. The normal is the
// direction turned a quarter to the left: from 0,0 to 0,100 along is 0,1 and normal is -1,0.
// Nearly level edges get an exactly upright normal, up when they run right and down when they run
// left. Two equal points give a length of 0, which is kept out of the division.
struct Edge {
	Edge(Point a, Point b, double height) : from(a), to(b), length((b - a).length())
	{
		Point way = to - from;
		along = length > 0 ? way * (1 / length) : Point{};
		normal = std::abs(way.y) < 0.001 ? Point{0, way.x < 0 ? -1.0 : 1.0} : Point{-along.y, along.x};
		up = normal * height;
	}
	Pair at(double fraction) const { return Pair{from, from + up}.moved((to - from) * fraction); }
	// Both ends give up 60 to their corners, so a middle remains only above 120.
	bool isLong() const { return length > 2 * corner; }

	Point from, to, along, normal, up;
	double length;
};

// The long middle of an edge, made uneven and smooth again. Gives the pair from which the band bends into the corner.
Pair addMiddle(std::vector<Pair> &strip, const Edge &edge, const Node *node)
{
	constexpr double spacing = 130, strength = 30;
	constexpr int steps = 10;
	Pair first{edge.from + edge.along * corner, edge.from + edge.along * corner + edge.up};
	// For an edge of 400 the middle is 400 - 120 = 280 and count is int(280 / 130) = 2.
	double middle = edge.length - 2 * corner;
	int count = int(middle / spacing);
	if (count <= 1) {
		strip.push_back(first);
		return first;
	}
	// The edge's two ends serve only as outer neighbours for the interpolation and never enter the
	// strip themselves. With a count of 2 there are five samples: the start, three along the
	// middle, and the end.
	std::vector<Pair> samples{edge.at(0)};
	for (int i = 0; i <= count; i++) {
		Pair sample = first.moved(edge.along * (middle * i / count));
		// The first and last sample stay on the straight edge. addCorner works out where the next
		// edge begins without any noise, so shifting them would tear the band at the corner.
		if (i > 0 && i < count) {
			Point place = edge.at(double(i) / count).low;
			if (node && node->getParent()) {
				place = node->transform()(place);
				place = {std::floor(place.x), std::floor(place.y)};
			}
			// Low and high move together along the normal, so the band keeps its height while its
			// course wavers. The noise depends on the place alone, which gives the same shape each
			// time for the same polygon and position.
			sample = sample.moved(edge.normal * (strength * PerlinNoise(place.x, place.y, 0.025, 2)));
		}
		samples.push_back(sample);
	}
	samples.push_back(edge.at(1));
	// Smooths between neighbouring samples, each stretch needing one sample before and one after
	// it. Five samples give two stretches of 1 + 10 pairs, so 22 pairs.
	for (size_t i = 1; i + 2 < samples.size(); i++) {
		const Pair &before = samples[i - 1], &from = samples[i], &to = samples[i + 1], &after = samples[i + 2];
		strip.push_back(from);
		for (int step = 1; step <= steps; step++) {
			double t = double(step) / steps;
			strip.push_back({ZadaDCubicInterpolate(before.low, from.low, to.low, after.low, t),
							 ZadaDCubicInterpolate(before.high, from.high, to.high, after.high, t)});
		}
	}
	return strip.back();
}

// Rounds the corner with two quadratic Bezier curves, one for each side of the band, that are
// drawn towards the corner in six steps.
void addCorner(std::vector<Pair> &strip, const Pair &from, const Edge &edge, const Edge &next, double height)
{
	constexpr int steps = 6;
	// Has to match where the next edge takes up the strip: 60 along it when it is long, else its
	// middle, which ZadaDConvertBoundaryData then uses as from.
	Pair to = next.isLong() ? Pair{next.from, next.from + next.up}.moved(next.along * corner) : next.at(0.5);
	Point outwards = (edge.normal + next.normal) * 0.5;
	double length = outwards.length();
	// The outer control point lies at the band's height along the mean of both normals. Normals
	// 0,1 and -1,0 have the mean -0.5,0.5; with a height of 20 that becomes about -14.1,14.1.
	// Opposite normals cancel out, and then the point stays on the corner instead of being divided
	// by 0.
	Pair bend{edge.to, edge.to + (length > 0 ? outwards * (height / length) : Point{})};
	for (int step = 1; step <= steps; step++) {
		double t = double(step) / steps;
		strip.push_back(
			{ZadaDCalcQuadBezier(from.low, bend.low, to.low, t), ZadaDCalcQuadBezier(from.high, bend.high, to.high, t)});
	}
}

} // namespace

std::vector<Point> ZadaDConvertBoundaryData(const Node *node, std::vector<Point> polygon, double boundaryHeight)
{
	// Coordinates this close to 0 are made exactly 0 in this function's own copy of the polygon.
	for (Point &point : polygon)
		for (double *number : {&point.x, &point.y})
			if (std::abs(*number) < 0.001)
				*number = 0;
	std::vector<Pair> strip;
	size_t count = polygon.size();
	for (size_t i = 0; i < count; i++) {
		// The indices wrap round, so the last edge leads back to the first point and its corner
		// bends into the first edge. An empty polygon never gets here and gives no points.
		Edge edge(polygon[i], polygon[(i + 1) % count], boundaryHeight), next(edge.to, polygon[(i + 2) % count], boundaryHeight);
		Pair from = edge.isLong() ? addMiddle(strip, edge, node) : edge.at(0.5);
		addCorner(strip, from, edge, next, boundaryHeight);
	}
	std::vector<Point> points;
	// Low before high, pair after pair: a triangle strip needs this alternation, and
	// updateCurveStrip counts on it for its texture points.
	for (const Pair &pair : strip)
		points.insert(points.end(), {pair.low, pair.high});
	return points;
}

// The band is as high as the texture, in points. Without a texture nothing changes.
void updateCurveNode(MeshNode &node, const std::vector<Point> &polygon, Color color)
{
	if (const Ref<Texture> &texture = node.getTexture())
		updateCurveStrip(node, ZadaDConvertBoundaryData(&node, polygon, sizeOf(*texture).height), color);
}

void updateCurveStrip(MeshNode &node, std::vector<Point> boundaryData, Color color)
{
	const Ref<Texture> &texture = node.getTexture();
	if (!texture)
		return;
	Size size = sizeOf(*texture);
	MeshNode::Mesh band{.positions = std::move(boundaryData), .strip = true};
	double way = 0;
	// Sums the way along the high side, comparing each pair's second point with that of the pair
	// before. With a picture 100 wide, a way of 250 gives 2.5, so the picture repeats two and a
	// half times. Across the band, 1 belongs to the low side and 0 to the high one.
	for (size_t i = 0; i + 1 < band.positions.size(); i += 2) {
		if (i > 0)
			way += (band.positions[i + 1] - band.positions[i - 1]).length();
		double along = way / size.width;
		band.texture.insert(band.texture.end(), {Point{along, 1}, Point{along, 0}});
	}
	node.setMesh(std::move(band));
	// Needs a program state on the node, which is why curveNode sets one before its first update.
	node.getProgramState()->set("line_color", c4fFromc3b(color));
}

// Each edge in a colour of its own, the strip's pairs as points, and its triangles.
static Ref<Node> drawingOf(const std::vector<Point> &polygon, const std::vector<Point> &strip)
{
	auto drawing = make<DrawNode>();
	auto part = [] { return uint8_t(randomWhole(0, 255)); };
	for (size_t i = 0; i < polygon.size(); i++)
		drawing->line(polygon[i], polygon[(i + 1) % polygon.size()], {part(), part(), part()});
	for (size_t i = 0; i < strip.size(); i++) {
		drawing->dot(strip[i], 5, {0, 255, 0});
		// Joining each point to the next two draws all sides of the strip's triangles; the limit
		// keeps the last points from reaching past the end.
		for (size_t next = i + 1; next < std::min(i + 3, strip.size()); next++)
			drawing->line(strip[i], strip[next], {255, 0, 0});
	}
	return drawing;
}

static Ref<MeshNode> curveNode(const Ref<Texture> &texture, const std::vector<Point> &polygon, Color color, bool isDebugDraw)
{
	if (!texture)
		return {};
	// Repeating along the band is what lets texture points exceed 1; across it the edge is held,
	// so that the top row doesn't show at the bottom. This is set on the texture itself, not on
	// the node.
	texture->setWrap(Texture::Wrap::repeat, Texture::Wrap::edge);
	auto node = make<MeshNode>();
	node->setTexture(texture);
	node->setContentSize(sizeOf(*texture));
	node->setProgramState(make<ProgramState>(ShaderUtil::getOrCreateProgram("curve")));
	updateCurveNode(*node, polygon, color);
	// Must follow the update, as it draws the points of the finished mesh.
	if (isDebugDraw)
		node->addChild(drawingOf(polygon, node->getMesh().positions), 1);
	return node;
}

// What a node shows, in a texture of its own: it may stand in a sheet with others.
static Ref<Texture> pictureOf(const Sprite &shown)
{
	const Ref<SpriteFrame> &frame = shown.getSpriteFrame();
	if (!frame || !frame->texture)
		return {};
	// A frame that covers its whole texture can use it directly. A part of a sheet can't, since
	// repeating would bring in its neighbours.
	bool isWhole = frame->area.width >= frame->texture->width() && frame->area.height >= frame->texture->height();
	return isWhole ? frame->texture : director().pictures().ownTexture(frame->name);
}

Ref<MeshNode> ZadaDCreateCurveNode(const std::string &picture, const std::vector<Point> &polygon, Color color, bool isDebugDraw)
{
	return curveNode(director().pictures().ownTexture(picture), polygon, color, isDebugDraw);
}

Ref<MeshNode> ZadaDCreateCurveNode(const Sprite &shown, const std::vector<Point> &polygon, Color color, bool isDebugDraw)
{
	return curveNode(pictureOf(shown), polygon, color, isDebugDraw);
}

// --- flags

static Ref<MeshNode> waveNode(const Ref<Texture> &texture, const Wave &wave)
{
	if (!texture)
		return {};
	auto [width, height] = sizeOf(*texture);
	MeshNode::Mesh strip{.strip = true};
	// Both ends count, so 20 segments make 21 pairs. segments has to be at least 1, because along
	// is divided by it.
	for (int i = 0; i <= wave.segments; i++) {
		double along = double(i) / wave.segments;
		strip.positions.insert(strip.positions.end(), {Point{along * width, 0}, Point{along * width, height}});
		strip.texture.insert(strip.texture.end(), {Point{along, 1}, Point{along, 0}});
	}
	auto node = make<MeshNode>(std::move(strip));
	node->setTexture(texture);
	node->setContentSize(width, height);
	auto state = make<ProgramState>(ShaderUtil::getOrCreateProgram("wave"));
	// The default runs through 3 * pi over the full width: for a picture 300 wide w is about
	// 0.0314. The default for Amax is 8 when the height is 80.
	state->set("w", float(wave.w.value_or(3 * M_PI / width)));
	state->set("phi", float(wave.phi));
	state->set("Amin", 0.f);
	state->set("Amax", float(wave.A.value_or(0.1 * height)));
	state->set("width", float(width));
	state->set("speed", float(wave.speed));
	node->setProgramState(state);
	return node;
}

Ref<MeshNode> ZadaDCreateWaveNode(const std::string &picture, const Wave &wave)
{
	return waveNode(director().pictures().ownTexture(picture), wave);
}

Ref<MeshNode> ZadaDCreateWaveNode(const Sprite &shown, const Wave &wave)
{
	return waveNode(pictureOf(shown), wave);
}

} // namespace game
