/*
 * Shows short notices in three ways: one tip that is used again, a rising queue of strips, and a
 * rising queue of won items. The single tip is found by its name in the scene, while both queues
 * live in the one PromptTips, which must exist before they are used. What is queued is a function
 * that builds the node, so it carries all it needs with it. The silent switch is asked for
 * messages but not for rewards.
 */
#include "app/common/ui/msgTip.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/ui/PromptTips.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/commonPromptTip.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/widget/Widget.h"

namespace game {

PromptTips *gPromptTips = nullptr;

PromptTips::PromptTips()
{
	gPromptTips = this;
}
PromptTips::~PromptTips()
{
	gPromptTips = nullptr;
}

namespace {

constexpr double TIP_FADEIN_TIME = 0.14, TIP_TEXT_SCALE_TIME = 0.14, TIP_DELAY_TIME = 1.4, TIP_FADEOUT_TIME = 0.2;

bool isSilent()
{
	// Before gGlobalVal exists nothing counts as silent.
	return gGlobalVal && !gGlobalVal->gShowMsgTip;
}

// On phones the chat lies over the game, so it has to say it.
bool isSaidByChat(const Value &message)
{
	// Only with the chat view open on a device that isn't a desktop does the chat take the
	// message; otherwise the caller draws the tip itself.
	if (device().isDesktop() || !gUIMgr || !gUIMgr->getByName("ChatView"))
		return false;
	std::string text = message.isTable() ? i18nt_parse(message).toText() : i18n(message);
	gGameSDK->chat.showToast("<font color=\"#FFFFFF\">" + text + "</font>");
	return true;
}

// Where those without a parent of their own stand; it stays for the next ones.
Ref<Node> rewardPlace()
{
	constexpr const char *name = "ShowTipParent";
	constexpr int aboveAll = 10000;
	Node &scene = director().scene();
	// The place is found by name in the current scene, so a new scene gets one of its own on first
	// use.
	Ref<Node> place = scene.childByName(name);
	if (!place) {
		place = make<Node>();
		place->setPosition(director().screen().centre());
		scene.addChild(place, aboveAll, name);
	}
	return place;
}

void fillReward(Node &cell, const ItemInfo &item)
{
	View::childOf<Label>(cell, "labAddVal")->setString("+" + groupThousands(item.count));
	View::childOf<Sprite>(cell, "iconReward")->setSpriteFrame(ResourceHelper::GetResourceImg(item), false);
	// The amount changes the label's width, so the row is laid out again after both parts are
	// filled.
	forceDoLayout(*View::childOf<Node>(cell, "layoutReward"));
}

} // namespace

void ZadaDShowMsgTip(const Value &message, const ToastLook &look)
{
	if (isSilent() || isSaidByChat(message))
		return;
	constexpr const char *name = "PromptStationTip";
	Ref<Node> shown = director().scene().childByName(name);
	ViewRef<commonPromptTip> tip = shown ? ViewRef<commonPromptTip>(shown->as<commonPromptTip>()) : commonPromptTip::create();
	tip->showTip(message, look);
	Node &node = tip->node;
	// The former sequence ends in removeSelf(); left running, it would take the tip away while the
	// new message is being read.
	node.stopAllActions();
	if (shown) { // the new words pop up in it
		// The former message may have been half faded out already.
		node.setOpacity(255);
		tip->popMessage(TIP_TEXT_SCALE_TIME);
	} else {
		tip->addToCurrentScene(name);
		node.setOpacity(0);
	}
	auto &screen = director().screen();
	node.setPosition(screen.centre().x, screen.realSize.height / 2 + screen.insets.bottom);
	// Any extra height counts as a longer text: it stays 1.4 * 1.8 = 2.52 seconds instead of 1.4.
	double reading = tip->getExtraHeight() > 0 ? TIP_DELAY_TIME * 1.8 : TIP_DELAY_TIME; // two lines take longer
	node.run(sequence({fadeIn(TIP_FADEIN_TIME), delay(reading), fadeOut(TIP_FADEOUT_TIME), removeSelf()}));
}

void ZadaDShowFloatTip(const Value &message, const Widget *target, const ToastLook &look)
{
	if (isSilent())
		return;
	constexpr double beside = 120, edge = 150;
	auto &screen = director().screen();
	double y = screen.centre().y;
	if (target) {
		double touched = target->getTouchEndPosition().y;
		// The strip stands above the finger unless that comes too near the top. On a screen 750
		// high the limit is 600: a touch at 400 gives 520, but one at 500 would give 620 and so
		// goes below, to 380.
		y = touched + beside > screen.size.height - edge ? touched - beside : touched + beside;
	}
	gPromptTips->floating.showAt({screen.centre().x, y});
	// Message and look are captured by value, so the builder doesn't depend on the caller's
	// arguments still being there.
	gPromptTips->floating.add([message, look] {
		auto tip = commonPromptTip::create();
		tip->showTip(message, look);
		tip->addToCurrentScene();
		constexpr double gap = 6; // strips are a little higher than the usual step
		return RisingTips::Tip{Ref<Node>(&tip->node), tip->getExtraHeight() + gap};
	});
}

void ZadaDShowCustomMsgTip(const std::vector<ItemInfo> &items, const RewardTips &asked)
{
	auto &tips = gPromptTips->rewards;
	// The look is replaced only when the queue is at rest. Each queued item shares ownership of
	// it, so it lives until the last builder that uses it is gone.
	if (!tips.isRunning())
		gPromptTips->rewardLook = std::make_shared<const RewardTips>(asked);
	for (auto &item : items)
		tips.add([item, look = gPromptTips->rewardLook] {
			// A parent or a cell the caller gave comes first; a given cell is cloned for each
			// item, so the template itself is never shown or changed.
			Ref<Node> parent = look->parent ? look->parent : rewardPlace();
			Ref<Node> cell = look->itemTemp ? look->itemTemp->clone() : loadLayout("CommonItemReward");
			cell->setAnchorPoint({0.5, 0.5});
			// The template may be hidden in its layout, and a clone would be hidden too.
			cell->setVisible(true);
			cell->setCascadeOpacityEnabledEx(true);
			parent->addChild(cell);
			(look->fill ? look->fill : &fillReward)(*cell, item);
			return RisingTips::Tip{cell, 0};
		});
}

void ZadaDRemoveCustomMsgTip()
{
	gPromptTips->rewards.removeAllTip();
}

void ZadaDSwitchMsgTipOn()
{
	gGlobalVal->gShowMsgTip = true;
}
void ZadaDSwitchMsgTipOff()
{
	gGlobalVal->gShowMsgTip = false;
}

void ZadaDShowTextTip(const Value &titleID, const Value &msgIDs)
{
	Value texts = Value::table({{"titleID", titleID}, {"msgIDs", msgIDs}});
	// A box that is already open is filled again with the new texts instead of a second one being
	// opened.
	if (auto open = gUIMgr->getByName("CommonTextTip"))
		Screens::find("CommonTextTip")->init(*open, texts);
	else
		gUIMgr->showBox("CommonTextTip", texts);
}

} // namespace game
