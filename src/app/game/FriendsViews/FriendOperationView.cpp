/*
 * Gathers the ticked reasons and the typed words into one string and hands it to FriendCtrl with
 * the uid that onInit() stored. The tap on btnConfirm doesn't close the box: that waits for
 * MESSAGE_FRIEND_REPORTSUCCESS, so ticks and words stay until the report has got through.
 */
#include "app/common/localized/i18n.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/friends/FriendCtrl.h"
#include "engine/files/TypedText.h"
#include "engine/widget/Button.h"
#include "engine/widget/CheckBox.h"
#include "engine/widget/EditBox.h"

namespace game {

// Tells those who run the server what is wrong with a player: reasons to tick, and some words.
class FriendOperationView : public touchPanel {
public:
	struct Args {
		int64_t uid = 0;
		static Args from(const Value &data) { return {data["uid"].toWhole()}; }
	};
	explicit FriendOperationView(Node &layout) : touchPanel(layout)
	{
		setHaveTextField(true);
		child<Button>("btnConfirm")->setClickCallback([this] { report(); });
	}
	void onInit(const Args &args) { uid_ = args.uid; }

private:
	struct Reason {
		const char *box;
		int text;
	};
	static constexpr Reason reasons[] = {{"cbNickname", 560067}, {"cbSpam", 560068}, {"cbWord", 560069}, {"cbOther", 560070}};

	void onMessageListener() override
	{
		listen("MESSAGE_FRIEND_REPORTSUCCESS", [this] {
			closePanel();
			ZadaDShowMsgTip(i18nt("friend_report_sent"));
		});
	}
	void report() // each reason begins with a comma
	{
		std::string reason, words = engine::withoutBlanks(child<EditBox>("editboxReason")->getString());
		if (!words.empty()) // they are sent with this reason only
			child<CheckBox>("cbOther")->setSelected(true);
		// Read after the tick above, so typed words alone are enough to count as cbOther.
		bool isOther = child<CheckBox>("cbOther")->isSelected();
		for (const Reason &one : reasons)
			if (child<CheckBox>(one.box)->isSelected())
				reason += "," + i18n(one.text);
		// The other way round, cbOther without words sends nothing: a tip appears and the box
		// stays as it is.
		if (isOther && words.empty())
			return ZadaDShowMsgTip(i18nt(560070));
		// With cbSpam ticked and "abc" typed this sends "," + text 560068 + "," + text 560070 +
		// "-abc". cbOther is last in the table, so the words follow their own reason.
		ctrl<FriendCtrl>().onReportFriend(uid_, isOther ? reason + "-" + words : reason);
	}
	int64_t uid_ = 0;
};

const Screen<FriendOperationView> friendOperationViewScreen{"FriendOperationView"};

} // namespace game
