#include "app/game/gameFlow/QXLoginView.h"

#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/LoginDef.h"
#include "app/constdef/svrlist.h"
#include "app/game/battleView/BattleBackground.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/ProfileCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/update/versions.h"
#include "engine/base/Random.h"
#include "engine/files/TypedText.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/node/Easing.h"
#include "server/PlayerEnum.h"
#include "server/Server.h"

namespace game {

const Screen<QXLoginView> qXLoginViewScreen{"QXLoginView"};

namespace {

constexpr int firstHint = 611101, hintCount = 8;
constexpr double hintSeconds = 5, barSeconds = 0.3;
constexpr int barAction = 1;

} // namespace

QXLoginView::QXLoginView(Node &layout) : basePanel(layout)
{
	setCantNavigateBack();
	onResize();
	child("backdrop")->as<BattleBackground>();
	child<Button>("btnAgain")->setClickCallback([this] {
		show(Part::progress);
		gGameFlowContext->call("tryAgain", gGameFlowContext->tabLogin());
	});
	btnServer->setClickCallback([this] {
		chooseServer(server_["index"].toInt() + 1);
		greet(engine::withoutBlanks(editAccount->getString()));
		showOffer();
	});
	btnLanguage->setClickCallback([this] {
		chooseLanguage(language_["id"].toInt() + 1);
		gConfig->setLanguage(language_["language"].toText(), false, true); // what is here follows at once
	});
	show(Part::none);
	barProgress->setPercent(0);
	hint_ = static_cast<int>(node.identity() % hintCount); // another one at each start
	txtHint->run(forever(sequence({call([this] { showNextHint(); }), fadeTo(0.4, 210), delay(hintSeconds), fadeTo(0.4, 0)})));
}

// The picture is as high as the screen, as the city itself will be.
void QXLoginView::onResize()
{
	constexpr double margin = 16; // above and below, for its layers to move in
	auto backdrop = child("backdrop");
	backdrop->setScale((director().screen().realSize.height + margin) / backdrop->getContentSize().height);
}

// --- what the root flow tells

void QXLoginView::startUpdate()
{
	show(Part::progress);
}
void QXLoginView::endUpdate()
{
	showVersion();
}
void QXLoginView::startGame()
{
	showProgress(100, "");
}
void QXLoginView::startLogin()
{
	show(Part::progress);
}
void QXLoginView::onRestore()
{
	show(Part::none);
}
void QXLoginView::offerAgain(int reason)
{
	setLocalString(child<Label>("txtAgain"), i18nt(reason));
	show(Part::again);
}

void QXLoginView::setFlowStep(const std::string &flowName, const Value &cfg)
{
	if (cfg)
		showProgress(cfg["pro"].toReal(), cfg["tip"].toText());
	else if (auto step = LoginDef::LoginFlowConfig.find(flowName))
		showProgress(step->pro, i18n(step->tip));
}

void QXLoginView::loadWhenTheRightRange(int rangeId, double share)
{
	constexpr std::string_view steps[] = {"SDKLogin", "ConnectServer", "Auth", "SyncUserData", "SyncUserDataOver"};
	if (rangeId < 1 || rangeId >= int(std::size(steps)))
		return;
	double from = LoginDef::LoginFlowConfig.find(steps[rangeId - 1])->pro,
		   to = LoginDef::LoginFlowConfig.find(steps[rangeId])->pro;
	if (reached_ >= from && reached_ < to)
		glideTo(std::max(reached_, lerp(from, to, std::clamp(share, 0.0, 1.0))));
}

void QXLoginView::enterGame()
{
	if (entering_) {
		localSettings().setItem(userNameSetting, *entering_);
		localSettings().setItem(placeSetting, place());
		auto choice = ProfileCtrl::getChoice();
		if (ctrl<PlayerBaseCtr>().isNew() && choice.name.empty() && asksName_) { // he finds it where he is asked for his name
			choice.name = *entering_;
			choice.isDrawn = *entering_ == offered_.account;
			ProfileCtrl::keep(choice);
		}
	}
	gUIMgr->showScene("MainCityView");
	gUIMgr->close(this);
}

// --- what is seen

void QXLoginView::show(Part part)
{
	nodeProgress->setVisible(part == Part::progress);
	nodeStart->setVisible(part == Part::start);
	nodeAgain->setVisible(part == Part::again);
}

void QXLoginView::showProgress(double percent, const std::string &tip)
{
	txtTip->setString(tip);
	glideTo(percent);
}

// A new round begins at its own value; within one the bar glides.
void QXLoginView::glideTo(double percent)
{
	reached_ = percent;
	barProgress->stopActionByTag(barAction);
	double from = percent < barProgress->getPercent() ? percent : barProgress->getPercent();
	auto glide = [this, from, percent](Node &) -> Progress {
		return [this, from, percent](double fraction) {
			double value = from + (percent - from) * fraction;
			barProgress->setPercent(value);
			txtPercent->setString(percentText(100 * std::round(value)));
		};
	};
	barProgress->run(change(barSeconds, glide), barAction);
}

void QXLoginView::showVersion()
{
	std::string version = native::version() == versions::desktop ? versions::installed() : native::version();
	setLocalString(txtVersion, i18nt(611100, {{"version", version}}));
}

void QXLoginView::showNextHint()
{
	hint_ = (hint_ + 1) % hintCount;
	setLocalString(txtHint, i18nt(firstHint + hint_));
}

// --- who plays, and where

TabOf<Value> QXLoginView::tabGetDevLoginInfo(const std::string &name, int serverTag, int languageTag)
{
	return Tab{{"s1",
				[=, this](Context &c) {
					chooseServer(serverTag);
					greet(name);
					showOffer();
					chooseLanguage(languageTag);
					show(Part::start);
					auto start = [this, &c] {
						if (device().isDesktop() && account().empty() && native::userId().empty())
							return ZadaDShowMsgTip(i18nt(610058));
						c.output(answer());
						c.stop();
					};
					child<Button>("btnStart")->setClickCallback(start);
					if (developer::isBuild() && localSettings().getItem("cheat_autologin-bool").toBool())
						c.after(0.5, start);
					editAccount->addEditBoxEventListener([this, start](EditBox &, EditBoxEvent event) {
						if (event == EditBoxEvent::changed)
							showOffer();
						if (event == EditBoxEvent::returned)
							start();
					});
				}},
			   {"event", g_t::empty_event},
			   {"final", [this] {
					child<Button>("btnStart")->setClickCallback([] {});
					editAccount->addEditBoxEventListener({});
				}}};
}

void QXLoginView::chooseServer(int tag)
{
	Value servers = gSvrlist::getServerConfig();
	const std::string &release = gSvrConfig->ipCfg.release_open;
	if (developer::isBuild() && localSettings().getItem("cheat_show_online_server-bool").toBool() && !release.empty())
		servers.push(
			Value::table({{"name", "Release"}, {"ip", release}, {"port", gSvrConfig->loginPort}, {"index", servers.size() + 1}}));
	server_ = servers.at(tag >= 1 && tag <= static_cast<int>(servers.size()) ? tag : 1);
	btnServer->setTitleText(server_["name"].toText());
	btnServer->setVisible(servers.size() > 1);
}

void QXLoginView::chooseLanguage(int tag)
{
	Value languages = gConfig->getClientTable("setting_language");
	language_ = gConfig->getClientConfig("setting_language", languages.size() >= static_cast<size_t>(tag) ? tag : 1);
	btnLanguage->setTitleText(language_["name"].toText(language_["language"].toText()));
	btnLanguage->setVisible(languages.size() > 1);
}

static std::string anyName() // who he is, he says later
{
	return PlayerBaseCtr::getName(randomWhole(0, 1) ? SexEnum::MALE : SexEnum::FEMALE);
}

// Who has played here last needs only a tap, also when the settings are lost. A server that others share tells nobody who is
// there. The first one of all isn't asked who he is: he will be when he is in. Later he is, or whoever else plays here couldn't
// begin a kingdom of his own.
void QXLoginView::greet(const std::string &name)
{
	draws_ = 0;
	std::string known = former().empty() ? "" : localSettings().getItem(lordNameSetting).toText();
	auto guest = place().empty() ? gSvrConfig->own->guest(former()) : server::Server::Guest{former(), known};
	asksName_ = !guest.isFirst || (guest.account.empty() && !former().empty()); // whose kingdom is lost shall know
	offered_ = {};
	if (!asksName_) {
		offered_.account = guest.account.empty() ? anyName() : guest.account; // he never sees it
	} else if (!guest.name.empty()) {
		offered_ = {guest.account, guest.name};
	} else if (localSettings().getItem(userNameSetting).isNothing()) {
		std::string whole = anyName();
		offered_.account = offered_.name = whole.substr(0, whole.find(' '));
	}
	editAccount->setString(!offered_.account.empty() ? "" : guest.account.empty() && !known.empty() ? known : name);
}

std::string QXLoginView::offerAnother(const std::string &taken)
{
	constexpr int mostDraws = 9; // with their families' there are thousands of names
	if (offered_.account != taken || !engine::withoutBlanks(editAccount->getString()).empty() || ++draws_ > mostDraws)
		return {};
	entering_ = offered_.account = offered_.name = anyName();
	return offered_.account;
}

// The button says how he will be called who only taps it.
void QXLoginView::showOffer()
{
	constexpr double whole = 340, withoutName = 246;
	for (const char *part : {"txtWho", "editAccount"})
		child(part)->setVisible(asksName_);
	nodeStart->setContentSize(nodeStart->getContentSize().width, asksName_ ? whole : withoutName);
	bool isOffered = !offered_.name.empty() && account() == offered_.account;
	child<Button>("btnStart")->setLocalTitleText(isOffered ? i18nt("login_start_as", {{"name", offered_.name}}) : i18nt(611111));
}

std::string QXLoginView::account() const
{
	std::string typed = engine::withoutBlanks(editAccount->getString());
	return typed.empty() ? offered_.account : typed;
}

// The server that is chosen; "": the client's own.
std::string QXLoginView::place() const
{
	bool isChosen = server_["port"].toInt(); // else it is the one that the client was started with
	if (!isChosen && gSvrConfig->own)
		return {};
	return isChosen ? server_["ip"].toText() + ":" + server_["port"].toText()
					: gSvrConfig->ip + ":" + std::to_string(gSvrConfig->port);
}

// Who has played there last with this client; "": nobody.
std::string QXLoginView::former() const
{
	bool isThere = localSettings().getItem(placeSetting).toText() == place();
	return isThere ? localSettings().getItem(userNameSetting).toText() : "";
}

// A kingdom begins unasked only for whoever hasn't had one there, and nobody gets into another's unasked where strangers play.
Value QXLoginView::answer()
{
	entering_ = account();
	localSettings().setItem(serverSetting, server_["index"]);
	bool isOwn = place().empty(), isChosen = server_["port"].toInt();
	bool isEmpty = !isOwn || (gSvrConfig->own->world().people().empty() && gSvrConfig->own->problem().empty());
	return Value::table({{"ip", isChosen ? server_["ip"] : Value(gSvrConfig->ip)},
						 {"port", isChosen ? server_["port"] : Value(gSvrConfig->port)},
						 {"lang", language_["language"]},
						 {"account", account()},
						 {"onlyKnown", !isEmpty || !former().empty()}, // he may have mistyped his name
						 {"onlyNew", !isOwn},
						 {"former", former()}});
}

} // namespace game
