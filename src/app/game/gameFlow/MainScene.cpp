#include "app/game/gameFlow/MainScene.h"

#include "app/MyApp/MyApp.h"
#include "app/common/developer.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/effects/GlobalClickView.h"
#include "app/game/gameFlow/mgr/InputMgr.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/draw/Scenery.h"
#include "engine/layout/Alignment.h"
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
	Alignment fill;
	fill.x.to = fill.y.to = Alignment::To::both;
	views->as<Aligned>()->set(fill);
	hangCurtains();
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

// Beside the scene, where only windows that are wider than any screen can see them.
void MainScene::hangCurtains()
{
	constexpr int aboveAll = 10000;
	constexpr double width = 1400;
	for (bool isRight : {false, true}) {
		auto curtain = make<ScenerySprite>();
		curtain->setPicture("bg_curtain");
		curtain->setContentSize(width, node.getContentSize().height);
		curtain->setAnchorPoint({1, 0.5});
		curtain->setScaleX(isRight ? -1 : 1);
		node.addChild(curtain, aboveAll, "curtain");
		Alignment edge;
		edge.x.to = Alignment::To::anchor;
		edge.x.low = {isRight ? 1.0 : 0.0, true};
		edge.y.to = Alignment::To::both;
		curtain->as<Aligned>()->set(edge);
	}
}

void MainScene::createGlobalClickView()
{
	constexpr int aboveScreens = 300;
	auto layer = make<Node>();
	node.addChild(layer, aboveScreens, "GlobalClickView");
	layer->as<GlobalClickView>();
}

void MainScene::createCheatView()
{
	developer::showEntrance(node);
}

void MainScene::creatMainView()
{
	gUIMgr->showScene("MainCityView");
}

void MainScene::showView()
{
	if (auto view = gUIMgr->getSceneView())
		view->node.setVisible(true);
}

ViewRef<View> MainScene::currentSceneShowView() const
{
	return gUIMgr->getSceneView();
}

// The device's back key, and Ctrl+R: changed tables, texts and layouts without a restart.
void MainScene::listenKeys()
{
	director().touches().listenKeys(node, [](const KeyEvent &key) {
		if (!key.pressed)
			return false;
		if (key.control && key.code == 'r' && gSDKMgr->isDeveloperBuild())
			gApp->callReloadPex4Dev();
		else if (key.code == KeyEvent::escape)
			gUIMgr->pressBackKey();
		else
			return false;
		return true;
	});
}

} // namespace game
