/*
 * Shows developers three scrolling lists. Two of them turn data into a vector of records and hand
 * it, with a template node and a row class, to commonScrollView; the row class fills one row from
 * one record. The third clones its rows itself and keeps them in rows_, in the order they stand on
 * screen. There a finished row calls back into the list, is dropped from rows_, shrinks, and lets
 * the remaining rows move up before a timer rebuilds the list.
 */
#include "app/common/ConfigManager.h"
#include "app/common/read/heroRead.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/developer/aids/aids.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ProgressBar.h"

#include <algorithm>

// Lists: a picture in rows however thin it is, rows of heroes, and tasks that leave when they are done.
namespace game::developer {

namespace {

// --- one picture, ten times

struct Picture {
	std::string name;
	bool isThin = false;
};

class PictureRow : public View {
public:
	using Record = Picture;
	using View::View;
	void init(const Picture &picture, int)
	{
		auto img = child<Sprite>("img");
		img->setSpriteFrame(picture.name);
		// Only the height is forced to 1; the width is read after the frame has been set, so it is
		// the one the sprite has with that picture.
		if (picture.isThin)
			img->setContentSize(img->getContentSize().width, 1);
	}
};

class testShortImgScrollView : public testPanel {
public:
	explicit testShortImgScrollView(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		child<EditBox>("inputName")->setPlaceHolder("输入图片名称");
		child<Button>("btnOk")->setTitleText("确认");
		child<Button>("btnThin")->setTitleText("设置高度1");
		on("btnOk", [this] { show(); });
		on("btnThin", [this] {
			// The button toggles, so a second press rebuilds the list without the forced height.
			isThin_ = !isThin_;
			show();
		});
		show();
	}

private:
	void show()
	{
		std::string name = child<EditBox>("inputName")->getString();
		std::vector<Picture> rows(10, {name.empty() ? "line_transparent" : name, isThin_});
		child("scrollView")->as<commonScrollView>()->init(cellsOf<PictureRow>(child("heroItem"), rows), {});
	}
	bool isThin_ = false;
};
const Screen<testShortImgScrollView> thin{"testShortImgScrollView"};

// --- five heroes to a row

class HeroRow : public View {
public:
	using Record = std::vector<int>; // their ids
	using View::View;
	void init(const Record &heroes, int)
	{
		for (size_t i = 0; i < 5; i++) {
			// Cells are numbered from 1 in the layout while the index starts at 0, so heroes[0]
			// goes to heroItem1.
			Ref<Node> cell = child("heroItem" + std::to_string(i + 1));
			// The last row may be short: with two heroes, cells 3 to 5 are hidden and their
			// pictures are not touched.
			cell->setVisible(i < heroes.size());
			if (i < heroes.size())
				childOf<Sprite>(*cell, "imgHero")->setSpriteFrame(heroRead::getHeroHeadL(heroes[i]), false);
		}
	}
};

class testScrollView : public testPanel {
public:
	explicit testScrollView(Node &layout) : testPanel(layout) { setCache(true); }
	void onInit()
	{
		std::vector<HeroRow::Record> rows;
		for (auto [hero, row] : gConfig->getServerTable("hero_template").entries()) {
			// A row is opened when there is none yet or the last one is full, so 12 heroes give
			// rows of 5, 5 and 2. The test for empty must come first, because back() needs an
			// element.
			if (rows.empty() || rows.back().size() == 5)
				rows.emplace_back();
			rows.back().push_back(hero.toInt());
		}
		child("scrollView")->as<commonScrollView>()->init(cellsOf<HeroRow>(child("heroRow"), rows), {});
	}
};
const Screen<testScrollView> heroRows{"testScrollView"};

// --- tasks without a list's help: they rise into place, and one that is done goes while the others move up

class TaskRow : public View {
public:
	explicit TaskRow(Node &row) : View(row)
	{
		child<Label>("taskNum")->setTextColor({255, 0, 0});
		child<Button>("btnGo")->setClickCallback([this] { complete(); });
	}
	void init(int number)
	{
		std::string text = std::to_string(number);
		child<Label>("taskNum")->setString(text);
		// The bar gains two percent per number and stops at 100: 13 gives 26, and 50 or more gives
		// 100.
		child<ProgressBar>("progressBar")->setPercent(std::min(100, number * 2));
		child<Button>("btnGo")->setTitleText(text);
		// Two seconds later even numbers turn gray and odd ones show ten times their number, so 3
		// becomes 30.
		node.after(2, [this, number] {
			if (number % 2 == 0) {
				node.setGray(true);
				node.setCascadeGrayEnabledEx(true);
				log("设置为变灰----------data.num  = " + std::to_string(number));
			} else {
				child<Label>("taskNum")->setString(std::to_string(number * 10));
				log("设置文字 = " + std::to_string(number * 10));
			}
		});
	}
	void setCompleteCallback(std::function<void()> callback) { completed_ = std::move(callback); }

private:
	void complete() // the button shrinks, and a tick takes its place
	{
		auto button = child<Button>("btnGo");
		// A second press during the animation would start the sequence again.
		button->setTouchEnabled(false);
		// Shrinking takes 0.2 seconds and the wait 0.3, which is as long as the tick below needs
		// (0.2 + 0.2 + 0.1), so the row reports itself done when the tick has settled.
		button->run(sequence({together({scaleTo(0.2, 0.3), fadeTo(0.2, 128)}), hide(), delay(0.3), call([this] {
								  // The callback is moved out of the field before it is called, so
								  // it runs at most once.
								  if (auto done = std::exchange(completed_, nullptr))
									  done();
							  })}));
		auto tick = child("iconComplete");
		tick->setScale(0.5);
		tick->setOpacity(125);
		tick->run(sequence({delay(0.2), show(), together({scaleTo(0.2, 1.1), fadeIn(0.2)}), scaleTo(0.1, 1)}));
	}
	std::function<void()> completed_;
};

class testScrollAni : public testPanel {
public:
	explicit testScrollAni(Node &layout) : testPanel(layout)
	{
		child("itemDailyTask")->setVisible(false);
		scroll->setClippingEnabled(false); // its ends fade
		scroll->getInnerContainer()->setMask(child("mask"));
		std::vector<int> numbers(13);
		for (int i = 0; i < 13; i++)
			numbers[size_t(i)] = i + 1;
		updateList(numbers, false);
	}

private:
	static constexpr double itemHeight = 111, interval = 10;

