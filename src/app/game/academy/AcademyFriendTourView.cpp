#include "app/game/academy/AcademyFriendTourView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/academy/friends.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/purchase.h"

namespace game {

const Screen<AcademyFriendTourView> academyFriendTourViewScreen{"AcademyFriendTourView"};

void AcademyFriendTourView::onInit(const Args &giftData)
{
	CommonItemView &item = *child("CommonItemView")->as<CommonItemView>();
	academy::showFriends(*this, giftData["friendList"]);
	if (giftData.empty())
		return;
	setLocalString(child<Label>("labTips"),
				   i18nt(770144, {{"num1", giftData["receiveCount"].toInt()}, {"num2", giftData["limitCount"].toInt()}}));
	item.node.setVisible(!giftData["resources"].empty());
	int64_t giftCount = 0;
	for (const Value &resource : giftData["resources"].items())
		giftCount += Cost::from(resource).count;
	child<Label>("labRewardNum")->setString(groupThousands(giftCount));
	if (giftData["resources"].empty())
		return;
	ItemInfo bonus = ItemInfo::from(giftData["resources"].at(1));
	bonus.count = giftCount;
	item.init(bonus);
	item.showCount(false);
}

} // namespace game
