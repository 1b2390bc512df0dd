#pragma once
// Documents of foreign parts. What they show comes from the cache of converted files, else from a converter.
#include <string>

#include "scene/files/RepDocument.h"

class QORxxxDocument : public RepDocument {
  QOR_CLASS(QORxxxDocument, QORBaseUnknown)

  // Suffixes of converted files, and the library that converts robot cells.
  static constexpr char sFgrExtension[] = "fgr", sCmisExtension[] = "cmis", sPdbExtension[] = "pdb",
                        sStlExtension[] = "stl", sVrmlExtension[] = "wrl", Library[] = "MirelToNav",
                        EntryPoint[] = "MirelPdb2FgrMain";
  static int (*MirelFgrMain)(char* file, char*);  // null until it was needed

  void Load(const char* path, unsigned char flag) override;

  virtual const char* GiveDocSuffix() const { return "xxx"; }

 protected:
  // Where a converter writes; without the cache, only for a while.
  struct Output {
    std::string path;
    bool isCached, isReady;
  };

  void LoadCachedFile(const std::string& file, const std::string& suffix);
  void LoadPdb(const std::string& file);
  bool LoadFirstCached(const std::string& source);
  Output FindOutput(const std::string& source, const std::vector<std::string>& suffixes) const;
  // What a converter wrote, or nothing when it failed.
  void TakeOutput(const Output& output, const std::string& source, bool isWritten);
};

float ReadUnit(const char* setting);  // of meshes; 1 when nothing is set
