// The graphics driver's copy of a texture or a shader. It is made when first drawn with, never before.
#pragma once

#include <cstdint>

namespace Engine {

class GpuObject {
 public:
  explicit GpuObject(uint32_t context) : context(context) {}
  GpuObject(const GpuObject&) = delete;
  GpuObject& operator=(const GpuObject&) = delete;
  virtual ~GpuObject() = default;

  // Serial number of the context that holds the object; it is gone with that context.
  const uint32_t context;
};

}  // namespace Engine
