shader UIOutlineEx
blend alpha
color _OutlineColor 1 1 1 1
float _OutlineWidth 0
vertex
void main() {
  PassThrough();
  v_uv3 = vec4(a_position.xy, 0.0, 0.0);  // The outline's width is in the graphic's own units.
}
fragment
// The graphic's own part of the texture lies between uv1 and uv2; its neighbours in an atlas must not show.
vec4 Picture(vec2 uv) {
  vec2 inside = step(v_uv1.xy, uv) * step(uv, v_uv2.xy);
  return texture(_MainTex, uv) * vec4(1.0, 1.0, 1.0, inside.x * inside.y);
}

void main() {
  mat2 uv_per_unit = mat2(dFdx(v_uv0.xy), dFdy(v_uv0.xy)) * inverse(mat2(dFdx(v_uv3.xy), dFdy(v_uv3.xy)));
  float near = 0.0;
  for (int i = 0; i < 16; ++i) {
    float angle = float(i) * 0.392699;
    near = max(near, Picture(v_uv0.xy + uv_per_unit * vec2(cos(angle), sin(angle)) * _OutlineWidth).a);
  }
  vec4 picture = Picture(v_uv0.xy);
  float outline = near * _OutlineColor.a * step(0.001, _OutlineWidth) * (1.0 - picture.a);
  float alpha = picture.a + outline;
  vec3 color = (picture.rgb * v_color.rgb * picture.a + _OutlineColor.rgb * outline) / max(alpha, 0.0001);
  o_color = vec4(color, alpha * v_color.a) * _Color;
}
