/*
 * Turns the controller's state into quest cards, a level bar and a list of level rewards, and
 * repaints what a message touches. Cards are made in the constructor and reward rows in onInit;
 * later updates only refill them. A finished quest runs through onFinished, whose sparks lead to
 * riseLevel; that moves the bar through showLevel and may end in celebrate. What the bar displays
 * is kept in shown_, so a run starts from what the player sees and not from the newest data. A
 * timer renews the remaining time each second and closes the screen at the end.
 */
#include "app/game/PathProsperityView/PathProsperityMainView.h"

#include "app/common/button/HintButton.h"
#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/PathProsperityRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/scrollColumn.h"
#include "app/common/ui/valueAnimations.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/PathProsperityView/PathProsperityFiftyItem.h"
#include "app/game/PathProsperityView/PathProsperityLvUp.h"
#include "app/game/PathProsperityView/PathProsperityRewardItem.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "server/ActivityEnum.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<PathProsperityMainView> pathProsperityMainViewScreen{"PathProsperityMainView"};

constexpr const char *rising = "PathProperityUpdateProsperData"; // the bar's run
constexpr int highestLevel = 999;
// The list's bottom padding and the reckoning in followScroll both use this height. If they
// differed, the pinned row would change at the wrong place.
constexpr double boxRoom = 150; // under the last level

PathProsperityMainView::PathProsperityMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(981032));
	setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::FEAT, ResourceIDEnum::CRYSTAL});
	setTopBarDetail(introduceDef::SystemIntroduceType::PATH_PROSPER);
	child<Button>("btnIncrease")->setClickCallback([] {
		if (ctrl<PathProperityCtrl>().getProsperLv() < PathProsperityRead::getPathProsperityRewardLv())
			gUIMgr->showBox("BuyingExperience");
		else
			ZadaDShowMsgTip(i18nt(848023));
	});
	for (const char *offer : {"btnBuy", "btnCrown", "btnCrown1"})
		child<Button>(offer)->setClickCallback([] { gUIMgr->showBox("PathProsperityUnlock"); });
	child<Button>("btnCrown1")->setActionTarget(child("iconMark2"));
	for (auto [name, isTask, hint] :
		 {std::tuple("btnTask", true, gHintType::PATHPROSPER_TASK), {"btnReward", false, gHintType::PATHPROSPER_REWARD}}) {
		HintButton::extend(child<Button>(name), hint);
		// The reward list fades in on the first tap on its tab only. The flag is touched only when
		// that tab is chosen, so visits to the quests don't use it up.
		child<Button>(name)->setClickCallback([this, isTask = isTask] {
			showTab(isTask);
			if (!isTask && !std::exchange(hasSeenRewards_, true))
				UIUtil::fadeInShowNode(child("rewardScrollView"));
		});
	}
	child<Button>("btnOneComplete")->setClickCallback([] { ctrl<PathProperityCtrl>().reqGetAllLvReward(); });
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_path_crown_light_bg", .addToObj = child("nodeCrownAni1"), .loop = true});
	buildCards();
	node.schedule([this](double) { updateTime(); }, 1);
}

void PathProsperityMainView::onInit(const Args &)
{
	// Has to be measured before updateListPos, which stretches this same node; measured
	// afterwards, the banner's height would be counted twice.
	listHeight_ = child("nodeTasks")->getContentSize().height;
	updateListPos();
	// The rows must exist before updateAll, which ends up walking the list in updateRewards.
	buildRewards();
	updateAll();
	showTab(true);
	enter();
}

