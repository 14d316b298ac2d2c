#include "app/common/localized/i18n.h"
#include "app/common/ui/basePanel.h"
#include "app/game/commonView/controls/commonFramTitle.h"
#include "app/game/commonView/lists/ListMore.h"
#include "app/game/commonView/lists/ListWheel.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Panel.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

// Lists that ask for one page after another at their end, upright and lying, and the same as wheels. What they ask for
// and get stands on the console.
namespace game::developer {

namespace {

struct Record {
	int index = 0, nodeType = 1;
	std::string name;
};

Ref<Text> redText(Node &on, Point at, int z)
{
	auto text = make<Text>("", 18.0);
	text->setTextColor({255, 0, 0});
	text->setPosition(at);
	on.addChild(text, z);
	return text;
}

// A block that keeps its colour, whatever record it shows.
class DNodeItem : public View {
public:
	using Record = developer::Record;

	explicit DNodeItem(Node &on) : View(on), label_(redText(on, {}, 15))
	{
		auto shade = [] { return static_cast<uint8_t>(randomWhole(1, 255)); };
		block_->setBackGroundColor({shade(), shade(), shade()});
		block_->setBackGroundOpacity(255);
		block_->setAnchorPoint({0, 0});
		on.addChild(block_, -1);
		label_->setString(i18n("common_text_2731"));
	}
	void init(const Record &record, int index)
	{
		label_->setString(std::to_string(index) + ", nodeType =" + std::to_string(record.nodeType));
	}

protected:
	void fit(Size size, Point label)
	{
		node.setContentSize(size);
		block_->setContentSize(size);
		label_->setPosition(label);
	}

	Ref<Panel> block_ = make<Panel>();
	Ref<Text> label_;
};

struct UprightItem : DNodeItem {
	using DNodeItem::DNodeItem;
	static Size measureSize(const Record &record) { return {580, 50.0 + record.nodeType * 50}; }
	void init(const Record &record, int index)
	{
		Size size = measureSize(record);
		fit(size, {size.width / 2, size.height / 2});
		DNodeItem::init(record, index);
	}
};

struct LyingItem : DNodeItem {
	using DNodeItem::DNodeItem;
	static Size measureSize(const Record &record) { return {150.0 + record.nodeType * 50, 300}; }
	void init(const Record &record, int index)
	{
		Size size = measureSize(record);
		fit(size, {size.width / 2, size.height / 2});
		DNodeItem::init(record, index);
	}
};

// Its content shrinks and fades beside the middle, and tells by how much.
class WheelItem : public DNodeItem, public WheelCell {
public:
	static constexpr double side = 150, middle = side / 2;

