#include "app/game/developer/panel/cheatButtons.h"

namespace game::developer {

namespace {

// The tab of programmers. What stands on it are the groups that enter themselves in groups/.
class cheatOrderView : public cheatButtonsView {
public:
	explicit cheatOrderView(Node &area) : cheatButtonsView(area, CheatGroup::programmers, "cheatOrderScrollView") {}
};

const CheatTab<cheatOrderView> tab{4, "程序", "nodeOrder"};

} // namespace

} // namespace game::developer
