// Reads the description of a form (Resources/forms/README.md) into a tree of its lines.
//
//     FormLine form = ReadForm(text);                 // throws a std::runtime_error that names the line
//     form.Number("width", 200);
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace host {

struct FormLine {
    std::string kind{}, name{};
    std::u16string title{};                       // with the mark of its mnemonic
    std::map<std::string, std::string> options{}; // those without a value have an empty one
    std::vector<FormLine> lines{};                // indented below it

    bool Has(const std::string& option) const { return options.contains(option); }
    int32_t Number(const std::string& option, int32_t otherwise = 0) const;
    std::vector<int32_t> Numbers(const std::string& option) const; // "1,2,3"
};

FormLine ReadForm(std::string_view text);

} // namespace host
