/*
 * Shows a card for each event that is open to the player and for the first purchase, and leads him
 * there on a tap. getCards filters the configured rows through isListed and sorts them, and
 * refresh gives them to the scroll list, where each card fills itself from its row. The view keeps
 * no list of its own: showing it, restoring it or one of the messages it listens to builds the
 * cards anew. A card keeps its row and asks the controllers again for its time text and on a tap,
 * so both go by the state of that moment.
 */
#include "app/common/Cd/LiveText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/offersRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/OfferDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/events/stageTime.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionGroupCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityLimitedTimeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/FirstChargeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/draw/Sprite.h"
#include "server/ServerEnum.h"

#include <algorithm>

namespace game {

namespace {

bool isTasksOfWeek(const Value &row)
{
	return row["Source"] == int(gActivitySource::LIMITED_TIME);
}

bool isClaimedLater(const Activity &event) // its last stage only gives the rewards
{
	// For these types timeText passes the whole activity to stageTimeText instead of working out
	// an end itself.
	constexpr int types[] = {ActivityTypeEnum::LIMITED_TIME, ActivityTypeEnum::CYCLE_TIME, ActivityTypeEnum::TOPIC_MONTH,
							 ActivityTypeEnum::TOPIC_MONTH_BOARD, ActivityTypeEnum::PATH_PROSPER};
	return std::ranges::count(types, event.activityType) > 0;
}

// The first check that applies decides. The first purchase is settled before Source is looked at,
// so its row is listed by the state of its reward alone once the locks are passed. A task row must
// be open and have its data; of the rest, calendar rows stay until their activity ends, and rows
// from another source are left out.
bool isListed(const Value &row)
{
	int id = row["ID"].toInt(), system = row["SysID"].toInt();
	int jumpID = row["jumpID"].toInt(); // 0: to the system itself
	// A 0 in either column means that there is no such lock. With SysID 12 and jumpID 0 the system
	// alone must be unlocked; with both set, both must be.
	if ((system && !ctrl<SystemUnlockCtrl>().isUnlock(system)) || (jumpID && !ctrl<SystemJumpCtrl>().isUnlock(jumpID)))
		return false;
	if (id == gActivityType::FIRSTCHARGE)
		return ctrl<FirstChargeCtrl>().getRewardStatus() != FirstChargeStatusEnum::HAVE_GET_REWARD;
	if (system == SystemDef::SystemID::GROUPPK && !ctrl<competitionGroupCtrl>().canEnter())
		return false;
	if (isTasksOfWeek(row))
		return ctrl<ActivityLimitedTimeCtrl>().isOpen(id) && ctrl<ActivityLimitedTimeCtrl>().hasActivityInfo(id);
	return row["Source"] == activitySourceCalendar && !ctrl<ActivityCenterCtrl>().getActivity(id).isEnd();
}

std::vector<Value> getCards()
{
	std::vector<Value> cards;
	for (const Value &row : activityCenterRead::getCfgs().items())
		if (isListed(row))
			cards.push_back(row);
	// Stable, so that rows with the same Order stay as the table has them and don't swap places
	// between two refreshes: Orders 2, 1, 2 become 1 and then both 2s in their former order.
	std::stable_sort(cards.begin(), cards.end(),
					 [](auto &one, auto &other) { return one["Order"].toInt() < other["Order"].toInt(); });
	return cards;
}

// A further kind of event needs its hint in this list if its dot is to count for the center.
const HintSum center{gOfferHint::ACTIVITY_CENTER, [] {
						 return std::vector<int>{gHintType::FIRSTCHARGE, gOfferHint::LIMITED_TIME, gOfferHint::CYCLE_TIME,
												 gOfferHint::THEMED_MONTH};
					 }};

// The card of an event or offer: its picture, how long it is still there, and a dot. All of it leads there.
class ActivityCenterItem : public View {
public:
	using Record = Value;
	explicit ActivityCenterItem(Node &card) : View(card)
	{
		auto button = child<Button>("btnActivity");
		// Must come before init(), which takes the HintButton from this node to give it the row's
		// function type.
		HintButton::extend(button, 0);
		// The button answers for the card's whole area, so drags have to get through it for the
		// list to scroll.
		button->passDrags();
		button->setClickCallback([this] { enter(); });
		ZadaDChangeTextToHtml(child<Label>("labelTime"));
	}
	void init(const Value &row, int)
	{
		row_ = row;
		// Without a position in the row, the node stays where it is.
		place("bgName", row["titlePos"]);
		place("nodeTime", row["TimePos"]);
		// Picture and written name exclude each other. The text is set in both cases, but is
		// hidden when there is a picture.
		bool hasPicture = bool(row["imgTitle"]);
		child("imgName")->setVisible(hasPicture);
		child("txtName")->setVisible(!hasPicture);
		if (hasPicture)
			setLocalSpriteFrame(child<Sprite>("imgName"), i18nt(row["imgTitle"]), false);
		setLocalString(child<Label>("txtName"), i18nt(row["NameID"]));
		child<Sprite>("imgActivity")->setSpriteFrame(resourceRead::getSceneRes(row["PicID"].toWhole()), false);
		HintButton &dot = *child("btnActivity")->as<HintButton>();
		dot.setFunctionType(row["functionType"].toInt());
		// Only rows of the limited-time source pass their ID as a condition; others get an empty
		// one. Type and condition both have to be set before forceUpdate, or the dot would be
		// worked out from the old ones.
		dot.setHintConditionParam(isTasksOfWeek(row) ? row["ID"] : Value());
		dot.forceUpdate();
		// While the event settles, this text goes before the row's own description. With neither,
		// the label is left alone.
		if (isTasksOfWeek(row) && event().isOpen(ActivityLimitedTimeCtrl::SETTLE))
			setLocalString(child<Label>("labDesc"), i18nt(723134));
		else if (row["describe"])
			setLocalString(child<Label>("labDesc"), i18nt(row["describe"]));
		child("iconTime")->setVisible(row["ID"] != int(gActivityType::FIRSTCHARGE));
		// The function reads row_ and the controllers each time it is called, so the text can pass
		// from one stage to the next without another init().
		child<Label>("labelTime")->as<LiveText>()->show([this] { return timeText(); });
	}
	void setScroll(const Ref<ScrollView> &list) { child<Button>("btnActivity")->setCheckScroll(list); }

private:
	Activity event() const { return ctrl<ActivityCenterCtrl>().getActivity(row_["ID"].toInt()); }
	void place(const char *name, const Value &at)
	{
		if (at)
			child(name)->setPosition(at["x"].toReal(), at["y"].toReal());
	}
	// Goes from the special cases to the plain one: a fixed text for the first purchase, the
	// activity's own stage text if it has ended, pays out later or is merely announced, a closing
	// word if it is fought out, and else the time left until the end worked out below.
	Value timeText() const
	{
		if (row_["ID"] == int(gActivityType::FIRSTCHARGE))
			return i18nt_rich_html(723111);
		Activity on = ctrl<ActivityCenterCtrl>().getTimed(row_["ID"].toInt());
		if (on.isEnd() || isClaimedLater(on) || getBeginOfAnnounced(on))
			return stageTimeText(on);
		bool isGroups = on.activityType == ActivityTypeEnum::GROUP_PK;
		int stage = on.getStageCurrent(), open = isGroups ? int(gActivityGroupState::FIGHT) : ActivityLimitedTimeCtrl::OPEN;
		if (isFoughtOut(on))
			return i18nt("offers_over");
		// For groups the end is the start of the stage after FIGHT, or the end of the whole event
		// if that stage has no time. For others it depends on the stage: if the open stage lasts
		// until 100 and the event until 150, the card counts to 100 while it is open and to 150 in
		// another stage.
		int64_t end = isGroups ? on.getTimestamp(open + 1).value_or(on.getEndTimestamp()) // groups are made in the stages before
					  : stage == open ? on.getNextTimestamp()
									  : on.getEndTimestamp();
		return stageTimeText(ActivityLimitedTimeCtrl::OPEN, end);
	}
	void enter()
	{
		// Logged before the checks, so a tap that leads nowhere is counted too.
		gSDKMgr->logEvent(ZVKLogEventEnum::Click::ActivityDesc, Value::list({row_["ID"]}));
		// A card may outlast its event until the next refresh, so the end is checked again here.
		// The first purchase is exempt, as in isListed, where its reward decides. A jumpID goes
		// before the system; 0 falls through to SysID.
		if (row_["ID"] != int(gActivityType::FIRSTCHARGE) && event().isEnd())
			ZadaDShowMsgTip(i18nt("offers_over"));
		else if (int jumpID = row_["jumpID"].toInt())
			ctrl<SystemJumpCtrl>().JumpTo(jumpID, Value::table({{"activityID", row_["ID"]}}));
		else
			ctrl<SystemJumpCtrl>().enterSystem(row_["SysID"].toInt());
	}
	Value row_;
};

} // namespace

// What goes on at the moment: a card for each event that the player can enter, and for the first purchase until it has been
// rewarded.
class ActivityCenterView : public topBarPanel {
public:
	explicit ActivityCenterView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(100632));
		setTopBarResType({ResourceIDEnum::CRYSTAL});
	}

