// Towards a colour by an amount, at the picture's own alpha: hits flash with it.
uniform vec4 u_flashColor;
uniform float u_lerp;
void main()
{
	vec4 base = picture() * v_color;
	float f = u_flashColor.a * u_lerp;
	gl_FragColor = vec4(u_flashColor.rgb * f * base.a + base.rgb * (1.0 - f), base.a);
}
