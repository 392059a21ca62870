/*
 * Compiles descriptions of resources into binary resources. AddFile reads a file; ParseLines makes
 * a tree of its lines by their indents, Compile handles each outermost line, and AppendFields
 * turns the lines below a resource into its data. Names and shapes are looked up when a line is
 * compiled, so they have to be defined before the lines that use them, in the same file or an
 * included one. fFile and fLine follow the reading and give each mistake its place, so code that
 * moves to another line has to keep fLine up to date.
 */
#include "Resources/tools/ResourceCompiler.h"

#include "Platform/Bytes.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <limits>

// What is wrong; AddFile adds the place.
struct Mistake {
    // This has no base in std::exception, so a handler for that would miss it; AddFile turns it
    // into a std::runtime_error.
    std::string message;
};

// Binary mode keeps the bytes as they are, which finished resource files and file fields need.
static std::string ReadFile(const std::string& inPath) {
    std::ifstream file(inPath, std::ios::binary);
    if (!file) throw Mistake{"can't read " + inPath};
    return {std::istreambuf_iterator<char>(file), {}};
}

static std::string ToBytes(const std::string& inText) {
    std::string bytes;
    if (!platform::ToMacRoman(platform::ToUTF16(inText), bytes))
        throw Mistake{"resource texts are Mac Roman, and \"" + inText + "\" is not"};
    return bytes;
}

// The length goes in front as one byte, so inLimit must not be above 255. It counts Mac Roman
// bytes, not those of the source: "abc" gives 03 61 62 63.
static std::string ToCountedBytes(const std::string& inText, size_t inLimit = 255) {
    const std::string bytes = ToBytes(inText);
    if (bytes.size() > inLimit) throw Mistake{"the text is longer than " + std::to_string(inLimit) + " characters"};
    return char(bytes.size()) + bytes;
}

// The first character becomes the highest byte: TEXT gives 0x54455854.
static uint32_t ToCode(std::string_view inText) {
    const std::string bytes = ToBytes(std::string(inText));
    if (bytes.size() != 4) throw Mistake{"'" + std::string(inText) + "' is no code of four characters"};
    return platform::GetU32(bytes.data());
}

template <typename T>
static void AppendNumber(int64_t inValue, std::string& ioData) {
    // Both the signed and the unsigned reading of a width are allowed: a byte takes -128 to 255,
    // and 255 and -1 give the same FF.
    if (inValue < std::numeric_limits<T>::min() || inValue > std::numeric_limits<std::make_unsigned_t<T>>::max())
        throw Mistake{std::to_string(inValue) + " does not fit"};
    ioData.resize(ioData.size() + sizeof(T));
    platform::PutBE(&ioData[ioData.size() - sizeof(T)], T(inValue));
}

// The carriage return is among them so that files with Windows line ends lose it when lines are
// trimmed.
static bool IsBlank(char inChar) { return inChar == ' ' || inChar == '\t' || inChar == '\r'; }

// Reading: lines, words, numbers.

std::vector<ResourceCompiler::Line> ResourceCompiler::ParseLines(const std::string& inText) {
    Line root;
    // The pointers lead into the below vectors, which move their lines when they grow. That is
    // harmless only because this holds nothing but the chain of lines above: the earlier siblings
    // are popped before a new line is added next to them.
    std::vector<std::pair<size_t, Line*>> open; // the lines that the next one can stand below, and their indents
    fLine = 0;
    for (size_t start = 0; start < inText.size();) {
        // The last line may lack its line end; find then gives npos, which is cut to the size.
        const size_t end = std::min(inText.find('\n', start), inText.size());
        std::string_view text(&inText[start], end - start);
        start = end + 1;
        fLine++;
        while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
        const size_t indent = std::min(text.find_first_not_of(' '), text.size());
        text.remove_prefix(indent);
        // Blank lines and comments are counted but leave the open lines alone, so their own indent
        // doesn't matter.
        if (text.empty() || text[0] == '#') continue;
        if (text[0] == '\t') throw Mistake{"indent with spaces, not with tabs"};
        while (!open.empty() && open.back().first >= indent) open.pop_back();
        // With the indents 0, 2, 4, 2 the fourth line closes the third and the second, and so goes
        // below the first.
        Line& above = open.empty() ? root : *open.back().second;
        above.below.push_back({std::string(text), fLine, {}});
        open.push_back({indent, &above.below.back()});
    }
    return std::move(root.below);
}

