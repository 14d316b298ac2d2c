#include "app/game/Client.h"

#include "app/MyApp/MyApp.h"
#include "app/common/Cd/CdMgr.h"
#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/gameMessageManager.h"
#include "app/common/gameTimerManager.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/SkinMgr.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/MainScene.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "app/game/gameFlow/update/JobMgr.h"
#include "app/game/gameFlow/update/UpdateTrial.h"
#include "app/game/mainCity/MainCity.h"
#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/files/Table.h"
#include "engine/layout/Kinds.h"
#include "engine/layout/Layouts.h"
#include "engine/media/Audio.h"
#include "engine/media/DeviceFacts.h"
#include "engine/net/Http.h"
#include "engine/net/JobSystem.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/text/Fonts.h"
#include "engine/text/Label.h"
#include "engine/window/Window.h"
#include "server/Commands.h"
#include "server/Server.h"

#include <ctime>
#include <random>

namespace game {

struct Client::Native {
	DeviceFacts device;
	ZVKPexToSDK sdk;
	std::optional<TablesAhead> tables; // the local server and the game read the same ones
};

// Every service, in the order in which they need one another.
struct Client::Game {
	explicit Game(Client &client) : Game(client, client.update_) { begin(); } // if that fails, ~Game() takes down what is there
	~Game();
	void frame(double seconds);
	UpdateTrial trial;

private:
	Game(Client &client, InstalledUpdate &update) : trial(update), client_(client) {}
	void begin();
	void findServer();
	void chooseLanguage(const std::string &wanted);
	void endFlow();
	void enterMainScene();
	void rebuildMainView();
	void prepareCity(Node &scene);

