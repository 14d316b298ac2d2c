#include "app/game/commonView/items/CommonItemUseView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/owned.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"

namespace game {

const Screen<CommonItemUseView> useScreen{"CommonItemUseView"};
const Screen<CommonItemUseFuncView> costScreen{"CommonItemUseFuncView"};

// --- so many of an item

CommonItemUseView::CommonItemUseView(Node &layout) : itemPanel(layout)
{
	btnUse->setClickCallback([this] { onUse(); }, "sound_common_confirmed");
	chooser_->setChangeCallback([this](int64_t count) {
		btnUse->setBright(count > 0);
		btnUse->setTouchEnabled(count > 0);
	});
}

void CommonItemUseView::onMessageListener()
{
	for (const char *message : {"MESSAGE_RESOURCE_CHANGE_SYNC", "MESSAGE_UI_ITEMUSE_UPDATE"})
		listen(message, [this] { refresh(); });
	listen("MESSAGE_SERVER_ITEM_NUM_CHANGE", [this](const Value &message) {
		for (const Value &change : message["itemChanges"].items())
			if (change["itemCfgID"] == itemID())
				return refresh();
	});
}

void CommonItemUseView::onInit(const Args &args)
{
	args_ = args;
	isInsufficient = ctrl<InsufficientTipsCtrl>().isUseByInsufficient();
	showItem(args.itemCfgID);
	chooser_->node.setVisible(!args.isHideNodeChoose);
	wanted_ = args.initSelectNum.value_or(all);
	offer();
	Ref<Node> box = child("nodeMain");
	Alignment place = place_;
	if (args.above) {
		place.y = {.to = Alignment::To::low, .low = {box->getParent()->toNode({0, *args.above}).y}};
		child("nodeAccess")->setVisible(false); // there is no room for it
	}
	box->as<Aligned>()->set(place);
	forceDoLayout(*box);
}

int64_t CommonItemUseView::selectedItemMaxNum() const
{
	int64_t most = ctrl<PlayerBagCtrl>().getItemNum(itemID());
	std::optional<int64_t> asked = args_.maxNumLogicHandler ? args_.maxNumLogicHandler() : std::nullopt;
	if (int64_t atOnce = itemBaseData()["maxUse"].toWhole())
		most = std::min(most, atOnce);
	return std::max<int64_t>(0, std::min({most, args_.initSelectMaxNum.value_or(most), asked.value_or(most)}));
}

// What is owned has changed: the chosen number stays, and if it can't, it comes back as soon as it can, as after a lost link.
// Only who has left it at all of them gets all again.
void CommonItemUseView::refresh()
{
	showOwned(ctrl<PlayerBagCtrl>().getItemNum(itemID()));
	int64_t count = chooser_->getCount();
	if (count != std::min(wanted_, most_)) // he has chosen another one since
		wanted_ = count == most_ && !args_.initSelectNum ? all : count;
	offer();
}

void CommonItemUseView::offer()
{
	most_ = selectedItemMaxNum();
	chooser_->init(most_, std::min(wanted_, most_));
}

void CommonItemUseView::onUse()
{
	int64_t count = chooser_->getCount();
	if (count <= 0 || isClosed())
		return;
	if (args_.btnUseCallback)
		args_.btnUseCallback(count);
	if (isInsufficient)
		send("MESSAGE_UI_ITEM_INSUFFICIENT_REQ");
	closePanel();
	closeShortage();
}

ViewRef<CommonItemUseView> showItemUse(const Owner &owner, CommonItemUseView::Args args)
{
	args.btnUseCallback = owned(owner, std::move(args.btnUseCallback));
	args.maxNumLogicHandler = owned(owner, std::move(args.maxNumLogicHandler));
	return gUIMgr->showBox<CommonItemUseView>(std::move(args));
}

// --- what an action costs

CommonItemUseFuncView::CommonItemUseFuncView(Node &layout) : itemPanel(layout)
{
	child<Button>("btnDefine")->setClickCallback([this] {
		if (auto act = std::exchange(func_, nullptr))
			act();
		closePanel();
	});
}

void CommonItemUseFuncView::onInit(const Args &args)
{
	func_ = args.func;
	showItem(args.res.id);
	child<Button>("btnDefine")->setLocalTitleText(i18nt(args.isFree ? 160030 : 160003));
	child("labPurpose")->setVisible(bool(args.purpose));
	setLocalString(child<Label>("labPurpose"), args.purpose);
	child("nodeCostRes")->setVisible(!args.isFree);
	child("txtQuantityNum")->setVisible(!args.isFree); // else it looks as if one were given away
	child<Sprite>("iconCostRes")->setSpriteFrame(itemRead::getItemIcon(args.res.id), false);
	auto labelCostRes = child<Label>("labelCostRes");
	labelCostRes->setString(groupThousands(args.res.count));
	labelCostRes->setFontModelName(ctrl<PlayerBagCtrl>().getItemNum(args.res.id) < args.res.count ? "45_JIGNGSHI"
																								  : "36_RUODUIBI");
	forceDoLayout(*child("nodeMain"));
}

ViewRef<CommonItemUseFuncView> showItemCost(const Owner &owner, CommonItemUseFuncView::Args args)
{
	args.func = owned(owner, std::move(args.func));
	return gUIMgr->showBox<CommonItemUseFuncView>(std::move(args));
}

} // namespace game