// The quoted text at the front of ioText, which it is taken from. Inside, \ begins an escape and {base+5} is a number.
ResourceCompiler::Token ResourceCompiler::TakeQuoted(std::string_view& ioText) {
    Token token{"", true};
    ioText.remove_prefix(1);
    // Every character is taken through here, so text that ends early, even right after a \, gives
    // the same mistake.
    const auto next = [&] {
        if (ioText.empty()) throw Mistake{"the closing quote is missing"};
        const char c = ioText.front();
        ioText.remove_prefix(1);
        return c;
    };
    for (char c; (c = next()) != '"';) {
        if (c == '\\') {
            c = next();
            token.text += c == 'n' || c == 'r' ? '\r' : c == 't' ? '\t' : c;
        } else if (c == '{') {
            const size_t end = ioText.find('}');
            if (end == ioText.npos) throw Mistake{"the closing } is missing"};
            // With base = 100, {base+5} puts the digits 105 into the text.
            token.text += std::to_string(Evaluate(ioText.substr(0, end)));
            ioText.remove_prefix(end + 1);
        } else {
            token.text += c;
        }
    }
    return token;
}

std::vector<ResourceCompiler::Token> ResourceCompiler::Split(const Line& inLine) {
    fLine = inLine.number;
    std::vector<Token> tokens;
    std::string_view text = inLine.text;
    // A # begins a comment only where a new word could start; inside a word it is an ordinary
    // character.
    while (!text.empty() && text.front() != '#') {
        if (text.front() == '"') {
            tokens.push_back(TakeQuoted(text));
        } else {
            size_t end = 0;
            // Blanks between single quotes don't end the word, so 'snd ' 128 is two words, not
            // three.
            for (bool code = false; end < text.size() && (code || !IsBlank(text[end])); end++)
                code ^= text[end] == '\'';
            tokens.push_back({std::string(text.substr(0, end))});
            text.remove_prefix(end);
        }
        while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
    }
    return tokens;
}

// Numbers, names and codes, with + and - between them.
int64_t ResourceCompiler::Evaluate(std::string_view inExpression) {
    int64_t sum = 0;
    std::string_view rest = inExpression;
    // The body runs at least once, so that an empty expression reaches the check for numbers and
    // is refused. A sign with nothing behind it ends there too.
    do {
        const bool minus = rest.starts_with('-');
        if (minus || rest.starts_with('+')) rest.remove_prefix(1);
        // A code runs to its closing quote, so a + or - inside it is no operator. If that quote is
        // missing, npos + 1 is 0, and the empty term is refused below.
        const std::string_view term =
            rest.substr(0, rest.starts_with('\'') ? rest.find('\'', 1) + 1 : rest.find_first_of("+-"));
        rest.remove_prefix(term.size());
        int64_t value = 0;
        if (const auto named = fNumbers.find(term); named != fNumbers.end()) {
            value = named->second;
        } else if (term.size() > 1 && term.front() == '\'') {
            value = ToCode(term.substr(1, term.size() - 2));
        } else {
            const bool hex = term.starts_with("0x");
            const char* end = term.data() + term.size();
            const auto [stop, error] = std::from_chars(term.data() + (hex ? 2 : 0), end, value, hex ? 16 : 10);
            // The second test refuses what is left over, as in 12x.
            if (error != std::errc() || stop != end)
                throw Mistake{"\"" + std::string(term) + "\" is neither a number nor a known name"};
        }
        sum += minus ? -value : value;
    } while (!rest.empty());
    return sum;
}

