#include "app/common/ui/Screens.h"
#include "app/common/ui/basePanel.h"

namespace game::developer {

// Every style and shared piece on one screen: ./dev shot looks
const Screen<basePanel> looks{"looks"};

} // namespace game::developer
