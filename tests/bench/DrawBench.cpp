#include "bench/Bench.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"

using namespace engine;

namespace {

struct Screen {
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

// What nobody can do without: four corners through a transform into one array.
void fillCorners(std::vector<Vertex> &array, const std::vector<Affine> &places, const Tint &tint)
{
	Vertex *to = array.data();
	for (const Affine &m : places) {
		double x = 40, y = 40;
		to[0] = {float(m.tx), float(m.ty), 0, 1, tint};
		to[1] = {float(m.a * x + m.tx), float(m.b * x + m.ty), 1, 1, tint};
		to[2] = {float(m.c * y + m.tx), float(m.d * y + m.ty), 0, 0, tint};
		to[3] = {float(m.a * x + m.c * y + m.tx), float(m.b * x + m.d * y + m.ty), 1, 0, tint};
		to += 4;
	}
}

} // namespace

BENCH("a sprite drawn again, in fillings of its four corners", 3)
{
	Screen screen;
	constexpr int count = 1000;
	std::vector<Vertex> array(count * 4);
	std::vector<Affine> places(count);
	std::vector<Ref<Sprite>> sprites;
	for (int i = 0; i < count; i++) {
		auto sprite = make<Sprite>(screen.frame);
		sprite->setPosition(i % 40 * 16, i / 40 * 40);
		screen.director.scene().addChild(sprite, 0);
		sprites.push_back(sprite);
	}
	return bench::ratio([&] { screen.draw(); }, [&] {
		fillCorners(array, places, {});
		bench::keep(array);
	});
}

BENCH("a sprite that moves, in fillings of its four corners", 12)
{
	Screen screen;
	constexpr int count = 1000;
	std::vector<Vertex> array(count * 4);
	std::vector<Affine> places(count);
	std::vector<Ref<Sprite>> sprites;
	for (int i = 0; i < count; i++) {
		auto sprite = make<Sprite>(screen.frame);
		screen.director.scene().addChild(sprite, 0);
		sprites.push_back(sprite);
	}
	double at = 0;
	return bench::ratio(
		[&] {
			at += 1;
			for (auto &sprite : sprites)
				sprite->setPosition(at, at);
			screen.draw();
		},
		[&] {
			fillCorners(array, places, {});
			bench::keep(array);
		});
}
