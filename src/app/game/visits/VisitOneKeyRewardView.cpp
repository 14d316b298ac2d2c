/*
 * Shows what one touch brought, a row for each area. onInit builds the rows unseen and starts a
 * video; a frame event in it starts tabScrollViewAction, which brings the rows in from the top and
 * ends with showScrollEnd. The tap that hurries this works through speed_, which the running flow
 * reads again at each row. What wants a celebration of its own is collected in onExitPanel and
 * told by a task of gUIContext.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/visitRead.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/touchPanel.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/visits/levelProgress.h"
#include "app/game/visits/visitCells.h"
#include "app/game/visits/visitLooks.h"
#include "engine/draw/Sprite.h"
#include "engine/media/VideoSprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

namespace game {

// What several visits have brought to one area.
class VisitOneKeyRewardItem : public View {
public:
	explicit VisitOneKeyRewardItem(Node &row) : View(row) {}
	void init(const VisitReward &reward, const Ref<ScrollView> &list)
	{
		reward_ = reward;
		Ref<Node> cells = child("rowRewards");
		// Read here because showScrollEnd clears the flag; the copy decides later whether
		// showItemAni moves the bar.
		isAnimated_ = ctrl<VisitCtrl>().getVisitAllUEFlag();
		visits::showPartners(*cells, reward, list, isAnimated_);
		visits::showResources(*cells, reward, list, 0.8);
		// Touches must go on to the outer list as well, or it could not be dragged where a row's
		// rewards lie.
		child<ScrollView>("RewardScrollView")->setSwallowTouches(false);
		// Comes after both calls above, since partners and resources share these cells.
		child("labNoItem")->setVisible(cells->getChildren().empty());
		int level = ctrl<VisitCtrl>().getBuildingLevel(reward.areaID);
		setLocalString(child<Label>("labBuild"), visits::nameWithLevel(reward.areaID, level));
		child<Label>("labAddExp")->setString("+" + std::to_string(reward.addExp));
		child<Sprite>("iconBuild")->setSpriteFrame(visitRead::getAreaCfg(reward.areaID)["iconBuild"].toText(), false);
		visits::showAreaProgress(*this, reward.areaID);
	}
	// The task name ends in the area's id, so area 3 runs as showBuildProgressAni3 and the bars of
	// several rows can move at once.
	void showItemAni()
	{
		visits::reveal(*child("rowRewards"), 0.05);
		if (isAnimated_)
			visits::growArea(*this, reward_.areaID, reward_.addExp, "showBuildProgressAni" + std::to_string(reward_.areaID), {},
							 0.2);
	}

private:
	VisitReward reward_;
	bool isAnimated_ = false;
};

// What all visits of one touch have brought, area by area. A tap makes it fifteen times as fast; when all has been seen, another
// one closes it.
class VisitOneKeyRewardView : public touchPanel {
public:
	struct Args {
		VisitBatch batch;
		static Args from(const Value &data) { return {fromRecord<VisitBatch>(data)}; }
	};
	explicit VisitOneKeyRewardView(Node &layout) : touchPanel(layout)
	{
		setCantNavigateBack();
		child<Button>("btnSpeedUp")->setClickCallback([this] { speedUp(); });
	}
	void onInit(const Args &args);

private:
	void onExitPanel() override;
	void speedUp();
	Flow<> tabScrollViewAction(vandoContext &);
	void showScrollEnd();

	VisitBatch batch_;
	// Plain pointers: the nodes are held by list_, into which onInit puts them. Their order is
	// that of the sorted visitRewardList.
	std::vector<VisitOneKeyRewardItem *> rows_; // from the top
	Ref<VideoSprite> video_ = make<VideoSprite>();
	Ref<ScrollView> list_ = child<ScrollView>("scrollView");
	double speed_ = 1;
	// Set at the first row brought in after the tap, so that the list scrolls to its end just
	// once.
	bool isAtBottom_ = false;
};

const Screen<VisitOneKeyRewardView> visitOneKeyRewardViewScreen{"VisitOneKeyRewardView"};

void VisitOneKeyRewardView::onInit(const Args &args)
{
	constexpr double rowHeight = 230, margin = 15;
	batch_ = args.batch;
	setLocalString(child<Label>("labTip"), i18nt(449043, {{"num", batch_.visitCount}}));
	for (const char *tip : {"labTip", "nodeBottomTips"}) // until the rows come
		child(tip)->setVisible(false);
	std::ranges::sort(batch_.visitRewardList, {}, &VisitReward::areaID);

	size_t count = batch_.visitRewardList.size();
	// Two rows need 230 * 2 + 30 = 490; in a list 700 high the sheet then loses 210.
	double needed = rowHeight * double(count) + 2 * margin;
	if (double empty = list_->getContentSize().height - needed; empty > 0) { // few rows: the sheet is as high as they are
		Size sheet = child("nodeMain")->getContentSize();
		child("nodeMain")->setContentSize(sheet.width, sheet.height - empty);
	}
	Size view = list_->getContentSize();
	double height = std::max(view.height, needed);
	list_->setInnerContainerSize({view.width, height});
	Ref<Node> first = child("nodeRewardItem");
	first->setVisible(false);
	for (size_t i = 0; i < count; i++) {
		Ref<Node> row = first->clone();
		row->setVisible(true);
		row->setAnchorPoint({0.5, 1});
		// The anchor is the top edge and y counts from the bottom: three rows in a height of 720
		// stand at 705, 475 and 245, and the last ends at 15, the margin.
		row->setPosition(view.width / 2, height - margin - rowHeight * double(i));
		list_->addChild(row);
		rows_.push_back(row->as<VisitOneKeyRewardItem>());
		rows_.back()->init(batch_.visitRewardList[i], list_);
		row->setCascadeOpacityEnabledEx(true);
		row->setOpacity(0);
	}
	list_->jumpToTop();

	video_->setFile(videoPath(count > 1 ? "vfx_visit_OneKeyAward_002" : "vfx_visit_OneKeyAward_001"));
	video_->setPlayCompletePause(true);
	constexpr int settles = 18; // the frame from which the light only fades
	// The rows come with this frame and do not wait for the end of the video.
	video_->addFrameEvent(settles, "rows");
	video_->setFrameEventCallback(*this, [this](const std::string &) {
		for (const char *tip : {"labTip", "nodeBottomTips"})
			child(tip)->setVisible(true);
		child("txtQuit")->stopAllActions();
		child("txtQuit")->setOpacity(0);
		child("txtQuit")->run(fadeIn(0.3));
		c().call("VisitOneKeyRewardView_ScrollViewActionKey", flow(this, &VisitOneKeyRewardView::tabScrollViewAction));
	});
	child("nodeOneKeyVideo")->addChild(video_);
	video_->start();
	if (batch_.miracleType > 0)
		GlobalAniMgr::showMiracleAni(batch_.miracleType, batch_.miracleCount, 1.2);
	soundAux->playName("sound_search_instant_begin");
}

// Takes effect from the next step of the flow on: a delay already begun keeps its length.
void VisitOneKeyRewardView::speedUp()
{
	constexpr int factor = 15;
	speed_ = factor;
	video_->setSpeed(factor, 1);
	child("btnSpeedUp")->setVisible(false);
}

// At normal speed the first two rows fade in for 0.4 s each, and the later ones wait for a scroll
// first. Of five rows the third scrolls to 33 percent in 0.2 s, then the fourth to 67 and the
// fifth to 100 in 0.4 s each. After the tap there are no such waits, and a fade of 0.2 s takes
// about 0.013 s.
Flow<> VisitOneKeyRewardView::tabScrollViewAction(vandoContext &)
{
	constexpr size_t seen = 2; // rows that stand in the view from the beginning
	for (size_t i = 0; i < rows_.size(); i++) {
		// The exchange is reached just while speed_ is above 1; later rows then fail both
		// conditions and come without scrolling.
		if (speed_ > 1 && !std::exchange(isAtBottom_, true))
			list_->scrollToBottom(0.3, true);
		else if (speed_ == 1 && i >= seen) {
			// The divisor is at least 1, because i >= seen means that there are more than two
			// rows.
			double percent = 100.0 * double(i - seen + 1) / double(rows_.size() - seen), moves = i == seen ? 0.2 : 0.4;
			list_->scrollToPercentVertical(percent, moves, true);
			co_await g_t::delay(moves);
		}
		double seconds = (i < seen ? 0.4 : i == seen ? 0.3 : 0.2) / speed_;
		rows_[i]->node.run(fadeIn(seconds));
		rows_[i]->showItemAni();
		co_await g_t::delay(seconds);
		if (i > seen)
			co_await g_t::delay(0.1 / speed_);
	}
	showScrollEnd();
}

// Runs when the last row is in. The rows have read the flag by then, so it can be cleared; the
// blocking node goes when showLevelUps calls back.
void VisitOneKeyRewardView::showScrollEnd()
{
	GlobalAniMgr::stopMiracleAni(true); // its banner would cover the popups that follow
	ctrl<VisitCtrl>().setVisitAllUEFlag(false);
	// The view may be gone by the time of the callback, hence the ViewRef and the test.
	visits::showLevelUps(batch_.levelUpDatas, 0.1, [view = ViewRef<VisitOneKeyRewardView>(this)] {
		if (!view)
			return;
		view->child("btnSpeedUp")->setVisible(false);
		view->child("btnBlockView")->setVisible(false);
	});
	std::vector<VisitReward::Intimacy> met;
	for (const VisitReward &area : batch_.visitRewardList)
		met.insert(met.end(), area.haremIntimateList.begin(), area.haremIntimateList.end());
	visits::showCloser(met);
}

// What wants a celebration of its own: stories, partners won, who was caught, and what those have paid who were judged at once.
void VisitOneKeyRewardView::onExitPanel()
{
	GlobalAniMgr::stopMiracleAni();
	gUIContext->stop(visits::levelUpTask);
	Value rewards = Value::list(), fines = Value::list();
	// Serves as a tally in which an entry is struck out for each arrest it accounts for. If
	// prisoner 7 was caught three times and judged once, two of him remain for rewards.
	std::vector<int64_t> judged;
	for (const VisitSpecial &special : batch_.specialRes)
		judged.insert(judged.end(), special.judged.begin(), special.judged.end());
	for (const VisitReward &area : batch_.visitRewardList) {
		for (int64_t partnerID : area.marryPartnerList)
			rewards.push(Value::list({int(ResourceTypeEnum::PARTNER), partnerID, 1}));
		for (const Value &thing : area.resources.items())
			for (int64_t i = 0; thing["type"] == int(ResourceTypeEnum::PRISONER) && i < thing["count"].toWhole(); i++)
				if (auto gone = std::ranges::find(judged, thing["id"].toWhole()); gone != judged.end())
					judged.erase(gone);
				else
					rewards.push(Value::list({thing["type"], thing["id"], 1}));
	}
	for (const ItemInfo &fine : visits::judgementOf(batch_.specialRes))
		fines.push(fine.toValue());
	// Lives in gUIContext and holds copies, because this view is closing. It looks every 0.1 s
	// whether closerTask has ended, then tells the stories, then shows the rewards and fines, and
	// comes last to the tip about power, so that they follow one another.
	gUIContext->call(visits::storyTask, flow([batch = batch_, rewards, fines](Context &c) -> Flow<> {
						 while (gUIContext->hasSub(visits::closerTask))
							 co_await g_t::delay(0.1);
						 co_await c.call("stories", visits::tellStories(batch));
						 if (!rewards.empty() || !fines.empty())
							 gameUtil::commonShowReward(
								 {.rewards = rewards, .showType = gameUtil::ViewType::VISIT, .judgementList = fines});
						 ZadaDShowKingdomPowerTip({KingdomPowerEnum::VISIT, KingdomPowerEnum::HAREM});
					 }));
}

} // namespace game
