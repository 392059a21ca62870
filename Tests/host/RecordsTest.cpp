// Tables of the host: as its programs write them, and as a plug-in reads them.
#include "BridgeFixture.h"

#include "Host/HostPictures.h"
#include "host/VEngineObject.h"
#include "host/VRecordStream.h"
#include "support/Folders.h"
#include "support/RunCommand.h"

#include <csignal>
#include <filesystem>
#include <linux/magic.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <sys/vfs.h>

using namespace oldpack;
using testing::ElementsAre;

namespace {

// The tests rely on what the constructor leaves behind: table 1 holds eleven fields and three
// records, in the order Grete, Ada, Émilie. The record added last is the current one, so a write
// with no step to a record before it goes to record 3.
class RecordsTest : public BridgeTest {
protected:
    // The second and third record leave out most fields on purpose, and no record sets Face. Tests
    // of unset values depend on these gaps, and searches depend on the ages 41, 36 and 42.
    RecordsTest() {
        Run(R"(
            people = host.table("People", {"Full name alpha", "Notes text", "Code char", "Height real", "Age smallint",
                                           "Number integer", "Born date", "Up time", "Member boolean", "Face picture",
                                           "Letter blob"})
            people:add{["Full name"] = "Grete", Notes = "größer", Code = "abc", Height = 1.75, Age = 41,
                       Number = 70000, Born = {day=23, month=3, year=1882}, Up = {hour=7, minute=5, second=0},
                       Member = true, Letter = {blob = "a\0b"}}
            people:add{["Full name"] = "Ada", Age = 36}
            people:add{["Full name"] = "Émilie", Age = 42}
        )");
    }

    // Reads from the current record of table 1, so its answer changes with each step to a record
    // and each new selection. "none" means that there is no value at all, which differs from a
    // value whose text is empty.
    std::string ValueOf(int32_t inField) {
        const auto value = engine.GetFieldValue(1, inField);
        return value ? TextOf(*value) : "none";
    }
};

// The numbers follow the order of the columns in the constructor's table, counted from 1. A column
// inserted there needs its entry at the same place here, or the tests after it read the wrong
// field.
enum Field { kName = 1, kNotes, kCode, kHeight, kAge, kNumber, kBorn, kUp, kMember, kFace, kLetter };

} // namespace

TEST_F(RecordsTest, Structure) {
    Run("host.table('Empty', {'Nothing text'})");
    EXPECT_EQ(engine.GetTableCount(), 2);
    EXPECT_EQ(engine.GetFieldCount(1), 11);
    EXPECT_EQ(engine.GetFieldCount(3), 0);
    // Indexed by field number. The first and last entry are for 0 and 12, just outside the eleven
    // fields, and both must give -1. A table that doesn't exist, like 3 above, has 0 fields
    // instead.
    const int32_t types[] = {-1, 0, 2, 24, 1, 8, 9, 4, 11, 6, 3, 30, -1};
    for (int32_t field = 0; field <= 12; field++) EXPECT_EQ(engine.GetFieldType(1, field), types[field]) << field;

    // The label starts with a text of its own so that the failing call for field 99 is seen to
    // empty it and not merely to leave it alone.
    VStr<255> label(u"old");
    EXPECT_TRUE(engine.GetFieldLabel(label, 1, kName));
    EXPECT_EQ(label.ToUTF8(), "[People]Full name");
    EXPECT_FALSE(engine.GetFieldLabel(label, 1, 99));
    EXPECT_TRUE(label.IsEmpty());

    // Upper and lower case don't matter, a field may stand without its table, and a table alone
    // gives field 0. A field that the named table lacks is not looked for elsewhere: Age exists in
    // table 1, yet [Empty]Age gives 0, 0.
    const struct {
        const char16_t* name;
        int16_t table, field;
    } names[] = {{u"[people]full name", 1, kName},
                 {u"[Empty]Nothing", 2, 1},
                 {u"Nothing", 2, 1},
                 {u"[Empty]", 2, 0},
                 {u"[Empty]Age", 0, 0},
                 {u"[People", 0, 0}};
    for (const auto& [name, table, field] : names) {
        // Both start as 7, a number that no case expects, so a failed search has to set them to 0
        // itself.
        int16_t foundTable = 7, foundField = 7;
        EXPECT_EQ(engine.FindFieldByName(VText(name), foundTable, foundField), table != 0);
        EXPECT_EQ(std::pair(foundTable, foundField), std::pair(table, field));
    }
    EXPECT_EQ(Show("{people.number, people.fields.Letter}"), "{1, 11}");
}

TEST_F(RecordsTest, ValuesOfEveryType) {
    EXPECT_TRUE(engine.GoToRecord(1, 1, false));
    const std::pair<Field, const char*> values[] = {{kName, "Grete"},      {kNotes, "größer"}, {kCode, "abc"},
                                                    {kHeight, "1.75"},     {kAge, "41"},       {kNumber, "70000"},
                                                    {kBorn, "03/23/1882"}, {kUp, "07:05:00"},  {kFace, "none"}};
    // The stream shows the number of the field that failed, since the texts alone don't tell which
    // one it was.
    for (const auto& [field, text] : values) EXPECT_EQ(ValueOf(field), text) << field;
    EXPECT_TRUE(engine.GetFieldValue(1, kMember)->GetBoolean());
    // The program gets dates, times and bytes as tables, with the keys shown in alphabetical
    // order. Face is missing since it was never set, and the zero byte within Letter must not end
    // the value early.
    EXPECT_EQ(Show("people:read()"),
              "{Age=41, Born={day=23, month=3, year=1882}, Code=\"abc\", Full name=\"Grete\", Height=1.75, "
              "Letter={blob=\"a\\0b\"}, Member=true, Notes=\"größer\", Number=70000, Up={hour=7, minute=5, second=0}}");

    EXPECT_TRUE(engine.GoToRecord(1, 2, false));
    // Three unset fields together give a single "none", so just one of them has no value, while
    // the other two answer with an empty text.
    EXPECT_EQ(ValueOf(kNotes) + ValueOf(kBorn) + ValueOf(kLetter), "none");
    // A large number put into a text field must keep all its digits and not turn into one with an
    // exponent, and a whole number in a real field shows no decimals.
    Run("people:write{Notes = 4006381333931, Height = 2}");
    EXPECT_EQ(ValueOf(kNotes) + ' ' + ValueOf(kHeight), "4006381333931 2");
}

