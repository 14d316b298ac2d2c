#pragma once

#include "app/common/ui/basePanel.h"
#include "engine/draw/RenderTexture.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// Shares a picture of the screen. The player cuts it to what he wants to show; below it stand his head, his name and a link. Save
// puts it into the device's album, share hands it to whom he likes.
//
//	gUIMgr->showBox<commonSharePic>({.rtPoint = ZadaDCreateScreenShot({})});
class commonSharePic : public basePanel {
public:
	struct Args {
		Ref<RenderTexture> rtPoint = {}; // the whole screen; without one it is taken now
		int type = 1;                    // from where it was opened, for the statistics
		std::function<void()> closeCallBack = {};
	};
	explicit commonSharePic(Node &layout);
	void onInit(const Args &args);
	static std::string getShareUrl(); // of this edition

private:
	enum class Press { save, share, close };
	void initView();
	void updateFrame();
	void showGuideFinger();
	void removeGuideFinger();
	void btnDownClickCallBack(TouchPhase phase);
	void btnUpClickCallBack(TouchPhase phase);
	void held(TouchPhase phase);
	void btnClickCallBack(Press press);
	void act(Press press);
	void askToClose();
	void leave();
	bool writePicture();
	void logEvent(const char *event) const;

	Ref<Node> nodePicture_ = child("nodePicture"), cut_ = child("Top_Size_Panel_cut"), bar_ = child("Node_down"),
			  frame_ = child("Image_frame"), readout_ = child("Center_Node"), guide_ = child("nodeGuide");
	Ref<Button> up_ = child<Button>("Top_Button_up"), down_ = child<Button>("Button_down");
	Ref<Sprite> rtSprite_;
	Ref<Node> fingers_[2];
	int tableHappleBigDataType_ = 1, cutCount_ = 0;
	double basePosY_ = 0, baseDownY_ = 0, baseUpY_ = 0, baseMinH_ = 0;
	bool noOperation_ = true, needDelay_ = false, isAlready_ = false;
	std::function<void()> closeCallBack_;
};

} // namespace game
