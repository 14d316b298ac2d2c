/*
 * Two boxes for a carriage: one ends its journey early for crystals, the other opens what it
 * brought. Both keep just the queue index and look the queue up in DiplomacyCtrl whenever they
 * need it, so they hold no copy that could grow old. The first sends its request and closes at
 * once; the second plays its animation, sends the request and closes when the answer comes, with
 * the resources shown after that.
 */
#include "app/common/helpers/animations.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/publicVariableRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DiplomacyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

// Both are opened with {queueIndex}.
struct CarriageBox : touchPanel {
	using Args = Value;
	explicit CarriageBox(Node &layout) : touchPanel(layout) { setIsHidePrePanel(false); }

protected:
	// Can be empty, so a caller has to test it before reading from it.
	std::optional<DiplomacyCtrl::Queue> queue() const { return ctrl<DiplomacyCtrl>().getDiplomacyQueue(queueIndex_); }
	int queueIndex_ = 0;
};

// Brings a carriage home at once, for crystals: so many for each hour that has begun.
class DiplomacySpeedUpView : public CarriageBox {
public:
	explicit DiplomacySpeedUpView(Node &layout) : CarriageBox(layout)
	{
		child<Button>("btnCancel")->setClickCallback([this] { closePanel(); });
		child<Button>("btnConfirm")->setClickCallback([this] { confirm(); });
		node.schedule([this](double) { update(); }, 1);
	}
	void onInit(const Value &data)
	{
		queueIndex_ = data["queueIndex"].toInt();
		update();
	}

private:
	// Seconds until the carriage is back, not below 0. A missing queue counts as 0 too, which
	// makes update() close the box.
	double left() const
	{
		auto journey = queue();
		return journey ? double(std::max<int64_t>(0, journey->endTimeStamp - ctrl<TimeCtrl>().getServerTime())) : 0;
	}
	int64_t cost() const
	{
		constexpr double hour = 3600;
		// With 3601 seconds left the hourly price is taken 2 times, with 3600 once, and with 0 the
		// cost is 0.
		return int64_t(std::ceil(left() / hour)) * publicVariableRead::getPublicVariable()["quickDiplomacyHourNeed"].toWhole();
	}
	void update()
	{
		if (left() <= 0) { // the carriage is back; what is just opening stands first
			node.after(0, [this] { closePanel(); });
			return;
		}
		setLocalString(child<Label>("txtDesc"), i18nt(470006, {{"Num", cost()}}));
		showPrice(*child<Button>("btnConfirm"),
				  {.type = ResourceTypeEnum::CRYSTAL, .id = ResourceIDEnum::CRYSTAL, .count = cost()});
		setLocalString(child<Label>("txtTime"), i18nt(470008, {{"time", ZadaDGetRemainTimeString(left())}}));
	}
	void confirm()
	{
		// The cost is worked out anew at the tap, so it can be lower than the one last drawn.
		// Having exactly that many crystals is enough.
		if (cost() <= getResourceOrItemNum(ResourceIDEnum::CRYSTAL))
			ctrl<DiplomacyCtrl>().requestQuickFinish(queueIndex_);
		else
			ZadaDShowMsgTip(i18n(140038));
		closePanel();
	}
};

// What a carriage has brought: a tap opens it.
class BoxOpenView : public CarriageBox {
public:
	explicit BoxOpenView(Node &layout) : CarriageBox(layout)
	{
		child<Button>("btnOpenRwd")->setClickCallback([this] { open(); });
	}
	void onInit(const Value &data)
	{
		queueIndex_ = data["queueIndex"].toInt();
		child("btnOpenRwd")->setVisible(true);
		// Without a queue one star is shown, and a tribute with less than one is raised to 1
		// below.
		int stars = queue() ? queue()->getCfg()["tributeStar"].toInt() : 1;
		child("nodeStar")->as<heroQualityItem>()->init({.rarity = std::max(1, stars), .forceDoLayout = true});
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_DIPLOMACY_OPEN_RET", [this](const Value &message) {
			// A refusal closes the box as well, since open() has hidden the button and turned auto
			// close off.
			closePanel();
			gameUtil::showIfAny(message["resources"]);
		});
	}

	void open()
	{
		setAutoClose(false); // else he could tap it away before it has asked for what it holds
		// Hidden so that a second tap can't send the request twice.
		child("btnOpenRwd")->setVisible(false);
		auto ask = [this] { ctrl<DiplomacyCtrl>().requestQueueOpen(queueIndex_); };
		auto playing = ZadaDPlayCreatorAnim(*this, {.target = Ref<Node>(&node), .animName = "box"});
		// The request waits for the last frame. If no animation could be started it goes out at
		// once, or the box would wait for an answer to nothing.
		if (playing.action)
			playing.action->setLastFrameCallback(*this, ask);
		else
			ask();
	}
};

const Screen<DiplomacySpeedUpView> speedUp{"DiplomacySpeedUpView"};
const Screen<BoxOpenView> box{"BoxOpenView"};

} // namespace game
