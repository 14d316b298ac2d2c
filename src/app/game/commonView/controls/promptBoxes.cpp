/*
 * Fills two kinds of boxes from their Args: a message with one button, and a title over a column
 * of paragraphs. The constructors set what doesn't depend on the data, and initData writes the
 * texts. For the message box it also stores the handler, which the button's click takes out and
 * runs before closing the box.
 */
#include "app/game/commonView/controls/promptBoxes.h"

#include "app/common/helpers/textFitting.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/Screens.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<commonPromptBoxTitle> promptScreen{"commonPromptBoxTitle"};
const Screen<CommonTextTip> textScreen{"CommonTextTip"};

commonPromptBoxTitle::commonPromptBoxTitle(Node &layout) : touchPanel(layout)
{
	auto yes = child<Button>("Button_yes");
	ZadaDAutoSizeButtonText(*yes, Size{200, 60});
	yes->setClickCallback([this] { btnClickCallBack(); });
}

void commonPromptBoxTitle::initData(Args data)
{
	setLocalString(child<Label>("Text_title"), data.title, true);
	child<Label>("Text_msg")->setString(data.content);
	child<Button>("Button_yes")->setTitleText(data.yes);
	handle_ = std::move(data.handle);
}

void commonPromptBoxTitle::btnClickCallBack()
{
	// The handler is taken out before it runs, so another click, even during the call, finds none
	// and does nothing. The box closes after the handler has returned.
	if (auto handle = std::exchange(handle_, {})) {
		handle();
		closePanel();
	}
}

CommonTextTip::Args CommonTextTip::Args::from(const Value &data)
{
	Args args{data["titleID"], {}};
	for (const Value &id : data["msgIDs"].items())
		args.msgIDs.push_back(id);
	return args;
}

CommonTextTip::CommonTextTip(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
}

void CommonTextTip::initData(const Args &data)
{
	constexpr int introduction = 725002;
	setLocalString(child<Label>("labTitle"), i18nt(data.titleID ? data.titleID : Value(introduction)));
	auto column = child("layoutDesc");
	NodeList parts = column->getChildren();
	// All are hidden first, so with three paragraphs in the layout and two ids the third stays
	// hidden.
	for (const auto &part : parts)
		part->setVisible(false);
	// Without any paragraph in the layout there is nothing to clone, so the loop doesn't start.
	for (size_t i = 0; i < data.msgIDs.size() && !parts.empty(); i++) {
		// With two paragraphs and four ids, the third and fourth are clones of the first. They
		// join parts as well, so that parts[i] below is valid.
		if (i == parts.size()) {
			parts.push_back(parts.front()->clone());
			column->addChild(parts.back());
		}
		parts[i]->setVisible(true);
		if (auto label = dynamic_cast<Label *>(parts[i].get()))
			setLocalString(*label, i18nt_rich_html(data.msgIDs[i]));
	}
}

} // namespace game
