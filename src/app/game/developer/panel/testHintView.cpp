#include "app/common/read/tipsConfigRead.h"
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

// The first three digits of a dot's number tell its feature.
constexpr auto features = lookup<int, const char *>({{101, "背包"},
													 {102, "寝宫"},
													 {103, "子嗣"},
													 {104, "宴会厅建筑"},
													 {105, "好友"},
													 {106, "城市图标"},
													 {107, "突袭"},
													 {108, "竞技场"},
													 {109, "进贡建筑"},
													 {110, "贸易"},
													 {111, "排行榜"},
													 {112, "日常"},
													 {113, "枢密院"},
													 {114, "寻访"},
													 {115, "英雄"},
													 {116, "主界面底部"},
													 {117, "招募"},
													 {118, "征收"},
													 {119, "政务"},
													 {120, "制造"},
													 {122, "VIP"},
													 {123, "战役"},
													 {124, "商店"},
													 {125, "聊天"},
													 {126, "玩家信息"},
													 {127, "王者之路"},
													 {128, "神迹"},
													 {129, "称号"},
													 {130, "外观"},
													 {131, "活动中心"},
													 {132, "首充"},
													 {133, "问卷"},
													 {134, "七天登录活动"},
													 {135, "新王训练"},
													 {136, "广告激励"},
													 {137, "联盟"},
													 {138, "皇家猎场"},
													 {139, "占星屋"},
													 {140, "图书馆"},
													 {141, "监狱"},
													 {143, "英雄-遣散"},
													 {144, "训练营"},
													 {145, "哨塔"},
													 {148, "皇家学院"},
													 {149, "盛世之路"},
													 {150, "成长基金"},
													 {160, "编队-部队槽位"},
													 {170, "国力"},
													 {180, "主城-图标"},
													 {190, "征战"},
													 {200, "超值特惠"},
													 {210, "首充福利主界面"},
													 {220, "开始对决按钮"},
													 {230, "月赛主题活动"},
													 {240, "主城-图标入口"},
													 {250, "季赛主题活动"},
													 {260, "主城-侧边栏图标入口"},
													 {310, "主城新手活动轮播页"}});
constexpr auto ownNames = lookup<int, const char *>({{10101, "背包-主城背包图标"},
													 {10202, "皇室-建筑"},
													 {10302, "皇室-建筑"},
													 {10402, "皇室-建筑"},
													 {13710, "联盟-远征-查看-波次宝箱"},
													 {24001, "主城-图标入口"},
													 {24003, "主城-图标入口"}});

// The feature, and what the dot is called in the code.
std::string nameOf(int type)
{
	if (auto own = ownNames.find(type))
		return *own;
	std::string element(membersOf<gHintType>().name(type));
	auto feature = features.find(type / 100);
	return element.empty() ? "" : (feature ? std::string(*feature) + "-" : "") + element;
}

struct HintRow {
	int type = 0;
	std::string name;
};

class hintRow : public View {
public:
	using Record = HintRow;
	explicit hintRow(Node &row) : View(row)
	{
		auto &button = static_cast<Button &>(row);
		button.enableClickSound(false);
		button.setSwallowTouches(false);
		button.setMovableClickDisabled(true);
	}
	void init(const HintRow &row, int) { child<Label>("lab")->setString("[" + row.name + "]"); }
	void mark(bool isSelected) { child<Label>("lab")->setTextColor(isSelected ? Color{255, 60, 60} : Color{255, 255, 255}); }
};

class testHintView : public testPanel {
public:
	explicit testHintView(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		std::set<int> types;
		for (const Value &row : tipsConfigRead::getCfgs().items())
			types.insert(row["functionType"].toInt());
		for (auto &member : membersOf<gHintType>())
			if (member.value)
				types.insert(member.value);
		for (int one : types)
			rows_.push_back({one, nameOf(one)});
		child<EditBox>("inputFilter")->addEditBoxEventListener([this](EditBox &box, EditBoxEvent event) {
			if (event == EditBoxEvent::changed)
				show(box.getString());
		});
		show("");
	}

private:
	void show(const std::string &pattern)
	{
		std::vector<HintRow> fitting;
		for (const HintRow &row : rows_)
			if (pattern.empty() || fuzzyMatch(pattern, row.name))
				fitting.push_back(row);
		list_->updateScrollView(
			cellsOf<hintRow>(child("rowHint"), std::move(fitting), [this](hintRow &cell, const HintRow &row, int) {
				cell.mark(selected_ == row.name);
				static_cast<Button &>(cell.node).setClickCallback([this, row] { test(row); });
			}));
		list_->_jumpIndexToTop();
	}

	void test(const HintRow &row)
	{
		HintCtrl::Test result = ctrl<HintCtrl>().testHasHint(row.type);
		child<Label>("labName")->setString("红点名字: " + row.name);
		child<Label>("labResult")->setString(std::string("红点结果: ") + (result.isOn ? "有红点" : "没红点"));
		child<Label>("labCount")->setString("红点数量: " + std::to_string(result.count));
		std::string lines;
		for (auto [trigger, isOn] : result.triggers)
			lines += "触发类型: " + std::to_string(trigger) + "  是否有红点: " + (isOn ? "是" : "否") + "\n";
		child<Label>("labTriggers")->setString(lines);
		selected_ = row.name;
		list_->renderAgain();
	}

	std::vector<HintRow> rows_;
	std::optional<std::string> selected_;
	ViewRef<commonAutoScrollList> list_ = child<ScrollView>("scrollView")->as<commonAutoScrollList>();
};

const Screen<testHintView> screen{"testHintView"};

} // namespace

} // namespace game::developer
