/*
 * Draws one talent against up to three thresholds. init stores the child, the gear, the bonus and
 * the thresholds, and the other methods draw from these, so it has to run first. choose then
 * switches between the talent as it is and the talent with the gift added, while playRecommended
 * and playGiven only animate what init and choose have left visible.
 */
#include "app/game/children/GearItem.h"

#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/childRead.h"
#include "app/game/children/childLooks.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// Further points in the data are ignored; with fewer, the spare nodes are hidden.
constexpr int mostPoints = 3;
constexpr Color open{255, 255, 255}, closed{100, 100, 100}; // troops
constexpr Color met{90, 56, 30}, missing{176, 40, 30};      // what they ask for

GearItem::GearItem(Node &layout) : View(layout) {}

static std::string pointName(int number)
{
	return "point" + std::to_string(number);
}

void GearItem::init(const Child &child, int gear, bool hasGift)
{
	child_ = child;
	gear_ = gear;
	hasGift_ = hasGift;
	// Without a gift the bonus is 0, so choose(true) adds nothing to the talent.
	bonus_ = hasGift ? childRead::getGiftBonus(child.phase, gear) : 0;
	// fillPoint appends, so a second init would otherwise pile new thresholds on the old ones.
	thresholds_.clear();
	Value points = childRead::getChildGuardPreviewCfg(child.rarity).at(gear);
	for (int i = 1; i <= mostPoints; i++) {
		View::child(pointName(i))->setVisible(i <= int(points.size()));
		if (i <= int(points.size()))
			fillPoint(i, points.at(i));
	}
	View::child<Sprite>("iconAttribute")->setSpriteFrame("icon_offspring_0" + std::to_string(gear + 6) + ".png", false);
	setLocalString(View::child<Label>("labName"), i18nt(381002 + gear));
	int talent = child.talent[size_t(gear) - 1];
	View::child<Label>("labAttribute")
		->setString(hasGift ? std::to_string(talent) + " +" + std::to_string(bonus_) : std::to_string(talent));
	View::child("nodeRecommend")->setVisible(ChildCtrl::getChildRecommendation(child) == gear);
	// The bar itself stays at the present talent; what a gift would add is the separate strip that
	// choose lays beside it.
	View::child<ProgressBar>("guardProgressBar")->setPercent(100 * progress(thresholds_, talent));
	choose(false);
}

void GearItem::fillPoint(int number, const Value &point)
{
	Ref<Node> on = View::child(pointName(number));
	Value base = ChildCtrl::getTroopBase(child_, childRead::getChildGuardRandomCfg(point.at(1).toInt())["troopsType"].toInt());
	// Stored before the troop is looked up, because a point without a troop still divides the bar.
	thresholds_.push_back(point.at(2).toInt());
	setLocalString(childOf<Label>(*on, "labPointValue"), i18nt(360000, {{"num", point.at(2)}}));
	// choose reads this visibility back to tell troops from mere steps.
	childOf<Node>(*on, "nodeGuard")->setVisible(bool(base));
	if (!base)
		return;
	childOf<Sprite>(*on, "imgGuard")->setSpriteFrame(base["troopIcon"].toText(), false);
	childOf<Button>(*on, "btnGuard")->setClickCallback([this, id = base["index"].toInt()] {
		children::showTroopDetail(child_, id);
	});
}

