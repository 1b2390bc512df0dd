#pragma once
// A document that is nothing but a picture, read from its file. Products show it as their shape.
#include "features/CORBAAny.h"
#include "features/QORIPersistent.h"
#include "features/QORInit.h"
#include "scene/displays/QORExtIVisu.h"

class RepDocument : public qor::Answers<QORExtIVisu, QORIPersistent, QORInit> {
 public:
  RepDocument();

  void Init(int) override {}

  QORBaseUnknown* GetRootContainer(const char*) override { return nullptr; }

  int Dirty() override { return 0; }

  void Save() override {}

  void SaveAs(const char*, unsigned char) override {}

  void SaveAs_B(_SEQUENCE_octet, unsigned char) override {}

  void Load_B(_SEQUENCE_octet, unsigned char) override {}

  QORRep* BuildRep() override;
  int DecodeGraphic(QORRepPath& picked, QORPathElement& path) override;

 protected:
  void Show(QORRep* read);  // takes over the caller's reference; null, for a file that cannot be read, is an error

  QORRep* GetLoaded() const { return loaded; }

 private:
  QORRep_var loaded;
};

// Behind QOR_REGISTER of each class.
#define QOR_REP_DOCUMENT(C)      \
  QOR_ANSWERS(C, QORIPersistent) \
  QOR_ANSWERS(C, QORInit)        \
  QOR_DISPLAYS(C, QORI3DGeoVisu)
