#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/touchPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"

namespace game {

// The rules of a battle chapter: a title, a text, a picture. ChapterTool opens it with the chapter's parameter.
class RulesView : public touchPanel {
public:
	struct Args {
		Value parameter; // [title, text, the picture's number]
		static Args from(const Value &chapter) { return {chapter["parameter"]}; }
	};
	explicit RulesView(Node &layout) : touchPanel(layout) { setIsHidePrePanel(false); }
	void onInit(const Args &args)
	{
		if (args.parameter.size() > 0) {
			setLocalString(child<Label>("txtTitle"), i18nt(args.parameter.at(1)));
			setLocalString(child<Label>("txtDescribe"), i18nt(args.parameter.at(2)));
			child<Sprite>("iconRules")->setSpriteFrame(resourceRead::getSceneRes(args.parameter.at(3).toWhole()), false);
		}
		forceDoLayout(*child("nodeMain"));
	}
};

const Screen<RulesView> rulesViewScreen{"RulesView"};

} // namespace game
