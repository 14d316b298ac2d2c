#include "app/common/Cd/LiveText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/activityMonthlyRead.h"
#include "app/common/read/taskRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ActivityMonthlyDef.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/events/stageTime.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/TaskRow.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBoardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityMonthlyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityTaskCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "app/game/months/months.h"
#include "engine/draw/Sprite.h"
#include "server/ServerEnum.h"

#include <algorithm>

namespace game {

using namespace months;

namespace {

constexpr int rules = 101; // a row of recovery_introduce

bool canBeDone(int activityID) // and not only claimed
{
	enum LogicType { DEEDS = 1 };
	return !ctrl<ActivityMonthlyCtrl>().isAcitivtyLogicEnd(activityID, DEEDS);
}

void tellMissing(const ItemInfo &key)
{
	ZadaDShowMsgTip(i18nt("month_missing", {{"name", i18nt(ResourceHelper::getName(key))}}));
}

// A task; claimed, the next one of its chain takes its place.
class MonthTaskRow : public TaskRow {
public:
	struct Record {
		int activityID = 0;
		ActivityTaskCtrl::Quest quest;
	};
	using TaskRow::TaskRow;
	void init(const Record &record, int)
	{
		record_ = record;
		Value row = activityMonthlyRead::getMonthTaskInfo(record.quest.questID);
		int taskID = row["taskID"].toInt();
		show({.title = taskRead::getDesc(taskID),
			  .reward = row["reward"],
			  .progress = record.quest.progress,
			  .aim = taskRead::getAim(taskID),
			  .state = record.quest.state,
			  .jumpID = canBeDone(record.activityID) ? row["jumpID"].toInt() : 0});
	}

private:
	void onReceive() override
	{
		ctrl<ActivityTaskCtrl>().requestGetActivityTaskReward(record_.activityID, record_.quest.questID);
		node.after(patience, [this] { resetBtnReceive(); });
	}
	Record record_;
};

// A square of the board: a card that can be turned over, or what lay under it.
class MonthSquare : public View {
public:
	struct Record {
		int activityID = 0, boardID = 0;
		ActivityBoardCtrl::Square square;
	};
	explicit MonthSquare(Node &cell) : View(cell)
	{
		btnCard->setSwallowTouches(false);
		btnCard->setClickCallback([this] { turn(); });
		btnCard->as<Pays>(); // with a key
	}
	void setScroll(const Ref<ScrollView> &list) { btnCard->setCheckScroll(list); }
	void init(const Record &record, int)
	{
		record_ = record;
		bool isCovered = record.square.state == BoardStateEnum::DEFAULT;
		btnCard->setVisible(isCovered);
		btnCard->setTouchEnabled(true);
		child<Sprite>("imgCard")->setSpriteFrame(rowOf(record.activityID)["card"].toText(), false);
		auto things = resItemFactory::thingsOf(record.square.reward);
		child("CommonItemView")->setVisible(!isCovered && !things.empty());
		if (!isCovered && !things.empty())
			child("CommonItemView")->as<CommonItemView>()->init(things.front());
	}
	int getIndex() const { return record_.square.index; }
	void showTurned()
	{
		ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_month_card", .addToObj = child("nodeAni"), .isAutoRemove = true});
	}

private:
	void turn()
	{
		ItemInfo key = ItemInfo::from(activityBoardRead::getPrice(record_.boardID));
		if (getResourceOrItemNum(key.id) < key.count)
			return tellMissing(key);
		btnCard->setTouchEnabled(false);
		node.after(patience, [this] { btnCard->setTouchEnabled(true); });
		ctrl<ActivityBoardCtrl>().requestGetSquareReward(record_.activityID, record_.boardID, record_.square.index);
	}
	Ref<Button> btnCard = child<Button>("btnCard");
	Record record_;
};

} // namespace

// A themed month: its tasks, which bring keys; the board whose cards these turn over, in months that have one; and the chest
// that takes many of them. Announced or over, it only says so.
class MonthMainView : public topBarPanel, public JumpTarget {
public:
	struct Args {
		int tab = noTab;
		static Args from(const Value &data) { return {data["cfg"]["tab"].toInt(noTab)}; }
	};
	explicit MonthMainView(Node &layout);
	void onInit(const Args &args);
	void onJump(const Value &param) override { onInit(Args::from(param)); }

private:
	static constexpr int noTab = -1, board = 0; // tasks have the tabs from 1 on

	void onMessageListener() override;
	void onRestore() override { refresh(); }
	void buildTabs(int chosen);
	void refresh();
	void updatePage();
	void updateBoard();
	void updateTasks();
	void updateChest();
	void onTurned(const Value &reward);
	void openChest();

