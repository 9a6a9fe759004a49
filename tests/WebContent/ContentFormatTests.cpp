/*
 * Checks how MessagePack bytes become content tables and a catalog, from the encodings of single
 * values and compressed frames to the errors for damaged input. Most table tests build a file with
 * the writer or by hand and pass it to `Decoded`, which decodes it by the schema and turns the
 * records into JSON to compare. The catalog tests need no schema.
 */
#include "Engine/Base/Records.h"
#include "WebContent/Binary/Compression.h"
#include "WebContent/Binary/MessagePackWriter.h"
#include "WebContent/Content.h"
#include "WebContent/ContentError.h"
#include "WebContent/ContentSchema.h"
#include "WebContent/WebContentCatalog.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace Game;
using namespace std::string_literals;
using testing::HasSubstr;
using testing::ThrowsMessage;
using Pack = MessagePackWriter;

namespace
{
/// Every record with its key, as JSON.
Json Decoded(std::string_view key, const std::string& bytes)
{
    // The key must be one of the schema, as the result is used without a check.
    const ContentFile& file = *ContentSchema::FindFile(key);
    const ContentTable table = ContentTable::Decode(file, bytes);
    Json records = Json::Object();
    for (size_t row = 0; row < table.size(); ++row)
        records.Add(table.KeyAt(row).ToText(), Records::Write(*file.Type, table.RecordAt(row)));
    return records;
}

/// A table whose one record, under the key 1, has one field.
std::string WithField(std::string_view field, const std::string& value)
{
    // `value` goes in as raw bytes, so that a case can choose any encoding, even a broken one.
    return Pack().Map(1).Integer(1).Map(1).Text(field).Raw(value).Bytes();
}

TEST(ContentFormat, ANilEntryHasNoRecordAndLeavesTheOthers)
{
    // Record 1 is nil and is left out; record 2 is an empty map and exists with its defaults.
    const Json records = Decoded("bikes", Pack().Map(2).Integer(1).Nil().Integer(2).Map(0).Bytes());
    EXPECT_FALSE(records.Find("1"));
    EXPECT_TRUE(records.Find("2"));
}

TEST(ContentFormat, AllThreeFramesGiveTheSameTable)
{
    const std::string title(40, 'x');
    // The word at the end lies behind the table, and decoding must pass over it.
    const std::string plain = WithField("Title", Pack().Text(title).Bytes()) + "ignored";
    // Of the last 20 bytes 7 belong to "ignored", so this position is 13 letters before the end of
    // the title and the block array is cut inside it.
    const size_t insideTitle = plain.size() - 20;

    for (const std::string& bytes :
         {plain, Compression::ToSingleBlock(plain), Compression::ToBlockArray(plain, insideTitle)})
        EXPECT_EQ(Decoded("bikes", bytes)["1"]["Title"].AsText(), title);
}

TEST(ContentFormat, ReadsFramesWrittenByHand)
{
    // {5: {}} as one LZ4 sequence of three literals
    const std::string block = "\x30\x81\x05\x80";
    // One extension of 9 bytes: 5 for the expanded length 3 as a 32-bit integer, then the 4 bytes
    // of the block.
    EXPECT_NE(Decoded("bikes", "\xc7\x09\x63\xd2\0\0\0\x03"s + block).Find("5"), nullptr);
    // An array of two: an extension that holds the expanded length 3, then the block as binary
    // data of 4 bytes.
    EXPECT_NE(Decoded("bikes", "\x92\xd4\x62\x03\xc6\0\0\0\x04"s + block).Find("5"), nullptr);
}

TEST(ContentFormat, TakesEveryEncodingOfAValue)
{
    // Integers come in several widths: 0xd1 starts one of 16 bits, and 0xfc18 is 64536, less 65536
    // gives -1000. A nil text stays null, but a nil item in a list of records becomes a record of
    // defaults, as the last case shows.
    const struct
    {
        const char* Table;
        const char* Field;
        std::string Bytes;
        const char* Expected;
    } cases[] = {
        {"skills", "Id", "\xfb", "-5"},
        {"skills", "Id", "\xcc\xc8", "200"},
        {"skills", "Id", "\xd1\xfc\x18", "-1000"},
        {"skills", "Id", "\xd3\0\0\0\0\0\0\0\x07"s, "7"},
        {"skills", "Id", "\xd2\x80\0\0\0"s, "-2147483648"},
        {"skills", "MaxValue", "\xca\x3f\xc0\0\0"s, "1.5"},
        {"skills", "MaxValue", "\xcb\x3f\xb9\x99\x99\x99\x99\x99\x9a", "0.1"},
        {"skills", "IsHidden", "\xc3", "true"},
        {"skills", "Title", "\xc0", "null"},
        {"skills", "Title", "\xa0", R"("")"},
        {"skills", "Title", "\xdb\0\0\0\x02hi"s, R"("hi")"},
        {"defaultUsers", "Value", "\xdc\0\x02\xa1x\xc0"s, R"(["x",null])"},
        {"mechanisms", "Intervals", "\x92\x81\xa6Reward\x09\xc0",
         R"([{"Border":0,"Reward":9},{"Border":0,"Reward":0}])"},
    };
    for (const auto& [table, field, bytes, expected] : cases)
        EXPECT_EQ(Decoded(table, WithField(field, bytes))["1"][field].ToText(), expected) << field;
    // A field for fractions takes a whole number too.
    EXPECT_EQ(Decoded("skills", WithField("MaxValue", "\x05"))["1"]["MaxValue"].AsNumber(), 5);
}

TEST(ContentFormat, ReadsTheThreeTimestamps)
{
    // In the form of 8 bytes the upper 30 bits are nanoseconds and the lower 34 are seconds. 0x3ed
    // is 1005: divided by 4 it gives 251 nanoseconds, and the remainder 1 is bit 32 of the
    // seconds. Nanoseconds are cut to whole hundreds, so 251 gives 200 and 199 gives 100.
    const std::tuple<std::string, int64_t, int32_t> cases[] = {
        {"\xd6\xff\0\0\x01\0"s, 256, 0},
        {"\xd7\xff\0\0\x03\xed\0\0\0\x02"s, (int64_t{1} << 32) + 2, 200},
        {"\xc7\x0c\xff\0\0\0\xc7\xff\xff\xff\xff\xff\xff\xff\xfe"s, -2, 100},
    };
    for (const auto& [bytes, seconds, nanoseconds] : cases)
    {
        const std::string file = Pack().Map(1).Text("a").Map(1).Text("DateUpdated").Raw(bytes).Bytes();
        const ContentTable table = ContentTable::Decode(*ContentSchema::FindFile("phrases"), file);
        // The cast holds only because the table was decoded as "phrases".
        const ContentDate date = static_cast<const WebContent::Phrases*>(table.RecordAt(0))->DateUpdated;
        EXPECT_EQ(date.UnixSeconds, seconds);
        EXPECT_EQ(date.Nanoseconds, nanoseconds);
    }
}

TEST(ContentFormat, SkipsUnknownKeysHoweverDeepAndKeepsTheLaterOfRepeatedOnes)
{
    Pack file;
    file.Map(1).Integer(1).Map(6).Text("Order").Integer(1);
    // A million arrays, each inside the last; skipping them with one call per level could exhaust
    // the stack.
    file.Text("Deep").Raw(std::string(1'000'000, '\x91')).Nil();
    // Names count by exact case, so "title" is unknown and `Title` stays null. Keys inside a
    // skipped value may be of other types than text.
    file.Text("title").Map(2).Float(1).Binary("abc").Bool(true).Extension(5, "abc");
    file.Nil().Integer(70'000).Text("Order").Integer(2).Text("Id").Integer(9);

    const Json bike = Decoded("bikes", file.Bytes())["1"];
    EXPECT_EQ(bike["Order"].AsInteger(), 2);
    EXPECT_EQ(bike["Id"].AsInteger(), 9);
    EXPECT_TRUE(bike["Title"].IsNull());
}

TEST(ContentFormat, OneFaultFailsTheFileAndNamesIt)
{
    // Each case breaks one rule. 0xce 80 00 00 00 is 2147483648, one more than a signed 32-bit
    // number holds; 0xa5 announces five bytes where two follow; the last frame announces 4 bytes,
    // but its block yields 3. A repeated key is refused even if its first record was nil.
    const std::tuple<const char*, std::string, const char*> cases[] = {
        {"bikes", WithField("Order", "\xce\x80\0\0\0"s), "record 1, Order: expected a whole number of 32 bits"},
        {"bikes", WithField("Order", "\xc3"), "expected a whole number"},
        {"bikes", WithField("Order", "\xc0"), "expected a whole number"},
        {"bikes", WithField("IsHidden", "\x01"), "expected true or false"},
        {"bikes", WithField("Title", "\xa5xy"), "more bytes than are left"},
        {"bikes", WithField("Unknown", "\xc1"), "found 0xc1"},
        {"bikes", "\x81\x01\x81\x02\x03", "expected a text"},
        {"bikes", "\x82\x01\x80\x01\x80", "the key 1 is repeated"},
        {"bikes", "\x82\x01\xc0\x01\x80", "the key 1 is repeated"},
        {"bikes", "\xdf\xff\xff\xff\xff", "more items than bytes"},
        {"bikes", "\xc0", "expected a map"},
        {"bikes", "", "found the end"},
        {"money", "\x81\xc0\x80", "a key must not be nil"},
        {"phrases",
         "\x81\xa1x\x81\xab"
         "DateUpdated\xd5\xff\0\0"s,
         "a timestamp"},
        {"bikes", "\xc7\x06\x63\xd2\x7f\xff\xff\xff\x10", "a block of 1 bytes cannot expand to 2147483647"},
        {"bikes", "\xd5\x63\0\0"s, "cannot expand to 0"},
        {"bikes", "\x92\xd4\x62\x04\xc4\x04\x30\x81\x05\x80", "does not expand to its 4 bytes"},
    };
    for (const auto& fault : cases)
        EXPECT_THAT([&] { Decoded(get<0>(fault), get<1>(fault)); },
                    ThrowsMessage<ContentError>(
                        testing::AllOf(testing::StartsWith(get<0>(fault) + ".bytes: "s), HasSubstr(get<2>(fault)))));
}

TEST(ContentCatalog, EntriesAreKnownByPosition)
{
    Pack file;
    // The map of entries comes first and the text behind it is ignored. Values of an entry count
    // by position: a number, a text, then extras that are skipped. Those left out keep their
    // defaults, as in "a" and "A".
    file.Array(2).Map(3);
    file.Text("x/Bikes.v2").Array(3).Integer(int64_t{1} << 40).Text("AB").Array(1).Nil();
    file.Text("a").Array(1).Integer(-1);
    file.Text("A").Array(0);
    file.Text("later");

    const WebContentCatalog catalog = WebContentCatalog::Decode(file.Bytes()).value();
    EXPECT_EQ(catalog.Entries,
              (std::vector<WebContentCatalog::Entry>{{"x/Bikes.v2", int64_t{1} << 40, "AB"}, {"a", -1}, {"A"}}));
    // The folder and the old extension are dropped.
    EXPECT_EQ(catalog.Entries[0].FileName(), "Bikes.bytes");
    EXPECT_EQ(WebContentCatalog::Decode(catalog.Encode())->Entries, catalog.Entries);
}

TEST(ContentCatalog, TellsNoEntriesFromFaults)
{
    // Nil, an empty array and an array with only nil mean that there is no catalog, which is no
    // error.
    for (const char* bytes : {"\xc0", "\x90", "\x91\xc0"})
        EXPECT_FALSE(WebContentCatalog::Decode(bytes));
    EXPECT_THAT([] { WebContentCatalog::Decode("\x91\x81\xa1x\xc0"); },
                ThrowsMessage<ContentError>("a catalog entry must not be nil"));
    // A repeated name, a nil name, and a number beyond 64 signed bits.
    for (const char* bytes :
         {"\x91\x82\xa1x\x90\xa1x\x90", "\x91\x81\xc0\x90", "\x91\x81\xa1x\x91\xcf\xff\xff\xff\xff\xff\xff\xff\xff"})
        EXPECT_THROW(WebContentCatalog::Decode(bytes), ContentError);
}

TEST(ContentCatalog, DigestsAreUpperCasePairs)
{
    EXPECT_EQ(WebContentStorageUtils::CalcMd5("abc"), "90-01-50-98-3C-D2-4F-B0-D6-96-3F-7D-28-E1-7F-72");
}
}
