/*
 * Shows the matter that waits for the lord's answer and sends his decision to ReportCtrl, which
 * holds the state. The constructor wires the buttons once; refresh then reads everything anew from
 * the controller when the screen opens, when it is restored and after each of the messages listed.
 * The view itself remembers just the id of the matter last shown, to tell a new visitor from the
 * old one. A tap sends a request or opens something else, and the display follows with the next
 * message. Once a matter is over and audiences are left, the screen in front asks for the next one
 * by itself.
 */
#include "app/common/Cd/CdMgr.h"
#include "app/common/Cd/LiveText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/read/reportRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/constdef/CdDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/controls/goalBar.h"
#include "app/game/commonView/figures/HouseMinister.h"
#include "app/game/commonView/items/CommonItemUseView.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ReportCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/government/AffairCard.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "server/ResourceEnum.h"

namespace game {

// The throne hall: somebody stands before the lord and tells his trouble, and below him lie two answers. While nobody stands
// there the lord may ask the next one in.
class GovernmentMainView : public topBarPanel {
public:
	explicit GovernmentMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, 100607);
		setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::FEAT, ResourceIDEnum::CRYSTAL});
		setTopBarDetail(introduceDef::SystemIntroduceType::CONGRESS);
		child<Button>("btnNext")->setClickCallback([] { ctrl<ReportCtrl>().reqNext(); });
		child<Button>("btnMinister")->setClickCallback([] { ctrl<ReportCtrl>().reqMinister(); });
		child<Button>("btnWardrobe")->setClickCallback([] { ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::DRESS); });
		child<Button>("btnAdd")->setClickCallback([this] { summon(); });
		HintButton::extend(child<Button>("btnAdd"), gHintType::GOVERNMENT_BTNADD);
		HintButton::extend(child<Button>("btnWise"), gHintType::GOVERNMENT_WISE);
		child<Button>("btnWise")->setClickCallback(
			[this] { UIUtil::showDesListTip({i18nt("affair_wise_about")}, *child("btnWise")); });
		for (auto [choice, button] : answers)
			child<Button>(button)->setClickCallback([this, choice = choice] { decide(choice); });
		child<Button>("btnChoiceB")->as<Pays>();
		visitor->setIsFadeInShowAvatar(true, 0.3);
		visitor->enabledClickAnim(true);
		child("nodeVisitor")->addChild(visitor->getNode());
		child("nodeTalk")->addChild(&talk->node);
		minister->init(SystemDef::SystemID::CONGRESS);
		// Reads the countdown at each call, so both live labels can ask again and again. A text
		// captured here would stand still.
		auto untilNext = [] { return ZadaDGetRemainTimeString(gCdMgr->getSTACdTime(CdDef::REPORT)); };
		child<Label>("labTime")->as<LiveText>()->show([untilNext] { return Value(untilNext()); });
		child<Label>("labNobody")->as<LiveText>()->show([untilNext] { return i18nt("affair_nobody", {{"time", untilNext()}}); });
	}
	void onInit() { refresh(); }

private:
	void onMessageListener() override
	{
		// Resource changes belong here because the answers colour their prices by what the player
		// owns.
		for (const char *changed :
			 {"MSSSAGE_SERVER_REPORT_TIMESCHANGE", "MESSAGE_HERO_OCCUPATION_DISPATCHHERO", "MESSAGE_HERO_OCCUPATION_UNDISPATCH",
			  "MESSAGE_LEVEL_EXP_UPDATE", "MESSAGE_RESOURCE_CHANGE_SYNC"})
			listen(changed, [this] { refresh(); });
		listen("MSSSAGE_SERVER_REPORT_EVENTOVER", [this] {
			auto &reports = ctrl<ReportCtrl>();
			// A covered screen asks for nobody, nor does one with a matter still waiting or no
			// audiences left.
			if (isFront() && !reports.waitingReport() && reports.getTimes() > 0)
				reports.reqNext();
		});
	}
	void onRestore() override { refresh(); }

	void refresh();
	void refreshVisitor();
	void decide(int choice);
	void summon();

	// Ties each choice to its button. The constructor and refreshVisitor both walk this table, so
	// the choice that a tap sends is the one the button shows.
	static constexpr std::pair<int, const char *> answers[] = {{gReportChoiceType::choiceA, "btnChoiceA"},
															   {gReportChoiceType::choiceB, "btnChoiceB"}};
	// These members are ready before the constructor's body runs, which puts the visitor and the
	// talk into the layout and sets up the minister.
	ViewRef<gameUnitBaseView> visitor = gameUnitViewsUtils::createAvatarPalaceView();
	ViewRef<CommonTalk> talk = CommonTalk::create();
	HouseMinister *minister = child("nodeMinister")->as<HouseMinister>();
	int64_t shown_ = 0; // whose matter is told
};

const Screen<GovernmentMainView> governmentMainViewScreen{"GovernmentMainView"};

