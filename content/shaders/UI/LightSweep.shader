shader UI/LightSweep
blend alpha
color _SweepColor 1 1 1 0.7
float _Width 0.18
float _Slant 0.3
float _Period 2
fragment
// A band of light crosses the sprite once in each period. It needs the second texture coordinate of a LightSweep.
void main() {
  vec4 picture = texture(_MainTex, v_uv0.xy) * v_color * _Color;
  float margin = _Width + abs(_Slant);
  float middle = mix(-margin, 1.0 + margin, fract(u_time / _Period));
  float light = 1.0 - smoothstep(0.0, _Width, abs(v_uv1.x - _Slant * v_uv1.y - middle));
  o_color = vec4(mix(picture.rgb, _SweepColor.rgb, light * _SweepColor.a), picture.a);
}
