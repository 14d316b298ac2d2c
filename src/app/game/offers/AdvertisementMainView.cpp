/*
 * Offers a paid advert with the number left and examples of its rewards. Opening the box and
 * MESSAGE_ADVERTISEMENT_UPDATE refresh both, while the timer merely changes the examples.
 * Confirming checks with AdvertisementCtrl, starts the advert through the SDK and closes the box.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/AdvertisementCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// The offer of an advert that pays: how many are left today, and examples of what one may bring, which change.
class AdvertisementMainView : public touchPanel {
public:
	explicit AdvertisementMainView(Node &layout) : touchPanel(layout)
	{
		ZadaDChangeTextToHtml(child<Label>("labTime"));
		child<Button>("btnConfirm")->setClickCallback([this] { watch(); });
		child<Button>("btnIntro")->setClickCallback([] {
			// Without a configured row no box opens.
			if (Value pools = gConfig->getClientConfig("ad_rewardshow", 1, true))
				gUIMgr->showBox("BountyChestRewardListView", Value::table({{"cfg", pools}}));
		});
		node.schedule([this](double) { drawAnew(); }, 6);
	}
	void onInit() { refresh(); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_ADVERTISEMENT_UPDATE", [this] { refresh(); });
	}
	void refresh()
	{
		draw();
		setLocalString(child<Label>("labTime"),
					   i18nt_rich_html(726010, Value::table({{"num1", ctrl<AdvertisementCtrl>().getLeft()}})));
	}
	void draw()
	{
		resItemFactory::createItemsWithParam({.resCfgs = AdvertisementCtrl::getRewards(), .parent = child("svBonus")});
		child("svBonus")->setCascadeOpacityEnabledEx(true); // they fade along
	}
	void drawAnew()
	{
		constexpr double fade = 0.2, pause = 0.1;
		// Ends a change that is still under way, so that two never fade the same node at once.
		child("svBonus")->stopAllActions();
		// The examples are exchanged while they are invisible: 0.2 seconds out, 0.1 pause, the new
		// ones drawn, 0.2 in. That is well within the 6 seconds between two changes.
		child("svBonus")->run(sequence({fadeOut(fade), delay(pause), call([this] { draw(); }), fadeIn(fade)}));
	}
	// The advert stands over the game when this box has gone.
	void watch()
	{
		if (!ctrl<AdvertisementCtrl>().mayWatch())
			return;
		// The cooldown begins before the advert is asked for, and the message goes out last, so
		// that its listeners already find it running.
		ctrl<AdvertisementCtrl>().startClickCd();
		gGameSDK->showAD(true);
		closePanel();
		send("MESSAGE_ADVERTISEMENT_UPDATE");
	}
};

const Screen<AdvertisementMainView> advertisementMainViewScreen{"AdvertisementMainView"};

} // namespace game
