// A lamp and the viewer, seen from the surface: to the east on it, to the north, and away from it.
uniform vec3 lightPos;
uniform vec3 viewPos;
varying vec3 v_toLight;
varying vec3 v_toViewer;
void main()
{
	gl_Position = u_projection * a_position;
	v_texCoord = vec2(a_texCoord.x, 1.0 - a_texCoord.y);
	v_color = a_color;
	mat3 turn = mat3(u_toEye[0].xyz, u_toEye[1].xyz, u_toEye[2].xyz);
	vec3 up = abs(a_normal.y) < 0.999 ? vec3(0.0, 1.0, 0.0) : vec3(0.0, 0.0, 1.0);
	vec3 normal = normalize(turn * a_normal), east = normalize(turn * cross(up, a_normal)), north = cross(normal, east);
	vec3 place = (u_toEye * a_position).xyz, light = lightPos - place, viewer = viewPos - place;
	v_toLight = vec3(dot(east, light), dot(north, light), dot(normal, light));
	v_toViewer = vec3(dot(east, viewer), dot(north, viewer), dot(normal, viewer));
}
