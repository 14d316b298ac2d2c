#include "app/game/commonView/boxes/ResourceTips.h"

#include "app/common/Hero.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/skinRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/ItemNewQuickLookTipView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "engine/layout/Container.h"
#include "engine/node/Director.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<ResourceTips> resourceTipsScreen{"ResourceTips"};

ResourceTips::Request ResourceTips::Request::of(const ItemInfo &thing)
{
	return {.title = ResourceHelper::getName(thing),
			.desc = ResourceHelper::getDesc(thing),
			.isStamina = thing.id == ResourceIDEnum::PVE_STA};
}

ResourceTips::ResourceTips(Node &layout) : basePanel(layout)
{
	beTip();
	ZadaDChangeTextToHtml(labTitle);
	ZadaDChangeTextToHtml(labDesc);
}

void ResourceTips::onInit(const Args &args)
{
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
	double width = request.maxWidth.value_or(usualWidth);
	if (!request.maxWidth)
		nodeTips->setContentSize(usualWidth + margins, nodeTips->getContentSize().height);
	labTitle->setVisible(bool(request.title));
	child("line_public_02")->setVisible(bool(request.title));
	if (request.title)
		labTitle->setString(i18n_rich_html(request.title, request.titleParam, request.titleStyles));
	labDesc->setDimensions(width, request.notSetHeight ? labDesc->getContentSize().height : 0);
	labDesc->setString(i18n_rich_html(request.desc, request.descParam, request.descStyles));
	node.unschedule(std::exchange(countdown_, 0));
	if (request.isStamina) {
		countdown_ = node.schedule([this](double) { countdownLogic(); }, 1);
		countdownLogic();
	}
	if (request.canSetHeight)
		nodeTips->setContentSize(labDesc->getContentSize().width + margins, labDesc->getContentSize().height);
	forceDoLayout(*nodeTips);
}

void ResourceTips::countdownLogic()
{
	std::string text = i18n_rich_html(request_.desc, request_.descParam, request_.descStyles);
	if (double left = ctrl<ChapterBattleCtrl>().getRestoreMaxTime(); left > 0)
		text += "<br>" + i18n_rich_html(120044, Value::table({{"time", ZadaDGetRemainTimeString(left)}}));
	labDesc->setString(text);
	forceDoLayout(*nodeTips);
}

void ResourceTips::adjustTips(Node &anchor)
{
	placeTips(*nodeTips, *sp_direction, anchor, request_.arrowShift, request_.objCountScaleY);
}

void placeTips(Node &nodeTips, Node &arrow, Node &anchor, Point arrowShift, std::optional<double> objCountScaleY)
{
	constexpr double aboveGap = 27, belowGap = 33, edge = 10, arrowGap = 10;
	Node &space = *nodeTips.getParent();
	Size box = nodeTips.getContentSize(), room = space.getContentSize();
	Point at = space.toNode(anchor.getParent()->toWorld(anchor.getPosition()));
	double scale = objCountScaleY.value_or(anchor.getParent()->getScaleY());
	double above = anchor.getContentSize().height * (1 - anchor.getAnchorPoint().y) * scale;
	double below = box.height * nodeTips.getAnchorPoint().y;

	Point place{at.x, at.y + below + above + aboveGap};
	double top = place.y + box.height * (1 - nodeTips.getAnchorPoint().y);
	bool isUnder = top > room.height - director().screen().insets.top;
	if (isUnder)
		place.y = at.y - above - belowGap;
	double left = place.x - box.width * nodeTips.getAnchorPoint().x;
	if (left < 0)
		place.x = at.x - left + edge;
	double right = place.x + box.width * (1 - nodeTips.getAnchorPoint().x);
	if (right > room.width)
		place.x = at.x - (right - room.width + edge);
	nodeTips.setPosition(place);

	arrow.setVisible(true);
	arrow.setScaleY(isUnder ? -1 : 1);
	arrow.setPosition(at.x + arrowShift.x, (isUnder ? place.y + arrowGap : place.y - box.height - arrowGap) + arrowShift.y);
	if (isUnder)
		send("MESSAGE_RESOURCETIP_BEYOND_TOP");
}

static const char *skinPreview(int skinType)
{
	switch (skinType) {
	case SkinTypeEnum::KING_SUIT:
	case SkinTypeEnum::KING_BACK_GROUND: return "PlayerSceneDetail";
	case SkinTypeEnum::KING_HEAD:
	case SkinTypeEnum::KING_HEAD_FRAME: return "PlayerHeadboxPreview";
	case SkinTypeEnum::PARTER_SKIN: return "PartnerDressDetail";
	case SkinTypeEnum::PARTER_SCENCE: return "PartnerSceneDetail";
	default: return "";
	}
}

// The screen that tells all of it, and what it is opened with. Features bring those of their own kind; until then one serves
// all of them.
static std::pair<std::string, Value> detailView(const ItemInfo &thing)
{
	Value id = thing.id;
	std::pair<std::string, Value> own;
	switch (thing.type) {
	case ResourceTypeEnum::ITEM: return {"ItemDetailView", Value::table({{"itemCfgID", id}})};
	case ResourceTypeEnum::HERO: own = {"HeroHandbookDetail", Value::table({{"hero", toRecord(Hero::of(int(thing.id)))}})}; break;
	case ResourceTypeEnum::PARTNER:
		own = {"PartnerHandbookDetail", Value::table({{"partnerID", id}, {"hideFavor", true}, {"sex", thing.extra}})};
		break;
	case ResourceTypeEnum::ROYALGUARD: // as strong as it can become
		own = {"GuardAttributeDetail",
			   Value::table({{"troopsID", id}, {"level", GuardRead::getGuardMaxLevel(thing.id)}, {"levelExp", 0}})};
		break;
	case ResourceTypeEnum::SKIN:
		own = {skinPreview(skinRead::getSkinTypeForDecorateID(thing.id)), Value::list({thing.type, id, 1})};
		break;
	default: return {};
	}
	if (Screens::find(own.first))
		return own;
	return {"ThingDetailView", Value::list({thing.type, id, 1})};
}

void resourceMsgUtil::showResTabView(const ItemInfo &thing, Node &targetObj, ViewType viewType, Point arrowShift)
{
	bool isItem = thing.type == ResourceTypeEnum::ITEM;
	auto [detail, args] = detailView(thing);
	if (!detail.empty() && viewType == ViewType::DETAIL) {
		for (const char *list : {"CommonItemListView", "ItemQuickLookTipView"}) // it would lie over what is opened from it
			gUIMgr->closeByName(list);
		gUIMgr->showBox(detail, args);
	} else if (isItem)
		showItemTips(thing, targetObj, arrowShift);
	else if (auto tips = gUIMgr->showTip<ResourceTips>()) {
		auto request = ResourceTips::Request::of(thing);
		request.arrowShift = arrowShift;
		tips->show(request, targetObj);
	}
}

void resourceMsgUtil::ZadaDCheckSkin(const ItemInfo &skin)
{
	if (!*skinPreview(skinRead::getSkinTypeForDecorateID(skin.id)))
		return;
	ItemInfo shown = skin;
	shown.type = ResourceTypeEnum::SKIN;
	auto [preview, args] = detailView(shown);
	gUIMgr->showBox(preview, args);
}

void resourceMsgUtil::showItemTips(const ItemInfo &item, Node &targetObj, Point arrowShift)
{
	if (auto tips = gUIMgr->showTip<ItemNewQuickLookTipView>({item}))
		tips->adjustTips(targetObj, arrowShift);
}

} // namespace game
