#pragma once

#include "engine/widget/ScrollView.h"

namespace engine {

// A scroll view that puts its children one after another: from the top, or from the left when it is horizontal.
//
// The content is as long as the items need. Positions count from 0. What is added to the inner container
// itself is no item.
class ListView : public ScrollView {
public:
	ListView() = default;
	explicit ListView(Size size, Direction direction = vertical) : ScrollView(size, direction) {}
	const char *kind() const override { return "ListView"; }

	void addChild(const Ref<Node> &child, int z, std::string_view name = {}) override; // at the end
	using Node::addChild;
	void insertItem(const Ref<Node> &item, int index);
	void removeItem(int index);
	void removeAllChildren() override;
	int getItemCount() const { return static_cast<int>(items().size()); }
	Ref<Node> getItem(int index) const;   // none beyond the ends
	int getIndex(const Node &item) const; // -1: not here
	const NodeList &items() const;
	void setItemsMargin(double points);
	double getItemsMargin() const { return margin_; }
	void setContentSize(Size size) override;
	using Node::setContentSize;

	void forceDoLayout(); // now; changes of items are followed before the next drawing

protected:
	virtual void arrange();
	void onContentChanged() override;
	void onLayout() override;
	Ref<Node> makeClone() const override { return make<ListView>(); }
	void copyTo(Node &copy) const override;

private:
	mutable NodeList items_;
	double margin_ = 0;
	bool arranging_ = false, requested_ = false;
};

} // namespace engine
