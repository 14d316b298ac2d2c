#pragma once

#include "app/common/read/resourceRead.h"
#include "engine/draw/Sprite.h"
#include "engine/node/View.h"

namespace game {

// The head of a character as heroes' cards in battle show it, by its avatar.
class gameUnitHeadView : public View {
public:
	explicit gameUnitHeadView(Node &on) : View(on) { node.addChild(head_); }
	void updateUnitView(int avatarID)
	{
		if (std::string head = resourceRead::getAvatarHeadL(avatarID); !head.empty())
			head_->setSpriteFrame(head);
	}

private:
	Ref<Sprite> head_ = make<Sprite>();
};

namespace gameUnitViewsUtils {

inline void updateAvatarBattleHeadView(gameUnitHeadView &view, int avatarID)
{
	view.updateUnitView(avatarID);
}

inline ViewRef<gameUnitHeadView> createAvatarBattleHeadView(int avatarID = 0)
{
	Ref<Node> on = make<Node>();
	auto view = ViewRef<gameUnitHeadView>(on->as<gameUnitHeadView>());
	if (avatarID)
		updateAvatarBattleHeadView(*view, avatarID);
	return view;
}

} // namespace gameUnitViewsUtils

} // namespace game
