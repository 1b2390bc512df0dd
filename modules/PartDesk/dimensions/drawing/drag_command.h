#pragma once
// The command behind the manipulator of all dimensions.
class QOR3DManipulator;

namespace qor {
QOR3DManipulator* GetDimensionManipulator();  // made at the first call; it lives as long as the program
}
