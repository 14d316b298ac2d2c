#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/collectRead.h"
#include "app/common/read/mainUIRead.h"
#include "app/constdef/FunctionDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/commonView/lists/powerMilestones.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/FunctionUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"
#include "server/PlayerEnum.h"

#include <algorithm>

namespace game {

namespace {

using JumpDef::JumpID;
using SystemDef::SystemID;

enum Page { SOURCES = 1, MILESTONES };

// What makes a kingdom strong, and where one works on it.
struct PowerSource {
	int type, systemID, jumpID;
	const char *icon;
	int64_t power = 0;
};
constexpr PowerSource sources[] = {
	{KingdomPowerEnum::HERO, SystemID::HERO, JumpID::HERO, "icon_swords"},
	{KingdomPowerEnum::COUNCIL, SystemID::COUNCIL, JumpID::COUNCIL, "icon_scroll"},
	{KingdomPowerEnum::GUARD, SystemID::GUARD, JumpID::GUARD, "icon_shield"},
	{KingdomPowerEnum::HAREM, SystemID::BEDROOM, JumpID::BEDROOM, "icon_heart"},
	{KingdomPowerEnum::VISIT, SystemID::VISIT_NEW, JumpID::VISIT, "icon_map"},
	{KingdomPowerEnum::CHILD, SystemID::PRINCE, JumpID::PRINCE, "icon_people"},
	{KingdomPowerEnum::REPORT, SystemID::CONGRESS, JumpID::CONGRESS, "icon_crown"},
	{KingdomPowerEnum::SYNTHESIS, SystemID::PRODUCE, JumpID::PRODUCE, "icon_hammer"},
};

std::vector<PowerSource> strongestFirst()
{
	std::vector<PowerSource> all;
	for (PowerSource source : sources)
		if (SystemUnlockCtrl::isBuilt(source.systemID)) {
			source.power = ctrl<KingdomPowerCtrl>().getPower(source.type);
			all.push_back(source);
		}
	std::ranges::stable_sort(all, std::greater(), &PowerSource::power);
	return all;
}

// A source: how much it gives, as a number and as a share, and the way there. One that isn't open yet says what opens it.
class PowerSourceRow : public View {
public:
	using Record = PowerSource;
	explicit PowerSourceRow(Node &row) : View(row)
	{
		child<Button>("btnGo")->passDrags();
		child<Button>("btnGo")->setClickCallback([this] { ctrl<SystemJumpCtrl>().JumpTo(jumpID_); });
	}
	void init(const PowerSource &source, int)
	{
		jumpID_ = source.jumpID;
		int64_t total = std::max<int64_t>(ctrl<KingdomPowerCtrl>().getTotalPower(), 1);
		bool isOpen = ctrl<SystemUnlockCtrl>().isUnlock(source.systemID);
		child<Sprite>("iconSource")->setSpriteFrame(source.icon, false);
		setLocalString(child<Label>("labSource"), mainUIRead::getBtnName(source.systemID));
		child<Label>("labPower")->setString(groupThousands(source.power));
		child<ProgressBar>("barShare")->setPercent(100.0 * double(source.power) / double(total));
		child("btnGo")->setVisible(isOpen);
		child("labLocked")->setVisible(!isOpen);
		if (!isOpen)
			setLocalString(child<Label>("labLocked"), ctrl<SystemUnlockCtrl>().getUnlockDesc(source.systemID));
	}

private:
	int jumpID_ = 0;
};

} // namespace

// What the kingdom's power consists of, with a way to each part, and the strengths that add to its income for good.
class KingdomPowerMainView : public topBarPanel {
public:
	explicit KingdomPowerMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, mainUIRead::getBtnName(SystemID::KINGDOM_POWER));
		setTopBarDetail(introduceDef::SystemIntroduceType::KINGDOM_POWER);
		std::vector<commonTagNode::Tag> tags;
		if (ctrl<FunctionUnlockCtrl>().isShowFunction(FunctionDef::FunctionID::KingdomPowerPage1))
			tags.push_back({SOURCES, i18nt("power_sources")});
		if (ctrl<FunctionUnlockCtrl>().isShowFunction(FunctionDef::FunctionID::KingdomPowerPage2))
			tags.push_back({MILESTONES, i18nt("power_milestones")});
		child("nodeTagParent")
			->as<commonTagNode>()
			->initTagData({.tagList = tags,
						   .tagCallBack = [this](const Value &) { fill(); },
						   .iconWidth = 230,
						   .isAdaptWidth = false,
						   .isCenter = true});
	}
	void onInit() { child("nodeTagParent")->as<commonTagNode>()->changeCurrentTag(SOURCES); }

private:
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_KINGDOM_POWER_CHANGE", "MESSAGE_SYSTEM_UNLOCK"})
			listen(changed, [this] { fill(); });
	}
	void onRestore() override { fill(); }

	void fill()
	{
		bool isSources = child("nodeTagParent")->as<commonTagNode>()->getCurrentTag() == int(SOURCES);
		child("scrollSources")->setVisible(isSources);
		child("scrollMilestones")->setVisible(!isSources);
		child("labForGood")->setVisible(!isSources);
		auto &power = ctrl<KingdomPowerCtrl>();
		int64_t total = power.getTotalPower(), highest = power.getHighestPower();
		child<Label>("labTotal")->setString(groupThousands(total));
		if (isSources) {
			child("labHighest")->setVisible(highest > total);
			setLocalString(child<Label>("labHighest"), i18nt("power_highest", {{"num", groupThousands(highest)}}));
			child<ScrollView>("scrollSources")
				->as<commonAutoScrollList>()
				->updateScrollView(cellsOf<PowerSourceRow>(child("itemSource"), strongestFirst()),
								   {.paddingTop = 6, .paddingBottom = 8});
		} else {
			showMilestones(total, highest);
		}
	}

	// What comes next stands above what he has. That he keeps, even if his power sinks.
	void showMilestones(int64_t total, int64_t highest)
	{
		std::vector<collectBonusPowerListItem::Record> entries;
		const std::vector<Value> rows = kingdomPowerRead::getShowCfgAll();
		for (const Value &row : rows)
			entries.push_back({row, row["needPower"].toWhole() <= highest, int(rows.size())});
		std::ranges::stable_partition(entries, [](auto &entry) { return !entry.isFinish; });
		bool isMore = !entries.empty() && !entries.front().isFinish;
		child("labHighest")->setVisible(isMore);
		if (isMore)
			setLocalString(child<Label>("labHighest"),
						   i18nt("power_to_go", {{"num", groupThousands(entries.front().cfg["needPower"].toWhole() - total)}}));
		child<ScrollView>("scrollMilestones")
			->as<commonScrollView>()
			->init(cellsOf<collectBonusPowerListItem>(child("itemMilestone"), std::move(entries)), {});
	}
};

const Screen<KingdomPowerMainView> kingdomPowerMainViewScreen{"KingdomPowerMainView"};

} // namespace game
