/*
 * Five boxes show the state of the duel kept by the controller: inspiring, the attackers, the
 * rival's segments with their chests, and the daily chest. Inspiring is the one action sent from
 * here; the rest only request and display. Requests change nothing on screen by themselves: the
 * answers arrive as messages, and the open box then reads the controller again. Lists are built
 * from records that cellsOf() hands to a row class. The segment box also stores the last segment
 * seen, to animate the difference next time.
 */
#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/AllianceDuelRead.h"
#include "app/common/read/DuelRead.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/labelDecorations.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/HintDef.h"
#include "app/game/FriendsViews/PlayerInfoView.h"
#include "app/game/allianceDuel/duelWidgets.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/controls/commonScore.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

#include <algorithm>

// The boxes around the rival: inspiring the alliance, who has struck, and what his chests hold.
namespace game {

namespace {

using Member = ActivityAllianceDuelCtrl::Member;
using allianceDuel::data;

class InspireRow : public View {
public:
	using Record = Member;
	explicit InspireRow(Node &on) : View(on) { child<Label>("labMember")->as<LabelOmission>(); }
	void init(const Member &member, int)
	{
		child<Label>("labMember")->setString(member.nickname);
		child<Label>("labTimes")->setString(std::to_string(member.inspireTimes));
		child<Label>("labBuff")->setString(allianceDuel::percentOf(member.inspireValue));
	}
};

// Inspired members strike harder, all of them: some times a day for nothing, then for crystals.
class AllianceDuelInspireView : public touchPanel {
public:
	explicit AllianceDuelInspireView(Node &layout) : touchPanel(layout)
	{
		HintButton::extend(child<Button>("btnFree"), gHintType::ALLIANCE_DUEL_BUFF_FREE);
		child<Button>("btnFree")->setClickCallback([] { inspire(true); });
		child<Button>("btnPay")->setClickCallback([] { inspire(false); }, priceSeen);
		UIUtil::setLayoutResourceTip(child<Button>("btnDesc"), {.title = 141104, .desc = 141105});
	}

private:
	static constexpr double priceSeen = 0.5; // each time costs more: the second of two quick taps doesn't mean the dearer one

	// The order decides which reason is told: first the stage, then the player's own limit, then
	// the alliance's. Paid inspiring has only a personal limit. With a personal free limit of 3, a
	// count of 2 goes on to the alliance's check, while 3 gives 141089 even if the alliance has
	// used up its share too.
	static int refusal(bool isFree) // the text that tells why not; 0: it can be done
	{
		const auto &info = data().getInfo();
		if (!data().isInOpenStage())
			return 141079;
		if (!isFree)
			return info.payInspireTimes >= AllianceDuelRead::config("payInspirePersonalMax").toInt() ? 141091 : 0;
		if (info.freeInspireTimes >= AllianceDuelRead::config("freeInspirePersonalMax").toInt())
			return 141089;
		return info.alliaceFreeInspireTimes >= AllianceDuelRead::config("freeInspireAllianceMax").toInt() ? 141090 : 0;
	}
	// The price depends on how often the player has paid already, so it is read anew at each use.
	// Position 3 of the entry is the amount that canPay() compares and the label shows.
	static Value cost() { return AllianceDuelRead::inspire_next(data().getInfo().payInspireTimes)["inspireCost"].at(1); }
	static bool canPay() { return getResourceOrItemNum(cost()) >= cost().at(3).toWhole(); }
	static void inspire(bool isFree)
	{
		// Buttons are dimmed with setBright() rather than disabled, so a tap on a dimmed one still
		// gets here and is answered with the reason.
		if (int text = refusal(isFree))
			ZadaDShowMsgTip(i18nt(text));
		else if (!isFree && !canPay())
			ZadaDShowInsufficientTips(cost().at(2).toWhole(), cost().at(3).toWhole());
		else
			data().req_allianceDuelInspire(isFree);
	}

