/*
 * Feeds damaged files to the readers of pictures, sheets, particles, clips, fonts, videos and
 * layouts. The first test cuts or spoils one file of a kind and expects exactly one logged line
 * and something usable, or a plain refusal, in return. The second changes whole files at random,
 * hands them to the same readers and puts what comes out into the scene, where pass() runs and
 * draws it. The fixture collects the log lines in said, which each case empties before it begins.
 */
#include "engine/base/Log.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Png.h"
#include "engine/draw/Sprite.h"
#include "engine/files/PropertyList.h"
#include "engine/layout/Layouts.h"
#include "engine/layout/Timeline.h"
#include "engine/media/VideoSprite.h"
#include "engine/node/Director.h"
#include "engine/text/Fonts.h"
#include "support/Complaints.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <random>

using namespace engine;

namespace {

// Files as they come from a cut download, a bad disk or somebody who means harm.
struct BrokenFilesTest : testing::Test {
	test::TempFolder folder;
	Director director;
	Layouts layouts;
	std::vector<std::string> said;

	BrokenFilesTest()
	{
		setLogSink([this](std::string_view line) { said.emplace_back(line); });
	}
	// The sink holds this. It is taken off in the destructor's body, which runs before said is
	// destroyed.
	~BrokenFilesTest() override { setLogSink(nullptr); }

	// Lets 0.9 seconds go by, longer than the emitter's duration of 0.5, so that damage which
	// shows only in moving or drawing comes out too. The scene is emptied at the end, so the next
	// nodes start without the former ones.
	void pass()
	{
		for (int i = 0; i < 3; i++)
			director.frame(0.3);
		Painter &painter = director.painter();
		painter.begin({0, 0, 640, 1136}, {640, 1136});
		director.draw(painter);
		painter.end();
		director.scene().removeAllChildren();
	}
	// Damaged bytes may give no node at all, which is a proper outcome and adds nothing.
	template <class T> void show(const Ref<T> &node)
	{
		if (node)
			director.scene().addChild(node, 0);
	}
};

// A piece 4 wide out of a picture 8 wide leaves 2 free on either side; the offset of -2 moves it
// to the left edge.
const char *const sheet = R"(<plist><dict><key>frames</key><dict><key>coin.png</key><dict>
	<key>frame</key><string>{{2,2},{4,2}}</string><key>rotated</key><true/><key>sourceSize</key><string>{8,2}</string>
	<key>offset</key><string>{-2,0}</string></dict></dict></dict></plist>)";
const char *const emitter = R"(<plist><dict><key>count</key><real>20</real><key>duration</key><real>0.5</real>
	<key>life</key><array><real>1</real><real>0.2</real></array><key>picture</key><string>star</string></dict></plist>)";
// The second key frame leaves out y, so the reader also meets a value that isn't complete.
const char *const clip = R"({"name": "SceneMove", "duration": 60, "position3D": [{"path": "/a/b", "frames":
	[{"index": 0, "value": {"x": 1, "y": 2}}, {"index": 30, "value": {"x": 9}, "inTangent": 2}]}],
	"event": [{"frames": [{"index": 20, "func": "Wave"}]}]})";
const char *const layout = "Screen 640x960\n"
						   "  Panel ground fill color=#102030 opacity=100\n"
						   "  Grid list left+10,top 450x gap=10 pad=10,10,20,10\n"
						   "    Label name text=\"Mira\" size=20\n"
						   "  nodeAni center\n"
						   "  @open 30\n"
						   "    nodeAni x 0=0 30=9\n"
						   "    event 25=Next\n";

} // namespace

