/*
 * Fills two explaining boxes whose heights follow their localized texts. In both, the texts are
 * measured first, then the rows are sized, and the box last. The first builds its rows from the
 * entries it is given; the second has its rows in the layout and caps the visible part, with a
 * scroll view for the rest.
 */
#include "app/game/battleView/boxes/BattleRuleInfoView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/resourceRead.h"
#include "battle/gem/GemMatchDefines.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

namespace game {

const Screen<BattleRuleInfoView> rules{"BattleRuleInfoView"};
const Screen<RestrainView> restrain{"RestrainView"};

// Each entry is a pair, and at() counts from 1: the icon first, then the text.
BattleRuleInfoView::Args BattleRuleInfoView::Args::from(const Value &data)
{
	Args args;
	for (const Value &entry : data["entries"].items())
		args.entries.push_back({entry.at(1).toWhole(), entry.at(2).toWhole()});
	return args;
}

BattleRuleInfoView::BattleRuleInfoView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	setBlurBGEnable(false);
}

// The box is as high as its rows.
void BattleRuleInfoView::onInit(const Args &args)
{
	// A text 20 high counts as 45 and gives a row of 75; one 60 high gives 90. These two rows make
	// the box 75 + 90 + 110 = 275 high.
	constexpr double leastText = 45, rowPad = 30, boxPad = 110;
	Ref<Node> rows = child("rules");
	rows->removeAllChildren();
	double height = 0;
	for (const Rule &rule : args.entries) {
		Ref<Node> row = loadLayout("battleRuleItem");
		rows->addChild(row);
		View::childOf<Sprite>(*row, "imgIcon")->setSpriteFrame(resourceRead::getIcon(rule.iconID), false);
		auto text = View::childOf<Label>(*row, "labText");
		// The text must be set before its height is read below.
		setLocalString(text, i18nt(rule.descID));
		double needed = rowPad + std::max(leastText, text->getContentSize().height);
		row->setContentSize(row->getContentSize().width, needed);
		height += needed;
	}
	child("nodeMain")->setContentSize(child("nodeMain")->getContentSize().width, height + boxPad);
}

// Rows are as high as their texts; when they are long in a language, they scroll.
RestrainView::RestrainView(Node &layout) : touchPanel(layout)
{
	// A text 40 high would need 54 and gets the least row of 66; one 80 high gets 94.
	constexpr double leastRow = 66, rowPad = 14, mostRows = 300;
	setIsHidePrePanel(false);
	setBlurBGEnable(false);
	auto show = [](const Ref<Sprite> &gem, int element) { // as on the board
		gem->setSpriteFrame(gemRead::getGemIcon(element, 0, 0), false);
	};
	using Element = battle::GemFactionTypeEnum;
	// The children are named after the enum's numbers, so the layout has to keep step with
	// GemFactionTypeEnum.
	for (int element : {Element::FIRE, Element::ICE, Element::NATURE, Element::DARK, Element::HOLY})
		show(child<Sprite>("gem" + std::to_string(element)), element);
	for (auto [row, element] : {std::pair("restrain1", Element::FIRE),
								{"restrain2", Element::NATURE},
								{"restrain3", Element::ICE},
								{"restrain4", Element::HOLY}})
		show(child(row)->find<Sprite>("gem"), element);
	auto rows = child<Container>("descItemContainer");
	for (auto &row : rows->getChildren())
		row->setContentSize(row->getContentSize().width,
							std::max(leastRow, childOf<Label>(*row, "text")->getContentSize().height + rowPad));
	// The rows have just changed their heights; the container's size, read next, must already
	// include them.
	rows->forceDoLayout();
	auto scroll = child<ScrollView>("scrollDes");
	Size all = rows->getContentSize(), shown{all.width, std::min(mostRows, all.height)};
	Size box = child("nodeMain")->getContentSize();
	// The box changes by as much as the scroll view does, so the old height has to be read before
	// the view is resized. With a view of 200 in the layout, rows of 360 show 300 and the box
	// grows by 100; rows of 150 make it 50 lower.
	child("nodeMain")->setContentSize(box.width, box.height + shown.height - scroll->getContentSize().height);
	scroll->setContentSize(shown);
	scroll->setInnerContainerSize(all);
	// Dragging makes sense only when some of the rows are hidden.
	scroll->setTouchEnabled(all.height > shown.height);
	rows->setPosition(all.width / 2, all.height / 2);
	scroll->jumpToTop();
}

// The middle of the picture, given in its own space and turned into world coordinates.
Point RestrainView::guide_getImageRestrainWorldPos() const
{
	auto picture = child("imgRestrain");
	Size size = picture->getContentSize();
	return picture->toWorld({size.width / 2, size.height / 2});
}

} // namespace game