	explicit WheelItem(Node &on) : DNodeItem(on)
	{
		fit({side, side}, {middle, 140});
		content_->setContentSize(side, side);
		content_->setAnchorPoint({0.5, 0.5});
		content_->setPosition(middle, middle);
		on.addChild(content_);
		label_->moveTo(*content_);
		auto picture = make<Sprite>("frame_zb_01.png");
		picture->setPosition(middle, middle);
		content_->addChild(picture, 16);
		scale_ = redText(*content_, {middle, middle}, 18);
		content_->setCascadeOpacityEnabledEx(true);
	}
	static Size measureSize(const Record &) { return {side, side}; }
	void setContentScale(double scale) override
	{
		content_->setScale(scale);
		char text[16];
		std::snprintf(text, sizeof text, "%.3f", scale);
		scale_->setString(text);
	}
	void setContentOpacity(double opacity) override { content_->setOpacity(opacity); }
	void setContentOffset(std::optional<double> x, std::optional<double> y) override
	{
		content_->setPosition(x ? middle + *x : content_->getPositionX(), y ? middle + *y : content_->getPositionY());
	}

private:
	Ref<Node> content_ = make<Node>();
	Ref<Text> scale_;
};

struct Look {
	ScrollView::Direction direction;
	Point position;
	Size size;
	std::optional<double> room = {}; // for the tip at the end
	bool isWheel = false;
};

template <class Item, const Look &look> class PagedList : public basePanel {
public:
	explicit PagedList(Node &layout) : basePanel(layout)
	{
		child("titleBar")->template as<commonFramTitle>()->init(*this);
		auto scroll = make<ScrollView>(look.size, look.direction);
		scroll->setBounceEnabled(true);
		scroll->setAnchorPoint({0, 0});
		scroll->setPosition(look.position);
		scroll->setBackGroundColor({128, 128, 128});
		scroll->setBackGroundOpacity(255);
		layout.addChild(scroll, 1);
		list_ = scroll->as<commonScrollView>();
		more_ = &list_->add(std::make_unique<ListMore>(*list_, [this] { requestMore(); }, true, look.room));
		if (look.isWheel)
			makeWheel();
		req4Data(sIndex_);
		if (!look.isWheel && look.direction == ScrollView::vertical)
			list_->navigateToIndex(4);
	}

private:
	void makeWheel()
	{
		chosen_ = redText(node, {320, 600}, 15);
		chosen_->setString(i18n("未选中节点"));
		list_->add(std::make_unique<ListWheel>(*list_, ListWheel::Options{}));
		node.run(sequence({delay(1.5), call([this] { list_->scrollToWheelIndex(5); }), delay(0.5),
						   call([this] { log("getNearestIndex = \t" + std::to_string(list_->getNearestIndex())); })}));
	}

	// The answer comes at once: nobody is asked. After thirty records there are none.
	void req4Data(int startIndex)
	{
		bool hasMore = startIndex <= 30;
		log("req4Data startIndex = \t" + std::to_string(startIndex) + "\twget = \t" + (hasMore ? "true" : "false"));
		std::vector<Record> page;
		for (int i = startIndex; hasMore && i < startIndex + 10; i++)
			page.push_back({i, randomWhole(1, 3), "name_" + std::to_string(i)});
		rspData(startIndex + static_cast<int>(page.size()), hasMore, page);
	}

	void rspData(int next, bool hasMore, const std::vector<Record> &page)
	{
		log("scrollViewTest:rspData(target, data)");
		for (auto &record : page)
			log("  " + record.name + " nodeType = " + std::to_string(record.nodeType));
		sIndex_ = next;
		wGet_ = hasMore;
		if (!page.empty()) {
			itemsData_.insert(itemsData_.end(), page.begin(), page.end());
			show();
		}
		log(std::string(" self.wGet  = \t") + (wGet_ ? "true" : "false"));
		if (!wGet_)
			more_->setHasMore(false);
	}

	void show()
	{
		auto cells = cellsOf<Item>(row_, itemsData_);
		if (list_->size() > 0)
			return list_->refreshList(std::move(cells));
		commonScrollView::Options options;
		bool isLying = look.direction == ScrollView::horizontal;
		options.nodeDirection = isLying ? gScrollViewNodeDirection::left : gScrollViewNodeDirection::top;
		if (look.isWheel) { // so that the ends reach the middle
			double padding = ((isLying ? look.size.width : look.size.height) - WheelItem::side) / 2;
			(isLying ? options.paddingLeft : options.paddingTop) = (isLying ? options.paddingRight : options.paddingBottom) =
				padding;
			options.selWheelNodeHandler = [this](int index) {
				log("scrollViewTest:onSelWheelNode(index, itemData)\t" + std::to_string(index));
				chosen_->setString(i18n("选中了") + std::to_string(index));
			};
		}
		list_->init(std::move(cells), options);
	}

	void requestMore()
	{
		if (wGet_)
			req4Data(sIndex_);
	}

	Ref<Node> row_ = make<Widget>();
	commonScrollView *list_ = nullptr;
	ListMore *more_ = nullptr;
	Ref<Text> chosen_;
	std::vector<Record> itemsData_;
	int sIndex_ = 1;
	bool wGet_ = false;
};

constexpr Look upright{ScrollView::vertical, {30, 30}, {580, 800}};
constexpr Look lying{ScrollView::horizontal, {30, 30}, {580, 300}, 300};
constexpr Look lyingWheel{ScrollView::horizontal, {30, 400}, {580, 200}, 0, true};
constexpr Look uprightWheel{ScrollView::vertical, {130, 100}, {300, 580}, 0, true};

const Screen<PagedList<UprightItem, upright>> test{"scrollViewTest", "commonTestView"};
const Screen<PagedList<LyingItem, lying>> testHorizontal{"scrollViewTestHorizontal", "commonTestView"};
const Screen<PagedList<WheelItem, lyingWheel>> testHorizontalWheel{"scrollViewTestHorizontalWheel", "commonTestView"};
const Screen<PagedList<WheelItem, uprightWheel>> testVerticalWheel{"scrollViewTestVerticalWheel", "commonTestView"};

} // namespace

} // namespace game::developer