void GearItem::choose(bool isChosen)
{
	constexpr double breath = 0.75;
	int talent = child_.talent[size_t(gear_) - 1], reached = talent + (isChosen ? bonus_ : 0);
	Ref<ProgressBar> bar = child<ProgressBar>("guardProgressBar");
	Ref<Node> add = child("progressAdd");
	child("bgGearSelect")->setVisible(isChosen);
	add->setVisible(isChosen);
	add->stopAllActions();
	// The strip runs from the talent to the talent with bonus. With thresholds 0, 50 and 100,
	// talent 40 and bonus 30, the shares are 0.4 and 0.7, so it starts at 0.4 of the bar's width
	// and is 0.3 of it wide.
	if (isChosen) {
		double width = bar->getContentSize().width, from = progress(thresholds_, talent), to = progress(thresholds_, reached);
		add->setContentSize((to - from) * width, add->getContentSize().height);
		add->setPositionX(bar->box().x + from * width);
		add->setOpacity(0);
		add->run(forever(sequence({fadeIn(breath), fadeOut(breath)})));
	}
	for (int i = 1; i <= int(thresholds_.size()); i++) {
		Ref<Node> on = child(pointName(i));
		int threshold = thresholds_[size_t(i) - 1];
		// New means opened by the bonus alone: with talent 40 and bonus 30 a threshold of 60 is
		// new, one of 40 is not. When not chosen, reached equals talent and nothing is new.
		bool isOpen = threshold <= reached, isNew = isOpen && threshold > talent;
		childOf<Sprite>(*on, "iconPoint")->setSpriteFrame(isOpen ? "round_public_16" : "round_public_15", false);
		bool isTroop = childOf<Node>(*on, "nodeGuard")->isVisible();
		childOf<Node>(*on, "iconPoint")->setScale(isTroop ? 1 : 0.6); // others are steps on the way
		// Beside a gift, the numbers of thresholds already reached are dropped; without one, every
		// troop keeps its number.
		childOf<Node>(*on, "labPointValue")->setVisible(isTroop && (threshold > talent || !hasGift_));
		childOf<Label>(*on, "labPointValue")->setTextColor(isOpen ? met : missing);
		childOf<Node>(*on, "imgGuard")->setColor(isOpen ? open : closed);
		childOf<Node>(*on, "nodeGuardAni")->setVisible(isNew);
		if (isNew)
			ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_child_guardPreviewlight",
										 .addToObj = childOf<Node>(*on, "nodeGuardAni"),
										 .addCheck = true,
										 .loop = true});
	}
}

void GearItem::playRecommended()
{
	Ref<Node> badge = child("nodeRecommend");
	if (!badge->isVisible())
		return;
	// The badge starts small and half transparent, grows slightly past its size and settles; the
	// shine comes after that, centred on it.
	badge->setScale(0.4);
	badge->setOpacity(127);
	badge->run(sequence({together({scaleTo(0.1, 1.03), fadeIn(0.1)}), scaleTo(0.03, 1), call([this, badge = badge.get()] {
							 Size size = badge->getContentSize();
							 if (Ref<Node> shine = ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_child_recommend",
																				.addToObj = Ref<Node>(badge),
																				.isAutoRemove = true})
													   .node) {
								 shine->setScale(0.4);
								 shine->setPosition(size.width / 2, size.height / 2);
							 }
						 })}));
}

void GearItem::playGiven()
{
	// Stops the strip's breathing at full strength. Its place and width are those of the last
	// choose.
	child("progressAdd")->stopAllActions();
	child("progressAdd")->setOpacity(255);
	for (auto [light, place] : {std::pair("effect_ui_child_frameConfirm", "nodeTopAni"), // over it and behind it
								std::pair("effect_ui_child_frameParticle", "nodeBgAni")})
		ZadaDPlayCreatorAnim(*this, {.layout = light, .addToObj = child(place), .isAutoRemove = true});
	// child_ still holds the talent from before the gift, so the same troops light up that choose
	// marked as new.
	int talent = child_.talent[size_t(gear_) - 1];
	for (int i = 1; i <= int(thresholds_.size()); i++)
		if (int threshold = thresholds_[size_t(i) - 1]; threshold > talent && threshold <= talent + bonus_)
			ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_child_guardConfirm",
										 .addToObj = childOf<Node>(*child(pointName(i)), "nodeGuardAni"),
										 .isAutoRemove = true});
}

double GearItem::progress(const std::vector<int> &thresholds, int value)
{
	// One threshold makes no span, and the division at the end would be by zero.
	if (thresholds.size() < 2)
		return 0;
	double steps = 0;
	// Thresholds have to rise. Each span counts as one step, whatever its length: for 20, 40 and
	// 100, a value of 70 gives 1 + 30/60 = 1.5 of 2 steps, or 0.75. A value below the first gives
	// 0, one at or past the last gives 1.
	for (size_t i = 1; i < thresholds.size(); i++) {
		int from = thresholds[i - 1], to = thresholds[i];
		if (to > value) {
			steps += double(std::max(value - from, 0)) / (to - from);
			break;
		}
		steps++;
	}
	return steps / double(thresholds.size() - 1);
}

} // namespace game
