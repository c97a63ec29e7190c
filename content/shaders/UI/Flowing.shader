shader UI/Flowing
blend alpha
texture _SecoTex
float _Speed 0.4
fragment
// For a UfxFlowing: its effect texture drifts upwards through the picture.
void main() {
  vec4 picture = texture(_MainTex, v_uv0.xy) * v_color * _Color;
  vec4 flow = texture(_SecoTex, vec2(v_uv0.x, fract(v_uv0.y - u_time * _Speed)));
  o_color = vec4(mix(picture.rgb, picture.rgb * flow.rgb, flow.a), picture.a);
}