	int activityID_ = 0, tab_ = noTab;
};

constexpr const char *mainLayout = "MonthMainView";
const Screen<MonthMainView> vampire{"MonthlyVampireMainView", mainLayout}, werewolf{"MonthlyWerewolfMainView", mainLayout},
	witcher{"MonthlyWitcherMainView", mainLayout}, alice{"MonthlyAliceMainView", mainLayout},
	maleficent{"MonthlyMaleficentMainView", mainLayout};

MonthMainView::MonthMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::CRYSTAL});
	setTopBarDetail(rules);
	ZadaDChangeTextToHtml(child<Label>("labTime"));
	auto btnPresents = child<Button>("btnPresents");
	HintButton::extend(btnPresents, Dot::TASKS).setHintConditionParam(presents);
	btnPresents->setClickCallback([this] {
		gUIMgr->showBox(ActivityMonthlyDef::themes[activityID_].sevendayViewName, Value::table({{"activityID", activityID_}}));
	});
	child<Button>("btnOpen")->setClickCallback([this] { openChest(); });
}

void MonthMainView::onInit(const Args &args)
{
	activityID_ = themeOf(className());
	const Value row = rowOf(activityID_);
	setTopBarStyle(3, i18nt(row["name"]));
	child<Sprite>("Image_bg")->setSpriteFrame(row["scene"].toText(), false);
	setLocalString(child<Label>("labStory"), i18nt(row["story"]));
	child("nodeFigure")->removeAllChildren();
	child("nodeFigure")->addChild(gameUnitViewsUtils::createAvatarPalaceView(row["avatar"].toInt())->getNode());
	resItemFactory::createItemsWithParam(
		{.resCfgs = resItemFactory::thingsOf(row["box"]), .parent = child("rowBox"), .scale = 0.62, .unSort = true});
	child<Label>("labTime")->as<LiveText>()->show(
		[this] { return stageTimeText(ctrl<ActivityMonthlyCtrl>().getActivity(activityID_)); });
	buildTabs(args.tab);
	refresh();
}

void MonthMainView::onMessageListener()
{
	for (const char *changed : changes)
		listen(changed, [this] { refresh(); });
	listen("MESSAGE_ACTIVITY_GET_SQUARE_REWARD", [this](const Value &message) { onTurned(message["reward"]); });
}

// --- what it shows

// It begins where something waits.
void MonthMainView::buildTabs(int chosen)
{
	std::vector<commonTagNode::Tag> tags;
	if (rowOf(activityID_)["board"])
		tags.push_back({board, i18nt("month_board")});
	for (int tab = 1; tab <= tabs; tab++)
		tags.push_back({tab, i18nt("month_tab_" + std::to_string(tab)), Dot::TASKS, tab});
	for (const auto &tag : tags)
		if (chosen == noTab && tag.hintType && ctrl<HintCtrl>().hasHint(tag.hintType, tag.hintParam))
			chosen = tag.signTag.toInt();
	auto bar = child("nodeTags")->as<commonTagNode>();
	bar->initTagData({.tagList = tags,
					  .tagCallBack =
						  [this](const Value &tab) {
							  tab_ = tab.toInt();
							  updatePage();
						  },
					  .iconWidth = 140,
					  .isAdaptWidth = false,
					  .isCenter = true});
	if (!rowOf(activityID_)["board"]) { // there are fewer: who invites stands beside them
		Ref<Node> row = child("nodeTagAll");
		row->setPositionX(row->getPositionX() + (VellDFIsRA() ? -90 : 90));
	}
	bar->changeCurrentTag(chosen == noTab ? tags.front().signTag : Value(chosen));
}

void MonthMainView::refresh()
{
	Activity month = ctrl<ActivityMonthlyCtrl>().getActivity(activityID_);
	bool isOn = isRunning(activityID_);
	child("nodeMonth")->setVisible(isOn);
	// He stands on the first tab, or on the sheet where no tab is below him.
	child("nodeFigure")->setPositionY(isOn && rowOf(activityID_)["board"] ? 62 : 4);
	child("labEmpty")->setVisible(!isOn);
	child("btnPresents")->setVisible(isOn);
	child<Label>("labTime")->as<LiveText>()->refresh();
	child<Label>("labEmpty")->as<LiveText>()->show([month] {
		double left = double(month.getNextTimestamp() - ctrl<TimeCtrl>().getServerTime());
		return month.isEnd() ? i18nt(786002) : i18nt("month_soon", {{"time", ZadaDGetRemainTimeString(left)}});
	});
	if (!isOn)
		return;
	updatePage();
	updateChest();
}

