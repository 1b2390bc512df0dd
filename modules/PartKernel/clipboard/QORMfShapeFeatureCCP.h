#pragma once
// Copy and paste of shapes: members of the chain of a body. A shape that is pasted alone has to join a chain and to
// work on what is selected there.
#include "PartKernel/clipboard/QORMfCCP.h"

class QORPathElement;

class QORMfShapeFeatureCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORMfShapeFeatureCCP, ObjectCCP_SPEC)
  int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                      QORFormat* format) override;
  int Create(QORBaseUnknown_Associations& associations, QORFormat* format) override;
  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override;
  int BoundaryRemove(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                     QORFormat* format) override;

  // The new face or edge takes the place of the old one among the inputs.
  virtual void ReplaceOneBRepSpecificationByOneBRepFeature(const QORISpecObject_var& old,
                                                           const QORISpecObject_var& made);
  virtual void ReplaceSpecification(const QORISpecObject_var& old, const QORISpecObject_var& made);
  virtual int IsFeaturePastable();
  // Joins the chain as one of several that were copied without their body.
  virtual void UpdateInMultiSelection(QORBaseUnknown_Associations& associations, QORPathElement* path,
                                      const QORISpecObject_var& source);

 public:
  // Whether people pointed at a face or plane for it when it was pasted, and said nothing of its turn in the body.
  static bool WasPutOnPlace(const QORISpecObject_var& pasted);

 private:
  QORISpecObject_var Self() const { return GetImpl(); }

  QORISpecObject_var FromQORPathElementToShapeSpecification(QORPathElement* path);
  QORISpecObject_var LastResort(QORPathElement* path);
  void PasteWherePointed(QORBaseUnknown_Associations& associations, QORPathElement* pointed);
  void PasteOn(QORBaseUnknown_Associations& associations, QORPathElement* target,
               const QORISpecObject_var& specification);
  void PasteAnywhere(QORBaseUnknown_Associations& associations, QORListValQORBaseUnknown_var* targets,
                     const QORISpecObject_var& source);
  void RefreshShape(const QORISpecObject_var& specification);
  void RefreshContextualFeature(const QORISpecObject_var& made);
  void DeleteInputScopes();
  void ConnectComponentsToModelEvents();
  QORISpecObject_var DefineFatherWithoutPathElement(const QORISpecObject_var& feature);
  void ExploitPathElementInMultiSelection(QORPathElement* path, QORISpecObject_var& tool, QORISpecObject_var& shape);

  int _MultiSel = 0;  // 1 for one of several shapes of a body that were copied without it
  bool wasPutOnPlace = false;
};

// 1 when sketches are deleted together with the only shape that uses them.
int IsDeleteSketchModeOn(const QORBaseUnknown_var& object);
