#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/basePanel.h"
#include "app/game/commonView/controls/CommonEllipseBar.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "engine/media/VideoSprite.h"
#include "engine/widget/Button.h"

namespace game {

// The stargazer's tower, where the stars are asked each day: once for nothing, and for a token as often as one likes. A short
// film shows what they tell; paid results bring a buff until the day ends.
//
// The films are drawn from layouts and never waited for: one that is missing leaves the screen as it is.
class CheckInView : public basePanel {
public:
	static constexpr const char *presentation = "CheckInView:onCheckin"; // on the UI context
	struct Args {
		static Args from(const Value &) { return {}; }
	};
	explicit CheckInView(Node &layout);
	void onInit(const Args &);
	const Ref<Node> &getBuffNode() const { return nodeBuff; }

	// Whether a repeated paid check-in is asked about: not on the day on which the player has ticked that away.
	static bool mustAsk(const Value &isOff, const Value &offSince, int64_t now);

private:
	void onMessageListener() override;
	void onDestroy(bool cleanup, bool byExit) override;
	void onDisconnect() override { stopBuffTimer(); }
	void onRestore() override;
	bool canNavigateBack() override;

	void refresh();
	void showTalk();
	void restartTalk();
	void updateBuff();
	void tickBuff();
	void stopBuffTimer() { node.unschedule(std::exchange(buffTimer_, 0)); }
	void updateFree();
	void updateItem();
	void updateBall();
	void updateConstellation();
	void updateDays(); // with a check-in, and what they have brought
	void playEntry();

	void onFree();
	void onSenior();
	bool isBusy() const;
	void present(const Value &content);
	Flow<> tabPresent(vandoContext &c, Value content);
	void showResult(const Value &content);
	void showBoxes();
	void settle();

	Ref<VideoSprite> film(const char *name, int layer, bool isAdditive, bool isLoop = true);
	void playBall(const char *timeline, std::function<void()> atEnd = {});

	Ref<Node> nodeBuff = child("nodeBuff"), nodeCrystal = child("nodeCrystal"), nodeBall = child("nodeBall"),
			  nodeGlow = child("nodeGlow");
	Ref<Node> constellation = child("iconConstellation");
	Ref<VideoSprite> light_, dark_, star_, generic_; // the ball before and after a check-in, its glow, any stars
	ViewRef<gameUnitBaseView> guide_;
	ViewRef<CommonTalk> talk_ = CommonTalk::create();
	Scheduler::Handle talkTimer_ = 0, buffTimer_ = 0;
	bool isPresenting_ = false; // until the result is shown
	Value boxes_;               // what so many days have brought, until it can be shown
};

} // namespace game
