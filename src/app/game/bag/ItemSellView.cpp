#include "app/game/bag/ItemSellView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<ItemSellView> itemSellViewScreen{"ItemSellView"};

ItemSellView::ItemSellView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	child<Button>("btnConfirm")->setClickCallback([this] { answer(&Args::confirmHandler); });
	child<Button>("btnCancel")->setClickCallback([this] { answer(&Args::cancelHandler); });
}

void ItemSellView::onInit(const Args &args)
{
	args_ = args;
	Value row = itemRead::getItemBase(args.itemCfgID);
	int64_t resource = row["sellStyle"].toWhole();
	child("itemSold")->as<CommonItemView>()->init({{ResourceTypeEnum::ITEM, args.itemCfgID, args.num}});
	child("itemTemplate")->as<CommonItemView>()->init({{0, resource, 0}});
	child<Label>("labPays")->setString("x" + groupThousands(row["sellvalue"].toWhole() * args.num));
}

// Once, however often it is tapped.
void ItemSellView::answer(OwnedCall<> Args::*handler)
{
	(std::exchange(args_, {}).*handler)();
	closePanel();
}

} // namespace game
