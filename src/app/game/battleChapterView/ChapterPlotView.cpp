#include "app/game/battleChapterView/ChapterPlotView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/game/battleChapterView/MapMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

namespace game {


const Screen<ChapterPlotView> screen{"ChapterPlotView"};

ChapterPlotView::ChapterPlotView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	setPlayCloseSound("sound_campaign_chapter_clickblank");
}

void ChapterPlotView::onInit(const Args &args)
{
	setLocalString(child<Label>("txtTitle"), i18nt(mainChapterRead::getChapterName(args.chapterID)));
	setLocalString(child<Label>("lab"), i18nt(mainChapterRead::getCfg(args.chapterID)["store"]));
	MapMgr places(mainChapterRead::getChapterWorld(args.chapterID));
	if (auto at = places.getRegionProperty(args.chapterID))
		child<Sprite>("restrain")->setSpriteFrame(places.getViewOf(*at), false);
}

} // namespace game
