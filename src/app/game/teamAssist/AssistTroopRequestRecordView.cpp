/*
 * Holds both sides of asking for teams: a form that puts a request together and a list of the
 * requests already made. The tab bar calls choose(), which shows one half and then refills the
 * list. The form is made of assistChoices rows, each with a set of ticked values and a rule for
 * taps; confirm() reads these sets and passes the request to the choice of conversation. Messages
 * about requests and teams refill the list, and a red dot on its tab counts what is new.
 */
#include "app/common/developer.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/TeamAssistRead.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/shieldedWordsRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/friends/AssistPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/teamAssist/assistWidgets.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/EditBox.h"

#include <algorithm>

namespace game {

namespace {

constexpr int newTeams = 14101; // a red dot: somebody has suggested something

// The number comes from the controller, and the messages named here are those after which it may
// have changed.
const Hint suggested{newTeams,
					 [](const Value &) { return ctrl<AssistPartyCtrl>().getNewNum(); },
					 {"MESSAGE_TEAMASSIST_LIST_SYNC", "MESSAGE_TEAMASSIST_LIST_UPDATE_SYNC", "MESSAGE_TEAMASSIST_TEAMINFO"}};

// A row of values of which one or some are ticked. Its "layoutItems" has an entry, which is copied for the others.
class assistChoices : public View {
public:
	using View::View;
	using Fill = std::function<void(Node &entry, int value)>;
	// To be called once for a row: entries are added to those already there, and the first one is
	// used as the pattern.
	void init(const Value &title, const std::vector<int> &values, std::set<int> chosen, const Fill &fill,
			  std::function<bool(int value)> tapped)
	{
		setLocalString(child<Label>("labelTitle"), title);
		Ref<Node> items = child("layoutItems"), first = items->getChildren().front();
		for (size_t i = 0; i < values.size(); i++) {
			// For the values 4, 2, 7 the existing entry takes 4, and two clones of it take 2 and
			// 7. Each is filled after it is cloned, so a clone that is made from the first carries
			// its look until then.
			Ref<Node> entry = i ? first->clone() : first;
			if (i)
				items->addChild(entry);
			fill(*entry, values[i]);
			// The rule in tapped changes the set itself and answers whether it did; the marks are
			// redrawn only on true.
			entry->find<Button>("btnTouch")->setClickCallback([this, value = values[i], tapped] {
				if (tapped(value))
					updateMarks();
			});
			entries_.emplace_back(values[i], entry);
		}
		chosen_ = std::move(chosen);
		updateMarks();
	}
	// Given out by reference, since the rules for taps change the set in place.
	std::set<int> &chosen() { return chosen_; }

private:
	void updateMarks()
	{
		for (auto &[value, entry] : entries_)
			entry->find("checkmark")->setVisible(chosen_.contains(value));
	}
	std::vector<std::pair<int, Ref<Node>>> entries_;
	std::set<int> chosen_;
};

// What the player would like to have: for which fights, which heroes may go, and a word to it.
class assistRequestPartyView : public View {
public:
	explicit assistRequestPartyView(Node &on) : View(on)
	{
		assist::limitMessage(*edit_, child<Label>("nodeMessageLimit"));
		child<Button>("btnConfirm")->setClickCallback([this] { confirm(); });

		// A rule for rows with one choice: the tapped value replaces the whole set. So the set
		// keeps exactly one value, which confirm() relies on when it takes the first.
		auto single = [](assistChoices &row) {
			return [&row](int value) {
				row.chosen() = {value};
				return true;
			};
		};
		environment_->init(
			i18nt(930004), TeamAssistRead::getEnvironment(), {1},
			[](Node &entry, int type) {
				Value row = TeamAssistRead::getTypeCfg(type);
				setLocalString(entry.find<Label>("labelToggle"), i18nt(row["name"]));
				entry.find<Sprite>("bg_Assistance_01")->setSpriteFrame(row["recordTitleBg"].toText(), false);
			},
			single(*environment_));
		star_->init(
			i18nt(930008), TeamAssistRead::getStar(), {5},
			[](Node &entry, int star) {
				constexpr const char *icons[] = {"icon_public_stars_big.png", "bg_Assistance_11.png", "bg_Assistance_12.png",
												 "bg_Assistance_13.png", "bg_Assistance_14.png"};
				// Stars count from 1 and pictures from 0: star 5 takes the last of the five.
				// Values outside 1 to 5 are drawn as the nearest end.
				entry.find<Sprite>("iconItem")->setSpriteFrame(icons[std::clamp(star, 1, 5) - 1], false);
			},
			single(*star_));
		camp_->init(
			i18nt(930014), {1, 2, 3, 4, 5}, {1, 2, 3, 4, 5},
			[](Node &entry, int camp) { entry.find<Sprite>("iconItem")->setSpriteFrame(gemRead::get_iconCamp(camp), false); },
			[this](int camp) {
				auto &chosen = camp_->chosen();
				// The last camp can't be taken off. From {1, 2} a tap on 2 leaves {1}; another tap
				// on 1 only brings the message, and the marks stay.
				if (chosen == std::set{camp}) { // somebody must go
					ZadaDShowMsgTip(i18nt(930059));
					return false;
				}
				// erase() gives 0 if the camp wasn't ticked, and then it is added, so one tap
				// serves for both directions.
				if (!chosen.erase(camp))
					chosen.insert(camp);
				return true;
			});
	}
	void setCheat(bool isCheat) { isCheat_ = isCheat; }

private:
	void confirm()
	{
		// A shielded word ends it here, before a request is made, and the message names the word
		// so that it can be changed.
		if (std::string word = shieldedWordsRead::findShieldedWord(edit_->getString()); !word.empty())
			return ZadaDShowMsgTip(i18nt(930068, {{"word", word}}));
		Value camps = Value::list();
		// The set is sorted, so the camps are sent in rising order however they were tapped.
		for (int camp : camp_->chosen())
			camps.push(camp);
		Value request = Value::table({{"teamType", *environment_->chosen().begin()},
									  {"star", *star_->chosen().begin()},
									  {"faction", camps},
									  {"desc", edit_->getString()},
									  {"playerID", ctrl<PlayerBaseCtr>().getPlayerID()},
									  {"player_name", ctrl<PlayerBaseCtr>().getPlayerName()}});
		// Normally the request still lacks its conversation, which the next view adds. With
		// isCheat_ a fixed one is filled in and the request goes out directly.
		if (!isCheat_) {
			gUIMgr->showBox("AssistTroopRequestChannelView", request);
			return;
		}
		request.set("conversationType", 1);
		request.set("targetId", "zh-CN");
		ctrl<AssistPartyCtrl>().requestAddTeamAssist(request);
	}

