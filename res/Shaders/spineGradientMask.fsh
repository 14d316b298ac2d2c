// The picture fades as its mask does. A picture that was drawn at run time stands upside down; its mask doesn't.
uniform sampler2D _Mask;
uniform float _flipY;
void main()
{
	vec2 at = vec2(v_texCoord.x, mix(v_texCoord.y, 1.0 - v_texCoord.y, _flipY));
	gl_FragColor = picture() * v_color * texture2D(_Mask, at).a;
}
