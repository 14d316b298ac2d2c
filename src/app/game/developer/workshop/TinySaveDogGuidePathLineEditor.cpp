/*
 * Edits the guide line of one map as a Bezier path and writes the lines of all maps out as a Lua
 * table. The path being edited lives in path_, the stored lines in pathLineDataMap_, and
 * SyncLineData carries the first into the second. Loading goes the other way, from the table into
 * path_. Saving and previewing both sync first, then ask an open game view to take up the new
 * line. Points and segments are counted from 1 throughout, with every third point, beginning at 1,
 * an anchor and the others its controls.
 */
#include "app/common/spline/BezierPath.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/TinyGame/TinySaveDogMapUtils.h"
#include "app/game/TinyGame/TinySaveDogView.h"
#include "app/game/developer/panel/valueDump.h"
#include "app/game/developer/workshop/SandboxScreen.h"
#include "app/game/developer/workshop/debugWidgets.h"
#include "app/game/developer/workshop/guideLines.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/DrawNode.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/window/Window.h"

namespace game::developer {

using spline::BezierPath, spline::ControlMode, spline::PathSpace, spline::Vector3;

namespace {

std::string numberText(const Value &number) // the shortest with at most 14 digits
{
	// Fourteen digits, a sign, a point and an exponent fit well within 40 characters.
	char text[40];
	std::snprintf(text, sizeof text, "%.14g", number.toReal());
	return text;
}
std::string flagText(const Value &flag)
{
	return flag.toBool() ? "true" : "false";
}

} // namespace

std::string guideLines::write(const Value &lines)
{
	std::vector<int> maps;
	for (auto [mapID, line] : lines.entries())
		maps.push_back(mapID.toInt());
	// Sorted by map, so that the written file does not depend on the order in which the table
	// yields its entries.
	std::sort(maps.begin(), maps.end());
	std::string text = "local pathLineDataMap = {\n";
	auto add = [&](int indent, const std::string &line) { text += std::string(size_t(indent), ' ') + line + "\n"; };
	for (int mapID : maps) {
		const Value &line = lines[mapID];
		add(4, "[" + std::to_string(mapID) + "] = {");
		add(8, "playTime = " + numberText(line["playTime"]) + ",");
		add(8, "points = {");
		for (const Value &point : line["points"].items()) {
			Vector3 at = Vector3::of(point);
			add(12, "{" + numberText(at.x) + ", " + numberText(at.y) + "},");
		}
		add(8, "},");
		add(8, "isClosed = " + flagText(line["isClosed"]) + ",");
		// The two modes are written as plain numbers, just as writePath stores them.
		for (const char *field : {"space", "controlMode", "autoControlLength"})
			add(8, field + (" = " + numberText(line[field])) + ",");
		add(8, "perAnchorNormalsAngle = {");
		for (const Value &angle : line["perAnchorNormalsAngle"].items())
			add(12, numberText(angle) + ",");
		add(8, "},");
		add(8, "globalNormalsAngle = " + numberText(line["globalNormalsAngle"]) + ",");
		add(8, "flipNormals = " + flagText(line["flipNormals"]) + ",");
		add(4, "},");
	}
	return text + "}\nreturn pathLineDataMap";
}

namespace {

// Draws the line that the hand of the line game traces, over the game if it is open. Anchors are dragged; with shift a tap adds
// one at the end, with control, too, at the beginning; with delete held it takes one away.
class TinySaveDogGuidePathLineEditor : public SandboxScreen {
public:
	explicit TinySaveDogGuidePathLineEditor(Node &layout) : SandboxScreen(layout)
	{
		setWindow("画线救援引导手势路径数据", 220);
		child("Size_bgBackground")->setOpacity(180);
		director().touches().listenKeys(node, [this](const KeyEvent &key) {
			isShift_ = key.shift;
			isControl_ = key.control;
			// Shift and control are reported with every key event, but delete is known only from
			// its own press and release, so other keys must leave the flag as it is.
			if (key.code == KeyEvent::remove || key.code == KeyEvent::backspace)
				isDelete_ = key.pressed;
			return false;
		});
		node.schedule([this](double) { // the point that the mouse rests on is darker
			// This runs from the constructor on, when there may be no stage yet. Redrawing only on
			// a change of hovered_ spares the work while the mouse is still.
			auto mouse = nodeStageRoot ? cursor() : std::nullopt;
			if (int over = mouse ? pointAt(nodeStageRoot->toNode(*mouse)) : none; over != hovered_) {
				hovered_ = over;
				DrawPathLine();
			}
		});
	}

private:
	static constexpr int none = -1;

