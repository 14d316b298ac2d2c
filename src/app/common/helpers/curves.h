#pragma once

#include "engine/base/Geometry.h"
#include "engine/node/Node.h"

// Values between values, and noise that is the same everywhere.
namespace game {

inline double Linear_Interpolate(double a, double b, double t)
{
	return a * (1 - t) + b * t;
}
inline constexpr auto &ZadaDLerpNumber = Linear_Interpolate;
double Cosine_Interpolate(double a, double b, double x);                        // softly at both ends
double CubicInterpolate(double y0, double y1, double y2, double y3, double mu); // from y1 to y2, as the outer two lead

Point ZadaDLinearInterpolate(Point p1, Point p2, double t);
Vec3 ZadaDLerpPos(Vec3 p1, Vec3 p2, double t);
Point ZadaDCalcCosine(Point p1, Point p2, double t); // x evenly, y softly
Point ZadaDCubicInterpolate(Point p1, Point p2, Point p3, Point p4, double t);
Point ZadaDCalcQuadBezier(Point p1, Point p2, Point p3, double t);

double Noise(double x, double y); // of whole numbers: above -1, at most 1
double SmoothedNoise(double x, double y);
double InterpolatedNoise(double x, double y);                            // of any
double PerlinNoise(double x, double y, double persistence, int octaves); // finer and weaker with each

std::string bin2hex(std::string_view bytes); // "41 42 "
std::string hex2bin(std::string_view text);  // what is no such group stays

// For developers: a curve whose four points can be dragged, with something that moves along it. The points go to
// the console.
Ref<Node> ZadaDBezierTest(Ref<Node> runNode = nullptr, Point starPos = {5, 5}, Point endPos = {20, 20}, double delay = 1);

} // namespace game
