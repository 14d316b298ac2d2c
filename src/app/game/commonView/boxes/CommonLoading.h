#pragma once

#include "app/common/ui/basePanel.h"
#include "engine/text/Label.h"

namespace game {

// What is being waited for, under the tag with which it is ended (LoadingDef).
struct LoadingParam {
	std::string tag = "Global";
	double innerDelay = 0;   // seconds before spinner and text fade in; touches are blocked at once
	double startOpacity = 0; // of the veil, until the spinner comes
	Value loadingMsg = {};   // a text, or the id of one
	bool showEmpty = false;  // nothing but the veil
	double timeOut = 0;      // seconds after which it ends by itself; 0: never
	std::string exInfo = {}; // for the log: the name of the request

	static LoadingParam from(const Value &data);
};

// The dark veil with a turning spinner that blocks the game while it waits for something. The loading
// manager (gLoadingMgr) shows and closes it; nobody else does.
class CommonLoading : public basePanel {
public:
	using Args = LoadingParam;
	explicit CommonLoading(Node &layout);
	void onInit(const Args &param);
	void continue_(const Args &param) { param_ = param; } // changes nothing that is seen
	void close();
	const Args &getParam() const { return param_; }

private:
	void onDestroy(bool cleanup, bool byExit) override;
	void rest();
	void coverScreen() const;
	void onResize() override { coverScreen(); }
	void showText();
	void showOtherSpinner(bool shown) const;

	Ref<Node> nodeMain = child("nodeMain"), nodeColorBG = child("nodeColorBG"), icon = child("icon_loading_01");
	Ref<Label> lab_loading = child<Label>("lab_loading");
	Args param_;
	bool isFading_ = false;
};

} // namespace game
