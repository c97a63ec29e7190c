shader UI/AlphaMasked
blend alpha
texture _AlphaTex
fragment
// For a PartialSliced9, whose alpha texture is stretched over its own rectangle.
void main() {
  o_color = texture(_MainTex, v_uv0.xy) * v_color * _Color;
  o_color.a *= texture(_AlphaTex, v_uv1.xy).a;
}
