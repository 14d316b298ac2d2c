/*
 * Keeps several task pages in one layout and shows one of them at a time. A fixed table ties each
 * tab to its page, its hint and the condition under which it appears. buildTabs makes the bar from
 * the rows whose condition holds, the bar reports a tag to choose, and choose shows that page,
 * hides the others and has it fill itself. onInit stores the requested tag before building,
 * because buildTabs reads it. An unlock of one of the systems behind the tabs builds the bar anew.
 */
#include "app/game/MultipleTaskViews/MultipleTaskView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/MultipleTaskViews/AchievementView.h"
#include "app/game/MultipleTaskViews/BountyChestView.h"
#include "app/game/MultipleTaskViews/DailyTaskView.h"
#include "app/game/MultipleTaskViews/MissionChapterView.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MissionChapterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/mainBars/mainBtn.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<MultipleTaskView> multipleTaskViewScreen{"MultipleTaskView"};

using MultipleTaskConfig::TabHint;
using MultipleTaskConfig::TaskTag;
using SystemDef::SystemID;

const MainBtnWay missions{
	SystemID::CHAPTER_MISSION,
	{.enter = [] { ctrl<SystemJumpCtrl>().enterSystem(SystemID::CHAPTER_MISSION, TaskTag::CHAPTER_MISSION); },
	 .isOver = [] { return ctrl<MissionChapterCtrl>().hasAll(); }}};

// The page classes differ, so a row holds a function that yields its page as a TaskPage. isShown
// is a function too: it is asked again at each build, as systems unlock during play.
struct MultipleTaskView::Tab {
	int tag, hint, title;
	const char *node;
	TaskPage &(*page)(Node &node);
	bool (*isShown)();
	const char *log;
};

template <class Page> static TaskPage &pageOn(Node &node)
{
	return *node.as<Page>();
}

const std::vector<MultipleTaskView::Tab> &MultipleTaskView::allTabs()
{
	// The order of the rows is the order of the tabs, and it also decides which tab defaultTag
	// takes first. The lambdas capture nothing, or they could not turn into the plain function
	// pointers of Tab.
	static const std::vector<Tab> tabs{
		{TaskTag::CHAPTER_MISSION, TabHint::CHAPTER_MISSION, 842200, "nodeMainChapterMission", pageOn<MissionChapterView>,
		 [] { return ctrl<SystemUnlockCtrl>().isUnlock(SystemID::CHAPTER_MISSION) && ctrl<MissionChapterCtrl>().canShow(); },
		 "Click.Main"},
		{TaskTag::BOUNTYCHEST, TabHint::BOUNTYCHEST, 725000, "nodeBountyChest", pageOn<BountyChestView>,
		 [] { return ctrl<SystemUnlockCtrl>().isShow(SystemID::BOUNTYCHEST); }, "Click.Box"},
		{TaskTag::DAILYTASK, TabHint::DAILYTASK, 980010, "nodeDailyTask", pageOn<DailyTaskView>,
		 [] { return ctrl<SystemUnlockCtrl>().isShow(SystemID::TASK); }, "Click.Daily"},
		{TaskTag::ACHIEVEMENT, TabHint::ACHIEVEMENT, 980012, "nodeAchievement", pageOn<AchievementView>,
		 [] { return ctrl<SystemUnlockCtrl>().isShow(SystemID::TASK); }, "Click.Weekly"}};
	return tabs;
}

MultipleTaskView::MultipleTaskView(Node &layout) : touchPanel(layout)
{
	constexpr double tallest = 1150; // on higher screens there is room beside the box to tap on
	child("btnClose")->setVisible(director().screen().size.height <= tallest);
	child<Button>("btnClose")->setClickCallback([this] { closePanel(); });
	// With its node hidden a page passes over updateView, so none fills before choose has shown
	// it.
	for (const Tab &tab : allTabs())
		page(tab).node.setVisible(false);
}

