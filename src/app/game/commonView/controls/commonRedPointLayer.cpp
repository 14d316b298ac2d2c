#include "app/game/commonView/controls/commonRedPointLayer.h"

#include "app/common/helpers/curves.h"
#include "app/constdef/gameDefines.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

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
	data_ = std::move(data);
	createRedPoint(data_.number);
	moving_->setVisible(isNeedDraw_);
	if (!data_.mailItem.itemNode)
		return;
	numberBg_ = data_.mailItem.itemNode->find("imgNumberBg");
	if (data_.autoEnableTouch && data_.sender) {
		data_.sender->setSwallowTouches(true);
		data_.sender->setTouchEnabled(true);
		data_.sender->addTouchEventListener([self = ViewRef<commonRedPointLayer>(this)](Widget &, TouchPhase phase) {
			if (self)
				self->onSenderTouch(phase);
		});
	}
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
	labelNumber_->setString(number);
}

// --- touches

void commonRedPointLayer::onSenderTouch(TouchPhase phase)
{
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
	if (phase == TouchPhase::moved)
		return;
	if (!isVanish()) {
		runRedPointAnimation();
		return;
	}
	runVanishAnimation();
	if (auto told = data_.callBack)
		told({sender, REDPOINT_VANISH, data_.mailItem, data_.otherData});
}

bool commonRedPointLayer::isVanish() const
{
	Point way = dragged_ - home_;
	return way.x * way.x + way.y * way.y > farthest * farthest;
}

void commonRedPointLayer::runRedPointAnimation()
{
	constexpr double speed = 250;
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
	drawing_->setVisible(false);
	labelNumber_->setVisible(false);
	if (effectVanish_) {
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
		dragged_ = moving_->getPosition();
		if (isNeedDraw_ && !isVanish() && drawing_->isVisible())
			labelNumber_->setVisible(true);
	}
	draw();
}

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

void commonRedPointLayer::bridge(double r)
{
	constexpr int strips = 50;
	Point way = dragged_ - home_;
	double d = way.length();
	if (d <= R - r) // one disc lies in the other
		return;
	double gamma = std::asin((R - r) / d), alpha = way.x == 0 ? std::copysign(M_PI / 2, way.y) : std::atan(way.y / way.x),
		   beta = M_PI / 2 - gamma - alpha, zeta = M_PI / 2 + gamma - alpha;
	Point p1 = home_ + Point{-std::cos(beta), std::sin(beta)} * r, p2 = dragged_ + Point{-std::cos(beta), std::sin(beta)} * R,
		  p3 = home_ + Point{std::cos(zeta), -std::sin(zeta)} * r, p4 = dragged_ + Point{std::cos(zeta), -std::sin(zeta)} * R,
		  p5 = (p1 + p4) * 0.5, p6 = (p3 + p2) * 0.5;
	for (int k = 0; k < strips; k++) {
		double t = double(k) / strips, next = double(k + 1) / strips;
		Point upper = ZadaDCalcQuadBezier(p1, p5, p2, t), lower = ZadaDCalcQuadBezier(p3, p6, p4, t),
			  lowerNext = ZadaDCalcQuadBezier(p3, p6, p4, next);
		drawing_->polygon({upper, lower, lowerNext}, drawColor);
		drawing_->polygon({upper, lowerNext, ZadaDCalcQuadBezier(p1, p5, p2, next)}, drawColor);
	}
}

} // namespace game
