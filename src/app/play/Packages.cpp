/*
 * Makes a folder of test downloads: what a host offers, and the settings and lists of clients that
 * ask for it. The pictures are drawn afresh from recipes, packed into archives or left single, and
 * described by records with size and MD5. Packages gathers these records while the add functions
 * run, and write() puts them into the lists, so it has to come last. makePackages() sets the
 * order.
 */
#include "app/play/Packages.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/constdef/UpdateDef.h"
#include "app/game/commonView/figures/BattleWorld.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/mainCity/MainCity.h"
#include "engine/art/Recipes.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/Png.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/Patch.h"
#include "engine/layout/Layouts.h"
#include "engine/media/VideoSprite.h"

#include <cmath>
#include <numbers>
#include <set>

#include <minizip/zip.h>

namespace game {

namespace {

using namespace UpdateDef;

constexpr double sharpness = 2; // pixels a point, as the densest screens show them

// The path is the one inside the archive, or below the host's folder for a file that stands alone.
struct File {
	std::string path, content;
	int type = HDResType::Texture;
	std::string image = {}; // of a sheet
};

std::string packed(const std::vector<File> &files, const std::string &path)
{
	zipFile archive = zipOpen64(path.c_str(), APPEND_STATUS_CREATE);
	for (const File &file : files) {
		zip_fileinfo info{}; // without a time: the same files make the same archive
		zipOpenNewFileInZip(archive, file.path.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, Z_BEST_SPEED);
		zipWriteInFileInZip(archive, file.content.data(), unsigned(file.content.size()));
		zipCloseFileInZip(archive);
	}
	zipClose(archive, nullptr);
	// Read back from the disk, because callers need the size and MD5 of the finished archive. The
	// folder must exist already.
	return engine::files().read(path);
}

class Packages {
public:
	explicit Packages(std::string folder) : folder_(std::move(folder)) { engine::files().makeFolder(folder_ + "/host/hd"); }

	struct Module {
		std::string name;
		int priority = 1, strategy = HDResStrategy::HdTex;
		bool isAuto = true; // also when nobody asks for it
	};
	// One archive; pictures that another module has already are left out.
	void add(const Module &module, const std::vector<std::string> &pictures)
	{
		std::vector<File> files;
		// A name is marked before it is drawn, so one that has no recipe isn't tried again by a
		// later module. Whoever asks first gets the picture.
		for (const std::string &name : pictures)
			if (!name.empty() && drawn_.insert(name).second)
				if (std::string png = draw(name, "hd/" + name + ".png", sharpness); !png.empty())
					files.push_back({"hd/" + name + ".png", png});
		// No archive and no record for a module whose pictures are all elsewhere or can't be
		// drawn.
		if (files.empty())
			return;
		addFiles(module, files);
	}
	// One picture in a file of its own.
	void addSingle(const Module &module, const std::string &name)
	{
		// draw() also enters the picture in index_ under this path; if it can't be drawn, there is
		// neither a file nor a record.
		std::string path = "hd/" + name + ".png", png = draw(name, path, sharpness);
		if (!png.empty())
			addSingle(module, {path, png});
	}
	void addSingle(const Module &module, const File &file)
	{
		// Stands on the host as it is, so its record is that of the file itself, without the
		// "files" that an archive's has.
		engine::files().write(folder_ + "/host/" + file.path, file.content);
		modules_.push_back(recordOf(module, file));
	}
	// Pictures side by side, and the list of where they are.
	void addSheet(const Module &module, const std::vector<std::string> &names)
	{
		std::vector<Pixels> drawn;
		int width = 0, height = 0, x = 0;
		std::string path = "hd/" + module.name + ".plist", image = "hd/" + module.name + ".png";
		Value frames = Value::list({});
		for (const std::string &name : names) {
			Recipes::Picture picture;
			// A name that can't be drawn is left out of frames and drawn alike, so both keep the
			// same order and the loop below can go by one index.
			if (!recipes_.draw(name, 1, picture))
				continue;
			width += picture.pixels.width;
			height = std::max(height, picture.pixels.height);
			frames.push(Value::table({{"name", name}, {"width", picture.pixels.width}, {"height", picture.pixels.height}}));
			drawn.push_back(std::move(picture.pixels));
		}
		Pixels whole(width, height);
		std::string list;
		// x is the left edge of the picture at hand and grows by its width after each pass.
		// Pictures 50 and 30 wide stand at 0 and 50 on a sheet 80 wide, all at the top.
		for (size_t i = 0; i < drawn.size(); x += drawn[i++].width) {
			for (int row = 0; row < drawn[i].height; row++)
				std::copy_n(&drawn[i].at(0, row), drawn[i].width, &whole.at(x, row));
			std::string size = "{" + std::to_string(drawn[i].width) + "," + std::to_string(drawn[i].height) + "}";
			// Value lists count from 1 and drawn from 0, hence i + 1.
			list += "<key>" + frames.at(int64_t(i) + 1)["name"].toText() + "</key><dict><key>frame</key><string>{{" +
					std::to_string(x) + ",0}," + size + "}</string><key>rotated</key><false/><key>sourceSize</key><string>" +
					size + "</string></dict>\n";
		}
		std::vector<File> files{
			{path,
			 "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<plist version=\"1.0\"><dict><key>frames</key><dict>\n" + list +
				 "</dict></dict></plist>\n",
			 HDResType::PlistData, image},
			{image, engine::writePng(whole)}};
		index_.set(
			"hd/" + module.name,
			Value::table(
				{{"path", path}, {"ext", ".png"}, {"width", width}, {"height", height}, {"isPlist", true}, {"frames", frames}}));
		addFiles(module, files);
	}

