// Vectors of whole numbers, for cells of a grid. They serve as keys of ordered maps; their arithmetic wraps round.
#pragma once

#include <compare>
#include <cstdint>
#include <string>

#include "platform/base/numbers.h"
#include "platform/base/vector.h"

namespace Engine {

// An aggregate like Vector2, with `==` exact and no rounding in its sums.
struct Vector2Int {
  int32_t x = 0, y = 0;

  static constexpr Vector2Int Zero() { return {}; }
  static constexpr Vector2Int One() { return {1, 1}; }
  static constexpr Vector2Int Right() { return {1, 0}; }
  static constexpr Vector2Int Left() { return {-1, 0}; }
  static constexpr Vector2Int Up() { return {0, 1}; }
  static constexpr Vector2Int Down() { return {0, -1}; }
  static Vector2Int RoundToInt(Vector2 v) { return {Mathf::RoundToInt(v.x), Mathf::RoundToInt(v.y)}; }
  // Rounds down on both sides of zero, so -0.5 falls in cell -1; a plain cast would put it in cell
  // 0 along with 0.5.
  static Vector2Int FloorToInt(Vector2 v) { return {Mathf::FloorToInt(v.x), Mathf::FloorToInt(v.y)}; }

  // Exact up to 16777216 in size; beyond that a float cannot hold every whole number, and 16777217
  // becomes 16777216.
  constexpr Vector2 ToFloat() const { return {static_cast<float>(x), static_cast<float>(y)}; }
  // The casts come first so that the products are unsigned and may wrap. Different vectors can
  // share a hash, so equality must still be checked.
  constexpr size_t Hash() const { return static_cast<size_t>(x) * 73856093u ^ static_cast<size_t>(y) * 19349663u; }
  std::string ToString() const;

  // Orders by x first and then y, so {1, 9} comes before {2, 0}. It also supplies `==`. The order
  // of the members is therefore part of the map order.
  constexpr auto operator<=>(const Vector2Int&) const = default;
  // Subtracting from zero wraps for the lowest int32_t, which stays itself; a plain minus would
  // overflow.
  constexpr Vector2Int operator-() const { return Zero() - *this; }
  constexpr Vector2Int operator+(Vector2Int b) const { return {WrappingAdd(x, b.x), WrappingAdd(y, b.y)}; }
  constexpr Vector2Int operator-(Vector2Int b) const { return {WrappingSubtract(x, b.x), WrappingSubtract(y, b.y)}; }
  // The number must stand on the right; there is no form for 2 * v.
  constexpr Vector2Int operator*(int32_t s) const { return {WrappingMultiply(x, s), WrappingMultiply(y, s)}; }
  constexpr Vector2Int& operator+=(Vector2Int b) { return *this = *this + b; }
  constexpr Vector2Int& operator-=(Vector2Int b) { return *this = *this - b; }
};

// Follows the same rules as Vector2Int with z added.
struct Vector3Int {
  int32_t x = 0, y = 0, z = 0;

  static constexpr Vector3Int Zero() { return {}; }
  static constexpr Vector3Int One() { return {1, 1, 1}; }
  static Vector3Int RoundToInt(Vector3 v) {
    return {Mathf::RoundToInt(v.x), Mathf::RoundToInt(v.y), Mathf::RoundToInt(v.z)};
  }
  // Use this one to find the cell that holds a point, as it moves each axis down even when
  // negative.
  static Vector3Int FloorToInt(Vector3 v) {
    return {Mathf::FloorToInt(v.x), Mathf::FloorToInt(v.y), Mathf::FloorToInt(v.z)};
  }

  constexpr Vector3 ToFloat() const { return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)}; }
  constexpr size_t Hash() const {
    // With z = 0 the last term is zero, so the hash equals that of the Vector2Int with the same x
    // and y.
    return static_cast<size_t>(x) * 73856093u ^ static_cast<size_t>(y) * 19349663u ^ static_cast<size_t>(z) * 83492791u;
  }
  std::string ToString() const;

  // Compares x, then y, then z.
  constexpr auto operator<=>(const Vector3Int&) const = default;
  constexpr Vector3Int operator-() const { return Zero() - *this; }
  constexpr Vector3Int operator+(Vector3Int b) const {
    return {WrappingAdd(x, b.x), WrappingAdd(y, b.y), WrappingAdd(z, b.z)};
  }
  constexpr Vector3Int operator-(Vector3Int b) const {
    return {WrappingSubtract(x, b.x), WrappingSubtract(y, b.y), WrappingSubtract(z, b.z)};
  }
  constexpr Vector3Int operator*(int32_t s) const {
    return {WrappingMultiply(x, s), WrappingMultiply(y, s), WrappingMultiply(z, s)};
  }
  constexpr Vector3Int& operator+=(Vector3Int b) { return *this = *this + b; }
  // Wraps at the ends of int32_t like the plain operator it calls.
  constexpr Vector3Int& operator-=(Vector3Int b) { return *this = *this - b; }
};

}  // namespace Engine