TEST_F(BrokenFilesTest, EachIsToldInOneLineAndSomethingStandsIn)
{
	test::expectComplaint("");
	std::string picture = writePng(Pixels(20, 20));
	auto half = [](std::string text) { return text.substr(0, text.size() / 2); };
	struct Case {
		std::string file, content;
		std::function<bool()> use; // whether what stands in is there
	};
	for (const Case &c : std::initializer_list<Case>{
			 {"icon_gold.png", half(picture), [] { return make<Sprite>("icon_gold.png")->getContentSize().width > 10; }},
			 {"cut.plist", half(sheet),
			  [&] { return !director.pictures().addSheet("cut.plist") && make<Sprite>("icon_1.png")->getSpriteFrame(); }},
			 {"lone.plist", sheet, [&] { return !director.pictures().addSheet("lone.plist"); }}, // its picture is missing
			 {"particle/et_smoke.plist", half(emitter), [] { return bool(ParticleSystem::named("particle/et_smoke.plist")); }},
			 {"clip.json", half(clip), [&] { return !readClip(files().read("clip.json")); }},
			 {"media/fire.usm", "fire 40by30 many",
			  [] {
				  auto video = make<VideoSprite>();
				  video->setFile("media/fire.usm");
				  return video->getContentSize().width > 10;
			  }},
			 {"Latin.ttf", "no font at all",
			  [&] { return !Face(fonts().library(), files().writablePath() + "Latin.ttf", 0).has('a'); }},
		 }) {
		// The file has to be there before use looks for it. The log is emptied after the writing,
		// so the one line counted below comes from use.
		folder.files.write(c.file, c.content);
		said.clear();
		EXPECT_TRUE(c.use()) << c.file;
		EXPECT_EQ(said.size(), 1u) << c.file << ": " << (said.empty() ? "nothing said" : said.back());
	}
	pass();
}

TEST_F(BrokenFilesTest, WrongBytesDoNoHarm)
{
	test::expectComplaint("");
	// The fixed seed gives the same numbers in each run, so a failure can be repeated.
	std::mt19937 random(7);
	// Gives 0 to count - 1. A count of 0 would divide by zero, so the callers must not pass an
	// empty size.
	auto any = [&](size_t count) { return random() % count; };
	Pixels pixels(16, 16);
	for (uint32_t &pixel : pixels.rgba)
		pixel = uint32_t(any(UINT32_MAX)) | 0xff000000;
	struct {
		std::string name, whole;
		std::function<void(const std::string &)> use;
	} kinds[] = {
		{"picture", writePng(pixels),
		 [&](const std::string &bytes) {
			 if (auto read = readPng(bytes))
				 show(make<Sprite>(make<Texture>(std::move(*read))));
		 }},
		{"sheet", sheet,
		 [&](const std::string &bytes) {
			 folder.files.write("a.plist", bytes);
			 // Each round uses the same name, so the sheet of the round before is taken out first.
			 director.pictures().removeSheet("a.plist");
			 // The texture is handed over, so the sheet needs no picture file and the test gets as
			 // far as its frames.
			 if (director.pictures().addSheet("a.plist", make<Texture>(pixels)))
				 if (auto frame = director.pictures().loadedFrame("coin.png"))
					 show(make<Sprite>(frame));
		 }},
		{"particles", emitter,
		 [&](const std::string &bytes) {
			 folder.files.write("p.plist", bytes);
			 show(ParticleSystem::named("p.plist"));
		 }},
		{"clip", clip,
		 [&](const std::string &bytes) {
			 // Bytes that can't be read as a clip are left at that; a clip that can is played on a
			 // node in the scene, so its damaged values are used by pass().
			 if (auto read = readClip(bytes)) {
				 auto node = make<Node>();
				 show(node);
				 node->run(make<Timeline>(read));
			 }
		 }},
		{"layout", layout,
		 [&](const std::string &bytes) {
			 layouts.define("Screen", bytes);
			 show(loadLayout("Screen"));
		 }},
	};
	for (auto &kind : kinds) {
		SCOPED_TRACE(kind.name);
		for (int i = 0; i < 300; i++) {
			std::string bytes = kind.whole;
			for (size_t changes = 1 + any(3); changes > 0; changes--) {
				// The piece is 1 to 12 bytes long and ends with the text at the latest: at 98 of
				// 100 bytes it is at most 2.
				size_t at = any(bytes.size()), length = std::min(any(12) + 1, bytes.size() - at);
				// One byte changed, a piece cut out, a piece doubled elsewhere, or a huge number
				// in place of a byte. The number is negative only when its first character is
				// kept.
				switch (any(4)) {
				case 0: bytes[at] = char(any(256)); break;
				case 1: bytes.erase(at, length); break;
				case 2: bytes.insert(any(bytes.size()), bytes.substr(at, length)); break;
				default: bytes.replace(at, 1, std::string("-999999999999").substr(any(12))); break;
				}
				// Erasing can take the last byte, and the next change needs a size above 0 for
				// any().
				if (bytes.empty())
					bytes = " ";
			}
			kind.use(bytes);
			// Up to ten nodes gather before they are run and drawn together. The 300th round ends
			// with a pass as well, so the next kind begins with an empty scene.
			if (i % 10 == 9)
				pass();
		}
	}
}
