#include "PartKernel/selection/moved_sketches.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/selection/brep_labels.h"
#include "features/QORIContainer.h"
#include "features/QORINamingContext.h"
#include "features/QORIProperty.h"
#include "naming/label.h"

using qor::naming::Label;

static constexpr const char* Original = "OriginalSketch";  // its number

void RememberOriginal(const QORISpecObject_var& copy, const QORISpecObject_var& sketch) {
  QORIProperty_var(copy)->define_property(Original, (unsigned long)(QORMfGetDiezele(sketch)));
}

static const Label* NameBy(const QORISpecObject_var& sketch, const Label* label, int shape) {
  int original = int(QORIProperty_var(sketch)->get_property_value(Original).GetULong());
  if (!original) return label;
  return WithFathers(label, shape, [&](const Label* element) {
    return element->tag == original ? qor::naming::Intern({.tag = QORMfGetDiezele(sketch), .name = element->name})
                                    : element;
  });
}

QORUnicodeString NameByCopies(const QORUnicodeString& mechanicalLabel, const QORISpecObject_var& part) {
  QORUnicodeString text, extension;
  QORMfDecodeMechanicalExtendedLabel(mechanicalLabel, text, extension);
  const Label* label = qor::naming::Parse(text.ToUtf8());
  if (!label) return mechanicalLabel;
  for (int number : Tags(label)) {
    QORIShapeFeatureProperties_var shape = QORMfFindSpecObject(number, part->GetFeatContainer());
    for (const QORISpecObject_var& sketch :
         shape ? shape->GiveMeYourFavoriteSketches() : QORListValQORISpecObject_var())
      label = NameBy(sketch, label, number);
  }
  return extension + QORUnicodeString(Text(label));
}
