#include "app/game/commonView/items/ItemResBarNode.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/read/publicResourceRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"

namespace game {

void ItemResBarNode::init(int64_t resourceID)
{
	auto &resources = ctrl<PlayerResourceCtr>();
	int64_t amount = resources.getResource(resourceID), most = resources.getResourceMax(resourceID).value_or(0);
	bool isFull = amount >= most;
	child("nodeFull")->setVisible(isFull);
	child("labNum")->setVisible(!isFull);
	child<Sprite>("iconRes")->setSpriteFrame(publicResourceRead::getResourceIcon(resourceID), false);
	child<ProgressBar>("barRes")->setPercent(isFull ? 100 : 100.0 * double(amount) / double(most));
	child<Label>("labNum")->setString(groupThousands(amount) + "/" + groupThousands(most));
}

} // namespace game
