#pragma once

#include "app/common/ui/Presentation.h"
#include "app/game/MultipleTaskViews/TaskPage.h"

namespace game {

// The page of the bounty chests. A claimed one is unpacked first; then sparks bring it to the bar of the great chest that comes
// next.
class BountyChestView : public TaskPage {
public:
	explicit BountyChestView(Node &page);

protected:
	void fill() override { chests_.refresh(); }
	void onMessageListener() override;

private:
	class Item;
	void refresh();
	void unpack(int chestIndex, const Value &rewards);
	void comeNearer(const Ref<Node> &freePlace, const Presentation::Playing &playing);
	void giveChest(const Ref<Node> &freePlace, const Presentation::Playing &playing);
	void explainElements();
	int nextElement_ = 0; // whose chest is shown as the next great one
	Presentation chests_{*this, [this] { refresh(); }};
};

} // namespace game
