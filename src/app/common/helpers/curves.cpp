/*
 * Computes values between given points, repeatable noise and hex text, and builds a draggable
 * Bezier curve for trying out control points. The point functions apply the scalar ones to each
 * coordinate. Noise is layered: PerlinNoise sums InterpolatedNoise, which blends SmoothedNoise at
 * four grid corners, which in turn averages Noise over neighbours. None of these keeps state, so
 * equal arguments give equal results.
 */
#include "app/common/helpers/curves.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/Button.h"

namespace game {

double Cosine_Interpolate(double a, double b, double x)
{
	// The cosine bends the share before the linear step: 0, 0.5 and 1 stay as they are, while 0.25
	// becomes about 0.146.
	return Linear_Interpolate(a, b, (1 - std::cos(3.1415927 * x)) * 0.5);
}

double CubicInterpolate(double y0, double y1, double y2, double y3, double mu)
{
	// With these coefficients mu 0 gives y1 and mu 1 gives y2, so pieces laid end to end meet.
	double c3 = y3 - y2 - y0 + y1, c2 = y0 - y1 - c3, c1 = y2 - y0;
	return ((c3 * mu + c2) * mu + c1) * mu + y1;
}

Point ZadaDLinearInterpolate(Point p1, Point p2, double t)
{
	return {Linear_Interpolate(p1.x, p2.x, t), Linear_Interpolate(p1.y, p2.y, t)};
}

Vec3 ZadaDLerpPos(Vec3 p1, Vec3 p2, double t)
{
	return {Linear_Interpolate(p1.x, p2.x, t), Linear_Interpolate(p1.y, p2.y, t), Linear_Interpolate(p1.z, p2.z, t)};
}

Point ZadaDCalcCosine(Point p1, Point p2, double t)
{
	return {Linear_Interpolate(p1.x, p2.x, t), Cosine_Interpolate(p1.y, p2.y, t)};
}

Point ZadaDCubicInterpolate(Point p1, Point p2, Point p3, Point p4, double t)
{
	return {CubicInterpolate(p1.x, p2.x, p3.x, p4.x, t), CubicInterpolate(p1.y, p2.y, p3.y, p4.y, t)};
}

Point ZadaDCalcQuadBezier(Point p1, Point p2, Point p3, double t)
{
	return p1 * ((1 - t) * (1 - t)) + p2 * (2 * t * (1 - t)) + p3 * (t * t);
}

// The products are formed as doubles: above 2^53 their rounding is part of the noise.
double Noise(double x, double y)
{
	constexpr double word = 4294967296;
	// Fractions are cut off, and going through a signed 64-bit number lets negative coordinates
	// wrap into 32 bits.
	auto n = static_cast<uint32_t>(static_cast<int64_t>(x + 57 * y));
	n ^= n << 13;
	// The remainders stand in for 32-bit overflow, which doubles do not have.
	double m = std::fmod(double(n) * n * 15731, word);
	m = std::fmod(n * (m + 789221), word);
	// The remainder divided by 2^30 lies from 0 to below 2. For (0, 0) it is about 1.2818, which
	// gives -0.2818.
	return 1 - std::fmod(m + 1376312589, word / 2) / (word / 4);
}

double SmoothedNoise(double x, double y)
{
	double corners = Noise(x - 1, y - 1) + Noise(x + 1, y - 1) + Noise(x - 1, y + 1) + Noise(x + 1, y + 1);
	double sides = Noise(x - 1, y) + Noise(x + 1, y) + Noise(x, y - 1) + Noise(x, y + 1);
	// The weights add up to 1 (4/16 + 4/8 + 1/4), so the result keeps the range of Noise.
	return corners / 16 + sides / 8 + Noise(x, y) / 4;
}

double InterpolatedNoise(double x, double y)
{
	// Rounding down keeps the fractions from 0 to below 1 for negative input too: -0.25 lies in
	// the cell from -1, at 0.75.
	double left = std::floor(x), low = std::floor(y), fx = x - left, fy = y - low;
	auto row = [&](double at) { return Cosine_Interpolate(SmoothedNoise(left, at), SmoothedNoise(left + 1, at), fx); };
	return Cosine_Interpolate(row(low), row(low + 1), fy);
}

double PerlinNoise(double x, double y, double persistence, int octaves)
{
	// The sum is not scaled back: three octaves at persistence 0.5 weigh 1, 0.5 and 0.25, so it
	// can reach 1.75.
	double total = 0, share = 1;
	for (int i = 0; i < octaves; i++, share *= persistence, x *= 2, y *= 2)
		total += InterpolatedNoise(x, y) * share;
	return total;
}

std::string bin2hex(std::string_view bytes)
{
	std::string text;
	for (unsigned char byte : bytes)
		text += format("%02X ", {byte});
	return text;
}

std::string hex2bin(std::string_view text)
{
	constexpr std::string_view digits = "0123456789ABCDEF";
	std::string bytes;
	for (size_t i = 0; i < text.size(); i++) {
		// A group is two capital hex digits and a whitespace character, which is dropped with
		// them. The length test also guards the look at text[i + 2]. "41 42" becomes "A42", as the
		// last pair has nothing after it.
		size_t high = digits.find(text[i]), low = i + 2 < text.size() ? digits.find(text[i + 1]) : digits.npos;
		if (high != digits.npos && low != digits.npos && std::isspace(static_cast<unsigned char>(text[i + 2]))) {
			bytes += static_cast<char>(high * 16 + low);
			i += 2;
		} else {
			bytes += text[i];
		}
	}
	return bytes;
}

Ref<Node> ZadaDBezierTest(Ref<Node> runNode, Point starPos, Point endPos, double delay)
{
	using namespace engine;
	auto base = make<Node>();
	if (!runNode)
		runNode = make<Sprite>("#btn_common_01.png");
	auto curve = make<DrawNode>();
	base->addChild(curve, 0, "bezier");
	base->addChild(runNode, 1, "run");

	// Captures plain pointers: the buttons keep this function and base keeps the buttons, so a
	// counted reference to base would stop the tree from ever being released.
	auto follow = [=, base = base.get(), curve = curve.get(), run = runNode.get()] {
		std::array<Point, 4> at;
		// Finds the points by the buttons' names, so all four must have been added before the
		// first call.
		for (size_t i = 0; i < 4; i++)
			at[i] = base->childByName(std::to_string(i + 1))->getPosition();
		// Without this, the endless movement along the previous curve would go on beside the new
		// one.
		run->stopAllActions();
		run->setPosition(at[0]);
		run->run(forever(sequence({bezierTo(delay, at[1], at[2], at[3]), engine::delay(1), place(at[0])})));
		curve->clear();
		curve->bezier(at[0], at[1], at[2], at[3], Color());
	};
	for (int i = 1; i <= 4; i++) {
		auto button = make<Button>("btn_yellow_small_01.png", "btn_yellow_small_01.png", "btn_yellow_small_01.png");
		button->setTitleText(std::to_string(i));
		button->setPosition(i == 1 ? starPos : i == 4 ? endPos : Point{5.0 * i, 5.0 * i});
		base->addChild(button, 2, std::to_string(i));
		// Runs in every phase of a touch, so the curve and the movement start afresh while a point
		// is still being dragged.
		button->setTouchEvent([=, base = base.get()](Button &pressed, TouchPhase phase) {
			pressed.setPosition(base->toNode(phase == TouchPhase::began   ? pressed.getTouchBeganPosition()
											 : phase == TouchPhase::ended ? pressed.getTouchEndPosition()
																		  : pressed.getTouchMovePosition()));
			if (phase == TouchPhase::ended) {
				log(std::string(38, '-'));
				for (int n = 1; n <= 4; n++) {
					Point at = base->childByName(std::to_string(n))->getPosition();
					log(format("point%d (%g,%g)", {n, at.x, at.y}));
				}
			}
			follow();
		});
	}
	follow();
	return base;
}

} // namespace game
