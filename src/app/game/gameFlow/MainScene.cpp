#include "app/game/gameFlow/MainScene.h"

#include "app/MyApp/MyApp.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/GlobalClickView.h"
#include "app/game/gameFlow/mgr/InputMgr.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

namespace game {

constexpr int beforeAll = -1000; // of the touches

MainScene::MainScene(Node &scene) : View(scene)
{
	scene.setName("MainScene");
	auto views = make<Node>();
	views->setContentSize(director().screen().realSize);
	scene.addChild(views, 0, "panelView");
	TouchDispatcher::Listener anyTouch;
	anyTouch.began = [](const Touch &) {
		if (gInputMgr)
			gInputMgr->updateInputTime();
		return false;
	};
	anyTouch.priority = beforeAll;
	director().touches().listen(scene, anyTouch);
	listenKeys();
	createGlobalClickView();
}

void MainScene::createGlobalClickView()
{
	constexpr int aboveScreens = 300;
	auto layer = make<Node>();
	node.addChild(layer, aboveScreens, "GlobalClickView");
	layer->as<GlobalClickView>();
}

void MainScene::creatMainView() { gUIMgr->showScene("MainCityView"); }

void MainScene::showView()
{
	if (auto view = gUIMgr->getSceneView())
		view->node.setVisible(true);
}

ViewRef<View> MainScene::currentSceneShowView() const { return gUIMgr->getSceneView(); }

// The device's back key, and Ctrl+R: changed tables, texts and layouts without a restart.
void MainScene::listenKeys()
{
	director().touches().listenKeys(node, [this](const KeyEvent &key) {
		if (!key.pressed)
			return false;
		if (key.control && key.code == 'r') {
			gApp->callReloadPex4Dev();
			return true;
		}
		return key.code == KeyEvent::escape && goBack();
	});
}

bool MainScene::goBack()
{
	auto top = gUIMgr->getStackTop();
	return top && (top->customNavigateBackHandler() || gUIMgr->navigateBack());
}

} // namespace game