	Ref<EditBox> edit_ = child<EditBox>("editboxNewName");
	// The fields are set before the constructor's body runs, so it can already use all three rows
	// there.
	assistChoices *environment_ = child("nodeEnvironment")->as<assistChoices>(), *star_ = child("nodeStar")->as<assistChoices>(),
				  *camp_ = child("nodeCamp")->as<assistChoices>();
	bool isCheat_ = false;
};

// What the player has asked for, and how many teams have come.
class assistRecordItem : public View {
public:
	using Record = AssistPartyCtrl::Request;
	explicit assistRecordItem(Node &row) : View(row)
	{
		child<Button>("btnRecord")->setSwallowTouches(false);
		// The callback reads request_ at the tap, so a reused row opens the request that it shows
		// now.
		child<Button>("btnRecord")->setClickCallback([this] {
			gUIMgr->showBox("AssistTroopRecordListView",
							Value::table({{"assistID", request_.assistID}, {"teamType", request_.teamType}}));
		});
	}
	void init(const Record &request, int)
	{
		request_ = request;
		Value kind = TeamAssistRead::getTypeCfg(request.teamType);
		child<Sprite>("bgRecord")->setSpriteFrame(kind["recordBg"].toText(), false);
		child<Sprite>("iconType")->setSpriteFrame(kind["icon"].at(1).toText(), false);
		// The second value of "icon" is a size in percent: 80 gives a scale of 0.8, and without a
		// value it stays at 1.
		child("iconType")->setScale(kind["icon"].at(2).toReal(100) / 100);
		child<Sprite>("bgType")->setSpriteFrame(kind["recordTitleBg"].toText(), false);
		setLocalString(child<Label>("labType"), i18nt(kind["name"]));
		// Cleared first, because the fitting below is skipped for an empty text and a reused row
		// would keep the old one.
		child<Label>("labMessage")->setString("");
		if (!request.desc.empty())
			ZadaDConvertOmissionTextHeight(*child<Label>("labMessage"), 66, request.desc, 0);
		setLocalString(child<Label>("labReply"), i18nt(930043, {{"num", request.replyNum}}));
		if (developer::showCheatLabel())
			developer::showLabel(node, request.assistID, {0, 50});
		child<Label>("labTime")->setString(request.ts > 0 ? ZadaDConvertFormatTime(request.ts) : "");
	}

private:
	Record request_;
};

} // namespace

// Help with teams: one tab asks for it, the other has what was asked for.
class AssistTroopRequestRecordView : public touchPanel {
public:
	struct Args {
		int toPageType = 1; // a ViewType
		bool isCheat = false;
		static Args from(const Value &data) { return {data["toPageType"].toInt(Party), data["isCheat"].toBool()}; }
	};
	explicit AssistTroopRequestRecordView(Node &layout) : touchPanel(layout)
	{
		setHaveTextField(true);
		bar_->initTagData({.tagList = {{Party, i18nt(930018)}, {Record, i18nt(930019), newTeams}},
						   .tagCallBack = [this](const Value &tag) { choose(tag.toInt()); },
						   .iconWidth = 200,
						   .isAdaptWidth = false,
						   .padding = 3,
						   .isCenter = true});
	}
	void onInit(const Args &args)
	{
		// The form must know this before the player can confirm, so it is set ahead of the choice
		// of tab.
		child("nodeRequest")->as<assistRequestPartyView>()->setCheat(args.isCheat);
		bar_->changeCurrentTag(args.toPageType);
	}

private:
	// The numbers are the tags of the bar and also what "toPageType" holds.
	enum ViewType { Party = 1, Record };
	void onMessageListener() override
	{
		for (const char *changed :
			 {"MESSAGE_TEAMASSIST_LIST_SYNC", "MESSAGE_TEAMASSIST_LIST_UPDATE_SYNC", "MESSAGE_TEAMASSIST_TEAM_ADD"})
			listen(changed, [this] { showRecords(); });
	}
	void onRestore() override { showRecords(); }
	void choose(int tag)
	{
		// The halves must be switched before showRecords(), which looks at their visibility to
		// decide what counts as seen.
		child("nodeRequest")->setVisible(tag == Party);
		child("nodeRecord")->setVisible(tag == Record);
		setLocalString(child<Label>("labTitle"), i18nt(tag == Party ? 930018 : 930019));
		showRecords();
	}
	void showRecords() // the newest first
	{
		// Only an open list marks teams as seen. Messages that arrive while the form is shown
		// refill the list but leave the red dot alone.
		if (child("nodeRecord")->isVisible())
			ctrl<AssistPartyCtrl>().setAllSeen();
		auto requests = ctrl<AssistPartyCtrl>().getAssistList();
		// Times 100, 300, 200 become 300, 200, 100, and requests of the same time keep the order
		// in which the controller gave them.
		std::stable_sort(requests.begin(), requests.end(), [](auto &a, auto &b) { return a.ts > b.ts; });
		child("labNoRecord")->setVisible(requests.empty());
		auto scroll = child<ScrollView>("scrollRecord");
		scroll->as<commonAutoScrollList>()->updateScrollView(
			cellsOf<assistRecordItem>(child("nodeRecordItem"), requests, [scroll](assistRecordItem &row, const auto &, int) {
				// The row's button lets touches through, and with the list known to it a drag can
				// be told from a tap.
				row.child<Button>("btnRecord")->setCheckScroll(scroll);
			}));
	}

	ViewRef<commonTagNode> bar_ = child("nodeTag")->as<commonTagNode>();
};

const Screen<AssistTroopRequestRecordView> assistTroopRequestRecordViewScreen{"AssistTroopRequestRecordView"};

} // namespace game
