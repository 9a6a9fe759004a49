/*
 * Checks the digest, encoding, query, URL and identifier helpers directly, without the engine
 * fixture or a network thread. Where a writer has a reader, the text goes both ways, so the two
 * must agree with each other and with the fixed text. Input that cannot be read must give an empty
 * result, not an exception or a guess.
 */
#include "Engine/Net/Digest.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Net/SecureRandom.h"
#include "Engine/Net/Url.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace Engine::Encoding;

TEST(Digest, MatchesThePublishedVectors)
{
    EXPECT_EQ(ToHex(Digest::Md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(ToHex(Digest::Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(ToHex(Digest::HmacSha256("Jefe", "what do ya want for nothing?")),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
}

TEST(Encoding, Base64GoesBothWaysAndRefusesOtherText)
{
    // The last pair reaches the two letters that differ between the alphabets: FB FF splits into
    // the six-bit groups 62, 63 and 60, which is +/8 here and -_8 in the URL form.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foobar", "Zm9vYmFy"}, {"\xFB\xFF", "+/8="}};
    for (const auto& [bytes, text] : cases)
    {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
        EXPECT_EQ(FromBase64(ToBase64Url(bytes)), bytes);
    }
    EXPECT_EQ(ToBase64Url("\xFB\xFF"), "-_8");
    // A lone letter carries six bits and so no whole byte; the others have a letter after the
    // padding and a space inside.
    for (const char* text : {"Z", "Zg=a", "Zm 9v"})
        EXPECT_FALSE(FromBase64(text)) << text;
}

TEST(Encoding, NoValueCanLeaveItsPlaceInAQuery)
{
    const std::string query = MakeQuery({{"a", "1&b=2 +%#\xC3\xA4~"}, {"b", "3"}});
    EXPECT_EQ(query, "a=1%26b%3D2%20%2B%25%23%C3%A4~&b=3");
    EXPECT_EQ(FindInQuery(query, "a"), "1&b=2 +%#\xC3\xA4~");
    EXPECT_EQ(FindInQuery(query, "b"), "3");
    EXPECT_FALSE(FindInQuery(query, "c"));
    EXPECT_EQ(FindInQuery("a=1+2%2B3", "a"), "1 2+3");
    // Unlike FindInQuery, this leaves a plus sign alone. Broken or cut-off escapes stay as they
    // are, while %41 becomes A.
    EXPECT_EQ(PercentDecode("a+%zz%41%4"), "a+%zzA%4");
}

TEST(Url, IsTakenApartAndPutTogether)
{
    const Url url = Url::Parse("HTTPS://me:pw@[::1]:7350/a/b?x=/1#top").value();
    EXPECT_EQ(url.Host, "[::1]");
    EXPECT_EQ(url.Port, 7350);
    EXPECT_EQ(url.PathAndQuery(), "/a/b?x=/1");
    EXPECT_EQ(url.ToString(), "https://me:pw@[::1]:7350/a/b?x=/1#top");
    EXPECT_EQ(Url::Parse("https://[::1]")->PortOrDefault(), 443);
    // 70000 is beyond the 16 bits of a port, and the last text has its :// only inside the query,
    // where it must not pass for a scheme.
    for (const char* text :
         {"", "host/path", "http://", "http://a:70000", "http://a:x", "http://a/\r\nb", "?a=http://b"})
        EXPECT_FALSE(Url::Parse(text)) << text;
}

TEST(SecureRandom, GuidsHaveTheStandardFormAndDiffer)
{
    EXPECT_THAT(SecureRandom::Guid(), testing::MatchesRegex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}"));
    EXPECT_NE(SecureRandom::Guid(), SecureRandom::Guid());
}
