/*
 * Compares a dragged frame of a long list with that of a short one, for lists of equal and of
 * measured rows. frameOf() builds the scene, lets the given function fill the scroll view, and
 * times touch, frame and drawing together. A ratio near 1 means that the number of records doesn't
 * matter; work on all 10,000 in a frame would push it towards 200.
 */
#include "app/common/gameMessageManager.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "bench/Bench.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

using namespace engine;
using namespace game;

namespace {

struct Item : View {
	using Record = int;
	using View::View;
	void init(int record, int) { child<engine::Label>("name")->setString(std::to_string(record)); }
	// Heights go 90, 100, 110 and around again, so the place of a row doesn't follow from its
	// index times one height.
	static Size measureSize(int record) { return {600, 90.0 + record % 3 * 10}; }
};

struct Bus { // lists hear of a new language
	Bus() { gMessage = &messages; }
	~Bus() { gMessage = nullptr; }
	gameMessageManager messages;
};

// Seconds of a frame in which a finger drags a list of so many records.
template <class Fill> double frameOf(int count, Fill fill)
{
	FileUtils files{"/tmp/"};
	// Declared before the director and the list, so it is destroyed after them and gMessage stays
	// valid while they go.
	Bus bus;
	Director director;
	Painter painter{std::make_unique<RecordingGpu>()};
	Ref<ScrollView> scroll = make<ScrollView>(Size{600, 1000});
	Ref<Node> row = make<Widget>();
	row->setContentSize(600, 100);
	row->addChild(make<Sprite>("bg_row_01", Size{600, 100}));
	row->addChild(make<engine::Label>("name"), 1, "name");
	row->addChild(make<Button>("btn_green"));
	director.scene().addChild(scroll);
	std::vector<int> records;
	for (int i = 0; i < count; i++)
		records.push_back(i);
	fill(*scroll, cellsOf<Item>(row, records));
	// From the middle the drag has rows on both sides.
	scroll->jumpToPercentVertical(50);
	double y = 100;
	director.touches().touch(0, TouchPhase::began, {300, y});
	return bench::seconds([&] {
		// The finger goes 100, 117 and so on up to 916, then jumps back to 100. It is never
		// lifted, so each timed frame is one of dragging.
		y = y > 900 ? 100 : y + 17;
		director.touches().touch(0, TouchPhase::moved, {300, y});
		director.frame(1 / 60.0);
		painter.begin(director.screen().realSize, director.screen().sizeInPixels);
		director.draw(painter);
		painter.end();
	});
}

void equalCells(ScrollView &scroll, Cells cells)
{
	scroll.as<commonAutoScrollList>()->updateScrollView(std::move(cells));
}
void measuredCells(ScrollView &scroll, Cells cells)
{
	scroll.as<commonScrollView>()->init(std::move(cells), {});
}

} // namespace

BENCH("a frame of a list of 10,000 equal records, by that of 50", 1.5)
{
	return frameOf(10000, equalCells) / frameOf(50, equalCells);
}

BENCH("a frame of a list of 10,000 measured records, by that of 50", 1.5)
{
	return frameOf(10000, measuredCells) / frameOf(50, measuredCells);
}
