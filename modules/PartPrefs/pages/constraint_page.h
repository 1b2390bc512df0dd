#pragma once

class QOREditorPage;

// The option page of constraints while it is open, else null; windows that it opens have it as parent.
extern QOREditorPage* CST_OPTION_PAGE;
