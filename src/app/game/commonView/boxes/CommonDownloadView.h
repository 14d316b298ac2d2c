#pragma once

#include "app/common/tabMachine/vandoContext.h"
#include "app/common/ui/touchPanel.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// Asks the player to wait while files come that he can't do without. GameHDRes opens and closes it; whatever else closes it
// ends the wait.
class CommonDownloadView : public touchPanel {
public:
	struct Args {};
	explicit CommonDownloadView(Node &layout);
	void onInit(const Args &);
	void refreshProgress(int progress, int total); // only once it shows the count
	void showProgressLayout(int progress, int total);
	void setDebugInfo(const std::vector<std::string> &modules);
	void showDebugNode();                                            // what is awaited, when a developer wants to know
	void hideIcon() { child("icon_loading_01")->setVisible(false); } // while another spinner turns
	void showIcon() { child("icon_loading_01")->setVisible(true); }
	bool canNavigateBack() override { return false; }

	Ref<vandoContext> downloadContext; // stopped when the box goes

private:
	void onDestroy(bool cleanup, bool byExit) override;
	bool isCounting_ = false;
};

// Some of the files haven't come: try again, or leave it? Its buttons answer to who has opened it.
class DownloadFailMsgBox : public touchPanel {
public:
	struct Args {
		std::vector<std::string> modules;
	};
	explicit DownloadFailMsgBox(Node &layout);
	void onInit(const Args &args);
	bool canNavigateBack() override { return false; }

	const Ref<Button> btnDefine = child<Button>("btnDefine"), btnCancel = child<Button>("btnCancel");
};

} // namespace game
