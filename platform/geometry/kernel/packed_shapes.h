#pragma once
// Shapes of the kernel in few bytes. Undo keeps those of older steps so, for most of them are never asked for again.
#include <Standard_Transient.hxx>
#include <TopLoc_Location.hxx>
#include <TopoDS_Shape.hxx>
#include <vector>

#include "system/packed_numbers.h"

class QORZRKContainer;

namespace qor::kernel {
// Of cells and surfaces that the container still knows, only the tag is kept. What others hold as well stays as it is.
// So shapes share the same parts as before once they are back. Nothing is rounded.
class PackedShapes {
 public:
  PackedShapes(const QORZRKContainer&, std::vector<TopoDS_Shape> shapes);  // who keeps a copy is one of the others

  std::vector<TopoDS_Shape> Unpack(const QORZRKContainer&) const;

 private:
  class Writer;
  class Reader;
  PackedNumbers numbers;
  std::vector<Handle(Standard_Transient)> kept;
  std::vector<TopLoc_Location> locations;  // the kernel compares them by identity
  int count = 0;                           // of shapes and their geometry
};
}  // namespace qor::kernel
