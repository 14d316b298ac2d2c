/*
 * Lists the kinds of red dot and shows, for the one clicked, what HintCtrl says about it. The
 * constructor gathers the types from the tips config and from the gHintType enum and pairs each
 * with its name in HintName. show() filters these rows by the typed pattern and gives each cell a
 * click handler, which leads to test(). That method fills the result labels, remembers the row and
 * has the list drawn again, so that the selected name turns red.
 */
#include "app/common/read/tipsConfigRead.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "engine/base/FuzzyMatch.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

#include <algorithm>
#include <set>

// Asks why a red dot shows, or doesn't.
namespace game::developer {

namespace {

// The feature, and which of its dots.
constexpr auto HintName = lookup<int, const char *>({{gHintType::BAG, "背包-主城背包图标"},
													 {gHintType::BAG_ALL_TAB, "背包-全部页签"},
													 {gHintType::BAG_PROPS_TAB, "背包-道具页签"},
													 {gHintType::BAG_SHARD_TAB, "背包-碎片页签"},
													 {gHintType::BAG_ITEM, "背包-道具"},
													 {gHintType::BAG_SYNTHESIS, "背包-合成"},
													 {gHintType::BAG_ADVANCE, "背包-进阶"},
													 {gHintType::CASTLE, "主界面底部-城堡"},
													 {gHintType::FRIEND, "好友图标"},
													 {gHintType::FRIEND_APPLY, "好友申请"},
													 {gHintType::FRIEND_APPLY_TAB, "好友申请-页签"},
													 {gHintType::FRIEND_BTNGETAll, "好友-一键领取/赠送"},
													 {gHintType::OUTSIDE, "城市图标"},
													 {gHintType::ACTIVITY_INSTANCE, "地下城-活动副本"},
													 {gHintType::ACTIVITY_TABBUTTON, "地下城-页签"},
													 {gHintType::ACTIVITY_CHAPTER, "地下城-活动章节"},
													 {gHintType::COMPETITION_MAIN, "竞技-建筑"},
													 {gHintType::COMPETITION_TROPHY, "竞技-奖杯赛"},
													 {gHintType::COMPETITION_TROPHY_TEAM, "竞技-奖杯赛-防守阵容"},
													 {gHintType::COMPETITION_TROPHY_BOX, "竞技-奖杯赛-宝箱"},
													 {gHintType::PVP_TROPHY, "竞技-奖杯赛入口"},
													 {gHintType::PVP_TOURNAMENT, "竞技-锦标赛入口"},
													 {gHintType::COMPETITION_GROUP, "竞技场-小组赛"},
													 {gHintType::COMPETITION_GROUP_TEAM, "竞技场-小组赛-阵容"},
													 {gHintType::COMPETITION_ALL, "竞技场-全部"},
													 {gHintType::DIPLOMACY, "外交-建筑"},
													 {gHintType::TRADE_MAIN, "贸易-建筑"},
													 {gHintType::TRADE_RECOMMEND, "贸易-推荐"},
													 {gHintType::TRADE_DIAMOND, "贸易-钻石"},
													 {gHintType::TRADE_ITEM, "贸易-商品"},
													 {gHintType::TRADE_RECOMMEND_GIFT, "贸易-推荐-礼包"},
													 {gHintType::TRADE_DIAMOND_PACKAGE, "贸易-钻石-礼包"},
													 {gHintType::OUTSIDE_RANK, "排行榜-城外图标"},
													 {gHintType::RANK, "排行榜"},
													 {gHintType::RANK_VISIT, "排行榜-拜访"},
													 {gHintType::TASK, "日常-图标"},
													 {gHintType::TASK_TAB, "日常-页签"},
													 {gHintType::COUNCIL, "枢密院-建筑"},
													 {gHintType::COUNCIL_DISPATCH, "枢密院-派遣"},
													 {gHintType::COUNCIL_MINISTERS, "枢密院-大臣列表"},
													 {gHintType::COUNCIL_MINISTER, "枢密院-大臣"},
													 {gHintType::COUNCIL_OFFICALBONUSES, "枢密院-官职奖励"},
													 {gHintType::SEARCH, "寻访-建筑"},
													 {gHintType::SEARCH_BTN, "寻访-按钮"},
													 {gHintType::SEARCH_BUILD, "寻访-地点"},
													 {gHintType::SEARCH_ARRAST, "寻访-通缉犯"},
													 {gHintType::HERO, "主界面底部-英雄"},
													 {gHintType::HERO_LIST, "英雄-列表"},
													 {gHintType::HERO_DETAIL_STATE, "英雄-详情-属性"},
													 {gHintType::HERO_DETAIL_SKILL, "英雄-详情-技能"},
													 {gHintType::HERO_STORY, "英雄-故事"},
													 {gHintType::HERO_SKILL_UP, "英雄-技能升级"},
													 {gHintType::HERO_QUALITY_UP, "英雄-升品"},
													 {gHintType::HERO_STORY_SINGE, "英雄-故事-单篇"},
													 {gHintType::HERO_COUNCIL, "英雄-枢密院"},
													 {gHintType::HERO_BREAK, "英雄-突破"},
													 {gHintType::MAIL, "主界面-邮件"},
													 {gHintType::RECRUIT, "招募-建筑"},
													 {gHintType::RECRUIT_POOL, "招募-卡池"},
													 {gHintType::RECRUIT_SINGLE, "招募-单抽"},
													 {gHintType::RECRUIT_TEN, "招募-十连"},
													 {gHintType::RECRUIT_BOX, "招募-宝箱"},
													 {gHintType::COLLECT_MAIN, "征收-建筑"},
													 {gHintType::COLLECT_NUM, "征收-次数"},
													 {gHintType::GOVERNMENT, "政务-建筑"},
													 {gHintType::GOVERNMENT_WISE, "政务-贤者"},
													 {gHintType::GOVERNMENT_BTNADD, "政务-增加次数"},
													 {gHintType::PRODUCE, "制造-建筑"},
													 {gHintType::VIP_REWARD, "VIP-奖励"},
													 {gHintType::BATTLE, "主界面底部-战役"},
													 {gHintType::BOSS_DAILY, "每日BOSS"},
													 {gHintType::BOSS_FESTIVAL, "节日BOSS"},
													 {gHintType::PVE_CHAPTER, "战役地图-章节"},
													 {gHintType::SHOP_MAIN, "商店建筑"},
													 {gHintType::SHOP_TAB, "商店分页"},
													 {gHintType::SHOP_ITEM, "当前商品"},
													 {gHintType::WEAPONBOX_ITEM, "商店-武器箱"},
													 {gHintType::MAIN_HEAD, "玩家信息-主界面头像"},
													 {gHintType::ROLE_CUSTOMER_SERVICE, "玩家信息-客服"},
													 {gHintType::ACADEMY_COUNCIL, "皇家学院-议会"},
													 {gHintType::ACADEMY_LIBRARY, "皇家学院-图书馆"},
													 {gHintType::ACADEMY_MINISTERS, "皇家学院-大臣"},
													 {gHintType::ACADEMY_TOUR, "皇家学院-巡游"},
													 {gHintType::ALLIANCE, "联盟-图标"},
													 {gHintType::ALLIANCE_APPLICATION, "联盟-申请"},
													 {gHintType::ALLIANCE_INTRUSION, "联盟-入侵"},
													 {gHintType::ALLIANCE_MANAGE, "联盟-管理"},
													 {gHintType::ALLIANCE_MESSAGE, "联盟-消息"},
													 {gHintType::ALLIANCE_PRESENT, "联盟-礼物"},
													 {gHintType::ALLIANCE_TAB, "联盟-页签"},
													 {gHintType::ALLIANCE_DUEL_BATTLE, "联盟对决-战斗"},
													 {gHintType::ALLIANCE_DUEL_BUFF, "联盟对决-增益"},
													 {gHintType::ALLIANCE_DUEL_BUFF_FREE, "联盟对决-增益-免费"},
													 {gHintType::ALLIANCE_DUEL_CHECK, "联盟对决-查看"},
													 {gHintType::ALLIANCE_DUEL_DAILY_BOX, "联盟对决-每日宝箱"},
													 {gHintType::ALLIANCE_DUEL_ENTRANCE, "联盟对决-入口"},
													 {gHintType::ALLIANCE_DUEL_HP_BOX, "联盟对决-血量宝箱"},
													 {gHintType::CHAPTER_BATTLE_FREE_SWEEP, "战役地图-免费扫荡"},
													 {gHintType::CHAPTER_BOX, "战役地图-章节宝箱"},
													 {gHintType::CHAPTER_BTN, "战役地图-章节按钮"},
													 {gHintType::CHAPTER_WORLD_BTN, "战役地图-世界按钮"},
													 {gHintType::SECTION_DUEL, "战役地图-据点对决"},
													 {gHintType::DUEL_NEXT, "竞技-对决-下一场"},
													 {gHintType::CHECKIN_FREE_BUTTON, "签到-免费奖励"},
													 {gHintType::CHECKIN_SENIOR_BUTTON, "签到-高级奖励"},
													 {gHintType::CHILD_HEAD, "子嗣-头像"},
													 {gHintType::CYCLE_OPEN_ONCE, "周期活动-开一次"},
													 {gHintType::CYCLE_OPEN_MORE, "周期活动-开多次"},
													 {gHintType::FIRSTCHARGE, "首充"},
													 {gHintType::GROWTHFUND, "成长基金-图标"},
													 {gHintType::GROWTHFUND_TAB, "成长基金-页签"},
													 {gHintType::HUNT, "皇家猎场-建筑"},
													 {gHintType::INVITATION_LOTTERY, "邀请-抽奖"},
													 {gHintType::PATHPROSPER_BOX, "盛世之路-宝箱"},
													 {gHintType::PATHPROSPER_REWARD, "盛世之路-奖励"},
													 {gHintType::PATHPROSPER_TASK, "盛世之路-任务"},
													 {gHintType::PATHPROSPER_ALL, "盛世之路-全部"}});

// The type is what HintCtrl is asked about. The name is what the player of this screen sees and
// filters by, and it also identifies the selected row.
struct HintRow {
	int type = 0;
	std::string name;
};

class hintRow : public View {
public:
	using Record = HintRow;
	explicit hintRow(Node &row) : View(row)
	{
		// The row's node is itself the button, so the whole row can be clicked. The cast relies on
		// the layout: the node rowHint must be a Button.
		auto &button = static_cast<Button &>(row);
		button.enableClickSound(false);
		button.passDrags();
	}
	// The brackets are for display only; the filter and the selection work with the bare name.
	void init(const HintRow &row, int) { child<Label>("lab")->setString("[" + row.name + "]"); }
	// Sets a colour in both cases, so a row that loses the selection turns white at the next
	// drawing.
	void mark(bool isSelected) { child<Label>("lab")->setTextColor(isSelected ? Color{255, 60, 60} : Color{255, 255, 255}); }
};

class testHintView : public testPanel {
public:
	explicit testHintView(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		// A type can occur in many config rows and in the enum as well. The set keeps it once and
		// sorts by number, which gives the list its order.
		std::set<int> types;
		for (const Value &row : tipsConfigRead::getCfgs().items())
			types.insert(row["functionType"].toInt());
		// The enum adds the types that no config row mentions. Its members with the value 0 are
		// left out.
		for (auto &member : membersOf<gHintType>())
			if (member.value)
				types.insert(member.value);
		// The rows are complete after this loop and don't change later, so each filter can start
		// from the whole list.
		for (int one : types)
			rows_.push_back({one, HintName[one]});
		child<EditBox>("inputFilter")->addEditBoxEventListener([this](EditBox &box, EditBoxEvent event) {
			if (event == EditBoxEvent::changed)
				show(box.getString());
		});
		// An empty pattern lets each row through, so the screen opens with the full list.
		show("");
	}

private:
	void show(const std::string &pattern)
	{
		// A fresh list for each pattern, which the cells then take over; rows_ itself stays whole.
		std::vector<HintRow> fitting;
		for (const HintRow &row : rows_)
			if (pattern.empty() || fuzzyMatch(pattern, row.name))
				fitting.push_back(row);
		list_->updateScrollView(
			cellsOf<hintRow>(child("rowHint"), std::move(fitting), [this](hintRow &cell, const HintRow &row, int) {
				// While nothing has been tested, selected_ is unset and equals no name, so no row
				// is red.
				cell.mark(selected_ == row.name);
				// The handler copies the row, since it runs at a later click, when the reference
				// needn't be valid any more. Each drawing sets it anew to match the row that the
				// cell shows.
				static_cast<Button &>(cell.node).setClickCallback([this, row] { test(row); });
			}));
		// Another filter gives other rows, so the old scroll position would mean nothing. A click
		// on a row doesn't come through here and leaves the position alone.
		list_->_jumpIndexToTop();
	}

