#include "app/game/activityChapter/ActivitySectionNode.h"

#include "app/common/Cd/LiveText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityRead.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/whenInFront.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/events/EventCards.h"
#include "engine/node/Actions.h"

namespace game {

static constexpr SectionStyle mapStyle{.passed = {"bg_copy_07", "bg_copy_12"},
									   .current = {"bg_copy_09", "bg_copy_13"},
									   .locked = {"bg_copy_10", "bg_copy_14"},
									   .enough = "10_CHANGGUI",
									   .missing = "105_JINGSHI"};

ActivitySectionNode::ActivitySectionNode(Node &on)
	: View(on), list_(child<ScrollView>("sectionScrollView"), child("nodeSection01"),
					  {mapStyle, commonAutoScrollList::AppearAniType::ForceFadeAppear, 25, 40}, [this] { onBtnBack(); })
{
	child<Button>("btnIntroduce")->setClickCallback([this] {
		showDescription(activityChapterRead::getCfg(chapterID_)["introduceID"].toInt());
	});
}

void ActivitySectionNode::initData(int chapterID)
{
	chapterID_ = chapterID;
	constexpr int levelAlone = 2;
	Value row = activityChapterRead::getCfg(chapterID);
	setLocalString(child<Label>("txtChapterTitle"),
				   row["userInterface"] == levelAlone ? i18nt(row["level"]) : activityChapterRead::getTitle(chapterID), true);
	child("txtChapterTime")->as<LiveText>()->show([chapterID] {
		return timeLeftText(ctrl<ActivityChapterCtrl>().getActivityChapterByID(chapterID).getNextTimestamp());
	});
	reloadAndRefreshList();
}

void ActivitySectionNode::reloadAndRefreshList()
{
	list_.fill(chapterID_);
	whenInFront(node, [chapterID = chapterID_] { showNextChapterTip(chapterID); });
}

void ActivitySectionNode::onActivityChapterSync()
{
	if (!ctrl<ActivityChapterCtrl>().getHasChapterData(chapterID_))
		return; // the link has just healed: the events are known before their chapters
	if (!ctrl<ActivityChapterCtrl>().getActivityChapterByID(chapterID_).isEnd())
		return reloadAndRefreshList();
	ZadaDShowMsgTip(i18nt(781006, {{"activity_name", activityChapterRead::getTitle(chapterID_)}}));
}

void ActivitySectionNode::onBtnBack()
{
	closeCallback_();
	hide();
}

void ActivitySectionNode::show(bool isAnimation)
{
	node.setVisible(true);
	Ref<Node> info = child("nodeChapterInfo");
	info->stopAllActions();
	info->setCascadeOpacityEnabledEx(true);
	info->setOpacity(isAnimation ? 0 : 255);
	if (isAnimation)
		info->run(fadeIn(0.3));
}

void ActivitySectionNode::hide()
{
	node.setVisible(false);
}

} // namespace game
