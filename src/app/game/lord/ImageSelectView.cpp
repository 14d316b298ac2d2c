#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/lord/lordHall.h"
#include "engine/draw/Sprite.h"
#include "server/PlayerEnum.h"

namespace game {

namespace {

class Look : public View {
public:
	using View::View;
	void init(const Value &row)
	{
		id = row["id"].toInt();
		child<Sprite>("imgHead")->setSpriteFrame(resourceRead::getAvatarHeadL(row["avatar"].toInt()), false);
	}
	int id = 0; // of player_image
};

} // namespace

// Who takes the throne: six kings and six queens, and large, who is chosen.
class ImageSelectView : public lord::lordHall {
public:
	explicit ImageSelectView(Node &layout) : lordHall(layout)
	{
		setCantNavigateBack();
		child<Button>("btnChoose")->setClickCallback([this] {
			choice_.isNaming = true;
			ProfileCtrl::keep(choice_);
			gUIMgr->showBase(_uiType, "NamingView", true);
		});
		for (auto [row, sex] : {std::pair("nodeKing", SexEnum::MALE), {"nodeQueen", SexEnum::FEMALE}}) {
			std::vector<Value> looks;
			for (auto [id, look] : gConfig->getServerTable("player_image").entries())
				if (look["gender"] == int(sex)) {
					looks.push_back(look.clone());
					looks.back().set("id", id);
				}
			showRows<Look>(child(row), looks, [this](Look &look) {
				looks_.push_back(&look);
				look.child<Button>("btnTouch")->setClickCallback([this, &look] { choose(look.id); });
			});
		}
	}

private:
	void onShow(bool first) override
	{
		lordHall::onShow(first);
		mark();
	}
	void choose(int imageHeadID)
	{
		if (choice_.imageHeadID != imageHeadID) {
			int sex = choice_.sex();
			choice_.imageHeadID = imageHeadID;
			if (choice_.isDrawn && choice_.sex() != sex)
				choice_.name = {}; // another one fits
			ProfileCtrl::keep(choice_);
			showLook();
			mark();
		}
		figure_->playAnimClick();
	}
	void mark()
	{
		for (Look *look : looks_)
			look->child("spSelected")->setVisible(look->id == choice_.imageHeadID);
	}

	std::vector<Look *> looks_;
};

const Screen<ImageSelectView> imageSelectViewScreen{"ImageSelectView"};

} // namespace game
