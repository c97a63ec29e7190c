// Gathers the value types of geometry and colour. All are plain aggregates that start as zero, or as the identity.
#pragma once

#include "platform/base/color.h"
#include "platform/base/mathf.h"
#include "platform/base/matrix.h"
#include "platform/base/quaternion.h"
#include "platform/base/rect.h"
#include "platform/base/vector.h"
#include "platform/base/vector_int.h"
