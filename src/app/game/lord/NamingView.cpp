#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/lord/lordHall.h"
#include "engine/files/TypedText.h"
#include "engine/node/Actions.h"
#include "engine/widget/EditBox.h"

namespace game {

// What the lord is called. Once the server has agreed, this screen stays until the story covers it, which begins in the same
// hall.
class NamingView : public lord::lordHall {
public:
	explicit NamingView(Node &layout) : lordHall(layout)
	{
		setHaveTextField(true);
		child<Button>("btnBack")->setClickCallback([this] { onNavigateBack(); });
		child<Button>("btnTake")->setClickCallback([this] { take(); });
		child("btnTake")->as<Pays>(); // who taps on after his look hasn't seen that he is asked for a name
		child<Button>("btnRandomName")->setClickCallback([this] { drawName(); });
		inputName_->addEditBoxEventListener([this](EditBox &field, EditBoxEvent event) {
			if (event == EditBoxEvent::changed) {
				choice_.name = field.getString();
				choice_.isDrawn = false;
				ProfileCtrl::keep(choice_);
			}
			if (event == EditBoxEvent::returned)
				take();
		});
	}

private:
	void onShow(bool first) override
	{
		lordHall::onShow(first);
		inputName_->setString(choice_.name);
		if (choice_.name.empty() && choice_.isDrawn)
			drawName();
	}
	void onMessageListener() override
	{
		listen("MESSAGE_PLAYER_INFO_SYNC", [this] { // also when the link breaks meanwhile
			if (!ctrl<PlayerBaseCtr>().isNew())
				leave();
		});
	}
	void onNavigateBack() override // to the looks
	{
		if (isLeaving_)
			return;
		choice_.isNaming = false;
		ProfileCtrl::keep(choice_);
		closePanel();
	}

	void drawName()
	{
		choice_.drawName();
		ProfileCtrl::keep(choice_);
		inputName_->setString(choice_.name);
	}
	void take()
	{
		auto asked = choice_;
		asked.name = engine::withoutBlanks(inputName_->getString());
		if (isLeaving_ || !ProfileCtrl::isGoodName(asked.name))
			return;
		ctrl<ProfileCtrl>().reqChoose(asked, [this](int code) { // he has been told why
			if (code == ProfileCtrl::nameTaken && choice_.isDrawn)
				drawName();
			if (code == ProfileCtrl::alreadyChosen)
				leave();
		});
	}
	void leave()
	{
		constexpr double storyBegins = 0.5;
		if (std::exchange(isLeaving_, true))
			return;
		gUIMgr->closeByName("ImageSelectView", true); // or it would show again
		for (const char *part : {"nodeSheet", "nodeFigure"})
			child(part)->run(fadeTo(lord::fadeSeconds, 0));
		node.after(lord::fadeSeconds + storyBegins, [this] { closePanel(); });
	}

	Ref<EditBox> inputName_ = child<EditBox>("inputName");
	bool isLeaving_ = false;
};

const Screen<NamingView> namingViewScreen{"NamingView"};

} // namespace game