	void onShow(bool) override
	{
		// shown_ remembers the bonus that is on the label, which is where the next animation
		// starts.
		shown_ = data().getInfo().inspireValue;
		child<Label>("labDuelInspireBuff")->setString(allianceDuel::percentOf(shown_));
		update();
		data().req_allianceDuelQueryMembers();
	}
	void onRestore() override { data().req_allianceDuelQueryMembers(); }
	void onMessageListener() override
	{
		for (const char *message : {"MESSAGE_ALLIANCE_DUEL_RESP_QUERYTOPATTACKER", "MESSAGE_ALLIANCE_DUEL_RESP_QUERYALLIANCEINFO",
									"MESSAGE_RESOURCE_CHANGE_SYNC"})
			listen(message, [this](const Value &) { update(); });
		listen("MESSAGE_ALLIANCE_DUEL_INSPIREVALUESYNC", [this](const Value &) {
			playInspireShow();
			data().req_allianceDuelQueryMembers(); // somebody else's, too
		});
	}
	void playInspireShow() // the bonus counts to where it is now
	{
		constexpr double seconds = 0.5;
		auto label = child<Label>("labDuelInspireBuff");
		int64_t now = data().getInfo().inspireValue;
		auto roll = ZadaDCreateScoreLabel(label);
		// On the way the value is rounded to whole percents: 1234 gives 1200 and 1250 gives 1300.
		// Only the final value is shown exactly, so a bonus of 1250 ends as +12.5%.
		roll->setFormatHandle([now](int64_t shown) { // whole ones on the way
			return allianceDuel::percentOf(shown == now ? now : (shown + 50) / 100 * 100);
		});
		// exchange() hands over the old bonus as the start and stores the new one in the same
		// step. Going from 1000 to 1250, the label rolls between them while shown_ is already
		// 1250, ready for the next message.
		roll->runScoreAnimation(double(std::exchange(shown_, now)), double(now), seconds);
		ZadaDPlayCreatorAnim(*this,
							 {.layout = "effect_ui_expedition_boost", .addToObj = child("nodeBoost"), .isAutoRemove = true});
	}
	void update()
	{
		const auto &info = data().getInfo();
		setLocalString(
			child<Label>("labFree"),
			i18nt(141059, {{"num", allianceDuel::percentOf(AllianceDuelRead::config("freeInspireEffect").toWhole())}}));
		setLocalString(
			child<Label>("labPay"),
			i18nt(141060, {{"num", allianceDuel::percentOf(
									   AllianceDuelRead::inspire_next(info.payInspireTimes)["inspireEffect"].toWhole())}}));
		child<Sprite>("imgCostIcon")->setSpriteFrame(ResourceHelper::GetResourceImg(ItemInfo::from(cost())), false);
		child<Label>("labCostNum")->setString(cost().at(3).toText());
		// The colour alone tells that the player can't afford it; the button stays bright, since
		// refusal() doesn't look at the price.
		child<Label>("labCostNum")->setColor(canPay() ? Color{255, 255, 255} : Color{255, 120, 110});
		child<Button>("btnFree")->setBright(!refusal(true));
		child<Button>("btnPay")->setBright(!refusal(false));
		// A copy, because the filter and the sort below must not touch the controller's list,
		// which the attackers' box reads as well.
		auto members = data().getMembers();
		std::erase_if(members, [](const Member &one) { return one.inspireTimes == 0; });
		// The strongest bonus comes first; members with equal bonuses keep the order the
		// controller had them in.
		std::stable_sort(members.begin(), members.end(), [](auto &a, auto &b) { return a.inspireValue > b.inspireValue; });
		child("txtNoBuff")->setVisible(members.empty());
		child("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<InspireRow>(child("nodeItemTemplate"), members));
	}
	int64_t shown_ = 0; // the bonus
};
const Screen<AllianceDuelInspireView> inspire{"AllianceDuelInspireView"};

class AttackerRow : public View {
public:
	// The rank isn't part of a Member; show() assigns it after sorting.
	struct Record {
		Member member;
		int rank = 0;
	};
	explicit AttackerRow(Node &on) : View(on)
	{
		child<Label>("labName")->as<LabelOmission>();
		auto button = child<Button>("btnPlayerDetail");
		button->passDrags();
		// uid_ is read at the moment of the tap, so a row that has been filled again opens the
		// player it shows now.
		button->setClickCallback([this] { gUIMgr->showBox<PlayerInfoView>({.uid = uid_}); });
	}
	void init(const Record &record, int)
	{
		const Member &member = record.member;
		uid_ = member.uid;
		UIUtil::updateHeadNode(*child("nodePlayerHead"), toRecord(member));
		child<Label>("labRank")->setString(std::to_string(record.rank));
		// A member without a nickname gets a fixed text in brackets instead of a blank row.
		child<Label>("labName")->setString(member.nickname.empty() ? "[" + i18n(141084) + "]" : member.nickname);
		child<Label>("labToday")->setString(ZadaDConvertNumberWithIndentation(double(member.todayDamage)));
		child<Label>("labTotal")->setString(ZadaDConvertNumberWithIndentation(double(member.totalDamage)));
		child("imgMine")->setVisible(ctrl<PlayerBaseCtr>().isOwn(uid_));
	}

private:
	int64_t uid_ = 0;
};

// Who of the alliance has struck, and how hard.
class AllianceDuelAttackDetailView : public touchPanel {
public:
	explicit AllianceDuelAttackDetailView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &)
	{
		// The stored members are drawn at once, and the request brings newer ones, which show()
		// draws when they arrive.
		show();
		data().req_allianceDuelQueryMembers();
	}

private:
	void onRestore() override { data().req_allianceDuelQueryMembers(); }
	void onMessageListener() override
	{
		listen("MESSAGE_ALLIANCE_DUEL_RESP_QUERYTOPATTACKER", [this](const Value &) { show(); });
		// This message isn't answered with a redraw but with a new request for the members, whose
		// damage is what the list shows.
		listen("MESSAGE_ALLIANCE_DUEL_RESP_QUERYALLIANCEINFO", // others strike meanwhile
			   [](const Value &) { data().req_allianceDuelQueryMembers(); });
	}
	void show()
	{
		auto members = data().getMembers();
		std::erase_if(members, [](const Member &one) { return one.totalDamage == 0; });
		// Sorting has to come before the numbering below, because the rank is simply the place in
		// this order.
		std::stable_sort(members.begin(), members.end(), [](auto &a, auto &b) { return a.totalDamage > b.totalDamage; });
		std::vector<AttackerRow::Record> rows;
		for (const Member &member : members)
			rows.push_back({member, int(rows.size()) + 1});
		child("labNoDamageInfos")->setVisible(rows.empty());
		child("scrollView")->as<commonAutoScrollList>()->updateScrollView(cellsOf<AttackerRow>(child("item"), rows));
	}
};
const Screen<AllianceDuelAttackDetailView> attackers{"AllianceDuelAttackDetailView"};

// A segment of the rival's power, and the chest that it holds.
class PowerRow : public View {
public:
	struct Record {
		int64_t powerIdx = 1;
		bool isLocked = false; // what comes behind the last one isn't known yet
	};
	using View::View;
	void init(const Record &record, int)
	{
		const auto &info = data().getInfo();
		auto segments = DuelRead::rival_get_duelPower(info.duelID);
		// Segments behind the last configured one borrow its values: with 5 configured, segment 7
		// uses index 5. Without any configured segment, index is 0 and the check in the next line
		// keeps the vector from being read.
		auto last = int64_t(segments.size()), index = std::min(record.powerIdx, last);
		int64_t most = last ? segments[size_t(index) - 1] : 0;
		// Segments before the current one are empty, the current one has what is left, later ones
		// are full. If he stands in segment 3 with 40 of 100 left, segment 2 gets 0, 3 gets 40 and
		// 4 gets its whole power.
		int64_t left = record.powerIdx < info.powerIdx ? 0 : record.powerIdx == info.powerIdx ? info.leftPower : most;
		// Taken chests are looked up by the real segment number, not by the limited index, so
		// segments that borrow the same values are still told apart.
		bool isTaken = std::find(info.rewardHaveGetList.begin(), info.rewardHaveGetList.end(), record.powerIdx) !=
					   info.rewardHaveGetList.end();
		child("nodeNow")->setVisible(record.powerIdx == info.powerIdx);
		child("nodeNotFinish")->setOpacity(left ? 255 : 127);
		child<Sprite>("iconPlayerHead")
			->setSpriteFrame(resourceRead::getAvatarHeadL(DuelRead::rival_get_duelAvatar(info.duelID, record.powerIdx)), false);
		auto frames = DuelRead::rival_get_frames(info.duelID);
		if (!frames.head.empty())
			child<Sprite>("iconLookBox")->setSpriteFrame(frames.head, false);
		child("bgProgress")->setVisible(!frames.bar.empty());
		if (!frames.bar.empty())
			child<Sprite>("bgProgress")->setSpriteFrame(frames.bar, false);
		setLocalString(child<Label>("labNum"), i18nt(141061, {{"num", record.powerIdx}}));
		// A segment without power would divide by zero, so its bar is set to 0.
		child<ProgressBar>("progressBar")->setPercent(most ? 100.0 * double(left) / double(most) : 0);
		setLocalString(child<Label>("labProgress"),
					   record.isLocked ? i18nt(141062) : i18nt(140032, {{"num1", left}, {"num2", most}}));
		child("CommonItemView")->setVisible(!record.isLocked);
		child("iconFinish")->setVisible(isTaken);
		const Value rival = DuelRead::rival_getCfg(info.duelID);
		enum { none, shine, glow }; // behind chests that are worth more
		// A taken or locked chest gets no effect. Otherwise the configured number decides: 0 is
		// none, 1 is shine, and other values glow.
		int effect = isTaken || record.isLocked ? int(none) : rival["effectsManual"].at(record.powerIdx).toInt();
		// A row can be filled more than once, and without this the looping effects would pile up.
		child("nodeRewardEfx")->removeAllChildren();
		if (effect != none)
			ZadaDPlayCreatorAnim(*this,
								 {.layout = effect == shine ? "effect_ui_signRecharge_shineWeak" : "effect_ui_trade_itemback",
								  .addToObj = child("nodeRewardEfx"),
								  .loop = true});
		if (Value chest = rival["duelRewardManual"].at(index))
			child("CommonItemView")->as<CommonItemView>()->init(ItemInfo::from(chest));
	}
};

// All segments of the rival. When he has lost some since the player last looked, a mark runs down to where he stands now.
class AllianceDuelPowerChestView : public touchPanel {
public:
	explicit AllianceDuelPowerChestView(Node &layout) : touchPanel(layout) {}

private:
	void onShow(bool) override
	{
		constexpr const char *lastLook = "Game:AllianceDuel:powerIdx-table";
		const auto &info = data().getInfo();
		// The last look must be read before the next call overwrites it, or there would be no
		// difference left to animate.
		Value last = ZadaDConfigGet(lastLook, {.byUID = true});
		ZadaDConfigSet(lastLook,
					   Value::table({{"activityID", info.activityID}, {"duelID", info.duelID}, {"powerIdx", info.powerIdx}}),
					   {.byUID = true});
		// A stored segment means something only within the same activity and the same duel;
		// otherwise the list jumps straight to the current segment.
		bool isSame = last["activityID"] == info.activityID && last["duelID"] == info.duelID;
		// Set before show(), because the rows hide their own mark while the animated one runs. A
		// stored 3 and a current 5 start the run; equal numbers don't.
		isRunning_ = isSame && last["powerIdx"].toWhole() < info.powerIdx;
		show();
		if (isRunning_)
			runDown(int(info.powerIdx));
		else
			list()->jumpIndexToContent(int(info.powerIdx));
	}
	void onMessageListener() override
	{
		listen("MESSAGE_ALLIANCE_DUEL_RESP_QUERYALLIANCEINFO", [this](const Value &) {
			if (!isRunning_) // others strike him meanwhile
				show();
		});
		for (const char *end : {"MESSAGE_DUEL_ACTIVITY_TIMEOVER", "MESSAGE_DUEL_ACTIVITY_CLOSE"})
			listen(end, [this](const Value &message) {
				// The end of some other duel leaves this box open.
				if (message["duelID"] == data().getInfo().duelID)
					closePanel();
			});
	}
	ViewRef<commonAutoScrollList> list() const { return child("scrollView")->as<commonAutoScrollList>(); }
	void show()
	{
		const auto &info = data().getInfo();
		// One row more than is known or reached, and that last one is locked. With 5 configured
		// segments and the rival in 3 there are 6 rows; with the rival in 7 there are 8. With none
		// configured the loop doesn't run at all.
		auto known = int64_t(DuelRead::rival_get_duelPower(info.duelID).size()), count = std::max(known, info.powerIdx) + 1;
		std::vector<PowerRow::Record> rows;
		for (int64_t index = 1; index <= count && known; index++)
			rows.push_back({index, index == count});
		list()->updateScrollView(
			cellsOf<PowerRow>(child("nodeItem"), rows, [this](PowerRow &row, const PowerRow::Record &record, int) {
				// This replaces what init() decides for nodeNow. isRunning_ is read when the row
				// is filled, so filling it again after the run brings the mark back.
				row.child("nodeNow")->setVisible(!isRunning_ && record.powerIdx == data().getInfo().powerIdx);
			}));
	}
	void runDown(int powerIdx)
	{
		constexpr double speed = 860;
		auto scroll = child<ScrollView>("scrollView");
		scroll->setTouchEnabled(false); // a drag would lose the mark
		Size row = child("nodeItem")->getContentSize(), inner = scroll->getInnerContainerSize();
		// The way leads from the top of the content to the middle of the target row: with rows of
		// 100 and segment 5 it is 450, which takes about 0.52 seconds.
		double way = row.height * (powerIdx - 0.5), seconds = way / speed;
		auto mark = make<Sprite>("frame_select_01");
		mark->setContentSize(row);
		// The mark starts half a row above the top edge. Heights count upwards, so running down
		// means a smaller y.
		mark->setPosition(inner.width / 2, inner.height + row.height / 2);
		scroll->addChild(mark, 10, "nodeNowAni");
		// The order matters: isRunning_ is cleared before renderAgain(), so that the row shows its
		// own mark, and only then does the moving one remove itself.
		mark->run(sequence({moveTo(seconds, {inner.width / 2, inner.height - way}), call([this, powerIdx] {
								isRunning_ = false;
								child<ScrollView>("scrollView")->setTouchEnabled(true);
								list()->renderAgain();
								// The row may not be there as a node, in which case the small
								// bounce is left out.
								if (Ref<Node> now = list()->getChildByIndex(powerIdx))
									now->run(sequence({scaleTo(0.24, 1.03), scaleTo(0.1, 1)}));
							}),
							removeSelf()}));
		// With a visible height of 400 and a way of 450, the list waits 400 / 860 seconds, about
		// 0.47, and scrolls during the remaining 0.06. If the way fits into the visible part,
		// nothing of the time remains.
		double first = std::min(way, scroll->getContentSize().height) / speed; // until the mark has reached the lower edge
		scroll->after(first, [this, powerIdx, rest = seconds - first] { list()->scrollIndexToContent(powerIdx, rest, false); });
	}

