/*
 * Checks how a value kept in the preferences is written, read back, announced and, when its entry
 * is unreadable, replaced by the default. Restarts are imitated by building a second
 * `SavableValue` on the same key, which shares nothing with the first but the stored entry. The
 * byte-exact tests compare or supply the binary record under its Base64 layer.
 */
#include "Engine/Base/Records.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Net/Encoding.h"
#include "Runtime/ObjectStream.h"
#include "Runtime/SavableValue.h"
#include "Support/EngineTest.h"

using namespace Game;
using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
enum class Hand
{
    None = -1,
    Left,
    Right,
};
DESCRIBE_ENUM(Hand, None, Left, Right)

struct Layout
{
    RECORD(Layout)
    Hand First = Hand::None;
    Hand Second = Hand::None;
    float Size = 1;
};
DESCRIBE(Layout, FIELD(First), FIELD(Second), FIELD(Size));

// The `s` suffix keeps the zero bytes; as a plain C string this would end before its first
// character.
const std::string Header = "\0\1\0\0\0\xff\xff\xff\xff\1\0\0\0\0\0\0\0"s;

struct SavableValueTest : Testing::EngineTest
{
    template <class T>
    void ExpectToSurviveARestart(const T& value)
    {
        // Without this, an entry left by the previous call, often of another type, would be the
        // first thing the new object reads.
        Preferences::Clear();
        SavableValue<T>("key").SetValue(value);
        EXPECT_EQ(Records::ToText(SavableValue<T>("key").Value()), Records::ToText(value));
    }

    static std::string StoredBytes() { return *Encoding::FromBase64(Preferences::GetString("key")); }
};
}

TEST_F(SavableValueTest, EveryKindOfValueIsReadBack)
{
    ExpectToSurviveARestart(true);
    ExpectToSurviveARestart(Hand::Right);
    ExpectToSurviveARestart(std::string(200, 'x') + "ü");
    ExpectToSurviveARestart(Layout{Hand::Left, Hand::Right, 0.1f});
}

TEST_F(SavableValueTest, TheDefaultIsWrittenAtOnceInTheStandardForm)
{
    const SavableValue<std::string> language("key", "en-US");
    EXPECT_EQ(StoredBytes(), Header + "\6\1\0\0\0\5en-US\x0b"s);
    // The key still holds a string record, and a default is written only where there is no entry
    // yet.
    Preferences::Clear();
    const SavableValue<bool> isOn("key", true);
    EXPECT_EQ(StoredBytes(), Header + "\4\1\0\0\0\x0eSystem.Boolean\1\0\0\0\7m_value\0\1\1\x0b"s);
    EXPECT_THROW(SavableValue<bool>(""), std::invalid_argument);
}

TEST_F(SavableValueTest, ReadsARecordThatDescribesARepeatedClassOnce)
{
    const std::string hand = "\4Hand\2\0\0\0"s;
    const std::string bytes = Header + "\x0c\2\0\0\0\3Lib"s + "\5\1\0\0\0\x0aUi+.Layout\2\0\0\0\5First\6Second\4\4"s +
                              hand + hand + "\2\0\0\0"s +
                              "\5\xfd\xff\xff\xff\4Hand\1\0\0\0\7value__\0\x08\2\0\0\0\1\0\0\0"s +
                              "\1\xfc\xff\xff\xff\xfd\xff\xff\xff\0\0\0\0\x0b"s;
    Preferences::SetString("key", Encoding::ToBase64(bytes));
    // The record lists `First` and `Second` but no `Size`, which therefore keeps its default of 1.
    EXPECT_EQ(Records::ToText(SavableValue<Layout>("key").Value()), Records::ToText(Layout{Hand::Right, Hand::Left}));
}

TEST_F(SavableValueTest, EveryAssignmentIsAnnouncedWithTheValueBefore)
{
    const SavableValue<int> before("key", 5);
    SavableValue<int> saved("key", 1);
    // The first object stored 5, so the second starts at 5 and not at its own default. The pair
    // heard next is therefore 5 and 6, written as 56, although `PrevValue` is still 1 here.
    // Assigning 6 again is announced too, as 66.
    EXPECT_EQ(saved.PrevValue(), 1);
    std::vector<int> heard;
    std::ignore =
        saved.Changed().Subscribe([&](ValuePair<int> pair) { heard.push_back(pair.Previous * 10 + pair.Current); });
    saved.SetValue(6);
    saved.SetValue(6);
    EXPECT_THAT(heard, ElementsAre(56, 66));
}

TEST_F(SavableValueTest, AnUnreadableEntryGivesTheDefaultAndIsLeftAlone)
{
    const Layout layout{Hand::Left, Hand::Left, 2};
    const std::string bytes = ObjectStream::Write(TypeOf<Layout>, &layout);
    // Swaps the first occurrence of `from` in a copy of the valid record. The replacements used
    // have the same length, so the rest of the record stays in place and only the swapped bytes
    // are wrong.
    const auto with = [&](const std::string& from, const std::string& to) {
        return Encoding::ToBase64(std::string(bytes).replace(bytes.find(from), from.size(), to));
    };
    const bool other = true;
    std::vector<std::string> texts{"not Base64!", with("Layout", "Attack"), with("\x0b\2\0\0\0"s, "\1\2\0\0\0"s),
                                   Encoding::ToBase64(ObjectStream::Write(TypeOf<bool>, &other)),
                                   Encoding::ToBase64(Header + "\6\1\0\0\0\xff\xff\xff\xff\7"s)};
    for (size_t length = 0; length < bytes.size(); ++length)
        texts.push_back(Encoding::ToBase64(bytes.substr(0, length)));

    for (const std::string& text : texts)
    {
        Preferences::SetString("key", text);
        EXPECT_EQ(SavableValue<Layout>("key").Value().First, Hand::None) << text;
        // Taking the errors also empties the list, so this holds each text to exactly one error.
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("'key' cannot be read")));
        EXPECT_EQ(Preferences::GetString("key"), text);
    }
}
