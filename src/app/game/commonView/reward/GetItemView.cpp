/*
 * Shows won things in one list that rises row after row. onInit() prepares the list and its band,
 * blocks closing for a moment and hands the things to risingRows, whose end brings up the tips at
 * the bottom. When the panel goes, a message is sent and the handler given for this opening is
 * called once.
 */
#include "app/game/commonView/reward/GetItemView.h"

#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/reward/rewardGlow.h"
#include "app/game/commonView/reward/risingRows.h"

namespace game {

const Screen<GetItemView> getItemViewScreen{"GetItemView"};

constexpr size_t perRow = 5;
constexpr double closableAfter = 0.4;

// The flags for blur and for the panel beneath aren't read from the data and keep their defaults.
GetItemView::Args GetItemView::Args::from(const Value &data)
{
	return {.itemList = resItemFactory::thingsOf(data["itemList"]),
			.title = data["title"],
			.unSort = data["unSort"].toBool(),
			.isAutoText = data["isAutoText"].toBool()};
}

GetItemView::GetItemView(Node &layout) : basePanel(layout, true)
{
	setCache(true, UIMgr::TIME_FOREVER);
	setPlayOpenSound("sound_common_reward");
	setPlayCloseSound("sound_politics_button_click");
}

void GetItemView::onInit(const Args &args)
{
	setIsHidePrePanel(args.hidePrePanel);
	setBlurBGEnable(!args.hideBlurScreenBG);
	setBlurBGRTRendering(!args.hideRTRendering && !gUIMgr->isWeakDevice);
	setAutoClose(false); // no hasty tap passes it by
	setCantNavigateBack(true);
	// Counts from the opening and not from the end of the rows, so a long list can be closed while
	// it still rises.
	node.after(closableAfter, [this] {
		setAutoClose(true);
		setCantNavigateBack(false);
	});
	showBanner(*this, args.title ? args.title : i18nt(100031));

	std::vector<ItemInfo> things;
	// The tag's thing is put in after the sorting, so it stays right behind the thing it came
	// with.
	for (const ItemInfo &thing : args.unSort ? args.itemList : resItemFactory::sorted(args.itemList)) {
		things.push_back(thing);
		if (thing.tag)
			things.push_back(ItemInfo::from(thing.tag));
	}
	child("nodeBottomTips")->setVisible(false);
	child("txtAutoDelete")->setVisible(args.isAutoText);
	child("bgList")->setVisible(!things.empty());
	// one row, two, or a part of the third as well, so that it is seen that there is more
	double height = things.size() <= perRow ? 165 : things.size() <= 2 * perRow ? 265 : 320;
	// The band is 20 higher than the list: five things give 165 and 185, eleven give 320 and 340.
	child("bgList")->setContentSize(640, height + 20);
	Ref<Node> scroll = child("scrollViewgetItem");
	scroll->setContentSize(scroll->getContentSize().width, height);
	auto rows = scroll->as<risingRows>();
	rows->fill(things, {.perRow = perRow, .cellWidth = 107, .pitch = 115, .margin = 20});
	// With nothing to show no row rises, and the tips stay hidden.
	if (!things.empty())
		node.after(0.3, [this, rows] { rows->rise([this] { child("nodeBottomTips")->setVisible(true); }); });
}

void GetItemView::onDestroy(bool, bool)
{
	send("MESSAGE_UI_ITEM_GETITEMVIEW_PANELCLOSE");
	// The handler is taken out before it is called, so it can't run twice, and a new one set from
	// within it isn't lost.
	if (auto closed = std::exchange(closed_, nullptr))
		closed();
}

} // namespace game
