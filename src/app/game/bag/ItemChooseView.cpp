#include "app/game/bag/ItemChooseView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/itemRead.h"
#include "app/common/read/skinRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ItemDef.h"
#include "app/game/commonView/heads/heroShards.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<ItemChooseView> itemChooseViewScreen{"ItemChooseView"};

ItemChooseItem::ItemChooseItem(Node &row) : View(row)
{
	btnCheck->passDrags();
	btnCheck->enableClickSound(false); // only what changes is heard
	btnCheck->setClickCallback([this] {
		if (checked_)
			checked_();
	});
}

void ItemChooseItem::init(const Record &option, int)
{
	child("CommonItemView")->as<CommonItemView>()->init(option.thing);
	Value name = i18nt(ResourceHelper::getName(option.thing));
	HeroShards hero = option.thing.type == ResourceTypeEnum::ITEM ? shardsOf(option.thing.id) : HeroShards();
	bool isOwned = option.thing.type == ResourceTypeEnum::SKIN && // one that ends some day lasts longer then
				   ctrl<SkinCtrl>().getSkinData(skinRead::getLookID(option.thing.id))["timestamp"] == 0;
	setLocalString(child<Label>("txtName"),
				   hero.isHere   ? i18nt("choice_at_court", {{"name", name}})
				   : hero.heroID ? i18nt("choice_shards", {{"name", name}, {"num", hero.owned}, {"need", hero.needed}})
				   : isOwned     ? i18nt("choice_owned", {{"name", name}})
								 : name);
	setIsCheck(option.isChecked);
}

void ItemChooseItem::setIsCheck(bool flag)
{
	child("checkMark")->setVisible(flag);
}

void ItemChooseItem::setScroll(const Ref<ScrollView> &list)
{
	btnCheck->setCheckScroll(list);
	child("CommonItemView")->as<CommonItemView>()->setScroll(list);
}

ItemChooseView::ItemChooseView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	child<Button>("btnUse")->setClickCallback([this] { onUse(); }, "sound_common_confirmed");
}

void ItemChooseView::onMessageListener()
{
	listen("MESSAGE_SERVER_ITEM_OPTIONAL", [this](const Value &answer) {
		if (answer["isSuccess"].toBool())
			closePanel();
	});
}

void ItemChooseView::onInit(const Args &args)
{
	args_ = args;
	chooseIndexList.clear();
	Value parameter = itemRead::getItemBase(args.itemID)["parameter"];
	maxChooseNum = static_cast<size_t>(parameter.at(2).toWhole(1));
	std::vector<ItemChooseItem::Record> options;
	for (const Value &entry : parameter.at(1).items()) {
		ItemInfo thing = ItemInfo::from(entry);
		thing.count *= args.useNum;
		options.push_back({thing});
	}
	auto scrollView = child<ScrollView>("scrollView");
	auto cells = cellsOf<ItemChooseItem>(child("nodeItem"), options, [this, scrollView](ItemChooseItem &row, auto &, int index) {
		row.setScroll(scrollView);
		row.setIsCheck(std::count(chooseIndexList.begin(), chooseIndexList.end(), index));
		row.setCheckCallback([this, index] { choose(index); });
	});
	scrollView->as<commonAutoScrollList>()->updateScrollView(std::move(cells));
}

void ItemChooseView::choose(int index)
{
	if (std::count(chooseIndexList.begin(), chooseIndexList.end(), index))
		return;
	soundAux->playClick();
	if (chooseIndexList.size() >= maxChooseNum)
		chooseIndexList.pop_front();
	chooseIndexList.push_back(index);
	child("scrollView")->as<commonAutoScrollList>()->renderAgain();
}

void ItemChooseView::onUse()
{
	if (chooseIndexList.empty()) {
		ZadaDShowMsgTip(i18n(512062));
		return;
	}
	Value indexes = Value::list();
	for (int index : chooseIndexList)
		indexes.push(index);
	auto use = [args = args_, indexes] { ctrl<PlayerBagCtrl>().item_optional_req(args.itemID, args.useNum, indexes); };
	bool areTroops = itemRead::getItemBase(args_.itemID)["itemType"] == ItemDef::ItemType::GUARD_TROOPS;
	if (!areTroops || !ctrl<GuardCtrl>().onTroopsItemUse(*this, args_.useNum * int64_t(chooseIndexList.size()), use))
		use();
}

} // namespace game
