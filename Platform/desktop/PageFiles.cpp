/*
 * Appends pages to a PDF by an incremental update: new objects, then a table of just these that
 * points back to the one before. ReadTable finds what a file's last table lists, ContentsOf and
 * CopyObject take objects out, and Grow changes nodes of the page tree. AddPages joins these steps
 * and writes the catalog, the tree's root and a bough again, so that the next call finds them in
 * the last table.
 */
#include "Platform/desktop/PageFiles.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <regex>
#include <string_view>
#include <utility>
#include <vector>

namespace platform {

namespace {

struct Object {
    int64_t number;
    size_t begin, end;
};

// What the last table of a file tells.
struct Table {
    std::vector<Object> objects; // as they stand in the file
    size_t place = 0;
    // The size is above every number in the table, so it is the first free one. The others are
    // object numbers, or -1 when the trailer names none.
    int64_t size = 0, catalog = 0, info = 0;
};

constexpr int64_t kMostObjects = 8388607; // that readers of PDF files must know

} // namespace

// -1 when there is none.
static int64_t NumberBehind(std::string_view inText, std::string_view inKey) {
    constexpr size_t kLongest = 20;
    const size_t found = inText.find(inKey);
    // The view need not end in a zero, which atoll needs, so a short piece is copied. Text that is
    // no number gives 0.
    return found == inText.npos ? -1 : std::atoll(std::string(inText.substr(found + inKey.size(), kLongest)).c_str());
}

static bool ReadTable(std::string_view inFile, Table& outTable) {
    constexpr std::string_view kStart = "startxref", kTable = "xref";
    const size_t end = inFile.rfind(kStart);
    if (end == inFile.npos) return false;
    outTable.place = size_t(NumberBehind(inFile.substr(end), kStart));
    // A negative place turns huge as size_t and fails here. So does a compressed table, which
    // starts with an object and not with this word.
    if (outTable.place >= end || !inFile.substr(outTable.place).starts_with(kTable)) return false;

    const char* next = inFile.data() + outTable.place + kTable.size(); // what is read from here ends at kStart
    const auto read = [&next] {
        char* after = nullptr;
        const int64_t number = std::strtoll(next, &after, 10);
        next = after;
        return number;
    };
    // A section is a first number and a count, then that many entries. At the trailer strtoll
    // reads nothing and leaves next where it was, which ends the loop.
    for (const char* section = nullptr; section != next;) {
        section = next;
        int64_t number = read();
        for (int64_t count = read(); count > 0; count--, number++) {
            const auto place = size_t(read());
            read(); // its generation
            while (*next == ' ') next++;
            if ((*next != 'n' && *next != 'f') || number < 0 || number > kMostObjects) return false;
            if (*next++ == 'n') outTable.objects.push_back({number, place, 0});
        }
    }

    std::ranges::sort(outTable.objects, std::greater(), &Object::begin);
    // Going backwards, each object ends where the one behind it begins: with objects at 15 and 200
    // and the table at 900, the second ends at 900 and the first at 200. Two at one place, or one
    // behind the table, make the file fail.
    for (size_t after = outTable.place; Object & object : outTable.objects) {
        if (object.begin >= after) return false;
        object.end = std::exchange(after, object.begin);
    }
    std::ranges::reverse(outTable.objects);
    const std::string_view trailer = inFile.substr(size_t(next - inFile.data()));
    outTable.size = NumberBehind(trailer, "/Size"); // which some programs make too small
    for (const Object& object : outTable.objects) outTable.size = std::max(outTable.size, object.number + 1);
    outTable.catalog = NumberBehind(trailer, "/Root");
    outTable.info = NumberBehind(trailer, "/Info");
    return outTable.size > 0 && outTable.size <= kMostObjects && trailer.find("/Encrypt") == trailer.npos;
}

// What stands between "obj" and "endobj"; empty when there is no such object.
static std::string ContentsOf(std::string_view inFile, const Table& inTable, int64_t inNumber) {
    const auto object = std::ranges::find(inTable.objects, inNumber, &Object::number);
    if (object == inTable.objects.end()) return {};
    const std::string_view text = inFile.substr(object->begin, object->end - object->begin);
    const size_t begin = text.find("obj"), end = text.find("endobj");
    return begin < end && end != text.npos ? std::string(text.substr(begin + 3, end - begin - 3)) : "";
}

// Copies an object from its "obj" on. References ("12 0 R") outside strings and streams get other numbers.
static void CopyObject(std::string_view inObject, int64_t inShift, std::string& ioFile) {
    constexpr std::string_view kReference = " 0 R", kStream = "stream";
    int32_t depth = 0; // of parentheses
    for (size_t i = 0; i < inObject.size(); i++) {
        const std::string_view rest = inObject.substr(i);
        if (depth > 0 && rest[0] == '\\') {
            ioFile += rest.substr(0, 2);
            i++;
            continue;
        }
        if (rest[0] == '(') depth++;
        if (rest[0] == ')') depth--;
        if (depth == 0 && rest.starts_with(kStream)) {
            // The rest goes over unchanged, endobj included: bytes of a stream can look like a
            // reference, and its length must stay.
            ioFile += rest;
            return;
        }
        if (depth == 0 && rest.starts_with(kReference)) {
            // The digits have been copied already, so they are taken back from the output: with a
            // shift of 40, 12 0 R becomes 52 0 R.
            const size_t begin = ioFile.find_last_not_of("0123456789") + 1;
            const int64_t number = std::atoll(ioFile.c_str() + begin);
            ioFile.replace(begin, ioFile.npos, std::to_string(number + inShift));
        }
        ioFile += rest[0];
    }
}

// A node of the tree of pages gets more of them: below a new branch, or with 0, below one that it has.
static void Grow(std::string& ioNode, int64_t inPages, int64_t inBranch) {
    const std::string count = std::to_string(NumberBehind(ioNode, "/Count"));
    // The same digits may stand earlier in the node, as in a reference, so the search starts at
    // the key.
    ioNode.replace(ioNode.find(count, ioNode.find("/Count")), count.size(),
                   std::to_string(std::stoll(count) + inPages));
    if (inBranch) ioNode.insert(ioNode.find(']', ioNode.find("/Kids")), " " + std::to_string(inBranch) + " 0 R ");
}

// Jobs hang on boughs of the tree, since each writes again what it hangs on. A full one is as long as this.
constexpr std::string_view kBough = "%VergoBough\n"; // a comment
constexpr size_t kLongestBough = 1000;

std::string AddPages(std::string_view inFile, std::string_view inAdded) {
    Table old, added;
    if (!ReadTable(inFile, old) || !ReadTable(inAdded, added)) return {};
    const std::string catalog = ContentsOf(inFile, old, old.catalog);
    const int64_t tree = NumberBehind(catalog, "/Pages");
    const int64_t branch = NumberBehind(ContentsOf(inAdded, added, added.catalog), "/Pages");
    std::string pages = ContentsOf(inFile, old, tree);
    const int64_t count = NumberBehind(pages, "/Count");
    const int64_t more = NumberBehind(ContentsOf(inAdded, added, branch), "/Count");
    static const std::regex elsewhere(R"(/(Kids|Count)\s*\d+\s+\d+\s+R)");
    // NumberBehind would take the 7 of /Count 7 0 R for a number of pages.
    if (std::regex_search(pages, elsewhere)) return {};
    const size_t endOfKids = pages.find(']', pages.find("/Kids"));
    // Whatever was missing so far has come out as -1 or as an empty text, and ends here before
    // anything is written.
    if (count < 1 || more < 1 || endOfKids == pages.npos) return {};

    std::string update, table = "xref\n";
    // Has to run right before the object's text is added, since its place is the length so far.
    // Padding, as from 1234 to 0000001234, gives the entry the 20 bytes that the format demands.
    const auto begin = [&](int64_t number) {
        std::string place = std::to_string(inFile.size() + update.size());
        place.insert(0, 10 - std::min<size_t>(place.size(), 10), '0');
        table += std::to_string(number) + " 1\n" + place + " 00000 n \n";
        update += std::to_string(number) + " 0 obj";
    };
    // The number of the last kid: 28 in [ 4 0 R 28 0 R ].
    const size_t lastKid = pages.find_last_not_of("0123456789", pages.rfind(" 0 R", endOfKids) - 1) + 1;
    int64_t bough = std::atoll(pages.c_str() + lastKid);
    std::string jobs = ContentsOf(inFile, old, bough);
    // A kid without the mark was not made here, and one that the last table does not list comes
    // out empty. Either way a new bough is begun.
    const bool isNew = jobs.find(kBough) == jobs.npos || jobs.size() > kLongestBough;
    if (isNew) {
        // The first number behind all the shifted ones: with sizes 20 and 8, object 3 becomes 23,
        // a new bough 28, and the /Size below 29.
        bough = old.size + added.size;
        jobs = "\n<< /Type /Pages /Parent " + std::to_string(tree) + " 0 R /Count 0 /Kids [ ] " + std::string(kBough) +
               ">>\n";
    }
    const std::string parent = " /Parent " + std::to_string(bough) + " 0 R ";
    for (const Object& object : added.objects) {
        begin(object.number + old.size);
        const std::string_view text = inAdded.substr(object.begin, object.end - object.begin);
        const size_t start = update.size();
        CopyObject(text.substr(text.find("obj") + 3), old.size, update);
        // This node was the root of its own tree and had no parent; as a kid it needs one.
        if (object.number == branch) update.insert(update.find("<<", start) + 2, parent);
    }

    // The catalog stands here again so that the next update finds all of these in one table.
    Grow(jobs, more, branch + old.size);
    begin(bough);
    update += jobs + "endobj\n";
    // The root counts all pages below it, so its count rises each time, but it gets another kid
    // only with a new bough.
    Grow(pages, more, isNew ? bough : 0);
    begin(tree);
    update += pages + "endobj\n";
    begin(old.catalog);
    update += catalog + "endobj\n";

    const size_t place = inFile.size() + update.size();
    const std::string info = old.info > 0 ? " /Info " + std::to_string(old.info) + " 0 R" : "";
    // For a number in both tables the newer entry holds; readers follow /Prev for the rest.
    update += table + "trailer\n<< /Size " + std::to_string(old.size + added.size + isNew) + info + " /Root " +
              std::to_string(old.catalog) + " 0 R /Prev " + std::to_string(old.place) + " >>\nstartxref\n" +
              std::to_string(place) + "\n%%EOF\n";
    return update;
}

} // namespace platform
