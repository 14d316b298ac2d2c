// A strip waves up and down, more towards its end.
uniform float w;
uniform float phi;
uniform float Amin;
uniform float Amax;
uniform float width;
uniform float speed;
void main()
{
	v_texCoord = a_texCoord;
	v_color = a_color;
	float along = a_texCoord.x * width;
	vec4 place = a_position;
	place.y += mix(Amin, Amax, a_texCoord.x) * sin(w * (along - speed * u_time) + phi);
	gl_Position = u_projection * place;
}