TEST_F(RecordsTest, DatesCountOnAndNoDateStaysNone) {
    // The dates are Lua expressions. Days and months outside their range count on: March 39 is 31
    // days and 8 more, so April 8, and day 0 is the last one of the month before. From January 1,
    // day -2 goes back to December 29. Year 79 stays in the first century. A date in year 0, or
    // with both day and month given as 0, becomes none, shown as an empty text.
    const std::pair<std::string, std::string> dates[] = {
        {"{day=25+14, month=3, year=2026}", "04/08/2026"},
        {"{day=0, month=3, year=2028}", "02/29/2028"},
        {"{day=1, month=13, year=2026}", "01/01/2027"},
        {"{day=-2, month=1, year=2026}", "12/29/2025"},
        {"{day=24, month=8, year=79}", "08/24/0079"},
        {"{day=14, month=0, year=0}", ""},
        {"{day=1, month=0+1, year=0}", ""},
        {"{day=0, month=0, year=0+18}", ""},
    };
    const auto show = [&] { return TextOf(*engine.GetVariableValue(VStr<15>("x"))); };
    for (const auto& [date, text] : dates) {
        // The field is written from the variable and not from the expression, so the date passes
        // through the engine's variable first and both places can be compared with the same text.
        Run("variables.x = " + date + " people:write{Born = variables.x}");
        EXPECT_EQ(show(), text) << date;
        EXPECT_EQ(ValueOf(kBorn), text) << date;
    }
    // Without a day and a month the year is kept beside zeros. It is neither counted on to a real
    // day nor turned into no date.
    Run("variables.x = {year=2026}");
    EXPECT_EQ(show(), "00/00/2026");
}

TEST_F(RecordsTest, SelectionsAndTheirDialogs) {
    EXPECT_EQ(engine.GetRecordCount(1), 3);
    // The question marks take the arguments in their order. Of the ages 41, 36 and 42 just 41 lies
    // between 40 and 42, and the selection makes its first record the current one.
    EXPECT_EQ(Show("people:select('Age > ? and Age < ?', 40, 42)"), "1");
    EXPECT_EQ(ValueOf(kName), "Grete");
    // With true as the last argument the number counts within the selection, from 1. The table has
    // a record 2, but the selection holds one record, so both 2 and 0 are refused.
    EXPECT_FALSE(engine.GoToRecord(1, 2, true));
    EXPECT_FALSE(engine.GoToRecord(1, 0, true));

    engine.QueryDialog(1); // nobody answers
    EXPECT_EQ(engine.GetRecordCount(1), 1);
    Run(R"(host.answer(function(dialog)
        host.table("Made by " .. dialog.form, {"Nothing text"}) -- a dialog lets programs run
        if dialog.form == "Query" then dialog.condition = "Age > 40" else dialog.order = "Age DESC" end
    end))");
    // The condition replaces the selection of one record: 41 and 42 are above 40, which gives two.
    // Sorting then puts 42 first. The tables that the answering function makes meanwhile must
    // disturb neither.
    engine.QueryDialog(1);
    engine.SortDialog(1);
    EXPECT_EQ(engine.GetRecordCount(1), 2);
    EXPECT_EQ(ValueOf(kName), "Émilie");
    // Second in the sorted selection is Grete, whereas record 2 of the table is Ada. This tells
    // the two ways of counting apart.
    EXPECT_TRUE(engine.GoToRecord(1, 2, true));
    EXPECT_EQ(ValueOf(kName), "Grete");

    // An empty selection leaves no current record, so even a field that is set in all records has
    // no value.
    EXPECT_EQ(Show("people:select('Age = 0')"), "0");
    EXPECT_EQ(ValueOf(kName), "none");

    // What the database can't use is told, and stays to be mended.
    Run(R"(
        people:select()
        told = 0
        host.answer(function(dialog)
            if dialog.form == "Alert" then told = told + 1 return end
            local object, button = "condition", "butFind"
            if dialog.form == "Sort" then object, button = "order", "butSort" end
            dialog[object] = "no SQL"
            dialog:click(button)
            assert(dialog[object] == "no SQL")
            dialog[object] = dialog.form == "Query" and "Age = 36" or "Age DESC"
        end)
    )");
    // The function first enters something unusable and clicks, which brings up an alert, handled
    // by the same function. It checks that the entry is still there, then puts in a good one. One
    // alert for each of the two dialogs makes told 2.
    engine.SortDialog(1);
    EXPECT_EQ(ValueOf(kName), "Émilie");
    engine.QueryDialog(1);
    EXPECT_EQ(ValueOf(kName), "Ada");
    EXPECT_EQ(Show("told"), "2");
    // SQLite may take a name in double quotes that fits no column as a text, and a text is greater
    // than a number, so "Agee" > 40 would select all records. A semicolon would end the statement
    // early. Both have to raise an error instead.
    for (const char* condition : {"Age > 40; DESC", "\"Agee\" > 40"}) // these would be something else, or all
        EXPECT_EQ(Show("pcall(people.select, people, '" + std::string(condition) + "')"), "false") << condition;
}

