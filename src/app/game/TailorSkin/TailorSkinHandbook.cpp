#include "app/game/TailorSkin/TailorSkinHandbook.h"

#include "app/common/Cd/TimeText.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/publicFactionRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skinRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/store.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"
#include "server/tailor.h"

namespace game {

const Screen<TailorSkinHandbook> tailorSkinHandbookScreen{"TailorSkinHandbook", "HeroSkinHandbook"};

namespace {

// One of the things that the tailor needs, and how many of it the player has.
class CostCell : public View {
public:
	explicit CostCell(Node &cell) : View(cell) { ZadaDChangeTextToHtml(child<Label>("labNum")); }
	void init(const Value &entry)
	{
		ItemInfo thing = ItemInfo::from(entry);
		int64_t has = getResourceOrItemNum(entry);
		auto item = child("CommonItemView02")->as<CommonItemView>();
		item->init(thing);
		item->showCount(false);
		Value style = Value::table({{"fontName", has >= thing.count ? "06_CHANGGUI" : "125_JINGSHI"}});
		Value numbers = Value::table({{"num1", ZadaDConvertNumberWithIndentation(double(has))},
									  {"num2", ZadaDConvertNumberWithIndentation(double(thing.count))}});
		child<Label>("labNum")->setString(i18n_html(140032, numbers, Value::table({{"num1", style}})));
	}
};

Value decoration(int64_t skinID)
{
	return skinRead::getDecorate(skinID);
}
bool isMade(int64_t skinID)
{
	return server::isTailored(decoration(skinID), hasStore());
}

} // namespace

TailorSkinHandbook::TailorSkinHandbook(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	Ref<Node> place = child("img_hero");
	figureAt_ = place->getPosition();
	figureScale_ = place->getScale();
	sceneAt_ = child("bgViewAnim")->getPosition();
	figure_ = gameUnitViewsUtils::createAvatarPalaceView();
	child("bg_herodetail")->addChild(figure_->getNode());
	figure_->enabledClickAnim(true, [this] { figure_->playAnimFullHappy(); });
	figure_->setClickBtnArea(child("nodeAvatarClickArea"));

	auto time = child<Label>("labTime")->as<TimeText>();
	time->setInfo([this](double seconds) { setLocalString(child<Label>("labTime"), tailor::getExpiredDesc_skin(seconds)); });
	time->setTimeEndCallback([this] { showState(); });

	child<Button>("btnClose")->setClickCallback([this] { closePanel(); });
	child<Button>("btnProduce")->setClickCallback([this] { btnProduce_onClick(); });
	child<Button>("btnGet")->setClickCallback([this] { btnGet_onClick(); });
	child<Button>("btnFullImage")->setClickCallback([this] { btnFullImage_onClick(); });
	child<Button>("btnCamp")->setClickCallback([this] {
		if (auto tip = gUIMgr->showBox<ResourceTips>())
			tip->show({.title = publicFactionRead::getFactionText(look_.element), .desc = 140182, .notSetHeight = true},
					  *child("btnCamp"));
	});
}

void TailorSkinHandbook::onInit(const Args &args)
{
	args_ = args;
	isFullImage_ = true;
	child("nodeTop")->setVisible(true);
	child("nodeBottom")->setVisible(true);
	showAll();
}

void TailorSkinHandbook::onMessageListener()
{
	listen("MESSAGE_SKIN_UNLOCK", [this] {
		madeAt_ = director().scheduler().now();
		double end = ctrl<SkinCtrl>().getSkinData(args_.lookID)["timestamp"].toReal(),
			   left = end - double(ctrl<TimeCtrl>().getServerTime());
		ZadaDShowMsgTip(i18nt(
			"look_made", {{"name", look_.name}, {"time", end > 0 ? tailor::getExpiredDesc_skin(left) : i18nt("look_for_good")}}));
		showState();
		showCost();
	});
	for (const char *changed : {"MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_RESOURCE_CHANGE_SYNC"})
		listen(changed, [this] { showCost(); });
	listen("MESSAGE_SKIN_EXPIRED", [this](const Value &message) {
		if (message["id"] == args_.lookID)
			showState();
	});
}

void TailorSkinHandbook::onShow(bool first)
{
	if (!first) // things may have come meanwhile
		showCost();
}

void TailorSkinHandbook::onRestore()
{
	showAll();
}

void TailorSkinHandbook::showAll()
{
	look_ = tailor::Look::of(args_.lookID);
	showFigure();
	showState();
	showCost();
}

// Who wears it, before its scene, and what is said of the two.
void TailorSkinHandbook::showFigure()
{
	Value background = decoration(args_.skinID)["background"]; // [scene, x, y]
	auto scene = child<Sprite>("bgViewAnim");
	scene->setSpriteFrame(tailor::getSceneOf(look_), false);
	scene->setPosition(sceneAt_ + Point{background.at(2).toReal(), background.at(3).toReal()});

	gameUnitViewsUtils::updateAvatarPalaceView(*figure_, look_.avatarID);
	Value offset = resourceRead::getAvatarConfig(look_.avatarID)["tailorOffset"]; // [flip, percent, x, y]
	double scale = offset.empty() ? figureScale_ : offset.at(2).toReal() / 100;
	figure_->getNode()->setScaleX(scale * (offset.empty() ? 1 : offset.at(1).toReal()));
	figure_->getNode()->setScaleY(scale);
	figure_->getNode()->setPosition(figureAt_ + Point{offset.at(3).toReal(), offset.at(4).toReal()});

	bool isKing = !look_.ownerID;
	setLocalString(child<Label>("labSkinName"), look_.name);
	setLocalString(child<Label>("labName"), look_.ownerName);
	child("btnFullImage")->setVisible(look_.kind == SkinTypeEnum::HERO_SKIN);
	child("btnCamp")->setVisible(!isKing);
	child("nodeStar")->setVisible(!isKing);
	if (!isKing) {
		child("nodeStar")->as<heroQualityItem>()->init({.rarity = look_.rarity, .forceDoLayout = true});
		child<Button>("btnCamp")->loadTextures(gemRead::get_iconCamp(look_.element));
	}
	child("labObtain")->setVisible(bool(look_.bonus));
	if (look_.bonus)
		setLocalString(child<Label>("labObtain"), i18nt("look_bonus", {{"bonus", look_.bonus}}));
	setLocalString(child<Label>("labDesc"), look_.toGain);
}

// What the player can do with it as things stand.
void TailorSkinHandbook::showState()
{
	for (const char *part :
		 {"btnProduce", "btnGet", "labDay", "layOutTime", "nodeNoHero", "btnNew", "nodeHas", "nodeItems", "nodeDesc"})
		child(part)->setVisible(false);
	bool canMake = isMade(args_.skinID);
	Value owned = ctrl<SkinCtrl>().getSkinData(args_.lookID);
	double end = owned["timestamp"].toReal();
	Value lasts = tailor::getTimeDesc_id(args_.skinID); // once it is got, or made anew
	child("labDay")->setVisible(!owned || (end > 0 && canMake));
	setLocalString(child<Label>("labDay"), owned ? i18nt("look_again", {{"time", lasts}}) : lasts);
	child("layOutTime")->setVisible(end > 0);
	if (end > 0)
		child<Label>("labTime")->as<TimeText>()->startTimestamp(end);
	else
		child<Label>("labTime")->as<TimeText>()->stop();

	if (!look_.hasOwner) {
		setLocalString(child<Label>("labNoHero"), i18nt(look_.kind == SkinTypeEnum::HERO_SKIN ? 143003 : 144013));
		child("nodeNoHero")->setVisible(true);
		child("nodeItems")->setVisible(canMake);
		child("nodeDesc")->setVisible(!canMake);
	} else {
		bool isForSale = canMake && (!owned || end > 0); // one that ends can be made again, for the same price
		child("nodeHas")->setVisible(owned && !isForSale);
		child("btnGet")->setVisible(bool(owned));
		child("btnProduce")->setVisible(isForSale);
		child("nodeItems")->setVisible(isForSale);
		child("btnNew")->setVisible(!canMake && !owned);
		child("nodeDesc")->setVisible(!canMake && !owned);
	}
	for (const char *row : {"layoutName", "layOutTime", "layoutBtn"})
		forceDoLayout(*child(row));
}

void TailorSkinHandbook::showCost()
{
	lacks_ = {};
	if (!isMade(args_.skinID))
		return;
	std::vector<Value> need;
	for (const Value &entry : decoration(args_.skinID)["need"].items()) {
		need.push_back(entry);
		if (Cost thing = Cost::from(entry); !lacks_ && getResourceOrItemNum(entry) < thing.count)
			lacks_ = thing;
	}
	showRows<CostCell>(child("nodeItem"), need);
	forceDoLayout(*child("rowItems"));
}

void TailorSkinHandbook::btnProduce_onClick()
{
	constexpr double pause = 2; // one that ends is still for sale: nobody pays twice before he has seen that he has it
	if (madeAt_ && director().scheduler().now() - *madeAt_ < pause)
		return;
	auto &tips = ctrl<InsufficientTipsCtrl>();
	if (!lacks_)
		ctrl<SkinCtrl>().reqSkinUnlock(args_.skinID);
	else if (int way = tips.getTipsID(lacks_->id); !tips.getJumps(way).empty())
		tips.showInsufficientTips({.nTipsID = way, .minCost = lacks_->count});
	else
		ZadaDShowMsgTip(i18n(375009));
}

void TailorSkinHandbook::btnGet_onClick()
{
	using JumpDef::JumpID;
	int page = look_.kind == SkinTypeEnum::PARTER_SKIN ? JumpID::PRINCE_DRESS
			   : look_.kind == SkinTypeEnum::HERO_SKIN ? JumpID::SKINSHOW
													   : JumpID::DRESS;
	ctrl<SystemJumpCtrl>().JumpTo(page, Value::table({{"lookID", args_.lookID}}));
}

void TailorSkinHandbook::btnFullImage_onClick()
{
	isFullImage_ = !isFullImage_;
	child("nodeTop")->setVisible(isFullImage_);
	child("nodeBottom")->setVisible(isFullImage_);
	TapGuard::screenHasChanged();
}

} // namespace game
