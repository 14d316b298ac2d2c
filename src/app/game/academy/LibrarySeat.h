#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/figures/CommonTalk.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

namespace game::academy {

// One desk of the library with whoever reads at it: free, covered until it is bought, with an open book and the
// time that runs, or with knowledge to collect. It shows what it is told, and sends what its buttons ask for.
class LibrarySeat : public View {
public:
	static constexpr int count = 10;
	explicit LibrarySeat(Node &seat);
	void init(int pos, const Ref<Node> &heroNode); // stands both in their places
	static bool isFront(int pos);                  // there are two rows

	void setSeatState(int state, bool isStateChange = false); // isStateChange: it has happened just now
	void refreshTime();                                       // while somebody reads

	// Effects, each in the child of its name. A loop stays there when it is stopped, and is shown again.
	void playSeatAni(const std::string &aniName, bool loop, std::function<void()> handler = {});
	void stopSeatAni(const std::string &aniName);
	void playStart();  // somebody has sat down
	void playReward(); // knowledge has been collected

	const Ref<Button> btnAdd = child<Button>("btnAdd"), btnCompleted = child<Button>("btnCompleted");

private:
	void showHero();
	void talk(); // whoever reads doesn't like to be disturbed
	void chooseHero() const;
	void finishAtOnce();
	void cancel();

	int pos_ = 0;
	const int64_t readingTime; // of a whole book, in seconds
	Ref<Node> heroNode_, imgHero_;
	ViewRef<gameUnitBaseView> avatar_; // once somebody has sat here
	ViewRef<CommonTalk> talk_;
	ViewRef<touchPanel> question_; // to the player, about this seat
	Ref<Skeleton> book_;
	Ref<Node> deskObject = child("deskObject"), iconBook = child("iconBook"), nodeProgress = child("nodeProgress");
	Ref<Label> labTime = child<Label>("labTime");
	Ref<ProgressBar> progressBarTime = child<ProgressBar>("progressBarTime");
	Ref<Button> btnHero = child<Button>("btnHero");
};

} // namespace game::academy
