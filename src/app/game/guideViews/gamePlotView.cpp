/*
 * Plays a story step by step. Each step runs as a flow: it first asks the game for an avatar or a
 * name that the step leaves open, then draws scene, people, words and answers together, and at
 * last waits for a tap. The buttons only change the tap counter, the chosen answer and the skip
 * flag, which the waiting loops look at again and again. A step draws into the present scene
 * unless its transition calls for a new one; the former scene then stays on the screen until
 * reveal() has taken it away.
 */
#include "app/game/guideViews/gamePlotView.h"

#include "app/common/helpers/direction.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/movement.h"
#include "app/constdef/GuideDef.h"
#include "app/game/commonView/figures/CommonTalk.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<gamePlotView> gamePlotViewScreen{"gamePlotView"};

using GuideDef::FloorColorType, GuideDef::PlotBgEffectType, GuideDef::PlotImageType;
using GuideDef::PlotNameType, GuideDef::PlotTransitionType, GuideDef::PlotViewType, GuideDef::SeatType;

namespace {

// What a way to tell looks like. An Option shows its answers over the words before it.
struct Way {
	const char *words = ""; // their layout
	double darkness = 0;    // of the scene behind them
	bool isPage = false;    // which is held up before those who stand there
};
// FullScreen and MutiRole name the same layout, so going from one to the other doesn't load it
// anew. The darkness is an opacity for the veil, up to 255.
constexpr auto ways = lookup<int, Way>({{PlotViewType::FullScreen, {"plotFullScreen"}},
										{PlotViewType::Narration, {"plotNarration", 130}},
										{PlotViewType::PopWind, {"plotPopWind", 60, true}},
										{PlotViewType::Bubble, {"plotBubble"}},
										{PlotViewType::MutiRole, {"plotFullScreen"}},
										{PlotViewType::Story, {"plotStory", 60, true}},
										{PlotViewType::MidNarration, {"plotMidNarration", 190}}});

constexpr auto moods = lookup<std::string_view, int>(
	{{"happy", FloorColorType::Happy}, {"angry", FloorColorType::Angry}, {"fierce", FloorColorType::Angry}});

Color paperIn(int mood) // a FloorColorType
{
	return mood == FloorColorType::Happy       ? Color::of(0xfff2b8)
		   : mood == FloorColorType::Angry     ? Color::of(0xffdccf)
		   : mood == FloorColorType::Surprised ? Color::of(0xd8eaff)
											   : Color::of(0xffffff);
}

// A number that is one of the two special types is replaced; whatever else stands there goes
// through translation.
Value nameOf(const Value &name, const Value &given)
{
	return name == int(PlotNameType::PlayerSelf) ? Value(ctrl<PlayerBaseCtr>().getPlayerName())
		   : name == int(PlotNameType::External) ? given
												 : i18nt(name);
}

} // namespace

gamePlotView::gamePlotView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setCantNavigateBack();
	child<Button>("btnStep")->setClickCallback([this] { // the second tap of a double-click isn't an answer to the next line
		taps_ += director().scheduler().now() - lineSince_ >= TapGuard::tooSoon;
	});
	// An answer has to count as a tap as well, since it is the tap counter that ends the wait in
	// showStep().
	for (int number : {1, 2})
		child<Button>("btnAnswer" + std::to_string(number))->setClickCallback([this, number] { answer_ = number, taps_++; });
	// While this is set, each wait in ask() and showStep() ends at once, so the remaining steps
	// run through without stopping.
	child<Button>("btnSkip")->setClickCallback([this] { isJumpedOut_ = true; });
}

Tab gamePlotView::tabContentEnter(int64_t, const Value &step)
{
	return flow(this, &gamePlotView::showStep, step);
}

// Asks the game for what the story leaves open, until somebody answers or the player goes on.
Flow<> gamePlotView::ask(Context &c, std::string message, Value *answer)
{
	// Shared with the callback, because a reply may come when this flow is already over; it then
	// writes here and not into a dead frame.
	auto replied = std::make_shared<Value>();
	send(message, {{"replayFunc", Value([replied](const ValueList &given) {
						*replied = given.empty() ? Value() : given[0];
						return Value();
					})}});
	// A reply given during send() ends this before the first wait. After a tap or a skip the
	// answer is set to an empty value, so nothing from an earlier step is left in it.
	for (int before = taps_; !*replied && taps_ == before && !isJumpedOut_;)
		co_await c.call("wait", g_t::delay(0));
	*answer = *replied;
}

