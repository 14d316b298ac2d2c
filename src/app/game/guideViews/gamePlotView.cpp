#include "app/game/guideViews/gamePlotView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/overlays.h"
#include "app/constdef/GuideDef.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Errors.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<gamePlotView> gamePlotViewScreen{"gamePlotView"};

using GuideDef::ImageEffectType, GuideDef::PlotImageType, GuideDef::PlotNameType, GuideDef::SeatType;

constexpr const char *places[] = {"placeLeft", "placeMiddle", "placeRight"};

gamePlotView::gamePlotView(Node &layout) : basePanel(layout)
{
	for (int i = 0; i < 3; i++)
		seats_[i] = child(places[i])->getPositionX();
	setIsHidePrePanel(false);
	setCantNavigateBack();
	child<Button>("btnStep")->setClickCallback([this] { // the second tap of a double-click isn't an answer to the next line
		taps_ += director().scheduler().now() - lineSince_ >= TapGuard::tooSoon;
	});
	child<Button>("btnSkip")->setClickCallback([this] { isJumpedOut_ = true; });
}

Tab gamePlotView::tabContentEnter(int64_t, const Value &step)
{
	return flow(this, &gamePlotView::showStep, step);
}

// Asks the game for what the story leaves open, until somebody answers or the player goes on.
Flow<> gamePlotView::ask(Context &c, std::string message, Value *answer)
{
	auto replied = std::make_shared<Value>();
	send(message, {{"replayFunc", Value([replied](const ValueList &given) {
						*replied = given.empty() ? Value() : given[0];
						return Value();
					})}});
	for (int before = taps_; !*replied && taps_ == before && !isJumpedOut_;)
		co_await c.call("wait", g_t::delay(0));
	*answer = *replied;
}

Flow<> gamePlotView::showStep(Context &c, Value step)
{
	lastStepData = std::exchange(stepData, step);
	if (step["image"].at(1) == int(PlotImageType::External))
		co_await c.call("figure",
						flow(this, &gamePlotView::ask, std::string("MESSAGE_GUIDE_PLOT_WAIT_AVATAR_ID"), &givenAvatar_));
	if (step["name"] == int(PlotNameType::External))
		co_await c.call("name", flow(this, &gamePlotView::ask, std::string("MESSAGE_GUIDE_PLOT_WAIT_AVATAR_NAME"), &givenName_));
	setBackgroundPicture(step);
	showSpeaker(step);
	auto words = child<Label>("labText");
	setLocalString(words, i18nt(step["text"]));
	words->stopAllActions();
	words->setOpacity(0);
	words->run(fadeTo(0.25, 255));
	lineSince_ = director().scheduler().now();
	for (int before = taps_; taps_ == before && !isJumpedOut_;)
		co_await c.call("tap", g_t::delay(0));
}

void gamePlotView::showAgain(const Value &step)
{
	stepData = step;
	setBackgroundPicture(step);
	showSpeaker(step);
}

void gamePlotView::setBackgroundPicture(const Value &step)
{
	if (!step["backgroundPicture"])
		return;
	child<Sprite>("bgScene")->setVisible(true);
	child<Sprite>("bgScene")->setSpriteFrame(step["backgroundPicture"].toText(), false);
}

void showRole(gameUnitBaseView &figure, const Value &step, bool isNew)
{
	int seat = step["imagePosition"].at(1).toInt(SeatType::Middle);
	figure.setViewFlip(step["imageFlip"].at(1).toInt(seat == SeatType::Right) != 0); // those at the sides face each other
	figure.setExtraScale(step["imageRatio"].at(1).toReal(100) / 100);
	figure.playAnimation(step["imageAction"].toText("talk"), step["actionLoopPlay"].toInt());
	if (!isNew)
		return;
	constexpr double seconds = 0.35, way = 260;
	Ref<Node> comer = figure.getNode();
	int effect = step["imageEffect"].toInt(seat == SeatType::Middle ? ImageEffectType::FadeInOut : ImageEffectType::MoveInOut);
	if (effect == ImageEffectType::None)
		return;
	comer->setOpacity(0);
	comer->run(fadeTo(seconds, 255));
	if (effect != ImageEffectType::MoveInOut)
		return;
	Point home = comer->getPosition();
	comer->setPosition(home + Point{seat == SeatType::Left ? -way : way, 0});
	comer->run(eased(moveTo(seconds, home), "outQuad"));
}

static Value nameOf(const Value &name, const Value &given)
{
	return name == int(PlotNameType::PlayerSelf) ? Value(ctrl<PlayerBaseCtr>().getPlayerName())
		   : name == int(PlotNameType::External) ? given
												 : i18nt(name);
}

