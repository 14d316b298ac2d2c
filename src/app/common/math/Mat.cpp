/*
 * Builds, combines and takes apart the matrices for moves, turns, scalings, cameras and
 * projections. The forms that change a matrix mostly make a second one and pass both to
 * multiply_s, which sums into a local, so out may be the matrix being changed. Turns reach a
 * matrix through Mat3::fromQuat_s, and fromRTS_s joins them with the scale and the move; toRTS_s
 * goes the other way. Long number lists are read column by column. Functions that return a pointer
 * give null on failure, before they write to out.
 */
#include "app/common/math/Quat.h"

#include "engine/base/Format.h"

namespace game::math {

Mat3 &Mat3::multiplyMat4_s(Mat3 &out, const Mat3 &a, const Mat4 &b)
{
	Mat3 corner;
	return multiply_s(out, a, fromMat4_s(corner, b));
}

Mat3 &Mat3::fromMat4_s(Mat3 &out, const Mat4 &a)
{
	// m03, m07 and m11, the bottom row, and the last column with the move are left out.
	return out = {a.m00, a.m01, a.m02, a.m04, a.m05, a.m06, a.m08, a.m09, a.m10};
}

Mat3 &Mat3::fromQuat_s(Mat3 &out, const Quat &q)
{
	double x = q.x, y = q.y, z = q.z, w = q.w;
	// This holds for a q of length 1. A quarter turn about z has z = w = 0.707, so the first
	// column becomes (0, 1, 0): X goes to Y. A q of all 0 gives the identity.
	return out = {1 - 2 * (y * y + z * z), 2 * (x * y + w * z),     2 * (x * z - w * y),
				  2 * (x * y - w * z),     1 - 2 * (x * x + z * z), 2 * (y * z + w * x),
				  2 * (x * z + w * y),     2 * (y * z - w * x),     1 - 2 * (x * x + y * y)};
}

Mat3 &Mat3::fromViewUp_s(Mat3 &out, const Vec3 &view, const Vec3 &up)
{
	Vec3 x, y;
	// A cross product of zero has no direction to normalize, which is how a view along up shows.
	if (view.lengthSqr() < EPSILON * EPSILON || Vec3::cross_s(x, up, view).normalize().lengthSqr() < EPSILON * EPSILON)
		return out = {};
	// The view is stored as given, so the basis has unit columns only if view has length 1. View Z
	// with up Y gives x = Y x Z = X and y = Z x X = Y, the identity.
	Vec3::cross_s(y, view, x);
	return out = {x.x, x.y, x.z, y.x, y.y, y.z, view.x, view.y, view.z};
}

Mat3 *Mat3::inverseTransposeMat4_s(Mat3 &out, const Mat4 &a)
{
	// Tested first because invert_s would answer with a matrix of zeros instead of a failure.
	if (a.determinant() == 0)
		return nullptr;
	Mat4 inverse;
	// A scaling of x by 2 becomes 0.5 here, which keeps normals at right angles to the stretched
	// surface.
	fromMat4_s(out, Mat4::invert_s(inverse, a)).transpose();
	return &out;
}

std::string Mat3::toString() const
{
	return format("[\n%.14g, %.14g, %.14g,\n%.14g, %.14g, %.14g,\n%.14g, %.14g, %.14g\n]",
				  {m00, m01, m02, m03, m04, m05, m06, m07, m08});
}

double Mat4::determinant() const
{
	// Products of 2 x 2 determinants: first takes two rows of columns 0 and 1, last the other two
	// rows of columns 2 and 3. The sign is minus where the two rows of first add up to an even
	// number.
	auto first = [&](int i, int j) { return at(0, i) * at(1, j) - at(0, j) * at(1, i); };
	auto last = [&](int i, int j) { return at(2, i) * at(3, j) - at(2, j) * at(3, i); };
	return first(0, 1) * last(2, 3) - first(0, 2) * last(1, 3) + first(0, 3) * last(1, 2) + first(1, 2) * last(0, 3) -
		   first(1, 3) * last(0, 2) + first(2, 3) * last(0, 1);
}

double Mat4::cofactor(int column, int row) const
{
	Mat3 rest; // without that column and row
	// The comparisons step over the one left out: for column 1, c = 0, 1, 2 reads columns 0, 2, 3.
	// The sign alternates like a chessboard, which the 3 x 3 cofactor gets from its cyclic indices
	// instead.
	for (int c = 0; c < 3; c++)
		for (int r = 0; r < 3; r++)
			rest.at(c, r) = at(c + (c >= column), r + (r >= row));
	return (column + row) % 2 ? -rest.determinant() : rest.determinant();
}

Mat4 *Mat4::inverseTranspose_s(Mat4 &out, const Mat4 &a)
{
	Mat3 m;
	if (!Mat3::inverseTransposeMat4_s(m, a))
		return nullptr;
	// The move stays 0, as normals have a direction but no place.
	out = {m.m00, m.m01, m.m02, 0, m.m03, m.m04, m.m05, 0, m.m06, m.m07, m.m08, 0, 0, 0, 0, 1};
	return &out;
}

Mat4 &Mat4::transform_s(Mat4 &out, const Mat4 &a, const Vec3 &v)
{
	// The move goes through a: if a scales by 2, a v of (1, 0, 0) shifts by 2, where translate_s
	// would shift by 1.
	Mat4 move;
	return multiply_s(out, a, fromTranslation_s(move, v));
}

Mat4 &Mat4::translate_s(Mat4 &out, const Mat4 &a, const Vec3 &v)
{
	// Adding to the last column equals a move applied after a, provided a's bottom row is 0, 0, 0,
	// 1.
	out = a;
	out.m12 += v.x;
	out.m13 += v.y;
	out.m14 += v.z;
	return out;
}

Mat4 &Mat4::scale_s(Mat4 &out, const Mat4 &a, const Vec3 &v)
{
	return multiply_s(out, a, {v.x, 0, 0, 0, 0, v.y, 0, 0, 0, 0, v.z, 0, 0, 0, 0, 1});
}

Mat4 *Mat4::rotate_s(Mat4 &out, const Mat4 &a, double rad, const Vec3 &axis)
{
	// A shorter axis has no usable direction; any other is normalized below, because
	// fromAxisAngle_s needs length 1.
	if (axis.length() < EPSILON)
		return nullptr;
	Quat turn;
	Mat4 rotation;
	Quat::fromAxisAngle_s(turn, axis.clone().normalize(), rad);
	return &multiply_s(out, a, fromQuat_s(rotation, turn));
}

Mat4 &Mat4::rotateX_s(Mat4 &out, const Mat4 &a, double rad)
{
	double s = std::sin(rad), c = std::cos(rad);
	// A positive angle takes Y towards Z; in rotateY_s it takes Z towards X, and in rotateZ_s X
	// towards Y.
	return multiply_s(out, a, {1, 0, 0, 0, 0, c, s, 0, 0, -s, c, 0, 0, 0, 0, 1});
}

Mat4 &Mat4::rotateY_s(Mat4 &out, const Mat4 &a, double rad)
{
	double s = std::sin(rad), c = std::cos(rad);
	return multiply_s(out, a, {c, 0, -s, 0, 0, 1, 0, 0, s, 0, c, 0, 0, 0, 0, 1});
}

Mat4 &Mat4::rotateZ_s(Mat4 &out, const Mat4 &a, double rad)
{
	double s = std::sin(rad), c = std::cos(rad);
	return multiply_s(out, a, {c, s, 0, 0, -s, c, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1});
}

Mat4 &Mat4::fromQuat_s(Mat4 &out, const Quat &q)
{
	return fromRTS_s(out, q, Vec3::ZERO, Vec3::ONE);
}

Mat4 &Mat4::fromRT_s(Mat4 &out, const Quat &q, const Vec3 &v)
{
	return fromRTS_s(out, q, v, Vec3::ONE);
}

Mat4 &Mat4::fromRTS_s(Mat4 &out, const Quat &q, const Vec3 &v, const Vec3 &s)
{
	// Each factor of s multiplies a whole column of the turn, so the scaling happens along the
	// object's own axes before it is turned.
	Mat3 m;
	m.fromQuat(q);
	return out = {m.m00 * s.x, m.m01 * s.x, m.m02 * s.x, 0, m.m03 * s.y, m.m04 * s.y, m.m05 * s.y, 0,
				  m.m06 * s.z, m.m07 * s.z, m.m08 * s.z, 0, v.x,         v.y,         v.z,         1};
}

Mat4 &Mat4::fromRTSOrigin_s(Mat4 &out, const Quat &q, const Vec3 &v, const Vec3 &s, const Vec3 &o)
{
	// A point p ends at o + v + turn(scale(p - o)), so with v = 0 the point o stays put. The
	// clones keep the caller's v and o unchanged.
	fromRTS_s(out, q, v.clone().add(o), s);
	return transform_s(out, out, o.clone().negative());
}

Vec3 &Mat4::getScaling_s(Vec3 &out, const Mat4 &mat)
{
	Mat3 m;
	Mat3::fromMat4_s(m, mat);
	// The lengths of the columns carry no sign. A negative determinant shows a mirroring but not
	// its axis, so x takes it: a scaling by (1, -2, 3) is read back as (-1, 2, 3), and the turn
	// makes up the difference.
	out = {std::hypot(m.m00, m.m01, m.m02), std::hypot(m.m03, m.m04, m.m05), std::hypot(m.m06, m.m07, m.m08)};
	if (m.determinant() < 0)
		out.x = -out.x;
	return out;
}

Quat &Mat4::getRotation_s(Quat &out, const Mat4 &mat)
{
	Mat3 m;
	return Quat::fromMat3_s(out, Mat3::fromMat4_s(m, mat));
}

void Mat4::toRTS_s(const Mat4 &m, Quat &q, Vec3 &v, Vec3 &s)
{
	getTranslation_s(v, m);
	// The scale must be known before the turn: the columns are freed of it, sign included, since
	// getRotation_s needs unit columns without mirroring.
	getScaling_s(s, m);
	Vec3 back;
	Mat4 turn;
	getRotation_s(q, scale_s(turn, m, Vec3::invert_s(back, s)));
}

Mat4 &Mat4::frustum_s(Mat4 &out, double left, double right, double bottom, double top, double near, double far)
{
	// Depth is negative for near < far. With near 1 and far 3 the depth terms are -2 and -3: z =
	// -1 gives -1 / 1 = -1, and z = -3 gives 3 / 3 = 1.
	double width = right - left, height = top - bottom, depth = near - far;
	return out = {2 * near / width,
				  0,
				  0,
				  0,
				  0,
				  2 * near / height,
				  0,
				  0,
				  (right + left) / width,
				  (top + bottom) / height,
				  (far + near) / depth,
				  -1,
				  0,
				  0,
				  2 * far * near / depth,
				  0};
}

// By orientation: what the projected x and y give to the picture's.
static constexpr double preTransforms[4][4] = {{1, 0, 0, 1}, {0, 1, -1, 0}, {-1, 0, 0, -1}, {0, -1, 1, 0}};

static const double *turnOf(int orientation)
{
	// An orientation outside 1 to 4 counts as 1, the unturned picture.
	return preTransforms[orientation >= 1 && orientation <= 4 ? orientation - 1 : 0];
}

Mat4 &Mat4::perspective_s(Mat4 &out, double fov, double aspect, double near, double far, bool isFOVY, double minClipZ,
						  double projectionSignY, int orientation)
{
	double f = 1 / std::tan(fov / 2), depth = near - far;
	// The angle spans the height if isFOVY, else the width. At 90 degrees and aspect 2, f is 1,
	// giving x = 0.5, y = 1 or x = 1, y = 2.
	double x = isFOVY ? f / aspect : f, y = (isFOVY ? f : f * aspect) * projectionSignY;
	const double *e = turnOf(orientation);
	return out = {x * e[0],
				  x * e[1],
				  0,
				  0,
				  y * e[2],
				  y * e[3],
				  0,
				  0,
				  0,
				  0,
				  (far - minClipZ * near) / depth,
				  -1,
				  0,
				  0,
				  far * near / depth * (1 - minClipZ),
				  0};
}

Mat4 &Mat4::ortho_s(Mat4 &out, double left, double right, double bottom, double top, double near, double far, double minClipZ,
					double projectionSignY, int orientation)
{
	// The sign sits in bt so that it reaches both the scale and the shift of y. For left 0 and
	// right 800, x is 1/400 and dx is -1, which takes 0 to -1 and 800 to 1. The shift is turned by
	// e as well, because the turn comes last.
	double lr = 1 / (left - right), bt = projectionSignY / (bottom - top), nf = 1 / (near - far);
	double x = -2 * lr, y = -2 * bt, dx = (left + right) * lr, dy = (top + bottom) * bt;
	const double *e = turnOf(orientation);
	return out = {x * e[0],
				  x * e[1],
				  0,
				  0,
				  y * e[2],
				  y * e[3],
				  0,
				  0,
				  0,
				  0,
				  nf * (1 - minClipZ),
				  0,
				  dx * e[0] + dy * e[2],
				  dx * e[1] + dy * e[3],
				  (near - minClipZ * far) * nf,
				  1};
}

Mat4 &Mat4::lookAt_s(Mat4 &out, const Vec3 &eye, const Vec3 &center, const Vec3 &up)
{
	// z points from the centre back to the eye, as the camera looks along -z. Eye and centre must
	// differ and up must not run along the view, since both lengths are divisors.
	Vec3 z = eye.clone().subtract(center).multiplyScalar(1 / Vec3::distance_s(eye, center)), x, y;
	Vec3::cross_s(x, up, z);
	x.multiplyScalar(1 / x.length());
	Vec3::cross_s(y, z, x);
	// The axes lie in rows, which inverts the camera's turn, and the dot products bring the eye to
	// the origin. From (0, 0, 5) towards the origin, m14 is -5, so the centre lies 5 ahead.
	return out = {x.x, y.x, z.x, 0, x.y, y.y, z.y, 0, x.z, y.z, z.z, 0, -x.dot(eye), -y.dot(eye), -z.dot(eye), 1};
}

std::string Mat4::toString() const
{
	return format("[\n %.2f, %.2f, %.2f, %.2f \n %.2f, %.2f, %.2f, %.2f \n %.2f, %.2f, %.2f, %.2f \n %.2f, %.2f, %.2f, %.2f\n]",
				  {m00, m01, m02, m03, m04, m05, m06, m07, m08, m09, m10, m11, m12, m13, m14, m15});
}

} // namespace game::math
