uniform float intensity;
void main()
{
	vec4 c = picture() * v_color;
	gl_FragColor = vec4(min(c.rgb * intensity, vec3(c.a)), c.a);
}
