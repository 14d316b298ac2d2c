/*
 * Starts the novice training whose ID is typed into the box when the play button is pressed; text
 * that holds no number does nothing, and the panel stays open for another try.
 */
#include "app/game/commonView/stages/NoviceTrainConfig.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/developer/testPanel.h"
#include "engine/widget/EditBox.h"

namespace game::developer {

namespace {

class testNoviceTrain : public testPanel {
public:
	explicit testNoviceTrain(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		on("btnPlay", [this] {
			if (auto id = numberIn<int>(child<EditBox>("boxTrainID")->getString()))
				NoviceTrainConfig::startNoviceTrainGuide(*id);
		});
	}
};

const Screen<testNoviceTrain> testNoviceTrainScreen{"testNoviceTrain"};

} // namespace

} // namespace game::developer
