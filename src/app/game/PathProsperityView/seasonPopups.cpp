#include "app/common/read/heroRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/thingsPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/PathProperityCtrl.h"

namespace game {

namespace {

// What a season of the path of prosperity opens by itself: see PathProperityCtrl::announce().

// A hero invites to the new one.
class PathProsperityJumpView : public touchPanel {
public:
	explicit PathProsperityJumpView(Node &layout) : touchPanel(layout)
	{
		constexpr int herald = 200100021;
		Ref<Node> place = child("imgHero");
		auto view = gameUnitViewsUtils::createAvatarPalaceView(heroRead::getTemplateCfg(herald)["avatar"].toInt());
		place->addChild(view->getNode());
		child<Button>("btnJump")->setClickCallback([this] {
			ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::PATH_PROSPER);
			closePanel();
		});
	}
};
const Screen<PathProsperityJumpView> jump{"PathProsperityJumpView"};

// Rewards that were left on the path of the last one.
class PathProsperityReissue : public thingsPanel {
public:
	using thingsPanel::thingsPanel;
	void onInit(const Args &) { showThings(ctrl<PathProperityCtrl>().getClientRewardInfo()); }
};
const Screen<PathProsperityReissue> reissue{"PathProsperityReissue"};

} // namespace

} // namespace game