void GovernmentMainView::refresh()
{
	auto &reports = ctrl<ReportCtrl>();
	int64_t eventID = reports.waitingReport(), times = reports.getTimes();
	Value rules = reportRead::getConfigCfg();
	// With nobody there (id 0) no event is looked up, and the hall counts as daily.
	bool isDaily = !eventID || reportRead::getEventCfg(eventID)["quality"] == int(gReportQualityType::DAILY);

	child("nodeAudience")->setVisible(eventID);
	child("nodeEmpty")->setVisible(!eventID);
	refreshVisitor();
	child<Button>("btnNext")->setEnabled(times > 0);
	child("nodeNobody")->setVisible(times <= 0);
	// The minister's button needs a hero in office and something for him to do. With nobody
	// waiting and 2 audiences left it shows; with a matter waiting that isn't daily it is hidden,
	// however many are left.
	child("btnMinister")->setVisible(minister->isHero() && isDaily && (eventID || times > 0));

	setLocalString(child<Label>("labTimes"), i18nt(140032, {{"num1", times}, {"num2", reports.getMaxTimes()}}));
	child("labTime")->setVisible(times < reports.getMaxTimes()); // else nobody more comes
	for (const char *label : {"labTime", "labNobody"})
		child(label)->as<LiveText>()->refresh();
	int64_t wise = rules["wise"].toWhole(1), until = reports.getUntilWise();
	// The bar is full one audience before the wise visitor. With "wise" at 10 and 10 to go it
	// shows 0 of 9; with 1 to go it shows 9 of 9, and the text changes to "now".
	showGoal(*child("barWise"), {.reached = wise - until,
								 .goal = wise - 1,
								 .text = until == 1 ? i18nt("affair_wise_now") : i18nt("affair_wise_in", {{"num", until}})});
	minister->say(rules[eventID || times > 0 ? "normalText" : "emptyText"]);
}

// Who stands there, and what he says and may be answered.
void GovernmentMainView::refreshVisitor()
{
	int64_t eventID = ctrl<ReportCtrl>().waitingReport();
	// Stored before the early return, so an empty hall sets it back to 0 and the next visitor
	// counts as new.
	bool isNew = std::exchange(shown_, eventID) != eventID;
	if (!eventID)
		return;
	// The answers are filled anew even for the same visitor, since what the player can pay may
	// have changed. The figure and the talk below are set just for a new one, so a change of
	// resources doesn't start them over.
	for (auto [choice, button] : answers) {
		child(button)->as<AffairCard>()->show(ctrl<ReportCtrl>().getChoice(choice));
		child(button)->as<ShownRecord>()->id = eventID; // whoever taps on hasn't read the next matter yet
	}
	if (!isNew)
		return;
	Value event = reportRead::getEventCfg(eventID), person = reportRead::getEventPerson(eventID);
	int quality = event["quality"].toInt();
	constexpr const char *kinds[] = {"affair_daily", "affair_major", "affair_urgent"};
	child<Sprite>("iconKind")->setSpriteFrame(gReportQualityTypeIcon[quality], false);
	// Qualities count from 1 and the array from 0: 2 gives "affair_major". The clamp sends 0 to
	// "affair_daily" and 7 to "affair_urgent".
	setLocalString(child<Label>("labKind"), i18nt(kinds[std::clamp(quality, 1, 3) - 1]));
	setLocalString(child<Label>("labName"), i18nt(person["nameID"]));
	gameUnitViewsUtils::updateAvatarPalaceView(*visitor, person["roleImgeID"].at(1).toInt());
	talk->updateView({.txt = i18nt(event["text"]), .maxW = 440, .hideChangeSize = true, .arrowPosPercent = 0.72});
}

void GovernmentMainView::decide(int choice)
{
	if (TapGuard::isTappingAway()) // who has been closing popups until now hasn't read this matter yet
		return;
	// An answer may be free, and front() must not be called on an empty vector, so then an empty
	// list stands for the cost. The decision isn't sent from here but goes along as the handler.
	auto cost = ctrl<ReportCtrl>().getChoice(choice).cost;
	ZadaDShowConditionBuyLimit(*this, {.cost = cost.empty() ? Value::list() : cost.front().toValue(),
									   .handler = [choice] { ctrl<ReportCtrl>().reqDecide(choice); }});
}

void GovernmentMainView::summon()
{
	auto &tips = ctrl<InsufficientTipsCtrl>();
	// This is the id of a tip, not of an item; getThingID turns it into the item id that the use
	// box takes. Without at least one such item the player gets the tip instead of the box.
	constexpr int summons = InsufficientTipsCtrl::TIPS_ID::ITEM_226010010;
	if (!tips.checkCount(summons, 1))
		return tips.showInsufficientTips(summons);
	showItemUse(*this, {.itemCfgID = tips.getThingID(summons),
						.btnUseCallback = [](int64_t count) { ctrl<ReportCtrl>().reqRecover(count); },
						.initSelectMaxNum = ctrl<ReportCtrl>().getMaxTimes()});
}

} // namespace game
