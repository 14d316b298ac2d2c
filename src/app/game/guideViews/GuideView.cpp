#include "app/game/guideViews/GuideView.h"

#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/battleChapterView/ChapterMapView.h"
#include "app/game/commonView/lists/bringIntoView.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "engine/draw/DrawState.h"
#include "engine/layout/Panel.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<GuideView> guideViewScreen{"GuideView"};

namespace {

constexpr const char *anyScreen = "*";
constexpr double hesitation = 4;       // seconds without a touch, before a mild guide shows itself
constexpr double perplexity = 20;      // seconds without a touch, before a mild one, too, brings its target into view
constexpr int patience = 4;            // taps beside the target, until the player is let go
constexpr int vainTapsAllowed = 8;     // without a step ahead, until the guide ends
constexpr double margin = 8, gap = 30; // around the target; between it and the words
constexpr double beside = 0.28;        // of a button's width from its middle, where words and prices stand
constexpr const char *veils[] = {"veilLeft", "veilRight", "veilTop", "veilBottom"};

// A box that is still opening can't be used yet, and the player shall see how the way to his next stage opens.
bool isStill(const basePanel &view)
{
	auto map = dynamic_cast<const ChapterMapView *>(&view);
	return !view.isClosed() && view.node.getOpacity() > 250 && (!map || map->enabledClickForSectionItem());
}

// By itself, or with what it stands in.
bool isDrawnGray(const Node &node)
{
	const Look *look = node.ownLook();
	if (look && look->gray && look->hsl == Hsl::gray())
		return true;
	const Look *above = node.getParent() ? node.getParent()->ownLook() : nullptr;
	return above && above->cascadeGray && isDrawnGray(*node.getParent());
}

bool isUsable(const Node &target)
{
	auto widget = dynamic_cast<const Widget *>(&target);
	auto button = dynamic_cast<const Button *>(&target);
	return target.isShown() && (!widget || widget->isEnabled()) && (!button || button->isBright()) && !isDrawnGray(target);
}

// Where the finger stands, in the world. Cards have other buttons in their middle.
Point spotOn(const Node &target)
{
	Size size = target.getContentSize();
	return target.toWorld({size.width * (size.width > 1.5 * size.height ? 0.5 + beside : 0.5), size.height / 2});
}

// Rows of a list have nodes of the same names, and some of them are hidden or gray: the highest on the screen.
void findUsable(const Node &in, std::string_view name, Ref<Node> &best)
{
	for (const Ref<Node> &part : in.getChildren()) {
		if (!part->isVisible()) // nor is anything within it
			continue;
		if (part->getName() == name && isUsable(*part) && (!best || part->toWorld({0, 0}).y > best->toWorld({0, 0}).y))
			best = part;
		findUsable(*part, name, best);
	}
}

} // namespace

GuideView::GuideView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setSwallowTouches(false);
	setBlurBGEnable(false);
	setCantNavigateBack();
	hideAll();
	child<Button>("btnSkip")->setClickCallback([this] { isDone_ = true; });
	director().touches().listen(node, {.began =
										   [this](const Touch &touch) {
											   idle_ = 0;
											   countTap();
											   pressed_ = target_ && target_->hits(touch.start) ? current_ : 0;
											   pressedTarget_ = target_;
											   return pressed_ != 0;
										   },
									   .ended = [this](const Touch &touch) { onLifted(touch.current); }});
	director().touches().listen(*child("blocker"), {.began = [this](const Touch &touch) { return takesTouch(touch.start); },
													.ended = [this](const Touch &) { onStray(); },
													.swallow = true});
	node.schedule([this](double seconds) {
		idle_ += seconds;
		look();
	});
	node.schedule(
		[this](double) { // what its screen or a healed link has moved since
			if (target_ && !guide_.isMild)
				bringIntoView(*target_);
		},
		0.5);
}

