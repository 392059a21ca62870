// Draws the icons that a text describes, as colour icons of the classic layout. Resources/README.md tells how they are
// described.
//
//     icon-drawer DESCRIPTION OUTPUT
#include "Platform/Bytes.h"
#include "Platform/files/Resources.h"
#include "Platform/text/Unicode.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <map>
#include <memory>
#include <numbers>
#include <sstream>
#include <stdexcept>

namespace {

using platform::GetU32;

constexpr uint32_t kIconType = 0x6369636E;     // 'cicn'
constexpr uint32_t kSoftIconType = 0x69636E31; // 'icn1': a PNG, with soft edges
constexpr uint32_t kFineIconType = 0x69636E32; // 'icn2': for screens with two pixels a point
constexpr int kLargest = 256;

std::vector<std::string> Words(const std::string& inText) {
    // A comment needs a space behind its #, which keeps colours such as #FF8000 from being cut
    // off.
    std::istringstream text(inText.substr(0, inText.find("# ")));
    std::vector<std::string> words;
    for (std::string word; text >> word;) words.push_back(word);
    return words;
}

double Number(const std::string& inWord) {
    size_t end = 0;
    const double number = std::stod(inWord, &end);
    // stod stops at the first character that doesn't fit, so 12px would pass as 12 without this.
    if (end != inWord.size()) throw std::invalid_argument(inWord);
    return number;
}

uint32_t Color(const std::string& inWord) {
    if (inWord.size() != 7 || inWord[0] != '#') throw std::runtime_error(inWord + " is no colour");
    return uint32_t(std::stoul(inWord.substr(1), nullptr, 16));
}

// A part of a drawing: the name of its colour, what it is, and its measures. A path's measures stand behind letters.
struct Stroke {
    // The colour is only a name until the stroke is drawn, so one shape can be drawn in several
    // sets of colours.
    std::string color, kind;
    std::vector<double> at;
    std::string letters; // of a path, one for each group of its measures
};
using Colors = std::map<std::string, uint32_t>;

using ImagePtr = std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)>;

// An image of an icon, which can be larger than its description.
class Canvas {
public:
    // Sides are rounded to the nearest pixel: 15 at a scale of 1.5 is 22.5 and becomes 23.
    Canvas(int inWidth, int inHeight, double inScale)
        : fScale(inScale), fImage(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, int(inWidth * inScale + 0.5),
                                                             int(inHeight * inScale + 0.5)),
                                  cairo_surface_destroy),
          fContext(cairo_create(fImage.get()), cairo_destroy) {}

    // Checks the stroke, sets colour and pen, lets the method for its kind lay out a path, and
    // then strokes or fills that path. The methods themselves put nothing on the image.
    void Draw(const Stroke& inStroke, const Colors& inColors) {
        const auto color = inColors.find(inStroke.color);
        if (color == inColors.end()) throw std::runtime_error("no colour is called " + inStroke.color);
        const uint32_t rgb = color->second;
        cairo_set_source_rgb(fContext.get(), (rgb >> 16) / 255.0, (rgb >> 8 & 0xFF) / 255.0, (rgb & 0xFF) / 255.0);
        const auto kind = kKinds.find(inStroke.kind);
        if (kind == kKinds.end())
            throw std::runtime_error("what is a " + inStroke.kind + "? A rect, disc, area, fill, line, arc or pen?");
        const auto& [minimum, maximum, isLine, draw] = kind->second;
        const size_t count = inStroke.at.size();
        // Must come before the pen is set, which reads the first measure; each kind of line
        // requires at least five.
        if (count < minimum || count > maximum) throw std::runtime_error("the measures don't suit a " + inStroke.kind);
        // A whole width stays whole and at least 1, so that the line is sharp: 1 at a scale of 1.5
        // remains 1. A broken width, such as 1.5, is meant to be soft and is scaled exactly by the
        // next line. Place reads fPen, so it is set before the path is laid out.
        fPen = isLine ? std::max(1.0, std::floor(inStroke.at[0] * fScale)) : 0;
        if (isLine && inStroke.at[0] != std::floor(inStroke.at[0])) fPen = inStroke.at[0] * fScale;
        (this->*draw)(inStroke);
        if (isLine) {
            cairo_set_line_width(fContext.get(), fPen);
            cairo_stroke(fContext.get());
        } else {
            cairo_fill(fContext.get());
        }
    }

    // The context goes first and the surface is flushed, so that the pixels are complete when they
    // are read. The image leaves the canvas, which can't draw after this.
    ImagePtr Finish() {
        fContext.reset();
        cairo_surface_flush(fImage.get());
        return std::move(fImage);
    }

