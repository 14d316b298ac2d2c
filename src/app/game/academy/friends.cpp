#include "app/game/academy/friends.h"

#include "app/game/commonView/commonScrollView.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

namespace game::academy {

namespace {

constexpr double widest = 562;
constexpr engine::Size cellSize{130, 150};

class FriendCell : public engine::View {
public:
	using Record = engine::Value;
	using View::View;
	void init(const engine::Value &lord, int)
	{
		child<engine::Sprite>("iconPlayerHead")->setSpriteFrame("Avatar_head_hero_" + lord["imageHeadID"].toText(), false);
		child<engine::Label>("labName")->setString(lord["nickname"].toText());
		child<engine::Label>("labLevel")->setString(lord["playerLev"].toText());
	}
};

} // namespace

void showFriends(const engine::View &on, const engine::Value &friendList)
{
	std::vector<engine::Value> friends;
	for (const engine::Value &lord : friendList.items())
		friends.push_back(lord);
	engine::Ref<engine::ScrollView> strip = on.child<engine::ScrollView>("scrollViewPlayer");
	engine::Ref<engine::Node> row = on.child("_itemPlayer");
	row->setVisible(false);
	if (friends.empty())
		return;
	double width = cellSize.width * static_cast<double>(friends.size());
	strip->setContentSize(std::min(width, widest), cellSize.height);
	strip->setTouchEnabled(width > widest);
	strip->as<commonScrollView>()->init(cellsOf<FriendCell>(row, friends),
										{.nodeDirection = commonScrollView::Direction::left, .fixedNodeSize = cellSize});
}

} // namespace game::academy
