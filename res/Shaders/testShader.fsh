// What is bright in the other picture is seen of this one.
uniform sampler2D _MaskTex;
void main()
{
	gl_FragColor = picture() * v_color * texture2D(_MaskTex, v_texCoord).r;
}
