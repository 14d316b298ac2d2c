/*
 * Puts two kinds of passing banner on the running scene: how a task gets on, and by how much the
 * kingdom's power has changed. A task tip that gets through the checks goes to one run of
 * PromptTaskTipMgr under gUIContext; the first tip starts that run, later ones wait in its queue,
 * merge with a waiting tip or move the bar on show. The run ends with its queue, and the next tip
 * starts another. Power banners have no queue: a new one removes the last, found in the scene by
 * its name.
 */
#include "app/game/commonView/boxes/progressTips.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/targetTipsRead.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/touchPanel.h"
#include "app/common/ui/valueAnimations.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/commonView/controls/commonScore.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

#include <deque>

namespace game {

namespace {

constexpr const char *taskRun = "TabName_PromptTaskTipMgrShow", *powerBanner = "NationalPowerUp";

struct TaskTip {
	Value cfg;
	TaskProgress progress;
	// Tells whether two tips are about the same task. {0, 0} stands for none, as tips with a zero
	// type or id are turned away.
	std::pair<int, int64_t> task = {}; // its type and id
};

// Shows the banners of tasks, those first that are complete; the queue ends with the run. A task has one banner, however many
// deeds an action does for it.
class PromptTaskTipMgr : public vandoContext {
public:
	explicit PromptTaskTipMgr(const TaskTip &first) : tipsDataList{first} {}
	STEPS(PromptTaskTipMgr, s1, final)
	void add(TaskTip tip);

private:
	void s1() { call("banners", flow(this, &PromptTaskTipMgr::showAll)); }
	void final()
	{
		if (shown_)
			shown_->removeFromParent();
	}
	Flow<> showAll(vandoContext &);
	std::deque<TaskTip> tipsDataList;
	TaskTip shownTip_;
	Ref<Node> shown_; // while it stays
	double seen_ = 0; // seconds
};

// The ground appears from left to right.
void wipe(const Ref<Node> &ground)
{
	// The mask is 1.6 grounds wide. Measured from its middle, its right edge starts at -1 + 0.8 =
	// -0.2 widths, off the ground, and at the end it spans -0.3 to 1.3 and covers it.
	constexpr double waits = 10.0 / 60, seconds = 11.0 / 60;
	Size size = ground->getContentSize();
	Ref<Sprite> mask = make<Sprite>("maskTest", Size{size.width * 1.6, size.height * 2});
	mask->setVisible(false);
	mask->setPosition(-size.width, size.height / 2);
	ground->addChild(mask);
	ground->setMask(mask);
	// The raw pointer avoids a ring of owners: the ground holds the mask, the mask its action, and
	// a Ref in the action would hold the ground.
	mask->run(sequence({delay(waits), moveTo(seconds, {size.width / 2, size.height / 2}),
						call([ground = ground.get()] { ground->setMask(nullptr); }), removeSelf()}));
}

// The frame turns in during the first 0.2 s, the ground follows from 0.17 to 0.35 s, and texts and
// icon fade in from 0.2 to 0.4 s.
void enter(Node &banner)
{
	constexpr double seconds = 0.2;
	for (const char *part : {"labTitle", "labDesc", "nodeExp", "iconHook"})
		UIUtil::fadeInShowNode(banner.find(part), {.fadeInTime = seconds, .delayTime = seconds});
	Ref<Node> frame = View::childOf<Node>(banner, "nodeBgFrame");
	frame->setCascadeOpacityEnabledEx(true);
	frame->setRotation(-90);
	frame->setScale(0.5);
	frame->setOpacity(127.5);
	frame->run(together({scaleTo(seconds, 1), rotateBy(seconds, 90), fadeIn(seconds)}));
	wipe(View::childOf<Node>(banner, "bgBase"));
}

void writeProgress(Node &banner, int64_t done, int64_t all)
{
	View::childOf<Label>(banner, "labNum")->setString(groupThousands(done) + "/" + groupThousands(all));
}

// From where the bar stands.
void raiseBar(Node &banner, const TaskProgress &progress)
{
	constexpr double waits = 0.4;
	constexpr const char *rise = "TaskTipBarIncreaseAction";
	auto bar = View::childOf<ProgressBar>(banner, "nodeProgressBar");
	View::childOf<Label>(banner, "labExp")->setString("+" + groupThousands(progress.addProgress));
	if (progress.allProgress <= 0)
		return;
	bar->after(waits, [bar, banner = Ref<Node>(&banner), all = progress.allProgress, done = progress.curProgress] {
		// A second deed may start a rise while the first still runs; both would write the same bar
		// and number.
		UIUtil::stopBarIncreaseAction(rise);
		UIUtil::playBarIncreaseAction(
			{.bar = bar, .toPercent = 100 * double(done) / double(all)},
			[banner, all](double percent) {
				// The way from number to percent and back can end a hair low, say at 6.9999999999
				// for 7, and floor would write 6.
				writeProgress(*banner, int64_t(std::floor(double(all) * percent / 100 + 1e-6)), all);
			},
			rise);
	});
}

void showBar(Node &banner, const TaskProgress &progress)
{
	// Starts before the whole gain: deeds that led to 3 (+1) and 5 (+2), merged in the queue, give
	// 5 - 3 = 2, and the bar rises to 5.
	int64_t before = progress.curProgress - progress.addProgress;
	writeProgress(banner, before, progress.allProgress);
	View::childOf<ProgressBar>(banner, "nodeProgressBar")
		->setPercent(progress.allProgress > 0 ? 100 * double(before) / double(progress.allProgress) : 0);
	raiseBar(banner, progress);
}

// The lower left: titles, faces and results stand further up. A box has its buttons there, and may open at any time.
void placeBanner(Node &banner)
{
	constexpr double left = 20, above = 212, belowBox = 56;
	bool isBoxOpen = dynamic_cast<touchPanel *>(gUIMgr->getStackTop().get());
	banner.setPosition(left, director().screen().insets.bottom + (isBoxOpen ? belowBox : above));
}

Ref<Node> createTipItem(const TaskTip &tip)
{
	constexpr int aboveAll = 10000;
	const TaskProgress &progress = tip.progress;
	Ref<Node> banner = loadLayout("nodeTaskTip");
	auto pick = [&](const char *complete, const char *running) { return tip.cfg[progress.isComplete ? complete : running]; };
	View::childOf<Node>(*banner, "nodeExp")->setVisible(!progress.isComplete);
	for (const char *part : {"labDesc", "iconHook"})
		View::childOf<Node>(*banner, part)->setVisible(progress.isComplete);
	setLocalString(View::childOf<Label>(*banner, "labTitle"),
				   progress.what && !progress.isComplete
					   ? progress.what
					   : i18nt(pick("tipsTextTitle", "tipsTextProgress"), {{"num", progress.curProgress}}));
	View::childOf<Sprite>(*banner, "bgIcon")
		->setSpriteFrame(resourceRead::getIcon(pick("tipIcon", "tipIconProgress").toWhole()), false);
	if (progress.isComplete)
		setLocalString(View::childOf<Label>(*banner, "labDesc"),
					   progress.what ? progress.what
									 : i18nt(tip.cfg["tipsText"],
											 {{tip.cfg["tipsSpecialNum"] == 1 ? "sections" : "num", progress.curProgress}}));
	else
		showBar(*banner, progress);
	director().scene().addChild(banner, aboveAll, "PromptTaskTip");
	banner->setCascadeOpacityEnabledEx(true);
	enter(*banner);
	return banner;
}

// Banners would lie on the heroes of a battle and on its buttons, and on what is said in a story or at a celebration.
bool isElsewhere()
{
	auto top = gUIMgr->getStackTop();
	auto screen = top ? Screens::find(top->_name) : nullptr;
	return isFighting() || gUIMgr->getByName("gamePlotView") ||
		   (screen && (screen->layout == "troopSelectBase" || screen->layout == "Celebration"));
}

// A deed for the running task on show moves its bar at once. Otherwise the tip takes over the gain
// of a waiting one for the same task and replaces it; the completion of the shown task thus gets a
// banner of its own.
void PromptTaskTipMgr::add(TaskTip tip)
{
	bool isComplete = tip.progress.isComplete;
	if (shown_ && shownTip_.task == tip.task && !isComplete && !shownTip_.progress.isComplete) {
		tip.progress.addProgress += shownTip_.progress.addProgress;
		shownTip_ = tip;
		if (tipsDataList.empty()) // else its time is over as it would have been
			seen_ = 0;
		return raiseBar(*shown_, tip.progress);
	}
	auto same = std::ranges::find(tipsDataList, tip.task, &TaskTip::task);
	if (same != tipsDataList.end()) {
		tip.progress.addProgress += same->progress.addProgress;
		// erase invalidates the old iterator and returns the next place, where a running tip goes
		// back in; without a waiting one, same is the end.
		same = tipsDataList.erase(same);
	}
	auto isUnderWay = [](const TaskTip &one) { return !one.progress.isComplete; };
	// A complete tip goes before the first running one: with A complete and B, C running, the
	// completion of C gives A, C, B.
	tipsDataList.insert(isComplete ? std::ranges::find_if(tipsDataList, isUnderWay) : same, tip);
}

Flow<> PromptTaskTipMgr::showAll(vandoContext &)
{
	constexpr double settles = 0.6, stays = 1.5, looks = 0.1, leaves = 0.5, apart = 0.1, rise = 64;
	while (!tipsDataList.empty()) {
		// The tip stays queued during the wait, so deeds of the same action can still merge with
		// it or overtake it.
		do
			co_await g_t::delay(settles);
		while (isElsewhere());
		if (gGameGuide && gGameGuide->hasGuide()) // whoever is led has enough to look at
			co_return;
		shownTip_ = tipsDataList.front();
		tipsDataList.pop_front();
		shown_ = createTipItem(shownTip_);
		for (seen_ = 0; seen_ < stays && !isElsewhere(); seen_ += looks) {
			placeBanner(*shown_);
			co_await g_t::delay(looks);
		}
		if (!shown_)
			co_return;
		// shown_ still points at the leaving banner; the emptied task, which matches no tip, keeps
		// add from writing into it.
		shownTip_ = {}; // what comes from now on is told by the next one
		shown_->run(sequence({together({moveBy(leaves, {0, rise}), fadeOut(leaves)}), removeSelf()}));
		// At least as long as the leaving takes, as the run's end would cut it short. A tip that
		// comes meanwhile is still found by the loop.
		double pause = tipsDataList.empty() ? leaves : leaves + apart;
		co_await g_t::delay(pause);
	}
}

} // namespace

void ZadaDShowTaskTip(int taskType, int64_t taskID, const TaskProgress &progress)
{
	if (!gGlobalVal->gShowMsgTip || !taskType || !taskID || (gGameGuide && gGameGuide->hasGuide()))
		return;
	Value cfg = targetTipsRead::getConfig(taskType, taskID);
	// Entry 1 of tipsType rules the banner at completion, entry 2 the one under way; below 1 there
	// is none.
	if (!cfg || cfg["tipsType"].at(progress.isComplete ? 1 : 2).toInt() < 1)
		return;
	TaskTip tip{cfg, progress, {taskType, taskID}};
	if (auto running = gUIContext->getSub<PromptTaskTipMgr>(taskRun))
		running->add(tip);
	else
		gUIContext->call<PromptTaskTipMgr>(taskRun, {}, tip);
}

// --- the kingdom's power

void ZadaDShowKingdomPowerTip(const std::vector<int> &typeList)
{
	auto &power = ctrl<KingdomPowerCtrl>();
	if (!power.isInitRecordData())
		return;
	if (int64_t gain = power.getPowerListAdd(typeList))
		ZadaDShowKingdomPowerValTip(gain);
}

void ZadaDShowKingdomPowerValTip(int64_t gain, PowerGain record)
{
	auto &power = ctrl<KingdomPowerCtrl>();
	if (!power.isInitRecordData())
		return;
	if (record.addTotal)
		power.addRecordTotalPower(gain);
	if (record.addType)
		power.addRecordPower(record.addType, gain);

	constexpr int aboveScreens = 200;
	constexpr double below = 256, appears = 0.2, rolls = 0.8, stays = 1.2, leaves = 0.3;
	ZadaDCloseKingdomPowerTip(); // the new sum takes the place of the last
	auto &screen = director().screen();
	Ref<Node> banner = loadLayout(powerBanner);
	banner->setPosition(screen.centre().x, screen.realSize.height - below);
	director().scene().addChild(banner, aboveScreens, powerBanner);
	banner->setCascadeOpacityEnabledEx(true);
	View::childOf<Label>(*banner, "labGain")->setString((gain < 0 ? "" : "+") + groupThousands(gain));
	// The total already contains the gain: 1050 after a gain of 50 rolls from 1000 to 1050.
	int64_t total = power.getTotalPower();
	ZadaDCreateScoreLabel(View::childOf<Label>(*banner, "labPower"), true)
		->runScoreAnimation(double(total - gain), double(total), rolls);
	banner->setOpacity(0);
	banner->setScale(0.7);
	// Appears in 0.2 s, stays for the 0.8 s of the rolling number and 1.2 s more, and is gone at
	// 2.5 s.
	banner->run(sequence({together({fadeIn(appears), eased(scaleTo(appears, 1), "EaseBackOut")}), delay(rolls + stays),
						  fadeOut(leaves), removeSelf()}));
}

void ZadaDCloseKingdomPowerTip()
{
	if (Ref<Node> shown = director().scene().childByName(powerBanner))
		shown->removeFromParent();
}

} // namespace game