private:
    struct Kind {
        size_t minimum, maximum; // measures
        bool isLine;             // the first one is its width
        void (Canvas::*draw)(const Stroke&);
    };
    static const std::map<std::string, Kind> kKinds;

    // Edges that lie on whole pixels in the description do so in every size.
    double Place(double inAt) const {
        const double at = inAt * fScale;
        // A line is centred on its path, so one of odd width has sharp edges only when the path
        // runs through the middle of pixels.
        const bool isOdd = std::fmod(fPen, 2) == 1;
        // Only whole and half measures are moved, and only for fills and pens of whole width;
        // other places are scaled exactly.
        const bool isSharp = std::fmod(inAt * 2, 1) == 0 && (!fPen || std::floor(fPen) == fPen);
        if (!isSharp || fScale == 1) return at;
        // At a scale of 1.5, a line one pixel wide at 2.5 comes to 3.75 and moves to 3.5, while
        // the edge of a fill at 3 comes to 4.5 and moves to 5.
        return isOdd ? std::floor(at) + 0.5 : std::floor(at + 0.5);
    }
    // In an empty path cairo takes this as a move, so the first point needs no special case.
    void LineTo(double inX, double inY) { cairo_line_to(fContext.get(), Place(inX), Place(inY)); }
    void Arc(double inX, double inY, double inRadius, double inFrom, double inTo) {
        constexpr double degree = std::numbers::pi / 180;
        // The centre and radius aren't moved to whole pixels. Angles are in degrees and grow
        // clockwise, as y goes downwards.
        cairo_arc(fContext.get(), inX * fScale, inY * fScale, inRadius * fScale, inFrom * degree, inTo * degree);
    }

    void Rect(const Stroke& inStroke) {
        const std::vector<double>& at = inStroke.at;
        // Both edges are placed and the width is their difference, so rectangles that touch in the
        // description touch in each size. At 1.5, one from 1 to 2 covers 2 to 3, and its neighbour
        // begins at 3.
        const double left = Place(at[0]), top = Place(at[1]);
        cairo_rectangle(fContext.get(), left, top, Place(at[0] + at[2]) - left, Place(at[1] + at[3]) - top);
    }
    void Disc(const Stroke& inStroke) { Arc(inStroke.at[0], inStroke.at[1], inStroke.at[2], 0, 360); }
    void Area(const Stroke& inStroke) { Points(inStroke, 0); }
    void Line(const Stroke& inStroke) {
        // Set for each line, because the context keeps the round ends and joins of a pen drawn
        // before.
        cairo_set_line_cap(fContext.get(), CAIRO_LINE_CAP_BUTT);
        cairo_set_line_join(fContext.get(), CAIRO_LINE_JOIN_MITER);
        Points(inStroke, 1);
    }
    // Begins behind the pen's width, if there is one. An area needn't repeat its first point, as
    // filling closes it.
    void Points(const Stroke& inStroke, size_t inFirst) {
        if ((inStroke.at.size() - inFirst) % 2) throw std::runtime_error("a point has two measures");
        for (size_t i = inFirst; i < inStroke.at.size(); i += 2) LineTo(inStroke.at[i], inStroke.at[i + 1]);
    }
    void Arc(const Stroke& inStroke) {
        cairo_set_line_cap(fContext.get(), CAIRO_LINE_CAP_BUTT);
        // Behind the width stand the centre, the radius and the two angles.
        Arc(inStroke.at[1], inStroke.at[2], inStroke.at[3], inStroke.at[4], inStroke.at[5]);
    }

    // M and a point begin a part, L goes on straight, C along a curve with two more points before it, Z back.
    void Path(const Stroke& inStroke, size_t inFirst) {
        cairo_t* context = fContext.get();
        // Letters and measures are kept apart, so each letter takes its share from the front: M 1
        // 1 L 5 1 L 5 5 Z has the letters MLLZ, which take 2, 2, 2 and 0 of the six measures.
        const double* at = &inStroke.at[0] + inFirst;
        const double* const end = &inStroke.at[0] + inStroke.at.size();
        for (const char letter : inStroke.letters) {
            const ptrdiff_t count = letter == 'C' ? 6 : letter == 'Z' ? 0 : 2;
            // Checked before the measures are read, so a short path can't run past their end.
            if (end - at < count) throw std::runtime_error("a path lacks measures");
            if (letter == 'M') cairo_move_to(context, Place(at[0]), Place(at[1]));
            if (letter == 'L') LineTo(at[0], at[1]);
            if (letter == 'C')
                cairo_curve_to(context, Place(at[0]), Place(at[1]), Place(at[2]), Place(at[3]), Place(at[4]),
                               Place(at[5]));
            if (letter == 'Z') cairo_close_path(context);
            at += count;
        }
        if (at != end) throw std::runtime_error("a path has measures without a letter");
    }
    void Fill(const Stroke& inStroke) { Path(inStroke, 0); }
    void Pen(const Stroke& inStroke) {
        cairo_set_line_cap(fContext.get(), CAIRO_LINE_CAP_ROUND);
        cairo_set_line_join(fContext.get(), CAIRO_LINE_JOIN_ROUND);
        Path(inStroke, 1);
    }

    double fScale;
    // Must stay before the context, which is made from it and has to be destroyed first.
    ImagePtr fImage;
    std::unique_ptr<cairo_t, void (*)(cairo_t*)> fContext;
    double fPen = 0; // the line's width in pixels; 0 for what is filled
};

