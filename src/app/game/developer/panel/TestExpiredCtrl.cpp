#include "app/game/developer/panel/TestExpiredCtrl.h"

#include "engine/base/Log.h"

namespace game {

const Controller<TestExpiredCtrl> testExpiredCtrlEntry{"TestExpiredCtrl", Stage::EARLY};

void TestExpiredCtrl::printInfo() const
{
	log("testValue1 = " + std::to_string(testValue1));
}

void TestExpiredCtrl::tryOut()
{
	if (!hasCtrl<TestExpiredCtrl>())
		return;
	auto &tested = ctrl<TestExpiredCtrl>();
	auto tell = [&](const char *what) { log(what + std::to_string(tested.testValue1)); };
	log("测试获取属性值");
	tell("属性值: , testValue1 =");
	log("尝试赋值  testValue1");
	tested.testValue1 = 5;
	tell("更新后的属性值: , testValue1 =");
	log("printInfo -----");
	tested.printInfo();
	log("调用logout -----");
	tested.logout(false);
	log("reset data");
	tested.resetData(false);
	tell("属性值: , testValue1 =");
}

} // namespace game
