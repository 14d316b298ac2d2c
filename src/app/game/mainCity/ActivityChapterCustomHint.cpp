#include "app/game/mainCity/ActivityChapterCustomHint.h"

#include "app/common/helpers/animations.h"
#include "app/common/read/activityRead.h"
#include "app/common/read/resourceRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChapterCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

namespace game {

void ActivityChapterCustomHint::setItemVisible(bool isVisible)
{
	int chapterID = isVisible ? ctrl<ActivityChapterCtrl>().getRecentlyOpenChapterID() : 0;
	if ((isVisible && !chapterID) || (isVisible == node.isVisible() && chapterID == chapterID_))
		return;
	chapterID_ = chapterID;
	node.setVisible(isVisible);
	auto icon = child<Sprite>("iconResource");
	icon->stopAllActions();
	icon->setRotation(0);
	if (!isVisible)
		return;
	icon->setSpriteFrame(resourceRead::getIcon(activityChapterRead::getCfg(chapterID)["icon"].toWhole()), false);
	icon->run(boxShake());
}

} // namespace game
