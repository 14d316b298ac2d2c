#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/friends/FriendCtrl.h"
#include "engine/node/View.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A lord in a list: his head, level, name and power. A tap on him opens his card. The layout "friendRow" has its nodes.
class FriendRow : public View {
public:
	explicit FriendRow(Node &row);
	void setScroll(const Ref<ScrollView> &list); // what it has scrolled away can't be tapped, and its drags are no taps

protected:
	void bind(const char *button, std::function<void()> tapped);
	void showPlayer(const FriendInfo &info);
	FriendInfo info_;

private:
	std::vector<Ref<Button>> buttons_;
};

// A short list of choices that a button opens and closes. The one that holds looks chosen.
//
// Its node has "btnOpen" and "nodeChoices" with the buttons "btnChoice1", "btnChoice2"...
class FriendChoices : public View {
public:
	explicit FriendChoices(Node &on);
	void init(const std::vector<Value> &titles, std::function<void(int choice)> chosen, std::function<void(bool isOpen)> turned);
	void choose(int choice); // counts from 1; tells nobody
	void toggle();
	bool isOpen() const { return nodeChoices->isVisible(); }

private:
	Ref<Node> nodeChoices = child("nodeChoices");
	std::vector<Ref<Button>> buttons_;
	std::function<void(bool)> turned_;
};

} // namespace game
