// Takes each place into the space of the mask's box.
uniform mat4 _MaskMatrix;
varying vec2 v_inMask;
void main()
{
	gl_Position = u_projection * a_position;
	v_texCoord = a_texCoord;
	v_color = a_color;
	v_inMask = (_MaskMatrix * a_position).xy;
}
