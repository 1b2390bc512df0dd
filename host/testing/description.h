#pragma once
// What the document at work holds, as text: those who do things at random compare it.
#include <set>
#include <sstream>
#include <string>

#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/scenarios/driver.h"
#include "features/documents/as_stored.h"
#include "features/records/Document.h"
#include "features/records/Session.h"
#include "host/testing/features_of.h"

inline std::string ValueOf(const QORISpecAttribute_var& attribute, TCKind kind, int position) {
  if (kind == tk_double) return qor::Driver::Write(attribute->GetDouble(position));
  if (kind == tk_integer) return std::to_string(attribute->GetInteger(position));
  if (kind == tk_boolean) return std::to_string(attribute->GetBoolean(position));
  if (kind == tk_string) return attribute->GetString(position).ToUtf8();
  if (kind != tk_specobject && kind != tk_component) return "";
  QORISpecObject_var object = attribute->GetSpecObject(position);
  return object ? object->GetDisplayName().ToUtf8() : "nothing";
}

// An import looks what its source gives by now only when it is asked whether it is synchronised, as the tree does. What
// lives in memory comes last: it has no lasting place among the others.
inline void Describe(const QORISpecObject_var& feature, const std::string& above, std::string& text) {
  if (QORIMechanicalImport_var import = feature) import->IsResultSynchronized();
  std::string name = above + "/" + feature->GetDisplayName().ToUtf8();
  text += name + " " + feature->GetType().ToUtf8() + "\n";
  std::set<std::string> inMemory;
  for (const QORISpecAttribute_var& attribute : feature->ListAttributes()) {
    if (!attribute->TestValue()) continue;
    // Noted as soon as somebody asks whether constraints hold, or what a part weighs whose material lies in a library.
    if (attribute->GetName() == "HeldPlace") continue;
    if (attribute->GetName() == "Density" && feature->GetType() != "MaterialDensity") continue;
    bool list = attribute->GetType() == tk_list;
    TCKind kind = list ? attribute->GetElementType() : attribute->GetType();
    std::string line = name + "." + attribute->GetName().ToUtf8() + " =";
    for (int i = list ? 1 : 0; i <= (list ? attribute->Size() : 0); ++i) line += " " + ValueOf(attribute, kind, i);
    if (kind == tk_pointer)
      inMemory.insert(line);
    else
      text += line + "\n";
  }
  for (const std::string& line : inMemory) text += line + "\n";
  for (const QORISpecObject_var& child : feature->ListComponents()) Describe(child, name, text);
}

// Made for a window alone: how it shows things, and what its tree has in place of a material that is lost.
inline bool IsOfWindow(const QORISpecObject_var& feature) {
  return feature->GetType() == "VMKViewModel" || feature->GetName() == "LostMaterial";
}

// All features that it holds, whatever is worked in.
inline std::string DescribeContent(const QORIContainer_var& all) {
  std::string text;
  for (const QORISpecObject_var& feature : FeaturesOf(all))
    if (!feature->GetFather() && !IsOfWindow(feature)) Describe(feature, "", text);
  return text;
}

// A sketch that people are in is current and shown only until they leave it.
inline std::string DescribeDocument() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORDocument* document = editor ? editor->GetDocument() : nullptr;
  std::string text;
  if (document) qor::AsStored(*document, [&] { text = DescribeContent(document->GetCompoundContainer()); });
  return text;
}

// Whoever works in an assembly changes its parts.
inline std::string DescribeAll() {
  std::string text;
  for (features::Document* document : features::Session::Get().documents)
    if (document->undoable)
      text += DescribeContent(QORBaseUnknown_var(static_cast<features::Container*>(document->compound)));
  return text;
}

// The first lines that differ.
inline std::string Difference(const std::string& before, const std::string& after) {
  std::istringstream one(before), other(after);
  std::string a, b;
  while (true) {
    bool more = bool(std::getline(one, a)), too = bool(std::getline(other, b));
    if (!more) a = "(end)";
    if (!too) b = "(end)";
    if (a != b || !more) return "  was " + a + "\n  now " + b;
  }
}
