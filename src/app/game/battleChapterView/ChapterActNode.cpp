#include "app/game/battleChapterView/ChapterActNode.h"

#include "app/common/Cd/LiveText.h"
#include "app/common/ConfigManager.h"
#include "app/common/UnlockLogic.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/ChapterDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/commonView/stages/monsterHeadItem.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBattleMapCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/SummonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/FunctionUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/files/Codes.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/PlayerEnum.h"

// The event on a world of the campaign: its banner over the map, and its boxes.
namespace game {

namespace {

constexpr int64_t secondsOfDay = 86400;

Value caughtToday(int world)
{
	return i18nt(140032, {{"num1", ctrl<ChapterBattleCtrl>().getRareMonsterNum(world)},
						  {"num2", ctrl<ActivityBattleMapCtrl>().getMostToday(world)}});
}

int raiderOf(int world)
{
	auto &event = ctrl<ActivityBattleMapCtrl>();
	return event.getBattleCfg(event.getActivityByWorld(world).id)["rareMonster"].toInt();
}

void showRaider(int world)
{
	gUIMgr->showBox("ChapterMonsterView", Value::table({{"world", world}}));
}

// What the raiders leave.
class ChapterMonsterView : public touchPanel {
public:
	struct Args {
		int world = 0;
		static Args from(const Value &data) { return {data["world"].toInt()}; }
	};
	explicit ChapterMonsterView(Node &layout) : touchPanel(layout) { setIsHidePrePanel(false); }
	void onInit(const Args &args)
	{
		world_ = args.world;
		auto &event = ctrl<ActivityBattleMapCtrl>();
		Value row = event.getBattleCfg(event.getActivityByWorld(world_).id);
		child("nodeMonster")->as<monsterHeadItem>()->init({.monster = raiderOf(world_)});
		setLocalString(child<Label>("labName"), i18nt(monsterStateRead::getName(raiderOf(world_))));
		setLocalString(child<Label>("labDesc"), i18nt(132067, {{"num", caughtToday(world_)}}));
		Value things = Value::list();
		for (const Value &item : gConfig->getServerConfig("drop_group", row["drops"], true)["items"].items())
			things.push(Value::list({item.at(2), item.at(3), item.at(4)}));
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(things), .parent = child("layoutProp"), .scale = 0.9});
	}

private:
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_MAINSCEN_NEWDAY", "MESSAGE_CHAPTER_ACT_MONSTER_SYNC"})
			listen(changed, [this] { onInit({world_}); });
	}
	int world_ = 0;
};
const Screen<ChapterMonsterView> monster{"ChapterMonsterView"};

// A day's catches, each with its time and what they had. The head of whom he caught tells more.
class ChapterMonsterLogItem : public View {
public:
	using Record = ValueList;
	using View::View;
	void init(const ValueList &catches, int)
	{
		node.setContentSize(measureSize(catches));
		child<Label>("labDay")->setString(engine::formatDate("%Y-%m-%d", catches.front()["recordTime"].toWhole(), true));
		Ref<Node> rows = child("layoutKillLog"), first = rows->getChildren().front();
		while (rows->getChildren().size() < catches.size())
			rows->addChild(first->clone());
		size_t place = 0;
		for (const Ref<Node> &row : rows->getChildren()) {
			row->setVisible(place < catches.size());
			if (row->isVisible())
				show(*row, catches[place++]);
		}
	}
	static Size measureSize(const ValueList &catches) { return {548, 66 + 48 * std::max(2.0, double(catches.size()))}; }

private:
	static void show(Node &row, const Value &record)
	{
		childOf<Label>(row, "labTime")->setString(engine::formatDate("%H:%M:%S", record["recordTime"].toWhole(), true));
		childOf<Label>(row, "labKillNum")->setString("x" + record["rareNum"].toText());
		auto loot = resItemFactory::thingsOf(record["reward"]);
		double scale = std::min(0.42, 1.55 / std::max(1.0, double(loot.size()))); // all find room
		resItemFactory::createItemsWithParam({.resCfgs = loot, .parent = row.find("layoutReward"), .scale = scale});
	}
};

