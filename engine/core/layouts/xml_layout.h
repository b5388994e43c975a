// Lays out the lines and keys of an XML keyboard.
#pragma once

#include "engine/core/keyboards/xml_workspace.h"

// Gives every key of the workspace its rectangle in pixels. Voids have done their work then and are removed.
void LayOutXmlKeyboard(RN5XmlWorkspace* work);
