// What a page says of the space above and below its blocks. Nothing else of its style sheets is read.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

// What a style says: "margin: 0", and so on.
struct xVergoHTMLDeclaration {
    std::u16string_view name, value;
};
xVergoHTMLDeclaration TakeHTMLDeclaration(std::u16string_view& ioStyle); // the first, which is taken off

struct xVergoHTMLMargins {
    std::optional<bool> above, below; // whether there are any; not set: as usual

    void Apply(std::u16string_view inDeclarations);
    void Apply(const xVergoHTMLMargins& inOther);
};

// By element, by class, and by both.
class xVergoHTMLMarginRules {
public:
    void Read(std::u16string_view inStyleSheet);
    xVergoHTMLMargins Find(std::string_view inElement, std::u16string_view inClasses) const;

private:
    std::map<std::u16string, xVergoHTMLMargins, std::less<>> fRules; // by their selectors, in lower case
};
