#include "app/game/Client.h"

#include "app/MyApp/MyApp.h"
#include "app/common/Cd/CdMgr.h"
#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/gameTimerManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/TimeCtrl.h"
#include "app/game/gameFlow/MainScene.h"
#include "app/game/gameFlow/gameFlow.h"
#include "engine/media/Audio.h"
#include "engine/window/Window.h"
#include "engine/node/Touch.h"
#include "engine/text/Label.h"
#include "server/Server.h"

#include <chrono>
#include <random>

namespace game {

Client::Client(Options options)
	: options_(std::move(options)),
	  born_(std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count()), files_(options_.writable)
{
	findServer();
	audio_ = std::make_unique<engine::Audio>();
	if (options_.sounds)
		audio_->openDevice();
	if (options_.window)
		options_.window->show();
	else
		director_.setScreen(options_.pixels, options_.insets);
	messages_ = std::make_unique<gameMessageManager>();
	gMessage = messages_.get();
	timers_ = std::make_unique<gameTimerManager>(engine::Ref<engine::Scheduler>(&director_.scheduler()));
	gTimers = timers_.get();
	texts_ = std::make_unique<TextTable>();
	gTexts = texts_.get();
	config_ = std::make_unique<ConfigManager>();
	gConfig = config_.get();
	gConfig->setLanguage(options_.language);
	layouts_.texts = [](int64_t id) { return i18n(id); };
	triggers_ = std::make_unique<timeTrigger>(engine::Ref<engine::Scheduler>(&director_.scheduler()), [this] {
		return gGameCtrl ? static_cast<double>(ctrl<TimeCtrl>().getServerTime()) : clock();
	});
	gTimeTrigger = triggers_.get();
	cooldowns_ = std::make_unique<CdMgr>(*triggers_);
	gCdMgr = cooldowns_.get();
	director_.touches().buttons.setText = [](engine::Node &title, const Value &text, bool upper) {
		setLocalString(dynamic_cast<engine::Label &>(title), text, upper);
	};
	screens_ = std::make_unique<UIMgr>();
	gUIMgr = screens_.get();
	app_ = std::make_unique<MyApp>(MyApp::Scenes{[this] { enterMainScene(); }, [this] { rebuildMainView(); }});
	gApp = app_.get();
	app_->run(options_.startsGame);
}

// The server of the command line or of the settings; else the client runs one that lets nobody in but itself.
void Client::findServer()
{
	address_ = std::make_unique<ServerConfig>(ServerConfig::load());
	gSvrConfig = address_.get();
	if (size_t colon = options_.server.rfind(':'); colon != std::string::npos) {
		address_->ip = options_.server.substr(0, colon);
		address_->port = Value(options_.server.substr(colon + 1)).toInt();
	}
	if (!options_.token.empty())
		address_->developToken = options_.token;
	if (!address_->ip.empty() || !options_.startsGame)
		return;
	std::random_device random;
	for (int i = 0; i < 4; i++)
		address_->developToken += std::to_string(random());
	address_->serviceToken = address_->developToken;
	server_ = std::make_unique<server::Server>(server::Server::Options{.clock = [this] { return clock(); }, .token = address_->developToken});
	address_->ip = "127.0.0.1";
	address_->port = server_->port();
}

void Client::enterMainScene()
{
	gUIMgr->closeAll(true);
	flow_.reset();
	auto scene = engine::make<engine::Node>();
	director_.runScene(scene);
	auto mainScene = scene->as<MainScene>();
	screens_->init(*scene);
	screens_->creatMainView = [mainScene] { mainScene->creatMainView(); };
	flow_ = std::make_unique<gameFlow>([this] { return clock(); });
	if (options_.startsGame)
		gUIMgr->show("QXLoginView");
	flow_->start(options_.startsGame);
}

void Client::rebuildMainView()
{
	if (!gGameFlowContext->bEnterGame) // before the city stands: screens that are opened from now on have the new data
		return;
	gUIMgr->closeAll(true);
	gUIMgr->init(director_.scene());
	gUIMgr->creatMainView();
}

Client::~Client()
{
	screens_->closeAll(true);
	flow_.reset();
	director_.runScene(engine::make<engine::Node>());
	screens_.reset();
	gUIMgr = nullptr;
	app_.reset();
	gApp = nullptr;
	cooldowns_.reset();
	gCdMgr = nullptr;
	triggers_.reset();
	gTimeTrigger = nullptr;
	config_.reset();
	gConfig = nullptr;
	texts_.reset();
	gTexts = nullptr;
	timers_.reset();
	gTimers = nullptr;
	messages_.reset();
	gMessage = nullptr;
	gSvrConfig = nullptr;
}

void Client::frame(double seconds)
{
	passed_ += seconds;
	if (server_)
		server_->poll();
	http_.poll();
	director_.frame(seconds);
}

void Client::settle()
{
	if (server_ && gGameServer && gGameServer->gameSocket)
		server::settle([] { return gGameServer->gameSocket->poll(); }, *server_);
}

} // namespace game
