// Light that shines through the picture from a point: 0, 0 is its upper left corner.
uniform int u_num_sample;
uniform float u_Weight;
uniform vec2 u_lightPos;
void main()
{
	vec4 c = picture();
	vec2 towards = (u_lightPos - v_texCoord) / 50.0;
	vec2 at = v_texCoord;
	vec3 rays = vec3(0.0);
	float fade = 1.0;
	for (int i = 0; i < 50; i++) {
		if (i >= u_num_sample)
			break;
		at += towards;
		rays += texture2D(u_texture, at).rgb * fade;
		fade *= 0.95;
	}
	gl_FragColor = vec4(min(c.rgb + rays * u_Weight * 0.2, vec3(1.0)), c.a) * v_color;
}
