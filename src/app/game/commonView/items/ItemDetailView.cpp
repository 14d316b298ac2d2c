#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/itemPanel.h"

namespace game {

// All that is to be told of an item, whether the player has it or not. resourceMsgUtil::showResTabView() opens it.
class ItemDetailView : public itemPanel {
public:
	struct Args {
		int64_t itemCfgID = 0;
		static Args from(const Value &data)
		{
			Args args;
			for (const char *name : {"itemID", "id", "itemCfgID"})
				args.itemCfgID = data[name].toWhole(args.itemCfgID);
			return args;
		}
	};
	using itemPanel::itemPanel;
	void onInit(const Args &args) { showItem(args.itemCfgID); }
	void onShow(bool first) override
	{
		if (!first) // he comes back from where there was more of it
			showItem(itemID());
	}
};

const Screen<ItemDetailView> itemDetailViewScreen{"ItemDetailView"};

} // namespace game
