varying vec2 v_place;
void main()
{
	gl_Position = u_projection * a_position;
	v_texCoord = a_texCoord;
	v_color = a_color;
	v_place = a_position.xy;
}
