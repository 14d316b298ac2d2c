#include "app/common/ConfigManager.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/commonView/figures/BattleWorld.h"
#include "app/game/developer/testPanel.h"
#include "engine/space/SceneTable.h"
#include "engine/space/World3D.h"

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

// With the frame of the picture after which scenes are painted.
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

// A flat land, of which a wide screen sees only a part: the middle, the top or the bottom.
class testSceneAnchor : public testPanel {
public:
	explicit testSceneAnchor(Node &layout) : testPanel(layout)
	{
		constexpr int64_t flatScene = 103004199;
		world_->showScene(flatScene, child("flat"));
		on("btnMiddle", [this] { world_->setFlatPart(0.5); });
		on("btnTop", [this] { world_->setFlatPart(1); });
		on("btnBottom", [this] { world_->setFlatPart(0); });
	}

private:
	ViewRef<BattleWorld> world_ = child("nodeWorld")->as<BattleWorld>();
};
const Screen<testSceneAnchor> anchors{"testSceneAnchor"};

// A whole world of res/worlds, seen by its own camera: a road through the mountains, if no other is named.
class testBattleground : public testPanel {
public:
	struct Args {
		std::string name;
		static Args from(const Value &data) { return {data["name"].toText()}; }
	};
	explicit testBattleground(Node &layout) : testPanel(layout) {}
	void onInit(const Args &args)
	{
		auto world = make<World3D>();
		child("nodeWorld")->addChild(world);
		world->setContentSize(child("nodeWorld")->getContentSize());
		BuiltScene built = buildScene(sceneTable(args.name.empty() ? "battleground_0001" : args.name));
		world->addChild(built.root, 0);
		if (Ref<Node3D> walker = built.root->find<Node3D>("Character"))
			node.schedule([walker, ahead = 0.0](double seconds) mutable {
				constexpr double speed = 6, way = 75; // then it looks the same again
				ahead = std::fmod(ahead + speed * seconds, way);
				walker->setPosition3D({0, 0, 20 - ahead});
			});
	}
};
const Screen<testBattleground> ground{"testBattleground"};

} // namespace

} // namespace game::developer
