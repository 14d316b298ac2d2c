/*
 * Shows a cubic Bezier curve with four draggable points, its tangent lines and dots at equal
 * distances along it. Touches and the spacing field change the shared state and then have it
 * redrawn. UpdatePathLine rebuilds path_ from points_ before drawing, while DrawPathLine takes the
 * curve and handles from points_ but the green dots from path_ as last built.
 */
#include "app/game/developer/workshop/SandboxScreen.h"
#include "app/game/developer/workshop/vertexPath.h"
#include "engine/draw/DrawNode.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

#include <imgui/imgui.h>

namespace game::developer {

namespace {

using spline::Vector3;

Point flat(Vector3 point)
{
	return {point.x, point.y};
}

// Dots along a curve, evenly spaced however it bends. Its four points can be dragged.
class TestPathLine : public SandboxScreen {
public:
	explicit TestPathLine(Node &layout) : SandboxScreen(layout) { setWindow("测试路径线条", 100); }

private:
	void initStage() override
	{
		points_ = {{-200, -200}, {-150, -50}, {50, 150}, {200, 200}};
		spacing_ = 30;
		selected_ = -1;
		line_ = make<DrawNode>();
		nodeStageRoot->addChild(line_);
		auto let = [this](const Touch &) {
			selected_ = -1;
			UpdatePathLine();
		};
		director().touches().listen(
			*nodeStageRoot, {.began =
								 [this](const Touch &touch) {
									 select(nodeStageRoot->toNode(touch.current));
									 UpdatePathLine();
									 return true;
								 },
							 .moved =
								 [this](const Touch &touch) {
									 // Both positions are brought into stage coordinates before
									 // subtracting, so the step fits the stage's own scale. path_
									 // is left alone during the drag and rebuilt on release.
									 Point step = nodeStageRoot->toNode(touch.current) - nodeStageRoot->toNode(touch.previous);
									 if (selected_ >= 0)
										 points_[size_t(selected_)] = points_[size_t(selected_)] + Vector3(step.x, step.y);
									 DrawPathLine();
								 },
							 .ended = let,
							 .cancelled = let});
		UpdatePathLine();
	}

	void window() override
	{
		ImGui::TextUnformatted("Spacing");
		ImGui::SameLine();
		if (ImGui::DragFloat("##Spacing", &spacing_))
			UpdatePathLine();
	}

	void select(Point at)
	{
		// Only a point nearer than 10 is picked; at equal distances the lower index stays.
		double nearest = 10;
		selected_ = -1;
		for (size_t i = 0; i < points_.size(); i++)
			if (double distance = (flat(points_[i]) - at).length(); distance < nearest) {
				nearest = distance;
				selected_ = int(i);
			}
	}

	void UpdatePathLine()
	{
		path_ = VertexPath(points_);
		DrawPathLine();
	}

	void DrawPathLine()
	{
		constexpr double minSpacing = 0.1;
		line_->clear();
		Point from = flat(points_[0]), to = flat(points_[3]), way = to - from;
		// Ends that coincide give no direction to divide by their length, so the x axis stands in.
		way = way.length() > 0 ? way * (1 / way.length()) : Point{1, 0};
		line_->bezier(from, flat(points_[1]), flat(points_[2]), to, {255, 255, 255});
		line_->line(from, flat(points_[1]), {255, 0, 0});
		line_->line(from, from + Point{-way.y, way.x} * 100, {0, 0, 255});
		line_->line(from, from + way * 100, {255, 51, 0});
		line_->line(to, flat(points_[2]), {0, 255, 0});
		for (size_t i = 0; i < points_.size(); i++)
			line_->dot(flat(points_[i]), 10, {0, 0, 0, uint8_t(int(i) == selected_ ? 255 : 128)});
		// The field has no lower limit, and a step of zero would never reach the end, hence the
		// minimum. With length 100 and spacing 30 the dots lie at 0, 30, 60 and 90.
		for (double at = 0, spacing = std::max(minSpacing, double(spacing_)); at < path_.length; at += spacing)
			line_->dot(flat(path_.GetPointAtDistance(at)), 7.5, {51, 128, 26});
	}

	std::vector<Vector3> points_;
	VertexPath path_;
	float spacing_ = 30;
	int selected_ = -1;
	Ref<DrawNode> line_;
};

const Screen<TestPathLine> testPathLineScreen{"TestPathLine", "sandbox"};

} // namespace

} // namespace game::developer
