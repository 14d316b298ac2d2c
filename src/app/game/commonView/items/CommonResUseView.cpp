#include "app/game/commonView/items/CommonResUseView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/ItemDef.h"
#include "app/game/commonView/items/owned.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<CommonResUseView> commonResUseViewScreen{"CommonResUseView"};

namespace {

struct Kind {
	int resource, package;
	int tip, surplus; // what is said of it
};
constexpr Kind kinds[] = {{ResourceTypeEnum::GOLD, ItemDef::ItemType::PACKAGE_GOLD, 140344, 140345},
						  {ResourceTypeEnum::FOOD, ItemDef::ItemType::PACKAGE_WOOD, 749610, 749611},
						  {ResourceTypeEnum::FEAT, ItemDef::ItemType::PACKAGE_TROOPS, 749612, 749613}};

const Kind *kindOf(const ItemInfo &cost)
{
	auto kind = std::find_if(std::begin(kinds), std::end(kinds), [&](auto &one) { return one.resource == cost.type; });
	return kind == std::end(kinds) ? nullptr : &*kind;
}

int64_t missing(const ItemInfo &cost)
{
	return cost.count - getResourceOrItemNum(cost.id);
}

int64_t worthOf(const std::vector<CoinEntry> &packages, int64_t CoinEntry::*number)
{
	int64_t worth = 0;
	for (const CoinEntry &package : packages)
		worth += package.Coins * package.*number;
	return worth;
}

} // namespace

std::vector<CoinEntry> CommonResUseView::packagesOf(const ItemInfo &cost)
{
	const Kind *kind = kindOf(cost);
	if (!kind)
		return {};
	std::vector<CoinEntry> packages;
	for (const Value &owned : ctrl<PlayerBagCtrl>().filterItemBy_itemType(kind->package)) {
		int64_t id = owned["itemCfgID"].toWhole();
		packages.push_back({id, itemRead::getItemBase(id)["parameter"].at(1).at(3).toWhole(), owned["num"].toWhole()});
	}
	std::stable_sort(packages.begin(), packages.end(), [](auto &a, auto &b) { return a.Coins < b.Coins; });
	return ZadaDKnapsackAllocation(missing(cost), std::move(packages));
}

CommonResUseView::CommonResUseView(Node &layout) : thingsPanel(layout)
{
	child<Button>("btnOk")->setClickCallback([this] { onOk(); });
	child<Button>("btnCancel")->setClickCallback([this] { closePanel(); });
}

void CommonResUseView::onMessageListener()
{
	listen("MESSAGE_SERVER_ITEM_NUM_CHANGE", [this] { update(); });
}

void CommonResUseView::onInit(const Args &args)
{
	args_ = args;
	isAsking_ = false;
	update();
}

void CommonResUseView::update()
{
	const Kind *kind = kindOf(args_.costResource);
	if (!kind || isAsking_) // what is being opened stays on screen
		return;
	costItems_ = packagesOf(args_.costResource);
	std::vector<ItemInfo> things;
	for (const CoinEntry &package : costItems_)
		if (package.Cost > 0)
			things.push_back({{ResourceTypeEnum::ITEM, package.ID, package.Cost}});
	int64_t surplus = worthOf(costItems_, &CoinEntry::Cost) - missing(args_.costResource);
	child("labDesc")->setVisible(surplus > 0);
	setLocalString(child<Label>("txtTips"), i18nt(kind->tip));
	setLocalString(child<Label>("labDesc"), i18nt(kind->surplus, {{"num", ZadaDConvertNumberWithIndentation(double(surplus))}}));
	showThings(things, true); // the smallest first
}

void CommonResUseView::onOk()
{
	Value list = Value::list();
	for (const CoinEntry &package : costItems_)
		if (package.Cost > 0)
			list.push(Value::table({{"itemCfgID", package.ID}, {"num", package.Cost}}));
	if (list.size() == 0)
		return closePanel();
	isAsking_ = true;
	auto opened = [this] {
		if (auto act = std::exchange(args_.confirmCallBack, {}))
			act();
		closePanel();
	};
	auto refused = [this] { // the bag may hold something else by now
		isAsking_ = false;
		update();
	};
	ctrl<PlayerBagCtrl>().item_use_batch_req(list, {*this, opened}, {*this, refused});
}

bool showResourceTopUp(const Owner &owner, const ItemInfo &cost, std::function<void()> confirmCallBack)
{
	if (worthOf(CommonResUseView::packagesOf(cost), &CoinEntry::Owned) < missing(cost))
		return false;
	gUIMgr->showBox<CommonResUseView>({cost, OwnedCall<>(owner, std::move(confirmCallBack))});
	return true;
}

} // namespace game
