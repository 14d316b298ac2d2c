/*
 * Plays the celebration in steps: first the crown, then title and video, at last the level itself.
 * The box can't be closed until showLevel has run. Both the video's end and a timer lead there,
 * and whichever comes first does the work.
 */
#include "app/game/PathProsperityView/PathProsperityLvUp.h"

#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/media/VideoSprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

namespace game {

const Screen<PathProsperityLvUp> pathProsperityLvUpScreen{"PathProsperityLvUp"};

PathProsperityLvUp::PathProsperityLvUp(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	setAutoClose(false);
	setCantNavigateBack(true);
	for (const char *later : {"labTitle", "nodeLevel", "nodeBottomTips"})
		child(later)->setOpacity(0);
}

void PathProsperityLvUp::onInit(const Args &args)
{
	constexpr double crownComes = 0.1, titleComes = 0.4, fade = 0.3, longest = 3;
	updateLevel(args.level);
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_miracle_light", .addToObj = child("nodeMiracle"), .isAutoRemove = true});
	soundAux->playName("sound_common_Randomrewards");
	child("iconCrown")->setScale(0);
	child("iconCrown")->run(sequence({delay(crownComes), eased(scaleTo(fade, 1), "EaseBackOut")}));
	node.after(titleComes, [this] {
		child("labTitle")->run(fadeIn(fade));
		playVideo();
	});
	// The constructor has blocked closing, so without this timer a video that doesn't report its
	// end would hold the player here.
	node.after(longest, [this] { showLevel(); }); // whatever the video does
}

// Touches nothing but the text, so a newer level can replace the number while the animation goes
// on.
void PathProsperityLvUp::updateLevel(int level)
{
	setLocalString(child<Label>("labLv"), i18nt(848022, {{"num", level}}));
}

void PathProsperityLvUp::playVideo()
{
	auto video = make<VideoSprite>();
	child("nodeLvUpVideo")->addChild(video);
	video->setFile(engine::videoPath("vfx_ui_path_prosperity_lvup"));
	video->setStopOnLastFrame(true);
	video->setCompleteCallback(*this, [this] { showLevel(); });
	video->start();
}

void PathProsperityLvUp::showLevel()
{
	constexpr double fade = 0.5;
	// The second caller finds the flag set and leaves, so the parts fade in once.
	if (std::exchange(isShown_, true))
		return;
	for (const char *part : {"nodeLevel", "nodeBottomTips"})
		child(part)->run(fadeIn(fade));
	setAutoClose(true);
	setCantNavigateBack(false);
}

} // namespace game