	Client &client_;
	ServerConfig address_ = ServerConfig::load();
	GlobalVal globals_{address_.logLevel, address_.logTags};
	Director director_;
	Audio audio_;
	Http http_{[this] { return client_.clock(); }};
	JobSystem jobs_;
	JobMgr jobMgr_;
	SDKMgr sdkMgr_;
	FirebaseCrashlytics crashes_{[this] { return client_.clock(); }};
	Layouts layouts_;
	gameMessageManager messages_;
	gameTimerManager timers_{Ref<Scheduler>(&director_.scheduler())};
	TextTable texts_;
	std::unique_ptr<ConfigManager> config_;
	std::unique_ptr<timeTrigger> triggers_;
	std::unique_ptr<CdMgr> cooldowns_;
	std::unique_ptr<SoundAux> sounds_;
	std::unique_ptr<VideoMgr> videos_;
	std::unique_ptr<UIMgr> screens_;
	std::unique_ptr<gameFlow> flow_;
	std::unique_ptr<MyApp> app_;
};

void Client::Game::begin()
{
	findServer();
	const Options &options = client_.options_;
	if (options.sounds)
		audio_.openDevice();
	if (options.window)
		options.window->show();
	else
		director_.setScreen(options.pixels, options.insets);
	if (address_.LOWD_PACKAGE == 1) // what is drawn from now on may become finer
		director_.pictures().hd().init(GameHDRes::getNewestList().content);
	jobs_.launchReloadPex = [this] {
		PexWillReload();
		client_.restart();
	};
	gMessage = &messages_;
	gTimers = &timers_;
	gTexts = &texts_;
	// What common asks of the game. These keep nothing and look at each call who is there, so they may outlive this one.
	playerOfSettings = [] { return gGameCtrl ? std::optional(ctrl<PlayerBaseCtr>().getPlayerID()) : std::nullopt; };
	accountOfSettings = native::userId;
	reportBadText = [](const std::string &error, const std::string &stack) {
		if (FirebaseCrashlytics::isThere())
			FirebaseCrashlytics::getInstance().allSet(error, stack);
	};
	config_ = std::make_unique<ConfigManager>();
	gConfig = config_.get();
	config_->deviceLanguage = [this] { return sdkMgr_.getDeviceLanguage(); };
	chooseLanguage(options.language);
	layouts_.texts = [](const Value &id) { return i18n(id); };
	sayInLanguage = [](Label &label, const Value &id, bool isUpper) { setLocalString(label, i18nt(id), isUpper); };
	triggers_ = std::make_unique<timeTrigger>(Ref<Scheduler>(&director_.scheduler()), [this] {
		return gGameCtrl ? static_cast<double>(ctrl<TimeCtrl>().getServerTime()) : client_.clock();
	});
	gTimeTrigger = triggers_.get();
	cooldowns_ = std::make_unique<CdMgr>(*triggers_);
	gCdMgr = cooldowns_.get();
	director_.touches().buttons.setText = [](Node &title, const Value &text, bool upper) {
		setLocalString(dynamic_cast<Label &>(title), text, upper);
	};
	sounds_ = std::make_unique<SoundAux>();
	videos_ = std::make_unique<VideoMgr>();
	director_.touches().buttons.playSound = [](const ButtonSound &sound) {
		if (sound.cue.empty())
			ZadaDPlaySound(sound.category, sound.index, sound.delay);
		else
			soundAux->playName(sound.cue);
	};
	screens_ = std::make_unique<UIMgr>();
	screens_->playSound = [](const std::string &cue) { soundAux->playName(cue); };
	gUIMgr = screens_.get();
	app_ = std::make_unique<MyApp>(MyApp::Scenes{[this] { enterMainScene(); }, [this] { rebuildMainView(); }});
	gApp = app_.get();
	app_->run(options.startsGame && sdkMgr_.isDeveloperBuild());
}

// The server of the command line or of the settings, else the client's own.
void Client::Game::findServer()
{
	gSvrConfig = &address_;
	const Options &options = client_.options_;
	if (size_t colon = options.server.rfind(':'); colon != std::string::npos) {
		address_.ip = options.server.substr(0, colon);
		address_.port = Value(options.server.substr(colon + 1)).toInt();
	}
	if (!options.token.empty())
		address_.developToken = options.token;
	else if (!options.server.empty() && address_.developToken.empty())
		address_.developToken = "anybody"; // a login without a word isn't even sent, and most servers ask for none
	if (!address_.ip.empty() || !options.startsGame)
		return;
	client_.startServer();
	address_.ip = "127.0.0.1";
	address_.port = client_.server_->port();
	address_.own = client_.server_.get();
	address_.developToken = address_.serviceToken = client_.word_;
}

// Texts that can't be read keep nobody out: he plays in English, or in numbers. But those of an update have failed with it.
void Client::Game::chooseLanguage(const std::string &wanted)
{
	auto attempt = [this](auto set) {
		try {
			set();
			return true;
		} catch (const std::exception &problem) {
			if (client_.update_.isThere())
				throw;
			reportTrouble(std::string("the language can't be set: ") + problem.what() + "\n" + throwTrace());
			return false;
		}
	};
	if (!attempt([&] { gConfig->setLanguage(wanted); }))
		attempt([] { gConfig->loadLocalization("en"); });
}

// Boxes that still fade out are gone before what they lean on.
void Client::Game::endFlow()
{
	if (screens_)
		screens_->closeAll(true);
	director_.runScene(make<Node>());
	flow_.reset();
	director_.runScene(make<Node>()); // a flow that ends may have shown something: the sign of the next wait, say
}

void Client::Game::enterMainScene()
{
	endFlow();
	auto scene = make<Node>();
	director_.runScene(scene);
	auto mainScene = scene->as<MainScene>();
	screens_->init(*scene);
	videoMgr->createVideoPrepareNode(*scene);
	screens_->creatMainView = [mainScene] { mainScene->creatMainView(); };
	screens_->onRecover = [this](const std::string &found) {
		crashes_.log(found);
		crashes_.allSet("uimgr recover");
	};
	flow_ = std::make_unique<gameFlow>([this] { return client_.clock(); });
	bool startsGame = client_.options_.startsGame;
	if (startsGame)
		gUIMgr->show("QXLoginView");
	if (startsGame && client_.options_.window)
		prepareCity(*scene);
	flow_->start(startsGame);
}

// While one looks at the login screen.
void Client::Game::prepareCity(Node &scene)
{
	MainCity::paintAhead();
	double seconds = 0;
	for (const char *name : {"MainCityView", "MainTopView", "MainBottomView", "MainMenuView", "BountyChestMainView",
							 "ImageSelectView", "NamingView", "gamePlotView", "plotScene", "plotFullScreen"})
		scene.after(seconds += 0.05, [this, name, screen = Screens::find(name)] {
			layouts_.load(SkinMgr::layoutOf(screen ? screen->layout : name));
		});
}

void Client::Game::rebuildMainView()
{
	if (!gGameFlowContext->bEnterGame) // before the city stands: screens that are opened from now on have the new data
		return;
	gUIMgr->closeAll(true);
	gUIMgr->init(director_.scene());
	gUIMgr->creatMainView();
}

Client::Game::~Game()
{
	director_.touches().cancelAll(); // while all that their handlers ask is there
	endFlow();
	screens_.reset();
	gUIMgr = nullptr;
	app_.reset();
	gApp = nullptr;
	videos_.reset();
	sounds_.reset();
	cooldowns_.reset();
	gCdMgr = nullptr;
	triggers_.reset();
	gTimeTrigger = nullptr;
	config_.reset();
	gConfig = nullptr;
	gTexts = nullptr;
	sayInLanguage = {};
	gTimers = nullptr;
	gMessage = nullptr;
	gSvrConfig = nullptr;
}

void Client::Game::frame(double seconds)
{
	http_.poll();
	jobs_.poll();
	director_.frame(seconds);
}

Client::Client(Options options) : options_(std::move(options)), files_(options_.writable), native_(std::make_unique<Native>())
{
	testUpdate(); // before anything of it is read
	if (options_.window)
		native_->tables.emplace(std::vector<std::string>{"tables/server", "tables/client", "tables/server"});
	makeGame();
}

Client::~Client() = default;

void Client::testUpdate()
{
	for (auto fault = update_.test(); fault; fault = update_.test()) { // after it there may be the one before
		if (wasMade_ && update_.isOnTrial()) // it has just been unpacked, and would be so again and again
			fault.mayBeGood = false;
		if (!update_.drop(fault))
			return;
	}
}

// If that fails with an update, it goes on without. The player hears of it at the login screen.
void Client::makeGame()
{
	while (!game_)
		try {
			game_ = std::make_unique<Game>(*this);
			wasMade_ = true;
		} catch (const MissingFont &) { // no update's fault
			throw;
		} catch (...) {
			// one with which somebody has played before may be good: the same package gets another try
			if (!update_.isThere() || !update_.drop({currentError(), !update_.isOnTrial()}))
				throw;
			native_->tables.reset();
			server_.reset(); // it has the same rules
			testUpdate();
		}
}

// It lets nobody in but this client.
void Client::startServer()
{
	if (server_)
		return;
	std::random_device random;
	rulesOf_ = update_.name();
	word_.clear();
	for (int i = 0; i < 4; i++)
		word_ += std::to_string(random());
	server_ =
		std::make_unique<server::Server>(server::Server::Options{.clock = [this] { return clock(); },
																 .kingdom = options_.kingdom,
																 .token = word_,
																 .isStoreOpen = native_->sdk.knows(MethodName_PayKit_purchase)});
	if (developer::isBuild())
		server::obeyDevelopers(*server_, "*");
	if (options_.window) // a new world is saved before the first picture
		server_->poll();
}

void Client::frame(double seconds)
{
	passed_ += seconds;
	if (server_ && !options_.window)
		server_->poll();
	if (server_)
		server_->deliver(!options_.window); // nothing is left to chance where no one looks on
	native_->sdk.poll();
	if (options_.window)
		native_->device.windowIsAt(options_.window->position(), seconds);
	game_->frame(seconds);
	if (server_ && options_.window) // now rather than before: its work and what the game makes of the answer are two frames' then
		server_->poll();
	bool hasFailed = !game_->trial.goOn(seconds);
	if (hasFailed)
		jobs().launchReloadPex();
	if (std::exchange(wantsRestart_, false)) {
		native_->tables.reset(); // an update may have brought others
		game_.reset();
		if (hasFailed)
			update_.drop({"the player doesn't get into the city"});
		testUpdate();
		if (rulesOf_ != update_.name())
			server_.reset(); // the next one has the rules that the game has
		makeGame();
	}
}

void Client::settle()
{
	if (server_ && gGameServer && gGameServer->gameSocket)
		server::settle([] { return gGameServer->gameSocket->poll(); }, *server_);
}

} // namespace game
