/*
 * Fills a box with a title, a text and up to two buttons, each given by optional data with a usual
 * text to fall back on. from() reads these from a Value, though without handlers. Both buttons
 * share one flag, so the box gives a single answer.
 */
#include "app/game/commonView/boxes/CommonSysMsgBox.h"

#include "app/common/localized/i18n.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"

namespace game {

const Screen<CommonSysMsgBox> commonSysMsgBoxScreen{"CommonSysMsgBox"};

CommonSysMsgBox::Args CommonSysMsgBox::Args::from(const Value &data)
{
	// An absent value stays nullopt, which onInit() tells apart from a given one: no desc brings
	// the usual text, no button data hides the button, and a button without text reads "YES" or
	// "NO".
	auto text = [](const Value &value) { return value ? std::optional(value.toText()) : std::nullopt; };
	auto button = [&](const Value &value) { return value ? std::optional(BtnData{text(value["text"]), {}}) : std::nullopt; };
	Args args{text(data["title"]), text(data["desc"]), button(data["btnYesData"]), button(data["btnNoData"]), {}};
	// Tested with isNothing() because a given false has to count; only a missing entry leaves the
	// panel's own setting.
	if (const Value &hides = data["isHidePrepanel"]; !hides.isNothing())
		args.isHidePrepanel = bool(hides);
	return args;
}

CommonSysMsgBox::CommonSysMsgBox(Node &layout) : touchPanel(layout)
{
	setCantNavigateBack();
	setAutoClose(false);
}

void CommonSysMsgBox::onInit(const Args &args)
{
	if (args.isHidePrepanel)
		setIsHidePrePanel(*args.isHidePrepanel);
	setButton(*btnOk, args.btnYesData, "YES");
	setButton(*btnCancel, args.btnNoData, "NO");
	child<Label>("labTitle")->setString(args.title ? *args.title : i18n(725002));
	child<Label>("labDescribe")->setString(args.desc ? *args.desc : i18n(190036));
	Ref<Node> imgBg = child("imgBg");
	forceDoLayout(*imgBg);
	child("btnInvalid")->setContentSize(imgBg->getContentSize());
}

void CommonSysMsgBox::setButton(Button &button, const std::optional<BtnData> &data, const char *usualText)
{
	button.setVisible(data.has_value());
	if (!data)
		return;
	button.setTitleText(data->text.value_or(usualText));
	button.setSoundName("sound_common_confirmed");
	button.setCheckReconnect(false);
	button.setClickCallback([this, handler = data->handler] {
		// Yes followed by a quick No calls only the Yes handler. The handler runs before the box
		// closes, so it still finds it open.
		if (std::exchange(isAnswered_, true))
			return;
		handler();
		closePanel();
	});
}

} // namespace game
