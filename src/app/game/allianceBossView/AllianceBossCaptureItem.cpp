/*
 * Fills one row of a list of chests and tells beforehand how tall it will be. measureSize() needs
 * only the record and no view, so a list can lay out its rows first, and init() uses the same sum
 * for its own node.
 */
#include "app/game/allianceBossView/AllianceBossCaptureItem.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/olderServices.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

constexpr int perLine = 5;
constexpr double width = 576, head = 50, chestHeight = 104, gap = 10, below = 16;

Size AllianceBossCaptureItem::measureSize(const Record &data)
{
	// Rounds up to whole lines and keeps at least one. Seven rewards make (7 + 4) / 5 = 2 lines
	// and a height of 50 + 2 * 114 + 16 = 294; none at all still gives 180.
	int lines = std::max(1, (int(data.reward.size()) + perLine - 1) / perLine);
	return {width, head + lines * (chestHeight + gap) + below};
}

void AllianceBossCaptureItem::init(const Record &data, int)
{
	node.setContentSize(measureSize(data));
	child<Sprite>("itemContent")->setSpriteFrame(data.isRare ? "frame_select_01" : "bg_inner_01", false);
	setLocalString(child<Label>("labItemTitle"), i18nt(data.isRare ? 812511 : 812012));
	child("imgItemRank")->setVisible(!data.isRare);
	if (!data.isRare)
		child<Sprite>("imgItemRank")->setSpriteFrame(data.rank, false);
	Ref<Node> row = child("layoutItem");
	// Brings the row to one child for each reward, which the loop below relies on when it takes
	// children by index.
	UIUtil::showLimitedNumberNode(*row, int(data.reward.size()));
	for (size_t i = 0; i < data.reward.size(); i++)
		updateChestView(*row->getChildren()[i], data.reward[i]);
}

void AllianceBossCaptureItem::updateChestView(Node &chest, const Chest &shown)
{
	// Both icons get the picture, but just the one that suits the chest is shown.
	for (auto [name, isShown] : {std::pair("iconRare", shown.isRare), {"iconItem", !shown.isRare}}) {
		auto icon = childOf<Sprite>(chest, name);
		icon->setVisible(isShown);
		icon->setSpriteFrame(ResourceHelper::GetResourceImg(shown.thing), false);
	}
	auto count = childOf<Label>(chest, "txtNum");
	count->setVisible(shown.thing.count > 0);
	count->setString("x" + ZadaDConvertNumberWithIndentation(double(shown.thing.count)));
	auto button = childOf<Button>(chest, "btnItem");
	button->passDrags();
	button->setCheckScroll(list_);
	// Holds a plain pointer to the button, because the button owns this handler and a counted
	// reference would keep it alive for ever.
	button->setClickCallback([thing = shown.thing, at = button.get()] { ZadaDShowResTabTipView(thing, *at); });
}

} // namespace game