	void write(int port)
	{
		// The MD5 below is taken of exactly this text, version and modules only, and not of the
		// whole list that is written. Whoever compares it has to build the same text.
		std::string list = Json::encode(Value::table({{"version", "1.0.001"}, {"modules", modules_}}));
		Value whole = Value::table({{"version", "1.0.001"},
									{"md5", md5(list)},
									{"platform", ""},
									{"modules", modules_},
									{"zframesDefaultSingle", Value::table({})},
									{"zframesDefaultPlist", defaults_},
									{"expansion", expansion_}});
		Value settings = Json::decode(engine::files().read("settings/server.json")).value;
		settings.set("LOWD_PACKAGE", 1);
		// Only the port is filled in here; the three %s stay in the address as they are.
		settings.set("resProductAddr", "http://127.0.0.1:" + std::to_string(port) + "/%s/%s/%s");
		addUpdate(port);
		// Client and host get the same list, so the client starts out with what the host offers.
		engine::files().write(folder_ + "/client/hdpackage.json", Json::encode(whole, true));
		engine::files().write(folder_ + "/host/hdpackage.json", Json::encode(whole, true));
		engine::files().write(folder_ + "/client/data/plist_config.json", Json::encode(index_, true));
		engine::files().write(folder_ + "/client/settings/server.json", Json::encode(settings, true));
	}
	// A newer version, which the login screen calls "II", and the settings of a client that asks for it.
	void addUpdate(int port)
	{
		// Takes the login layout as it is now, adds one line, and packs only the difference as a
		// patch, next to a small text file.
		std::string screen = "layouts/login/QXLoginView.layout", former = engine::files().read(screen);
		std::string newer = former + "  Label txtNewer center,top-310 style=huge text=\"II\"\n";
		std::string host = "http://127.0.0.1:" + std::to_string(port);
		// packed() makes no folders, so this one has to be there first.
		engine::files().makeFolder(folder_ + "/host/update");
		std::string package = packed({{"res/news.txt", "A package for those who look at downloads."},
									  {"res/" + screen + ".patch", engine::makePatch(former, newer)}},
									 folder_ + "/host/update/test.zip");
		Value test =
			Value::table({{"url", host + "/android/1.0.001/update/test.zip"}, {"md5", md5(package)}, {"size", package.size()}});
		engine::files().write(folder_ + "/host/update/check.json",
							  Json::encode(Value::table({{"v", "1.0.002"}, {"data", test.clone()}}), true));
		// Added after check.json has been written, so only the client's testPackage.json has the
		// version in this place; the host's answer has it as "v".
		test.set("version", "1.0.002");
		engine::files().write(folder_ + "/client/settings/testPackage.json", Json::encode(test, true));
		// Read anew from the game's settings, so this client in "former" has the address for
		// updates but not what write() has set for packages.
		Value settings = Json::decode(engine::files().read("settings/server.json")).value;
		settings.set("gDF_UpdateOnMac", true);
		settings.set("updateAddr", Value::list({host + "/%s/%s/update/check.json?channel=%s&installed=%s&language=%s"}));
		engine::files().write(folder_ + "/former/settings/server.json", Json::encode(settings, true));
	}
	// What an Android phone's store has beside the game.
	void addExpansion(const std::vector<std::string> &pictures)
	{
		std::vector<File> files;
		// Every name gets an entry, even one that can't be drawn: its content is then empty.
		for (const std::string &name : pictures)
			files.push_back({"res/hd/" + name + ".png", draw(name, "hd/" + name + ".png", sharpness)});
		engine::files().makeFolder(folder_ + "/host/obb");
		std::string path = "obb/main.obb", archive = packed(files, folder_ + "/host/" + path);
		// Only kept here; write() puts it into the list, so a call after that has no effect.
		expansion_ = Value::table({{"path", path}, {"md5", md5(archive)}, {"fileSize", archive.size()}});
	}
	// Files as they are, in one archive.
	void addFiles(const Module &module, const std::vector<File> &files)
	{
		// The archive has a record of its own, with its own MD5 and size, and carries the records
		// of the files inside it. All share the module's priority and strategy.
		std::string path = "hd/" + module.name + ".zip", archive = packed(files, folder_ + "/host/" + path);
		Value record = recordOf(module, {path, archive, HDResType::Zip}), all = Value::list({});
		for (const File &file : files)
			all.push(recordOf(module, file));
		record.set("files", all);
		modules_.push_back(record);
		log(module.name + ": " + std::to_string(files.size()) + " files, " + std::to_string(archive.size() / 1024) + " KB");
	}
	// What comes the older way: BgAssets.h.
	void addOlder(const std::string &name, int port)
	{
		std::string png = draw(name, "hd/" + name + ".png", sharpness), path = "res/desktop/singleTextures/" + name + ".png";
		engine::files().makeFolder(folder_ + "/host/res/desktop/singleTextures");
		engine::files().write(folder_ + "/host/" + path, png);
		Value asset =
			Value::table({{"key", "1"}, {"name", name + ".png"}, {"isSingle", true}, {"md5", md5(png)}, {"size", png.size()}});
		engine::files().write(folder_ + "/client/bgResource_desktop_TAL.data",
							  Json::encode(Value::table({{"assets", Value::list({asset})}}), true));
		engine::files().write(folder_ + "/client/settings/bgAssets.json",
							  Json::encode(Value::table({{"test", "http://127.0.0.1:" + std::to_string(port) + "/"}}), true));
	}
	void setDefault(const std::string &file, const std::string &picture) { defaults_.set(file, picture); }

private:
	// Gives the PNG and, on the way, enters the picture in index_. Without a recipe it gives an
	// empty string and enters nothing, which callers use as their test.
	std::string draw(const std::string &name, const std::string &path, double scale)
	{
		Recipes::Picture picture;
		if (!recipes_.draw(name, scale, picture))
			return {};
		// The frame has the picture's own size, while the entry below has that of the pixels,
		// which depends on scale.
		Value frame = Value::table({{"name", name}, {"width", picture.size.width}, {"height", picture.size.height}});
		if (const Rect &m = picture.middle; m.width > 0)
			frame.set("middle", Value::list({m.x, m.y, m.width, m.height}));
		index_.set("hd/" + name, Value::table({{"path", path},
											   {"ext", ".png"},
											   {"width", picture.pixels.width},
											   {"height", picture.pixels.height},
											   {"isPlist", false},
											   {"frames", Value::list({frame})}}));
		return engine::writePng(picture.pixels);
	}
	// Size and MD5 are taken from the content at this moment, so it has to be final.
	static Value recordOf(const Module &module, const File &file)
	{
		Value record = Value::table({{"module", module.name},
									 {"path", file.path},
									 {"resType", file.type},
									 {"resStrategy", module.strategy},
									 {"priority", module.priority},
									 {"fileSize", file.content.size()},
									 {"md5", md5(file.content)},
									 {"autoDownload", int(module.isAuto)}});
		if (!file.image.empty())
			record.set("imgPath", file.image);
		return record;
	}

