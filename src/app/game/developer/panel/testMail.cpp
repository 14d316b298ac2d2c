/*
 * Builds one of four mail commands from a shared set of input fields and sends it to the game
 * server as a "cheat" request. The table kinds says which fields a command needs: switchView()
 * shows those, and sendLogic() reads them by way of isAsked(), so form and message follow the same
 * table. Two side lists help with the typing: mail types from MailCtrl, and items from an embedded
 * testItemAdd, whose pick waits in picked_ until addReward() appends it to the reward text.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/errorCodeRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/panel/testItemAdd.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/MailCtrl.h"
#include "engine/base/Random.h"
#include "engine/base/TableText.h"
#include "engine/files/Json.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

#include <algorithm>

// Writes mail to players, with things in it, and takes it back.
namespace game::developer {

namespace {

// A command and the form it needs. The place in kinds ties it to its button, index 0 to btnKind1,
// so a new entry also needs a button in the layout.
struct Kind {
	const char *cmd;
	std::vector<const char *> fields; // those that it asks for
};
const Kind kinds[] = {{"testCreateSysMail", {"editBoxUid", "editBoxMailtype", "editBoxParam", "editBoxReward"}},
					  {"testCreateGMPlayerMail", {"editBoxUid", "editBoxGmid", "editBoxReward", "editBoxExpire"}},
					  {"testCreateGMGroupMail", {"editBoxUid", "editBoxGmid", "editBoxReward", "editBoxExpire"}},
					  {"testDelMailData", {"editBoxUid", "editBoxGmid", "editBoxMailid"}}};

// node names a layout node that has children labName, labPrompt and editBox of its own. The same
// string is what kinds lists and what typed() and isAsked() take.
struct Field {
	const char *node, *title, *prompt;
};
constexpr Field fields[] = {{"editBoxUid", "玩家id：", "后5位，多个用逗号隔开\n不填默认自己"},
							{"editBoxMailtype", "邮件类型：", ""},
							{"editBoxParam", "附加参数：", ""},
							{"editBoxGmid", "后台id：", "只填数字部分"},
							{"editBoxReward", "奖励：", ""},
							{"editBoxExpire", "过期时间：", "倒计时，单位秒。\n不填则随机"},
							{"editBoxMailid", "邮件id：", "服务端的唯一id\n只填数字部分"}};

// Only spaces count as blank, besides the empty text; a tab or a line break doesn't.
bool isBlank(const std::string &text)
{
	return text.find_first_not_of(' ') == text.npos;
}

// A list that may have been typed without the braces around it; nothing when it is none.
Value listIn(const std::string &typed, const char *braces, std::string &problem)
{
	// Only the start of the text is compared with braces. For "{", the text 12345,67890 becomes
	// {12345,67890}, while {12345} stays. For "{{", a single {type=1,id=2} still gets the outer
	// pair that makes it a list of one.
	std::string text = isBlank(typed) ? "{}" : typed.starts_with(braces) ? typed : "{" + typed + "}";
	return readArguments(text, &problem);
}

class mailTypeRow : public View {
public:
	using Record = Value;
	explicit mailTypeRow(Node &row) : View(row) { child<Button>("btnTouch")->passDrags(); }
	void init(const Value &kind, int)
	{
		child<Label>("labId")->setString(kind["mailType"].toText());
		setLocalString(child<Label>("labName"), i18nt(kind["mailTitle"]));
	}
};

class testMail : public testPanel {
public:
	explicit testMail(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		setHaveTextField(true);
		for (const Field &field : fields) {
			part<Label>(field.node, "labName")->setString(field.title);
			part<Label>(field.node, "labPrompt")->setString(field.prompt);
		}
		part<Button>("editBoxMailtype", "btnFind")->setClickCallback([this] {
			child("nodeMailType")->setVisible(true);
			child<ScrollView>("scrollMailType")->as<commonAutoScrollList>()->_jumpIndexToTop();
		});
		part<Button>("editBoxReward", "btnFind")->setClickCallback([this] { findReward(); });
		for (size_t kind = 0; kind < std::size(kinds); kind++)
			on(("btnKind" + std::to_string(kind + 1)).c_str(), [this, kind] { switchView(kind); });
		on("btnSend", [this] { sendLogic(); });
		on("btnOK", [this] { addReward(); });
		fillMailTypes();
		request("reqMailNum", {}, [this](const Value &content, int) {
			child<Label>("labMailMaxNum")->setString("当前玩家最大邮件缓存数：" + std::to_string(content["num"].toWhole()));
		});
		// isAsked() and sendLogic() read *kind_ without a check, so a kind has to be chosen before
		// the constructor ends. kind_ is still empty here and equals no index, so switchView()
		// doesn't return early.
		switchView(0);
	}

private:
	// The fields use the same child names, so the search has to start inside the field's own node.
	template <class T> Ref<T> part(const char *field, const char *name) const { return childOf<T>(*child(field), name); }
	std::string typed(const char *field) const { return part<EditBox>(field, "editBox")->getString(); }
	// Without a game server the message is dropped and answered is not called.
	void request(const char *name, const Value &message, std::function<void(const Value &content, int code)> answered)
	{
		if (gGameServer)
			gGameServer->request(*this, name, message, std::move(answered));
	}

	// Choosing the kind that is already shown keeps what was typed. Changing to another empties
	// the fields it shows; hidden ones keep their text, which sendLogic() doesn't read.
	void switchView(size_t kind)
	{
		if (kind_ == kind)
			return;
		kind_ = kind;
		for (size_t i = 0; i < std::size(kinds); i++)
			child("btnKind" + std::to_string(i + 1))->setOpacity(i == kind ? 255 : 100);
		for (const Field &field : fields) {
			bool isShown = isAsked(field.node);
			child(field.node)->setVisible(isShown);
			if (isShown)
				part<EditBox>(field.node, "editBox")->setString("");
		}
		// Has to come after the loop, which has just emptied this field.
		part<EditBox>("editBoxUid", "editBox")->setString(ctrl<PlayerBaseCtr>().getPlayerID());
		child<Label>("labCMD")->setString("Cmd：\nArgs：");
	}
	bool isAsked(const char *field) const
	{
		// string_view makes this a comparison of the letters; two plain pointers would be compared
		// by address.
		return std::ranges::any_of(kinds[*kind_].fields, [&](const char *one) { return std::string_view(one) == field; });
	}

	void fillMailTypes()
	{
		auto rows = MailCtrl::getAllMailConfigRead();
		// Compared as numbers, so that 9 comes before 10, which the order of texts would turn
		// around.
		std::sort(rows.begin(), rows.end(), [](auto &a, auto &b) { return a["mailType"].toInt() < b["mailType"].toInt(); });
		child<ScrollView>("scrollMailType")
			->as<commonAutoScrollList>()
			->updateScrollView(
				cellsOf<mailTypeRow>(child("itemMailType"), std::move(rows), [this](mailTypeRow &cell, const Value &kind, int) {
					cell.child<Button>("btnTouch")->setClickCallback([this, type = kind["mailType"].toText()] {
						child("nodeMailType")->setVisible(false);
						part<EditBox>("editBoxMailtype", "editBox")->setString(type);
					});
				}));
	}

	// --- what is in it

	void findReward()
	{
		// picker_ also marks that the list is open, so a second tap on btnFind doesn't add another
		// one.
		if (picker_)
			return;
		picker_ = gUIMgr->create("testItemAdd");
		if (!picker_)
			return;
		child("nodeItem")->addChild(Ref<Node>(&picker_->node));
		// The cast is right only as long as the name given to create() stands for testItemAdd.
		auto &list = static_cast<testItemAdd &>(*picker_);
		list.init();
		// The list sits inside this panel, so going back means taking its node out and clearing
		// picker_, without which findReward() would refuse to open it again.
		list.child<Button>("btnBack")->setClickCallback([this] { closePicker(); });
		// A pick only opens the box for the count. The reward text stays unchanged until
		// addReward() runs.
		list.setAddItemFun([this](const ItemInfo &item) {
			closePicker();
			picked_ = item;
			child<EditBox>("editBoxPropNum")->setString("1");
			child("nodeItemNum")->setVisible(true);
		});
	}
	void closePicker()
	{
		// The node is reached through picker_, so it leaves its parent before the pointer is
		// cleared.
		picker_->node.removeFromParent();
		picker_ = nullptr;
	}
	// Input that is no number leaves the count box open for another try.
	void addReward()
	{
		auto count = numberIn<int64_t>(child<EditBox>("editBoxPropNum")->getString());
		if (!count)
			return ZadaDShowMsgTip("无效的输入");
		child("nodeItemNum")->setVisible(false);
		auto box = part<EditBox>("editBoxReward", "editBox");
		std::string all = box->getString();
		// The comma goes only between entries: an empty field, or one that already ends with a
		// comma, gets none.
		if (!all.empty() && !all.ends_with(","))
			all += ",";
		// A minus sign is dropped: type 1, id 7 and a typed -5 append {type=1,id=7,count=5}. The
		// outer braces are left to listIn() when the mail is sent.
		box->setString(all + "{type=" + std::to_string(picked_.type) + ",id=" + std::to_string(picked_.id) +
					   ",count=" + std::to_string(std::abs(*count)) + "}");
	}

	// --- sending

	void sendLogic()
	{
		// problem is shared by the listIn() calls below and looked at once, after args is
		// complete.
		std::string problem, own = ctrl<PlayerBaseCtr>().getPlayerID();
		// A field is required only if the chosen kind asks for it. The return leaves the whole
		// method at the first blank one, so one message shows at a time.
		for (auto [field, toast] :
			 {std::pair("editBoxMailtype", "无效的邮件类型"), {"editBoxGmid", "无效的后台id"}, {"editBoxMailid", "无效的邮件id"}})
			if (isAsked(field) && isBlank(typed(field)))
				return ZadaDShowMsgTip(toast);
		Value args = Value::table();
		// A blank field means oneself, by the last five characters of the own id: 1000012345 gives
		// 12345. An id shorter than five is taken whole, which the min() sees to.
		args.set("uids", listIn(isBlank(typed("editBoxUid")) ? own.substr(own.size() - std::min<size_t>(own.size(), 5))
															 : typed("editBoxUid"),
								"{", problem));
		if (isAsked("editBoxMailtype"))
			args.set("mailtype", typed("editBoxMailtype"));
		if (isAsked("editBoxParam"))
			args.set("param", listIn(typed("editBoxParam"), "{", problem));
		// The prompt asks for the digits alone, and the prefix is added here: 12 is sent as GM12.
		if (isAsked("editBoxGmid"))
			args.set("gmid", "GM" + typed("editBoxGmid"));
		if (isAsked("editBoxReward"))
			args.set("reward", listIn(typed("editBoxReward"), "{{", problem));
		// A blank field gets a random time. Typed text is turned into a whole number first, so the
		// command carries a number and not a string.
		if (isAsked("editBoxExpire"))
			args.set("expire", isBlank(typed("editBoxExpire")) ? Value(randomWhole(1, 999999))
															   : Value(Value(typed("editBoxExpire")).toWhole()));
		if (isAsked("editBoxMailid"))
			args.set("mailID", "mail_data_" + typed("editBoxMailid"));
		if (!problem.empty())
			return ZadaDShowMsgTip("args: " + problem);
		// The arguments travel as JSON text inside the message, and the label shows that same text
		// before the request goes out.
		std::string cmd = kinds[*kind_].cmd, text = Json::encode(args);
		child<Label>("labCMD")->setString("Cmd：" + cmd + "\nArgs：" + text);
		request("cheat", Value::table({{"cmd", cmd}, {"args", text}}), [](const Value &, int code) {
			ZadaDShowMsgTip((code ? errorCodeRead::getTip(code, true) : i18n(190042)) + "!!!");
		});
	}

	std::optional<size_t> kind_;
	UIMgr::ViewPtr picker_;
	// Only type and id are used from it; the count comes from editBoxPropNum.
	ItemInfo picked_;
};

const Screen<testMail> testMailScreen{"testMail"};

} // namespace

} // namespace game::developer
