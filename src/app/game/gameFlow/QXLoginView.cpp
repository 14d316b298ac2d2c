#include "app/game/gameFlow/QXLoginView.h"

#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/LoginDef.h"
#include "engine/files/localSettingRead.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<QXLoginView> screen{"QXLoginView"};

constexpr const char *userNameSetting = "System:LoginView:UserName-string";

QXLoginView::QXLoginView(engine::Node &layout) : basePanel(layout)
{
	setCantNavigateBack();
	nodeStart->setVisible(false);
}

void QXLoginView::startUpdate() { nodeProgress->setVisible(true); }
void QXLoginView::startGame() { showProgress(100, ""); }

void QXLoginView::startLogin()
{
	nodeStart->setVisible(false);
	nodeProgress->setVisible(true);
}

void QXLoginView::onRestore()
{
	nodeProgress->setVisible(false);
}

void QXLoginView::setFlowStep(const std::string &flowName, const Value &cfg)
{
	if (cfg) {
		showProgress(cfg["pro"].toReal(), cfg["tip"].toText());
	} else if (auto step = LoginDef::LoginFlowConfig.find(flowName)) {
		showProgress(step->pro, i18n(step->tip));
	}
}

void QXLoginView::showProgress(double, const std::string &tip) { txtTip->setString(tip); }

void QXLoginView::enterGame()
{
	gUIMgr->showScene("MainCityView");
	gUIMgr->close(this);
}

TabOf<std::string> QXLoginView::tabGetDevLoginInfo()
{
	return Tab{{"s1",
				[this](Context &c) {
					nodeStart->setVisible(true);
					nodeProgress->setVisible(false);
					child<engine::Button>("btnStart")->setClickCallback([&c] {
						std::string account = engine::localSettings().getItem(userNameSetting).toText("player");
						c.output(account);
						c.stop();
					});
				}},
			   {"event", g_t::empty_event},
			   {"final", [this] { child<engine::Button>("btnStart")->setClickCallback([] {}); }}};
}

} // namespace game
