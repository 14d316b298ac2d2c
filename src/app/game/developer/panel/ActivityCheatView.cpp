#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "server/ActivityEnum.h"

#include <sstream>

// Starts events with stages of one's own, goes on to their next stage, ends them: one event, or all that there are.
namespace game::developer {

namespace {

class ActivityCheatView : public testPanel {
public:
	explicit ActivityCheatView(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		child<Button>("btnBack")->setSoundName("sound_common_back");
		on("btnStart", [this] { start(); });
		on("btnSkip", [this] { send("skipActivityStage", "skipActivityID"); });
		on("btnFinish", [this] { send("finishActivity", "finishActivityID"); });
	}

private:
	// Seconds from now, with commas between them. One that is no number stops all.
	void start()
	{
		int64_t now = ctrl<TimeCtrl>().getServerTime();
		Value stages = Value::list();
		std::istringstream pieces(child<EditBox>("startActivityUTC")->getString());
		for (std::string piece; std::getline(pieces, piece, ',');) {
			std::istringstream number(piece);
			int64_t delay = 0;
			if (!(number >> delay) || !(number >> std::ws).eof())
				return;
			stages.push(now + delay);
		}
		if (!stages.empty())
			send("startActivity", "startActivityID", stages);
	}

	void send(const char *cmd, const char *box, const Value &stages = {})
	{
		if (!hasCtrl<PlayerCheatCtr>())
			return;
		std::istringstream typed(child<EditBox>(box)->getString());
		int64_t id = 0;
		std::vector<int64_t> ids;
		if (typed >> id && id)
			ids.push_back(id);
		else
			for (auto &member : membersOf<ActivityEnum>())
				ids.push_back(member.value);
		for (int64_t one : ids) {
			Value args = Value::table({{"id", one}});
			args.set("stageTimestamp", stages);
			ctrl<PlayerCheatCtr>().reqCmd(cmd, args);
		}
	}
};

const Screen<ActivityCheatView> activityCheatViewScreen{"ActivityCheatView"};

} // namespace

} // namespace game::developer
