#include "app/game/commonView/boxes/ItemBuyTip.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "engine/draw/Sprite.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<ItemBuyTip> itemBuyTipScreen{"ItemBuyTip"};

ItemBuyTip::Args ItemBuyTip::Args::from(const Value &data)
{
	constexpr int ratio = 2;
	return {.cost = Cost::from(data["cost"] ? data["cost"] : data),
			.titleID = data["titleID"] ? data["titleID"] : Value(725002),
			.msg = data["msg"],
			.isRatio = data["costFormat"] == ratio,
			.isNotInsufficient = data["isNotInsufficient"].toBool(),
			.isBlockClose = data["isBlockClose"].toBool(),
			.confirmBtnFormat = ConfirmButton(std::clamp(data["confirmBtnFormat"].toInt(), int(green), int(blue))),
			.cancelBtnFormat = CancelButton(std::clamp(data["cancelBtnFormat"].toInt(), int(usual), int(red))),
			.btnDefineText = data["btnDefineText"],
			.btnCancelText = data["btnCancelText"]};
}

ItemBuyTip::ItemBuyTip(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	ZadaDChangeTextToHtml(child<Label>("labDescribe"));
	btnDefine->setClickCallback([this] { onDefineClick(); }, "sound_common_confirmed");
	btnCancel->setClickCallback([this] { answer(args_.cancelHandler); });
}

void ItemBuyTip::onInit(const Args &args)
{
	args_ = args;
	setAutoClose(!args.isBlockClose);
	child("txtQuit")->setVisible(!args.isBlockClose);
	setLocalString(child<Label>("txtTitle"), i18nt(args.titleID));
	setLocalString(child<Label>("labDescribe"), args.msg);
	btnDefine->setLocalTitleText(args.btnDefineText ? args.btnDefineText : i18nt(160003));
	btnCancel->setLocalTitleText(args.btnCancelText ? args.btnCancelText : i18nt(160004));
	btnDefine->setTouchEnabled(true);
	btnCancel->setTouchEnabled(true);
	constexpr const char *confirm[] = {"", "btn_yellow", "btn_blue"}, *cancel[] = {"", "btn_brown", "btn_red"};
	if (args.confirmBtnFormat)
		btnDefine->loadTexture(Button::normal, confirm[args.confirmBtnFormat]);
	if (args.cancelBtnFormat)
		btnCancel->loadTexture(Button::normal, cancel[args.cancelBtnFormat]);
	updateCost();
}

void ItemBuyTip::onMessageListener()
{
	for (const char *message : {"MESSAGE_RESOURCE_INFO_SYNC", "MESSAGE_RESOURCE_CHANGE_SYNC", "MESSAGE_SERVER_ITEM_NUM_CHANGE"})
		listen(message, [this] { updateCost(); });
}

void ItemBuyTip::updateCost()
{
	const Cost &cost = args_.cost;
	int64_t held = getResourceOrItemNum(cost.id);
	child<Sprite>("imgCost")->setSpriteFrame(ResourceHelper::GetResourceImg({cost}), false);
	bool isEnough = held >= cost.count;
	if (args_.isRatio) { // what is needed stays as it is
		ZadaDStandardRatioLabel(*labCostNum,
								{.num1 = held, .num2 = cost.count, .fontName1 = isEnough ? "33_CHANGGUI" : "45_JIGNGSHI"});
	} else {
		labCostNum->setString(groupThousands(cost.count));
		labCostNum->setTextColor(isEnough ? Color{255, 255, 255} : unaffordable);
	}
}

void ItemBuyTip::onDefineClick()
{
	if (getResourceOrItemNum(args_.cost.id) >= args_.cost.count)
		answer(args_.handler);
	else if (args_.isNotInsufficient)
		ZadaDShowMsgTip(i18n(args_.cost.type == ResourceTypeEnum::ITEM ? 375009 : 375002));
	else
		ZadaDShowInsufficientTips(args_.cost.id, args_.cost.count);
}

// Once, however often a button is tapped.
void ItemBuyTip::answer(const OwnedCall<> &handler)
{
	btnDefine->setTouchEnabled(false);
	btnCancel->setTouchEnabled(false);
	auto then = handler;
	closePanel(); // first: the handler may open this box again, for something else
	then();
}

} // namespace game
