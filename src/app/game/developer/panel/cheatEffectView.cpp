#include "app/game/developer/panel/cheatButtons.h"

namespace game::developer {

namespace {

// The tab of designers and testers. What stands on it are the groups that enter themselves in groups/.
class cheatEffectView : public cheatButtonsView {
public:
	explicit cheatEffectView(Node &area) : cheatButtonsView(area, CheatGroup::testers, "cheatEffectScrollView") {}
};

const CheatTab<cheatEffectView> tab{2, "策划、测试", "nodeEffect"};

} // namespace

} // namespace game::developer
