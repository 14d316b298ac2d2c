// An outline about a picture, so many points wide.
uniform float outSize;
uniform vec4 outColor;
uniform vec2 texSize;
void main()
{
	vec4 c = picture();
	float around = 0.0;
	for (int i = 0; i < 16; i++) {
		float angle = float(i) * 0.3926991;
		around = max(around, texture2D(u_texture, v_texCoord + vec2(cos(angle), sin(angle)) * outSize / texSize).a);
	}
	float line = around * (1.0 - c.a) * outColor.a;
	gl_FragColor = vec4(c.rgb + outColor.rgb * line, c.a + line) * v_color;
}
