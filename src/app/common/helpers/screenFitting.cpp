/*
 * Stretches and shifts nodes by the difference between the screen's height and the design's, and
 * finds the edges from which rows and columns start. The Adjust methods all get their signed
 * amount from fitDelta, and the array forms repeat the single ones. What they change is added to
 * the node's present size or position, so a second call adds the amount again.
 */
#include "app/common/helpers/screenFitting.h"

#include "app/common/helpers/lookup.h"
#include "app/common/util/tables.h"

#include <algorithm>

namespace game {

void ZadaDDeviceFitOffset(Node &root, const std::string &futureName)
{
	double delta = ZadaDGetDeltaFitHeight();
	if (auto advert = futureName.empty() ? rechargeADRead::Advert() : rechargeADRead::isADOpen(futureName); advert.ADType) {
		// The bar takes its height from what the children may grow by, so this must come before
		// the loop.
		delta -= RECHARGE_AD_HEIGHT;
		root.as<BelowAdvert>()->isADShow = advert;
	}
	for (auto &child : NodeList(ZadaDGetCSBFather(&root)->getChildren())) {
		fitByMarks(*child, delta);
		// The mark must be a whole part between underscores: "Top_ySize" widens, "ySizes" does
		// not.
		for (const std::string &mark : util::split(child->getName(), "_"))
			if (mark == "ySize")
				child->setContentSize(child->getContentSize().width + delta, child->getContentSize().height);
	}
}

static double fitDelta(bool inverse, std::optional<double> delta)
{
	// The sign also turns a delta that the caller gave.
	return delta.value_or(ZadaDGetDeltaFitHeight()) * (inverse ? -1 : 1);
}

void ZadaDAdjustFitHeight(Node &node, bool inverse, std::optional<double> delta)
{
	node.setContentSize(node.getContentSize().width, node.getContentSize().height + fitDelta(inverse, delta));
}
void ZadaDAdjustFitPos(Node &node, bool inverse, std::optional<double> delta)
{
	node.setPositionY(node.getPositionY() + fitDelta(inverse, delta));
}
void ZadaDAdjustFitHeightArray(const NodeList &nodes, bool inverse, std::optional<double> delta)
{
	for (auto &node : nodes)
		ZadaDAdjustFitHeight(*node, inverse, delta);
}
void ZadaDAdjustFitPosArray(const NodeList &nodes, bool inverse, std::optional<double> delta)
{
	for (auto &node : nodes)
		ZadaDAdjustFitPos(*node, inverse, delta);
}

void ZadaDAlignNodeArrayKeepOrder(double beginX, NodeList nodes, bool isRA, std::vector<double> gaps, bool reverse)
{
	// With one gap fewer than nodes, each gap stays between the same two: A 5 B 10 C becomes C 10
	// B 5 A.
	if (reverse) {
		std::reverse(nodes.begin(), nodes.end());
		std::reverse(gaps.begin(), gaps.end());
	}
	ZadaDAlignNodeArrayOnBeginX(beginX, nodes, isRA, gaps);
}

double ZadaDGetNodeBeginX(const Node &node, bool isRA)
{
	// With anchor 0.5 and width 100 at x 200, the right edge is 200 + 0.5 * 100 = 250 and the left
	// one 150.
	return node.getPositionX() + (double(isRA) - node.getAnchorPoint().x) * node.getContentSize().width;
}
double ZadaDGetNodeBeginY(const Node &node, bool isDown)
{
	return node.getPositionY() + (double(isDown) - node.getAnchorPoint().y) * node.getContentSize().height;
}

} // namespace game
