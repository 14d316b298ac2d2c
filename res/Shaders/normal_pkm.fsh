// A picture whose alpha lies in a texture of its own, as red.
uniform sampler2D mask_texture;
void main()
{
	gl_FragColor = vec4(picture().rgb, 1.0) * texture2D(mask_texture, v_texCoord).r * v_color;
}