// A file beside the one being read goes first; otherwise the name is taken as it is, relative to
// the working directory. Whether that one exists shows only when it is read.
std::string ResourceCompiler::FindFile(const std::string& inName) const {
    const auto beside = std::filesystem::path(fFile).parent_path() / inName;
    return std::filesystem::exists(beside) ? beside.string() : inName;
}

// Writing: resources, fields, texts.

void ResourceCompiler::AddFile(const std::string& inPath) {
    // A file counts once by its normalized path, so repeated includes do nothing and files that
    // include each other come to an end.
    if (!fIncluded.insert(std::filesystem::absolute(inPath).lexically_normal()).second) return;
    // An include runs this method inside itself, so the outer place is kept here and put back at
    // the end.
    const std::string outerFile = std::exchange(fFile, inPath);
    const size_t outerLine = std::exchange(fLine, 0);
    try {
        const std::string text = ReadFile(inPath);
        platform::ResourceMap finished;
        // What can't be read as a finished resource file is taken as a description.
        if (finished.Read({reinterpret_cast<const uint8_t*>(text.data()), text.size()})) {
            for (uint32_t type : finished.Types())
                for (const platform::Resource* resource : finished.OfType(type)) {
                    // The name of a cicn goes through the same Define as a NAME = NUMBER line.
                    if (type == ToCode("cicn")) Define(platform::ToUTF8(resource->name), resource->id);
                    Put(*resource);
                }
        } else {
            for (const Line& line : ParseLines(text)) Compile(line);
        }
    } catch (const Mistake& mistake) {
        // The place is still that of the innermost file, since nothing has put it back yet. Outer
        // calls catch only Mistake and let this error pass, so the place is added once.
        throw std::runtime_error(fFile + ":" + std::to_string(fLine) + ": " + mistake.message);
    }
    fFile = outerFile;
    fLine = outerLine;
}

void ResourceCompiler::Compile(const Line& inLine) {
    // ParseLines keeps no empty lines or comments, so there is at least one token, which the uses
    // of tokens[0] below depend on.
    const std::vector<Token> tokens = Split(inLine);
    if (tokens.size() == 2 && tokens[0].text == "include") return AddFile(FindFile(tokens[1].text));
    if (tokens.size() == 3 && tokens[1].text == "=") return Define(tokens[0].text, Evaluate(tokens[2].text));
    if (tokens.size() > 2 && tokens[0].text == "shape") {
        // The tokens are kept unread until a line uses the shape. A second description of the same
        // name replaces the first for the lines after it.
        fShapes[tokens[1].text].assign(tokens.begin() + 2, tokens.end());
        return;
    }
    const bool named = tokens.size() == 3 && tokens[2].quoted;
    if (!tokens[0].text.starts_with('\'') || !(named || tokens.size() == 2))
        throw Mistake{"expected 'TYPE' NUMBER \"NAME\", or NAME = NUMBER, or include \"FILE\""};

    const int64_t id = Evaluate(tokens[1].text);
    if (id < INT16_MIN || id > INT16_MAX) throw Mistake{"a resource's number has 16 bits"};
    platform::Resource resource{uint32_t(Evaluate(tokens[0].text)), int16_t(id), 0, {}, {}};
    if (named) resource.name = platform::ToUTF16(tokens[2].text);
    for (const Line& line : inLine.below) AppendFields(line, resource.data);
    // The fields have moved fLine on, and Put records it as the place of the resource, so it goes
    // back to the head line.
    fLine = inLine.number;
    Put(std::move(resource));
}

void ResourceCompiler::Put(platform::Resource inResource) {
    const auto [place, isNew] =
        fPlaces.try_emplace({inResource.type, inResource.id}, fFile + ":" + std::to_string(fLine));
    if (!isNew) throw Mistake{"this resource is already described at " + place->second};
    fResources.Put(std::move(inResource));
}