Flow<> gamePlotView::showStep(Context &c, Value step)
{
	lastStepData = std::exchange(stepData, step);
	// Both questions come before showPicture(), which needs the avatar to seat somebody and the
	// name for the label.
	if (step["image"].at(1) == int(PlotImageType::External))
		co_await c.call("figure",
						flow(this, &gamePlotView::ask, std::string("MESSAGE_GUIDE_PLOT_WAIT_AVATAR_ID"), &givenAvatar_));
	if (step["name"] == int(PlotNameType::External))
		co_await c.call("name", flow(this, &gamePlotView::ask, std::string("MESSAGE_GUIDE_PLOT_WAIT_AVATAR_NAME"), &givenName_));
	showPicture(step);
	if (step["sound"])
		soundAux->playName(step["sound"].toText());
	// Taken only now, as the questions above may have lasted long; btnStep measures from here
	// whether a tap comes too soon.
	lineSince_ = director().scheduler().now();
	// The count is compared with its value at this moment, so taps made before the line was shown
	// don't pass it.
	for (int before = taps_; taps_ == before && !isJumpedOut_;)
		co_await c.call("tap", g_t::delay(0));
	if (step["answers"] && !answer_) // he has tapped beside them
		answer_ = 1;
}

void gamePlotView::showPicture(const Value &step)
{
	constexpr double dim = 110;
	ViewRef<PlotScene> former = scene_;
	// The very first step has nothing to continue, so without a transition of its own it gets
	// Alternate, which fades the whole view in.
	int transition = step["transition"].toInt(former ? PlotTransitionType::None : PlotTransitionType::Alternate);
	if (!former || transition == PlotTransitionType::Alternate || transition == PlotTransitionType::FadeInOut)
		beginScene();
	setBackgroundPicture(step);
	// Words alone leave a slow camera move running. Only a step that names a camera or a place
	// starts a new one, and a scene begun just now is reported as fading in.
	if (step["camera"] || step["backgroundPicture"])
		scene_->moveCamera(step["camera"].toInt(), !(former == scene_));
	double darkness = transition == PlotTransitionType::Obscure ? dim : 0;
	// A type that isn't in the table, such as an Option, leaves people and words as they are, and
	// the veil then takes only what the transition asks for.
	if (const Way *way = ways.find(step["poltType"].toInt(PlotViewType::FullScreen))) {
		// The darker one wins: Obscure over a Story gives 110, over a MidNarration 190.
		darkness = std::max(darkness, way->darkness);
		scene_->people().showSpeakers(step, givenAvatar_);
		scene_->people().setAside(way->isPage);
		say(step, way->words);
	}
	offer(step["answers"]);
	// Comes last, because its waiting depends on the picture that the scene has been given above.
	reveal(former, transition, darkness);
}

// Draws a step's place and people without words, camera or waiting. A scene must have been begun
// before.
void gamePlotView::showAgain(const Value &step)
{
	stepData = step;
	if (step["backgroundPicture"])
		scene_->showPlace(step["backgroundPicture"].toText(), PlotBgEffectType::None);
	scene_->people().showSpeakers(step, givenAvatar_);
}

// --- the scene

void gamePlotView::setBackgroundPicture(const Value &step)
{
	if (step["backgroundPicture"])
		scene_->showPlace(step["backgroundPicture"].toText(), step["backgroundEffect"].toInt(PlotBgEffectType::FadeInOut));
}

void gamePlotView::beginScene() // at the place of the one before it, until it hears of another
{
	// The former scene stays a child of nodeScenes, so both can be seen until reveal() removes it.
	ViewRef<PlotScene> former = std::exchange(scene_, PlotScene::create());
	child("nodeScenes")->addChild(Ref<Node>(&scene_->node));
	if (former)
		scene_->showPlaceOf(*former);
}