	static Value usualLine()
	{
		// Six points make a closed path with anchors at 1 and 4; the other four are controls.
		Value points = Value::list();
		for (auto [x, y] : {std::pair(-180.04076719743, 305.17215673044),
							{-368.75597072056, 192.73436343222},
							{-53.264708091607, -241.17041374567},
							{91.576769992479, -144.89888459266},
							{236.41824807656, -48.627355439656},
							{8.6744363257027, 417.60995002866}})
			points.push(Value::list({x, y}));
		return Value::table({{"playTime", 1},
							 {"points", points},
							 {"isClosed", true},
							 {"space", int(PathSpace::xy)},
							 {"controlMode", int(ControlMode::Mirrored)},
							 {"autoControlLength", 0.3},
							 {"perAnchorNormalsAngle", Value::list({0, 0, 0, 0, 0, 0, 0, 0, 0})},
							 {"globalNormalsAngle", 0},
							 {"flipNormals", false}});
	}

	void initStage() override
	{
		line_ = make<DrawNode>();
		nodeStageRoot->addChild(line_);
		auto game = gUIMgr->get<TinySaveDogView>();
		// Without an open game, or while its map is 0, map 1 is edited.
		mapID_ = game && game->mapID() ? game->mapID() : 1;
		// The usual line goes in before loading, so there is something to edit if no data is
		// found. If data is found but has no line for this map, path_ keeps the usual line and the
		// sync at the end of loading stores it there.
		pathLineDataMap_ = Value::table({{mapID_, usualLine()}});
		path_ = BezierPath({}, false, PathSpace::xy);
		path_.InitWithLineData(pathLineDataMap_[mapID_]);
		LoadPathLineData();
		auto let = [this](const Touch &) {
			dragged_ = none;
			DrawPathLine();
		};
		director().touches().listen(
			*nodeStageRoot, {.began = [this](const Touch &touch) { return begin(nodeStageRoot->toNode(touch.current)); },
							 .moved =
								 [this](const Touch &touch) {
									 Point step = nodeStageRoot->toNode(touch.current) - nodeStageRoot->toNode(touch.previous);
									 // Points start at 1 and none is -1, so this also skips
									 // touches that hit nothing.
									 if (dragged_ > 0)
										 path_.MovePoint(dragged_, path_.GetPoint(dragged_) + Vector3(step.x, step.y));
									 DrawPathLine();
								 },
							 .ended = let,
							 .cancelled = let});
	}

	bool begin(Point at)
	{
		if (isShift_) {
			// A closed path has no end to add to, so the tap then changes nothing. Either way
			// dragged_ is not set, and no drag begins.
			if (!path_.GetIsClosed())
				isControl_ ? path_.AddSegmentToStart({at.x, at.y}) : path_.AddSegmentToEnd({at.x, at.y});
			DrawPathLine();
			return false;
		}
		int nearest = pointAt(at);
		// Only anchors can be deleted: point 4 passes, as 4 - 1 is divisible by 3, while 5 and 6
		// do not.
		if (isDelete_ && nearest > 0 && (nearest - 1) % 3 == 0)
			path_.DeleteSegment(nearest);
		// Deleting renumbers the points, so the one under the finger is looked up anew.
		dragged_ = pointAt(at);
		DrawPathLine();
		return true;
	}

	int pointAt(Point at) const // from 1, or none that is so near
	{
		// A point counts only when nearer than 10; at equal distances the lower number wins.
		double least = 10;
		int found = none;
		for (int i = 1; i <= path_.GetNumPoints(); i++)
			if (double distance = (Point{path_.GetPoint(i).x, path_.GetPoint(i).y} - at).length(); distance < least) {
				least = distance;
				found = i;
			}
		return found;
	}

	void DrawPathLine()
	{
		constexpr Color anchor{255, 95, 95}, control{89, 153, 255}, held{255, 255, 255}, // and below the mouse:
			darkAnchor{188, 10, 10}, darkControl{50, 50, 192};
		line_->clear();
		auto at = [](Vector3 point) { return Point{point.x, point.y}; };
		// In automatic mode the controls are not drawn, neither their lines nor their dots.
		bool showsControls = path_.GetControlPointMode() != ControlMode::Automatic;
		for (int s = 1; s <= path_.GetNumSegments(); s++) {
			auto points = path_.GetPointsInSegment(s);
			if (showsControls) {
				line_->line(at(points[1]), at(points[0]), {0, 0, 0});
				line_->line(at(points[2]), at(points[3]), {0, 0, 0});
			}
			line_->bezier(at(points[0]), at(points[1]), at(points[2]), at(points[3]), {255, 255, 255}, 2);
		}
		// The dots come after the curves so that they lie on top. Being held outranks being under
		// the mouse, and that outranks the plain colours.
		for (int i = 1; i <= path_.GetNumPoints(); i++) {
			bool isAnchor = (i - 1) % 3 == 0;
			if (isAnchor || showsControls)
				line_->dot(at(path_.GetPoint(i)), isAnchor ? 13 : 8,
						   i == dragged_   ? held
						   : i == hovered_ ? (isAnchor ? darkAnchor : darkControl)
						   : isAnchor      ? anchor
										   : control);
		}
	}

	// --- the data. What is loaded is the very table that the game reads.

