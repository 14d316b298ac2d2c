/*
 * Shows a small box with a title and a description next to a node, with an arrow pointing at that
 * node. show first fills the box through init and then places it through adjustTips, which needs
 * the size and the request that init has left. showResTabView is the way in for a thing: it picks
 * a detail screen or this tip.
 */
#include "app/game/commonView/ResourceTips.h"

#include "app/common/helpers/richText.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/publicResourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "engine/layout/Container.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"
#include "server/ServerEnum.h"

namespace game {

using namespace engine;

const Screen<ResourceTips> screen{"ResourceTips"};

// A hero has only a description, his name; without a title, init hides the title and the line
// under it.
ResourceTips::Request ResourceTips::Request::of(const ItemInfo &thing)
{
	if (thing.type == ResourceTypeEnum::HERO)
		return {.desc = heroRead::getHeroName(static_cast<int>(thing.id))};
	Value row = publicResourceRead::getResourceCfg(thing.id);
	return {.title = row["name"], .desc = row["desc"]};
}

ResourceTips::ResourceTips(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setSwallowTouches(false);
	ZadaDChangeTextToHtml(labTitle);
	ZadaDChangeTextToHtml(labDesc);
	auto btnClose = child<Button>("btnClose");
	// The touch that closes the tip is not swallowed, so it also reaches what lies beneath.
	// Closing happens when the touch begins, not when it ends.
	btnClose->setSwallowTouches(false);
	btnClose->setTouchEvent([this](Button &, TouchPhase phase) {
		if (phase == TouchPhase::began)
			closePanel();
	});
}

void ResourceTips::onInit(const Args &args)
{
	// Without an id nothing is filled in here; showResTabView opens the tip that way and calls
	// show afterwards.
	if (args.thing.id)
		init(Request::of(args.thing));
}

void ResourceTips::show(const Request &request, Node &anchor)
{
	init(request);
	adjustTips(anchor);
}

void ResourceTips::init(const Request &request)
{
	constexpr double usualWidth = 360, margins = 40;
	request_ = request;
	// Without a maxWidth the box becomes 360 + 40 = 400 wide. With one, the box keeps its width
	// unless canSetHeight fits it to the label.
	double width = request.maxWidth.value_or(usualWidth);
	if (!request.maxWidth)
		nodeTips->setContentSize(usualWidth + margins, nodeTips->getContentSize().height);
	labTitle->setVisible(bool(request.title));
	child("line_public_02")->setVisible(bool(request.title));
	if (request.title)
		labTitle->setString(i18n_rich_html(request.title, request.titleParam, request.titleStyles));
	// A height of 0 lets the label grow with its text; notSetHeight keeps the height it has.
	labDesc->setDimensions(width, request.notSetHeight ? labDesc->getContentSize().height : 0);
	labDesc->setString(i18n_rich_html(request.desc, request.descParam, request.descStyles));
	if (request.canSetHeight)
		nodeTips->setContentSize(labDesc->getContentSize().width + margins, labDesc->getContentSize().height);
	forceDoLayout(*nodeTips);
}

void ResourceTips::adjustTips(Node &anchor)
{
	constexpr double aboveGap = 27, belowGap = 33, edge = 10, arrowGap = 10;
	Node &space = *nodeTips->getParent();
	Size box = nodeTips->getContentSize(), room = space.getContentSize();
	// The anchor's position is in its parent's space, so it goes through world space into that of
	// the box's parent, where all sums below are done.
	Point at = space.toNode(anchor.getParent()->toWorld(anchor.getPosition()));
	double scale = request_.objCountScaleY.value_or(anchor.getParent()->getScaleY());
	double above = anchor.getContentSize().height * (1 - anchor.getAnchorPoint().y) * scale;
	double below = box.height * nodeTips->getAnchorPoint().y;

	// The box's lower edge comes 27 above the anchor's top. For an anchor node 80 high, centred at
	// 500 with scale 1, and a box 120 high with its anchor point at its top, place.y is 500 + 120
	// + 40 + 27 = 687.
	Point place{at.x, at.y + below + above + aboveGap};
	double top = place.y + box.height * (1 - nodeTips->getAnchorPoint().y);
	// The box goes under the node when its top would enter the screen's upper inset.
	bool isUnder = top > room.height - director().screen().insets.top;
	if (isUnder)
		place.y = at.y - above - belowGap;
	// A box 400 wide, centred on x = 150, would start at -50; it moves to 150 + 50 + 10 = 210 and
	// so starts 10 from the edge. The right side works likewise.
	double left = place.x - box.width * nodeTips->getAnchorPoint().x;
	if (left < 0)
		place.x = at.x - left + edge;
	double right = place.x + box.width * (1 - nodeTips->getAnchorPoint().x);
	if (right > room.width)
		place.x = at.x - (right - room.width + edge);
	nodeTips->setPosition(place);

	sp_direction->setVisible(true);
	sp_direction->setScaleY(isUnder ? -1 : 1);
	// The arrow stays at the node's x even when the box has been pushed sideways. Both heights
	// take place.y as the box's top edge.
	sp_direction->setPosition(at.x + request_.arrowShift.x,
							  (isUnder ? place.y + arrowGap : place.y - box.height - arrowGap) + request_.arrowShift.y);
	if (isUnder)
		send("MESSAGE_RESOURCETIP_BEYOND_TOP");
}

void resourceMsgUtil::showResTabView(const ItemInfo &thing, Node &targetObj, ViewType viewType)
{
	// DETAIL has screens only for items and heroes; other types fall through to the tip.
	if (viewType == ViewType::DETAIL && thing.type == ResourceTypeEnum::ITEM)
		gUIMgr->showBox("ItemDetailView", Value::table({{"itemCfgID", thing.id}, {"num", thing.count}}));
	else if (viewType == ViewType::DETAIL && thing.type == ResourceTypeEnum::HERO)
		gUIMgr->show("HeroHandbookDetail", Value::table({{"heroID", thing.id}}));
	else if (auto tips = gUIMgr->showBox<ResourceTips>())
		tips->show(ResourceTips::Request::of(thing), targetObj);
}

} // namespace game
