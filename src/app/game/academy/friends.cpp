/*
 * Turns the server's list into a strip of heads: the entries are copied, the strip is made as wide
 * as they need up to a limit, and the scroll view gets a cell for each.
 */
#include "app/game/academy/friends.h"

#include "app/common/helpers/direction.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "engine/text/Label.h"

namespace game::academy {

namespace {

constexpr double widest = 562;
constexpr Size cellSize{130, 150};

class FriendCell : public View {
public:
	using Record = Value;
	using View::View;
	void init(const Value &lord, int)
	{
		UIUtil::updateHeadNode(node, lord);
		child<Label>("labName")->setString(lord["nickname"].toText());
		child<Label>("labLevel")->setString(lord["playerLev"].toText());
	}
};

} // namespace

void showFriends(const View &on, const Value &friendList)
{
	std::vector<Value> friends;
	for (const Value &lord : friendList.items())
		friends.push_back(lord);
	Ref<ScrollView> strip = on.child<ScrollView>("scrollViewPlayer");
	Ref<Node> row = on.child("_itemPlayer");
	// Hidden before the empty list is turned away, or the pattern itself would be left on the
	// screen.
	row->setVisible(false);
	if (friends.empty())
		return;
	// Four friends need 520 and fit, so sliding is off. Five need 650: the strip stays at 562 and
	// slides.
	double width = cellSize.width * static_cast<double>(friends.size());
	strip->setContentSize(std::min(width, widest), cellSize.height);
	using Direction = commonScrollView::Direction;
	strip->as<commonScrollView>()->init(cellsOf<FriendCell>(row, friends),
										{.nodeDirection = VellDFIsRA() ? Direction::right : Direction::left,
										 .fixedNodeSize = cellSize,
										 .isDisableSlide = width <= widest});
}

} // namespace game::academy
