#pragma once
// The formats of meshes that people open, insert into products and give a unit, in the order of the option page. A row
// has the suffix of the files and the name of the format, from which the function that reads them is called:
// QORNavReadSTL.
#define MESH_FORMATS(FORMAT) \
  FORMAT(stl, STL)           \
  FORMAT(obj, OBJ)           \
  FORMAT(byu, BYU)           \
  FORMAT(slp, SLP)

namespace foreign {
struct MeshFormat {
  const char *suffix, *name, *unit;  // the last one is the setting
};

#define MESH_FORMAT(SUFFIX, NAME) {#SUFFIX, #NAME, #NAME "Units"},
inline constexpr MeshFormat meshFormats[] = {MESH_FORMATS(MESH_FORMAT)};
#undef MESH_FORMAT
}  // namespace foreign
