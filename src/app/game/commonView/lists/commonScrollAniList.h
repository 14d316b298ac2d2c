#pragma once

#include "app/game/commonView/lists/commonAutoScrollList.h"

#include <set>

namespace game {

// A column of equal cells whose items finish and leave: tasks, requests, invitations. The first time they come in one
// after another; one that is done shrinks away, and those below move up.
//
//	tasks_ = child<ScrollView>("scrollTask")->as<commonScrollAniList>();
//	tasks_->updateScrollAniData(cellsOf<TaskItem>(child("taskItem"), tasks));
//	tasks_->removeItem(cell.node, [this] { refresh(); }); // refresh() fills it from what is left
//
// All else is done by the commonAutoScrollList below it: list().
class commonScrollAniList : public View {
public:
	struct Options {
		double interval = 10, padding = 10;        // between two cells, and above the first and below the last
		bool isPlayListAniForce = false;           // they come in again
		int appearStartIndex = 1;                  // from this one on; it stands at the top then
		std::function<void()> finishCallback = {}; // they have come in
	};
	explicit commonScrollAniList(Node &scrollView);

	void updateScrollAniData(Cells cells, const Options &options); // who reads on further down stays there
	void updateScrollAniData(Cells cells) { updateScrollAniData(std::move(cells), Options()); }
	commonAutoScrollList &list() const { return list_; }

	// The refresh comes when the others have moved up; it must fill the list again. Items may leave at the same time.
	// Whoever fills it earlier ends all that, and no refresh comes.
	void removeItem(Node &cell, std::function<void()> refresh, double seconds = 0.1);
	bool isRemoveItemRunning() const { return !leaving_.empty(); }

	Ref<Node> getFirstChild() const;  // the highest that is shown
	NodeList getListChildren() const; // all cells, also those that wait for an item
	void hideNodeContent() const;     // until it is filled again

private:
	const Ref<Node> &content() const { return static_cast<ScrollView &>(node).getInnerContainer(); }
	void moveUp(const NodeList &below, double height, double seconds);

	commonAutoScrollList &list_;
	Size cellSize_;
	std::set<const Node *> leaving_;
	int fills_ = 0; // so far
};

} // namespace game
