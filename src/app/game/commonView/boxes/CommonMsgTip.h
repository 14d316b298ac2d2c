#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/CommonDef.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// The message box with which every feature asks, warns, or has a spending confirmed:
//
//	showCommonMsgTip(*this, {.msg = i18nt(140087), .callBack = [this] { buy(); }, .costTab = price});
//
//	auto question = tabShowCommonMsgTip({.msg = i18nt(140087)}); // on a line of its own: GCC 12
//	int answer = co_await question;
//	if (answer == 1)
//
//
// There is one at a time: a second question takes the place of the first. It answers once, however often
// a button is tapped, and sends a player who can't pay to where more is to be had.
class CommonMsgTip : public touchPanel {
public:
	struct RewardItem {
		std::string icon;
		Value num;
		std::string numFontModle;
		Value tipTitle, tipDesc; // said when the icon or the number is tapped...
		double tipInterval = 8;  // ...or what is between them, which is so wide
	};
	// Texts are plain or deferred (i18nt); what is left out isn't shown, or is the usual one.
	struct Question {
		Value msg, title, sTip; // msg and sTip may hold markup
		std::optional<HAlign> alignment;
		int tipType = CommonDef::CommonTipType::OkAndCancel;
		Value okTxt, cancelTxt;
		bool btnTextUpper = false;                 // of deferred ones
		std::vector<std::string> okRes, cancelRes; // pictures: normal, pressed, disabled
		std::string okFontModle, cancelFontModle;
		std::function<void()> callBack, cancelHandler; // after the box has begun to close
		std::function<void()> closeHandler;            // once it has gone, by whatever way
		std::function<void()> lostHandler;             // another question has taken its place
		Value costTab;                                 // {type, id, count}, by place or by key
		bool notAutoGray = false;                      // the button stays bright when the player can't pay
		std::optional<RewardItem> rewardItem;
		bool isShowRed = false;
		Value redTxt;
		bool showBtnMask = false; // a tap beside the box doesn't close it

		static Question from(const Value &data); // without what only code can say
	};
	// A question whose callbacks have an owner: only showCommonMsgTip() makes one that has callbacks.
	class Args {
	public:
		static Args from(const Value &data) { return Args(Question::from(data)); }

	private:
		explicit Args(Question question) : question_(std::move(question)) {}
		Question question_;
		friend class CommonMsgTip;
		friend ViewRef<CommonMsgTip> showCommonMsgTip(const Owner &owner, Question question);
	};

	explicit CommonMsgTip(Node &layout);
	void onInit(const Args &args);
	void updateCostNum(const Value &costTab); // another price, judged again

private:
	void onDefineClick();
	void onCancelClick();
	void onExitPanel() override;
	void setButton(Button &button, const Value &text, int usualText, const std::vector<std::string> &pictures,
				   const std::string &fontModel) const;
	void updateReward();
	void updateCost(bool autoGray);
	void updateViewAlign();

	Ref<Button> btnDefine = child<Button>("btnDefine"), btnCancel = child<Button>("btnCancel");
	Ref<Label> labDescribe = child<Label>("labDescribe"), labTip = child<Label>("labTip");
	Ref<Label> num_cost = child<Label>("num_cost");
	Ref<Node> nodeWindow = child("nodeWindow"), nodeContent = child("nodeContent"), nodeBtns = child("nodeBtns");
	Question options_;
	bool isAnswered_ = false;
	int64_t nTipsID_ = 0;            // the shortage that the price would be
	std::optional<bool> costEnough_; // none without a price
};

// Opens it, or asks anew in the one that is open. Callbacks go with their owner.
ViewRef<CommonMsgTip> showCommonMsgTip(const Owner &owner, CommonMsgTip::Question question);
// Waits for the answer: 1 when it was confirmed, 2 when not. Stopped before, it closes the box. Callbacks of
// the options aren't called.
TabOf<int> tabShowCommonMsgTip(CommonMsgTip::Question question);

} // namespace game
