/*
 * Lets the player put a badge together from two strips of pictures, with a preview. The
 * constructor builds both strips with fill(), which is told by a pointer to member which number of
 * chosen_ a tap sets. onInit and every tap then go through update() to redraw preview and frames.
 * The choice leaves the box only on confirmation, as a message.
 */
#include "app/game/allianceView/AllianceFlagView.h"

#include "app/common/gameMessageManager.h"
#include "app/common/helpers/direction.h"
#include "app/common/read/allianceRead.h"
#include "app/common/ui/scrollColumn.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<AllianceFlagView> allianceFlagViewScreen{"AllianceFlagView"};

AllianceFlagView::AllianceFlagView(Node &layout) : touchPanel(layout)
{
	fill("scrollViewFlag", allianceRead::getFlagList(), allianceRead::getFlag, &Args::flagID);
	fill("scrollViewFlagEmblem", allianceRead::getPatternList(), allianceRead::getPattern, &Args::patternID);
	child<Button>("btnConfirm")->setClickCallback([this] {
		send("MESSAGE_ALLIANCE_BADGE_CHOSEN", {{"flagID", chosen_.flagID}, {"patternID", chosen_.patternID}});
		closePanel();
	});
}

void AllianceFlagView::onInit(const Args &args)
{
	chosen_ = args;
	update();
}

// A strip of pictures, each named by its number.
void AllianceFlagView::fill(const char *scroll, const std::vector<int> &numbers, std::string (*picture)(int number),
							int Args::*choice)
{
	auto strip = child<ScrollView>(scroll);
	Ref<Node> first = child("nodeFlagItem");
	// The layout's item serves only as a pattern. It is hidden before it is cloned, so each copy
	// has to be made visible again.
	first->setVisible(false);
	Size cell = first->getContentSize();
	// At least as wide as the strip: in a strip of 600, five cells of 100 give 600 and eight give
	// 800.
	double x = 0, width = std::max(strip->getContentSize().width, cell.width * double(numbers.size()));
	for (int number : numbers) {
		Ref<Node> copy = first->clone();
		copy->setVisible(true);
		// update() finds the chosen cell by this tag.
		copy->setTag(number);
		copy->setAnchorPoint({0, 0});
		// When VellDFIsRA() holds, cells are laid from the right edge: with a width of 600 and
		// cells of 100 they start at 500, 400, 300. Using the widened width keeps a short row at
		// the right edge.
		copy->setPosition(VellDFIsRA() ? width - x - cell.width : x, 0);
		strip->addChild(copy);
		childOf<Sprite>(*copy, "imgFlag")->setSpriteFrame(picture(number), false);
		auto button = childOf<Button>(*copy, "btnClick");
		button->passDrags();
		button->setCheckScroll(strip);
		button->setClickCallback([this, number, choice] {
			chosen_.*choice = number;
			update();
		});
		x += cell.width;
	}
	strip->setInnerContainerSize({width, cell.height});
	UIUtil::jumpToBeginning(*strip);
}

void AllianceFlagView::update()
{
	alliance::showBadge(*child("nodeBadge"), chosen_.flagID, chosen_.patternID);
	// Goes over every child of both strips, so anything added to them must have a bgSelFrame too.
	for (auto [scroll, chosen] : {std::pair("scrollViewFlag", chosen_.flagID), {"scrollViewFlagEmblem", chosen_.patternID}})
		for (const Ref<Node> &cell : child<ScrollView>(scroll)->getInnerContainer()->getChildren())
			childOf<Node>(*cell, "bgSelFrame")->setVisible(cell->getTag() == chosen);
}

} // namespace game
