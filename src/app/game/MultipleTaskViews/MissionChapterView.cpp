/*
 * Shows the current chapter of missions with its banner, figures, effects and rewards, and leads
 * on to the next chapter. refresh() draws the chapter's scenery when its index differs from
 * shownChapter_, and the list, rewards and buttons each time. When a mission's reward arrives,
 * leave() slides in the story's next part with turnTo() or removes the row, while a token from
 * chapter_ marks the movement as playing. The chapter's own reward and the step to the next
 * chapter go through tell(), which puts a story before the request if there is one.
 */
#include "app/game/MultipleTaskViews/MissionChapterView.h"

#include "app/common/developer.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/lookup.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/taskRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/TaskRow.h"
#include "app/game/commonView/lists/commonScrollAniList.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MissionChapterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"

namespace game {

using State = ChapterStateEnum;
// Serves as the layout's name and as the node name by which showRewards() finds the old cells, so
// the layout's root must carry it too.
constexpr const char *systemCell = "chapterUnlock";

namespace {

// The land of the stage that a task names, where he can't go on yet: the way to new stages leads over the sea then. 0: he can.
int closedLandOf(int taskID)
{
	// From the task's stage to its chapter, whose world is then compared with the one he is to go
	// on in. For a stage in chapter 7 the result is 0 if the worlds are the same, and 7 if not.
	int chapterID = mainSectionRead::getChapter(taskRead::get(taskID)["which"].at(1).toInt());
	bool isNext = ctrl<ChapterBattleCtrl>().getWorldToGoOn() == mainChapterRead::getChapterWorld(chapterID);
	return isNext ? 0 : chapterID;
}

class MissionItem : public TaskRow {
public:
	using Record = MissionChapterCtrl::Mission;
	using TaskRow::TaskRow;
	void init(const Record &mission, int)
	{
		questID = mission.questID;
		Value row = missionRead::getMission(questID);
		int taskID = row["taskID"].toInt();
		show({.title = taskRead::getDesc(taskID),
			  .reward = row["reward"],
			  .progress = mission.progress,
			  .aim = taskRead::getAim(taskID),
			  .state = mission.state,
			  .jumpID = row["jumpID"].toInt()});
		missionRead::Part part = missionRead::getPart(questID);
		// A mission that is told in one part shows no part number.
		child("labPart")->setVisible(part.count > 1);
		setLocalString(child<Label>("labPart"), i18nt(850814, {{"num1", part.number}, {"num2", part.count}}));
		constexpr Color over{176, 168, 156}, full; // rows that come in are faded by the list
		node.setCascadeColorEnabledEx(true);
		// The colour is set in both cases, because a cell that showed a rewarded mission before
		// would otherwise keep its gray.
		node.setColor(mission.state == QuestStateEnum::REWARDED ? over : full);
		if (developer::isOn("showMissonBtn"))
			developer::showButton(node, "完成", {90, 30},
								  [id = questID] { developer::cheat("finishChapterMission", {{"questID", id}}); });
	}
	int questID = 0;

private:
	// Goes through what may stand in the way, in this order: an earlier mission not yet claimed, a
	// guide that takes over, a land that is still closed. Whichever applies ends the method; the
	// base row's jump comes after them.
	void onGo(int jumpID) override
	{
		Value row = missionRead::getMission(questID), before = missionRead::getMission(row["lastID"].toInt());
		if (!ctrl<MissionChapterCtrl>().isPreMissionRewarded(questID))
			return ZadaDShowMsgTip(i18nt(450144, {{"taskName", i18nt(before["shortTitle"])}}));
		// An ID of 0 means no guide. If startTriggerGuide() declines, the ordinary way below is
		// taken.
		if (int64_t guideID = row["jumpGuideID"].toWhole()) {
			gUIMgr->closeByName("MultipleTaskView");
			if (gGameGuide->startTriggerGuide(guideID)) // not while another one leads him
				return;
		}
		if (int chapterID = closedLandOf(row["taskID"].toInt())) { // which says what opens it
			gUIMgr->showBox("ChapterPlotView", Value::table({{"chapterID", chapterID}}));
			return;
		}
		TaskRow::onGo(jumpID);
		// The mild guide accompanies the jump instead of replacing it, so it starts after it.
		if (int64_t guideID = row["mildGuideID"].toWhole())
			gGameGuide->startMildGuide(guideID);
	}
	void onReceive() override { ctrl<MissionChapterCtrl>().reqGetMissionReward(questID); }
};

} // namespace

MissionChapterView::MissionChapterView(Node &page) : TaskPage(page)
{
	child<Button>("btnGet")->setClickCallback([this] { receive(); });
	child<Button>("btnNext")->setClickCallback([this] { goOn(); });
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_button_tips", .addToObj = child("btnNextTipAni"), .loop = true});
}

void MissionChapterView::onMessageListener()
{
	listen("MESSAGE_MAINCHAPTERMISSION_GETAWARD", [this](const Value &message) {
		Value reward = message["reward"];
		// The first entry alone decides: a partner there gets the full show for the whole reward,
		// anything else a short message.
		if (reward.at(1)["type"] == ResourceTypeEnum::PARTNER)
			gameUtil::commonShowReward({.rewards = reward});
		else
			ZadaDShowCustomMsgTip(resItemFactory::thingsOf(reward));
		leave(message["questID"].toInt());
	});
	listen("MESSAGE_MAINCHAPTERMISSION_CHAPTER_REWARD", [this](const Value &message) {
		gameUtil::commonShowReward({.rewards = message["reward"]});
		chapter_.refresh();
	});
	for (const char *changed :
		 {"MESSAGE_MAINCHAPTERMISSION_SYNC", "MESSAGE_MAINCHAPTERMISSION_TASK_UPDATE", "MESSAGE_MAINCHAPTERMISSION_NEXT_CHAPTER"})
		listen(changed, [this] { chapter_.refresh(); });
}

// --- filling

void MissionChapterView::refresh()
{
	auto &missions = ctrl<MissionChapterCtrl>();
	// Has to be read before showChapter(), which sets shownChapter_; the list below still needs to
	// know whether the chapter is new.
	bool isNew = shownChapter_ != missions.getCurChapterIndex();
	if (isNew)
		showChapter();
	auto scroll = child<ScrollView>("nodeScrollView");
	scroll->as<commonScrollAniList>()->updateScrollAniData(
		cellsOf<MissionItem>(child("_nodeTask"), missions.getChapterMission(),
							 [scroll](MissionItem &row, const auto &, int) { row.setScroll(scroll); }),
		{.isPlayListAniForce = isNew});
	showRewards();
	showButtons();
}

// The first of the rows in use, or an empty Ref if there are none, so a caller has to check it.
Ref<Node> MissionChapterView::getFirstMissionItem() const
{
	auto rows = child<ScrollView>("nodeScrollView")->as<commonScrollAniList>()->list().getChildrenByUse();
	return rows.empty() ? Ref<Node>() : rows.front();
}

void MissionChapterView::showChapter()
{
	int index = ctrl<MissionChapterCtrl>().getCurChapterIndex();
	Value row = missionRead::getChapter(index);
	setLocalString(child<Label>("labChapterTitleNum"), i18nt(850501, {{"num", index}}));
	setLocalString(child<Label>("labChapterTitleDesc"), i18nt(row["title"]));
	setLocalString(child<Label>("labChapterPlotDesc"), i18nt(row["plotDesc"]));
	showBanner(row);
	showAvatars(row);
	showEffects(row);
	// The exchange stores the new index and yields the old one. An old index of 0 shows the
	// chapter without unrolling; going from 3 to 4 unrolls it.
	if (std::exchange(shownChapter_, index)) { // the next one unrolls
		constexpr double seconds = 0.2;
		Ref<Node> content = child("nodeScale");
		// An unrolling that is still under way would work against the new one on the same scale.
		content->stopAllActions();
		content->setScale(0);
		content->run(scaleTo(seconds, 1));
	}
}

// Lists in the config count from 1, so the pair 30, -12 is read with at(1) and at(2) and gives x
// 30, y -12.
static Point pointOf(const Value &pair)
{
	return {pair.at(1).toReal(), pair.at(2).toReal()};
}

void MissionChapterView::showBanner(const Value &row)
{
	auto banner = child<Sprite>("imgBanner");
	banner->setSpriteFrame(row["banner"].toText());
	banner->setFlippedX(row["bannerFlip"].toBool());
	// Reckoned from the fixed bannerPlace_ and not from where the banner is now, or the deviations
	// would add up from chapter to chapter.
	banner->setPosition(bannerPlace_ + pointOf(row["bannerrDeviation"]));
	child<Sprite>("imgTitleMain")->setSpriteFrame(row["titleImg"].toText(), false);
	for (const Ref<Node> &corner : ZadaDGetChildsArrayByName(node, "iconDecorate0", 4))
		corner->as<Sprite>()->setSpriteFrame(row["decorateImg"].toText(), false);
}

void MissionChapterView::showAvatars(const Value &row)
{
	Ref<Node> stage = child("nodeAvatar");
	// The figures of the last chapter go first, as the new ones are added to the same node.
	stage->removeAllChildren();
	int64_t place = 0;
	for (const Value &avatarID : row["avatar"].items()) {
		Ref<Node> avatar = gameUnitViewsUtils::createAvatarPalaceView(avatarID.toInt())->getNode();
		// Raised before it is used, since the lists of places and sizes count from 1 and run
		// alongside the avatars.
		place++;
		avatar->setPosition(pointOf(row["avatarDeviation"].at(place)));
		// The size is a percentage: 80 gives a scale of 0.8, and 0 leaves the avatar as it was
		// created.
		if (double percent = row["avatarSize"].at(place).toReal())
			avatar->setScale(percent / 100);
		stage->addChild(avatar);
	}
}

// What moves before and behind them: layouts' timelines, and videos.
void MissionChapterView::showEffects(const Value &row)
{
	// The numbers used in effectsType: 1 and 2 are timelines, 3 and 4 videos, and the even ones go
	// behind the figures. The order of the names therefore matters.
	enum Type { animation = 1, animationBehind, video, videoBehind };
	// Both layers are emptied, or the looping effects of the last chapter would play on among the
	// new ones.
	for (const char *layer : {"nodeEfxBack", "nodeEfxFore"})
		child(layer)->removeAllChildren();
	int64_t place = 0;
	for (const Value &name : row["effectsRes"].items()) {
		int type = row["effectsType"].at(++place).toInt();
		Ref<Node> layer = child(type == animationBehind || type == videoBehind ? "nodeEfxBack" : "nodeEfxFore"), effect;
		if (type == animation || type == animationBehind)
			effect = ZadaDPlayCreatorAnim(*this, {.layout = name.toText(), .addToObj = layer, .loop = true}).node;
		else
			layer->addChild(effect = videoMgr->newVideo(*this, {.name = {name.toText()}, .isLoop = true}));
		effect->setPosition(pointOf(row["effectsDeviation"].at(place)));
	}
}

// Brings the cell's glow in line with isLit, and can be called again at will: a glow that is no
// longer wanted is removed, one that is already there is kept, a missing one is added. It is found
// by the layout's name, which the played node therefore has to bear.
static void lightBehind(Node &cell, bool isLit)
{
	constexpr const char *glow = "effect_ui_trade_itemback";
	Ref<Node> light = cell.find(glow);
	if (light && !isLit)
		light->removeFromParent();
	if (light || !isLit)
		return;
	light = ZadaDPlayCreatorAnim(cell, {.layout = glow, .addToObj = Ref<Node>(&cell), .loop = true}).node;
	// The negative order draws the glow before children with an order of 0 or more, and so behind
	// them.
	light->setLocalZOrder(-10);
	light->setPosition(cell.getContentSize().width / 2, cell.getContentSize().height / 2);
	light->setScale(0.55);
}

// What the chapter brings: things, and systems that open meanwhile.
void MissionChapterView::showRewards()
{
	auto &missions = ctrl<MissionChapterCtrl>();
	Ref<Node> row = child("rowChapterReward");
	auto scroll = child<ScrollView>("scrollChapterReward");
	// Walks over a copy of the children, because removing a cell changes the row's own list. The
	// cells of things are left to createItemsWithParam() below.
	for (const Ref<Node> &cell : NodeList(row->getChildren()))
		if (cell->getName() == systemCell)
			cell->removeFromParent();
	std::vector<ItemInfo> things;
	enum Light { none, edge, behind };
	std::vector<int> lights; // of them
	std::vector<Value> systems;
	// Entries of type 1 are things, and their light is kept at the same index in lights. The
	// others are systems, which are listed only while they are still locked.
	for (const Value &one : missionRead::getChapter(missions.getCurChapterIndex())["rewards"].items())
		if (one["type"] == 1) {
			things.push_back(ItemInfo::from(one["data"]));
			lights.push_back(one["effectType"].toInt());
		} else if (!ctrl<SystemUnlockCtrl>().isUnlock(one["system"].toInt())) {
			systems.push_back(one["data"]);
		}
	// unSort matters here: the lights are matched to the things by place, so these have to stay in
	// the order of the config.
	resItemFactory::createItemsWithParam({.resCfgs = things, .parent = row, .scale = 0.75, .scrollView = scroll, .unSort = true});
	for (const Value &system : systems) {
		Ref<Node> cell = loadLayout(systemCell);
		row->addChild(cell);
		childOf<Sprite>(*cell, "iconFunc")->setSpriteFrame(resourceRead::getIcon(system.at(1).toWhole()), false);
		setLocalString(childOf<Label>(*cell, "labName"), i18nt(system.at(2)));
		auto button = childOf<Button>(*cell, "btnUnlock");
		// A drag that begins on the button can still reach the scroll view this way.
		button->setSwallowTouches(false);
		button->setCheckScroll(scroll);
		// The button lies inside the cell, so the callback holds a plain pointer; a Ref would make
		// the cell keep itself alive. The text falls back to 190120.
		button->setClickCallback([system, cell = cell.get()] {
			UIUtil::showDesListTip({i18nt(system.at(2)), i18nt(system.at(3).toWhole(190120))}, *cell);
		});
	}
	// Laid out only now, when the cells of the systems are in the row as well.
	resItemFactory::layOut(*row);
	using resItemFactory::Mark;
	bool isTaken = missions.isGetChapterReward();
	size_t place = 0; // things come first
	for (const Ref<Node> &cell : NodeList(row->getChildren())) {
		// Systems lie beyond the end of lights and get none. With lights of 1 and 2 and one
		// system, place 0 glows at its edge, place 1 gets the light behind it, and place 2 stays
		// plain. Once the reward is taken, no cell is lit.
		int light = place < lights.size() && !isTaken ? lights[place] : none;
		place++;
		resItemFactory::markItem(cell, isTaken ? Mark::taken : light == edge ? Mark::glows : Mark::none);
		lightBehind(*cell, light == behind);
	}
	setLocalString(child<Label>("labChapterRewardDesc"),
				   i18nt(850809, {{"num1", missions.getCurChapterProcess()}, {"num2", missions.getCurChapterCount()}}));
}

void MissionChapterView::showButtons()
{
	auto &missions = ctrl<MissionChapterCtrl>();
	// The two buttons take turns: btnNext appears when the reward is taken and another chapter
	// follows. After the last chapter btnGet stays, and receive() answers a tap with a message.
	bool isReady = missions.getChapterState() == State::GETREWARD, isNext = missions.isGetChapterReward() && !missions.isOver();
	child("btnGet")->setVisible(!isNext);
	child<Button>("btnGet")->setBright(isReady); // a gray one tells what is missing
	child("btnNext")->setVisible(isNext);
	// The light is touched only when readiness changes, so repeated calls don't start its fade
	// again.
	if (std::exchange(isShining_, isReady) == isReady)
		return;
	constexpr double fades = 0.3;
	Ref<Node> light = child("nodeRewardAni");
	// A fade-out still running ends by removing the light's children; left alone, it would clear a
	// light that has just been started.
	light->stopAllActions();
	if (isReady) {
		ZadaDPlayCreatorAnim(*this,
							 {.layout = "effect_ui_mission_chapterReward", .addToObj = light, .addCheck = true, .loop = true});
		UIUtil::fadeInShowNode(light, {.fadeInTime = fades});
	} else {
		// The action belongs to the light itself, so it gets a plain pointer instead of a Ref that
		// would keep the node alive.
		light->run(sequence({fadeOut(fades), call([light = light.get()] { light->removeAllChildren(); })}));
	}
}

// --- what has been taken

void MissionChapterView::leave(int questID)
{
	auto list = child<ScrollView>("nodeScrollView")->as<commonScrollAniList>();
	// 0 means that no part follows: the row then leaves the list instead of being replaced.
	int next = missionRead::getMission(questID)["next"].toInt();
	for (const Ref<Node> &cell : list->list().getChildrenByUse()) {
		if (cell->as<MissionItem>()->questID != questID)
			continue;
		if (next)
			turnTo(next, cell);
		else
			list->removeItem(*cell, [playing = chapter_.play()] {});
	}
	// The buttons are brought up to date at once, while the redraw asked for next has the moving
	// row to wait for.
	showButtons();
	chapter_.refresh();
}

// A story's next part comes in from the left and pushes the last one out.
void MissionChapterView::turnTo(int questID, const Ref<Node> &cell)
{
	constexpr double seconds = 0.4, away = 644;
	Point place = cell->getPosition();
	// The incoming part is a stand-alone copy of the model, there for the movement alone: it
	// removes itself on arrival, and the list's own row takes its place again.
	Ref<Node> next = child("_nodeTask")->clone();
	next->setVisible(true);
	next->setAnchorPoint(cell->getAnchorPoint());
	next->setPosition(place.x - away, place.y);
	cell->getParent()->addChild(next, cell->getLocalZOrder());
	next->as<MissionItem>()->init(ctrl<MissionChapterCtrl>().getMission(questID), 0);
	next->run(sequence({moveTo(seconds, place), removeSelf()}));
	// The old row is a cell of the list, so it is put back where it was after it has left. From x
	// 322 it goes to 966 and back to 322, while the copy comes from -322 to 322. The token is held
	// by the last step of this sequence.
	cell->run(sequence({together({moveBy(seconds, {away, 0}), fadeOut(seconds)}),
						call([cell = cell.get(), place, playing = chapter_.play()] { cell->setPosition(place); })}));
}

void MissionChapterView::receive()
{
	auto &missions = ctrl<MissionChapterCtrl>();
	// A gray button can be tapped too, so the states in which nothing can be claimed get a message
	// each. GETREWARD, which lights the button, falls under default.
	switch (missions.getChapterState()) {
	case State::PROGRESS: return ZadaDShowMsgTip(i18nt(850806));
	case State::COMPLETE: return ZadaDShowMsgTip(i18nt(850811));
	case State::REWARDED: return ZadaDShowMsgTip(i18nt(450145));
	default:
		// The chapter's index is read when the story is over and the request goes out, not at the
		// tap.
		tell("plotClaimed",
			 [] { ctrl<MissionChapterCtrl>().reqGetChapterReward(ctrl<MissionChapterCtrl>().getCurChapterIndex()); });
	}
}

void MissionChapterView::goOn()
{
	tell("plotFinish", [] { ctrl<MissionChapterCtrl>().reqEnterNextChapter(ctrl<MissionChapterCtrl>().getCurChapterIndex()); });
}

// A story of the chapter, if it has one; then comes the rest.
void MissionChapterView::tell(const char *story, std::function<void()> then)
{
	// An ID of 0 or less means that there is no story, and the request goes out at once.
	int64_t plotID = missionRead::getChapter(ctrl<MissionChapterCtrl>().getCurChapterIndex())[story].toWhole();
	if (plotID <= 0)
		return then();
	gGameGuide->setupPlotParams(Value::table({{"isEnterUE", true}}));
	// The story goes on after this method has returned, so the callback takes the function over
	// and calls it at the end.
	gGameGuide->startGenderPlot(*this, plotID, [then = std::move(then)](const Value &) { then(); });
}

} // namespace game
