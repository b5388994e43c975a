// Reads the keys of an XML keyboard into the workspace.
#pragma once

#include "engine/core/layouts/xml_values.h"

// A "key" element whose name was just read, on a line with these attributes. It joins the last line made when the
// line belongs to the page asked for; otherwise it is only checked.
RN5Status _RN5KDB_XmlReadKey(XmlParse* parse, const XmlAttributes& line, RN5XmlLineKind lineKind);

// A "void" element between keys.
RN5Status ReadXmlVoidKey(XmlParse* parse, const XmlAttributes& line);

// A letter that is the first one of some key is taken off all other keys. Run when accented letters were added.
void RemoveLettersOfOtherKeys(RN5XmlWorkspace* work);
