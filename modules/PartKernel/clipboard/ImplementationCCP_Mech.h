#pragma once
// Cut, copy, paste and deletion in the container of a part. It knows in which formats its features go to the clipboard,
// which ones it takes from there, and what has to be prepared before and put in order afterwards.
#include "features/clipboard/cut_and_paste.h"
#include "system/events.h"

class ImplementationCCP_Mech : public ImplementationCCP_SPEC {
  QOR_CLASS(ImplementationCCP_Mech, ImplementationCCP_SPEC)
  QORListPtrQORFormat ListExtractFormats() override;
  int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                      QORFormat* format) override;
  QORBaseUnknown_var Extract(QORListValQORBaseUnknown_var& boundary, QORFormat* format) override;

  QORListPtrQORFormat ListPasteFormats() override;
  QORListValQORBaseUnknown_var Paste(const QORListValQORBaseUnknown_var& objects, QORListValQORBaseUnknown_var* targets,
                                     QORFormat* format) override;

  int BoundaryRemove(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                     QORFormat* format) override;
  int Remove(QORListValQORBaseUnknown_var& boundary, QORFormat* format) override;

  virtual QORListValQORBaseUnknown_var InternalPaste(const QORListValQORBaseUnknown_var& objects,
                                                     QORListValQORBaseUnknown_var* targets, QORFormat* format);
  // Elements of models of the older generation become features of the part. Answers the bodies that were made or that
  // received something.
  QORListValQORBaseUnknown_var PasteFromModelToQORPart(const QORListValQORBaseUnknown_var& objects,
                                                       QORListValQORBaseUnknown_var* targets, QORFormat* format);

  // Events of the container. They come without notification; their data is the feature concerned.
  static const char* EvtMechanicalCCPRemove();  // before it goes
  static const char* EvtMechanicalCCPPaste();   // after it came

 private:
  using Way = QORListValQORBaseUnknown_var (ImplementationCCP_Mech::*)(const QORListValQORBaseUnknown_var& objects,
                                                                       QORListValQORBaseUnknown_var* targets,
                                                                       QORFormat* format);
  QORListValQORBaseUnknown_var PasteOrDestroy(Way paste, const QORListValQORBaseUnknown_var& objects,
                                              QORListValQORBaseUnknown_var* targets, QORFormat* format);
  QORListValQORBaseUnknown_var PasteCopies(const QORListValQORBaseUnknown_var& objects,
                                           QORListValQORBaseUnknown_var* targets, QORFormat* format);
  QORListValQORBaseUnknown_var PasteConstraints(const QORListValQORBaseUnknown_var& objects,
                                                QORListValQORBaseUnknown_var* targets, QORFormat* format);
  QORListValQORBaseUnknown_var PasteFeatures(const QORListValQORBaseUnknown_var& objects,
                                             QORListValQORBaseUnknown_var* targets, QORFormat* format);
  QORListValQORBaseUnknown_var PasteMaterials(const QORListValQORBaseUnknown_var& objects,
                                              QORListValQORBaseUnknown_var* targets, QORFormat* format);
  QORListValQORBaseUnknown_var EndPaste(const QORListValQORBaseUnknown_var& pasted,
                                        const QORListValQORBaseUnknown_var* targets);
  void PrepareRemoval(const QORBaseUnknown_var& element);
};

// Above 0 exactly while something is being pasted into a part.
extern int QORMMPasteInProgress;
