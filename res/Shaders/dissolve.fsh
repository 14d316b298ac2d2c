// The picture goes where its dissolving texture is darker than the amount, with a glowing edge.
uniform sampler2D _DissolveSrc;
uniform vec3 _DissColor;
uniform vec3 _ColorAnimate;
uniform float _Amount;
uniform float _StartAmount;
uniform float _Illuminate;
void main()
{
	vec4 c = picture() * v_color;
	float rest = texture2D(_DissolveSrc, v_texCoord).r - _Amount;
	if (_Amount > 0.0 && rest < 0.0)
		discard;
	if (_Amount > 0.0 && rest < _StartAmount) {
		float burnt = rest / _StartAmount;
		vec3 glow = mix(_DissColor, _DissColor * burnt, _ColorAnimate) * (1.0 + _Illuminate);
		c.rgb = mix(min(glow, vec3(1.0)) * c.a, c.rgb, burnt);
	}
	gl_FragColor = c;
}
