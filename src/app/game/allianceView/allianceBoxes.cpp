/*
 * Three boxes for members of an alliance: a menu for its officers, an editor for the announcement,
 * and the deposing of an absent leader. Screen objects tie each class to the name it is opened by.
 * The buttons read the present state from AllianceCtrl at the tap, then show a tip, open another
 * box or send a request. Nothing is taken as done when a request leaves: the editor and the
 * impeachment box wait for a message before they close or redraw.
 */
#include "app/common/Cd/TimeText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/read/shieldedWordsRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/text/TextLayout.h"
#include "engine/widget/EditBox.h"
#include "server/AllianceEnum.h"

// The small boxes of the alliance's hall.
namespace game {

namespace {

// What its officers see to. Who lacks a right is told so.
class AllianceMenuView : public touchPanel {
public:
	explicit AllianceMenuView(Node &layout) : touchPanel(layout)
	{
		alliance::showHousekeeper(child("imgHousekeeper"), i18nt(810025), true, {-60, 625});
		HintButton::extend(child<Button>("btnApplication"), gHintType::ALLIANCE_APPLICATION);
		bind("btnIntrusionAlliance", PermissionEnum::PUBLISH_RECRUIT, [] { recruit(); });
		bind("btnSetAlliance", PermissionEnum::SET_ALLIANCE_INFO, [] { gUIMgr->showBox("AllianceCreateView"); });
		constexpr int applications = 2;
		bind("btnApplication", PermissionEnum::SEE_ALLIANCE_APPLY,
			 [] { gUIMgr->showBox("AllianceMemberView", Value(applications)); });
		child<Button>("btnSearch")->setClickCallback([] { gUIMgr->showBox("AllianceSearchView"); });
	}

private:
	// The right is looked up at the tap and not when the box is built, so a change of rank counts
	// while the box is open. The work is a plain function pointer, so the lambdas given here can't
	// capture anything.
	void bind(const char *button, int permission, void (*work)())
	{
		child<Button>(button)->setClickCallback([permission, work] {
			if (ctrl<AllianceCtrl>().hasPermission(permission))
				work();
			else
				ZadaDShowMsgTip(i18nt(332860));
		});
	}
	static void recruit()
	{
		constexpr int leastLevel = 7;
		// The level is tested first, then the mute, so a muted player of level 6 reads about his
		// level and one of level 7 about the mute. The last tip hangs on the request's callback
		// and doesn't appear at the tap.
		if (ctrl<PlayerBaseCtr>().getLevel() < leastLevel)
			ZadaDShowMsgTip(i18nt(810109));
		else if (gGameSDK->chat.IMGetMuteStatus())
			ZadaDShowMsgTip(i18nt(811050));
		else
			ctrl<AllianceCtrl>().reqAllianceRecruit("lang", "200", [] { ZadaDShowMsgTip(i18nt(811049)); });
	}
};
const Screen<AllianceMenuView> menu{"AllianceMenuView"};

// The announcement, as its officers write it. An empty one takes it away.
class AllianceNoticeInputView : public touchPanel {
public:
	explicit AllianceNoticeInputView(Node &layout) : touchPanel(layout)
	{
		setHaveTextField(true);
		auto edit = child<EditBox>("editboxNewNotice");
		edit->setMaxLength(allianceRead::getNoticeLimit());
		edit->addEditBoxEventListener([this](EditBox &, EditBoxEvent) { showLeft(); });
		child<Button>("btnConfirm")->setClickCallback([this] {
			std::string text = child<EditBox>("editboxNewNotice")->getString();
			// A shielded word stops the request and is named in the tip. The box stays open with
			// the text, so the player can change that word and confirm again.
			if (std::string word = shieldedWordsRead::findShieldedWord(text); !word.empty())
				ZadaDShowMsgTip(i18nt(810076, {{"word", word}}));
			else
				ctrl<AllianceCtrl>().changeInfo(Value::table({{"announcement", text}}));
		});
	}
	void onInit(const Args &)
	{
		child<EditBox>("editboxNewNotice")->setString(ctrl<AllianceCtrl>().getAllianceInfo().announcement);
		// Counted here as well, so that the number fits the loaded text without waiting for an
		// event of the edit box.
		showLeft();
	}

private:
	void onMessageListener() override
	{
		// The box closes on this message and not at the tap on confirm, so what was written stays
		// in the field until the change has succeeded.
		listen("MESSAGE_ALLIANCE_CHANGE_SUCCEED", [this](const Value &) {
			closePanel();
			ZadaDShowMsgTip(i18nt(810089));
		});
	}
	void showLeft()
	{
		// Characters are counted, not bytes, and as a signed number: with a limit of 100, a text
		// of 30 leaves 70, and one of 110 gives -10, which is shown as 0.
		auto length = int64_t(engine::toCharacters(child<EditBox>("editboxNewNotice")->getString()).size());
		setLocalString(child<Label>("labNoticeLimit"),
					   i18nt(810092, {{"num", std::max<int64_t>(0, allianceRead::getNoticeLimit() - length)}}));
	}
};
const Screen<AllianceNoticeInputView> notice{"AllianceNoticeInputView"};

// A leader who has been away for too long may be deposed by any member.
class AllianceImpeachView : public touchPanel {
public:
	explicit AllianceImpeachView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnConfirm")->setClickCallback([] {
			// Asked again at the tap, since the state may have moved on after the last show().
			// State 3 sends the request, 2 gives a tip, and the others do nothing.
			int state = ctrl<AllianceCtrl>().getImpeachState();
			if (state == 3)
				ctrl<AllianceCtrl>().reqAllianceImpeachHeader();
			else if (state == 2)
				ZadaDShowMsgTip(i18nt(890203));
		});
	}
	void onInit(const Args &) { show(); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_ALLIANCE_IMPEACH_UPDATE", [this](const Value &) { show(); });
		listen("MESSAGE_ALLIANCE_IMPEACH", [this](const Value &) { closePanel(); });
	}
	void show()
	{
		auto &data = ctrl<AllianceCtrl>();
		int state = data.getImpeachState();
		auto time = child<Label>("labTime");
		// The label serves both a running clock and fixed texts. Without this stop, a clock
		// started in state 2 could write over the text set below.
		time->as<TimeText>()->stop();
		child("nodeDown")->setVisible(state > 1);
		// Dimmed in state 2 but not disabled, because the tap is still answered there with a tip.
		child<Button>("btnConfirm")->setBright(state == 3);
		if (state > 1) {
			setLocalString(child<Label>("txtTitle"), i18nt(state == 2 ? 811052 : 811054));
			setLocalString(child<Label>("labContent"), i18nt(state == 2 ? 811051 : 811057));
		}
		// State 2 runs towards a moment: a leader out since 1000 with a term of 500 gives 1500.
		// The other states above 0 show how long he has been out, and 0 shows a fixed text.
		if (state == 2)
			time->as<TimeText>()->startTimestamp(double(data.getLeaderOutTime() + allianceRead::getImpeach().at(2).toWhole()));
		else if (state)
			time->setString(ZadaDChatTimeFormat(double(alliance::secondsSince(data.getLeaderOutTime())), true));
		else
			setLocalString(time, i18nt(560064));
	}
};
const Screen<AllianceImpeachView> impeach{"AllianceImpeachView"};

} // namespace

} // namespace game
