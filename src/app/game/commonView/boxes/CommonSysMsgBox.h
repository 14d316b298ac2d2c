#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/owned.h"
#include "engine/widget/Button.h"

namespace game {

// What the game itself has to ask or tell, above all screens: updates, a lost link, a failed download. Shown
// by gUIMgr->showSysBox; only its buttons close it, and the link's return.
class CommonSysMsgBox : public touchPanel {
public:
	struct BtnData {
		std::optional<std::string> text;
		OwnedCall<> handler;
	};
	struct Args {
		std::optional<std::string> title, desc;
		std::optional<BtnData> btnYesData, btnNoData; // a button that isn't given isn't there
		std::optional<bool> isHidePrepanel;

		static Args from(const Value &data);
	};

	explicit CommonSysMsgBox(Node &layout);
	void onInit(const Args &args);
	void onRestore() override { closePanel(); }
	bool canNavigateBack() override { return false; }
	void disableDefaultConfirmSound() { btnOk->enableClickSound(false); }
	void disableDefaultCancelSound() { btnCancel->enableClickSound(false); }

	// Who shows one box after another takes their clicks over. They work without a link to the server.
	const Ref<Button> btnOk = child<Button>("btnDefine"), btnCancel = child<Button>("btnCancel");

private:
	void setButton(Button &button, const std::optional<BtnData> &data, const char *usualText);
	bool isAnswered_ = false;
};

} // namespace game
