#include "naming/QORReportLabels.h"

#include "naming/QORReportErrors.h"
#include "naming/label.h"

using qor::naming::Label;

namespace {
const Label* Read(const QORString& text) {
  auto* label = qor::naming::Parse(text.Characters());
  if (!label) qor::Raise(new QORReportInternalError(("no label: " + text.Characters()).c_str()));
  return label;
}

// Edges and corners are named by whole faces.
const Label* ReadFace(const QORString& text) {
  auto* label = Read(text);
  return label->kind == Label::Piece ? label->parts.front() : label;
}

Label::List Read(const QORListValQORString& texts) {
  Label::List labels;
  for (auto& text : texts) labels.push_back(Read(text));
  return labels;
}

// What was put together must be readable again, else the parts do not fit.
QORString* Checked(Label label) {
  auto& text = Text(Intern(std::move(label)));
  Read(text);
  return new QORString(text);
}
}  // namespace

QORString* BuildFsurLabel(long tag, const QORString& name, const QORListValQORString& fathers) {
  Label label{Label::Node, int(tag), name.Characters()};
  for (auto& father : fathers) label.parts.push_back(father.IsNull() ? nullptr : Read(father));
  return Checked(std::move(label));
}

QORString* BuildRsurLabel(const QORString& face, const QORListValQORString& limits, QORReportPartition::FlagType) {
  if (!limits.Size()) return new QORString(face);
  return Checked({.kind = Label::Piece, .parts = {Read(face)}, .limits = {Read(limits), {}}});
}

QORString* BuildIRedgeLabel(const QORString& face1, const QORString& face2, const QORListValQORString& limits1,
                            const QORListValQORString& limits2, QORReportPartition::FlagType) {
  return Checked(
      {.kind = Label::Edge, .parts = {ReadFace(face1), ReadFace(face2)}, .limits = {Read(limits1), Read(limits2)}});
}

QORString* BuildVertexLabel(const QORListValQORString& faces) {
  return Checked({.kind = Label::Vertex, .parts = Read(faces)});
}

QORString* BuildWholeLabel(const QORString& piece) {
  auto* label = Read(piece);
  if (label->kind == Label::Piece) return new QORString(Text(label->parts.front()));
  if (label->kind != Label::Edge) return new QORString(piece);
  return Checked({.kind = Label::Edge, .parts = label->parts});
}
