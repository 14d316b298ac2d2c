/*
 * Plays the native side of a phone on a desktop. Starting a phone puts a function into the device
 * facts that hands native calls to a table of handlers, which the constructor fills group by
 * group. Handlers change the public lists, show something on the screen or answer the game later
 * through a native callback. Permissions are kept in the settings and serve both these handlers
 * and the SDK's methods. Tilting and shaking write the acceleration in the device facts.
 */
#include "app/game/developer/phone/PlayedPhone.h"

#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/settings.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/PictureCtrl.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKPexSDKEnum.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/nativeCallbacks.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/window/Window.h"

namespace game::developer {

namespace {

constexpr const char *albumFolder = "album/";

// Points to the phone without owning it: the function in facts.native holds the shared pointer,
// and the destructor clears this one.
PlayedPhone *&current()
{
	static PlayedPhone *phone = nullptr;
	return phone;
}

std::string settingOf(const std::string &kind)
{
	return "Cheat:PlayedPhone:" + kind + "-integer";
}

double now()
{
	return director().scheduler().now();
}

void later(std::function<void()> act) // a phone never calls back inside a call
{
	director().later(std::move(act));
}

// The waiting call keeps just the pointer to the function's name, so the name must outlive it; the
// callers here pass literals.
void callBack(const char *function, const Value &argument)
{
	later([function, argument] { NativeCallback::call(function, argument); });
}

} // namespace

PlayedPhone *PlayedPhone::get()
{
	return current();
}

void PlayedPhone::play(const std::string &platform)
{
	DeviceFacts &facts = device();
	// Emptied first, so that the phone before it is let go of ahead of the new one. For a desktop
	// it stays empty.
	facts.native = {};
	// Upright, the same as hold() gives for a roll of 0.
	facts.acceleration = {0, -1, 0};
	facts.platform = platform;
	if (facts.isDesktop())
		return;
	// The constructor is private, which std::make_shared couldn't reach.
	std::shared_ptr<PlayedPhone> phone(new PlayedPhone(platform == "ios"));
	current() = phone.get();
	facts.native = [phone](const std::string &className, const std::string &method, const Value &arguments) {
		return phone->call(className, method, arguments);
	};
}

PlayedPhone::PlayedPhone(bool isApple) : isApple_(isApple)
{
	addReminders();
	addAchievements();
	addPictures();
	addRecorders();
	addHeads();
}

PlayedPhone::~PlayedPhone()
{
	// A newer phone may have taken the place already, and then its pointer must stay.
	if (current() == this)
		current() = nullptr;
	// Answers from ask that still wait check this life before they touch the phone. It is ended
	// here because the base class's destructor runs after the members are gone.
	endLife();
}

// What isn't listed below is taken and comes to nothing; facts of the build are the desktop's.
DeviceFacts::Native PlayedPhone::call(const std::string &className, const std::string &method, const Value &arguments)
{
	constexpr size_t longest = 30;
	// Questions about the build and the device return before heard is touched, so they don't crowd
	// the actions out of its thirty places.
	if (className == "TargetConfigure")
		return method == "getChannel" && !channel.empty() ? Native{true, channel} : Native();
	if (method == "getSystemVersion")
		return {true, "14"};
	if (method == "getDeviceModel" || method == "getCarrier")
		return {true, "played phone"};
	heard.push_back(method + (arguments.isNothing() || arguments.empty() ? "" : " " + Json::encode(arguments)));
	if (heard.size() > longest)
		heard.pop_front();
	auto known = methods_.find(method);
	return known == methods_.end() ? Native{true, {}} : known->second(arguments);
}

// Android gives its arguments by place, iOS by name.
std::string PlayedPhone::argument(const Value &arguments, int place, const char *name) const
{
	return (isApple_ ? arguments[name] : arguments.at(place)).toText();
}

// --- lists

void PlayedPhone::addReminders()
{
	// The delay counts from now, while due is a point in time. A second reminder with the same key
	// replaces the first.
	auto add = [this](const std::string &key, const std::string &text, int64_t delay, bool isDaily) {
		reminders[key] = {text, serviceFunctions::systemTime() + delay, isDaily};
		return Native{true, {}};
	};
	methods_["addNotify"] = [add](const Value &a) {
		// Here the delay is read by way of text, and no argument says whether it is daily, so it
		// counts as once.
		return add(a.at(4).toText(), a.at(2).toText(), Value(a.at(3).toText()).toWhole(), false);
	};
	methods_["addNotificationByPex"] = [add](const Value &a) {
		return add(a["key"].toText(), a["message"].toText(), a["firedate"].toWhole(), a["isReaptUnitDay"].toBool());
	};
	// The platforms have different names for this; argument() reads either form, so one handler
	// serves both.
	methods_["removeNotify"] = methods_["removeNotificationByPex"] = [this](const Value &a) {
		reminders.erase(argument(a, 1, "key"));
		return Native{true, {}};
	};
	methods_["removeAllServerAndClientNotify"] = methods_["removeAllNotificationByPex"] = [this](auto &) {
		reminders.clear();
		return Native{true, {}};
	};
	// Nothing is left to do with the answer, because the buttons of the question store the choice
	// themselves.
	methods_["registerNotificationByPex"] = [this](auto &) {
		ask("reminders", [](bool) {});
		return Native{true, {}};
	};
}

void PlayedPhone::addAchievements()
{
	// This callback gets the text "true", the one for iOS below gets a boolean.
	methods_["initGoogleAchi"] = [](auto &) {
		callBack("achievementModule_adnroid_callBackisConnect", "true");
		return Native{true, {}};
	};
	methods_["judgeConnect"] = [](auto &) {
		callBack("achievementModule_ios_callBackisConnect", true);
		return Native{true, {}};
	};
	methods_["unlockAchi"] = methods_["unlockAchievement"] = [this](const Value &a) {
		achievements.insert(argument(a, 1, "pid"));
		return Native{true, {}};
	};
	methods_["upDateGoogleAchiList"] = [this](const Value &a) {
		std::string ids = a.at(1).toText();
		// For "a,b" the first round takes 0 to 1 and goes on at 2, the second takes 2 to 3 and
		// goes on at 4, which ends the loop. The min turns the missing last comma into the end of
		// the text. Two commas in a row give an empty name.
		for (size_t from = 0; from < ids.size();) {
			size_t end = std::min(ids.find(',', from), ids.size());
			achievements.insert(ids.substr(from, end - from));
			from = end + 1;
		}
		return Native{true, {}};
	};
	methods_["showGoogleAchi"] = methods_["openGameCenter"] = methods_["openAlbumSetting"] = [](auto &) {
		later([] { gUIMgr->showBox("testPhoneView"); });
		return Native{true, {}};
	};
}

// --- pictures

std::vector<std::string> PlayedPhone::album() const
{
	std::vector<std::string> names;
	for (auto &entry : files().list(files().writablePath() + albumFolder))
		names.push_back(entry.name);
	return names;
}

void PlayedPhone::addPictures()
{
	constexpr const char *done = "userSDKManager_shareImageCallBack";
	methods_["getDocumentPath"] = [](auto &) { return Native{true, files().writablePath() + albumFolder}; };
	methods_["copyToPicturesDoucument"] = [this](const Value &a) {
		std::string path = argument(a, 1, "path"), name = argument(a, 2, "fileName");
		ask("album", [this, path, name](bool isGranted) {
			// With two pictures in the album "pic.png" is kept as "pic3.png". Without a dot the
			// min puts the cut at the end, and the number comes last. The pictures are counted
			// when the answer comes, not when the question is put.
			size_t dot = std::min(name.rfind('.'), name.size());
			std::string number = std::to_string(album().size() + 1);
			// After a refusal the copy isn't tried, and the game is told false just as when
			// copying fails.
			bool isCopied = isGranted && files().copy(path, albumFolder + name.substr(0, dot) + number + name.substr(dot));
			// Called directly, since ask runs this after the native call has returned.
			NativeCallback::call(done, isCopied);
		});
		return Native{true, {}};
	};
	methods_["shareImages"] = [this](const Value &a) {
		copyToClipboard(argument(a, 1, "word"));
		openPage(argument(a, 2, "path"));
		callBack(done, true);
		return Native{true, {}};
	};
}

void PlayedPhone::addHeads()
{
	methods_["popSelectAvatarMenu"] = [](auto &) {
		callBack("userSDKManager_popSelectAvatarMenuSuccess", {});
		return Native{true, {}};
	};
	// C++17 lets no lambda capture a structured binding by its name, hence the copy of told into a
	// variable of the lambda's own.
	for (auto [method, told] : {std::pair("downloadAvatar", "userSDKManager_downloadAvatarCallBack"),
								std::pair("downloadBigAvatar", "userSDKManager_downloadBigAvatarCallBack")})
		methods_[method] = [this, told = told](const Value &a) {
			std::string url = argument(a, 1, "url");
			ctrl<PictureCtrl>().fetch(*this, url, [url, told](const std::string &file) {
				// The game gets a single text: the url and the file on either side of the mark, or
				// the word false when file is empty.
				NativeCallback::call(told, file.empty() ? "false" : url + "@avatar_split@" + file);
			});
			return Native{true, {}};
		};
	for (const char *question : {"showStoreReview", "scoreInAppStore"})
		methods_[question] = [](auto &) {
			ZadaDShowMsgTip("The phone asks how many stars the game gets");
			return Native{true, {}};
		};
	methods_["ir_bazzer_goto_reviewPage"] = [](auto &) {
		ZadaDShowMsgTip("The phone opens the store's page for reviews");
		return Native{true, {}};
	};
}

// --- voice and films of the screen

void PlayedPhone::addRecorders()
{
	// Serves voices and films alike. Stopping what wasn't started keeps nothing; otherwise the
	// length goes under the next number, so with one voice kept the new one is "voice2".
	auto ends = [](std::optional<double> &since, std::map<std::string, double> &kept, const char *name) {
		if (since)
			kept[name + std::to_string(kept.size() + 1)] = now() - *since;
		since.reset();
		return Native{true, {}};
	};
	methods_["capture"] = [this](auto &) {
		// The time is taken once permission is there, so the seconds spent on the question don't
		// count as voice.
		ask("microphone", [this](bool isGranted) {
			if (isGranted)
				voiceSince_ = now();
		});
		return Native{true, {}};
	};
	methods_["stopCapture"] = [this, ends](auto &) { return ends(voiceSince_, voices, "voice"); };
	methods_["cancelCapture"] = [this](auto &) {
		voiceSince_.reset();
		return Native{true, {}};
	};
	methods_["getduration"] = [this](const Value &a) {
		auto voice = voices.find(argument(a, 1, "localRecIdentifier"));
		// Rounded up, so 2.1 seconds are told as 3. An unknown name gives the default Native
		// rather than a length of 0.
		return voice == voices.end() ? Native() : Native{true, int(std::ceil(voice->second))};
	};
	methods_["isSupportReplay"] = [](auto &) { return Native{true, true}; };
	methods_["isRecording"] = [this](auto &) { return Native{true, filmSince_.has_value()}; };
	// Unlike capture this asks for no permission and counts from the call itself.
	methods_["startRecording"] = [this](auto &) {
		filmSince_ = now();
		return Native{true, {}};
	};
	methods_["stopRecording"] = [this, ends](auto &) { return ends(filmSince_, films, "film"); };
	methods_["discardRecording"] = [this](auto &) {
		filmSince_.reset();
		return Native{true, {}};
	};
}

// --- permission

PlayedPhone::Permission PlayedPhone::permission(const std::string &kind)
{
	// The setting may hold any number; the clamp makes sure that the cast gives one of the three
	// values. It is kept by kind and not in the phone, so the choices outlast a change of phone.
	return Permission(std::clamp(ZadaDConfigGet(settingOf(kind)).toInt(), 0, 2));
}
void PlayedPhone::setPermission(const std::string &kind, Permission permission)
{
	ZadaDConfigSet(settingOf(kind), int(permission));
}

void PlayedPhone::ask(const std::string &kind, std::function<void(bool)> told)
{
	// Reads the permission when it runs, not when it is made, so it fits both ways below: the
	// choice stored long ago and the one just made.
	auto answer = [life = life(), kind, told = std::move(told)] {
		if (!life.expired())
			told(permission(kind) == Permission::granted);
	};
	// An earlier refusal is final here: told gets false and no question is shown.
	if (permission(kind) != Permission::unasked) {
		later(answer);
		return;
	}
	constexpr int overAll = 20000; // a phone asks above whatever the game shows
	auto question = loadLayout("phoneQuestion");
	View::childOf<Label>(*question, "labQuestion")->setString("“Kingdom” would like to use your " + kind);
	for (auto [name, chosen] : {std::pair("btnAllow", Permission::granted), std::pair("btnRefuse", Permission::refused)}) {
		auto button = View::childOf<Button>(*question, name);
		button->setCheckReconnect(false);
		button->setClickCallback([kind, answer, chosen = chosen, &question = *question] {
			// Stored before answer runs, because answer reads the choice back from the settings.
			setPermission(kind, chosen);
			question.removeFromParent();
			answer();
		});
	}
	director().scene().addChild(question, overAll);
}

namespace {

using Response = ZVKPexToSDK::Response;
using Permission = PlayedPhone::Permission;

// The maker's SDK asks the phone; without one there is nobody to ask.
void addPermissions(ZVKPexToSDK &sdk)
{
	using ZVKPexSDKEnum::ZVKAutoriztionStatus;
	// Looks for the phone at each request and not while the methods are added, since play can
	// bring or remove one at any time. The answer is copied into the method because it has to
	// outlive this function.
	auto onPhone = [&sdk](const char *method, std::function<Value(ZVKPexToSDK::Session session)> answer) {
		sdk.add(method, [answer](auto session, auto &) {
			return PlayedPhone::get() ? Response{.data = answer(session)} : Response{ZVKPexToSDK::refused};
		});
	};
	auto tells = [&](const char *method, const char *kind) {
		onPhone(method, [kind](auto) -> Value {
			Permission allowed = PlayedPhone::permission(kind);
			return int(allowed == Permission::granted   ? ZVKAutoriztionStatus::Authorized
					   : allowed == Permission::refused ? ZVKAutoriztionStatus::Denied
														: ZVKAutoriztionStatus::NotDetermined);
		});
	};
	tells(MethodName_AuthorizationKit_authorizationStatusForAlbum, "album");
	tells(MethodName_AuthorizationKit_authorizationStatusForAudio, "microphone");
	tells(MethodName_Push_pushAuthorizationState, "reminders");
	auto asks = [&](const char *method, const char *kind) {
		// Returns an empty value at once; the player's decision follows through sdk.answer under
		// the same session.
		onPhone(method, [&sdk, kind](auto session) -> Value {
			PlayedPhone::get()->ask(
				kind, [&sdk, session](bool isGranted) { sdk.answer(session, Value::table({{"granted", isGranted}})); });
			return {};
		});
	};
	asks(MethodName_AuthorizationKit_requestAccessForAlbum, "album");
	asks(MethodName_AuthorizationKit_requestAccessForAudio, "microphone");
	asks(MethodName_Push_registerForPushNotifications, "reminders");
	for (const char *method : {MethodName_AuthorizationKit_openSystemSetting, MethodName_Push_openPushNotificationsSettings})
		onPhone(method, [&sdk](auto session) -> Value {
			gUIMgr->showBox("testPhoneView");
			sdk.answer(session, Value::table({{"isSuccess", true}}));
			return {};
		});
}
const DesktopPart permissions{addPermissions};

} // namespace

// --- in the player's hand

void PlayedPhone::hold()
{
	// Upright gives {0, -1}, and a roll of 90 degrees gives {1, 0}: the pull moves from down to
	// sideways and keeps its length of 1.
	double angle = roll * M_PI / 180;
	device().acceleration = {std::sin(angle), -std::cos(angle), 0};
}

void PlayedPhone::tilt(double degrees)
{
	roll = std::clamp(roll + degrees, -90.0, 90.0);
	hold();
}

void PlayedPhone::shake()
{
	constexpr double strength = 4, turn = 0.06;
	// Ends a shake that is still under way, so that two timers never turn the same acceleration.
	director().scheduler().unschedule(shaking_);
	device().acceleration = {strength, -1, 0};
	shaking_ = director().scheduler().schedule(
		*this,
		[this, left = 6](double) mutable {
			// Counting from 6, five ticks flip x between 4 and -4, and the sixth ends the timer
			// and returns to the acceleration of the current tilt.
			if (--left > 0) {
				device().acceleration.x *= -1;
				return;
			}
			director().scheduler().unschedule(shaking_);
			hold();
		},
		turn);
}

// True only for a key that moved the phone. Without a phone, without Ctrl or on release it gives
// false and does nothing.
bool PlayedPhone::takesKey(const KeyEvent &key)
{
	constexpr double step = 15;
	PlayedPhone *phone = get();
	if (!phone || !key.pressed || !key.control)
		return false;
	switch (key.code) {
	case 'k': phone->shake(); return true;
	case KeyEvent::left: phone->tilt(-step); return true;
	case KeyEvent::right: phone->tilt(step); return true;
	default: return false;
	}
}

} // namespace game::developer
