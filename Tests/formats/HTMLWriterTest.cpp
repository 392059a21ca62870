#include "formats/FormatDocuments.h"

#include "formats/html/xVergoExportHTML.h"
#include "formats/html/xVergoImportHTML.h"
#include "support/Folders.h"
#include "support/RunCommand.h"
#include "system/VFile.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextPictures.h"

#include <gmock/gmock.h>

using namespace oldpack;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using enum xVergoHTMLDialect;

static std::string SavePage(xVergoDocument& ioDocument, xVergoHTMLDialect inDialect, const VFile* inFile = nullptr) {
    return Save([&](VStream& stream) { return ExportHTML(ioDocument, stream, inFile, inDialect); });
}

static std::string BodyOf(const Styled& inText, xVergoHTMLDialect inDialect) {
    xVergoDocument document;
    inText.Fill(document);
    const std::string page = SavePage(document, inDialect);
    const size_t from = page.find("<body>\r\n") + 8;
    std::string body = page.substr(from, page.find("</body>") - from);
    std::erase(body, '\r');
    return body;
}

TEST(HTMLWriter, WritesPlainTags) {
    const struct {
        Styled text;
        std::string body;
    } cases[] = {
        {Styled(), "<p><font size=\"2\">&nbsp;</font></p>\n"},
        {Styled().Set(PROP_SIZE, 12) << u"a  b & <é😀>\r\rc", "<p>a &nbsp;b &amp; &lt;&#233;&#128512;&gt;</p>\n"
                                                              "<p>&nbsp;</p>\n<p>c</p>\n"},
        {(Styled().Set(PROP_SIZE, 12).Set(PROP_BOLD, 1) << u"a").Set(PROP_ITALIC, 1) << u"b", "<p><b>a<i>b</i></b></p>\n"},
    };
    for (const auto& [text, body] : cases) EXPECT_EQ(BodyOf(text, kPlain), body);
}
