#pragma once
// Copy and paste of bodies and geometrical sets, with all that they hold. A body that is pasted as a linked result
// holds only an import of what the source gives. Its copy in the clipboard is empty: it knows the source and the way to
// it.
#include "PartKernel/clipboard/CopiedPlanes.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/paths/QORPathElement.h"

QOR_DECLARE(QORIPrtContCCPManagement)
QOR_DECLARE(QORISpecObject)

class QORMfBodyCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORMfBodyCCP, ObjectCCP_SPEC)
  int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                      QORFormat* format) override;
  int Create(QORBaseUnknown_Associations& associations, QORFormat* format) override;
  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override;
  int BoundaryRemove(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                     QORFormat* format) override;

 private:
  QORISpecObject_var ImportSource(const QORBaseUnknown_var& container) const;

  void FinishImport(const QORIPrtContCCPManagement_var& pastes) const;

  // Only a copy in the clipboard has these.
  QORPathElement_var source;  // of a linked one
  CopiedPlanes planes;
};

// What all answer to a copy of the product that holds their part: that product alone, or nothing.
int ExtractProduct(const QORBaseUnknown_var& feature, QORListValQORBaseUnknown_var& boundary);

// An alias that another feature of the part has already is given up.
void GiveUpSharedAlias(const QORISpecObject_var& feature);
