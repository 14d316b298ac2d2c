/*
 * Runs a looping strip of troops that can be dragged until a troop is drawn. The button asks for
 * the troop, and the award message, not the tap, starts the roll. From then on a scheduled turn
 * moves the strip until the roll is over; finish then marks the winner, and after a short wait the
 * troop's own presentation is played and the panel closes. chosen_ and over_ mark these stages:
 * the first ends dragging, the second gives the button its other use.
 */
#include "app/game/children/TroopRandomView.h"

#include "app/common/helpers/videos.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/childRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/game/children/childLooks.h"
#include "app/game/mainBars/showPage.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/media/Audio.h"
#include "engine/node/Actions.h"

namespace game {

const Screen<TroopRandomView> troopRandomViewScreen{"TroopRandomView"};

constexpr double pitch = 176;
constexpr size_t least = 8;      // slots
constexpr double switches = 0.3; // the button makes way for the marker, and comes back

// troopsID is public so that roll can find the slots that match the award.
class TroopRandomView::Slot : public View {
public:
	using View::View;
	void init(const Child &captain, const Value &row)
	{
		troopsID = row["index"].toInt();
		type_ = row["troopsType"].toInt();
		setLocalString(child<Label>("labTroopName"), i18nt(row["troopName"]));
		child<Sprite>("imgRoyalGuard")->setSpriteFrame(row["troopImage"].toText(), false);
		auto button = child<Button>("btnTouch");
		button->passDrags();
		button->setClickCallback([captain, id = troopsID] { children::showTroopDetail(captain, id, true); });
	}
	void showChosen()
	{
		// Types up to 4 get the common video, 5 to 13 the high one, and 14 upwards the best.
		const char *video = type_ < 5    ? "vfx_ui_child_guardCommon"
							: type_ < 14 ? "vfx_ui_child_guardHigh"
										 : "vfx_ui_child_guardBest";
		showVideo(*child("nodeGuardVideo"), video)->setQuad(260, 420);
	}
	int troopsID = 0;

private:
	int type_ = 0;
};

TroopRandomView::TroopRandomView(Node &layout) : basePanel(layout)
{
	setAutoClose(false);
	child("nodeImage")->addChild(figure_->getNode());
	child<Button>("btnGo")->setClickCallback([this] { onBtnGo(); });
	// Skipping ends the roll and then takes the ordinary step with no time passed, so the strip is
	// placed and finish is reached by the same path as without skipping.
	child<Button>("btnSkip")->setClickCallback([this] {
		roll_.finish();
		turn(0);
	});
	child<Button>("btnBack")->setClickCallback([this] { closePanel(); }, "sound_common_back");
	child<Widget>("nodeScrollView")->setTouchEnabled(true);
	child<Widget>("nodeScrollView")->addTouchEventListener([this](Widget &strip, TouchPhase phase) { drag(strip, phase); });
	child("btnSkip")->setVisible(false);
	child("nodeSelect")->setVisible(false);
}

void TroopRandomView::onInit(const Args &args)
{
	child_ = args.child;
	children::showStars(*this, child_.rarity);
	gameUnitViewsUtils::updateAvatarPalaceView(*figure_, childRead::getChildImage(child_.imageID, child_.phase)["image"].toInt());
	figure_->playAnimFullGrow();
	figure_->setExtraScale(0.5);
	build();
	for (const char *part : {"nodeScrollView", "btnGo"})
		UIUtil::fadeInShowNode(child(part), {.fadeInTime = 0.5});
}

void TroopRandomView::onMessageListener()
{
	// Awards of low rarity, the low star included, start no roll here.
	listen("MESSAGE_PRINCE_TROOPS_AWARD", [this](const Value &message) {
		if (message["rarity"].toInt() > childRead::getLowStar())
			roll(message["troopsID"].toInt());
	});
}

// The looping sound and the pitch belong to the audio engine and would outlast the view.
void TroopRandomView::onDestroy(bool, bool)
{
	silence();
}

void TroopRandomView::silence()
{
	soundAux->stopByID(sound_);
	setPitch(1);
}

// The mechanism hums lower, the slower it turns.
void TroopRandomView::setPitch(double speed)
{
	// The control is centred on zero: speed 1 gives 0, the plain pitch, and half speed gives -0.5.
	engine::audio().setControlValue(engine::Audio::sound, "audio_pitch", speed - 1);
}

// --- the strip

void TroopRandomView::build()
{
	std::vector<Value> troops;
	for (const Value &troop : childRead::getCommandTroops(child_.rarity))
		if (ChildCtrl::isTroopCanCommand(child_, troop))
			troops.push_back(ChildCtrl::getTroopBase(child_, troop["troopsType"].toInt()));
	// Repeats the troops in order until the strip has its eight slots: A B C becomes A B C A B C A
	// B. own stays at the first count while the list grows; with no troops at all the strip stays
	// empty.
	for (size_t i = 0, own = troops.size(); own && troops.size() < least; i++)
		troops.push_back(Value(troops[i % own]));
	Ref<Node> first = child("_nodeTroopFlag");
	first->setVisible(false);
	for (const Value &troop : troops) {
		Ref<Node> slot = first->clone();
		slot->setVisible(true);
		child("nodeScrollView")->addChild(slot);
		slots_.push_back(slot->as<Slot>());
		slots_.back()->init(child_, troop);
	}
	if (!slots_.empty())
		place(inTheMiddle(std::min<size_t>(slots_.size(), 4) - 1));
}

double TroopRandomView::inTheMiddle(size_t slot) const
{
	// The strip position that puts a slot's centre at half the view's width. For slot 3 the centre
	// lies at 176 * 3.5 = 616, less half the width.
	return pitch * (double(slot) + 0.5) - child("nodeScrollView")->getContentSize().width / 2;
}

// Slots that have left at one side come back at the other.
void TroopRandomView::place(double position)
{
	position_ = position;
	// x is the slot's right edge, wrapped into one round, so a slot jumps only once it is wholly
	// past the left side. With 8 slots a round is 1408: at position 200 the first slot's edge is
	// -24, which becomes 1384, and its centre goes to 1296.
	double around = pitch * double(slots_.size());
	for (size_t i = 0; i < slots_.size(); i++) {
		double x = pitch * double(i + 1) - position;
		x -= std::floor(x / around) * around;
		slots_[i]->node.setPositionX(x - pitch / 2);
	}
}

void TroopRandomView::drag(Widget &strip, TouchPhase phase)
{
	// Once a slot is chosen, turn sets the position and a drag would work against it.
	if (chosen_ || slots_.empty())
		return;
	// Moves are measured from where the touch began, so they do not add up; 50 to the left raises
	// the position by 50.
	if (phase == TouchPhase::began)
		grabbed_ = position_;
	else if (phase == TouchPhase::moved)
		place(grabbed_ + strip.getTouchBeganPosition().x - strip.getTouchMovePosition().x);
}

// --- the roll

void TroopRandomView::onBtnGo()
{
	// Before the roll the button calls for a troop; afterwards it leads to the troops' page and
	// closes the nursery too.
	if (!over_)
		return children::callTroop(*this, child_);
	gUIMgr->closeByName("ChildMainView");
	UIMgrAux::showPage("GuardMainView");
	closePanel();
}

void TroopRandomView::roll(int troopsID)
{
	// A troop may fill several slots, so one of its copies is picked at random as the goal.
	std::vector<size_t> fitting;
	for (size_t i = 0; i < slots_.size(); i++)
		if (slots_[i]->troopsID == troopsID)
			fitting.push_back(i);
	child<Button>("btnGo")->setTouchEnabled(false);
	child("btnGo")->run(fadeOut(switches));
	if (fitting.empty())
		return;
	size_t goal = fitting[size_t(randomWhole(0, int(fitting.size()) - 1))];
	chosen_ = slots_[goal];
	roll_ = TroopRoll(position_, inTheMiddle(goal), pitch * double(slots_.size()));
	soundAux->playName("sound_quarters_mechanism_start");
	sound_ = soundAux->playName("sound_quarters_mechanism_loop");
	// Going back stays blocked until leave lifts it.
	setCantNavigateBack(true);
	child("btnBack")->setVisible(false);
	child("btnSkip")->setVisible(true);
	child("nodeSelect")->setVisible(true);
	UIUtil::fadeInShowNode(child("nodeSelect"), {.fadeInTime = switches});
	// No details may open while the strip turns; finish gives back the chosen slot's button alone.
	for (Slot *slot : slots_)
		slot->child<Button>("btnTouch")->setTouchEnabled(false);
	turning_ = node.schedule([this](double seconds) { turn(seconds); });
}

void TroopRandomView::turn(double seconds)
{
	// Position and speed are read after the advance, so strip and sound show the same moment. The
	// test of over_ lets finish run only once.
	roll_.advance(seconds);
	place(roll_.position());
	setPitch(roll_.speed());
	if (roll_.isOver() && !over_)
		finish();
}

void TroopRandomView::finish()
{
	constexpr double dim = 153, fades = 0.3, seen = 0.5;
	over_ = true;
	node.unschedule(turning_);
	silence();
	soundAux->playName("sound_quarters_mechanism_end");
	child("btnSkip")->setVisible(false);
	// The others fade to 153 of 255, or 60 percent.
	for (Slot *slot : slots_)
		if (slot != chosen_) {
			slot->node.setCascadeOpacityEnabledEx(true);
			slot->node.run(fadeTo(fades, dim));
		}
	chosen_->child<Button>("btnTouch")->setTouchEnabled(true);
	chosen_->showChosen();
	showVideo(*child("nodeVideo"), "vfx_ui_child_getGuard", false);
	child<Button>("btnGo")->setLocalTitleText(i18nt(381060));
	child<Button>("btnGo")->setTouchEnabled(true);
	UIUtil::fadeInShowNode(child("btnGo"), {.fadeInTime = switches});
	child("nodeSelect")->run(fadeOut(switches));
	send("MESSAGE_PRINCE_TROOPS_AWARD_ANIOVER");
	// leave waits for the presentation to end, because the flow goes on only when that call has
	// returned.
	node.after(seen, [this] {
		c().call("playPickVideo", flow([this](vandoContext &context) -> Flow<> {
					 co_await context.call("troop", children::tabShowTroop(chosen_->troopsID, child_.name));
					 leave();
				 }));
	});
}

void TroopRandomView::leave()
{
	setCantNavigateBack(false);
	closePanel();
}

} // namespace game
