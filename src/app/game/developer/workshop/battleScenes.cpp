#include "app/common/ConfigManager.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/commonView/figures/BattleWorld.h"
#include "app/game/developer/testPanel.h"

// The land on which battles are fought, by itself: how it fits the screen, and how one walks on through it.
namespace game::developer {

namespace {

constexpr int64_t scene = 103004016;

class BattleSceneScreen : public testPanel {
public:
	explicit BattleSceneScreen(Node &layout) : testPanel(layout)
	{
		world_->showScene(scene, child("flat"));
		fog_.show(*this, child("nodeParticle"), gConfig->getClientConfig("resource", scene, true)["fogParam"]);
	}

protected:
	SceneFog fog_;
	ViewRef<BattleWorld> world_ = child("nodeWorld")->as<BattleWorld>();
};

// Below all that lies over it in a battle, and the frame of the picture after which scenes are painted.
class testBattle3DAdaptation : public BattleSceneScreen {
public:
	using BattleSceneScreen::BattleSceneScreen;
};
const Screen<testBattle3DAdaptation> fit{"testBattle3DAdaptation"};

class testBattleSceneMoveForward : public BattleSceneScreen {
public:
	explicit testBattleSceneMoveForward(Node &layout) : BattleSceneScreen(layout)
	{
		node.after(0, [this] {
			c().call("walk", flow([this](Context &walk) -> Flow<> {
						 while (true) {
							 co_await walk.call("step", world_->tabMoveForward());
							 co_await g_t::delay(0);
						 }
					 }));
		});
	}
};
const Screen<testBattleSceneMoveForward> walk{"testBattleSceneMoveForward"};

} // namespace

} // namespace game::developer