	// The labels show the state at the moment of the click. Nothing here updates them later, so a
	// dot that has changed since must be clicked again.
	void test(const HintRow &row)
	{
		HintCtrl::Test result = ctrl<HintCtrl>().testHasHint(row.type);
		child<Label>("labName")->setString("红点名字: " + row.name);
		child<Label>("labResult")->setString(std::string("红点结果: ") + (result.isOn ? "有红点" : "没红点"));
		child<Label>("labCount")->setString("红点数量: " + std::to_string(result.count));
		std::string lines;
		// One line for each trigger type and whether it turns the dot on. If there are no
		// triggers, the text stays empty and clears the lines of the dot tested before.
		for (auto [trigger, isOn] : result.triggers)
			lines += "触发类型: " + std::to_string(trigger) + "  是否有红点: " + (isOn ? "是" : "否") + "\n";
		child<Label>("labTriggers")->setString(lines);
		// Must be set before the list is drawn again, because the drawing compares each name with
		// it.
		selected_ = row.name;
		// Moves the red from the former row to this one without running the filter again.
		list_->renderAgain();
	}

	std::vector<HintRow> rows_;
	// Kept across filters: a selected row that a pattern hides is red again once another pattern
	// brings it back.
	std::optional<std::string> selected_;
	// Set before the constructor's body runs, which already needs the list for its first show().
	ViewRef<commonAutoScrollList> list_ = child<ScrollView>("scrollView")->as<commonAutoScrollList>();
};

const Screen<testHintView> testHintViewScreen{"testHintView"};

} // namespace

} // namespace game::developer