void MultipleTaskView::onInit(const Args &args)
{
	// The tag comes either inside cfg, as in a jump, or bare. Tags begin at 1, which leaves 0 to
	// mean that no tab was asked for.
	assignTag_ = (args["cfg"] ? args["cfg"]["tag"] : args).toInt();
	buildTabs();
}

void MultipleTaskView::onJump(const Value &param)
{
	// Without a tab to show, buildTabs makes no bar, hence the test.
	if (bar_ && param["cfg"])
		bar_->changeCurrentTag(param["cfg"]["tag"]);
}

Ref<Node> MultipleTaskView::gameGuide_getTarget(const std::string &item)
{
	if (item != "mission")
		return touchPanel::gameGuide_getTarget(item);
	return child("nodeMainChapterMission")->as<MissionChapterView>()->getFirstMissionItem();
}

void MultipleTaskView::onMessageListener()
{
	listen("MESSAGE_SYSTEM_UNLOCK", [this](const Value &message) {
		// Three systems cover four tabs, as the daily tasks and the achievements both hang on
		// TASK.
		for (int system : {SystemID::TASK, SystemID::CHAPTER_MISSION, SystemID::BOUNTYCHEST})
			if (message["systemID"] == system)
				buildTabs();
	});
}

void MultipleTaskView::onRestore()
{
	for (const Tab &tab : allTabs())
		page(tab).updateView();
}

TaskPage &MultipleTaskView::page(const Tab &tab) const
{
	return tab.page(*child(tab.node));
}

void MultipleTaskView::buildTabs()
{
	// The old bar has to go first, or it would stay under nodeTagParent beside the new one.
	if (bar_)
		bar_->node.removeFromParent();
	std::vector<Tab> shown;
	std::vector<commonTagNode::Tag> tags;
	for (const Tab &tab : allTabs())
		if (tab.isShown()) {
			shown.push_back(tab);
			tags.push_back({tab.tag, i18nt(tab.title), gHintType::TASK_TAB, tab.hint});
		}
	if (shown.empty())
		return;
	bar_ = commonTagNode::create();
	child("nodeTagParent")->addChild(Ref<Node>(&bar_->node));
	bar_->initTagData({.tagList = tags,
					   .tagCallBack = [this](const Value &tag) { choose(tag.toInt()); },
					   .iconWidth = 140,
					   .isAdaptWidth = false,
					   .isUppercase = true,
					   .padding = 5,
					   .isCenter = true});
	bar_->resetTag();
	// choose is called from the bar's callback alone, so this is also what brings up the first
	// page. A requested tag goes before the default.
	bar_->changeCurrentTag(assignTag_ ? assignTag_ : defaultTag(shown));
	bar_->node.setVisible(!gGameGuide->hasMainStep());
}

// Where something waits; a guide leads to the first.
int MultipleTaskView::defaultTag(const std::vector<Tab> &shown) const
{
	// Example: chapter (1) and daily (3) are shown and only daily has a hint, so the hub begins at
	// 3; while a guide runs it begins at 1.
	if (!gGameGuide->hasGuide())
		for (const Tab &tab : shown)
			if (ctrl<HintCtrl>().hasHint(gHintType::TASK_TAB, tab.hint))
				return tab.tag;
	// front() needs at least one row; buildTabs has already returned if there is none.
	return shown.front().tag;
}

void MultipleTaskView::choose(int tag)
{
	// selected_ outlives the bar: when a rebuilt bar reports the same tag, the page is not filled
	// or logged again.
	if (tag == selected_)
		return;
	selected_ = tag;
	for (const Tab &tab : allTabs()) {
		TaskPage &one = page(tab);
		// Visibility must be set before updateView below, which does nothing on a hidden node.
		one.node.setVisible(tab.tag == tag);
		if (tab.tag != tag)
			continue;
		setLocalString(child<Label>("labTitle"), i18nt(tab.title), true);
		child("nodeTitle")->setVisible(tag != TaskTag::CHAPTER_MISSION);
		one.updateView();
		native::logEvent(tab.log);
	}
}

} // namespace game
