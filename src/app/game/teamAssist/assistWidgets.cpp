/*
 * Puts a team's heroes into their head boxes, and keeps a label beside a text box up to date with
 * the letters still left.
 */
#include "app/game/teamAssist/assistWidgets.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/TeamAssistRead.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "engine/text/TextLayout.h"

namespace game::assist {

void showHeads(const View &on, const Value &party)
{
	for (int place = 1; place <= HeroPartyCtrl::places; place++) {
		auto head = on.child("hero" + std::to_string(place))->as<heroHeadBox>();
		head->enabledDetail(false);
		head->init(heroAt(party, place));
	}
}

void limitMessage(EditBox &edit, const Ref<Label> &left)
{
	int limit = TeamAssistRead::getMessageLimit();
	edit.setMaxLength(limit);
	auto count = [left, limit](EditBox &box, EditBoxEvent) {
		// Characters are counted as the engine splits them, not by the string's size. With limit
		// 50 and 12 typed, num1 is 38; a text past the limit gives 0, not a negative number.
		int64_t length = int64_t(engine::toCharacters(box.getString()).size());
		setLocalString(left, i18nt(140032, {{"num1", std::max<int64_t>(0, limit - length)}, {"num2", limit}}));
	};
	edit.addEditBoxEventListener(count);
	count(edit, EditBoxEvent::changed);
}

} // namespace game::assist
