// Draws the icons that a text describes, as colour icons of the classic layout. Resources/README.md tells how they are
// described.
//
//     icon-drawer DESCRIPTION OUTPUT
#include "Platform/Bytes.h"
#include "Platform/files/Resources.h"
#include "Platform/text/Unicode.h"

#include <cairo.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <map>
#include <memory>
#include <numbers>
#include <sstream>
#include <stdexcept>

namespace {

using platform::GetU32;

constexpr uint32_t kIconType = 0x6369636E; // 'cicn'
constexpr int kLargest = 256;

std::vector<std::string> Words(const std::string& inText) {
    std::istringstream text(inText.substr(0, inText.find("# ")));
    std::vector<std::string> words;
    for (std::string word; text >> word;) words.push_back(word);
    return words;
}

double Number(const std::string& inWord) {
    size_t end = 0;
    const double number = std::stod(inWord, &end);
    if (end != inWord.size()) throw std::invalid_argument(inWord);
    return number;
}

uint32_t Color(const std::string& inWord) {
    if (inWord.size() != 7 || inWord[0] != '#') throw std::runtime_error(inWord + " is no colour");
    return uint32_t(std::stoul(inWord.substr(1), nullptr, 16));
}

// A part of a drawing: the name of its colour, what it is, and its measures.
struct Stroke {
    std::string color, kind;
    std::vector<double> at;
};
using Colors = std::map<std::string, uint32_t>;

void Draw(cairo_t* ioContext, const Stroke& inStroke, const Colors& inColors) {
    const auto color = inColors.find(inStroke.color);
    if (color == inColors.end()) throw std::runtime_error("no colour is called " + inStroke.color);
    const uint32_t rgb = color->second;
    cairo_set_source_rgb(ioContext, (rgb >> 16) / 255.0, (rgb >> 8 & 0xFF) / 255.0, (rgb & 0xFF) / 255.0);

    const std::vector<double>& at = inStroke.at;
    const auto expect = [&](bool inFits) {
        if (!inFits) throw std::runtime_error("the measures don't suit a " + inStroke.kind);
    };
    const auto points = [&](size_t first) {
        expect(at.size() >= first + 4 && (at.size() - first) % 2 == 0);
        for (size_t i = first; i < at.size(); i += 2) cairo_line_to(ioContext, at[i], at[i + 1]);
    };
    if (inStroke.kind == "rect") {
        expect(at.size() == 4);
        cairo_rectangle(ioContext, at[0], at[1], at[2], at[3]);
    } else if (inStroke.kind == "disc") {
        expect(at.size() == 3);
        cairo_arc(ioContext, at[0], at[1], at[2], 0, 2 * std::numbers::pi);
    } else if (inStroke.kind == "area") {
        points(0);
    } else if (inStroke.kind == "line" || inStroke.kind == "arc") {
        expect(!at.empty());
        cairo_set_line_width(ioContext, at[0]);
        if (inStroke.kind == "line") {
            points(1);
        } else {
            expect(at.size() == 6);
            constexpr double degree = std::numbers::pi / 180;
            cairo_arc(ioContext, at[1], at[2], at[3], at[4] * degree, at[5] * degree);
        }
        return cairo_stroke(ioContext);
    } else {
        throw std::runtime_error("what is a " + inStroke.kind + "? A rect, disc, area, line or arc?");
    }
    cairo_fill(ioContext);
}

struct Icon {
    int width, height;
    uint32_t behind;              // what soft edges go over into
    std::vector<uint32_t> pixels; // 0xAARRGGBB
};

// The icon's colours, few enough for a table: where there are too many, they lose their finest differences.
std::vector<uint32_t> Flatten(Icon& ioIcon) {
    for (uint32_t& pixel : ioIcon.pixels) {
        const uint32_t alpha = pixel >> 24;
        uint32_t flat = 0;
        for (int shift = 0; shift < 24; shift += 8) // colours are multiplied with their alpha already
            flat |= std::min(255u, (pixel >> shift & 0xFF) + (ioIcon.behind >> shift & 0xFF) * (255 - alpha) / 255)
                    << shift;
        pixel = alpha << 24 | flat;
    }
    for (uint32_t mask = 0xFFFFFF;; mask = mask << 1 & 0xFEFEFE) {
        std::vector<uint32_t> colors;
        for (uint32_t pixel : ioIcon.pixels) colors.push_back(pixel & mask);
        std::sort(colors.begin(), colors.end());
        colors.erase(std::unique(colors.begin(), colors.end()), colors.end());
        if (colors.size() > 256) continue;
        for (uint32_t& pixel : ioIcon.pixels) pixel &= mask | 0xFF000000;
        return colors;
    }
}

std::string Encode(Icon inIcon) {
    std::string data;
    const auto word = [&](uint32_t value) { data += {char(value >> 8), char(value)}; };
    const auto bounds = [&] { word(0), word(0), word(uint32_t(inIcon.height)), word(uint32_t(inIcon.width)); };
    const uint32_t width = uint32_t(inIcon.width), bitRow = (width + 15) / 16 * 2, pixelRow = (width + 1) / 2 * 2;
    const std::vector<uint32_t> colors = Flatten(inIcon);

    data.append(4, 0);
    word(0x8000 | pixelRow), bounds();
    word(0), word(0), word(0), word(0); // version, packing
    word(72), word(0), word(72), word(0);
    word(0), word(8), word(1), word(8); // indexed, 8 bits a pixel
    data.append(12, 0);
    for (int bitmap = 0; bitmap < 2; bitmap++) data.append(4, 0), word(bitRow), bounds();
    data.append(4, 0);

    const auto bits = [&](auto inIsSet) {
        for (size_t start = 0; start < inIcon.pixels.size(); start += width) {
            std::string row(bitRow, 0);
            for (size_t x = 0; x < width; x++)
                if (inIsSet(inIcon.pixels[start + x])) row[x / 8] |= char(0x80 >> x % 8);
            data += row;
        }
    };
    const auto isCovered = [](uint32_t pixel) { return pixel >> 24 >= 0x30; };
    bits(isCovered);
    bits([&](uint32_t pixel) { // dark ones
        return isCovered(pixel) && (pixel >> 16 & 0xFF) * 3 + (pixel >> 8 & 0xFF) * 6 + (pixel & 0xFF) < 1280;
    });

    data.append(6, 0);
    word(uint32_t(colors.size() - 1));
    for (size_t i = 0; i < colors.size(); i++) {
        word(uint32_t(i));
        for (int shift : {16, 8, 0}) word((colors[i] >> shift & 0xFF) * 0x101);
    }
    for (size_t start = 0; start < inIcon.pixels.size(); start += width) {
        for (size_t x = 0; x < width; x++)
            data += char(std::lower_bound(colors.begin(), colors.end(), inIcon.pixels[start + x] & 0xFFFFFF) -
                         colors.begin());
        data.append(pixelRow - width, 0);
    }
    return data;
}

class Drawer {
public:
    void Read(const std::string& inLine) {
        const std::vector<std::string> words = Words(inLine);
        if (words.empty() || words[0][0] == '#') return;
        if (inLine[0] == ' ') return fShape ? ReadStroke(words) : DrawIcon(words);
        fShape = nullptr;
        if (words.size() < 2) throw std::runtime_error("what about " + words[0] + "?");
        if (words[0] == "number") {
            fNumber = int16_t(Number(words[1]));
        } else if (words[0] == "size" && words.size() == 3) {
            fWidth = int(Number(words[1]));
            fHeight = int(Number(words[2]));
            if (std::min(fWidth, fHeight) < 1 || std::max(fWidth, fHeight) > kLargest)
                throw std::runtime_error("icons have 1 to 256 pixels a side");
        } else if (words[0] == "behind") {
            fBehind = Color(words[1]);
        } else if (words[0] == "colors") {
            Colors& colors = fColors[words[1]] = {};
            for (size_t i = 3; i < words.size(); i += 2) colors[words[i - 1]] = Color(words[i]);
        } else if (words[0] == "shape") {
            fShape = &fShapes[words[1]];
            fShape->clear();
        } else if (words[0] == "icons") {
            fPrefix = words[1];
        } else {
            throw std::runtime_error("what is " + words[0] + "?");
        }
    }

