/*
 * Holds four boxes: sharing one's own code, entering another's, confirming whose it is, and
 * drawing in the lottery. Entering a code takes two steps: the accept box asks InvitationCtrl
 * about the typed code, and the answer opens the verify box, which sends the binding request. Both
 * boxes listen for the result of that request and close only if it succeeded.
 */
#include "app/common/Cd/TimeText.h"
#include "app/common/ConfigManager.h"
#include "app/common/helpers/clipboard.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/invitationRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/friends/InvitationCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/base/Format.h"
#include "engine/files/Codes.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"

// The boxes of the invitation screen.
namespace game {

using ZVKPexSDKEnum::ZanvikSharePlatform;

namespace {

// A page about the game that knows who has sent its reader; in an edition without one the code alone.
std::string shareLink(const std::string &source)
{
	std::string page = gSDKMgr->getShareURL(), code = ctrl<InvitationCtrl>().getInviteCode();
	if (page.empty())
		return code;
	// Language, name and code are encoded, so that a character such as & in a name can't begin
	// another field. The source is not, as the callers pass plain fixed words.
	return page + engine::format("?source=%s&lang=%s&timestamp=%s&name=%s&code=%s",
								 {source, engine::urlEncode(gConfig->getLanguage()), ctrl<TimeCtrl>().getServerTime(),
								  engine::urlEncode(ctrl<PlayerBaseCtr>().getPlayerName()), engine::urlEncode(code)});
}

} // namespace

// The player's own code, to be copied or shared.
class InvitationCodeView : public touchPanel {
public:
	explicit InvitationCodeView(Node &layout) : touchPanel(layout)
	{
		child<Label>("labCode")->setString(ctrl<InvitationCtrl>().getInviteCode());
		child("rowShare")->setVisible(!gSDKMgr->getShareURL().empty()); // a bare code is copied
		if (gSDKMgr->getShareURL().empty()) {
			Size box = child("nodeMain")->getContentSize();
			// Takes away the room of the hidden row: a box 700 high becomes 530.
			child("nodeMain")->setContentSize(box.width, box.height - 170);
		}
		if (gSvrConfig->own)
			setLocalString(child<Label>("labCodeDesc"), i18nt("invitation_here"));
		child<Button>("btnCopy")->setClickCallback([] {
			ZadaDCopyText(ctrl<InvitationCtrl>().getInviteCode());
			ZadaDShowMsgTip(i18nt(164024));
		});
		share("btnTwitter", ZanvikSharePlatform::Twitter, "twitter");
		share("btnFB", ZanvikSharePlatform::Facebook, "facebook");
		share("btnWhatsapp", ZanvikSharePlatform::WhatsApp, "whatsapp");
	}

private:
	void onMessageListener() override
	{
		// How sharing ended is learned from these messages, not from the call that starts it.
		listen("MESSAGE_SDK_SHARE_WITH_PLATFORM_SUCCESS", [] { ZadaDShowMsgTip(i18nt(164025)); });
		listen("MESSAGE_SDK_SHARE_WITH_PLATFORM_FAIL", [] { ZadaDShowMsgTip(i18nt(164027)); });
	}
	void share(const char *button, int platform, const char *source)
	{
		// The link is built at the press, so it carries the time of sharing. The captured source
		// is a bare pointer, so callers must pass text that outlives the box, such as a literal.
		child<Button>(button)->setClickCallback([platform, source] {
			Value link = Value::table({{"title", i18n(881201)},
									   {"description", i18n(881202)},
									   {"urlString", shareLink(source)},
									   {"thumbImageURLString", "https://invalid.example/thumb.png"}}); // there is no picture
			gGameSDK->safeCall(GameSDK::tabShare(platform, link, GameSDK::ShareType::Link), "appShare");
		});
	}
};

// Where a new lord says who has invited him.
class InvitationAcceptView : public touchPanel {
public:
	explicit InvitationAcceptView(Node &layout) : touchPanel(layout)
	{
		setHaveTextField(true);
		auto &own = ctrl<InvitationCtrl>();
		Value base = invitationRead::getBaseCfg();
		auto time = child<Label>("labTimeCD")->as<TimeText>();
		// The box closes by itself when the time to enter a code is over. Without a registration
		// time the countdown never starts.
		time->setTimeEndCallback([this] { closePanel(); });
		if (own.getRegTime())
			time->startTimestamp(double(own.getRegTime() + base["timeLimit"].toWhole()));
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(base["acceptRewards"]), .parent = child("layoutReward"), .unSort = true});
		child<Button>("btnConfirm")->setClickCallback([this] {
			std::string typed = child<EditBox>("editboxNewName")->getString();
			if (typed.empty())
				return ZadaDShowMsgTip(i18nt(164023));
			// Kept for the answer, because the field may have been edited by the time it arrives.
			code_ = typed;
			ctrl<InvitationCtrl>().reqCodeInfo(typed);
		});
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_INVITATION_CODE_INFO", [this](const Value &message) {
			// Works on a copy, so the code added here doesn't end up in the message that other
			// listeners get.
			Value inviter = message["data"].clone();
			inviter.set("code", code_);
			gUIMgr->showBox("InvitationInfoVerifyView", inviter);
		});
		listen("MESSAGE_INVITATION_BIND_CODE", [this](const Value &message) {
			// After a failure the box stays open, so another code can be tried.
			if (!message["isSuc"])
				return;
			ZadaDShowMsgTip(i18nt(164021));
			closePanel();
		});
	}
	std::string code_;
};