	// Gives the centre of a row, counted from the top, although y grows upwards. With 13 rows the
	// content is 13 * 111 + 12 * 10 = 1563 high, if the view is not higher; row 0 is then at
	// 1507.5, row 1 at 1386.5 and row 12 at 55.5.
	Point slot(size_t place) const
	{
		Size content = scroll->getInnerContainerSize();
		return {content.width / 2, content.height - (double(place) + 0.5) * itemHeight - double(place) * interval};
	}

	void updateList(const std::vector<int> &numbers, bool isAtOnce)
	{
		Size room = scroll->getContentSize();
		double count = double(numbers.size());
		scroll->removeAllChildren();
		// This must come before slot() is called, which reads the size. A list shorter than the
		// view gets the view's height, so it still starts at the top.
		scroll->setInnerContainerSize({room.width, std::max(room.height, count * itemHeight + (count - 1) * interval)});
		rows_.clear();
		double seconds = 0.3;
		for (size_t i = 0; i < numbers.size(); i++) {
			Ref<Node> row = child("itemDailyTask")->clone();
			row->setAnchorPoint({0.5, 0.5});
			row->setVisible(true);
			scroll->addChild(row);
			rows_.push_back(row);
			row->as<TaskRow>()->init(numbers[i]);
			// A bare pointer is captured, not a Ref, so the stored callback does not itself keep
			// the row alive.
			row->as<TaskRow>()->setCompleteCallback([this, row = row.get()] { remove(*row); });
			Point at = slot(i);
			// Rows that rise start one view height below their place. They take 0.3, 0.35, 0.45,
			// 0.6 and 0.8 seconds, and from the sixth on 1.05.
			row->setPosition(isAtOnce ? at : at - Point{0, room.height});
			if (!isAtOnce)
				row->run(moveTo(seconds, at));
			if (i < 5) // the later ones come more slowly
				seconds += double(i + 1) * 0.05;
		}
		auto nodeContent = make<Node>();
		nodeContent->setContentSize(scroll->getInnerContainerSize());
		scroll->addChild(nodeContent, -1);
		ZadaDShowBoundingbox(*nodeContent);
		scroll->getInnerContainer()->setMaskCascadeEx(true, true);
		scroll->jumpToTop();
	}

	void remove(Node &done)
	{
		auto place = std::find(rows_.begin(), rows_.end(), Ref<Node>(&done));
		if (place == rows_.end())
			return;
		size_t index = size_t(place - rows_.begin());
		// The row leaves rows_ at once though its node is still shrinking, so places are counted
		// without it. Its node is only hidden afterwards and stays in the scroll view until
		// updateList() clears that.
		rows_.erase(place);
		removing_++;
		log("testScrollAni:onDisapearAni000");
		done.stopAllActions();
		done.run(sequence({scaleTo(0.2, 0.2), hide(), call([this, index] { moveUp(index); })}));
	}

	void moveUp(size_t from)
	{
		removing_--;
		log("testScrollAni:runRemoveAni111");
		double seconds = 0.2, last = 0;
		for (size_t i = 0; i < rows_.size(); i++) {
			rows_[i]->stopAllActions();
			// Earlier moves have been stopped, so a row caught halfway is sent on from where it
			// is. Rows above the gap that already stand in their slot are left alone.
			if (rows_[i]->getPosition() == slot(i))
				continue;
			rows_[i]->run(sequence({moveTo(seconds, slot(i)), call([] { log("testScrollAni:runRemoveAni222"); })}));
			last = seconds;
			// With the third of 13 rows gone, the movers take 0.2, 0.29, 0.41 and then 0.56
			// seconds. If no row has to move, last stays 0.
			if (i < 5)
				seconds += double(i + 1) * 0.03;
		}
		log("testScrollAni: closed the gap at " + std::to_string(from + 1));
		node.unschedule(refresh_); // another one may be leaving: its own move refreshes then
		refresh_ = node.after(last, [this] {
			if (removing_ == 0)
				updateList({1, 3, 2}, true);
		});
	}

	Ref<ScrollView> scroll = child<ScrollView>("scrollViewDailyTask");
	NodeList rows_;
	int removing_ = 0;
	Scheduler::Handle refresh_ = 0;
};
const Screen<testScrollAni> tasks{"testScrollAni"};

} // namespace

} // namespace game::developer
