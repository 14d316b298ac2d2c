/*
 * Turns JSON records into trees of 3D nodes. build takes one record, lets nodeOf choose the kind
 * of node, places it and goes on with the children; a modelPath leads through loadModel into
 * another file, whose figure is built the same way. Cameras are gathered into one list on the way
 * down. A missing model is reported and shown as a plain box, so building goes on.
 */
#include "engine/space/SceneTable.h"

#include "engine/base/Log.h"
#include "engine/draw/Mesh3D.h"
#include "engine/draw/Pictures.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/node/Director.h"
#include "engine/space/Keyframes.h"

namespace engine {

namespace {

Value readRecord(const std::string &folder, const std::string &name)
{
	std::string file = folder + name + ".json";
	if (!FileUtils::isSafeName(file))
		return {};
	auto read = Json::decode(files().read(file));
	// A missing file stays silent here, as the callers decide whether it matters; only one that
	// exists but can't be decoded is reported.
	if (!read && files().isFileExist(file))
		reportOnce(file, file + ": " + read.error);
	return read.value;
}

std::string stemOf(const std::string &path)
{
	size_t begin = path.rfind('/') + 1; // 0 without a folder
	// "models/hero.c3b" begins at 7 and has its dot at 11, which gives 4 letters, "hero". A dot in
	// a folder's name doesn't count.
	return path.substr(begin, path.rfind('.') > begin ? path.rfind('.') - begin : path.npos);
}

Vec3 threeOf(const Value &list, Vec3 otherwise = {})
{
	return list.isList() ? Vec3{list.at(1).toReal(), list.at(2).toReal(), list.at(3).toReal()} : otherwise;
}

Ref<Mesh3D> meshOf(const Value &record)
{
	std::string shape = record["shape"].toText(), hex = record["color"].toText("#ffffff"); // "#rrggbb"
	Color color = Color::of(uint32_t(std::strtoul(hex.c_str() + 1, nullptr, 16)));
	if (shape == "plane")
		return Mesh3D::plane();
	if (shape == "ball")
		return Mesh3D::ball(color);
	if (shape == "cone" || shape == "post")
		return Mesh3D::cone(color, shape == "post" ? 1 : 0);
	// An unknown shape is a box; only an empty one gives no mesh.
	return shape.empty() ? nullptr : Mesh3D::box(color);
}

// isCamera wins over modelPath, and that over shape; a record with none of them is a bare node
// that groups its children.
Ref<Node3D> nodeOf(const Value &record, std::vector<Ref<Camera3D>> &cameras)
{
	if (record["isCamera"].toBool()) {
		auto camera = make<Camera3D>();
		Size screen = director().screen().sizeInPixels;
		camera->setPerspective(60, screen.width / screen.height, 0.3, 1000);
		cameras.push_back(camera);
		return camera;
	}
	if (!record.has("modelPath"))
		return record.has("shape") ? Ref<Node3D>(make<Model3D>(meshOf(record))) : make<Node3D>();
	Ref<Model3D> model = loadModel(record["modelPath"].toText());
	if (Value tiles = record["tiles"])
		model->setMesh(Mesh3D::plane({tiles.at(1).toReal(), tiles.at(2).toReal()}));
	if (std::string picture = record["texturePath"].toText(); !picture.empty()) {
		model->setTexture(director().pictures().ownTexture(picture));
		if (record["textureRepeate"].toBool() && model->getTexture()) {
			model->getTexture()->setFilter(Texture::Filter::smooth, true);
			model->getTexture()->setWrap(Texture::Wrap::repeat, Texture::Wrap::repeat);
		}
	}
	return model;
}

Ref<Node3D> build(const Value &record, std::vector<Ref<Camera3D>> &cameras)
{
	Ref<Node3D> node = nodeOf(record, cameras);
	node->setName(record["name"].toText());
	node->setPosition3D(threeOf(record["position"]));
	// The angles are added axis by axis: 90 and 45 about y make 135.
	Vec3 turn = threeOf(record["rotation"]), more = threeOf(record["rotationAddtion"]);
	node->setRotation3D({turn.x + more.x, turn.y + more.y, turn.z + more.z});
	if (record.has("scale"))
		node->setScale3D(threeOf(record["scale"], {1, 1, 1}));
	// Only flags that the record names are set, so the others keep the model's defaults.
	if (auto model = dynamic_cast<Model3D *>(node.get())) {
		if (record.has("isTransparent"))
			model->setTransparent(record["isTransparent"].toBool());
		if (record.has("isDepthTest"))
			model->setDepthTest(record["isDepthTest"].toBool());
		if (record.has("isDepthWrite"))
			model->setDepthWrite(record["isDepthWrite"].toBool());
	}
	for (const Value &child : record["children"].items())
		node->addChild(build(child, cameras), 0, child["name"].toText());
	return node;
}

} // namespace

BuiltScene buildScene(const Value &record)
{
	BuiltScene scene;
	scene.root = build(record, scene.cameras);
	return scene;
}

Value sceneTable(const std::string &name)
{
	Value record = readRecord("worlds/", name);
	if (!record)
		reportOnce("world " + name, "missing world: " + name);
	return record;
}

Ref<Model3D> loadModel(const std::string &path)
{
	std::string name = stemOf(path);
	if (name == "plane_1x1")
		return make<Model3D>(Mesh3D::plane());
	Value record = readRecord("models/", name);
	if (!record) {
		reportOnce("model " + name, "missing model: " + path);
		return make<Model3D>(Mesh3D::box());
	}
	auto model = make<Model3D>();
	// The figure hangs below a model of its own, so the place and turn that build sets don't
	// overwrite those of the figure's root. Cameras inside a figure don't reach the scene's list,
	// as only the root is taken.
	model->addChild(buildScene(record["figure"]).root, 0);
	return model;
}

Ref<KeyframeAction> modelClip(const std::string &path)
{
	Value clip = readRecord("models/", stemOf(path))["clip"];
	if (!clip)
		return {};
	auto action = make<KeyframeAction>(clip);
	action->setLooping(true);
	return action;
}

} // namespace engine
