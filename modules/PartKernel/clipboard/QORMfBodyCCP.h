#pragma once
// Copy and paste of bodies and geometrical sets, with all that they hold. Copies with a link to their source are
// refused as long as nothing can be imported from another part.
#include "features/clipboard/cut_and_paste.h"

class QORMfBodyCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORMfBodyCCP, ObjectCCP_SPEC)
  int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                      QORFormat* format) override;
  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override;
  int BoundaryRemove(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                     QORFormat* format) override;
};

// What all answer to a copy of the product that holds their part: that product alone, or nothing.
int ExtractProduct(const QORBaseUnknown_var& feature, QORListValQORBaseUnknown_var& boundary);

// An alias that another feature of the part has already is given up.
void GiveUpSharedAlias(const QORISpecObject_var& feature);