    platform::ResourceMap resources;

private:
    void ReadStroke(const std::vector<std::string>& inWords) {
        if (inWords.size() < 3) throw std::runtime_error("a stroke has a colour, a kind and measures");
        Stroke stroke{inWords[0], inWords[1], {}};
        for (size_t i = 2; i < inWords.size(); i++) stroke.at.push_back(Number(inWords[i]));
        fShape->push_back(std::move(stroke));
    }

    // NAME COLOURS SHAPE ...
    void DrawIcon(const std::vector<std::string>& inWords) {
        if (inWords.size() < 3) throw std::runtime_error("an icon has a name, colours and shapes");
        const std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)> image(
            cairo_image_surface_create(CAIRO_FORMAT_ARGB32, fWidth, fHeight), cairo_surface_destroy);
        const std::unique_ptr<cairo_t, void (*)(cairo_t*)> context(cairo_create(image.get()), cairo_destroy);
        for (size_t i = 2; i < inWords.size(); i++)
            for (const Stroke& stroke : Find(fShapes, inWords[i]))
                Draw(context.get(), stroke, Find(fColors, inWords[1]));

        cairo_surface_flush(image.get());
        Icon icon{fWidth, fHeight, fBehind, {}};
        for (int y = 0; y < fHeight; y++) {
            const auto* row = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(image.get()) +
                                                                y * cairo_image_surface_get_stride(image.get()));
            icon.pixels.insert(icon.pixels.end(), row, row + fWidth);
        }
        resources.Put({kIconType, fNumber++, 0, platform::ToUTF16(fPrefix + inWords[0]), Encode(std::move(icon))});
    }

    template <typename T>
    static const T& Find(const std::map<std::string, T>& inMap, const std::string& inName) {
        const auto found = inMap.find(inName);
        if (found == inMap.end()) throw std::runtime_error(inName + " is not described");
        return found->second;
    }

    std::map<std::string, Colors> fColors;
    std::map<std::string, std::vector<Stroke>> fShapes;
    std::vector<Stroke>* fShape = nullptr; // the one that is being described
    std::string fPrefix;
    int16_t fNumber = 0;
    int fWidth = 16, fHeight = 16;
    uint32_t fBehind = 0xFFFFFF;
};

} // namespace

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fprintf(stderr, "usage: %s DESCRIPTION OUTPUT\n", argv[0]);
        return 2;
    }
    Drawer drawer;
    std::ifstream description(argv[1]);
    int number = 0;
    try {
        for (std::string line; std::getline(description, line);) {
            number++;
            drawer.Read(line);
        }
        const std::string bytes = drawer.resources.Write();
        if (!number || platform::ReplaceFile(platform::FileRef(argv[2]), bytes.data(), bytes.size()))
            throw std::runtime_error("can't be read, or the icons can't be written");
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s:%d: %s\n", argv[1], number, error.what());
        return 1;
    }
}