// The limits include the pen's width: a line of five measures has a width and two points.
const std::map<std::string, Canvas::Kind> Canvas::kKinds = {
    {"rect", {4, 4, false, &Canvas::Rect}},   {"disc", {3, 3, false, &Canvas::Disc}},
    {"area", {4, 999, false, &Canvas::Area}}, {"fill", {4, 999, false, &Canvas::Fill}},
    {"line", {5, 999, true, &Canvas::Line}},  {"arc", {6, 6, true, &Canvas::Arc}},
    {"pen", {5, 999, true, &Canvas::Pen}},
};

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
        // Only the colour behind has to be weighted here. Half covered white, 0x80 with alpha
        // 0x80, over white gives 128 + 127 = 255, and a clear pixel takes the colour behind
        // unchanged.
        for (int shift = 0; shift < 24; shift += 8) // colours are multiplied with their alpha already
            flat |= std::min(255u, (pixel >> shift & 0xFF) + (ioIcon.behind >> shift & 0xFF) * (255 - alpha) / 255)
                    << shift;
        pixel = alpha << 24 | flat;
    }
    // Each round drops one more low bit of red, green and blue: 0xFFFFFF, 0xFEFEFE, 0xFCFCFC. It
    // ends at 0xC0C0C0 at the latest, which leaves no more than 64 colours.
    for (uint32_t mask = 0xFFFFFF;; mask = mask << 1 & 0xFEFEFE) {
        std::vector<uint32_t> colors;
        for (uint32_t pixel : ioIcon.pixels) colors.push_back(pixel & mask);
        std::sort(colors.begin(), colors.end());
        colors.erase(std::unique(colors.begin(), colors.end()), colors.end());
        // Encode writes a colour's index as one byte, so 256 is the limit.
        if (colors.size() > 256) continue;
        // Pixels lose the same bits as the table, or Encode would not find them in it. Their alpha
        // stays for the mask.
        for (uint32_t& pixel : ioIcon.pixels) pixel &= mask | 0xFF000000;
        return colors;
    }
}

