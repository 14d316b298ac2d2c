/*
 * Runs the workbench, on which things are crafted from others. BagWorkbench gathers the places
 * that its layout has, and update() deals the entries of itemRead out to them, while a
 * BagSynthesisItem shows one entry with its number, arrow and glow. A tap opens the crafting box
 * for it. When something has been made, showMade() lets its place shine before the new numbers are
 * shown.
 */
#include "app/game/bag/BagSynthesisItem.h"

#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/HintDef.h"
#include "app/game/bag/BagSynthesisView.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/ItemExchangeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "server/ResourceEnum.h"

namespace game {

BagSynthesisItem::BagSynthesisItem(Node &place) : View(place)
{
	HintButton::extend(child<Button>("btnTouch"), gHintType::BAG_SYNTHESIS);
	child("CommonItemView")->as<CommonItemView>()->setCustomTouchHandler([this](const ItemInfo &) { onTouch(); });
}

void BagSynthesisItem::init(const itemRead::Compose &entry)
{
	entry_ = entry;
	auto &bag = ctrl<PlayerBagCtrl>();
	int64_t owned = bag.getItemNum(entry.itemCfgID);
	// What has no formula of its own can't be crafted, so a tap on it gives a tip and opens no
	// box.
	isBaseMaterial_ = itemRead::getComposeCfg(entry.composeID)["compositionFormula"].empty();
	child("CommonItemView")->as<CommonItemView>()->init({{ResourceTypeEnum::ITEM, entry.itemCfgID, owned}});
	Ref<Node> item = child("nodeItemParent");
	// The colour has to pass on to the children, or greying the parent wouldn't be seen on the
	// icon.
	item->setCascadeColorEnabledEx(true);
	item->setColor(owned ? Color{255, 255, 255} : Color{125, 125, 125});

	Ref<Node> glow = child("nodePrepareAni");
	bool canBeCompose = bag.getComposeMax(entry.composeID) > 0;
	glow->setVisible(canBeCompose);
	child("arrow")->setVisible(!isBaseMaterial_);
	child("arrow")->setGray(!canBeCompose);
	if (canBeCompose)
		ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_synthesis_prepare", .addToObj = glow, .addCheck = true, .loop = true});
	auto hint = child("btnTouch")->as<HintButton>();
	// The hint is told its recipe before the update is forced; the other way round it would still
	// answer for the place's former entry.
	hint->setHintConditionParam(entry.composeID);
	hint->forceUpdate();
}

void BagSynthesisItem::onTouch() const
{
	if (isBaseMaterial_)
		ZadaDShowMsgTip(i18n(120046));
	else
		gUIMgr->showBox<BagSynthesisView>({entry_.composeID});
}

void BagSynthesisItem::playComplete()
{
	// The glow makes way for the effect of completion. The next init() brings it back if there is
	// enough for one more.
	child("nodePrepareAni")->setVisible(false);
	ZadaDPlayCreatorAnim(*this,
						 {.layout = "effect_ui_item_rare_appear", .addToObj = child("nodeCompleteAni"), .isAutoRemove = true});
}

// --- the workbench

BagWorkbench::BagWorkbench(Node &layout) : View(layout)
{
	for (int step = 1; step <= itemRead::composeSteps; step++)
		for (int cell = 1; cell <= itemRead::composeCells; cell++)
			if (Ref<Node> place = child("nodeStep" + std::to_string(step))->find("btnSynthesisItem" + std::to_string(cell)))
				places_.push_back(place->as<BagSynthesisItem>());
}

void BagWorkbench::update()
{
	auto steps = itemRead::initComposeViewData();
	for (size_t i = 0; i < places_.size(); i++) {
		auto &step = steps[i / itemRead::composeCells];
		// A lone entry is moved one cell on. For the first cell 0 - 1 wraps round to a huge
		// unsigned number, which is not below 1, so it is hidden; the second gets 0 and shows the
		// entry; a third gets 1 and is hidden.
		size_t cell = i % itemRead::composeCells - (step.size() == 1); // one alone stands in the middle
		places_[i]->node.setVisible(cell < step.size());
		if (cell < step.size())
			places_[i]->init(step[cell]);
	}
}

bool BagWorkbench::playComplete(int composeID)
{
	auto made = std::ranges::find(places_, composeID, [](auto &place) { return place->getComposeID(); });
	// The product has no place here, so showMade() updates at once instead of waiting for a shine.
	if (made == places_.end())
		return false;
	(*made)->playComplete();
	return true;
}

void BagWorkbench::showMade(const Value &result)
{
	constexpr double shines = 0.66;
	// Being seen is tested first, so no effect is started on a hidden workbench.
	if (node.isShown() && playComplete(result["composeID"].toInt())) {
		ctrl<ItemExchangeCtrl>().celebrateAfter(shines);
		// The update waits 0.66 seconds, because it calls init() on the places, which could light
		// the glow again in the middle of the effect.
		node.after(shines, [this] { update(); });
	} else {
		update();
	}
}

} // namespace game
