/*
 * Mirrors places, anchors, alignments and signs for left-to-right languages, since callers give
 * them as for right-to-left ones. Everything here branches on VellDFIsRA, which asks the
 * configuration for the language at each call, so nodes already placed do not follow a later
 * change. VellDFTarget combines the point and anchor functions for a whole node; calling it twice
 * mirrors the node back.
 */
#include "app/common/helpers/direction.h"

#include "app/common/ConfigManager.h"
#include "app/constdef/gameDefines.h"
#include "engine/base/Log.h"

namespace game {

int ZadaDGetLayoutAlignment()
{
	auto &language = gConfig->getLanguage();
	return language == "ar" || language == "fa" ? gLayoutAlignmentTypeDef::right : gLayoutAlignmentTypeDef::left;
}

bool VellDFIsRA()
{
	return ZadaDGetLayoutAlignment() == gLayoutAlignmentTypeDef::right;
}

// A node without a parent leaves the width at 640 and a line in the log.
MirrorWidth::MirrorWidth(const Node &node) : value(640)
{
	if (node.getParent())
		value = node.getParent()->getContentSize().width;
	else
		log("VellDFPoint err target");
}

Point VellDFPoint(Point point, MirrorWidth reference)
{
	return {VellDFPosX(point.x, reference), point.y};
}
double VellDFPosX(double x, MirrorWidth reference)
{
	return VellDFIsRA() ? x : reference.value - x;
}
double placeAlong(double share, double width)
{
	// For share 0.25 and width 200 this is 150 from right to left, and 200 - 150 = 50 otherwise.
	return VellDFPosX(width * (1 - share), width);
}
Point VellDFAP(Point anchor)
{
	return VellDFIsRA() ? anchor : Point{1 - anchor.x, anchor.y};
}

void VellDFTarget(Node &node, std::optional<double> width, bool flip)
{
	if (flip && !VellDFIsRA()) {
		// Replaces any horizontal scale the node had.
		node.setScaleX(-1);
		double anchor = node.getAnchorPoint().x, own = node.getContentSize().width;
		// The flip turns the picture about its anchor, so one anchored at an edge lands beside its
		// old place. Moving it by its own width brings it back, and must happen before place and
		// anchor are mirrored.
		if (std::string_view(node.kind()) == "ImageView" && (anchor == 0 || anchor == 1))
			node.setPositionX(node.getPositionX() + (anchor == 0 ? own : -own));
	}
	node.setPosition(VellDFPoint(node.getPosition(), width ? MirrorWidth(*width) : MirrorWidth(node)));
	node.setAnchorPoint(VellDFAP(node.getAnchorPoint()));
}

HAlign VellDFLabelR()
{
	return VellDFIsRA() ? HAlign::right : HAlign::left;
}
HAlign VellDFLabelL()
{
	return VellDFIsRA() ? HAlign::left : HAlign::right;
}
double VellDFSign(double number)
{
	return VellDFIsRA() ? number : -number;
}
std::string VellDFValueSuit(const std::string &value, const std::string &mark)
{
	return VellDFIsRA() ? mark + value : value + mark;
}

std::string _p(const std::string &text)
{
	return VellDFIsRA() ? TextDirectionMarkStr::ALM + text : text;
}
std::string _q(const std::string &text)
{
	return VellDFIsRA() ? text + TextDirectionMarkStr::ALM : text;
}
std::string _pq(const std::string &text)
{
	return VellDFIsRA() ? TextDirectionMarkStr::LRO + text + TextDirectionMarkStr::ALM : text;
}

} // namespace game