// A field of fixed width is called by it: text32.
static size_t GetTextWidth(const std::string& inField) {
    // text32 gives 32. Plain text gives 0, because from_chars leaves the width alone when it finds
    // no digits. 256 is the most that a length byte and 255 characters can fill.
    size_t width = 0;
    if (inField.starts_with("text")) std::from_chars(inField.data() + 4, inField.data() + inField.size(), width);
    return std::min<size_t>(width, 256);
}

static bool IsField(const std::string& inWord) {
    static const std::set<std::string> kFields = {"byte",  "word", "long",  "real", "text",
                                                  "chars", "hex",  "zeros", "file"};
    return kFields.contains(inWord) || GetTextWidth(inWord);
}

// A line that begins with a shape's name has its fields, with the rest of the line in place of $1, $2 and so on.
void ResourceCompiler::Expand(std::vector<Token>& ioTokens) const {
    const auto shape = ioTokens.empty() ? fShapes.end() : fShapes.find(ioTokens[0].text);
    if (shape == fShapes.end() || ioTokens[0].quoted) return;
    // With the shape "pair word $1 byte $2", the line "pair 10 20" becomes "word 10 byte 20".
    // Index 0 is the shape's own name, so $0 is refused, as is a $ without a number.
    std::vector<Token> expanded = shape->second;
    size_t used = 0;
    for (Token& token : expanded) {
        if (token.quoted || !token.text.starts_with('$')) continue;
        const size_t index = size_t(std::atoi(&token.text[1]));
        if (!index || index >= ioTokens.size()) throw Mistake{shape->first + " needs " + token.text};
        token = ioTokens[index];
        used = std::max(used, index);
    }
    // Only values beyond the highest $ are noticed: with $2 as the highest, a third value is too
    // much.
    if (used + 1 < ioTokens.size()) throw Mistake{"too much for " + shape->first};
    // This happens once for a line, so the name of another shape among these fields is not
    // expanded.
    ioTokens = std::move(expanded);
}

void ResourceCompiler::AppendFields(const Line& inLine, std::string& ioData) {
    std::vector<Token> tokens = Split(inLine);
    Expand(tokens);
    // A field's name holds for all values up to the next name: "word 1 2 byte 3" gives 00 01 00 02
    // 03. It does not carry over to other lines.
    std::string field;
    for (const Token& token : tokens) {
        const bool last = &token == &tokens.back();
        // Quoted tokens are tested first, so that a text reading "records" or "word" stays a text.
        if (token.quoted) {
            AppendValue(field, token, ioData);
        } else if (last && token.text == "records") {
            AppendNumber<int16_t>(int64_t(inLine.below.size()), ioData);
            for (const Line& record : inLine.below) AppendFields(record, ioData);
            // The lines below are used up here; going on would append them a second time.
            return;
        } else if (last && token.text == "texts") {
            return AppendTexts(inLine.below, ioData);
        } else if (last && field == "numbered") {
            return AppendNumberedTexts(inLine.below, Evaluate(token.text), ioData);
        } else if (IsField(token.text) || token.text == "numbered") {
            field = token.text;
        } else {
            AppendValue(field, token, ioData);
        }
    }
    for (const Line& line : inLine.below) AppendFields(line, ioData);
}

