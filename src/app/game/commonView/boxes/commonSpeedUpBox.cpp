#include "app/game/commonView/boxes/commonSpeedUpBox.h"

#include "app/common/helpers/effects.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/purchase.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<commonSpeedUpBox> commonSpeedUpBoxScreen{"commonSpeedUpBox"};

commonSpeedUpBox::commonSpeedUpBox(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	ZadaDShowCountDownIconAni(child("iconTime"));
	child<Button>("btnConfirm")->setClickCallback([this] { onConfirm(); });
	node.schedule([this](double) { showTime(); }, 1);
}

void commonSpeedUpBox::onInit(const Args &args)
{
	args_ = args;
	setLocalString(child<Label>("labMsg"), args.msg ? args.msg : i18nt(449232));
	showTime();
}

int64_t commonSpeedUpBox::price() const
{
	return serviceFunctions::timeConvertToGold(double(args_.endTime - serviceFunctions::systemTime()), args_.what);
}

void commonSpeedUpBox::showTime()
{
	int64_t left = args_.endTime - serviceFunctions::systemTime();
	if (left <= 0)
		return closePanel();
	child<Label>("labTime")->setString(ZadaDConvertSecondToString(double(left)));
	auto labCostNum = child<Label>("labCostNum");
	labCostNum->setString(groupThousands(price()));
	labCostNum->setTextColor(getResourceOrItemNum(ResourceIDEnum::CRYSTAL) >= price() ? Color{255, 255, 255} : unaffordable);
}

void commonSpeedUpBox::onConfirm()
{
	if (getResourceOrItemNum(ResourceIDEnum::CRYSTAL) < price())
		return ZadaDShowInsufficientTips(ResourceIDEnum::CRYSTAL, price());
	args_.callBack();
	closePanel();
}

void ZadaDShowSpeedUpBox(const Owner &owner, int64_t endTime, std::function<void()> callBack, const Value &msg,
						 serviceFunctions::TimeOf what)
{
	gUIMgr->showBox<commonSpeedUpBox>({.endTime = endTime, .msg = msg, .what = what, .callBack = {owner, std::move(callBack)}});
}

} // namespace game