std::string Encode(Icon inIcon) {
    std::string data;
    // Writes the low 16 bits with the high byte first.
    const auto word = [&](uint32_t value) { data += {char(value >> 8), char(value)}; };
    const auto bounds = [&] { word(0), word(0), word(uint32_t(inIcon.height)), word(uint32_t(inIcon.width)); };
    // Rows are filled up to an even number of bytes: 17 pixels need 4 bytes as bits and 18 as
    // indexes.
    const uint32_t width = uint32_t(inIcon.width), bitRow = (width + 15) / 16 * 2, pixelRow = (width + 1) / 2 * 2;
    // Has to come before the bits and indexes, as it changes the pixels they are made from.
    const std::vector<uint32_t> colors = Flatten(inIcon);

    data.append(4, 0);
    word(0x8000 | pixelRow), bounds();
    word(0), word(0), word(0), word(0); // version, packing
    word(72), word(0), word(72), word(0);
    word(0), word(8), word(1), word(8); // indexed, 8 bits a pixel
    data.append(12, 0);
    // Headers of the two bitmaps, in the order in which their bits follow: the mask, then the
    // picture in black and white.
    for (int bitmap = 0; bitmap < 2; bitmap++) data.append(4, 0), word(bitRow), bounds();
    data.append(4, 0);

    const auto bits = [&](auto inIsSet) {
        for (size_t start = 0; start < inIcon.pixels.size(); start += width) {
            std::string row(bitRow, 0);
            // The leftmost pixel is the highest bit, so pixel 10 is 0x20 in the second byte. Bits
            // beyond the width stay 0.
            for (size_t x = 0; x < width; x++)
                if (inIsSet(inIcon.pixels[start + x])) row[x / 8] |= char(0x80 >> x % 8);
            data += row;
        }
    };
    const auto isCovered = [](uint32_t pixel) { return pixel >> 24 >= 0x30; };
    bits(isCovered);
    bits([&](uint32_t pixel) { // dark ones
        // The weights of red, green and blue add up to 10, so white is 2550 and the limit about
        // half: a grey of 127 gives 1270 and is dark, one of 128 is not.
        return isCovered(pixel) && (pixel >> 16 & 0xFF) * 3 + (pixel >> 8 & 0xFF) * 6 + (pixel & 0xFF) < 1280;
    });

    data.append(6, 0);
    // The table tells its last index, not its size.
    word(uint32_t(colors.size() - 1));
    for (size_t i = 0; i < colors.size(); i++) {
        word(uint32_t(i));
        // Spreads 8 bits over 16, so that 0xFF becomes 0xFFFF and 0x80 becomes 0x8080.
        for (int shift : {16, 8, 0}) word((colors[i] >> shift & 0xFF) * 0x101);
    }
    for (size_t start = 0; start < inIcon.pixels.size(); start += width) {
        // The table is sorted, so a binary search gives the index. The alpha is masked away
        // because the table has none.
        for (size_t x = 0; x < width; x++)
            data += char(std::lower_bound(colors.begin(), colors.end(), inIcon.pixels[start + x] & 0xFFFFFF) -
                         colors.begin());
        data.append(pixelRow - width, 0);
    }
    return data;
}