	void SyncLineData()
	{
		// A map without a line gets one that has only a play time; writePath fills in the rest. It
		// never touches playTime, so a value set in the window survives each sync.
		if (!pathLineDataMap_[mapID_])
			pathLineDataMap_.set(mapID_, Value::table({{"playTime", 1}}));
		// This Value refers to the table inside the map, so what writePath sets on it is stored
		// there without being put back.
		Value line = pathLineDataMap_[mapID_];
		log("SyncLineData\n" + dumpString(line));
		writePath(line);
	}

	void writePath(Value line) const
	{
		Value points = Value::list();
		for (Vector3 point : path_.points)
			points.push(Value::list({point.x, point.y}));
		line.set("points", points);
		line.set("isClosed", path_.GetIsClosed());
		line.set("space", int(path_.GetSpace()));
		line.set("controlMode", int(path_.GetControlPointMode()));
		line.set("autoControlLength", path_.GetAutoControlLength());
		line.set("perAnchorNormalsAngle", Value(path_.perAnchorNormalsAngle));
		line.set("globalNormalsAngle", path_.globalNormalsAngle);
		line.set("flipNormals", path_.flipNormals);
	}

	void NotifyGameViewUpdateGuide()
	{
		// The game reads the table and not path_, so the sync has to come before the update.
		// Without an open game the sync is all that happens.
		SyncLineData();
		if (auto game = gUIMgr->get<TinySaveDogView>(); game && game->updateGuideDrawLineCfg())
			game->setGameplayHintEnable(true);
	}

	void SavePathLineData()
	{
		std::string file = TinySaveDogMapUtils::guidePathLineDataFileFullPath();
		if (file.empty())
			return;
		// Without this the file would get the path as it was at the last sync, lacking later
		// drags.
		SyncLineData();
		auto written = files().write(file, guideLines::write(pathLineDataMap_)); // whole or not at all
		log("text_GuidePathLineDataFilePath " + file + (written ? "" : ": " + written.error));
		ZadaDShowMsgTip(written ? "保存到：" + file : "保存失败：" + written.error);
		// Runs after a failed write too, so the preview shows the edited line even when nothing
		// was saved.
		NotifyGameViewUpdateGuide();
	}

	void LoadPathLineData()
	{
		// When nothing can be loaded the present table stays in use.
		if (Value loaded = TinySaveDogMapUtils::safeRequireGuidePathLineData(true))
			pathLineDataMap_ = loaded;
		// Replaces path_ with the stored line, so edits that were not yet synced are dropped.
		if (const Value &line = pathLineDataMap_[mapID_])
			path_.InitWithLineData(line);
		DrawPathLine();
		NotifyGameViewUpdateGuide();
	}

	void window() override
	{
		if (ImGui::Button("加载路径数据###button_loadGuidePathLineDataFilePath"))
			LoadPathLineData();
		ImGui::SameLine();
		if (ImGui::Button("保存路径数据"))
			SavePathLineData();
		ImGui::SameLine();
		if (ImGui::Button("更新游戏预览"))
			NotifyGameViewUpdateGuide();
		// playTime is read from the line just below, so the line must exist by then.
		if (!pathLineDataMap_[mapID_])
			SyncLineData();
		Value line = pathLineDataMap_[mapID_];
		auto playTime = float(line["playTime"].toReal());
		// Goes straight into the table and needs no sync; zero and negative times are turned down,
		// leaving the old value.
		if (ImGui::DragFloat("##dragFloat_lineData_playTime", &playTime, 0.01f) && playTime > 0)
			line.set("playTime", double(playTime));
		bool isClosed = path_.GetIsClosed();
		if (ImGui::Checkbox("Close Path", &isClosed)) {
			path_.SetIsClosed(isClosed);
			DrawPathLine();
		}
		// The list counts from 0 and ControlMode from 1, hence the shift both ways: choosing
		// "Mirrored" gives 1 and so mode 2. The names must keep the order of the enum, and a
		// negative result means that nothing was chosen.
		if (int next = widgets::choose("Control Point Mode", {"Aligned", "Mirrored", "Free", "Automatic"},
									   int(path_.GetControlPointMode()) - 1);
			next >= 0) {
			path_.SetControlPointMode(ControlMode(next + 1));
			DrawPathLine();
		}
		Value path = Value::table(); // as it is now, also before it has been given to the game
		writePath(path);
		widgets::valueTree("bezierPath", path);
	}

	int mapID_ = 1, dragged_ = none, hovered_ = none; // points, from 1
	bool isShift_ = false, isControl_ = false, isDelete_ = false;
	Value pathLineDataMap_;
	BezierPath path_{{}, false, PathSpace::xy};
	Ref<DrawNode> line_;
};

const Screen<TinySaveDogGuidePathLineEditor> tinySaveDogGuidePathLineEditorScreen{"TinySaveDogGuidePathLineEditor", "sandbox"};

} // namespace

} // namespace game::developer
