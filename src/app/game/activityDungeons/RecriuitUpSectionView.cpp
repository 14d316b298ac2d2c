#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/activityDungeons/DungeonScreen.h"
#include "app/game/mainBars/topBarPanel.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

constexpr SectionStyle recruitStyle{.passed = {"bg_copy_93", "bg_copy_12"},
									.current = {"bg_copy_91", "bg_copy_13"},
									.locked = {"bg_copy_92", "bg_copy_14"},
									.passedHasButton = true};

// The recruits' dungeon fills the screen, and stays open when its event has ended.
struct RecriuitUpSectionView : DungeonScreen<topBarPanel> {
	explicit RecriuitUpSectionView(Node &layout) : DungeonScreen(layout, {"sectionScrollView", "nodeSectionItem", recruitStyle})
	{
		setTopBarStyle(3, i18nt(981059));
		setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::CRYSTAL});
	}
};
const Screen<RecriuitUpSectionView> recriuitUpSectionViewScreen{"RecriuitUpSectionView"};

} // namespace

} // namespace game
