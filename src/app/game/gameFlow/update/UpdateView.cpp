#include "app/game/commonView/boxes/CommonSysMsgBox.h"

namespace game {

// The system's box for a new version of the game, with a look of its own.
class UpdateView : public CommonSysMsgBox {
public:
	using CommonSysMsgBox::CommonSysMsgBox;
};

const Screen<UpdateView> updateViewScreen{"UpdateView"};

} // namespace game
