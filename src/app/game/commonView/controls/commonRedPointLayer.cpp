/*
 * Lets a badge be pulled off its place like a drop. Touches on a badge's sender reach touchBegan()
 * and touchCallBack(), which keep dragged_, home_ and isNeedDraw_; update() redraws the drop from
 * these on each call of its timer. Let go near home, the dot springs back and the badge reappears;
 * let go farther away, the owner's callback is told and a particle effect plays. The badges share
 * one moving dot and one data_, which holds the badge touched or set last.
 */
#include "app/game/commonView/controls/commonRedPointLayer.h"

#include "app/common/helpers/curves.h"
#include "app/constdef/gameDefines.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

#include <algorithm>

namespace game {

namespace {

constexpr double farthest = 100;              // from home, for a dot that springs back
constexpr double minr = 8, maxr = 14, R = 18; // of the disc at home, and of the dragged one
constexpr Color drawColor{210, 11, 11, 255};

} // namespace

commonRedPointLayer::commonRedPointLayer(Node &layer) : View(layer), drawing_(make<DrawNode>())
{
	node.setContentSize(director().screen().size);
	node.addChild(drawing_, 1);
	node.schedule([this](double) { update(); });
}

void commonRedPointLayer::initWithData(Data data)
{
	if (isNeedDraw_) { // the former badge's dot is still on its way home
		// Stopping the action also drops its closing call, which would have shown the former badge
		// again, so that is done here.
		moving_->stopAllActions();
		isNeedDraw_ = false;
		if (numberBg_)
			numberBg_->setVisible(true);
	}
	data_ = std::move(data);
	createRedPoint(data_.number);
	// createRedPoint() has just made the dot visible; isNeedDraw_ is off by now, so it hides until
	// a touch begins.
	moving_->setVisible(isNeedDraw_);
	if (!data_.mailItem.itemNode)
		return;
	numberBg_ = data_.mailItem.itemNode->find("imgNumberBg");
	if (data_.autoEnableTouch && data_.sender) {
		// A known sender keeps its slot, a new one gets the next. With two badges stored, a new
		// sender finds index 2 and the list grows to three.
		auto known = std::find_if(badges_.begin(), badges_.end(), [this](auto &one) { return one.sender == data_.sender; });
		size_t badge = size_t(known - badges_.begin());
		badges_.resize(std::max(badges_.size(), badge + 1));
		badges_[badge] = data_;
		data_.sender->setSwallowTouches(true);
		data_.sender->setTouchEnabled(true);
		// The listener belongs to the sender, which may outlive this layer, hence the check of
		// self. It holds an index because the list may move in memory as it grows.
		data_.sender->addTouchEventListener([self = ViewRef<commonRedPointLayer>(this), badge](Widget &, TouchPhase phase) {
			if (self)
				self->onSenderTouch(badge, phase);
		});
	}
	// Undoes what runVanishAnimation() has hidden.
	drawing_->setVisible(true);
	if (data_.mailItem.isSet)
		labelNumber_->setVisible(true);
}

void commonRedPointLayer::createRedPoint(const std::string &number)
{
	if (!moving_) {
		moving_ = make<Node>();
		moving_->setAnchorPoint({0.5, 0.5});
		labelNumber_ = make<Label>("", 24.0);
		labelNumber_->setScale(0.8);
		moving_->addChild(labelNumber_);
		node.addChild(moving_, 2);
	}
	labelNumber_->setString(number);
	moving_->setVisible(true);
}

void commonRedPointLayer::setNumber(const std::string &number)
{
	if (!labelNumber_)
		return;
	data_.number = number;
	// The stored copy has to change too, as onSenderTouch() takes data_ from there when it
	// switches badges.
	for (Data &badge : badges_)
		if (badge.sender == data_.sender)
			badge.number = number;
	labelNumber_->setString(number);
}

// --- touches

void commonRedPointLayer::onSenderTouch(size_t badge, TouchPhase phase)
{
	if (phase == TouchPhase::began && badges_[badge].sender != data_.sender) { // another badge than the last one
		data_ = badges_[badge];
		numberBg_ = data_.mailItem.itemNode->find("imgNumberBg");
		drawing_->setVisible(true);
	}
	auto sender = data_.sender;
	Size size = sender->getContentSize();
	if (phase == TouchPhase::began)
		touchBegan(sender, {data_.number, sender->toWorld({size.width / 2, size.height / 2}), data_.otherData});
	else
		touchCallBack(sender, phase);
}

void commonRedPointLayer::touchBegan(const Ref<Widget> &sender, const Began &began)
{
	createRedPoint(began.number);
	// Otherwise the closing call of the way home would end the drawing and show the badge in the
	// middle of the new drag.
	moving_->stopAllActions(); // it may be on its way home
	data_.sender = sender;
	dragged_ = node.toNode(sender->getTouchBeganPosition());
	moving_->setPosition(dragged_);
	home_ = node.toNode(began.centerPos);
	if (numberBg_)
		numberBg_->setVisible(false);
	isNeedDraw_ = true;
}

void commonRedPointLayer::touchCallBack(const Ref<Widget> &sender, TouchPhase phase)
{
	if (!moving_)
		return;
	dragged_ = node.toNode(phase == TouchPhase::ended ? sender->getTouchEndPosition() : sender->getTouchMovePosition());
	moving_->setPosition(dragged_);
	// Moves end here; a phase other than moved settles the drag, either with the way home or with
	// the vanishing.
	if (phase == TouchPhase::moved)
		return;
	if (!isVanish()) {
		runRedPointAnimation();
		return;
	}
	if (auto told = data_.callBack)
		told({sender, REDPOINT_VANISH, data_.mailItem, data_.otherData});
	runVanishAnimation();
}

bool commonRedPointLayer::isVanish() const
{
	Point way = dragged_ - home_;
	// Squares are compared, which spares the root. A pull of (60, 80) gives exactly 10000 and
	// still counts as near.
	return way.x * way.x + way.y * way.y > farthest * farthest;
}

void commonRedPointLayer::runRedPointAnimation()
{
	constexpr double speed = 250;
	// The time follows the distance: from 100 away it takes 0.4 seconds.
	double seconds = (moving_->getPosition() - home_).length() / speed;
	moving_->run(sequence({eased(moveTo(seconds, home_), "EaseElasticOut", 0.3), call([this] {
							   isNeedDraw_ = false;
							   moving_->setVisible(false);
							   if (numberBg_)
								   numberBg_->setVisible(true);
						   })}));
}

void commonRedPointLayer::runVanishAnimation()
{
	isNeedDraw_ = false;
	drawing_->setVisible(false);
	labelNumber_->setVisible(false);
	if (effectVanish_) {
		// The effect is made once and kept after it finishes, so later it only has to be moved and
		// started again.
		effectVanish_->setPosition(dragged_);
		effectVanish_->resetSystem();
		return;
	}
	effectVanish_ = ParticleSystem::named("Particle/et_sankai.plist");
	if (!effectVanish_)
		return;
	effectVanish_->setPositionType(ParticleSystem::PositionType::relative);
	effectVanish_->setAutoRemoveOnFinish(false);
	effectVanish_->setPosition(dragged_);
	node.addChild(effectVanish_, 100);
}

// --- the drop

void commonRedPointLayer::update()
{
	if (moving_) {
		// On the way home the action moves only the node, so the drop's end is read back from it.
		dragged_ = moving_->getPosition();
		if (isNeedDraw_ && !isVanish() && drawing_->isVisible())
			labelNumber_->setVisible(true);
	}
	draw();
	if (diagnosis_)
		drawMeeting();
}

// Shrinks with the square of the distance: 14 at home, 12.5 at 50 away, where a quarter of the way
// counts as gone, and 8 from 100 on.
double commonRedPointLayer::homeRadius() const
{
	Point way = dragged_ - home_;
	double gone = std::min(1.0, (way.x * way.x + way.y * way.y) / (farthest * farthest));
	return maxr * (1 - gone) + minr * gone;
}

void commonRedPointLayer::draw()
{
	drawing_->clear();
	if (!isNeedDraw_)
		return;
	drawing_->dot(dragged_, R, drawColor);
	if (isVanish())
		return;
	drawing_->dot(home_, homeRadius(), drawColor);
	bridge(homeRadius());
}

// Finds where the bridge touches both discs: p1 and p3 at home, p2 and p4 on the dragged one. For
// a pull of 50 straight to the right with radii 12.5 and 18, the sine of gamma is 0.11, and p1
// lies about 1.4 left of home's middle and 12.4 above it.
std::optional<commonRedPointLayer::Meeting> commonRedPointLayer::calcMetaBall(double r, double radius) const
{
	Point way = dragged_ - home_;
	double d = way.length();
	// Here the small disc lies within the large one and there is nothing to bridge. Leaving also
	// keeps the asin argument below 1 and d above 0, as radius is larger than r in both callers.
	if (d <= radius - r)
		return {};
	double gamma = std::asin((radius - r) / d), alpha = way.x == 0 ? std::copysign(M_PI / 2, way.y) : std::atan(way.y / way.x),
		   beta = M_PI / 2 - gamma - alpha, zeta = M_PI / 2 + gamma - alpha;
	Point left{-std::cos(beta), std::sin(beta)}, right{std::cos(zeta), -std::sin(zeta)};
	Point p1 = home_ + left * r, p2 = dragged_ + left * radius, p3 = home_ + right * r, p4 = dragged_ + right * radius;
	// The control points are the midpoints of the crosswise pairs, which draws both curves inwards
	// and gives the bridge its waist.
	return Meeting{p1, p2, p3, p4, (p1 + p4) * 0.5, (p3 + p2) * 0.5, d};
}

// Fills the space between the two curves with 50 strips of two triangles each; the last runs from
// 0.98 to 1 and so closes at the dragged disc. Without a meeting nothing is drawn.
void commonRedPointLayer::bridge(double r)
{
	constexpr int strips = 50;
	auto at = calcMetaBall(r, R);
	for (int k = 0; at && k < strips; k++) {
		double t = double(k) / strips, next = double(k + 1) / strips;
		Point upper = ZadaDCalcQuadBezier(at->p1, at->p5, at->p2, t), lower = ZadaDCalcQuadBezier(at->p3, at->p6, at->p4, t),
			  lowerNext = ZadaDCalcQuadBezier(at->p3, at->p6, at->p4, next);
		drawing_->polygon({upper, lower, lowerNext}, drawColor);
		drawing_->polygon({upper, lowerNext, ZadaDCalcQuadBezier(at->p1, at->p5, at->p2, next)}, drawColor);
	}
}

// --- how it is made

void commonRedPointLayer::createGlNode()
{
	if (diagnosis_)
		return;
	diagnosis_ = make<DrawNode>();
	node.addChild(diagnosis_, 10);
}

// Draws the same construction with larger radii and visible strips, once createGlNode() has made
// the node for it.
void commonRedPointLayer::drawMeeting()
{
	constexpr double smallest = 6, largest = 18, radius = 26;
	constexpr int strips = 10;
	diagnosis_->clear();
	Point way = dragged_ - home_;
	// The share needs no upper limit here: r is used only while isVanish() is false, when the
	// share is at most 1.
	double gone = (way.x * way.x + way.y * way.y) / (farthest * farthest), r = largest * (1 - gone) + smallest * gone;
	auto at = isNeedDraw_ && !isVanish() ? calcMetaBall(r, radius) : std::nullopt;
	if (!at)
		return;
	diagnosis_->dot(home_, r, drawColor);
	diagnosis_->dot(dragged_, radius, drawColor);
	for (int k = 0; k < strips; k++) {
		double t = double(k) / strips, next = double(k + 1) / strips;
		diagnosis_->polygon({ZadaDCalcQuadBezier(at->p1, at->p5, at->p2, t), ZadaDCalcQuadBezier(at->p3, at->p6, at->p4, t),
							 ZadaDCalcQuadBezier(at->p3, at->p6, at->p4, next),
							 ZadaDCalcQuadBezier(at->p1, at->p5, at->p2, next)},
							drawColor, {255, 255, 255, 255}, 1);
	}
	diagnosis_->circle(home_, at->d, 40, {0, 255, 0, 255});
	// Yellow marks the points at home, magenta those on the dragged disc, cyan the control points.
	for (auto [point, color] : {std::pair(at->p1, Color{255, 255, 0, 255}), std::pair(at->p3, Color{255, 255, 0, 255}),
								std::pair(at->p2, Color{255, 0, 255, 255}), std::pair(at->p4, Color{255, 0, 255, 255}),
								std::pair(at->p5, Color{0, 255, 255, 255}), std::pair(at->p6, Color{0, 255, 255, 255})})
		diagnosis_->point(point, 4, color);
}

} // namespace game