// Whose code it is, before it holds for good.
class InvitationInfoVerifyView : public touchPanel {
public:
	using Args = Value; // {nickname, uid, code}
	// The code arrives only with onInit(); the button reads code_ when pressed, so it can be set
	// up before that.
	explicit InvitationInfoVerifyView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnCancel")->setClickCallback([this] { closePanel(); });
		child<Button>("btnConfirm")->setClickCallback([this] { ctrl<InvitationCtrl>().reqBindCode(code_); });
	}
	void onInit(const Args &inviter)
	{
		constexpr double room = 100;
		code_ = inviter["code"].toText();
		child<Label>("labName")->setString(inviter["nickname"].toText());
		child<Label>("labUID")->setString(inviter["uid"].toText());
		UIUtil::labelHeightFontSize(*child<Label>("labCodeDesc"), room);
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_INVITATION_BIND_CODE", [this](const Value &message) {
			// On failure nothing closes, and the same code can be confirmed again.
			if (message["isSuc"])
				closePanel();
		});
	}
	std::string code_;
};

// The lottery: what it holds, and the draws that invitations have brought.
class InvitationRewardView : public touchPanel {
public:
	explicit InvitationRewardView(Node &layout) : touchPanel(layout)
	{
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(invitationRead::getBaseCfg()["rewardsShow"]), .parent = child("layoutReward")});
		// Turns the label to rich text before update() fills it for the first time.
		ZadaDChangeTextToHtml(child<Label>("labRewardDesc"));
		child<Button>("btnOne")->setClickCallback([] { draw(1); });
		// Takes the number of draws at the press, not the one from when the box was opened.
		child<Button>("btnAll")->setClickCallback([] { draw(ctrl<InvitationCtrl>().getLotteryTimes()); });
		update();
	}

private:
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_INVITATION_LOTTERY_UPDATE", "MESSAGE_INVITATION_DATA_SYNC"})
			listen(changed, [this] { update(); });
	}
	static void draw(int times)
	{
		// Also catches btnAll with no draws left, which would otherwise ask for 0.
		if (ctrl<InvitationCtrl>().getLotteryTimes() <= 0)
			ZadaDShowMsgTip(i18nt(164019));
		else
			ctrl<InvitationCtrl>().reqLottery(times);
	}
	void update()
	{
		int times = ctrl<InvitationCtrl>().getLotteryTimes();
		// The first table gives the number and the second its font, both under the key "num"; the
		// font tells having draws from having none.
		setLocalString(
			child<Label>("labRewardDesc"),
			i18nt_html(164003, Value::table({{"num", times}}),
					   Value::table({{"num", Value::table({{"fontName", times > 0 ? "126_ZENGYI" : "45_JIGNGSHI"}})}})));
	}
};

// showBox() finds the boxes by these names, so a name changed here must change in the calls too.
const Screen<InvitationCodeView> codeScreen{"InvitationCodeView"};
const Screen<InvitationAcceptView> acceptScreen{"InvitationAcceptView"};
const Screen<InvitationInfoVerifyView> verifyScreen{"InvitationInfoVerifyView"};
const Screen<InvitationRewardView> rewardScreen{"InvitationRewardView"};

} // namespace game
