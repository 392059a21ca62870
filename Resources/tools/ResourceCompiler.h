// Turns readable descriptions into resources. Resources/README.md tells how they are written.
#pragma once

#include "Platform/files/Resources.h"

#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

class ResourceCompiler {
public:
    void Define(const std::string& inName, int64_t inValue) { fNumbers[inName] = inValue; }

    // Adds the contents of a file: a description, or a resource file as it is. Throws a std::runtime_error that names
    // the file and line of what is wrong.
    void AddFile(const std::string& inPath);

    const platform::ResourceMap& GetResources() const { return fResources; }

private:
    // A line with the lines that are indented below it.
    struct Line {
        std::string text;
        size_t number = 0;
        std::vector<Line> below;
    };
    struct Token {
        std::string text;
        bool quoted = false;
    };

    std::vector<Line> ParseLines(const std::string& inText);
    std::vector<Token> Split(const Line& inLine);
    Token TakeQuoted(std::string_view& ioText);
    int64_t Evaluate(std::string_view inExpression);

    void Compile(const Line& inLine);
    void Put(platform::Resource inResource);
    void Expand(std::vector<Token>& ioTokens) const;
    void AppendFields(const Line& inLine, std::string& ioData);
    void AppendValue(const std::string& inField, const Token& inValue, std::string& ioData);
    void AppendTexts(const std::vector<Line>& inLines, std::string& ioData);
    void AppendNumberedTexts(const std::vector<Line>& inLines, int64_t inFirst, std::string& ioData);
    std::string GetText(const Line& inLine);
    std::string FindFile(const std::string& inName) const;

    platform::ResourceMap fResources;
    std::map<std::pair<uint32_t, int16_t>, std::string> fPlaces; // where each resource is described
    std::map<std::string, int64_t, std::less<>> fNumbers;
    std::map<std::string, std::vector<Token>> fShapes;
    std::set<std::string> fIncluded;
    std::string fFile; // the place that an error names
    size_t fLine = 0;
};
