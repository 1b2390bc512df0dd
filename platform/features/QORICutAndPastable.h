#pragma once
// Cut, copy and paste of features and containers.
// Lists of objects that must not be null are references. Formats may be null: the container's own.
#include "features/clipboard/QORBaseUnknown_Associations.h"
#include "features/clipboard/QORFormat.h"

class QORICutAndPastable : public QORBaseUnknown {
  QOR_INTERFACE(QORICutAndPastable, QORBaseUnknown, "b7b97abd-26a9-5fc2-bfa9-17b348008e9c", "QORObjectModelerBase")
  virtual QORListPtrQORFormat ListExtractFormats() = 0;
  // What will be copied: each object adds, replaces or takes out what it must. 0: the copy is refused.
  virtual int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                              QORFormat* format) = 0;
  virtual QORBaseUnknown_var Extract(QORListValQORBaseUnknown_var& boundary, QORFormat* format) = 0;

  virtual QORListPtrQORFormat ListPasteFormats() = 0;
  virtual QORListValQORBaseUnknown_var Paste(const QORListValQORBaseUnknown_var& objects,
                                             QORListValQORBaseUnknown_var* targets, QORFormat* format) = 0;
  // Asked of the source: makes its copy and enters the pair.
  virtual int Create(QORBaseUnknown_Associations& associations, QORFormat* format) = 0;
  // Asked of the new object once all exist: leads its links over to the copies.
  virtual int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
                     QORListValQORBaseUnknown_var* targets) = 0;

  virtual QORListPtrQORFormat ListLinkFormats() = 0;
  virtual QORListValQORBaseUnknown_var Link(const QORListValQORBaseUnknown_var& objects,
                                            QORListValQORBaseUnknown_var* targets, QORFormat* format) = 0;

  virtual QORListPtrQORFormat ListRemoveFormats() = 0;
  // What will be removed: as for a copy.
  virtual int BoundaryRemove(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                             QORFormat* format) = 0;
  virtual int Remove(QORListValQORBaseUnknown_var& boundary, QORFormat* format) = 0;
};
QOR_HANDLE(QORICutAndPastable)
