// Copy and paste of drafts. The face that people point at becomes the only one that is drafted.
#include "PartKernel/clipboard/QORMfShapeFeatureCCP.h"
#include "features/QORIDescendants.h"

class QORMfPrtDraftCCP : public QORMfShapeFeatureCCP {
  QOR_CLASS(QORMfPrtDraftCCP, QORMfShapeFeatureCCP)

  void ReplaceOneBRepSpecificationByOneBRepFeature(const QORISpecObject_var&, const QORISpecObject_var& made) override {
    QORISpecObject_var draft = GetImpl();
    if (QORISpecAttribute_var faces = draft->GetAttribute("SupportToDraft")) {
      QORListValQORISpecObject_var former;
      for (int i = 1; i <= faces->Size(); ++i) former.Append(faces->GetSpecObject(i));
      for (const QORISpecObject_var& face : former)
        if (QORISpecObject_var father = face && !(face == made) ? face->GetFather() : nullptr) father->Remove(face);
      faces->ClearValue();
      faces->SetSpecObject(made);
    }
    if (!made->GetFather()) QORIDescendants_var(draft)->AppendChild(made);
  }
};
QOR_REGISTER(QORMfPrtDraftCCP, DataExtension, "RidadudovaZavuzaz", "Draft")
QOR_ANSWERS(QORMfPrtDraftCCP, QORICutAndPastable)