private:
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_ACTIVITY_INVADE_SYNC", "MESSAGE_NEWBIE_TIMEOUT", "MESSAGE_FIRSTCHARGE_REDNTC",
									"MESSAGE_LIMITED_DATA_UPDATE", "MESSAGE_ACTIVITY_CENTER_SYNC"})
			listen(changed, [this] { refresh(); });
	}
	void onShow(bool) override { refresh(); }
	void onRestore() override { refresh(); }
	void refresh()
	{
		std::vector<Value> cards = getCards();
		child("nodeNoEvent")->setVisible(cards.empty());
		auto list = child<ScrollView>("scrollView");
		// Each card is told which list it lies in, so that its button can tell a tap from a
		// scroll.
		list->as<commonAutoScrollList>()->updateScrollView(
			cellsOf<ActivityCenterItem>(child("nodeItem"), cards,
										[list](ActivityCenterItem &card, const Value &, int) { card.setScroll(list); }),
			{.paddingTop = 10,
			 .appearType = commonAutoScrollList::AppearAniType::FadeAppear,
			 .moveTime = 0.1,
			 .moveDelayTime = 0.05,
			 .appearDelayTime = 0.005,
			 .appearShiftScale = 0.5});
	}
};

const Screen<ActivityCenterView> activityCenterViewScreen{"ActivityCenterView"};

} // namespace game
