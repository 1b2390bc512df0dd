#pragma once
// Base of all displays. A display holds the representation of its object and keeps it after the model.
//   class PadVisu : public QORExtIVisu { QOR_CLASS(PadVisu, QORExtIVisu)  QORRep* BuildRep() override; };
//   QOR_REGISTER(PadVisu, DataExtension, "Framework", "Prism")
//   QOR_DISPLAYS(PadVisu, QORI3DGeoVisu)
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORVisProperties.h"
#include "scene/representations/QORRep.h"
#include "system/lists.h"

class QORExtIVisu : public qor::Object {
  QOR_CLASS(QORExtIVisu, QORBaseUnknown)
  ~QORExtIVisu() override;  // takes the representation out of all bags

  virtual void SetGraphicAttribut();  // those of the object, from whichever graphic properties it answers

  virtual void SetGraphicMaterial() {}

  virtual QORRep* GiveRep() { return rep; }

  virtual QORRep* GetRep();
  virtual QORRep* BuildRep() = 0;
  virtual int ModifyRep(const QORNotification& notice);
  virtual void UnreferenceRep();
  virtual int BuildRepPath(QORPathElement& path, QORRepPath& reps);
  virtual int BuildHighlightLook(QORPathElement& path, QORRepPath& reps);
  virtual int DecodeGraphic(QORRepPath& picked, QORPathElement& path);

  virtual QORListValQORBaseUnknown_var* GetChildrenList() { return nullptr; }  // new for the caller, or null

  virtual int PropagateAttribut() { return 0; }

  virtual int VisPropertiesMigration() { return 0; }

  // The interface through which this display was asked last; it asks children through the same.
  const GUID& GetInterfaceId() const { return interfaceId; }

  void SetInterfaceId(const GUID& given) { interfaceId = given; }

  QORIVisu* GetDisplayOf(QORBaseUnknown* child) const { return qor::FindDisplay(child, interfaceId); }

 protected:
  // Element 0: the whole representation. Children that answer these properties themselves keep their own.
  virtual void SetGraphicAttribut(QORRep* rep, int element, QORVisPropertyType type, QORVisPropertiesValues& values);

  // For displays of sets: what stands below without a picture of its own does not mean all of them.
  int BuildLookWithin(QORPathElement& path, QORRepPath& reps);

  QORRep_var rep;

 private:
  void Renew();  // a new representation takes the places of the old one
  void Connect(QORRep& child);
  int StepDown(QORPathElement& path, QORRepPath& reps, int (QORIVisu::*build)(QORPathElement&, QORRepPath&));
  GUID interfaceId = QORI3DGeoVisu::ClassId();
  std::shared_ptr<QORExtIVisu*> life = std::make_shared<QORExtIVisu*>(this);
};

namespace qor {
// One template for the faces of all displays.
template <class I>
class DisplayFace : public AnswersFor<I, QORExtIVisu> {
 public:
  using AnswersFor<I, QORExtIVisu>::AnswersFor;

  QORRep* GiveRep() override { return Self().GiveRep(); }

  QORRep* GetRep() override { return Self().GetRep(); }

  QORRep* BuildRep() override { return Self().BuildRep(); }

  int ModifyRep(const QORNotification& notice) override { return Self().ModifyRep(notice); }

  void UnreferenceRep() override { Self().UnreferenceRep(); }

  int BuildRepPath(QORPathElement& path, QORRepPath& reps) override { return Self().BuildRepPath(path, reps); }

  int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) override {
    return Self().BuildHighlightLook(path, reps);
  }

  int DecodeGraphic(QORRepPath& picked, QORPathElement& path) override { return Self().DecodeGraphic(picked, path); }

  QORExtIVisu& Self() {
    this->self.SetInterfaceId(I::ClassId());
    return this->self;
  }
};
}  // namespace qor

#define QOR_DISPLAYS(C, I) QOR_ANSWERS_BY(C, I, qor::DisplayFace<I>)
