#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/lists/GestureLayer.h"
#include "engine/base/Log.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

// Swipes over lists, buttons and a widget that doesn't count; each stands on the console.
namespace game::developer {

class testBothSideScrollView : public touchPanel {
public:
	explicit testBothSideScrollView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnBack")->setClickCallback([this] { closePanel(); });
		child<Button>("btnTest")->setClickCallback([] { log("testBothSideScrollView:onBtnTestClick"); });
		child<Label>("item")->setString("hello");
		createGestureLayer(*child("ccsView"), {.ignoreNodes = {child("BlockButton")}});
	}
};

const Screen<testBothSideScrollView> testBothSideScrollViewScreen{"testBothSideScrollView"};

} // namespace game::developer