void GuideView::onInit(const Args &args)
{
	guide_ = args;
	current_ = nearest_ = strayTaps_ = vainTaps_ = 0;
	isDone_ = false;
	said_.clear();
	for (const Value &rule : args.rules.items())
		if (const Value &deed = rule["byTheWay"])
			listen(deed.toText(), [this] {
				if (isByTheWay())
					onStray();
			});
	child("btnSkip")->setVisible(GameGuide::isOpenGuideJump()); // for developers
	hideAll();
}

// --- what is to be done now

bool GuideView::fits(const Value &rule) const
{
	auto top = gUIMgr->getStackTop();
	if (!top || (top->_name != rule["on"].text() && rule["on"] != anyScreen) || !isStill(*top))
		return false;
	if (gGameGuide->mayGuide(guide_.id, top->_name) == GameGuide::Say::wait)
		return false;
	if (guide_.isMild && idle_ < rule["after"].toReal(hesitation))
		return false;
	const Value &hint = rule["hint"];
	return !hint || ctrl<HintCtrl>().hasHint((hint.isList() ? hint.at(1) : hint).toInt(), hint.at(2));
}

Ref<Node> GuideView::findTarget(const Value &rule)
{
	std::string name = rule["on"].toText(), item = rule["tap"].toText();
	if (size_t slash = item.find('/'); slash != std::string::npos) {
		name = item.substr(0, slash);
		item = item.substr(slash + 1);
	}
	auto view = name == anyScreen ? gUIMgr->getStackTop() : gUIMgr->getByName(name);
	if (!view || !view->node.isShown())
		return {};
	Ref<Node> target = view->gameGuide_getTarget(item);
	if (target && target->getName() != item) // the screen knows better
		return isUsable(*target) ? target : nullptr;
	Ref<Node> best;
	findUsable(view->node, item, best);
	return best;
}

void GuideView::look()
{
	if (isDone_) // else it would move the next target into view, which nobody is shown any more
		return;
	int index = 0, wanted = 0;
	Ref<Node> target;
	for (const Value &rule : guide_.rules.items()) {
		index++;
		if (!fits(rule))
			continue;
		if (!rule["tap"] && said_.contains(index))
			continue;
		target = rule["tap"] ? findTarget(rule) : nullptr;
		if (rule["tap"] && !target)
			continue;
		if (target && index != current_) {
			if (!guide_.isMild || idle_ > perplexity)
				bringIntoView(*target);
			if (!isReachable(*target, spotOn(*target))) // something that will go lies over it
				break;
		}
		wanted = index;
		break;
	}
	target_ = wanted ? target : nullptr;
	if (wanted != current_)
		follow(wanted);
	else if (current_)
		point();
}

void GuideView::follow(int index)
{
	current_ = index;
	strayTaps_ = 0;
	hideAll();
	if (!index)
		return;
	if (!nearest_ || index < nearest_) {
		nearest_ = index;
		vainTaps_ = 0;
	}
	point();
	showTalk(guide_.rules.at(index));
	if (!target_)
		TapGuard::screenHasChanged(); // a tap anywhere says that these words have been read
}

// --- what is seen

void GuideView::hideAll()
{
	nodeTalk->setVisible(false);
	for (const char *veil : veils)
		child(veil)->setVisible(false);
	child("spotEdge")->setVisible(false);
	if (finger_)
		finger_->setVisible(false);
}