void PathProsperityMainView::onMessageListener()
{
	listen("MESSAGE_PATH_PROSPER_DATA_SYNC", [this] {
		constexpr double fade = 0.5, apart = 0.1;
		updateAll();
		for (size_t i = 0; i < daily_.size(); i++) // a new day's
			UIUtil::fadeInShowNode(Ref<Node>(&daily_[i]->node), {.fadeInTime = fade, .delayTime = apart * double(i)});
	});
	listen("MESSAGE_PATH_PROSPER_TASK_UPDATE", [this](const Value &message) {
		if (auto *card = cardOf(message["quest"]["questID"].toInt()))
			card->updateState(engine::fromRecord<PathProperityCtrl::Quest>(message["quest"]));
	});
	for (const char *finished : {"MESSAGE_PATH_PROSPER_DAILY_TASK_UPDATE", "MESSAGE_PATH_PROSPER_SEASON_TASK_UPDATE"})
		listen(finished, [this](const Value &message) { onFinished(message["questID"].toInt(), message["nextQuest"]); });
	for (const char *changed : {"MESSAGE_PATH_PROSPER_EXP_UPDATE", "MESSAGE_PATH_PROSPER_LEVEL_CHANGE_SYNC",
								"MESSAGE_PATH_PROSPER_GET_ALL_LV_REWARD", "MESSAGE_PATH_PROSPER_GET_REST_REWARD"})
		listen(changed, [this] {
			// Goes through level_ and not straight to updateLevel, because sparks from a finished
			// quest may still be on their way to the bar.
			level_.refresh();
			updateRewards();
		});
	// One claimed level changes one row, so only that one is painted again. A level of 0 would
	// mean all rows in view.
	listen("MESSAGE_PATH_PROSPER_GET_LV_REWARD", [this](const Value &message) { updateRewards(message["prosperLv"].toInt()); });
	listen("MESSAGE_PATH_PROSPER_BUY_CARD_SUCCESS", [this] { updatePass(); });
	listen("MESSAGE_PATH_PROSPER_PATH_PROPER_SETTLE", [this] { showTab(false); });
	listen("MESSAGE_PATH_PROSPER_PATH_PROPER_CLOSE", [this] { closePanel(); });
}

void PathProsperityMainView::onExitPanel()
{
	// The callbacks of the run use this screen, so it must not go on after the exit.
	UIUtil::stopBarChangeAction(rising);
}

void PathProsperityMainView::updateAll()
{
	level_.refresh();
	fillCards();
	updatePass();
	updateTime();
}

// --- quests

void PathProsperityMainView::buildCards()
{
	// These are upper limits for what fillCards can show; quests beyond them get no card. The loop
	// counts the cards already there, so another call would add none.
	constexpr size_t dailyCount = 3, seasonCount = 6;
	Ref<Node> model = child("nodeTaskItem");
	auto build = [&](Cards &cards, size_t count, const char *parent, PathProsperityTaskItem::Type taskType) {
		while (cards.size() < count) {
			Ref<Node> clone = model->clone();
			child(parent)->addChild(clone);
			cards.push_back(clone->as<PathProsperityTaskItem>());
			cards.back()->setTaskType(taskType);
		}
	};
	build(daily_, dailyCount, "rowDaily", PathProsperityTaskItem::daily);
	build(season_, seasonCount, "gridSeason", PathProsperityTaskItem::season);
}

void PathProsperityMainView::fillCards()
{
	auto fill = [](const Cards &cards, const std::vector<PathProperityCtrl::Quest> &quests) {
		for (size_t i = 0; i < cards.size(); i++) {
			// Visibility is set before initData, which may hide the card again when the table
			// doesn't know the quest. With two daily quests the third card is hidden and keeps its
			// old data.
			cards[i]->node.setVisible(i < quests.size());
			if (i < quests.size())
				cards[i]->initData(quests[i]);
		}
	};
	fill(daily_, ctrl<PathProperityCtrl>().getDailyList());
	fill(season_, ctrl<PathProperityCtrl>().getSeasonList());
	UIUtil::fitColumn(*child<ScrollView>("scrollViewTask"), *child<Container>("columnTasks"));
}

// A hidden card still holds the ID of its former quest, so only visible ones are compared. Null
// means that no card shows the quest, and the callers then leave the cards alone.
PathProsperityTaskItem *PathProsperityMainView::cardOf(int questID) const
{
	for (const Cards *cards : {&daily_, &season_})
		for (PathProsperityTaskItem *card : *cards)
			if (card->node.isVisible() && card->getQuestID() == questID)
				return card;
	return nullptr;
}

// --- the level

void PathProsperityMainView::updateLevel()
{
	auto &path = ctrl<PathProperityCtrl>();
	bool isLast = path.getProsperLv() >= PathProsperityRead::getPathProsperityRewardLv();
	child<Button>("btnIncrease")->setLocalTitleText(i18nt(isLast ? 848035 : 848003));
	child<Button>("btnIncrease")->setBright(!isLast); // a gray one tells why
	showLevel({path.getProsperLv(), double(path.getProsperExp())});
}

