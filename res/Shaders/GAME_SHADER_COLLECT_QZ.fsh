// A cloth whose picture is drawn anew each frame: its figure tells where it lies, _MainTex holds the same page with more on it,
// its rows bottom up. Light runs down the folds.
uniform sampler2D _MainTex;

void main()
{
	float fold = sin(v_texCoord.y * 7.5 + v_texCoord.x * 1.6 - u_time * 1.5708);
	vec4 c = texture2D(_MainTex, vec2(v_texCoord.x, 1.0 - v_texCoord.y)) * v_color;
	gl_FragColor = vec4(c.rgb * (0.95 + 0.05 * fold), c.a);
}