// The finger stays on its target, wherever that moves, and the rest is dim.
void GuideView::point()
{
	Size whole = node.getContentSize();
	place_ = {whole.width / 2, whole.height / 2, 0, 0};
	if (target_) {
		Size size = target_->getContentSize();
		Point low = node.toNode(target_->toWorld({0, 0})), high = node.toNode(target_->toWorld({size.width, size.height}));
		place_ = {std::min(low.x, high.x) - margin, std::min(low.y, high.y) - margin, std::abs(high.x - low.x) + 2 * margin,
				  std::abs(high.y - low.y) + 2 * margin};
		if (!finger_)
			finger_ =
				ZadaDPlayCreatorAnim(*this, {.layout = "animationFinger", .addToObj = child("nodeFinger"), .loop = true}).node;
		finger_->setVisible(true);
		Point spot = node.toNode(spotOn(*target_));
		finger_->setPosition(spot);
		constexpr double handWidth = 70;
		finger_->setScaleX(spot.x + handWidth > whole.width ? -1 : 1); // from the other side, else it is out of the screen
	}
	placeTalk();
	if (guide_.isMild || isByTheWay())
		return;
	double left = place_.x, bottom = place_.y, right = place_.right(), top = place_.top();
	if (!target_)
		left = right = whole.width, bottom = 0, top = whole.height;
	auto cover = [&](const char *veil, double x, double y, double x2, double y2) {
		Ref<Node> panel = child(veil);
		panel->setVisible(x2 > x && y2 > y);
		panel->setPosition(x, y);
		panel->setContentSize(std::max(0.0, x2 - x), std::max(0.0, y2 - y));
	};
	cover("veilLeft", 0, 0, left, whole.height);
	cover("veilRight", right, 0, whole.width, whole.height);
	cover("veilBottom", left, 0, right, bottom);
	cover("veilTop", left, top, right, whole.height);
	cover("spotEdge", left, bottom, right, top);
	if (!target_)
		child("spotEdge")->setVisible(false);
}

void GuideView::showTalk(const Value &rule)
{
	nodeTalk->setVisible(bool(rule["text"]));
	if (!rule["text"])
		return;
	setLocalString(child<Label>("labTalk"), i18nt(rule["text"]));
	bool isReadFirst = !rule["tap"] && !isByTheWay();
	child("labGoOn")->setVisible(isReadFirst);
	constexpr double usual = 150, withLineBelow = 190;
	nodeTalk->setContentSize(nodeTalk->getContentSize().width, isReadFirst ? withLineBelow : usual);
	nodeTalk->setOpacity(0);
	nodeTalk->run(fadeTo(0.2, 255));
}

// Below the target, where the words hide little of what they speak of; above it when there is no room.
void GuideView::placeTalk()
{
	double half = nodeTalk->getContentSize().height / 2, height = node.getContentSize().height;
	double below = place_.y - 2 * gap - half, above = place_.top() + gap + half;
	double y = !target_ ? height * 0.36 : below > half ? below : above;
	if (const Value &at = guide_.rules.at(current_)["at"])
		y = height * at.toReal();
	// in the middle of a window that may have changed
	nodeTalk->setPosition(node.getContentSize().width / 2, std::clamp(y, half + 10, height - half - 10));
}

// --- touches

bool GuideView::takesTouch(Point world) const
{
	return current_ && !isByTheWay() && (!target_ || (!guide_.isMild && !target_->hits(world)));
}

bool GuideView::customNavigateBackHandler()
{
	bool isWayBack = target_ && (target_->getName() == "btnBack" || target_->getName() == "btnClose");
	if (!current_ || isByTheWay() || isWayBack || (target_ && guide_.isMild))
		return false;
	onStray();
	return true;
}

bool GuideView::isByTheWay() const
{
	return current_ && guide_.rules.at(current_)["byTheWay"].isText();
}

// Who is led in circles, or wants something else, is let go for good.
void GuideView::countTap()
{
	if (current_ && guide_.endsInVain && ++vainTaps_ > vainTapsAllowed)
		isDone_ = true;
}

// Words alone are read with a tap anywhere. Whoever wants something else is only reminded from then on.
void GuideView::onStray()
{
	idle_ = 0;
	if (target_ && ++strayTaps_ >= patience) {
		guide_.isMild = true;
		if (guide_.id)
			return gGameGuide->letGo(); // which closes this view
	}
	if (!current_ || target_)
		return;
	said_.insert(current_);
	isDone_ |= guide_.rules.at(current_)["ends"].toBool();
}

void GuideView::onLifted(Point world)
{
	if (pressed_ && pressedTarget_ && pressedTarget_->hits(world))
		isDone_ |= guide_.rules.at(pressed_)["ends"].toBool();
}

} // namespace game
