#include "PartKernel/selection/moved_sketches.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/selection/brep_labels.h"
#include "PartKernel/structure/favorite_sketches.h"
#include "features/QORIContainer.h"
#include "features/QORINamingContext.h"
#include "features/QORIProperty.h"
#include "naming/identifiers.h"
#include "naming/label.h"

using qor::naming::Label;

// The number is part of the name: the copy of a copy has those of both.
static std::string PropertyOf(int original) { return "OriginalSketch" + std::to_string(original); }

void RememberOriginal(const QORISpecObject_var& copy, const QORISpecObject_var& sketch) {
  QORIProperty_var(copy)->define_property(PropertyOf(QORMfGetDiezele(sketch)).c_str(), CORBAAny(short(1)));
}

static const Label* NameBy(const QORISpecObject_var& sketch, const Label* label, int shape) {
  QORIProperty_var properties = sketch;
  return WithFathers(label, shape, [&](const Label* element) {
    bool isOriginal = properties->is_property_defined(PropertyOf(element->tag).c_str());
    return isOriginal ? qor::naming::Intern({.tag = QORMfGetDiezele(sketch), .name = element->name}) : element;
  });
}

QORUnicodeString NameByCopies(const QORUnicodeString& mechanicalLabel, const QORISpecObject_var& part) {
  QORUnicodeString text, extension;
  QORMfDecodeMechanicalExtendedLabel(mechanicalLabel, text, extension);
  const Label* label = qor::naming::Parse(text.ToUtf8());
  if (!label) return mechanicalLabel;
  for (int number : Tags(label)) {
    QORISpecObject_var shape = qor::naming::FindFeature(number, part->GetFeatContainer());
    for (const QORISpecObject_var& sketch : FavoriteSketches(shape)) label = NameBy(sketch, label, number);
  }
  return extension + QORUnicodeString(Text(label));
}