// One stands at a place at a time; who speaks is bright, the others listen in the dark.
void gamePlotView::showSpeaker(const Value &step)
{
	const Value &name = step["name"];
	child("nodeName")->setVisible(bool(name));
	if (name)
		setLocalString(child<Label>("labName"), nameOf(name, givenName_));
	const Value &image = step["image"];
	int avatar = (image.at(1) == int(PlotImageType::External) ? givenAvatar_ : image.at(2).at(1)).toInt();
	bool isSeen = avatar != 0; // the lord speaks from before the stage
	if (!isSeen && !name)
		return;
	int seat = isSeen ? step["imagePosition"].at(1).toInt(SeatType::Middle) : 0;
	int newcomer = -1;
	for (int i = 0; i < 3; i++) {
		Ref<Node> place = child(places[i]);
		bool speaks = i + 1 == seat;
		if (bool isNew = place->getTag() != avatar; speaks) {
			if (isNew) {
				newcomer = place->getChildren().empty() ? i : newcomer;
				place->removeAllChildren();
				place->setTag(avatar);
				guarded([&] { place->addChild(gameUnitViewsUtils::createAvatarPalaceView(avatar)->getNode()); });
			}
			if (!place->getChildren().empty()) // else he can't be drawn, and is only heard
				showRole(*place->getChildren().front()->as<gameUnitBaseView>(), step, isNew);
		}
		place->setCascadeColorEnabledEx(true);
		place->setColor(speaks ? Color{255, 255, 255} : Color{110, 110, 120});
		place->setLocalZOrder(speaks);
	}
	shareStage(newcomer);
}

// Who is alone stands at his seat; several have as much of the stage each, whatever they hold or wear.
void gamePlotView::shareStage(int newcomer)
{
	constexpr double smallest = 0.7, quick = 0.25;
	constexpr int walk = 1;
	std::vector<int> seats;
	for (int i = 0; i < 3; i++)
		if (!child(places[i])->getChildren().empty())
			seats.push_back(i);
	double stage = child("nodeStage")->getContentSize().width, share = stage / double(std::max<size_t>(1, seats.size()));
	for (size_t i = 0; i < seats.size(); i++) {
		Ref<Node> place = child(places[seats[i]]);
		Rect all = place->getChildren()[0]->as<gameUnitBaseView>()->getViewNode()->getStandingBox();
		double scale = std::clamp(share / all.width, smallest, 1.0), spare = share - all.width * scale;
		double seat = seats.size() > 1 ? share / 2 : seats_[seats[i]], left = seat + all.x * scale;
		left = share * double(i) + (spare < 0 ? spare / 2 : std::clamp(left, 0.0, spare));
		left = std::clamp(left, 0.0, std::max(0.0, stage - all.width * scale));
		place->setScale(scale);
		place->stopActionByTag(walk);
		place->run(moveTo(seats[i] == newcomer ? 0 : quick, {left - all.x * scale, place->getPositionY()}), walk);
	}
}

// --- the players

namespace {

// Puts out "seen", and whether the player had enough of it. Either way the story counts as told.
Flow<> playPlot(Context &c, int64_t plotID, Value steps)
{
	auto view = gUIMgr->show<gamePlotView>({}, UIType::Plot);
	AtEnd close{[view] { gUIMgr->close(view, true); }};
	for (const Value &step : steps.items())
		if (view && !view->isJumpedOut())
			co_await c.call("step", view->tabContentEnter(plotID, step));
	ctrl<guideCtrl>().requireSavePlotData(Value::list({Value::table({{"plotID", plotID}, {"isPlayed", true}})}));
	c.output(Value("seen"), Value(view && view->isJumpedOut()));
}

const GuidePlayer plots{"PlotPlayer", [](const ValueList &args) {
							return Tab(
								flow([id = args[0].toWhole(), steps = args[1]](Context &c) { return playPlot(c, id, steps); }));
						}};

// Puts out whether the player had enough of it.
Flow<> playVideo(Context &c, std::string file)
{
	struct State {
		bool isOver = false, isSkipped = false;
	};
	auto state = std::make_shared<State>();
	AtEnd close{[] { ZadaDCloseVideoPlayer(); }};
	FullScreenVideo video{.file = file, .canSkip = true};
	video.onComplete = video.onStop = [state] { state->isOver = true; };
	video.onSkip = [state] { state->isSkipped = true; };
	ZadaDCreateVideoPlayer(c, video);
	while (!state->isOver)
		co_await c.call("wait", g_t::delay(0));
	c.output(Value(state->isSkipped));
}

const GuidePlayer videos{"VideoPlotPlayer", [](const ValueList &args) {
							 return Tab(flow([file = args[0].toText()](Context &c) { return playVideo(c, file); }));
						 }};

// What a story shows is drawn when it is seen: there is nothing to load before it, or to free after it.
const GuidePlayer preload{"preloadPlotRes", [](const ValueList &) { return g_t::delay(); }};
const GuidePlayer freed{"freedPlotRes", [](const ValueList &) { return g_t::delay(); }};

} // namespace

} // namespace game
