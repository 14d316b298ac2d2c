#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// A paragraph about an item: the first text is its heading, each further one a line below.
class bagDescribeItem : public View {
public:
	explicit bagDescribeItem(Node &row);
	void init(const Value &textIDs);

private:
	std::vector<Ref<Label>> lines_; // the heading first
};

// Where there is more of an item, and a button that goes there.
class bagDesJumpItem : public View {
public:
	explicit bagDesJumpItem(Node &row);
	void init(const Value &way);                                                            // one of waysToMore()
	void setJumpCallback(std::function<void()> callback) { jumped_ = std::move(callback); } // after a jump

private:
	void jump();
	int jumpID_ = 0;
	int64_t thingID_ = 0;
	std::function<void()> jumped_;
};

// The bar of a shard: how many there are of those that make a whole. Gives whether the row is a shard's; else the bar is hidden.
bool showShards(const View &cell, const Value &itemRow, int64_t num);

std::vector<Value> descriptionsOf(const Value &itemRow); // the paragraphs that tell all of an item
// To more of a thing, out of rows [title, description, JumpDef::JumpID]; the page hears of the thing as "thing" and leads on to
// it. None during a battle, since nobody walks away from it, nor to shards that nobody needs any more, nor to a shelf without it
// today.
std::vector<Value> waysToMore(const Value &jumps, int64_t thingID);

// As many rows as entries: the first stands in a container of the layout, copies follow it and are used again.
template <class Row>
void showRows(const Ref<Node> &first, const std::vector<Value> &entries, const std::function<void(Row &)> &made = {})
{
	Node &container = *first->getParent();
	while (container.getChildren().size() < entries.size())
		container.addChild(first->clone());
	for (size_t i = 0; i < container.getChildren().size(); i++) {
		Ref<Node> row = container.getChildren()[i];
		row->setVisible(i < entries.size());
		if (i >= entries.size())
			continue;
		row->as<Row>()->init(entries[i]);
		if (made)
			made(*row->as<Row>());
	}
}

} // namespace game
