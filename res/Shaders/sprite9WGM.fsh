// The same with a mask whose edges keep their size. What stretches of it, _gridBox, counts from its top left, as pictures do.
uniform sampler2D _Mask;
uniform vec4 _maskBox;
uniform vec4 _gridBox;
uniform vec2 _gridSize;
varying vec2 v_place;
float along(float at, float size, float picture, float first, float stretched)
{
	float last = picture - first - stretched;
	float middle = at < first ? at : first + (at - first) * stretched / max(size - first - last, 0.001);
	return (at > size - last ? picture - size + at : middle) / picture;
}
void main()
{
	vec2 at = vec2(v_place.x - _maskBox.x, _maskBox.y + _maskBox.w - v_place.y);
	float isInside = step(0.0, at.x) * step(at.x, _maskBox.z) * step(0.0, at.y) * step(at.y, _maskBox.w);
	vec2 there = vec2(along(at.x, _maskBox.z, _gridSize.x, _gridBox.x, _gridBox.z),
					  along(at.y, _maskBox.w, _gridSize.y, _gridBox.y, _gridBox.w));
	gl_FragColor = picture() * v_color * texture2D(_Mask, there).a * isInside;
}
