/*
 * Keeps an ordered list of items beside the inner container's children and lines them up in that
 * order. Adding, removing, a new margin or a new size arranges at once through forceDoLayout(),
 * while changes reported to onContentChanged() ask the director for one later onLayout(). The flag
 * arranging_ keeps a pass from starting another one.
 */
#include "engine/widget/ListView.h"

#include "engine/node/Director.h"

namespace engine {

// Items may have been taken out of the content by others.
const NodeList &ListView::items() const
{
	// This shrinks items_ even in a const method, so an index found earlier may not hold after the
	// next call.
	std::erase_if(items_, [this](auto &item) { return item->getParent() != getInnerContainer().get(); });
	return items_;
}

void ListView::addChild(const Ref<Node> &child, int z, std::string_view name)
{
	ScrollView::addChild(child, z, name);
	if (child->getParent() != getInnerContainer().get())
		return;
	items_.push_back(child);
	forceDoLayout();
}

void ListView::insertItem(const Ref<Node> &item, int index)
{
	ScrollView::addChild(item, item->getLocalZOrder());
	if (item->getParent() != getInnerContainer().get())
		return;
	// The index is brought into range: with 3 items, 9 appends and -2 puts the item first.
	items_.insert(items_.begin() + std::clamp(index, 0, getItemCount()), item);
	forceDoLayout();
}

void ListView::removeItem(int index)
{
	if (Ref<Node> item = getItem(index)) {
		item->removeFromParent();
		forceDoLayout();
	}
}

void ListView::removeAllChildren()
{
	ScrollView::removeAllChildren();
	forceDoLayout();
}

Ref<Node> ListView::getItem(int index) const
{
	auto &all = items();
	return index >= 0 && index < static_cast<int>(all.size()) ? all[static_cast<size_t>(index)] : nullptr;
}

int ListView::getIndex(const Node &item) const
{
	auto &all = items();
	auto at = std::find(all.begin(), all.end(), &item);
	return at == all.end() ? -1 : static_cast<int>(at - all.begin());
}

void ListView::setItemsMargin(double points)
{
	margin_ = points;
	forceDoLayout();
}

void ListView::setContentSize(Size size)
{
	ScrollView::setContentSize(size);
	forceDoLayout();
}

void ListView::forceDoLayout()
{
	if (std::exchange(arranging_, true))
		return;
	// Cleared first, so that an onLayout() still to come finds nothing left to do.
	requested_ = false;
	arrange();
	arranging_ = false;
}

void ListView::onContentChanged()
{
	// The exchange stands last, so that a request is noted only when it is really handed over;
	// further changes then add no second one.
	if (!arranging_ && alive() && hasDirector() && !std::exchange(requested_, true))
		director().layoutLater(Ref<Node>(this));
}

void ListView::onLayout()
{
	if (requested_)
		forceDoLayout();
}

void ListView::arrange()
{
	bool across = getDirection() == horizontal;
	NodeList all = items(); // listeners may take some out meanwhile
	double length = 0;
	for (auto &item : all)
		if (item->isVisible())
			length += (length > 0 ? margin_ : 0) + (across ? item->getContentSize().width * std::abs(item->getScaleX())
														   : item->getContentSize().height * std::abs(item->getScaleY()));
	Size view = getContentSize();
	setInnerContainerSize(across ? Size{length, view.height} : Size{view.width, length});
	// Read back because the container may be larger than asked for. With an inner height of 300,
	// items 40 and 60 high and a margin of 10, the lower edges lie at 260 and 190.
	Size inner = getInnerContainerSize();
	double at = 0;
	for (auto &item : all) {
		if (!item->isVisible())
			continue;
		Size size = {item->getContentSize().width * std::abs(item->getScaleX()),
					 item->getContentSize().height * std::abs(item->getScaleY())};
		Point anchor = item->isAnchorHonoured() ? item->getAnchorPoint() : Point();
		if (across)
			item->setPosition(at + anchor.x * size.width, (inner.height - size.height) / 2 + anchor.y * size.height);
		else
			item->setPosition((inner.width - size.width) / 2 + anchor.x * size.width,
							  inner.height - at - size.height + anchor.y * size.height);
		at += (across ? size.width : size.height) + margin_;
	}
}

void ListView::copyTo(Node &copy) const
{
	ScrollView::copyTo(copy);
	static_cast<ListView &>(copy).margin_ = margin_;
}

} // namespace engine