TEST_F(RecordsTest, FindsWhatIsTypedAsTheFieldsType) {
    // The alert's text is kept in told. Once it is set, the function answers the dialog with false
    // instead of typing the same value again, which would bring up the same alert.
    Run(R"(
        people:add{["Full name"] = "Łucja 100%", Age = 9, Height = 1.6, Born = {day=3, month=2, year=1972},
                   Up = {hour=14, minute=0, second=0}, Notes = "İstanbul, Irmak"}
        host.answer(function(dialog)
            if dialog.form == "Alert" then told = dialog.text return end
            if told then return false end
            dialog.field, dialog.comparison, dialog.value = field, comparison, value
            dialog:click("butFind")
        end)
    )");
    // Values are compared by the field's type: 9 is below 10.5 as a number but not as a text.
    // Dates are read with the month first, and 02/30/1972 is refused since there is no such day.
    // 1:59 PM is 13:59, just before 14:00. The percent sign and the quote are plain characters,
    // not a pattern or the end of a text. Case is ignored beyond ASCII too, with İ and ı matching
    // i and I.
    const struct {
        const char *field, *comparison, *value, *found;
    } cases[] = {
        {"Born", "is above", "02/02/1972", "Łucja 100%"},
        {"Born", "is", "2/3/72", "Łucja 100%"},
        {"Born", "is below", "02/02/1972", "Grete"},
        {"Born", "is", "1972-02-03", "Łucja 100%"},
        {"Born", "contains", "02/03/1972", "Łucja 100%"},
        {"Born", "contains", "1972", "Łucja 100%"},
        {"Age", "is below", " 10.5", "Łucja 100%"},
        {"Born", "is above", "02/30/1972", "\"Born takes a value of the type date\""},
        {"Up", "is above", "1:59 PM", "Łucja 100%"},
        {"Age", "is above", "41", "Émilie"},
        {"Age", "is", "old", "\"Age takes a value of the type smallint\""},
        {"Height", "is below", "1,75", "Łucja 100%"},
        {"Full name", "contains", "łUC", "Łucja 100%"},
        {"Full name", "contains", "%", "Łucja 100%"},
        {"Full name", "begins with", "é", "Émilie"},
        {"Notes", "contains", "istanbul, ırmak", "Łucja 100%"},
        {"Full name", "is", "Ada' or 'a", "none"},
    };
    for (const auto& [field, comparison, value, found] : cases) {
        // Each case starts from all records and without an alert. The long brackets let a value
        // such as Ada' or 'a reach Lua without escaping.
        Run("people:select() told = nil field, comparison, value = [[" + std::string(field) + "]], [[" + comparison +
            "]], [[" + value + "]]");
        engine.QueryDialog(1);
        // An alert goes before the record found. Show puts quotes around a text, which is why the
        // expected alerts carry them and the names don't.
        EXPECT_EQ(Show("told") == "nil" ? ValueOf(kName) : Show("told"), found) << field << ' ' << value;
    }
}

TEST_F(RecordsTest, FindRecordsChoosesWhomPeopleMean) {
    // This becomes table 2, after People. The three records differ in a set value, an empty or
    // false one, and none at all, so that the cases can tell a null from a zero or an empty text.
    Run(R"(
        customers = host.table("Customers", {"Name alpha", "City text", "Paid boolean", "Owed real", "Since date"})
        customers:add{Name = "Ada", City = "London", Paid = true, Owed = 1500, Since = {day=5, month=3, year=2026}}
        customers:add{Name = "Bo", City = "", Paid = false, Owed = 1.5}
        customers:add{Name = "Cy"} -- the others have never been set
        host.answer(function(dialog)
            dialog.field, dialog.comparison, dialog.value = field, comparison, value
            dialog:click("butFind")
        end)
    )");
    // Unset values count as false, 0 or empty: "is not" finds them, where a plain SQL comparison
    // would skip nulls. "is below" does not take an unset date for an early one, so Since finds
    // Ada alone. A comma before three digits groups thousands: 1,000 must not be read as 1, or Bo
    // with 1.5 would be found as well. 1.500 remains one and a half.
    const struct {
        const char *field, *comparison, *value, *found;
    } cases[] = {
        {"Paid", "is", "1", "Ada"},
        {"Paid", "is not", "1", "Bo Cy"},
        {"Paid", "is", "0", "Bo Cy"},
        {"City", "is not", "London", "Bo Cy"},
        {"City", "is", "", "Bo Cy"},
        {"City", "is not", "", "Ada"},
        {"City", "contains", "on", "Ada"},
        {"Owed", "is above", "1,000", "Ada"},
        {"Owed", "is", "1,500.00", "Ada"},
        {"Owed", "is", "1.5", "Bo"},
        {"Owed", "is not", "1.500", "Ada Cy"},
        {"Owed", "is", "0", "Cy"},
        {"Owed", "is", "", "Cy"},
        {"Since", "is not", "03/05/2026", "Bo Cy"},
        {"Since", "is below", "12/31/2026", "Ada"},
        {"Since", "is", "", "Bo Cy"},
    };
    for (const auto& [field, comparison, value, found] : cases) {
        Run("customers:select() field, comparison, value = [[" + std::string(field) + "]], [[" + comparison + "]], [[" +
            value + "]]");
        engine.QueryDialog(2);
        // The names are read by their place in the selection and joined, so a record too many, one
        // missing or a changed order all show in one text.
        Run("names = {} for i = 1, " + std::to_string(engine.GetRecordCount(2)) +
            " do names[i] = customers:read(i).Name end");
        EXPECT_EQ(Show("table.concat(names, ' ')"), '"' + std::string(found) + '"')
            << field << ' ' << comparison << value;
    }
}

TEST_F(RecordsTest, SortRecordsFollowsTheAlphabet) {
    // The new records have no age while the first three have one, so "Age is null" later picks
    // exactly these five.
    Run(R"(
        for _, name in ipairs{"Zoe", "Émilie", "Berta", "ada", "Ärzte"} do people:add{["Full name"] = name} end
        host.answer(function(dialog) dialog.order = order dialog:click("butSort") end)
    )");
    // By their bytes, ada, Ärzte and Émilie would all come after Zoe. The last order counts for
    // each record how many names are smaller, which gives the right sequence just when comparisons
    // within SQL follow the alphabet as well, not the sorting alone.
    for (const char* order : {"Full name", "People.[Full name]",
                              "(SELECT count(*) FROM People AS other WHERE People.[Full name] > other.[Full name])"}) {
        Run("people:select('Age is null') order = '" + std::string(order) + "'");
        engine.SortDialog(1);
        Run("names = {} for i = 1, 5 do names[i] = people:read(i)['Full name'] end");
        EXPECT_EQ(Show("table.concat(names, ' ')"), "\"ada Ärzte Berta Émilie Zoe\"") << order;
    }
}

