// What red, green and blue become when the hue is turned.
uniform vec3 mat3_1;
uniform vec3 mat3_2;
uniform vec3 mat3_3;
void main()
{
	vec4 c = picture() * v_color;
	gl_FragColor = vec4(clamp(c.r * mat3_1 + c.g * mat3_2 + c.b * mat3_3, 0.0, c.a), c.a);
}