void MonthMainView::updatePage()
{
	child("nodeBoard")->setVisible(tab_ == board);
	child("scrollTasks")->setVisible(tab_ != board);
	tab_ == board ? updateBoard() : updateTasks();
}

void MonthMainView::updateBoard()
{
	const auto lying = ctrl<ActivityBoardCtrl>().getBoardData(activityID_);
	std::vector<MonthSquare::Record> squares;
	for (const auto &square : lying.squareDataList)
		squares.push_back({activityID_, lying.boardID, square});
	bool isDone =
		std::none_of(squares.begin(), squares.end(), [](auto &one) { return one.square.state == BoardStateEnum::DEFAULT; });
	auto list = child<ScrollView>("scrollBoard");
	list->as<commonAutoScrollList>()->updateScrollView(
		cellsOf<MonthSquare>(child("itemSquare"), squares,
							 [list](MonthSquare &cell, const auto &, int) { cell.setScroll(list); }),
		{.columns = 3, .paddingTop = 6, .paddingBottom = 6, .isCenter = true});
	ItemInfo key = ItemInfo::from(activityBoardRead::getPrice(lying.boardID));
	child("rowPrice")->setVisible(!isDone);
	child("labDone")->setVisible(isDone);
	child<Sprite>("iconKey")->setSpriteFrame(ResourceHelper::GetResourceImg(key), false);
	child<Label>("labKeys")->setString(groupThousands(getResourceOrItemNum(key.id)));
	resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(activityBoardRead::getFinalReward(lying.boardID)),
										  .parent = child("rowFinal"),
										  .scale = 0.62});
	resItemFactory::markItems(*child("rowFinal"), isDone ? resItemFactory::Mark::taken : resItemFactory::Mark::none);
}

// Those that can be claimed, then those that run, then the claimed ones.
void MonthMainView::updateTasks()
{
	std::vector<MonthTaskRow::Record> tasks;
	for (const auto &quest : ctrl<ActivityTaskCtrl>().getTaskActivityData(activityID_))
		if (activityMonthlyRead::getMonthTaskInfo(quest.questID)["label"] == tab_)
			tasks.push_back({activityID_, quest});
	std::stable_sort(tasks.begin(), tasks.end(), [](auto &one, auto &other) {
		auto place = [](int state) { return state == QuestStateEnum::REWARDED ? 1 : -state; };
		return place(one.quest.state) < place(other.quest.state);
	});
	auto list = child<ScrollView>("scrollTasks");
	list->as<commonAutoScrollList>()->updateScrollView(
		cellsOf<MonthTaskRow>(child("itemTask"), tasks, [list](MonthTaskRow &row, const auto &, int) { row.setScroll(list); }),
		{.paddingTop = 6, .paddingBottom = 6});
}

void MonthMainView::updateChest()
{
	const Value keys = ctrl<ActivityTaskCtrl>().getBoxKeyNum(activityID_);
	child("btnOpen")->setVisible(bool(keys));
	if (keys)
		showPrice(*child<Button>("btnOpen"), Cost::from(keys));
}

// --- what the player does

void MonthMainView::onTurned(const Value &reward)
{
	std::vector<ItemInfo> won;
	for (const Value &square : reward["squareDatas"].items())
		for (const ItemInfo &thing : resItemFactory::thingsOf(square["reward"]))
			won.push_back(thing);
	ZadaDShowCustomMsgTip(won);
	refresh();
	if (!reward["isChangeBoard"].toBool())
		for (const Ref<Node> &cell : child<ScrollView>("scrollBoard")->as<commonAutoScrollList>()->getChildrenByUse())
			for (const Value &square : reward["squareDatas"].items())
				if (square["index"] == cell->as<MonthSquare>()->getIndex())
					cell->as<MonthSquare>()->showTurned();
	gameUtil::showIfAny(reward["finalReward"]);
}

void MonthMainView::openChest()
{
	if (!ctrl<ActivityTaskCtrl>().isBoxComplete(activityID_))
		return tellMissing(ItemInfo::from(ctrl<ActivityTaskCtrl>().getBoxKeyNum(activityID_)));
	auto btnOpen = child<Button>("btnOpen");
	btnOpen->setTouchEnabled(false);
	node.after(patience, [btnOpen] { btnOpen->setTouchEnabled(true); });
	ctrl<ActivityMonthlyCtrl>().requestOpenMonthBox(activityID_, ActivityMonthlyDef::themes[activityID_].TaskType);
}

} // namespace game