TEST_F(RecordsTest, FieldsOfBytesTakeThoseOfATextAsTheyAre) {
    // The bytes are no valid UTF-8: there is a lone 0xff, a sequence broken off by a bracket and a
    // stray 0x80, with a zero between them. Converting them as text would change or shorten them.
    // Comparing in the selection shows that both fields stored them unchanged.
    Run(R"(
        bytes = "\xff\x00\xc3(\x80 \u{e9}"
        people:write{Letter = bytes, face = bytes}
        record = people:read()
        assert(record.Letter.blob == bytes)
        people:select("Letter = ? and Face = ?", {blob = bytes}, {blob = bytes})
    )");
    EXPECT_EQ(ValueOf(kName), "Émilie");
}

TEST_F(RecordsTest, AreReturnedTo) {
    engine.GoToRecord(1, 2, false);
    EXPECT_TRUE(engine.KeepRecord(1));
    engine.GoToRecord(1, 3, false);
    EXPECT_TRUE(engine.ReturnToRecord(1));
    EXPECT_EQ(ValueOf(kName), "Ada");
    // Returning uses up what was kept, so a second return has nowhere to go.
    EXPECT_FALSE(engine.ReturnToRecord(1));
    EXPECT_FALSE(engine.KeepRecord(99));
}

// ---- Whole documents in a field ----

static std::vector<uint8_t> ReadAll(VStream& ioStream) {
    // One byte more than the stream holds is asked for. That makes the read run into the end, and
    // the count that comes back is the real length, to which the buffer is cut.
    std::vector<uint8_t> bytes(ioStream.DoGetSize() + 1);
    uint32_t count = uint32_t(bytes.size());
    EXPECT_EQ(ioStream.GetData(bytes.data(), count), VE_STREAM_EOF);
    bytes.resize(count);
    return bytes;
}

TEST_F(RecordsTest, DataOfAnyLengthComeBackFromBothKindsOfField) {
    std::vector<uint8_t> data(100000);
    // The pattern doesn't simply repeat every 256 bytes, so blocks that are swapped, lost or
    // written twice are noticed when the data are compared.
    for (size_t i = 0; i < data.size(); i++) data[i] = uint8_t(i * i >> 7);
    for (const Field field : {kLetter, kFace}) {
        VRecordStream stream(1, field);
        // A picture field needs a picture that the data can be attached to. After the loop the
        // field must still give an image value.
        if (field == kFace) stream.SetAttachedPicture(engine.NewHostPicture("shown", 5));
        ASSERT_EQ(stream.DoOpenWriting(), VE_OK);
        EXPECT_EQ(stream.DoOpenWriting(), VE_IN_USE);
        stream.PutData(data.data(), 50000);
        stream.PutData(data.data() + 50000, 50000);
        EXPECT_EQ(stream.DoCloseWriting(true), VE_OK);
        ASSERT_EQ(stream.DoOpenReading(), VE_OK);
        EXPECT_EQ(ReadAll(stream), data);
        // The stream is open for reading now, so there is no writing to close.
        EXPECT_EQ(stream.DoCloseWriting(true), 205);
        EXPECT_EQ(stream.PutData("x", 1), VE_STREAM_EOF);
        // Reading up to the end left its error on the stream, and PutData reported that one.
        // Setting the position clears it, and the same call now gives the error for writing to a
        // stream opened for reading.
        stream.DoSetPos(0);
        EXPECT_EQ(stream.PutData("x", 1), 205);
    }
    // The picture still is what it was to everybody else.
    const auto picture = engine.GetFieldValue(1, kFace);
    EXPECT_EQ(picture->GetValueKind(), kImageValue);
    Run("letter = people:read().Letter.blob");
    EXPECT_EQ(Show("#letter"), "100000");
}

TEST_F(RecordsTest, WhatWasNotClosedOrMetAnErrorLeavesTheFieldAlone) {
    engine.GoToRecord(1, 1, false);
    {
        // This stream goes out of scope without DoCloseWriting, so what was put into it must not
        // reach the field.
        VRecordStream stream(1, kLetter);
        stream.DoOpenWriting();
        stream.PutCString("half");
    }
    {
        VRecordStream stream(1, kLetter);
        stream.DoOpenWriting();
        stream.PutCString("half");
        // The impossible position leaves an error on the stream. Closing then returns that error
        // and stores nothing, even though it was asked to keep the data.
        stream.DoSetPos(-1);
        EXPECT_EQ(stream.DoCloseWriting(true), VE_STREAM_EOF);
    }
    EXPECT_EQ(Show("people:read().Letter"), "{blob=\"a\\0b\"}");

    // Face is unset in this record. Notes does have a value, but as a text field it can't be read
    // as a stream either.
    for (const Field field : {kFace, kNotes}) EXPECT_EQ(VRecordStream(1, field).DoOpenReading(), VE_NOT_FOUND);
    // Opening succeeds even for a text field and for a table that doesn't exist. The failure shows
    // when the data are to be stored, so callers have to look at the result of closing.
    for (const auto& [table, field] : {std::pair(1, kNotes), std::pair(2, kName)}) {
        VRecordStream stream(int16_t(table), field);
        EXPECT_EQ(stream.DoOpenWriting(), VE_OK);
        EXPECT_EQ(stream.DoCloseWriting(true), VE_CLOSE_FAILED);
    }
}

// ---- References ----

