#pragma once

#include "engine/widget/ListView.h"

namespace engine {

enum class PageEvent { turned, scrollingBegan, scrollingEnded };

// Shows one page at a time and turns them with a swipe. Pages are as large as the view; positions count from 0.
//
// "turned" comes as soon as another page has been chosen, "scrollingEnded" when the view rests on it.
class PageView : public ListView {
public:
	PageView()
	{
		setDirection(horizontal);
		setBounceEnabled(true);
		setSoftEnds(false); // a page ends at its sides
	}
	explicit PageView(Size size, Direction direction = horizontal) : PageView()
	{
		setDirection(direction);
		setContentSize(size);
	}
	const char *kind() const override { return "PageView"; }

	void addPage(const Ref<Node> &page) { addChild(page); }
	void insertPage(const Ref<Node> &page, int index) { insertItem(page, index); }
	void removePageAtIndex(int index) { removeItem(index); }
	void removeAllPages() { removeAllChildren(); }
	int getPageCount() const { return getItemCount(); }
	Ref<Node> getPage(int index) const { return getItem(index); }

	int getCurrentPageIndex() const { return current_; }
	void setCurrentPageIndex(int index); // a jump, without events of pages
	void scrollToPage(int index);
	void scrollToPage(int index, double seconds);
	void setScrollDuration(double seconds) { duration_ = seconds; } // of scrollToPage; 0.3 unless set
	void setTurnThreshold(double points) { threshold_ = points; }   // a shorter drag springs back, unless it is quick
	void setTurnInertia(int pages) { inertia_ = pages; }            // that one swipe turns at most

	using PageCallback = std::function<void(PageView &, PageEvent)>;
	void addPageEventListener(PageCallback callback) { pageCallback_ = std::move(callback); } // one: the latest wins

protected:
	void arrange() override;
	void letGo(Point velocity) override;
	bool wheel(Point amount) override;
	void tellScroll(ScrollEvent event) override;
	void onDispose() override;
	Ref<Node> makeClone() const override { return make<PageView>(); }
	void copyTo(Node &copy) const override;

private:
	Point placeOf(int index) const; // of the content
	void turnTo(int index, double seconds);
	void tellPage(PageEvent event);

	PageCallback pageCallback_;
	int current_ = 0, inertia_ = 1;
	double duration_ = 0.3, threshold_ = 100;
	bool scrolling_ = false;
};

} // namespace engine
