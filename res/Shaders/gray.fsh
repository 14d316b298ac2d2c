void main()
{
	vec4 c = picture() * v_color;
	gl_FragColor = vec4(vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), c.a);
}
