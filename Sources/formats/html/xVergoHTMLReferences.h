// Character references: "&eacute;", "&#233;" and "&#xE9;".
#pragma once

#include <string>
#include <string_view>

// Appends a text with its references resolved. What is none stands for itself.
void AppendHTMLText(std::u16string_view inText, bool inAttribute, std::u16string& ioText);
