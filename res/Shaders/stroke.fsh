// An outline where the picture ends within a radius (a fraction of the texture).
uniform vec3 u_outlineColor; // 0 to 255
uniform float u_threshold;
uniform float u_radius;
void main()
{
	vec4 c = picture();
	float around = 0.0;
	for (int i = 0; i < 12; i++) {
		float angle = float(i) * 0.5235988;
		around = max(around, texture2D(u_texture, v_texCoord + vec2(cos(angle), sin(angle)) * u_radius).a);
	}
	float line = step(u_threshold, around) * around * (1.0 - c.a);
	gl_FragColor = vec4(c.rgb + u_outlineColor / 255.0 * line, c.a + line) * v_color;
}
