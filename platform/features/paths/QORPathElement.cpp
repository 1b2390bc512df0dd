#include "features/paths/QORPathElement.h"

#include <algorithm>

#include "features/QORILinkableObject.h"
#include "features/QORIPathAccess.h"
#include "features/QORISpecObject.h"

QOR_REGISTER(QORPathElement, Implementation, "SysKernel")

namespace {
struct PathSearch : qor::AnswersFor<QORISearchObject, QORPathElement> {
  using AnswersFor::AnswersFor;

  QORBaseUnknown* SearchObject(const char* interfaceName) override { return self.SearchObject(interfaceName); }
};
}  // namespace
QOR_ANSWERS_BY(QORPathElement, QORISearchObject, PathSearch)
QOR_PAIR(QORPathElement, QORPathElement, static_cast<QORPathElement*>(o), nullptr)  // so that handles find it

QORPathElement::QORPathElement(QORBaseUnknown* object) { AddChildElement(object); }

QORPathElement::QORPathElement(const QORPathElement* other) {
  if (other) *this = *other;
}

QORBaseUnknown* QORPathElement::At(int position) const {
  return position >= 0 && position < Size() ? static_cast<QORBaseUnknown*>(elements[position].object) : nullptr;
}

std::vector<QORBaseUnknown_var> QORPathElement::ListAtLeaf() const {
  if (elements.empty()) return {};
  std::vector<QORBaseUnknown_var> objects{elements.back().object};
  objects.insert(objects.end(), elements.back().brothers.begin(), elements.back().brothers.end());
  return objects;
}

void QORPathElement::ReplaceAtLeaf(const std::vector<QORBaseUnknown_var>& objects) {
  if (elements.empty() || objects.empty()) return;
  elements.back() = {objects[0]->GetImpl(), {}};
  for (std::size_t i = 1; i < objects.size(); ++i) elements.back().brothers.push_back(objects[i]->GetImpl());
}

// A face that was taken back answers as before, but is invalid for links.
bool QORPathElement::HasDead() const {
  QORILinkableObject_var leaf = GetLeafElement();
  return (leaf.Get() && leaf->IsNull()) ||
         std::any_of(elements.begin(), elements.end(), [](const Element& one) { return one.object->IsNull(); });
}

QORBaseUnknown* QORPathElement::NextFatherElement() {
  if (cursor >= 0) --cursor;
  return GetCurrentElement();
}

QORBaseUnknown* QORPathElement::NextChildElement() {
  if (cursor < Size()) ++cursor;
  return GetCurrentElement();
}

QORBaseUnknown* QORPathElement::FindElement(const QORBaseUnknown* object) {
  for (int i = Size(); object && i--;)
    if (elements[i].object->IsEqual(object)) return At(cursor = i);
  return nullptr;
}

QORBaseUnknown* QORPathElement::FindElement(const GUID& interfaceId) {
  for (int i = Size(); i--;)
    if (void* answer = nullptr; elements[i].object->QueryInterface(interfaceId, &answer) == S_OK) {
      static_cast<QORBaseUnknown*>(answer)->Release();
      return At(cursor = i);
    }
  return nullptr;
}

QORBaseUnknown* QORPathElement::Search(const GUID& interfaceId) const {
  void* answer = nullptr;
  for (auto element = elements.rbegin(); element != elements.rend(); ++element)
    if (element->object->QueryInterface(interfaceId, &answer) == S_OK) return static_cast<QORBaseUnknown*>(answer);
  for (auto element = elements.rbegin(); element != elements.rend(); ++element)
    for (auto& brother : element->brothers)
      if (brother->QueryInterface(interfaceId, &answer) == S_OK) return static_cast<QORBaseUnknown*>(answer);
  return nullptr;
}

QORBaseUnknown* QORPathElement::SearchObject(const char* interfaceName) const {
  auto* interface = fct_FindMetaObject(interfaceName);
  return interface ? Search(interface->id) : nullptr;
}

QORPathElement* QORPathElement::GetSubPath(const char* interfaceName) const {
  auto* interface = fct_FindMetaObject(interfaceName);
  auto* path = new QORPathElement(*this);
  if (!interface || !path->FindElement(interface->id)) {
    path->Release();
    return nullptr;
  }
  path->elements.resize(path->cursor + 1);
  return path;
}

void QORPathElement::AddChildElement(QORBaseUnknown* object, QORBaseUnknown* brother) {
  if (!object) return;
  if (cursor == Size()) ++cursor;
  elements.push_back({object->GetImpl(), {}});
  if (brother) elements.back().brothers.push_back(brother->GetImpl());
}

void QORPathElement::AddFatherElement(QORBaseUnknown* object) {
  if (!object) return;
  if (cursor >= 0) ++cursor;
  elements.insert(elements.begin(), Element{object->GetImpl(), {}});
}

void QORPathElement::AddBrotherElement(QORBaseUnknown* object) {
  if (object && GetCurrentElement()) elements[cursor].brothers.push_back(object->GetImpl());
}

void QORPathElement::RemoveElement() {
  if (GetCurrentElement()) elements.erase(elements.begin() + cursor);
}

void QORPathElement::RemoveAll() {
  elements.clear();
  cursor = -1;
}

void QORPathElement::Reverse() {
  std::reverse(elements.begin(), elements.end());
  cursor = Size() - 1 - cursor;
}

bool QORPathElement::operator==(const QORPathElement& other) const {
  return std::equal(elements.begin(), elements.end(), other.elements.begin(), other.elements.end(),
                    [](const Element& a, const Element& b) { return a.object->IsEqual(b.object); });
}

int QORPathElement::IsEqual(const QORBaseUnknown* object) const {
  auto* other = dynamic_cast<const QORPathElement*>(object ? object->GetImpl() : nullptr);
  return other && *this == *other;
}

QORPathElement_var qor::PathOf(const QORBaseUnknown_var& object) {
  QORIPathAccess_var access = object;
  return access ? Take(access->GetPathElement()) : nullptr;
}