// All raiders whom the player has caught during the event, by the days of the server.
class ChapterMonsterLogView : public touchPanel {
public:
	struct Args {
		int world = 0;
		static Args from(const Value &data) { return {data["world"].toInt()}; }
	};
	explicit ChapterMonsterLogView(Node &layout) : touchPanel(layout) { setIsHidePrePanel(false); }
	void onInit(const Args &args)
	{
		world_ = args.world;
		child("labNoLog")->setVisible(false);
		ctrl<ChapterBattleCtrl>().reqActMonsterLog(world_);
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_CHAPTER_ACT_MONSTER_LOG", [this](const Value &message) {
			std::map<int64_t, ValueList> days;
			for (const Value &record : message["recordList"].items()) // the earliest first
				days[record["recordTime"].toWhole() / secondsOfDay].push_back(record);
			child("labNoLog")->setVisible(days.empty());
			std::vector<ValueList> records;
			for (auto &[day, catches] : days)
				records.push_back(catches);
			auto fill = [this](ChapterMonsterLogItem &item, const ValueList &, int) {
				Ref<Node> head = item.child("btnEnemyHead");
				head->as<monsterHeadItem>()->init({.monster = raiderOf(world_)});
				head->find<Button>("btnHead")->setClickCallback([this] { showRaider(world_); });
			};
			child<ScrollView>("scrollView")
				->as<commonScrollView>()
				->init(cellsOf<ChapterMonsterLogItem>(child("itemLog"), records, fill), {.paddingBottom = 5});
		});
	}
	int world_ = 0;
};
const Screen<ChapterMonsterLogView> logScreen{"ChapterMonsterLogView"};

// The event's own box: what will happen, and once it is on, where to go.
class VikingNavigationView : public touchPanel {
public:
	explicit VikingNavigationView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnPackage")->setClickCallback([this] { go(JumpDef::JumpID::VIKING_PACKAGE, {}); });
		child<Button>("btnRecruit")->setClickCallback([this] { go(JumpDef::JumpID::RECRUIT, {}); });
		child<Button>("btnMap")->setClickCallback([this] {
			int world = ctrl<ActivityBattleMapCtrl>().getWorld();
			auto function = ChapterDef::MapToFunctionID.find(world);
			if (!function || ctrl<FunctionUnlockCtrl>().isUnlockFunctionAndShowTip(*function))
				go(JumpDef::JumpID::BATTLE, Value::table({{"mapType", world}}));
		});
		child("labTime")->as<LiveText>()->show([] {
			Activity event = getEvent();
			int64_t left = std::max<int64_t>(event.getNextTimestamp() - ctrl<TimeCtrl>().getServerTime(), 0);
			return i18nt(event.isOpen(gActivityMapStage::OPEN) ? 723110 : 900003,
						 {{"time", ZadaDGetRemainTimeString(double(left))}});
		});
	}
	void onInit(const Args &)
	{
		Activity event = getEvent();
		bool isOpen = event.isOpen(gActivityMapStage::OPEN);
		if (!isOpen && !event.isOpen(gActivityMapStage::PREPARE))
			return closePanel();
		child("nodeNavigate")->setVisible(isOpen);
		child("nodeNotice")->setVisible(!isOpen);
		child("btnPackage")->setVisible(!ctrl<ActivityBattleMapCtrl>().getGiftList().empty());
		child("btnRecruit")->setVisible(ctrl<SummonCtrl>().hasHeroesToFind());
		child("nodeMonster")->as<monsterHeadItem>()->init({.monster = raiderOf(ctrl<ActivityBattleMapCtrl>().getWorld())});
		setLocalString(child<Label>("labDesc"), i18nt(isOpen ? 920006 : 920005));
		child("labTime")->as<LiveText>()->refresh();
	}

private:
	static Activity getEvent()
	{
		auto &event = ctrl<ActivityBattleMapCtrl>();
		return event.getActivityByWorld(event.getWorld());
	}
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_ACTIVITY_BATTLE_MAP_SYNC", "MESSAGE_TRADE_PACKAGE_UPDATE"})
			listen(changed, [this] { onInit({}); });
	}
	void go(int jumpID, const Value &param)
	{
		closePanel();
		ctrl<SystemJumpCtrl>().JumpTo(jumpID, param);
	}
};
const Screen<VikingNavigationView> navigation{"VikingNavigationView"};

} // namespace

