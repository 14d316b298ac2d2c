/*
 * Runs test screens with four rows, each with a button that fetches the finer files and one that
 * clears them. A click asks moduleOf() which module the row stands for: the base class finds it
 * through the frame that the row's sprite shows, the Spine screen names a fixed one. The picture
 * screens differ in their title alone. The Spine screen also places three figures, and the one
 * that needs a download is made by a flow on gUIContext, which can outlive the screen.
 */
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/media/FigurePages.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

// How pictures and figures look until their finer form has come, and how they change then. A row for each way.
namespace game::developer {

namespace {

class ReplaceScreen : public testPanel {
public:
	ReplaceScreen(Node &layout, const char *title) : testPanel(layout)
	{
		// Node names count from 1, this array from 0, hence rows[row - 1] below.
		constexpr const char *rows[] = {"1.测试占位纹理(透明)", "2.测试默认图", "3.测试低清->高清", "4.测试转圈等待"};
		for (int row = 1; row <= 4; row++) {
			std::string number = std::to_string(row);
			auto begin = child<Button>("btnBegin" + number), clear = child<Button>("btnClearRes" + number);
			begin->setTitleText("测试下载&替换");
			clear->setTitleText("清除指定资源");
			child<Label>("lblDesDown" + number)->setString(rows[row - 1]);
			// The row is captured by value, as the loop's variable is gone when the click comes.
			begin->setClickCallback([this, row] { fetch(row); });
			clear->setClickCallback([this, row] { clearFiles(row); });
		}
		child<Label>("lablTitle")->setString(title);
	}

protected:
	// Asked at the click and not in the constructor, so an override takes effect and the frame is
	// the one shown at that time. Gives "" if the sprite has no frame, gGameHDRes is null or no
	// module holds the picture.
	virtual std::string moduleOf(int row)
	{
		auto frame = child<Sprite>("spTest" + std::to_string(row))->getSpriteFrame();
		const HDModule *module =
			frame && gGameHDRes ? gGameHDRes->getModuleItemByFilePath(gGameHDRes->getResPathByFrameName(frame->name)) : nullptr;
		return module ? module->module : "";
	}

private:
	void fetch(int row)
	{
		// Null stands both for a missing gGameHDRes and for a module that wasn't found, so the
		// branches after the first may use gGameHDRes without asking again.
		const HDModule *module = gGameHDRes ? gGameHDRes->getModuleInfo(moduleOf(row)) : nullptr;
		// A module already on its way only gets a tip. Otherwise an archive is fetched by its name
		// and a loose one by its path.
		if (!module)
			ZadaDShowMsgTip("no module has it: see ./dev packages");
		else if (gGameHDRes->isModuleDownLoading(module->module))
			ZadaDShowMsgTip("下载中");
		else if (module->isArchive())
			gGameHDRes->downloadModules({module->module}, {.downloadLowdRes = true});
		else
			gGameHDRes->call("byPath", gGameHDRes->tabDownAndUpdateResByPath(module->path));
	}
	// The picture stays as it is until the next start.
	void clearFiles(int row)
	{
		const HDModule *module = gGameHDRes ? gGameHDRes->getModuleInfo(moduleOf(row)) : nullptr;
		if (!module)
			return;
		gGameHDRes->removeMoudleFile(module->module);
		// Deleting isn't enough: the file cache's entry and the checked mark would still speak of
		// the file that has gone, so both are reset for each path.
		for (const HDFile &file : module->files) {
			files().remove(files().writablePath() + "hdPackage/" + file.path);
			files().removeEntryFromFileCache(file.path);
			gHDResMgr()->setIsResChecked(file.path, false);
		}
	}
};

// Named arrays are needed because a string literal can't be a template argument for a pointer; the
// address of a static array can.
constexpr char sheetTitle[] = "下载Plist资源测试", looseTitle[] = "下载资源测试", pvrTitle[] = "下载Pvr Plist资源测试",
			   pkmTitle[] = "下载Pkm Plist资源测试";
template <const char *title, int> struct Rows : ReplaceScreen { // the number tells two screens of one title apart
	explicit Rows(Node &layout) : ReplaceScreen(layout, title) {}
};
const Screen<Rows<looseTitle, 0>> loose{"testResDownReplace"};
const Screen<Rows<sheetTitle, 1>> sheet{"testPlistResDownReplace"};
const Screen<Rows<sheetTitle, 2>> sheet2{"testPlistResDownReplace2"};
const Screen<Rows<pvrTitle, 3>> pvr{"testPlistResDownReplace3"};
const Screen<Rows<pkmTitle, 4>> pkm{"testPlistResDownReplace4"};

// Three figures: one of the game's own, one that is fetched first, and one that was made ready ahead.
class testSpineResDownReplace : public ReplaceScreen {
public:
	explicit testSpineResDownReplace(Node &layout) : ReplaceScreen(layout, "下载Spine资源测试")
	{
		child<Label>("txtLoading")->setString("需要下载资源....");
		// Up 20 and down 20 in half a second each, so a round ends where it began and the node
		// doesn't drift.
		child("spLoading")->run(forever(sequence({moveBy(0.5, {0, 20}), moveBy(0.5, {0, -20})})));
		auto boy = make<Skeleton>("testSpine/spineboy-ess.json", "testSpine/spineboy.atlas");
		place(boy, "nodeTest3", "spineBoy", {100, 0}, 0.5);
		boy->setAnimation(0, "walk", true);
		// No time passes, but the pose is worked out now and needn't wait for the next update.
		boy->advance(0);
		// The flow belongs to gUIContext, so closing the screen doesn't end it. The life token
		// lets it find out whether the screen it refers to still exists.
		gUIContext->call("tabGoblins", [life = node.life(), this](Context &c) { return tabGoblins(c, life, *this); });
		preloadSkeleton(*this, "testSpine/alien-pro.skel", "testSpine/alien.atlas", [this] {
			auto alien = make<Skeleton>("testSpine/alien-pro.skel", "testSpine/alien.atlas");
			place(alien, "nodeTest2", "spineView_alien", {100, 100}, 0.6);
			alien->advance(0);
		});
	}

protected:
	// The row is ignored: all four rows fetch and clear the same module.
	std::string moduleOf(int) override { return "goblins"; }

private:
	void place(const Ref<Skeleton> &figure, const char *holder, const char *name, Point at, double scale)
	{
		figure->setScale(scale);
		figure->setName(name);
		figure->setPosition(at);
		child(holder)->addChild(figure, 1);
	}
	// The screen may be gone by then.
	static Flow<> tabGoblins(Context &c, Owner::Life life, testSpineResDownReplace &screen)
	{
		// Stands as the result when gGameHDRes is null, which then ends like a failed download.
		Value ret = Value::table({{"isSuccess", false}});
		if (gGameHDRes)
			ret = co_await c.call("s2", gGameHDRes->tabDownResByModule("goblins"));
		co_await g_t::delay(0);
		bool isSuccess = ret["isSuccess"].toBool();
		log(std::string("模块下载结束-----------\tgoblins\t, isSuccess = \t") + (isSuccess ? "true" : "false"));
		// Has to come after the last wait and before the first use of screen, whose reference
		// dangles once the node is gone. Another co_await below would need this check again.
		if (life.expired())
			co_return;
		if (!isSuccess) {
			screen.child<Label>("txtLoading")->setString("下载失败----");
			co_return;
		}
		// The waiting sign is stopped and hidden only on success; after a failure it stays, with
		// the text changed.
		screen.child("spLoading")->stopAllActions();
		screen.child("nodeLoading4")->setVisible(false);
		auto goblins = make<Skeleton>("testSpine/goblins-pro.json", "testSpine/goblins.atlas");
		screen.place(goblins, "nodeTest4", "goblins", {100, 0}, 0.5);
		// Skin and animation are set before advance(0), so the first pose is worked out with both.
		goblins->setSkin("goblin");
		goblins->setAnimation(0, "walk", true);
		goblins->advance(0);
	}
};
const Screen<testSpineResDownReplace> figures{"testSpineResDownReplace"};

} // namespace

} // namespace game::developer
