varying vec3 v_place;
varying vec3 v_normal;
void main()
{
	gl_Position = u_projection * a_position;
	v_texCoord = vec2(a_texCoord.x, 1.0 - a_texCoord.y);
	v_color = a_color;
	v_place = (u_toEye * a_position).xyz;
	v_normal = mat3(u_toEye[0].xyz, u_toEye[1].xyz, u_toEye[2].xyz) * a_normal;
}
