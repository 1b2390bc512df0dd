#pragma once
// What all readers of facets do alike: they open a file, build one list of facets or several from it, and give the bag.
#include <array>
#include <memory>

#include "CellImport/facets/QORNavInput.h"
#include "CellImport/facets/QORNavMapping.h"

class FacetedFile {
 public:
  static constexpr RGBAColor Green{0, 200, 0, 255};
  using Numbers = std::array<double, 3>;

  FacetedFile(const char* path, int flags, double unit);

  bool IsOpen() const { return stream != nullptr; }

  long GetSize() const;  // in bytes
  void Rewind();

  FILE* GetStream() const { return stream.get(); }

  // False also for numbers that no model has.
  bool Read(Numbers& numbers);
  static bool IsSound(const Numbers& numbers);

  // Some programs write "nan" for a facet without area: that one is worked out from the corners.
  bool ReadNormal(Numbers& normal);

  // Three new points. Without a normal it is worked out from them.
  void AddFacet(RGBAColor color, const Numbers (&corners)[3], const Numbers& normal, const int* normals = nullptr);

  // Ends the list and adds it to the bag, if there is something to see. True, for the reader to answer.
  bool Finish(int type = 2);

  QOR3DBagRep* Give() const {
    bag->AddRef();
    return bag;
  }

  QORNavFileInput input;
  QORNavMapping mapping;

 private:
  struct Closer {
    void operator()(FILE* file) const { std::fclose(file); }
  };

  std::unique_ptr<char[]> buffer;
  std::unique_ptr<FILE, Closer> stream;
  QOR3DBagRep_var bag;
};

// Tells what is wrong with a file; false, for the reader to answer.
template <class... Values>
bool Complain(const char* format, Values... values) {
  std::fprintf(stderr, format, values...);
  return false;
}

// A text of "FacetFiles" about a file that is shown all the same. People read it once all is over: what has no other
// faces is told to be empty meanwhile.
void TellNotWhole(const char* path, const char* reason, int count = 0);

// The corners between "OUTER LOOP" and "ENDLOOP" of the facet with that number.
bool ReadLoop(FacetedFile& file, FacetedFile::Numbers (&corners)[3], int number);

template <class Reader, class... Options>
QOR3DBagRep* ReadFacets(const char* path, int flags, double unit, Reader read, Options... options) {
  FacetedFile file(path, flags, unit);
  return file.IsOpen() && read(file, options...) ? file.Give() : nullptr;
}