	std::string folder_;
	Recipes recipes_;
	std::set<std::string> drawn_;
	ValueList modules_;
	Value index_ = Value::table({}), defaults_ = Value::table({}), expansion_;
};

// "far_battle_snow" and the like: what the battles' worlds are made of.
void addLands(Packages &packages)
{
	std::set<std::string> known;
	for (const Value::Entry &row : gConfig->getClientTable("resource").entries()) {
		int64_t scene = row.key.toWhole();
		std::string far = resourceRead::getSceneRes(scene);
		// A scene without ground is passed over before its name is noted, so another scene with
		// the same far picture can still bring it.
		if (resourceRead::getGroundRes(scene).empty() || !known.insert(far).second)
			continue;
		std::vector<std::string> pictures{far, resourceRead::getGroundRes(scene), resourceRead::getRoadRes(scene),
										  resourceRead::getIcon(scene)};
		// Keeps what follows "battle_": "far_battle_snow" gives "snow" and so the module
		// battle_snow. The name must contain that word.
		packages.add({"battle_" + far.substr(far.find("battle_") + 7), 5}, pictures);
		std::vector<std::string> plants;
		for (int kind = 1; kind <= BattleWorld::plantPictures; kind++)
			plants.push_back(resourceRead::getPlantRes(scene, kind));
		// Cuts off the number after the last underscore, so that all plants of a land share one
		// module: "plant_snow_1" would give "plant_snow".
		std::string family = plants[0].substr(0, plants[0].rfind('_'));
		packages.add({family, 4}, plants);
	}
}

// Films that a small client shows as mere light: here sparks fly out of it and rings widen.
void addFilms(Packages &packages)
{
	for (const std::string &name : engine::videoNames()) {
		if (!engine::layouts().path(name).empty())
			continue; // the client has its pictures
		// Opened only to learn its size and number of frames, so that the film made here has the
		// same.
		auto known = make<engine::VideoSprite>();
		known->setFile(engine::videoPath(name));
		Size size = known->getVideoSize();
		constexpr int sparks = 8, length = 60;
		std::string parts = "    Sprite rays picture=fx_rays_" + name + " additive\n    Sprite glow picture=fx_glow_" + name +
							" additive\n    Sprite ring picture=fx_ring_" + name + " additive\n",
					moves = "    rays scale 0=1 30=1.9 60=1 ease=inOutSine\n    rays rotation 0=0 60=30\n"
							"    glow scale 0=1.6 30=2.4 60=1.6 ease=inOutSine\n"
							"    ring scale 0=0.2 60=2.2 ease=outQuad\n    ring opacity 0=0 8=220 60=0\n";
		for (int i = 0; i < sparks; i++) {
			// Eight sparks, 45 degrees apart, fly 160 and 215 far by turns. The third, i = 2, goes
			// straight along y to 0,160.
			double angle = 2 * std::numbers::pi * i / sparks, reach = i % 2 ? 215 : 160;
			// They start one after another and end in reverse order: i = 2 moves from frame 7 to
			// 58 and is brightest at 11, while i = 7 moves from 22 to 53.
			std::string spark = "s" + std::to_string(i), from = std::to_string(i * 3 + 1), to = std::to_string(length - i);
			parts += "    Sprite " + spark + " picture=fx_spark_" + name + " additive\n";
			moves += format("    %s move %s=0,0 %s=%d,%d ease=outSine\n    %s opacity 0=0 %s=0 %d=255 %s=0\n",
							{spark, from, to, std::lround(reach * std::cos(angle)), std::lround(reach * std::sin(angle)), spark,
							 from, i * 3 + 5, to});
		}
		// The film is a layout written as text, but goes out under the path of the video it
		// replaces.
		packages.addSingle({.name = name, .priority = 3},
						   {engine::videoPath(name),
							format("%s %dx%d %d\n", {name, size.width, size.height, known->getFrameCount()}) + name +
								" 0x0\n  nodeAni 0,0\n" + parts + "  @" + name + " " + std::to_string(length) + "\n" + moves,
							HDResType::Media});
	}
}

// What the developers' screens of downloads show: each row has another stand-in until its picture has come.
void addSamples(Packages &packages)
{
	// One strategy for each of the four rows, read as row - 1 below; the last two rows share one.
	const int strategies[] = {HDResStrategy::PlaceHolder, HDResStrategy::Default, HDResStrategy::HdTex, HDResStrategy::HdTex};
	std::string goblins = "testSpine/goblins-pro.skel";
	packages.addFiles({.name = "goblins", .priority = 0, .isAuto = false},
					  {{goblins, engine::files().read(goblins), HDResType::SpineData}});
	packages.addExpansion({"bg_view_1"});
	for (int row = 1; row <= 4; row++) {
		std::string name = "scene_test_" + std::to_string(row);
		// Not automatic, so these are fetched only when something asks for them.
		packages.addSingle({.name = name, .priority = 0, .strategy = strategies[row - 1], .isAuto = false}, name);
		packages.setDefault(name + ".png", "icon_loading");
		for (const char *family : {"plist", "plist2", "pvr", "pkm"}) {
			std::string sheet = "test_" + std::string(family) + "_" + std::to_string(row);
			// Two pictures a sheet, with the sheet's name in theirs: row 1 of "plist" has
			// icon_hero_test_plist_1 and icon_gem_test_plist_1.
			packages.addSheet({.name = sheet, .priority = 0, .strategy = strategies[row - 1], .isAuto = false},
							  {"icon_hero_" + sheet, "icon_gem_" + sheet});
			packages.setDefault(sheet + ".plist", "icon_loading");
		}
	}
}

} // namespace

std::string makePackages(const Client::Options &options, const std::string &folder, int port)
{
	Client::Options services = options;
	// The client is here for its tables and files, not to be played. Nothing calls it, but it
	// stays alive until the function returns.
	services.startsGame = false;
	Client client(services);
	// Empties the folder before the constructor of Packages makes its own in it; the other way
	// round, that one would be gone. Whatever was in the folder before is lost.
	engine::files().removeFolder(folder);
	Packages packages(folder);
	// The order of these calls settles who gets a shared picture: the city first, then the lands,
	// then the stories.
	packages.add({"city", 10}, MainCity::getPictures());
	addLands(packages);
	std::vector<std::string> scenes;
	for (int i = 1; i <= 12; i++)
		scenes.push_back("bg_view_" + std::to_string(i));
	for (int i = 1; i <= 4; i++)
		scenes.push_back("bg_hall_" + std::to_string(i));
	packages.add({"stories", 2}, scenes);
	addFilms(packages);
	addSamples(packages);
	packages.addOlder("bg_view_1", port);
	packages.write(port);
	// Looks for one of the files that write() makes, as a sign that the folder could be written
	// to.
	return engine::files().isFileExist(folder + "/client/hdpackage.json") ? "" : "nothing could be written to " + folder;
}

} // namespace game
