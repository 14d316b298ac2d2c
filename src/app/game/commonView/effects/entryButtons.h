#pragma once

#include "engine/widget/Widget.h"

// Looks of buttons by the kind of their offer (gActivityType), rows of gift_button.
namespace game::effectEventGift {

// A decoration of its own, from the layout "gift_effect_node_" with the kind's number; the caller places it on the button. Kinds
// above 10000 share one layout and have a picture each.
Ref<Node> getGiftNode(int eType);
void showEffectByEType(const Ref<Node> &target, int eType); // dresses the button in place; nothing without one
void addActiveBtnTB(const Ref<Node> &target, int eType);    // the plain picture alone

} // namespace game::effectEventGift

// Small motions for any screen.
namespace game::effectUI {

struct Frames {
	std::string imgFormat; // "et_leaf_%.2d.png"
	int imgBIndex = 1, imgEIndex = 1;
	double frameTime = 1.2; // of one pass
	bool isLoop = true;
	double delay = 0; // before a loop begins
};
void createFrameAnimation(const Ref<Node> &sprite, const Frames &frames);                // in place of whatever the sprite does
void showWaggleEffect(const Ref<Node> &target, bool isLoop = true, double offset = 0.2); // draws the eye to a button
Ref<Node> getCoolSuqare();                       // a square frame along which a light runs
std::pair<Ref<Node>, Ref<Node>> getItemEffect(); // what glows behind a thing, and before it

// Cheers at the upper edge of a node that has a parent: again and again, or once; and sparks where it is tapped:
// from its touch listener, with every phase.
Ref<Node> getWorldCupEffect(Node &widget);
void getWorldCupViewEffect(Node &widget);
void addWorldCupTouchEffect(Widget &widget, TouchPhase phase);

} // namespace game::effectUI
