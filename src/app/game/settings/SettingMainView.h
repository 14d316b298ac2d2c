#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Sounds, language, how much moves, and the way out of the kingdom. Each change counts at once and is kept on this device.
class SettingMainView : public touchPanel {
public:
	explicit SettingMainView(Node &layout);
	void onInit();

private:
	void onMessageListener() override;
	void showSkin();
	void nextSkin();
	void showGemSkin();
	void nextGemSkin();
	void showMovement();
	void showLanguage();
	void showCode();
	void logOut();
};

} // namespace game
