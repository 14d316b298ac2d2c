// As flashColor, for pictures whose alpha stands in the red of a second one.
uniform sampler2D mask_texture;
uniform vec4 u_flashColor;
uniform float u_lerp;
void main()
{
	vec4 base = picture() * v_color * texture2D(mask_texture, v_texCoord).r;
	float f = u_flashColor.a * u_lerp;
	gl_FragColor = vec4(u_flashColor.rgb * f * base.a + base.rgb * (1.0 - f), base.a);
}
