// As flashColor, cut by a mask that lies in a box: x and y of its lower left corner, width, height.
uniform vec4 u_flashColor;
uniform float u_lerp;
uniform sampler2D _Mask;
uniform vec4 _maskBox;
varying vec2 v_inMask;
void main()
{
	vec4 base = picture() * v_color;
	float f = u_flashColor.a * u_lerp;
	vec2 at = (v_inMask - _maskBox.xy) / _maskBox.zw;
	float seen = texture2D(_Mask, vec2(at.x, 1.0 - at.y)).a;
	gl_FragColor = vec4(u_flashColor.rgb * f * base.a + base.rgb * (1.0 - f), base.a) * seen;
}