void PathProsperityMainView::showLevel(const Shown &shown)
{
	// Also called for the steps of a run, so this follows the moving bar and the next run can
	// start from there.
	shown_ = shown;
	bool isHighest = shown.level >= highestLevel;
	// The need is stored with the level to be reached. At level 4 with 150 experience the entry of
	// level 5 counts; if that is 600, the bar stands at 25 percent.
	auto full = double(PathProsperityRead::getProsperRewardExpNeed(shown.level + 1));
	setLocalString(child<Label>("labProsperLevel"), i18nt(140010, {{"level", shown.level}}));
	// A run passes through fractions, which are rounded up for the text, so 149.2 reads as 150.
	// The bar itself takes the exact value.
	setLocalString(child<Label>("labProsperProgress"),
				   isHighest ? i18nt(151011)
							 : i18nt(140032, {{"num1", int64_t(std::ceil(shown.experience))}, {"num2", int64_t(full)}}));
	child<ProgressBar>("progressBarProsper")->setPercent(isHighest ? 100 : 100 * shown.experience / full);
}

// The card shows the quest's end, or the next of its chain, at once. Its experience flies to the bar before that moves.
void PathProsperityMainView::onFinished(int questID, const Value &nextQuest)
{
	auto &path = ctrl<PathProperityCtrl>();
	PathProsperityTaskItem *card = cardOf(questID);
	if (!card)
		return;
	// With a successor the card becomes that quest. Otherwise it gets the finished quest's own
	// record, looked for among the daily ones first and then among the season's.
	if (nextQuest)
		card->initData(engine::fromRecord<PathProperityCtrl::Quest>(nextQuest));
	else if (auto quest = path.getDailySingleData(questID) ? path.getDailySingleData(questID) : path.getSeasonSingleData(questID))
		card->updateState(*quest);
	soundAux->playName("sound_common_gain_exp");
	Size size = card->node.getContentSize();
	// The token from play is handed on to riseLevel and from there to the callback at the end of
	// the run, so it is held through the flight and the bar's movement.
	UIUtil::particleFlyAni(Ref<Node>(&node), card->node.toWorld({size.width / 2, size.height / 2}),
						   child("nodeExpEnd")->toWorld({}), [this, playing = level_.play()] { riseLevel(playing); });
}

void PathProsperityMainView::riseLevel(const Presentation::Playing &playing)
{
	// The target is read when the sparks land, so whatever experience has come during the flight
	// is part of the same run.
	int level = ctrl<PathProperityCtrl>().getProsperLv();
	UIUtil::playBarChangeAction(
		{.bar = child<ProgressBar>("progressBarProsper"),
		 .startLevel = shown_.level,
		 .startValue = shown_.experience,
		 .toLevel = level,
		 .toValue = double(ctrl<PathProperityCtrl>().getProsperExp()),
		 .levelValue = [](int at) { return double(PathProsperityRead::getProsperRewardExpNeed(at + 1)); },
		 .maxLevel = highestLevel},
		[this](double value, double, int at) { showLevel({at, value}); },
		[this, level, before = shown_.level, playing] {
			// The level before the run was captured at its start, since showLevel overwrites
			// shown_ on the way. A target that is no longer the current level is passed over, and
			// so is a screen that has closed.
			if (level > before && level == ctrl<PathProperityCtrl>().getProsperLv() && !isClosed())
				celebrate(level);
		},
		rising);
}

void PathProsperityMainView::celebrate(int level)
{
	constexpr double breath = 0.1;
	// Keeps the highest level celebrated so far and compares with the one before. After 5, another
	// 5 or a 4 stops here, while 6 is stored and goes on.
	if (level <= std::exchange(celebrated_, std::max(level, celebrated_)))
		return;
	// An open box only gets the new number, so two quick levels don't stack two boxes.
	if (auto open = gUIMgr->get<PathProsperityLvUp>())
		open->updateLevel(level);
	else
		node.after(breath, [level] { gUIMgr->showBox<PathProsperityLvUp>({level}); });
}

// --- rewards

void PathProsperityMainView::buildRewards()
{
	// One record for each level from 1 to the last; the levels beyond are covered by the box below
	// the list.
	std::vector<PathProsperityRewardItem::Record> levels;
	for (int level = 1; level <= PathProsperityRead::getPathProsperityRewardLv(); level++)
		levels.push_back({level});
	auto scroll = child<ScrollView>("rewardScrollView");
	auto &list = *scroll->as<commonAutoScrollList>();
	list.setScrollMoveFun([this] { followScroll(); });
	list.updateScrollView(
		cellsOf<PathProsperityRewardItem>(child("nodeRewardItem"), levels,
										  [scroll](PathProsperityRewardItem &row, const auto &, int) { row.setScroll(scroll); }),
		{.paddingBottom = boxRoom});
	child("nodeFiftyItem")->as<PathProsperityFiftyItem>();
}