// --- the banner

ChapterActNode::ChapterActNode(Node &layout) : baseView(layout)
{
	child<Button>("btnBattleActTitle")->setClickCallback([this] { showRaider(world_); });
	child<Button>("btnActLog")->setClickCallback([this] {
		gUIMgr->showBox("ChapterMonsterLogView", Value::table({{"world", world_}}));
	});
	child("labBattleActTime")->as<LiveText>()->show([this]() -> Value {
		int first = ctrl<ChapterBattleCtrl>().getFirstCurChapter(world_); // they are met on stages
		if (Value closed = UnlockLogic::getMissing(mainChapterRead::getCfg(first)["unlock"]);
			!ctrl<ChapterBattleCtrl>().isOpenChapter(first) && closed.at(1) == int(ConditionTypeEnum::PLAYER_LEVEL))
			return i18nt(220007, {{"level", closed.at(2)}});
		Activity event = ctrl<ActivityBattleMapCtrl>().getActivityByWorld(world_);
		int64_t left = event.getEndTimestamp() - ctrl<TimeCtrl>().getServerTime();
		return left > 0 ? ZadaDGetRemainTimeString(double(left)) : "";
	});
}

void ChapterActNode::onMessageListener()
{
	for (const char *changed : {"MESSAGE_ACTIVITY_BATTLE_MAP_SYNC", "MESSAGE_CHAPTER_ACT_MONSTER_SYNC", "MESSAGE_MAINSCEN_NEWDAY",
								"MESSAGE_MAINSCEN_NEWDAY_DISCONNECT"})
		listen(changed, [this] { updateInfo(); });
}

void ChapterActNode::setMapType(int world)
{
	world_ = world;
	updateInfo();
}

void ChapterActNode::slideIn(double later)
{
	constexpr double seconds = 0.3, way = 132;
	Point place = node.getPosition();
	node.setCascadeOpacityEnabledEx(true);
	node.setOpacity(0);
	node.setPositionX(place.x + way);
	node.run(sequence({delay(later), together({moveTo(seconds, place), fadeIn(seconds)})}));
}

void ChapterActNode::updateInfo()
{
	node.setVisible(ctrl<ActivityBattleMapCtrl>().isOpenActivityByWorld(world_));
	if (!node.isVisible())
		return;
	auto &event = ctrl<ActivityBattleMapCtrl>();
	const Value row = event.getBattleCfg(event.getActivityByWorld(world_).id);
	child<Sprite>("imgAct")->setSpriteFrame(row["picture"].toText(), false);
	setLocalString(child<Label>("labTitle"), i18nt(row["name"]));
	child("nodeMonster")->as<monsterHeadItem>()->init({.monster = raiderOf(world_)});
	setLocalString(child<Label>("labKillMonsterNum"), caughtToday(world_));
	child("labBattleActTime")->as<LiveText>()->refresh();
}

// --- the way to the event

VikingEntranceNode::VikingEntranceNode(Node &layout) : baseView(layout)
{
	auto touch = child<Button>("btnTouch");
	touch->setMovableClickDisabled(true);
	touch->setActionTarget(Ref<Node>(&node));
	touch->setClickCallback([] { gUIMgr->showBox("VikingNavigationView"); });
}

void VikingEntranceNode::onMessageListener()
{
	for (const char *changed : {"MESSAGE_ACTIVITY_BATTLE_MAP_SYNC", "MESSAGE_SYSTEM_UNLOCK", "MESSAGE_SYSTEM_UNLOCK_SYNC"})
		listen(changed, [this] { update(); });
	update();
}

void VikingEntranceNode::setMapType(int world)
{
	world_ = world;
	update();
}

void VikingEntranceNode::update()
{
	auto &event = ctrl<ActivityBattleMapCtrl>();
	Activity activity = event.getActivityByWorld(event.getWorld());
	bool isOn = activity.isOpen(gActivityMapStage::PREPARE) || activity.isOpen(gActivityMapStage::OPEN);
	node.setVisible(isOn && !event.isOpenActivityByWorld(world_) &&
					ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::VIKING_ENTRANCE));
}

} // namespace game