// A new scene takes the former one's place, the first that of what was on the screen. And it grows as dark as it should be.
void gamePlotView::reveal(const ViewRef<PlotScene> &former, int transition, double darkness)
{
	constexpr double fades = 0.3, blackens = 0.25, lightens = 0.35, longestWait = 0.5;
	bool isThroughBlack = transition == PlotTransitionType::FadeInOut && !isMovementCalm();
	Ref<Node> veil = child("veil");
	veil->stopAllActions();
	// The veil is black after 0.25 seconds, stays so until the new place is painted, and only then
	// lightens to the darkness wanted.
	if (isThroughBlack)
		veil->run(sequence({fadeTo(blackens, 255),
							call([=, this, veil = veil.get()] { scene_->runWhenPainted(*veil, fadeTo(lightens, darkness)); })}));
	else
		veil->run(fadeTo(fades, darkness));
	// The scene has stayed the same, so only the veil had something to do.
	if (former == scene_)
		return;
	if (former) {
		former->node.setLocalZOrder(1);
		former->node.setCascadeOpacityEnabledEx(true);
		// Through black the former scene doesn't fade: it is kept for as long as the veil takes to
		// close and then removed behind it.
		Ref<Action> leaves = sequence({isThroughBlack ? delay(blackens) : fadeOut(fades), removeSelf()});
		scene_->runWhenPainted(former->node, leaves);
	} else if (isThroughBlack) {
		// With no former scene to cover it, the new one would be seen before the veil has closed.
		scene_->node.setVisible(false);
		scene_->node.run(sequence({delay(blackens), engine::show()}));
	} else if (transition != PlotTransitionType::None) {
		// The first scene comes in with the whole view, words included, so it waits half a second
		// at most for its picture instead of the usual ten.
		node.setCascadeOpacityEnabledEx(true);
		node.setOpacity(0);
		scene_->runWhenPainted(node, fadeTo(fades, 255), longestWait);
	}
}

// --- the words

void gamePlotView::say(const Value &step, const std::string &layout)
{
	constexpr double fades = 0.25;
	// The layout is loaded only when it changes. The labels below belong to it and must be looked
	// up after that.
	if (std::exchange(words_, layout) != layout) {
		Ref<Node> told = child("nodeTold");
		told->removeAllChildren();
		told->addChild(loadLayout(layout));
		child("nodeWords")->setOpacity(0);
		child("nodeWords")->run(fadeTo(fades, 255));
	}
	const Value &name = step["name"];
	child("nodeName")->setVisible(bool(name));
	if (name)
		setLocalString(child<Label>("labName"), nameOf(name, givenName_));
	// A floorColor in the step wins over the mood that its imageAction suggests.
	child("bgWords")->setColor(paperIn(step["floorColor"].toInt(moods[step["imageAction"].toText()])));
	auto words = child<Label>("labText");
	setLocalString(words, i18nt(step["text"]));
	words->stopAllActions();
	words->setOpacity(0);
	words->run(fadeTo(fades, 255));
	// Only a layout with this node has a bubble.
	if (Ref<Node> room = node.find("nodeBubble"))
		sayInBubble(*room, step);
}

// Over the head of who speaks, or where he would stand, and below the button that skips the rest.
void gamePlotView::sayInBubble(Node &room, const Value &step)
{
	constexpr double beside = 16, over = 24, belowSkip = 96;
	room.removeAllChildren();
	auto talk = CommonTalk::create();
	room.addChild(Ref<Node>(&talk->node));
	CommonTalk::Line line{.txt = i18nt(step["text"])};
	// Laid out once to learn its size, and again below when the arrow's place is known.
	talk->updateView(line);
	Size size = talk->getTalkSize(), space = room.getContentSize();
	Point mouth = room.toNode(scene_->people().overHead(step["imagePosition"].at(1).toInt(SeatType::Middle)));
	// In a room 1000 wide, a bubble of 400 with its arrow at 0.5 and a mouth at 900 would start at
	// 700. It is held at 584, and the arrow moves to 316 / 400 = 0.79, still over the mouth.
	double left = std::clamp(mouth.x - size.width * line.arrowPosPercent, beside, space.width - beside - size.width);
	double share = (mouth.x - left) / size.width;
	line.arrowPosPercent = VellDFIsRA() ? 1 - share : share; // then it stands the other way round
	talk->updateView(line);
	// In the mirrored case the position is that of the right edge. In a room 700 high, a bubble of
	// 150 stands no higher than 454, whatever the height of the speaker.
	talk->node.setPosition(VellDFIsRA() ? left + size.width : left,
						   std::min(mouth.y + over, space.height - belowSkip - size.height));
}

// Over the words before them; whoever taps beside them gives the first one.
void gamePlotView::offer(const Value &answers)
{
	child("nodeAnswers")->setVisible(bool(answers));
	setLocalString(child<Label>("labGoOn"), i18nt(answers ? Value("plot_choice") : Value(881901)));
	// Reset only by a new question, so the last answer can still be read during the steps that
	// follow it.
	if (answers)
		answer_ = 0;
	// The constructor wires two answer buttons, so a step has at most two answers to offer.
	for (int number = 1; number <= int(answers.size()); number++)
		child<Button>("btnAnswer" + std::to_string(number))->setLocalTitleText(i18nt(answers.at(number)));
}

} // namespace game
