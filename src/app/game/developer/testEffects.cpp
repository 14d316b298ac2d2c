/*
 * Sets up a page of effects, part of them running from the start and part fired by buttons. The
 * constructor hangs the lasting ones into named places of the layout and ties the buttons to the
 * rest. The jet and the wing flames are switched on and off, so the panel keeps a flag for each
 * that has to agree with what is on the screen. Shades are hung into the scene instead of the
 * panel and remove themselves.
 */
#include "app/common/helpers/drawing.h"
#include "app/common/helpers/effects.h"
#include "app/common/ui/overlays.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/node/Director.h"
#include "engine/space/Keyframes.h"
#include "engine/space/SceneTable.h"
#include "engine/text/Label.h"

// Fires, swords, an eagle with burning wings, marks on the ground, shade over the screen, a shower of gold, a video with
// subtitles: ./dev run --open testEffects
namespace game::developer {

class testEffects : public testPanel {
public:
	explicit testEffects(Node &layout) : testPanel(layout)
	{
		ZadaDCreateFireEffectNode(child("brazierLeft"), child("brazierRight"));
		ZadaDRechargeBtnEffect(*child("btnGold"));
		child("placeSwords")->addChild(ZadaDGetFightingEffect());
		jet_ = ZadaDGetCommonJetFireNode();
		child("placeJet")->addChild(jet_.node);
		child("placeMark")->addChild(ZadaDCreateDiamondNode(180, true));
		child("placeGrowing")->addChild(ZadaDCreateActionDiamondNode(180, true, {255, 220, 90, 255}));
		child("placeButton")
			->addChild(ZadaDCreateButton(
				"icon_star", {.name = "0", .movable = true, .listener = [this](Node &button) {
								  // Counts first and writes then, so the first click shows 1. The
								  // button's first child must be its Label, otherwise the cast
								  // throws.
								  dynamic_cast<Label &>(*button.getChildren().front()).setString(std::to_string(++clicks_));
							  }}));

		on("btnGold", [this] { GlobalAniMgr::createGoldAni(*child("placeSwords"), {-200, -300}, {200, 300}, 200); });
		on("btnJet", [this] {
			// The flag starts as true, so the first press fades the jet out.
			isBurning_ = !isBurning_;
			isBurning_ ? jet_.fadeIn(0.4) : jet_.fadeOut(0.4);
		});
		on("btnHole", [this] { shade(ZadaDCreateClipNode(child("placeSwords")->toWorld({0, 0}))); });
		on("btnShade", [this] { shade(ZadaDCreateMaskSprite("maskTest")); });
		on("btnVideo", [this] {
			ZadaDCreateVideoPlayer(*this, {.file = "vfx_duel_vs",
										   .subtitles = {{0.2, 1, "Who comes there?"}, {1.2, 2, "Somebody with a sword."}},
										   .canSkip = true});
		});
		on("btnFilm", [this] {
			auto place = make<Node>();
			place->setContentSize(260, 200);
			child("placeFilm")->addChild(place);
			ZadaDRegisterVideoPlayerCallBack(*this, *place, {.file = "vfx_duel_vs"});
		});
		on("btnRate", [] { gSDKMgr->goToAppStore(); });

		constexpr const char *file = "3d/pet/eagle/et_eagle04.c3b";
		eagle_ = loadModel(file);
		eagle_->setScale3D(2.2);
		eagle_->setRotation3D({20, 30, 0});
		if (auto clip = modelClip(file))
			eagle_->run(clip);
		child("placeEagle")->addChild(eagle_, 0);
		burnWings();
		// std::exchange flips the flag and returns its former value: flames that were burning are
		// hidden under the name burnWings() gave them, otherwise they are made again.
		on("btnEagle",
		   [this] { std::exchange(areWingsBurning_, !areWingsBurning_) ? VellHidePuEffect(*eagle_, {"wings"}) : burnWings(); });
	}

private:
	void burnWings()
	{
		std::vector<EffectEntry> flame{{.plist = "et_flame1_display.plist", .scale = {0.3, 0.3}}};
		ZadaDCreatePuEffect(*eagle_, {{"tipLeft", flame}, {"tipRight", flame}}, "wings");
	}

	// For a while, over all of the screen.
	void shade(const Ref<Node> &shade)
	{
		director().scene().addChild(shade, 1000, "shade");
		// The delay runs on the node that it removes, so the lambda takes a plain pointer instead
		// of one more Ref to that node.
		shade->after(2, [shade = shade.get()] { shade->removeFromParent(); });
	}

	JetFire jet_;
	Ref<Model3D> eagle_;
	bool isBurning_ = true, areWingsBurning_ = true;
	int clicks_ = 0;
};

const Screen<testEffects> effects{"testEffects"};

} // namespace game::developer
