/*
 * Draws one noisy line in three ways, to compare how its samples are joined. The button reads the
 * settings from text fields into members, and updateDrawNode() then samples the straight way from
 * the origin to (500, 400), pushes the inner samples aside and draws the three joins over one
 * another. A field without a finite number leaves the former value in force.
 */
#include "app/common/helpers/curves.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Log.h"
#include "engine/draw/DrawNode.h"
#include "engine/widget/EditBox.h"

#include <cmath>

namespace game::developer {

namespace {

// A straight line that noise pushes aside, joined evenly (red), softly (green) and as the neighbours lead (blue).
class PerlinNoiseView : public testPanel {
public:
	explicit PerlinNoiseView(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		drawNode_->setPosition(70, 300);
		child("nodeMain")->addChild(drawNode_, 9, "drawNode");
		log("self.btnApply = " + child("Button_Apply")->getName());
		on("Button_Apply", [this] {
			read("tf_persitence", persistence_);
			read("tf_octaves", octaves_);
			// Read into a copy, so that a step that is too small leaves step_ as it was.
			double step = step_;
			read("tf_delta", step);
			if (std::abs(step) >= least)
				step_ = step;
			updateDrawNode();
		});
	}

private:
	void read(const char *field, double &value)
	{
		if (double typed = Value(child<EditBox>(field)->getString()).toReal(NAN); std::isfinite(typed))
			value = typed;
	}

	void updateDrawNode()
	{
		constexpr Point to{500, 400};
		// The way is about 640.3 long, so a step of 10 gives a count of 64.03 and 64 samples. The
		// first lies one step from the origin, the last just short of the end.
		double count = to.length() / step_;
		// A vector of length 1 at right angles to the way; the noise is multiplied by 50 along it.
		Point aside = Point{-to.y, to.x} * (1 / to.length());
		std::vector<Point> samples;
		for (int i = 1; i <= std::floor(count); i++) {
			double t = i / count;
			Point at{Linear_Interpolate(0, to.x, t), Linear_Interpolate(0, to.y, t)};
			bool isEnd = i == 1 || i + 1 > std::floor(count);
			samples.push_back(isEnd ? at : at + aside * (PerlinNoise(at.x, at.y, persistence_, int(octaves_)) * 50));
		}
		drawNode_->clear();
		drawNode_->line({}, to, {255, 255, 255});
		// The cubic join asks for one neighbour on either side of a span. From (10, 8) and (20,
		// 17) the place before them becomes (0, -1). This needs two samples, which the loop in
		// draw ensures by i + 1 < size.
		auto sample = [&](int i) { // beyond the ends as the last two lead
			int last = int(samples.size()) - 1;
			return i < 0      ? samples[0] * 2 - samples[1]
				   : i > last ? samples[size_t(last)] * 2 - samples[size_t(last) - 1]
							  : samples[size_t(i)];
		};
		auto tellSamples = [&] { log("#posArray = " + std::to_string(samples.size())); };
		auto draw = [&](const char *name, Color color, auto between) {
			std::vector<Point> line;
			// Each span gives 11 points, with t from 0 to 1: 64 samples make 63 spans and 693
			// points.
			for (int i = 0; i + 1 < int(samples.size()); i++)
				for (int j = 0; j <= 10; j++)
					line.push_back(between(i, j / 10.0));
			log(std::string(name) + std::to_string(line.size()));
			if (line.size() > 1)
				drawNode_->lines(line, color);
		};
		draw("#linearPosArray = ", {255, 0, 0},
			 [&](int i, double t) { return ZadaDLinearInterpolate(sample(i), sample(i + 1), t); });
		tellSamples();
		draw("#newPosArray = ", {0, 255, 0}, [&](int i, double t) { return ZadaDCalcCosine(sample(i), sample(i + 1), t); });
		tellSamples();
		draw("#cubicPosArray = ", {0, 0, 255},
			 [&](int i, double t) { return ZadaDCubicInterpolate(sample(i - 1), sample(i), sample(i + 1), sample(i + 2), t); });
		drawNode_->line({}, to, {255, 255, 255});
	}

	static constexpr double least = 0.5; // nearer points can't be told apart, and 0 would never end
	double persistence_ = 0.25, octaves_ = 2, step_ = 10;
	Ref<DrawNode> drawNode_ = make<DrawNode>();
};

const Screen<PerlinNoiseView> perlinNoiseViewScreen{"perlinNoiseView", "PerlinNoiseView"};

} // namespace

} // namespace game::developer
