/*
 * Builds two screens that try out a turning list: each fills a scroll view with a fixed set of
 * records and adds a ListWheel to it before init creates the cells. The first gives the wheel a
 * handler that works out the height of a cell from its distance to the middle. The second passes
 * no options; its cells are WheelCells, with setters through which their scale and opacity can be
 * changed. Both pad the row at its two ends so that the outermost cells can reach the middle as
 * well.
 */
#include "app/common/read/heroRead.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/lists/ListWheel.h"
#include "app/game/developer/testPanel.h"
#include "engine/draw/Sprite.h"

// Lists that turn to what stands in their middle: icons on an arc, and heroes in a row.
namespace game::developer {

namespace {

class scrollViewWheelItem : public View {
public:
	using Record = int;
	using View::View;
};

// Ten icons; the one in the middle stands highest.
class testScrollViewWheel : public testPanel {
public:
	explicit testScrollViewWheel(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		auto list = child("scrollView")->as<commonScrollView>();
		list->add(std::make_unique<ListWheel>(
			*list, ListWheel::Options{.updateWheelNodeHandler = [list](Node &cell) { lift(*list, cell); }}));
		std::vector<int> records{1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
		// Half of what the list is wider than one cell. With a list of 600 and a cell of 100 this
		// gives 250, so the first cell's centre starts at 250 + 50 = 300, the middle.
		double padding = (list->node.getContentSize().width - child("iconItem")->getContentSize().width) / 2;
		list->init(cellsOf<scrollViewWheelItem>(child("iconItem"), records),
				   {.nodeDirection = gScrollViewNodeDirection::left, .paddingLeft = padding, .paddingRight = padding});
	}

private:
	static void lift(commonScrollView &list, Node &cell)
	{
		constexpr double highest = 90, deepest = 80; // above the lower edge; and so far below that at the ends
		// The inner container moves while the list is scrolled, so its x is taken off to get the
		// middle in the cells' own coordinates.
		double half = list.node.getContentSize().width / 2, middle = half - list.view().getInnerContainerPosition().x;
		// Distance of the cell's centre from the middle, in halves of the list's width. With a
		// half of 300, a cell 150 away gives 0.5 and stands at 90 - 80 * 0.5 = 50; from 300 on,
		// min keeps it at 10.
		double away = std::abs(middle - cell.getPositionX() - cell.getContentSize().width / 2) / half;
		cell.setPositionY(highest - deepest * std::min(1.0, away));
	}
};
const Screen<testScrollViewWheel> icons{"testScrollViewWheel"};

class testHeroPathItem : public View, public WheelCell {
public:
	using Record = int;
	explicit testHeroPathItem(Node &cell) : View(cell), figure_(gameUnitViewsUtils::createAvatarPalaceView())
	{
		child("nodePos")->addChild(figure_->getNode());
		child<Button>("btnReplaceHero")->passDrags(); // the wheel can be turned by it
		// The opacity is set on the outer node alone, so it has to cascade for the picture and the
		// figure to fade too.
		node.setCascadeOpacityEnabledEx(true);
	}
	void init(const int &heroID, int)
	{
		constexpr int withPortrait = 200100006;
		// Picture and figure exclude each other. Both are set on each call, so a second init with
		// another hero leaves nothing of the former one visible.
		child("img_hero")->setVisible(heroID == withPortrait);
		figure_->node.setVisible(heroID != withPortrait);
		if (heroID == withPortrait)
			child<Sprite>("img_hero")->setSpriteFrame(heroRead::getHeroHeadL(heroID), false);
		else
			gameUnitViewsUtils::updateAvatarPalaceView(*figure_, heroRead::getHeroAvatar(heroID));
		child("iconHeroLock")->setVisible(false);
	}
	// Scales only the content node, so the size of the cell, and with it the spacing of the row,
	// stays as it is.
	void setContentScale(double scale) override { child("nodeContent")->setScale(scale); }
	void setContentOpacity(double opacity) override { node.setOpacity(opacity); }

private:
	ViewRef<gameUnitBaseView> figure_;
};

class testHeroPath : public testPanel {
public:
	explicit testHeroPath(Node &layout) : testPanel(layout)
	{
		auto list = child("scrollView")->as<commonScrollView>();
		list->add(std::make_unique<ListWheel>(*list, ListWheel::Options{}));
		std::vector<int> heroes{200100006, 200100005, 200100008};
		double padding = (list->node.getContentSize().width - child("nodeHero")->getContentSize().width) / 2;
		list->init(cellsOf<testHeroPathItem>(child("nodeHero"), heroes), {.nodeDirection = gScrollViewNodeDirection::left,
																		  .paddingLeft = padding,
																		  .paddingRight = padding,
																		  .aniTime = 0.2,
																		  .pauseAfterChoice = 0.3});
		// Comes after init, which supplies the cells to scroll among.
		list->scrollToWheelIndex(1);
	}
};
const Screen<testHeroPath> heroes{"testHeroPath"};

} // namespace

} // namespace game::developer
