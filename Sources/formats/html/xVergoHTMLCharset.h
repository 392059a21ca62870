// The character set of a page: its mark, what the page declares, or what its bytes look like.
#pragma once

#include <string>
#include <string_view>

std::u16string DecodeHTMLPage(std::string_view inBytes);
