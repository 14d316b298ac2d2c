/*
 * Gives a developer a panel of buttons around the played phone, and a text that tells its state.
 * The buttons switch or move the phone, change its permissions or call the game's own services,
 * whose native calls then arrive at the phone. They don't refresh the text: a timer builds it anew
 * from the phone and the settings, and the label changes when the text does. A second panel throws
 * errors on purpose, and the objects at the end name both panels and a group of cheat buttons.
 */
#include "app/common/helpers/olderServices.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/shaking.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/share/commonSharePic.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/phone/PlayedPhone.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/achievementModule.h"
#include "app/game/gameFlow/sdk/multiClientInitialize.h"
#include "app/game/gameFlow/sdk/userSDKManager.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

// The phone that a developer plays, and what the game has told it: ./dev shot testPhoneView
namespace game::developer {

namespace {

const char *written(PlayedPhone::Permission permission)
{
	return permission == PlayedPhone::Permission::granted   ? "allowed"
		   : permission == PlayedPhone::Permission::refused ? "refused"
															: "not asked yet";
}

// Takes any container whose items can be added to a string, here vectors, a set and a deque.
template <class List> std::string lines(const char *title, const List &list)
{
	std::string text = std::string("\n") + title + "\n";
	if (list.empty())
		text += "    none\n";
	for (const auto &line : list)
		text += "    " + line + "\n";
	return text;
}

std::vector<std::string> recordings(const std::map<std::string, double> &kept)
{
	std::vector<std::string> names;
	// Rounded up as the phone's own getduration does, so 2.1 seconds show as 3.
	for (auto &[name, seconds] : kept)
		names.push_back(name + ", " + std::to_string(int(std::ceil(seconds))) + " s");
	return names;
}

void rateInPersianEdition()
{
	auto phone = PlayedPhone::get();
	if (!phone)
		return;
	// While this is set the phone answers getChannel with "fa", so it must be there before the
	// SDKMgr below is built. Emptied at the end, it leaves later questions to the desktop's own
	// edition.
	phone->channel = "fa";
	SDKMgr persian; // the client's own has asked for the edition already, and is back after this
	ZadaDGoToAppStore();
	phone->channel.clear();
}

} // namespace

// Keeps no pointer to the phone but asks PlayedPhone::get() each time, since a button may have
// replaced or removed it in between.
class testPhoneView : public testPanel {
public:
	explicit testPhoneView(Node &layout) : testPanel(layout)
	{
		for (const char *platform : {"android", "ios", "desktop"})
			on((std::string("btn_") + platform).c_str(), [this, platform] {
				PlayedPhone::play(platform);
				// The count belongs to the panel, so it goes on when the phone is changed.
				ZadaDShackON(*this,
							 [this] { child<Label>("labShaken")->setString("Shaken " + std::to_string(++shaken_) + " times"); });
			});
		for (const char *kind : PlayedPhone::kinds)
			on((std::string("btn_") + kind).c_str(), [kind] {
				// Granted goes back to unasked, so that the next request brings up the question
				// again; both other states become granted.
				bool isGranted = PlayedPhone::permission(kind) == PlayedPhone::Permission::granted;
				PlayedPhone::setPermission(kind, isGranted ? PlayedPhone::Permission::unasked : PlayedPhone::Permission::granted);
			});
		on("btnShake", [] {
			if (auto phone = PlayedPhone::get())
				phone->shake();
		});
		on("btnTilt", [] {
			// From upright the presses give 15, 30 and 45 degrees, then -45, and from there it
			// climbs by 15 again.
			if (auto phone = PlayedPhone::get())
				phone->tilt(phone->roll < 45 ? 15 : -90);
		});
		on("btnRemind", [] {
			ctrl<NotifyMgr>().fireAll(true);
			ZadaDAddNotice(60, "NOTIFICATION_LOCAL_HARVESTTIME", "A minute has passed");
		});
		on("btnForget", [] {
			// Either name leads to the same handler in the phone, which empties its reminders.
			callStaticMethod({}, {.className = "Notification",
								  .methodName_android = "removeAllServerAndClientNotify",
								  .methodName_ios = "removeAllNotificationByPex"});
		});
		on("btnAchieve", [] {
			achievementModule->init();
			achievementModule->upLoadList();
		});
		on("btnUnlock", [] { achievementModule->unlockAchi("first_victory"); });
		on("btnBoard", [] { achievementModule->showAchiBoard(); });
		on("btnVoice", [this] {
			// The flag flips with each press, whatever the microphone's permission is; the phone
			// keeps nothing on a stop that had no start.
			isTalking_ = !isTalking_;
			isTalking_ ? userSDKManager->capture() : userSDKManager->stopCapture();
		});
		on("btnFilm", [this] {
			isFilming_ = !isFilming_;
			isFilming_ ? userSDKManager->startRecording() : userSDKManager->stopRecording();
		});
		on("btnCountry", [] {
			multiClientInitialize->recordClientCountry();
			ZadaDShowMsgTip("Country: " + multiClientInitialize->client_country);
		});
		on("btnPicture", [] { gUIMgr->showBox<commonSharePic>({}); });
		on("btnHead", [] { userSDKManager->popSelectAvatarMenu(); });
		on("btnReview", rateInPersianEdition);
		listen("MESSAGE_LORDINFO_AVATAR_UPDATE", [] { ZadaDShowMsgTip("The player has chosen a head"); });
		ZadaDAddShakeOffsetHandl(
			*this, [this](const Tilt &tilt) { ball_->setPositionX(105 + 75 * std::clamp(tilt.x / 1000, -1.0, 1.0)); },
			"testPhoneView");
		node.schedule([this](double) { show(); }, 0.25);
		// Fills the label at once instead of leaving it until the timer's first tick.
		show();
	}

private:
	void show()
	{
		auto phone = PlayedPhone::get();
		std::string text = "This is " + (phone ? "a phone: " + device().platform : std::string("a desktop")) + "\n";
		for (const char *kind : PlayedPhone::kinds)
			text += std::string("    ") + kind + ": " + written(PlayedPhone::permission(kind)) + "\n";
		if (phone) {
			std::vector<std::string> reminders;
			for (auto &[key, reminder] : phone->reminders)
				reminders.push_back("in " + ZadaDGetRemainTimeString(double(reminder.due - serviceFunctions::systemTime())) +
									": " + reminder.text);
			text += lines("Reminders", reminders) + lines("Achievements", phone->achievements) + lines("Album", phone->album()) +
					lines("Voice", recordings(phone->voices)) + lines("Films of the screen", recordings(phone->films)) +
					lines("What it was asked to do", phone->heard);
		}
		// Spares the label and the scroll view when nothing has changed since the last tick.
		if (text == shown_)
			return;
		shown_ = text;
		auto told = child<Label>("labPhone");
		told->setString(text);
		auto view = child<ScrollView>("viewPhone");
		// Measured after setString, so that the size is that of the new text.
		Size room = view->getContentSize(), needed = told->getContentSize();
		// In a view 300 high a text of 120 leaves the inner height at 300, and one of 500 raises
		// it to 500. The label's position is taken from that height, so the resize comes first.
		view->setInnerContainerSize({room.width, std::max(room.height, needed.height)});
		told->setPosition(10, view->getInnerContainerSize().height);
	}

