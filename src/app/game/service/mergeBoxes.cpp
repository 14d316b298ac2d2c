/*
 * Two boxes built on one base: mergeBox fills title, description and rewards from text numbers its
 * subclasses pass in, and each subclass then sets up its own buttons. One sends the player off to
 * download, the other claims what he is due.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/KelRewardCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/service/scrolledText.h"
#include "engine/widget/ScrollView.h"

// When players of another game of the maker are moved into this one: what they are told there, and what they get here. The back
// key closes neither.
namespace game {

// Both layouts must have the nodes named here, as the base fills them without asking which box it
// is. Its constructor is done before a subclass's body begins.
class mergeBox : public touchPanel {
public:
	mergeBox(Node &layout, int title, int description) : touchPanel(layout)
	{
		setCantNavigateBack(true);
		setLocalString(child<Label>("txtTitle"), i18nt(title));
		setLocalString(child<Label>("txtQuit"), i18nt(440008));
		describe(description);
		showReward();
	}

private:
	void describe(int text)
	{
		auto label = child<Label>("labDesc");
		// The order matters: the label must accept markup before the rich text goes in, and must
		// hold the text before fitText measures it.
		ZadaDChangeTextToHtml(label);
		setLocalString(label, i18nt_rich_html(text));
		fitText(*child<ScrollView>("scrollDesc"), *label);
	}
	void showReward() // in the middle, or in a row that scrolls
	{
		// Both boxes read the same row, so the notice promises what the other box shows. This is
		// display only; the claim itself is a request that names no things.
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(gConfig->getServerConfig("merge_reward", 1, true)["rewardShow"]),
			 .parent = child("layoutReward"),
			 .unSort = true});
	}
};

class consolidateServersNotice : public mergeBox {
public:
	explicit consolidateServersNotice(Node &layout) : mergeBox(layout, 160142, 160139)
	{
		child<Button>("btnDownload")->setLocalTitleText(i18nt(160143));
		child<Button>("btnDownload")->setClickCallback([] {
			// Logged first, since the download may take the player out of the game. The box is not
			// closed by this tap.
			gSDKMgr->logEvent(ZVKLogEventEnum::Click::KelMoveQX);
			gSDKMgr->downloadNewVersion();
		});
		setLocalString(child<Label>("labService"), i18nt(160144));
		child<Button>("btnService")->setClickCallback([] { gGameSDK->showMyIssues("Setting"); });
		// Button and label go together, so that no caption is left without its button.
		for (const char *part : {"btnService", "labService"})
			child(part)->setVisible(native::hasFAQ()); // a desktop has no such page
	}
};

class consolidateServersReward : public mergeBox {
public:
	explicit consolidateServersReward(Node &layout) : mergeBox(layout, 160145, 160140)
	{
		child<Button>("btnClaim")->setLocalTitleText(i18nt(480009));
		child<Button>("btnClaim")->setClickCallback([this] {
			// The box closes without waiting for an answer to the claim.
			ctrl<KelRewardCtrl>().reqGetKelReward();
			closePanel();
		});
	}
};

// Constants at namespace scope are local to their source file, so these short names do not clash
// with others elsewhere.
const Screen<consolidateServersNotice> notice{"consolidateServersNotice"};
const Screen<consolidateServersReward> reward{"consolidateServersReward"};

} // namespace game
