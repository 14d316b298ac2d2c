/*
 * Fills the box once from the server's answer: the figure, head and knowledge of the hero who is
 * back, and the friends through showFriends.
 */
#include "app/game/academy/AcademyTourBackView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/game/academy/friends.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/heads/knowledge.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "engine/text/Label.h"

namespace game {

const Screen<AcademyTourBackView> academyTourBackViewScreen{"AcademyTourBackView"};

void AcademyTourBackView::onInit(const Args &answer)
{
	int heroID = answer["tourOverData"]["heroID"].toInt();
	academy::showFriends(*this, answer["friendList"]);

	// The figure is made from an avatar ID, so heroCtrl has to turn the hero's ID into one first.
	auto figure = gameUnitViewsUtils::createAvatarPalaceView(ctrl<heroCtrl>().getHeroAvatarID(heroID));
	child("placeHero")->addChild(figure->getNode());

	child<Label>("labRewardNum")->setString("+" + groupThousands(answer["tourOverData"]["knowledge"].toText()));
	// The hero's name is a text of its own, nested as the name within the sentence.
	setLocalString(child<Label>("labFriendTourResult"), i18nt(770138, {{"name", i18nt(heroRead::getHeroName(heroID))}}));
	academy::showHead(*this, heroID);
	academy::showKnowledge(*this, heroID);
}

} // namespace game
