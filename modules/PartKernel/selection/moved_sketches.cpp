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

// The number is part of the name: the copy of a copy has those of both. Behind it stands the element, if only that has
// a successor, which is the value then.
static constexpr const char* Original = "OriginalSketch";

static std::string PropertyOf(int original) { return Original + std::to_string(original); }

static std::string PropertyOf(int original, const std::string& element) { return PropertyOf(original) + ' ' + element; }

void RememberOriginal(const QORISpecObject_var& copy, const QORISpecObject_var& sketch) {
  QORIProperty_var(copy)->define_property(PropertyOf(QORMfGetDiezele(sketch)).c_str(), CORBAAny(short(1)));
}

void RememberWalls(const QORISpecObject_var& sketch, const QORISpecObject_var& former,
                   const std::map<std::string, std::string>& elements) {
  QORIProperty_var properties = sketch;
  const QORListValQORProperty known = QORIProperty_var(former)->get_all_properties();
  for (const auto& [before, now] : elements) {
    properties->define_property(PropertyOf(QORMfGetDiezele(former), before).c_str(), now.c_str());
    for (const auto& [name, value] : known) {  // what the former one had taken over
      const std::string original = name.ToUtf8();
      const bool isWhole = value.GetShort();
      if (original.starts_with(Original) && (isWhole || value == CORBAAny(before.c_str())))
        properties->define_property((isWhole ? original + ' ' + before : original).c_str(), now.c_str());
    }
  }
}

static const Label* NameBy(const QORISpecObject_var& sketch, const Label* label, int shape) {
  QORIProperty_var properties = sketch;
  return WithFathers(label, shape, [&](const Label* element) {
    const CORBAAny successor = properties->get_property_value(PropertyOf(element->tag, element->name).c_str());
    const bool isOriginal = properties->is_property_defined(PropertyOf(element->tag).c_str());
    if (successor.IsEmpty() && !isOriginal) return element;
    const std::string name = isOriginal ? element->name : successor.GetText().ToUtf8();
    return qor::naming::Intern({.tag = QORMfGetDiezele(sketch), .name = name});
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