	bool isRunning_ = false; // the mark
};
const Screen<AllianceDuelPowerChestView> powerChests{"AllianceDuelPowerChestView"};

// What the chest of the day holds, and how full it is.
class AllianceDuelDailyChestView : public touchPanel {
public:
	explicit AllianceDuelDailyChestView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &) { show(); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_ALLIANCE_DUEL_RESP_QUERYALLIANCEINFO", [this] { show(); });
	}
	void show()
	{
		auto progress = data().getCurrentDailyChestProgressInfo();
		bool isTaken = data().getInfo().isActiveReward;
		setLocalString(child<Label>("labDesc"), i18nt(141074, {{"num", progress.require}}));
		child("nodeBox")->setOpacity(isTaken ? 178 : 255);
		child("imgComplete")->setVisible(isTaken);
		// The icon changes as soon as the ratio reaches 1, whether or not the reward has been
		// taken; that is shown by the opacity and imgComplete.
		child<Sprite>("iconBox")->setSpriteFrame(progress.ratio() >= 1 ? "icon_chest_2" : "icon_chest_5");
		// The bar stops at 100, so a ratio of 1.2 just fills it, while the label below shows the
		// numbers without a limit.
		child<ProgressBar>("boxProgressBar")->setPercent(std::min(100.0, 100 * progress.ratio()));
		setLocalString(child<Label>("labMonthlyBox"), i18nt(140032, {{"num1", progress.current}, {"num2", progress.require}}));
		resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(AllianceDuelRead::rival_getCfgByID(
												  data().getCurrentAllianceDuelID())["allianceActiveRewardShow"]),
											  .parent = child("gridRewards")});
	}
};
const Screen<AllianceDuelDailyChestView> dailyChest{"AllianceDuelDailyChestView"};

} // namespace

} // namespace game