void ResourceCompiler::AppendValue(const std::string& inField, const Token& inValue, std::string& ioData) {
    // This also catches a value before any field name, where inField is still empty.
    if (!IsField(inField)) throw Mistake{"what is " + inValue.text + "? A byte, word, long, real, text ...?"};
    const std::string& text = inValue.text;
    const size_t width = GetTextWidth(inField);
    if (inValue.quoted != (width || inField == "text" || inField == "chars" || inField == "file"))
        throw Mistake{inField + (inValue.quoted ? " takes no quotes" : " takes a text in quotes")};

    if (width) {
        // One byte of the width is for the length, and the rest is filled with 0: "abc" as text32
        // gives 03 61 62 63 and 28 zeros.
        std::string bytes = ToCountedBytes(text, width - 1);
        bytes.resize(width);
        ioData += bytes;
    } else if (inField == "text") {
        ioData += ToCountedBytes(text);
    } else if (inField == "chars") {
        ioData += ToBytes(text);
    } else if (inField == "file") {
        ioData += ReadFile(FindFile(text));
    } else if (inField == "byte") {
        AppendNumber<int8_t>(Evaluate(text), ioData);
    } else if (inField == "word") {
        AppendNumber<int16_t>(Evaluate(text), ioData);
    } else if (inField == "long") {
        AppendNumber<int32_t>(Evaluate(text), ioData);
    } else if (inField == "zeros") {
        // The limits keep a negative number from turning into a huge size_t.
        ioData.append(size_t(std::clamp<int64_t>(Evaluate(text), 0, 1 << 20)), 0);
    } else if (inField == "real") {
        char *end, bytes[8];
        platform::PutF64(bytes, std::strtod(text.c_str(), &end));
        if (*end) throw Mistake{text + " is no number"};
        ioData.append(bytes, sizeof bytes);
    } else { // hex
        // Checking all digits first keeps std::stoi from throwing an exception of its own, which
        // would lose the file and line.
        if (text.size() % 2 || text.find_first_not_of("0123456789abcdefABCDEF") != text.npos)
            throw Mistake{text + " are no whole bytes"};
        for (size_t i = 0; i < text.size(); i += 2) ioData += char(std::stoi(text.substr(i, 2), nullptr, 16));
    }
}

// A text stands on its line as it is, or in quotes; lines below go on with it.
std::string ResourceCompiler::GetText(const Line& inLine) {
    fLine = inLine.number;
    std::string_view rest = inLine.text;
    // Only quoted texts know escapes and {}; in others these characters stay as they are. A text
    // that starts with # needs quotes too, since ParseLines would drop its line.
    if (rest.starts_with('"')) {
        const Token token = TakeQuoted(rest);
        if (!rest.empty() || !inLine.below.empty()) throw Mistake{"nothing can follow a text in quotes"};
        return token.text;
    }
    std::string text = inLine.text;
    // Lines are joined by one blank, at any depth, and each may be quoted itself.
    for (const Line& line : inLine.below) text += " " + GetText(line);
    return text;
}

void ResourceCompiler::AppendTexts(const std::vector<Line>& inLines, std::string& ioData) {
    AppendNumber<int16_t>(int64_t(inLines.size()), ioData);
    for (const Line& line : inLines) ioData += ToCountedBytes(GetText(line));
}

void ResourceCompiler::AppendNumberedTexts(const std::vector<Line>& inLines, int64_t inFirst, std::string& ioData) {
    std::vector<std::string> texts;
    // A copy, because the number is cut off its front before GetText reads it. The lines below
    // come along, so the text can still go on there.
    for (Line line : inLines) {
        fLine = line.number;
        const size_t space = line.text.find(' '), start = line.text.find_first_not_of(' ', space);
        const int64_t index = Evaluate(line.text.substr(0, space)) - inFirst;
        if (space == line.text.npos) throw Mistake{"the text is missing"};
        // The size is one more than the last index, so this refuses repeated and falling numbers,
        // and those below inFirst.
        if (index < int64_t(texts.size()) || index > INT16_MAX) throw Mistake{"the numbers must rise"};
        // Fills the gap with empty strings: with inFirst 100, the numbers 100 and 102 give three
        // entries, the middle one empty.
        texts.resize(size_t(index));
        line.text.erase(0, start);
        texts.push_back(ToCountedBytes(GetText(line)));
    }
    AppendNumber<int16_t>(int64_t(texts.size()), ioData);
    // Only gaps are empty here, since a text that was given has at least its length byte. A gap is
    // written as a text of length 0.
    for (const std::string& text : texts) ioData += text.empty() ? std::string(1, 0) : text;
}