static std::vector<uint8_t> Save(const VEngineObject& inObject) {
    VBlockID block = 0;
    inObject.SaveToHandle(block);
    std::vector<uint8_t> bytes(gMemory->GetHandleSize(block));
    // The lock is a temporary that lasts until the end of this statement, so the block is unlocked
    // again before it is disposed of. SaveToHandle leaves the handle to its caller.
    VMemoryMgr::CopyBlock(VBlockLock(block).Data(), bytes.data(), int64_t(bytes.size()));
    gMemory->DisposeHandle(block);
    return bytes;
}

TEST_F(RecordsTest, ReferencesShowValuesInTheirFormat) {
    engine.GoToRecord(1, 1, false);
    // A format for booleans has the text for true before the semicolon. 1.75 with one decimal
    // rounds to 1.8, and in #-#-# each sign takes one character of abc. The numbers choose a
    // format for dates, or for times in the case of kUp.
    const struct {
        Field field;
        const char16_t* format;
        int32_t number;
        const char* text;
    } cases[] = {{kMember, u"yes;no", 0, "yes"},
                 {kMember, u"yes", 0, "yes"},
                 {kHeight, u"0.0", 0, "1.8"},
                 {kNumber, u"###,###", 0, "70,000"},
                 {kNotes, u"", 0, "größer"},
                 {kCode, u"#-#-#", 0, "a-b-c"},
                 {kBorn, u"", 3, "Thursday, March 23, 1882"},
                 {kUp, u"", 5, "7:05 AM"}};
    for (const auto& [field, format, number, text] : cases) {
        VEngineObject object(1, field, true);
        object.SetFormatString(VText(format));
        (field == kUp ? object.SetFormatNumber2(number) : object.SetFormatNumber(number));
        // The value is asked of an object loaded from the saved bytes, so a format that gets lost
        // in storing would show here.
        const VEngineObject loaded(Save(object));
        EXPECT_EQ(TextOf(*loaded.GetValue()), text);
    }
    Run("people:write{Member = false}");
    // A format without a second part has no text for false, so the result is empty.
    VEngineObject member(1, kMember, false);
    member.SetFormatString(VText(u"yes"));
    EXPECT_EQ(TextOf(*member.GetValue()), "");

    Run("variables.total = 7");
    const VEngineObject variable(Save(VEngineObject(VText(u"total"))));
    EXPECT_EQ(variable.GetName().ToUTF8(), "total");
    EXPECT_EQ(TextOf(*variable.GetValue()), "7");
    EXPECT_EQ(VEngineObject(1, kName, false).GetName().ToUTF8(), "[People]Full name");
}

TEST_F(RecordsTest, StoredFormsOfEveryAge) {
    VEngineObject object(1, kNumber, false);
    object.SetFormatNumber(2);
    object.SetFormatNumber2(3);
    // The tag is followed by table and field in two bytes each with the high byte first, one byte
    // for each format number, and eight zero bytes: 18 in all. Documents already stored depend on
    // this layout.
    EXPECT_THAT(Save(object), ElementsAre('5', 'O', 'B', 'J', 0, 1, 0, kNumber, 2, 3, 0, 0, 0, 0, 0, 0, 0, 0));

    // The form with a 4 has a single format number: 203 becomes time format 3, 150 becomes date
    // format 50, and 99 gives neither. A reversed tag means that the numbers have their low byte
    // first. A name longer than the data is dropped while the format numbers stay. Data that end
    // too early, or with an unknown tag, leave everything 0. The length 17 is that of
    // "[People]Full name".
    const struct {
        const char* python;
        int32_t date, time, name; // name: the length
    } cases[] = {
        {"pack('>4shhhii', b'4OBJ', 1, 1, 203, 0, 0)", 0, 3, 17},
        {"pack('<4shhhii', b'JBO4', 1, 1, 150, 0, 0)", 50, 0, 17},
        {"pack('>4shhhii', b'4OBJ', 1, 1, 99, 0, 0)", 0, 0, 17},
        {"pack('<4shhbbii5s', b'JBO5', 0, 7, 1, 2, 0, 5, b'total')", 1, 2, 5},
        {"pack('>4shhbbii5s', b'5OBJ', 0, 7, 1, 2, 0, 6, b'total')", 1, 2, 0}, // claims more than there is
        {"pack('>4shhbbi', b'5OBJ', 1, 1, 1, 2, 0)", 0, 0, 0},                 // ends too early
        {"pack('>4shhbbii', b'6OBJ', 1, 1, 1, 2, 0, 0)", 0, 0, 0},
    };
    for (const auto& [python, date, time, name] : cases) {
        SCOPED_TRACE(python);
        std::vector<uint8_t> bytes;
        // Python prints the packed bytes as decimal numbers separated by spaces, so zero bytes get
        // through the text output unharmed.
        auto numbers = RunPython(std::string("from struct import pack\nprint(*") + python + ")");
        for (int32_t number; numbers >> number;) bytes.push_back(uint8_t(number));
        const VEngineObject read(bytes);
        EXPECT_EQ(read.GetFormatNumber(), date);
        EXPECT_EQ(read.GetFormatNumber2(), time);
        EXPECT_EQ(read.GetName().GetLength(), name);
    }
}

// A host whose users see other numbers than documents keep.
TEST_F(RecordsTest, NumbersAreTranslated) {
    host::Services& services = host.GetServices();
    // Setting param1 to 1 tells that this host translates. The two other services must undo each
    // other, or a number would not lead back to its field.
    services.Offer(kQoTranslatesNumbers, [](QoCallExBlock& block) { block.param1 = 1; });
    services.Offer(kQoTranslateNumbersIn, [](QoCallExBlock& block) { block.field = int16_t(block.field + 100); });
    services.Offer(kQoTranslateNumbersOut, [](QoCallExBlock& block) { block.field = int16_t(block.field - 100); });
    const VEngineObject object(1, kAge, true);
    int16_t table, field;
    object.GetFieldNumbers(table, field);
    // Age is field 5, so 105 is given out. The name has to come from 105 - 100 = 5, as the table
    // has no field 105.
    EXPECT_EQ(field, 100 + kAge);
    EXPECT_EQ(object.GetName().ToUTF8(), "[People]Age");
}

