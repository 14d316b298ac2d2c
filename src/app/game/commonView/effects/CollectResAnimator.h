#pragma once

#include "engine/node/View.h"

namespace game {

// Small pictures that are thrown out of a spot, fall, bounce and fly to where they are collected. Screens take
// GlobalAniMgr::playCollectResAni, which makes one for a resource.
//
// It goes when the last picture has arrived; a screen that closes earlier removes its node.
class CollectResAnimator : public View {
public:
	struct Settings {
		std::string spriteFrameName = "icon_resource_10030_s";
		std::optional<Size> spriteSize = {};
		double dropLeast = 190, dropMost = 230; // how far below the spot each lands
		Point originVelocity{60, 120};
		double gravity = 220;
		double collectDelayTime = 0.2, collectTime = 0.4; // before the flight, and of it
		double expriedTime = 1.2;                         // on the ground and in the air before that
		double speedRate = 6, emitTime = 1, emitCount = 1, bounceRate = 0.5;
		bool isHoldExpire = false; // they wait on the ground: see setHoldExpire
		bool isJumpEmit = false;   // all at once, without falling
	};
	static ViewRef<CollectResAnimator> create(Node &parent, Point at, const Settings &settings, int z = 0);
	explicit CollectResAnimator(Node &on) : View(on) {}

	void setCollectPosition(Point inWorld) { collectPosition_ = node.toNode(inWorld); }
	// once, at the first that arrives
	void setCollectEndCallBack(std::function<void()> callback) { arrived_ = std::move(callback); }
	void setHoldExpire(bool holds);
	void play(); // once

private:
	struct Coin {
		Ref<Node> node;
		Point velocity;
		double height, life = 0;
		bool isEnd = false, isLanding = false;
	};
	void update(double seconds);
	void emit();
	void move(Coin &coin, double seconds);
	void jumpEmit();
	void checkJumpEmitCollect();
	void collect(Node &coin, double waits);
	void checkEnd();
	Ref<Node> newCoin(Point at);

	Settings settings_;
	Point collectPosition_;
	std::function<void()> arrived_;
	std::vector<Coin> coins_; // not on their way yet
	double time_ = 0, lastEmitTime_ = -1;
	bool isPlaying_ = false;
};

} // namespace game