void PathProsperityMainView::updateRewards(int level)
{
	// Only the cells in use are walked, so the cost doesn't grow with the number of levels.
	auto refresh = [level](PathProsperityRewardItem &row) {
		if (!level || row.getLevel() == level)
			row.updateData();
	};
	for (const Ref<Node> &cell : child<ScrollView>("rewardScrollView")->as<commonAutoScrollList>()->getChildrenByUse())
		refresh(*cell->as<PathProsperityRewardItem>());
	if (child("nodeAnimItem")->isVisible())
		refresh(*child("nodeAnimItem")->as<PathProsperityRewardItem>());
	child("nodeFiftyItem")->as<PathProsperityFiftyItem>()->updateViewData();
	updateClaimAll();
}

void PathProsperityMainView::updateClaimAll()
{
	child("btnOneComplete")->setVisible(!isShowTask_ && ctrl<PathProperityCtrl>().getIsCanGetReward());
}

// The next of the great levels stays in view, at the lower edge, until the list has come to it.
void PathProsperityMainView::followScroll()
{
	// Heights are measured from the lower end of the list. With rows of 100, level 40 of 50 begins
	// at 150 + 10 * 100 = 1150. At an inner position of -1100 the limit is 1200 and the level is
	// pinned; at -1000 it is 1100, the real row stands clear above the pinned place, and the pin
	// lets go. The last level counts as one row higher, so that it can let go before the list
	// reaches its end.
	double row = child("nodeRewardItem")->getContentSize().height;
	double below = row - child<ScrollView>("rewardScrollView")->getInnerContainerPosition().y; // or behind it
	int last = PathProsperityRead::getPathProsperityRewardLv(), next = 0;
	for (int level : PathProsperityRead::getAdvLevelList())
		if (!next && boxRoom + std::max(1, last - level) * row < below)
			next = level;
	Ref<Node> pinned = child("nodeAnimItem");
	pinned->setVisible(next > 0);
	// Scrolling calls this again and again, so the row is filled only when the level to be pinned
	// has changed.
	if (next && pinned->as<PathProsperityRewardItem>()->getLevel() != next)
		pinned->as<PathProsperityRewardItem>()->init({next});
}

// To the first reward that waits, or to where the player is.
void PathProsperityMainView::scrollToWaiting()
{
	constexpr double seconds = 0.5;
	auto &path = ctrl<PathProperityCtrl>();
	// If level 5 is the lowest that waits, the list goes there even when the player is at 12. With
	// nothing waiting it goes to 12, or to the last level when the player is beyond it.
	int level =
		path.getLowestRewardLevel().value_or(std::min(path.getProsperLv(), PathProsperityRead::getPathProsperityRewardLv()));
	// The same target isn't scrolled to twice, so coming back to the tab leaves the list where the
	// player put it.
	if (level != std::exchange(scrolledTo_, level))
		child<ScrollView>("rewardScrollView")->as<commonAutoScrollList>()->scrollIndexToContent(level, seconds);
}

// --- the pass

void PathProsperityMainView::updatePass()
{
	// Two facts make three looks: no pass at all, a pass on offer, and a pass that is paid for.
	// The banner and its lock belong to the second only, the pass column's background to the last
	// two.
	bool isPay = ctrl<PathProperityCtrl>().getIsPay(), hasPass = ctrl<PathProperityCtrl>().hasPass();
	child("nodeBuy")->setVisible(isOffered());
	child("iconPayLock")->setVisible(isOffered());
	for (const char *part : {"bgPass", "labBattlePass"})
		child(part)->setVisible(hasPass);
	child<Button>("btnCrown")->setTouchEnabled(isOffered());
	child<Sprite>("iconMark1")->setSpriteFrame(isPay ? "icon_path_advcorwn_01.png" : "icon_path_comcorwn_01.png", false);
	setLocalString(child<Label>("labBattlePass"), i18nt(isPay ? 848005 : 848013));
	// The crown's swinging from shineOnOffer repeats forever and has to be ended here once the
	// offer is gone.
	if (isPay)
		child("iconMark2")->stopAllActions();
	updateListPos();
	updateRewards();
}

bool PathProsperityMainView::isOffered()
{
	return ctrl<PathProperityCtrl>().hasPass() && !ctrl<PathProperityCtrl>().getIsPay();
}