TEST(DatabaseFile, KeepsRecords) {
    const TemporaryFolder folder;
    const std::string path = folder.Path("data.db");
    host::Setup setup;
    setup.database = path;
    // The host is a temporary and ends with this statement, so the next one has to find the record
    // in the file. The quotes belong to the table's name and have to be escaped in SQL.
    host::StandInHost(setup).GetLanguage().Run("host.table('\"Odd\"', {'A name text'}):add{['A name'] = 'x'}");

    host::StandInHost host(setup);
    EXPECT_EQ(host.GetLanguage().Evaluate("host.table('\"Odd\"'):read()['A name']"), "x");
    {
        // A disk that takes no more: the program hears of it, and the old value stays.
        rlimit usual;
        getrlimit(RLIMIT_FSIZE, &usual);
        // Going beyond the size limit raises SIGXFSZ, which would end the whole test program. When
        // it is ignored, the write fails with an error that the database can report.
        const auto usualSignal = std::signal(SIGXFSZ, SIG_IGN);
        // Files may grow to 65536 bytes, while the text has 400000. The hard limit stays as it
        // was, since an ordinary process could not raise it again.
        const rlimit full{1 << 16, usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        host.GetLanguage().Run(R"(
            odd = host.table('"Odd"')
            long = {["A name"] = string.rep("long", 100000)}
            written, added = pcall(odd.write, odd, long), pcall(odd.add, odd, long)
        )");
        // Limit and signal apply to the whole process, so both are put back before anything else
        // is written.
        setrlimit(RLIMIT_FSIZE, &usual);
        std::signal(SIGXFSZ, usualSignal);
        EXPECT_EQ(host.GetLanguage().Evaluate("tostring(written) .. tostring(added) .. odd:read()['A name']"),
                  "falsefalsex");
    }

    // Another program deletes the record: nothing can be written into it.
    RunPython("import sqlite3\nwith sqlite3.connect('" + path + "') as odd: odd.execute('DELETE FROM [\"Odd\"]')");
    host.GetLanguage().Run("odd = host.table('\"Odd\"') assert(not pcall(odd.write, odd, {['A name'] = 'y'}))");
}

// What other programs do to it.
static void Change(const std::string& database, const std::string& sql) {
    // The script runs in a process of its own, like a real other program. The triple quotes allow
    // single ones within the SQL, but it must not end with one.
    RunPython("import sqlite3\nsqlite3.connect('" + database + "').executescript('''" + sql + "''')");
}

// Letters go on in their own records, whoever has made the table and tidies the file up.
TEST(DatabaseFile, KeepsTheNumbersOfRecords) {
    const TemporaryFolder folder;
    host::Setup setup;
    setup.database = folder.Path("data.db");
    // The rounds share one file. The table is first made by the host, then twice by another
    // program that declares no integer key, the last time with the old table still there under
    // another name.
    for (const char* before : {"", "DROP TABLE People; CREATE TABLE People (Name text)",
                               "ALTER TABLE People RENAME TO Old; CREATE TABLE People (Name text)"}) {
        Change(setup.database, before);
        host::StandInHost host(setup);
        host.GetLanguage().Run(R"(
            people = host.table("People", {"Name text"})
            for _, name in ipairs{"Ada", "Grete", "Lise"} do people:add{Name = name} end
            people:read(2)
        )");
        // VACUUM may renumber the rows of a table without an integer primary key. With the first
        // record gone, Grete could move from 2 to 1 and Lise to 2, and the program would go on in
        // the wrong letter.
        Change(setup.database, "DELETE FROM People WHERE Name = 'Ada'; VACUUM");
        EXPECT_EQ(host.GetLanguage().Evaluate("people:read().Name"), "Grete") << before;
    }
}

// The number of a table, and its fields by theirs.
static std::string ShowNumbers(host::StandInHost& host, const std::string& table) {
    // Numbers that no field has any more are filled with "-", both to show the gap and because
    // table.concat fails on a missing entry.
    host.GetLanguage().Run("shown = host.table('" + table + R"(')
        fields, last = {}, 0
        for name, number in pairs(shown.fields) do fields[number], last = name, math.max(last, number) end
        for number = 1, last do fields[number] = fields[number] or "-" end
    )");
    return host.GetLanguage().Evaluate("shown.number .. ' ' .. table.concat(fields, ' ')");
}

TEST(DatabaseFile, KeepsTheNumbersOfTablesAndFields) {
    const std::string people = "CREATE TABLE People (Name text, Fax text, City text);";
    // Fax starts as 2 and City as 3. A renamed field keeps its number if that is the one change
    // that explains it; with another field dropped at the same time it counts as new and gets 4.
    // Numbers of dropped fields and tables are not given to others, so Aaa becomes 3 after Orders
    // was 2. What comes back under its old name, in whatever case, gets its old number again.
    const struct {
        std::vector<std::string> changes; // with a start after each
        const char *table, *numbers;
    } cases[] = {
        {{"ALTER TABLE People RENAME Fax TO Telefax; ALTER TABLE People ADD Phone text"},
         "People",
         "1 Name Telefax City Phone"},
        {{"ALTER TABLE People DROP Fax; ALTER TABLE People ADD Phone text"}, "People", "1 Name - City Phone"},
        {{"ALTER TABLE People DROP Fax; ALTER TABLE People RENAME City TO Town"}, "People", "1 Name - - Town"},
        {{"ALTER TABLE People DROP City", "ALTER TABLE People ADD Town text"}, "People", "1 Name Fax - Town"},
        {{"DROP TABLE People; CREATE TABLE People (Name text, Street text, CITY blob, Fax text)"},
         "People",
         "1 Name Fax CITY Street"},
        {{"ALTER TABLE People RENAME TO Old;" + people + "DROP TABLE Old"}, "People", "1 Name Fax City"},
        {{"DROP TABLE People", people}, "People", "1 Name Fax City"},
        {{"ALTER TABLE Orders RENAME TO Sales; CREATE TABLE Aaa (x text)"}, "Sales", "2 What"},
        {{"DROP TABLE Orders", "CREATE TABLE Aaa (x text)"}, "Aaa", "3 x"},
    };
    for (const auto& [changes, table, numbers] : cases) {
        const TemporaryFolder folder;
        host::Setup setup;
        setup.database = folder.Path("data.db");
        Change(setup.database, people + "CREATE TABLE Orders (What text)");
        // Starting and ending a host once makes it store the numbers before the next change. The
        // braces matter: with parentheses this would declare a variable named setup.
        host::StandInHost{setup};
        for (const std::string& change : changes) {
            Change(setup.database, change);
            host::StandInHost{setup};
        }
        // One more start without a change, so the numbers compared are those that were stored and
        // not just worked out.
        host::StandInHost host(setup);
        EXPECT_EQ(ShowNumbers(host, table), numbers) << changes[0];
    }
}

// What can't be stored yet holds all the same.
TEST(DatabaseFile, KeepsNumbersWhileOthersChangeIt) {
    const TemporaryFolder folder;
    host::Setup setup;
    setup.database = folder.Path("data.db");
    Change(setup.database,
           "CREATE TABLE People (Name text); CREATE TABLE Orders (What text); CREATE TABLE Parts (x text);"
           "CREATE TABLE Bills (x text); INSERT INTO Orders VALUES ('Pens'), ('Ink')");
    host::Database other(setup.database);
    // This takes the write lock: the host can still read the file but can't store the numbers it
    // gives out. Its start may not hang on that lock for long.
    other.Run("BEGIN IMMEDIATE");
    const auto start = std::chrono::steady_clock::now();
    host::StandInHost host(setup);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
    host.GetLanguage().Run("orders = host.table('Orders') orders:read(2)");
    other.Run("ALTER TABLE Orders RENAME TO Sales; DROP TABLE Bills; COMMIT");
    // Bills had number 4 and is gone before that could be stored. The new table must get 5
    // nonetheless, since 4 was already given out while the host ran.
    host.GetLanguage().Run("host.table('New', {'A text'})");
    EXPECT_EQ(ShowNumbers(host, "New"), "5 A");
    EXPECT_EQ(ShowNumbers(host, "Sales"), "2 What");
    // The Lua object was made under the name Orders. It has to follow the table to its new name
    // and stay at its second record.
    EXPECT_EQ(host.GetLanguage().Evaluate("orders:read().What"), "Ink");
}

// Several programs share a file, and whichever ends last leaves it as it was.
TEST(DatabaseFile, HasItsOwnJournalAgain) {
    // Each qohost prints a line once it has the table, and reading both lines makes sure that they
    // have the file open together. The connection that set the journal closes before them, so one
    // of the two hosts is the last to leave.
    auto journals = RunPython(R"(
import sqlite3, subprocess, sys
program = sys.path[0] + "/program.lua"
open(program, "w").write("t = host.table('t') print(t.number) io.read() t:add{a = '1'}")
for own in "wal", "delete":
    path = sys.path[0] + "/" + own
    user = sqlite3.connect(path)
    user.execute("PRAGMA journal_mode = " + own)
    user.execute('CREATE TABLE t (a)')
    others = [subprocess.Popen(["./qohost", "--database", path, program], stdin=-1, stdout=-1) for _ in range(2)]
    for other in others: other.stdout.readline()
    user.close()
    for other in others: other.communicate(b"\n")
    user = sqlite3.connect(path)
    print(*user.execute("PRAGMA journal_mode").fetchone(), *user.execute("SELECT count(*) FROM t").fetchone())
)");
    // The count of 2 shows that neither program's record was lost, beside the journal being the
    // one the file had before.
    EXPECT_EQ(journals.str(), "wal 2\ndelete 2\n");
}

// A program that crashes, and leaves a log.
static void WriteNote(const std::string& database) {
    // os._exit ends Python without closing the connection, so SQLite has no chance to carry the
    // log into the file and remove it.
    RunPython("import os, sqlite3\nother = sqlite3.connect('" + database +
              "')\nother.executescript('PRAGMA journal_mode = WAL; CREATE TABLE IF NOT EXISTS Notes (A text); "
              "INSERT INTO Notes VALUES (1)')\nos._exit(0)");
}

// Nobody would find it again where another program has put the file elsewhere, or another one in its place.
TEST(DatabaseFile, RefusesWhatWouldBeLost) {
    const TemporaryFolder folder;
    host::Setup setup;
    setup.database = folder.Path("data.db");
    {
        host::StandInHost host(setup);
        host.GetLanguage().Run("notes = host.table('Notes', {'A text'})");
        const std::string refused = "another program has moved, replaced or removed the database's file";
        // The steps build on each other. Moving the file back makes it the same file again, and
        // writing works. The copy has the same name and content but is another file, so it has to
        // be refused.
        const std::pair<const char*, std::string> cases[] = {{"mv data.db moved.db", refused},
                                                             {"mv moved.db data.db", "kept"},
                                                             {"cp data.db new.db && mv new.db data.db", refused}};
        for (const auto& [command, answer] : cases) {
            RunCommand("cd " + folder.Path("") + " && " + command);
            host.Idle();
            host.GetLanguage().Run("kept, answer = pcall(notes.add, notes, {A = 'x'})");
            EXPECT_EQ(host.GetLanguage().Evaluate("kept and 'kept' or answer"), answer) << command;
        }
        // The old host is still running and ends after this. Neither its ending nor its own log
        // may harm the note that is written here.
        WriteNote(setup.database); // into the other one, which keeps it
    }
    EXPECT_EQ(host::StandInHost(setup).GetLanguage().Evaluate("host.table('Notes'):read().A"), "1");
}

// It would be played into that one, also where a refused change was larger than SQLite's cache.
TEST(DatabaseFile, LeavesNoLogBesideAnotherOne) {
    const TemporaryFolder folder;
    host::Setup setup;
    setup.database = folder.Path("data.db");
    {
        host::StandInHost host(setup);
        host.GetLanguage().Run("notes = host.table('Notes', {'A text'}) notes:add{}");
        RunCommand("cd " + folder.Path("") + " && cp data.db new.db && mv new.db data.db");
        // A change this large can spill into the log before it is committed, so refusing it at the
        // commit alone would be too late to keep the log clear.
        host.GetLanguage().Run("pcall(notes.add, notes, {A = ('x'):rep(4000000)})");
    }
    EXPECT_FALSE(std::filesystem::exists(setup.database + "-wal"));
}

// That belongs to whoever works there, also when nothing in it is newer than the file.
TEST(DatabaseFile, LeavesTheLogOfAnotherOneToItsPrograms) {
    // The checkpoint leaves a log with nothing left to carry over, which the replaced host might
    // take for its own leftover. If it removed that log when ending, the user's second note would
    // go into a deleted file, and the process that looks last would count 1.
    auto notes = RunPython(R"py(
import shutil, sqlite3, subprocess, sys
path, program = sys.path[0] + "/data.db", sys.path[0] + "/program.lua"
open(program, "w").write("host.table('Notes', {'A text'}) print() io.read()")
replaced = subprocess.Popen(["./qohost", "--database", path, program], stdin=-1, stdout=-1)
replaced.stdout.readline()
shutil.move(shutil.copy(path, path + ".new"), path)
user = sqlite3.connect(path, isolation_level=None)
user.executescript("INSERT INTO Notes VALUES (1); PRAGMA wal_checkpoint")
replaced.communicate(b"\n")
user.execute("INSERT INTO Notes VALUES (2)")
look = "import sqlite3, sys; print(*sqlite3.connect(sys.argv[1]).execute('SELECT count(*) FROM Notes').fetchone())"
subprocess.run([sys.executable, "-c", look, path])
)py");
    EXPECT_EQ(notes.str(), "2\n");
}

// Tests set this while a database is opened and reset it right after, so that other tests in the
// same process see the real drive.
static bool gIsOnNetwork = false;

// Defined in the test program, this takes the place of the C library's function. The system call
// still fills in the real values, and just the type of the drive is changed.
extern "C" int statfs(const char* path, struct statfs* drive) {
    const long result = syscall(SYS_statfs, path, drive);
    if (gIsOnNetwork) drive->f_type = NFS_SUPER_MAGIC;
    return int(result);
}

// Those on the other computers don't see one. What was begun elsewhere is ended first.
TEST(DatabaseFile, HasNoLogOnDrivesThatComputersShare) {
    const TemporaryFolder folder;
    host::Setup setup;
    setup.database = folder.Path("data.db");
    // Leaves a log with a note that is not yet in the file. The host has to carry it over before
    // it can work without a log.
    WriteNote(setup.database);
    gIsOnNetwork = true;
    host::StandInHost host(setup);
    gIsOnNetwork = false;
    host.GetLanguage().Run("notes = host.table('Notes') notes:add{A = '2'}");
    EXPECT_FALSE(std::filesystem::exists(folder.Path("data.db-wal")));
    Change(setup.database, "INSERT INTO Notes VALUES (3)");
    // The three are the note from the log, the host's own and the one added by another program. A
    // lost log would give 2.
    EXPECT_EQ(host.GetLanguage().Evaluate("notes:select()"), "3");
}

// They may keep the file for long.
TEST(DatabaseFile, TellsWhatOthersHaveStoredWithoutWaitingForThem) {
    const TemporaryFolder folder;
    host::Setup setup;
    setup.database = folder.Path("data.db");
    gIsOnNetwork = true;
    host::StandInHost host(setup);
    host::Database other(setup.database);
    gIsOnNetwork = false;
    host.GetLanguage().Run("host.table('Letters', {'Body_ blob'}):add{Body_ = 'one'}");
    const auto [table, field] = host.GetTables().FindByName("[Letters]Body_");
    QoCallBlock read{.table = int16_t(table), .field = int16_t(field)};
    host.GetServices().Run(kQoGetFieldValue, read);
    // The service hands the bytes over in a handle that belongs to the caller.
    platform::DisposeHandle(read.blobHandle);
    // An open transaction must not count, as it may still be taken back; its change shows with the
    // commit. The last three steps expect 1 each, so the count doesn't add up from step to step.
    const std::pair<const char*, int64_t> steps[] = {
        {"SELECT 1", 0},
        {"BEGIN EXCLUSIVE; UPDATE Letters SET Body_ = 'two'", 0},
        {"COMMIT", 1},
        {"INSERT INTO Letters VALUES ('three')", 1},
        {"DELETE FROM Letters", 1},
    };
    for (const auto& [sql, count] : steps) {
        other.Run(sql);
        const int64_t start = platform::Ticks();
        host.GetTables().LookForOthers();
        // BEGIN EXCLUSIVE keeps readers out as well, so a look that waited for the lock would
        // exceed this limit in the second step.
        EXPECT_LT(platform::Ticks() - start, 120) << sql;
        EXPECT_EQ(host.GetTables().CountStored(table, field), count) << sql;
    }
}

TEST(DatabaseFile, SaysWhoKeepsOthersOut) {
    const TemporaryFolder folder;
    gIsOnNetwork = true;
    // The two connections to one file differ in what they were told about the drive: this one was
    // opened as on a network, the next as on a local disk.
    host::Database database(folder.Path("data.db"));
    gIsOnNetwork = false;
    host::Database own(folder.Path("data.db"));
    own.Run("CREATE TABLE t (a)");
    // The drive counts as shared again during the failing change, whose message has to name the
    // network as the reason and not just say that the file is locked.
    gIsOnNetwork = true;
    EXPECT_THAT([&] { database.Run("CREATE TABLE u (a)"); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("through the network")));
    gIsOnNetwork = false;
}