	// Member initialisers run after testPanel's constructor and before the body above, so the ball
	// is there when the handler for tilts is set up.
	Ref<Node> ball_ = child("ball");
	std::string shown_;
	int shaken_ = 0;
	bool isTalking_ = false, isFilming_ = false;
};

// What the reports say of an error, in a callback and in a flow.
class crashTest : public testPanel {
public:
	explicit crashTest(Node &layout) : testPanel(layout)
	{
		on("btnCallback", [] { throw std::runtime_error("crashTest: an error in a callback"); });
		// The co_return, though never reached, makes the lambda a coroutine, so the error arises
		// within the flow and not while the flow is being made.
		on("btnFlow", [this] {
			c().call("crash", flow([](Context &) -> Flow<> {
						 throw std::runtime_error("crashTest: an error in a flow");
						 co_return;
					 }));
		});
	}
};

const Screen<testPhoneView> testPhoneViewScreen{"testPhoneView"};
const Screen<crashTest> crash{"crashTest"};
const CheatGroup phone{CheatGroup::programmers, 46, "手机", [] {
						   return std::vector<CheatButton>{{"The phone", opensBox("testPhoneView")},
														   {"Play an Android phone", does([] { PlayedPhone::play("android"); })},
														   {"Play an iPhone", does([] { PlayedPhone::play("ios"); })},
														   {"A desktop again", does([] { PlayedPhone::play("desktop"); })},
														   {"Errors", does(UserSDKManager::causeACrash)}};
					   }};

} // namespace game::developer
