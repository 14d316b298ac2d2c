#pragma once

#include "app/game/collect/CollectSoldierChat.h"
#include "app/game/commonView/figures/gameUnitViews.h"

#include <array>

namespace game {

// Who stands for the kingdom's income: the hero who has been sent there, or a minister, and what he says and adds. Where there is
// nobody, two soldiers chat, and a tap chooses a hero. Swipes and arrows step between the kinds of income, where the screen shows
// them.
class CollectHeroItem : public View {
public:
	struct Slot { // one of two places for a figure: they change places when they slide
		Ref<Node> node, nodeHeroDress, nodeHeroNull;
		Ref<Button> btnReport;
		ViewRef<gameUnitBaseView> avatar;
	};
	explicit CollectHeroItem(Node &strip);
	void build(const Node &screen); // which has the arrows and the place of what the hero adds

	void setSwitchCallFunc(std::function<void(int type)> handler) { switch_ = std::move(handler); }
	void updateHero(int type);
	void showHeroViewAni();
	void setDispatchEffect();
	int getAvatarID() const { return avatar_; } // 0: nobody is shown
	std::pair<Slot, Slot> getActionNodeTab() const { return {middle(), edge()}; }

	void switchPageLogic(int type);
	int getNextPageType(bool isRight) const; // 0: there is none
	bool isCanSwitchNextPage(bool isRight) const;

private:
	const Slot &middle() const { return slots_[size_t(middle_)]; }
	const Slot &edge() const { return slots_[size_t(1 - middle_)]; }
	static int resolveAvatar();
	void load(const Slot &slot, int avatar);
	void show(int avatar);
	void talk();
	void onTouch(Widget &area, TouchPhase phase);
	void returnToRest();

	std::array<Slot, 2> slots_;
	int middle_ = 0;
	std::array<Point, 3> places_; // left, middle, right
	Ref<Node> nodeHero = child("nodeHero"), nodeTip = child("nodeTip"), nodeSoldierTip = child("nodeSoldierTip");
	Ref<Widget> btnReplaceHero = child<Widget>("btnReplaceHero");
	Ref<Node> effect_; // of the screen
	Point rest_;
	std::function<void(int)> switch_;
	int type_ = 0, typeShown_ = 0, avatar_ = 0;
	bool isDragged_ = false;
	int dragged_ = 0; // to which side last: -1 or 1
};

} // namespace game