// Takes a description line by line and draws an icon as soon as its line is read. Lines without
// indentation change settings, which hold for the icons after them, so colours and shapes must be
// described before the icon that uses them. Indented lines are strokes while a shape is open, and
// icons otherwise.
class Drawer {
public:
    void Read(const std::string& inLine) {
        const std::vector<std::string> words = Words(inLine);
        if (words.empty() || words[0][0] == '#') return;
        if (inLine[0] == ' ') return fShape ? ReadStroke(words) : DrawIcon(words);
        // A line that isn't indented ends the shape; only a shape line opens another.
        fShape = nullptr;
        if (words.size() < 2) throw std::runtime_error("what about " + words[0] + "?");
        if (words[0] == "number") {
            fNumber = int16_t(Number(words[1]));
        } else if (words[0] == "size" && words.size() == 3) {
            fWidth = int(Number(words[1]));
            fHeight = int(Number(words[2]));
            if (std::min(fWidth, fHeight) < 1 || std::max(fWidth, fHeight) > kLargest)
                throw std::runtime_error("icons have 1 to 256 pixels a side");
        } else if (words[0] == "soft") {
            fIsSoft = words[1] == "yes";
        } else if (words[0] == "large" && words.size() == 3) {
            fLargeWidth = int(Number(words[1]));
            fLargeNumber = int16_t(Number(words[2]));
        } else if (words[0] == "behind") {
            fBehind = Color(words[1]);
        } else if (words[0] == "colors") {
            // A name that is used again begins with no colours. Behind it they stand in pairs: in
            // colors warm red #FF0000, word 2 is the name and word 3 its value.
            Colors& colors = fColors[words[1]] = {};
            for (size_t i = 3; i < words.size(); i += 2) colors[words[i - 1]] = Color(words[i]);
        } else if (words[0] == "shape") {
            // The pointer stays valid while other shapes are added, as a map doesn't move its
            // elements. Clearing lets a later description replace an earlier one.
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
        Stroke stroke{inWords[0], inWords[1], {}, {}};
        for (size_t i = 2; i < inWords.size(); i++) {
            // A single capital is a path's letter and the rest must be numbers: ink pen 1 M 2 2 L
            // 5 5 gives the letters ML and the measures 1 2 2 5 5. The cast keeps isupper from
            // getting a negative value.
            const bool isLetter = inWords[i].size() == 1 && std::isupper(uint8_t(inWords[i][0]));
            isLetter ? stroke.letters.push_back(inWords[i][0]) : stroke.at.push_back(Number(inWords[i]));
        }
        fShape->push_back(std::move(stroke));
    }

    // NAME COLOURS SHAPE ...
    void DrawIcon(const std::vector<std::string>& inWords) {
        if (inWords.size() < 3) throw std::runtime_error("an icon has a name, colours and shapes");
        AddIcon(inWords, 1, fNumber++, "");
        // The width alone sets the scale, and the height follows: 24 for an icon of 16 is 1.5.
        // Both series of numbers go up by one with each icon.
        if (fLargeNumber) AddIcon(inWords, double(fLargeWidth) / fWidth, fLargeNumber++, "Large");
    }

    void AddIcon(const std::vector<std::string>& inWords, double inScale, int16_t inNumber, const char* inSuffix) {
        const ImagePtr image = DrawImage(inWords, inScale);
        const std::u16string name = platform::ToUTF16(fPrefix + inWords[0] + inSuffix);
        // Taken from the image, whose sides were rounded after scaling.
        const int width = cairo_image_surface_get_width(image.get());
        Icon icon{width, cairo_image_surface_get_height(image.get()), fBehind, {}};
        for (int y = 0; y < icon.height; y++) {
            // Cairo's rows can be longer than their pixels, so each one is found by the stride.
            // Icon holds them without gaps, as Encode expects.
            const auto* row = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(image.get()) +
                                                                y * cairo_image_surface_get_stride(image.get()));
            icon.pixels.insert(icon.pixels.end(), row, row + width);
        }
        resources.Put({kIconType, inNumber, 0, name, Encode(std::move(icon))});
        if (!fIsSoft) return;
        resources.Put({kSoftIconType, inNumber, 0, name, ToPNG(image.get())});
        // Drawn anew at twice the scale instead of being enlarged, so its edges are placed for
        // that size.
        resources.Put({kFineIconType, inNumber, 0, name, ToPNG(DrawImage(inWords, 2 * inScale).get())});
    }

    ImagePtr DrawImage(const std::vector<std::string>& inWords, double inScale) {
        Canvas canvas(fWidth, fHeight, inScale);
        for (size_t i = 2; i < inWords.size(); i++)
            for (const Stroke& stroke : Find(fShapes, inWords[i])) canvas.Draw(stroke, Find(fColors, inWords[1]));
        return canvas.Finish();
    }

    static std::string ToPNG(cairo_surface_t* inImage) {
        std::string data;
        // Cairo hands over the file in pieces and passes the string back as a bare pointer. The
        // lambda captures nothing, since it has to become a plain function pointer.
        const auto write = [](void* data, const unsigned char* bytes, unsigned int size) {
            static_cast<std::string*>(data)->append(reinterpret_cast<const char*>(bytes), size);
            return CAIRO_STATUS_SUCCESS;
        };
        cairo_surface_write_to_png_stream(inImage, write, &data);
        return data;
    }

    template <typename T>
    static const T& Find(const std::map<std::string, T>& inMap, const std::string& inName) {
        // Looked up without adding anything, so a misspelt name is reported and not drawn as an
        // empty shape.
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
    int16_t fLargeNumber = 0; // 0: there is no second size
    int fLargeWidth = 0;
    bool fIsSoft = false;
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
    // Counts lines for the message, and stays 0 when the description is empty or can't be opened,
    // which is treated as a failure below.
    int number = 0;
    try {
        for (std::string line; std::getline(description, line);) {
            number++;
            drawer.Read(line);
        }
        // Reached only when each line was understood, so a mistake in the description leaves the
        // old output in place.
        const std::string bytes = drawer.resources.Write();
        if (!number || platform::ReplaceFile(platform::FileRef(argv[2]), bytes.data(), bytes.size()))
            throw std::runtime_error("can't be read, or the icons can't be written");
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s:%d: %s\n", argv[1], number, error.what());
        return 1;
    }
}
