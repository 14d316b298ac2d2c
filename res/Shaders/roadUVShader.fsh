// The ground of a road, whose texture repeats and passes by as its offset grows.
uniform vec2 realOffset;
uniform vec4 _MainTex_ST; // scale in x and y, offset in z and w
void main() { gl_FragColor = texture2D(u_texture, v_texCoord * _MainTex_ST.xy + _MainTex_ST.zw + realOffset) * v_color; }
