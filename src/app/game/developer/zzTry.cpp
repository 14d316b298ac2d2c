/*
 * A panel for trying out the tip popups by hand: its four buttons show a short message, a long
 * message with an icon, five floating tips and an item tip with four entries.
 */
#include "app/common/ui/msgTip.h"
#include "app/common/ui/basePanel.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/localized/i18n.h"
#include "engine/layout/Layouts.h"
#include "engine/widget/Button.h"

namespace game {
struct zzTry : basePanel {
	explicit zzTry(engine::Node &layout) : basePanel(layout)
	{
		setIsHidePrePanel(false);
		setSwallowTouches(false);
		auto on = [&](const char *name, std::function<void()> f) { child<engine::Button>(name)->setClickCallback(f); };
		on("b1", [] { ZadaDShowMsgTip("Your heroes have come home"); });
		on("b2", [] { ZadaDShowMsgTip("The gates are closed at night. Come back in the morning, when the sun is up and the guards are awake again.", {.icon = "icon_crystal"}); });
		// The five tips are asked for within one tap, with no pause between them, and the third is
		// much longer than the rest.
		on("b3", [] { for (auto *t : {"One more soldier", "Another one", "The third has come from far away, from behind the seven mountains, and is tired", "The fourth", "The fifth"}) ZadaDShowFloatTip(t); });
		on("b4", [] { std::vector<ItemInfo> w; for (int64_t i : {10001, 10002, 10003, 10004}) w.push_back(ItemInfo::from(Value::list({2, i, 1500}))); ZadaDShowCustomMsgTip(w); });
	}
};
const Screen<zzTry> tryScreen{"zzTry"};
struct Def { Def() {} };
}
