#pragma once
// The toolbar with which people draw over a view. It is there only while markers can be drawn.
#include "system/text.h"

// 1 shows it in the workbench, all else takes it away. Without names: in the one that the user is in.
void SetMarkerToolbar(int show, const QORString& workshop, const QORString& workbench);

QORUnicodeString GetMarkerCatalog(QORString key, QORString catalog);  // the message; empty when there is none
