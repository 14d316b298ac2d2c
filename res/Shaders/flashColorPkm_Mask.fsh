// As flashColor_Mask, for pictures whose alpha stands in the red of a second one.
uniform sampler2D mask_texture;
uniform vec4 u_flashColor;
uniform float u_lerp;
uniform sampler2D _Mask;
uniform vec4 _maskBox;
varying vec2 v_inMask;
void main()
{
	vec4 base = picture() * v_color * texture2D(mask_texture, v_texCoord).r;
	float f = u_flashColor.a * u_lerp;
	vec2 at = (v_inMask - _maskBox.xy) / _maskBox.zw;
	float seen = texture2D(_Mask, vec2(at.x, 1.0 - at.y)).a;
	gl_FragColor = vec4(u_flashColor.rgb * f * base.a + base.rgb * (1.0 - f), base.a) * seen;
}
