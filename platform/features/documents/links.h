#pragma once
// How features are named: in their container by an identifier, for other documents by the place of their document, the
// container and that identifier. Links between open documents are live; the others keep the name.
#include <map>
#include <set>

#include "features/documents/former_files.h"
#include "features/records/Container.h"
#include "features/records/Document.h"

class QORDocument;

namespace features {
using DocumentSet = std::set<const Document*>;

_SEQUENCE_octet Identifier(const Feature&);
Feature* FindByIdentifier(const Container&, const _SEQUENCE_octet& identifier);
_SEQUENCE_octet ExternalName(const Feature&);
QORUnicodeString DocumentIn(const _SEQUENCE_octet& externalName);  // its place; empty when the name has none
// What has the same identifier there. That is the same thing only when one document was saved anew from the other.
Feature* FindNamesake(const _SEQUENCE_octet& externalName, const QORDocument& other);

// The target of a link. Opens its document when that is closed; null when it cannot be had.
Feature* Resolve(Link&);
void ResolveLinks(Feature&);                           // all that the feature holds
extern void (*tellUser)(const QORUnicodeString& why);  // that a document cannot be opened; null where there is no user
void TryFilesAgain();  // those that could not be read: others that they lead to have changed
// The document may be in another folder than when it was saved. What lay beside it may have come along: its links lead
// there, and to the former place where nothing is. So do addresses of files.
void MoveLinks(QORDocument&);
// Addresses of files stand in their links as people read them: from the folder of the document, where they lie below
// it. When that becomes another one, they get new names, for the same files.
void NameFilesAnew(const QORDocument&, const std::string& formerFolder);
// With their documents, also those that wait for undo or redo.
std::map<Link*, const Document*>& LinksToFiles();
std::vector<Name>& AttributesOfFiles();      // lists of absolute paths, which follow in the same way
std::vector<Name>& WaysThroughAssemblies();  // links by which parts find what they follow there
// Whether the part would follow the same with that target, in another file of the assembly, at the end of the link.
extern bool (*followsAlike)(const Link&, Feature& target);

// What the document leads to that is not open, by name. While it is tried at another place, some of that is found
// beside there. Unless it stays, it looks for the same again.
struct LookedFor {
  std::map<Link*, _SEQUENCE_octet> links;
  Texts files;
};

LookedFor ListLookedFor(const QORDocument&);
void LookAgainFor(const LookedFor&, QORDocument&);

void ConnectLinks();                   // after a document was loaded
void ConnectLinks(const Feature&);     // after they were taken back, perhaps from before their document was closed
void NameLinksFromOutside(Document&);  // before it closes
void NameLinksToDeleted(const QORDocument&);  // before it closes, too: that may still be in its file
// Open documents that its links lead to. A start-up stands for a product of another one, also when that was taken out.
std::vector<Document*> SourcesOf(const Document&, bool withStartUps = true);
// The document, and all to which its links lead, at any depth. Links do not count that lead into those left out.
void AddWithSources(const Document&, DocumentSet& to, const DocumentSet& leftOut = {});
// Also when its document is closed. A start-up that stands for a product of an open one does not count.
bool LinksTo(const Document&, const std::string& place);
std::vector<std::string> ListMissingFiles(const QORDocument&);  // to which its links lead: each once

// The document was saved under another name: it has a new file, and leaves the one it had, if any, as it was. Links
// lead to files. So they stay with that one, also those of parts below an assembly that follow others in it: the new
// file is a copy, which changes nobody else. Only these go on with the document, and have that to save:
// - documents that show it, as an assembly its parts, since it is what their windows show; ways from there through it,
//   down to a part; and copies of its bodies that are found from there;
// - all links of a document that leads to something which is only in the new file, or stands otherwise there;
// - those of a document that only the new file shows, since it got a file of its own before;
// - those of documents that come along to the new folder.
// Where it goes on with a copy that was there already, others go on showing the former file.
void StayWithFile(QORDocument&, const std::string& file, const DocumentSet& along, bool isCopy = false);
// Another document was written over the file of this one. Links lead to files, so whoever follows it goes on with that.
// Only what it shows itself stays with it, and start-ups: they stand for what people took out and can take back.
void StayWithReplacedFile(QORDocument&);
// Before a document gets another file. The assembly to which its links lead goes on showing the former one. A copy of
// that assembly which shows the document takes its place, when one is open.
void FollowCopies(const QORDocument&);
}  // namespace features
