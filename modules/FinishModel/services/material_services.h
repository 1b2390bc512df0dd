#pragma once
// How the rest of the system puts materials on parts and finds the default library.
#include "knowledge/outside/QORIMaterialFeature.h"
#include "knowledge/outside/QORIMaterialSupport.h"

class QORDocument;

// Puts the material on the support: the library's own as a link, or a copy of it. 0: done; else all is as it was.
int ApplyMaterial(const QORIMaterialFeature_var& material, const QORIMaterialSupport_var& support,
                  unsigned char asLink);

// The default library in the language of the user, opened if need be. The user is told when there is none: null.
QORDocument* GetMaterialCatalog(bool* opened = nullptr);  // tells whether it was not open before

// A new material, in the root container of a library or among the materials of another document; the caller gets a
// reference. Null without document or container.
QORIMaterialFeature* CreateMaterial(const QORUnicodeString& name, QORDocument* document);

// Gives the material an icon: a ball in the colour, 0xrrggbb. Without one it cannot be put on anything.
void PaintIcon(const QORIMaterialFeature_var& material, unsigned color = 0xb0b0b0);
