/*
 * Throws coins from a point, flies them to a collecting place and then removes its own node.
 * create sets up that node and play starts one of two ways: update emits, moves and ages coins
 * over time, while jumpEmit places all of them at once. Either way collect gives each coin the
 * actions for its flight, the first arrival is told, and checkEnd waits for the last coin to go.
 */
#include "app/game/commonView/effects/CollectResAnimator.h"

#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

#include <cmath>

namespace game {

constexpr double emitInterval = 1.0 / 60;

ViewRef<CollectResAnimator> CollectResAnimator::create(Node &parent, Point at, const Settings &settings, int z)
{
	Ref<Node> place = make<Node>();
	place->setPosition(at);
	parent.addChild(place, z);
	CollectResAnimator *animator = place->as<CollectResAnimator>();
	animator->settings_ = settings;
	// The raised values go into the animator's copy; the caller's settings stay as they were.
	Settings &own = animator->settings_; // at least one is thrown, lands, and tells of its arrival
	for (auto [setting, least] : {std::pair(&own.emitTime, 0.1),
								  {&own.emitCount, 1.0},
								  {&own.expriedTime, 0.1},
								  {&own.collectTime, 0.1},
								  {&own.speedRate, 1.0},
								  {&own.gravity, 1.0},
								  {&own.bounceRate, 0.01},
								  {&own.dropLeast, 1.0},
								  {&own.dropMost, 2.0}})
		*setting = std::max(*setting, least);
	return animator;
}

void CollectResAnimator::play()
{
	// A second call does nothing, otherwise coins would be updated twice a frame or placed twice.
	if (std::exchange(isPlaying_, true))
		return;
	if (settings_.isJumpEmit)
		jumpEmit();
	else
		node.schedule([this](double seconds) { update(seconds); });
}

void CollectResAnimator::setHoldExpire(bool holds)
{
	// In the thrown way the next update sees the change and collects what is overdue. The jump way
	// has no update, so its coins are collected from here.
	settings_.isHoldExpire = holds;
	if (!holds && settings_.isJumpEmit)
		checkJumpEmitCollect();
}

Ref<Node> CollectResAnimator::newCoin(Point at)
{
	Ref<Sprite> coin = make<Sprite>(settings_.spriteFrameName);
	if (settings_.spriteSize)
		coin->setContentSize(*settings_.spriteSize);
	coin->setPosition(at);
	node.addChild(coin);
	return coin;
}

// --- thrown, one after another

void CollectResAnimator::update(double seconds)
{
	// A long frame still emits just once, so a low frame rate throws fewer coins.
	if (time_ < settings_.emitTime && time_ - lastEmitTime_ > emitInterval)
		emit();
	time_ += seconds;
	for (Coin &coin : coins_) {
		move(coin, seconds);
		coin.life += seconds;
		if (coin.life >= settings_.expriedTime && !settings_.isHoldExpire)
			collect(*coin.node, settings_.collectDelayTime);
	}
	// Must use the same test as the loop above: a coin that stayed in the list would get its
	// flight started again on the next update, and move would work against it.
	if (!settings_.isHoldExpire)
		std::erase_if(coins_, [this](const Coin &coin) { return coin.life >= settings_.expriedTime; });
	checkEnd();
}

void CollectResAnimator::emit()
{
	lastEmitTime_ = time_;
	for (int i = 1; i <= settings_.emitCount; i++) {
		double angle = 2 * M_PI * randomReal();
		coins_.push_back(
			{.node = newCoin({}),
			 .velocity = {std::cos(angle) * settings_.originVelocity.x, std::sin(angle) * settings_.originVelocity.y},
			 .height = double(randomWhole(int(settings_.dropLeast), int(settings_.dropMost)))});
	}
}

void CollectResAnimator::move(Coin &coin, double seconds)
{
	constexpr double near = 15;
	if (coin.isEnd)
		return;
	// Heights count downwards from the start, hence the minus. Only a falling coin bounces, so one
	// still below its ground while rising isn't turned back. At a bounceRate of 0.5, a fall of 300
	// becomes a rise of 150, and the sideways speed halves.
	if (-coin.node->getPositionY() > coin.height && coin.velocity.y < 0) {
		coin.isLanding = true;
		coin.velocity = {coin.velocity.x * settings_.bounceRate, -coin.velocity.y * settings_.bounceRate};
	}
	double passes = seconds * settings_.speedRate;
	coin.node->setPosition(coin.node->getPositionX() + coin.velocity.x * passes,
						   coin.node->getPositionY() + coin.velocity.y * passes);
	coin.velocity.y -= settings_.gravity * passes;
	// After its bounce a coin with height 100 rests once it is between 85 and 115 below the start.
	// Without isLanding it would stop short of its ground on the first fall.
	coin.isEnd = coin.isLanding && std::abs(-coin.node->getPositionY() - coin.height) < near;
}

// --- all at once

void CollectResAnimator::jumpEmit()
{
	constexpr double frame = 0.016;
	// An emitTime of 0.1 gives 6 whole frames, so an emitCount of 3 places 18 coins.
	int count = int(std::floor(settings_.emitTime / frame) * settings_.emitCount);
	for (int i = 0; i < count; i++) {
		// Lower coins spread wider: 50 down with a sideways speed of 200 gives a place up to 100
		// to either side.
		double down = randomWhole(int(settings_.dropLeast), int(settings_.dropMost)),
			   side = settings_.originVelocity.x * down / 100;
		coins_.push_back({.node = newCoin({(2 * randomReal() - 1) * side, -down}), .velocity = {}, .height = down});
	}
	if (!settings_.isHoldExpire)
		checkJumpEmitCollect();
}

void CollectResAnimator::checkJumpEmitCollect()
{
	// Emptying the list keeps a second call from collecting a coin twice, and lets checkEnd
	// succeed later.
	for (Coin &coin : std::exchange(coins_, {}))
		collect(*coin.node, 0);
}

// --- to where they belong

void CollectResAnimator::collect(Node &coin, double waits)
{
	// The Ref keeps the coin alive while its own action removes it. arrived_ is emptied before the
	// call, so only the first coin tells. The coin is removed before checkEnd, which would
	// otherwise still count it; in the thrown way update makes that check.
	coin.run(sequence({delay(waits), moveTo(settings_.collectTime, collectPosition_), hide(), call([this, coin = Ref(&coin)] {
						   if (auto tell = std::exchange(arrived_, nullptr))
							   tell();
						   coin->removeFromParent();
						   if (settings_.isJumpEmit)
							   checkEnd();
					   })}));
}

void CollectResAnimator::checkEnd()
{
	// Coins in flight have left coins_ but are still children, so the node waits for them.
	if (coins_.empty() && node.getChildren().empty())
		node.removeFromParent();
}

} // namespace game
