#pragma once
// Headers of the commands that edit a library. Some can start only while a family or a material is selected, whichever
// window the user is in.
#include "commands/headers/QORCommandHeaderWithCSO.h"

// Each is found by its own name in the resources, then by that of its base.
#define QOR_MATERIAL_HEADER(CLASS, BASE) \
  QOR_CLASS(CLASS, BASE)                 \
  using BASE::BASE;                      \
  QORCommandHeader* Clone() override { return new CLASS(*this); }

// Whatever is selected, in the window of a library.
class QORMatDefaultCmdHeader : public QORCommandHeaderWithCSO {
  QOR_MATERIAL_HEADER(QORMatDefaultCmdHeader, QORCommandHeaderWithCSO)
  static constexpr bool CreatedByName = false;
  void CheckCSO(QORCSO* cso) override;
};

class QORMatCommandHeaderWithFamily : public QORCommandHeaderWithCSO {
  QOR_MATERIAL_HEADER(QORMatCommandHeaderWithFamily, QORCommandHeaderWithCSO)
  static constexpr bool CreatedByName = false;
  void CheckCSO(QORCSO* cso) override;
};

class QORMatCommandHeaderWithMaterial : public QORCommandHeaderWithCSO {
  QOR_MATERIAL_HEADER(QORMatCommandHeaderWithMaterial, QORCommandHeaderWithCSO)
  static constexpr bool CreatedByName = false;
  void CheckCSO(QORCSO* cso) override;
};

class QORMatFamilyCmdHeader : public QORMatCommandHeaderWithFamily {
  QOR_MATERIAL_HEADER(QORMatFamilyCmdHeader, QORMatCommandHeaderWithFamily)
  static constexpr bool CreatedByName = false;
};

class QORMatMaterialCmdHeader : public QORMatCommandHeaderWithMaterial {
  QOR_MATERIAL_HEADER(QORMatMaterialCmdHeader, QORMatCommandHeaderWithMaterial)
  static constexpr bool CreatedByName = false;
};
