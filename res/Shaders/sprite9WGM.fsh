// The same with a mask whose edges keep their size. What stretches of it, _gridBox, counts from its top left, as pictures do.
uniform sampler2D _Mask;
uniform vec4 _maskBox;
uniform vec4 _gridBox;
uniform vec2 _gridSize;
uniform sampler2D mask_texture; // a picture's alpha, where it lies in a texture of its own
uniform float _isUsePkm;
varying vec2 v_place;
vec4 whole()
{
	vec4 c = picture();
	return _isUsePkm > 0.5 ? vec4(c.rgb, 1.0) * texture2D(mask_texture, v_texCoord).r : c;
}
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
	gl_FragColor = whole() * v_color * texture2D(_Mask, there).a * isInside;
}