// Once the pass is bought, or where it can't be, the lists take the banner's place.
void PathProsperityMainView::updateListPos()
{
	constexpr double gap = 4;
	// Reckoned from the stored height and not from the present one, so repeated calls don't add
	// up. With 600 stored and a banner of 120, the lists get 724 without the offer and 600 with
	// it.
	double more = isOffered() ? 0 : child("nodeBuy")->getContentSize().height + gap;
	for (const char *list : {"nodeTasks", "nodeRewards"})
		child(list)->setContentSize(child(list)->getContentSize().width, listHeight_ + more);
}

void PathProsperityMainView::onResize()
{
	listHeight_ = child("nodeTasks")->getContentSize().height; // as the layout has it
	updateListPos();
}

// --- time and tabs

void PathProsperityMainView::updateTime()
{
	auto end = ctrl<PathProperityCtrl>().getEndTime();
	int64_t now = ctrl<TimeCtrl>().getServerTime();
	// As long as no end is known, the labels keep their text and the screen stays open.
	if (!end)
		return;
	if (*end <= now)
		return closePanel();
	constexpr int open = 2; // after it quests don't count any more, but rewards are still there
	Activity season = ctrl<ActivityCenterCtrl>().getActivity(ActivityEnum::PATH_PROSPER);
	bool isOpen = season.stageCurrent == open;
	// While quests count, the time runs to the next stage; afterwards it runs to the end, when
	// this screen closes.
	std::string left = ZadaDGetRemainTimeString(double((isOpen ? season.getNextTimestamp() : *end) - now));
	setLocalString(child<Label>("labSeasonTime"), i18nt(isOpen ? Value(848002) : Value("offers_claim_in"), {{"time", left}}));
	double today = double(TimeTools::ConversionTimeToTime_TomorrowZero(now) - now);
	setLocalString(child<Label>("labDailyTime"),
				   isOpen ? i18nt(848008, {{"time", ZadaDGetRemainTimeString(today)}}) : i18nt("prosper_tasks_over"));
}

void PathProsperityMainView::showTab(bool isTask)
{
	// Must be set before updateClaimAll, which shows its button on the reward tab only.
	isShowTask_ = isTask;
	child<Button>("btnTask")->setEnabled(!isTask);
	child<Button>("btnReward")->setEnabled(isTask);
	child("nodeTasks")->setVisible(isTask);
	child("nodeRewards")->setVisible(!isTask);
	updateClaimAll();
	if (isTask)
		return;
	updateRewards();
	scrollToWaiting();
	// Needed even without a scroll: scrollToWaiting may leave the list where it is, and then no
	// movement would bring the pinned row up to date.
	followScroll();
}

// --- how it comes in

void PathProsperityMainView::enter()
{
	constexpr double seconds = 0.26, later = 0.36, way = 92;
	UIUtil::fadeInShowNode(child("nodeBuyContent"));
	// The place from the layout is read before the part is moved down, and the movement ends
	// exactly there. A part at 300 starts at 208.
	auto rise = [](const Ref<Node> &part, double waits) {
		Point home = part->getPosition();
		part->setPositionY(home.y - way);
		part->run(sequence({delay(waits), moveTo(seconds, home)}));
		UIUtil::fadeInShowNode(part, {.fadeInTime = seconds, .delayTime = waits});
	};
	for (auto [title, row, waits] : {std::tuple("nodeDailyTitle", "rowDaily", 0.01), {"nodeSeasonTitle", "gridSeason", later}}) {
		rise(child(title), waits);
		rise(child(row), waits);
	}
	// The season's rows start at 0.36 and take 0.26 seconds, so all have arrived by now. The offer
	// is checked only at this point, as the pass may have been bought in between.
	constexpr double settled = 0.62;
	node.after(settled, [this] {
		if (isOffered())
			shineOnOffer();
	});
}

void PathProsperityMainView::shineOnOffer()
{
	// One round lasts 3 * 0.16 + 0.13 + 0.5 + 3 = 4.11 seconds: the crown swings and comes to rest
	// upright, then the button shines twice, half a second apart.
	constexpr double turn = 0.16, back = 0.13, again = 0.5, rest = 3;
	auto shine = [this] {
		ZadaDPlayCreatorAnim(*this,
							 {.layout = "effect_ui_button_tips", .addToObj = child("nodeBtnBuyTip"), .isAutoRemove = true});
	};
	child("iconMark2")
		->run(forever(sequence({rotateTo(turn, 12), rotateTo(turn, -8), rotateTo(turn, 12), rotateTo(back, 0), call(shine),
								delay(again), call(shine), delay(rest)})));
}

} // namespace game
