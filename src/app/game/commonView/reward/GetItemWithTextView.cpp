/*
 * Fills a popup with a title, a text and rows of things, and settles when a tap may close it. With
 * nothing to list closing is allowed from the start; otherwise it is held back until the rows have
 * risen. When the popup goes, a message is sent and the handler given beforehand is called.
 */
#include "app/game/commonView/reward/GetItemWithTextView.h"

#include "app/common/gameMessageManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/things.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/reward/rewardGlow.h"
#include "app/game/commonView/reward/risingRows.h"
#include "engine/text/Label.h"
#include "server/PlayerEnum.h"

namespace game {

const Screen<GetItemWithTextView> getItemWithTextViewScreen{"GetItemWithTextView"};

GetItemWithTextView::Args GetItemWithTextView::Args::from(const Value &data)
{
	return {thingsOf(data["itemList"]), data["title"], data["describe"]};
}

GetItemWithTextView::GetItemWithTextView(Node &layout) : basePanel(layout, true)
{
	setPlayOpenSound("sound_politics_reward");
}

void GetItemWithTextView::onInit(const Args &args)
{
	showBanner(*this, args.title ? args.title : i18nt(100031));
	setLocalString(child<Label>("labDescribe"), args.describe);
	bool isEmpty = args.itemList.empty();
	setAutoClose(isEmpty);
	child("bgList")->setVisible(!isEmpty);
	child("nodeBottomTips")->setVisible(isEmpty);
	auto rows = child("scrollViewgetItem")->as<risingRows>();
	rows->fill(args.itemList, {});
	node.after(0.5, [this, rows, isEmpty] {
		ZadaDShowKingdomPowerTip({KingdomPowerEnum::REPORT}); // over the laurels: after the close it would lie on what comes next
		if (isEmpty)
			return;
		rows->rise([this] {
			child("nodeBottomTips")->setVisible(true);
			setAutoClose(true);
		});
	});
}

void GetItemWithTextView::onDestroy(bool, bool)
{
	ZadaDCloseKingdomPowerTip();
	send("MESSAGE_UI_ITEM_GetItemWithTextView_PANELCLOSE");
	// Taken out before the call, so that a second pass through here finds nothing and the handler
	// runs at most once for each time it was set.
	if (auto closed = std::exchange(closed_, nullptr))
		closed();
}

} // namespace game
