#include "bench/Bench.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

using namespace engine;

namespace {

struct Screen {
	FileUtils files{"/tmp/"};
	Director director;
	Painter painter{std::make_unique<RecordingGpu>()};
	Ref<SpriteFrame> frame = director.pictures().atlas().add("picture", Pixels(40, 40));

	void draw()
	{
		painter.begin(director.screen().realSize, director.screen().sizeInPixels);
		director.draw(painter);
		painter.end();
	}
};

// What nobody can do without: the four corners of each picture through its transform into one array.
struct Corners {
	struct Picture {
		Affine place;
		double width = 40, height = 40;
		float left = 0, top = 0, right = 1, bottom = 1; // in the texture
		Tint tint;
	};
	std::vector<Picture> pictures;
	std::vector<Vertex> array;

	explicit Corners(size_t count) : pictures(count), array(count * 4) {}
	void turn(double degrees) // each by an angle of its own
	{
		constexpr double radians = M_PI / 180;
		for (Picture &p : pictures) {
			double angle = radians * degrees++, sine = std::sin(angle), cosine = std::cos(angle);
			p.place = {cosine, sine, -sine, cosine, degrees, degrees};
		}
	}
	void fill()
	{
		Vertex *to = array.data();
		for (const Picture &p : pictures) {
			const Affine &m = p.place;
			double ax = m.a * p.width, bx = m.b * p.width, cy = m.c * p.height, dy = m.d * p.height;
			to[0] = {float(m.tx), float(m.ty), p.left, p.bottom, p.tint};
			to[1] = {float(ax + m.tx), float(bx + m.ty), p.right, p.bottom, p.tint};
			to[2] = {float(cy + m.tx), float(dy + m.ty), p.left, p.top, p.tint};
			to[3] = {float(ax + cy + m.tx), float(bx + dy + m.ty), p.right, p.top, p.tint};
			to += 4;
		}
		bench::keep(array);
	}
};

} // namespace

BENCH("a sprite drawn again, in fillings of its four corners", 3)
{
	Screen screen;
	constexpr int count = 1000;
	Corners corners(count);
	std::vector<Ref<Sprite>> sprites;
	for (int i = 0; i < count; i++) {
		auto sprite = make<Sprite>(screen.frame);
		sprite->setPosition(i % 40 * 16, i / 40 * 40);
		screen.director.scene().addChild(sprite, 0);
		sprites.push_back(sprite);
	}
	return bench::ratio([&] { screen.draw(); }, [&] { corners.fill(); });
}

// A thousand sprites that are changed before each drawing, by what nobody can do without.
static double changing(const std::function<void(Sprite &sprite, double step)> &change,
					   const std::function<void(Corners &corners, double step)> &least)
{
	Screen screen;
	constexpr int count = 1000;
	Corners corners(count);
	std::vector<Ref<Sprite>> sprites;
	for (int i = 0; i < count; i++) {
		auto sprite = make<Sprite>(screen.frame);
		screen.director.scene().addChild(sprite, 0);
		sprites.push_back(sprite);
	}
	double step = 0;
	return bench::ratio(
		[&] {
			step += 1;
			for (auto &sprite : sprites)
				change(*sprite, step);
			screen.draw();
		},
		[&] { least(corners, step); });
}

// The same with a place to store, a transform to work out and corners to write for each. Three fillings would be good
// here too, but a filling takes 12 cycles, and each of these steps needs as many at four instructions a cycle.
BENCH("a sprite that moves, in fillings of its four corners", 7)
{
	return changing([](Sprite &sprite, double step) { sprite.setPosition(step, step); },
					[](Corners &corners, double) { corners.fill(); });
}

// Most of it is arithmetic, which a busy machine slows down more than filling, a matter of memory. So the other side has to turn
// its corners, too, with the library's sine and cosine.
BENCH("a sprite that moves and turns, in fillings of turned corners", 2.4)
{
	return changing(
		[](Sprite &sprite, double step) {
			sprite.setPosition(step, step);
			sprite.setRotation(step * 7);
		},
		[](Corners &corners, double step) {
			corners.turn(step * 7);
			corners.fill();
		});
}

namespace {

// 1,000 nodes that all are seen: half pictures, a third texts, the rest buttons and bars. Windows, which are large and few, have
// textures of their own, and aren't among them.
struct FullScreen : Screen {
	Ref<Node> holder = make<Node>();
	FullScreen()
	{
		const char *pictures[] = {"icon_gold.png",   "bg_row_01.png",   "frame_zb_01.png",
								  "icon_hero_1.png", "icon_item_7.png", "btn_public_02.png"};
		director.scene().addChild(holder, 0);
		for (int i = 0; i < 1000; i++) {
			Ref<Node> node;
			if (i % 6 < 3) {
				node = make<Sprite>(std::string_view(pictures[i / 6 % 6]), Size{40, 40});
			} else if (i % 6 < 5) {
				node = make<Label>("Level " + std::to_string(i), 18);
			} else if (i % 12 < 6) {
				auto button = make<Button>("btn_public_02.png");
				button->setContentSize(120, 40);
				button->setTitleText("Take");
				node = button;
			} else {
				node = make<Sprite>(std::string_view("progressbar_bg_01.png"), Size{120, 16});
				auto bar = make<Sprite>(std::string_view("progressbar_01.png"), Size{110, 10});
				bar->setShownPart({0, 0, 0.7, 1});
				node->addChild(bar);
			}
			node->setPosition(i % 25 * 25, i / 25 * 28);
			holder->addChild(node);
		}
	}
};

} // namespace

BENCH("a screen of 1,000 nodes, ms", 2)
{
	FullScreen screen;
	screen.draw();
	return 1000 * bench::seconds([&] {
			   screen.director.frame(1 / 60.0);
			   screen.draw();
		   });
}

BENCH("the same while all of it moves, ms", 2)
{
	FullScreen screen;
	double x = 0;
	return 1000 * bench::seconds([&] {
			   screen.holder->setPosition(x = x > 10 ? 0 : x + 0.5, 0);
			   screen.director.frame(1 / 60.0);
			   screen.draw();
		   });
}

BENCH("the same, draw calls", 40)
{
	FullScreen screen;
	screen.draw();
	return screen.painter.drawCalls();
}

BENCH("the same, corners written when nothing has changed", 0)
{
	FullScreen screen;
	screen.draw();
	screen.draw();
	return double(screen.painter.cornersWritten());
}

BENCH("the same hidden, corners written", 0)
{
	FullScreen screen;
	screen.holder->setVisible(false);
	screen.draw();
	return double(screen.painter.cornersWritten());
}

// Clocks, prices, points: each frame all of them say something else.
BENCH("200 labels whose numbers change, in fillings of their corners", 45)
{
	Screen screen;
	Corners corners(200 * 6);
	std::vector<Ref<Label>> labels;
	for (int i = 0; i < 200; i++) {
		auto label = make<Label>("0", 18);
		label->setPosition(40 + i % 10 * 60, 40 + i / 10 * 50);
		screen.director.scene().addChild(label, 0);
		labels.push_back(label);
	}
	int64_t number = 100000;
	return bench::ratio(
		[&] {
			for (auto &label : labels)
				label->setString(std::to_string(number += 7919));
			screen.director.frame(1 / 60.0);
			screen.draw();
		},
		[&] { corners.fill(); });
}
