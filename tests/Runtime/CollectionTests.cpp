/*
 * Checks the containers and pools that game code shares: a dictionary that keeps its stored
 * records, pools that hand out used arrays again, and helpers that shuffle and split lists. The
 * pool tests write marks into arrays and look for them later, because a mark shows whether an
 * array was reused, cleared or given to two holders.
 */
#include "Engine/Base/Records.h"
#include "Runtime/ArrayPool.h"
#include "Runtime/BufferPool.h"
#include "Runtime/Extensions/CollectionExtensions.h"
#include "Runtime/SerializableDictionary.h"
#include "Support/EngineTest.h"

#include <thread>

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;
using BufferPoolTest = Testing::EngineTest;

TEST(SerializableDictionary, TheFirstRecordOfAKeyWinsAndAllAreStoredAgain)
{
    const std::string list = R"({"list":[{"Key":"A","Value":1},{"Key":"B","Value":2},{"Key":"A","Value":3}])";
    // Reading replaces the Default entry instead of adding to it, so two keys are left.
    SerializableDictionary<std::string, int> dictionary{{"Default", 0}};
    Records::ReadInto(Json::Parse(list + "}"), dictionary);

    EXPECT_EQ(dictionary.Count(), 2);
    EXPECT_THAT(dictionary.Keys(), ElementsAre("A", "B"));
    EXPECT_THAT(dictionary.Values(), ElementsAre(1, 2));
    EXPECT_EQ(dictionary.At("A"), 1);
    EXPECT_FALSE(dictionary.ContainsValue(3));
    // The losing record A=3 is written back in its old place, so loading and saving loses no data.
    EXPECT_EQ(Records::ToText(dictionary), list + R"(,"keyCollision":true})");
    EXPECT_THROW(dictionary.Add("B", 9), std::invalid_argument);

    dictionary.Set("C", 4);
    dictionary.Remove("A");
    // Setting an existing key changes the value but keeps its place, so the walk gives B2C5.
    dictionary.Set("C", 5);
    std::string walked;
    for (const auto& [key, value] : dictionary)
        walked += key + std::to_string(value);
    EXPECT_EQ(walked, "B2C5");
}

TEST(SerializableDictionary, ARecordWithoutAKeyIsPassedOver)
{
    Object material;
    // The null key adds no entry, yet it raises the collision flag, and the walk starts at the
    // second record.
    const SerializableDictionary<Ref<Object>, int> dictionary{{nullptr, 1}, {&material, 2}};
    EXPECT_TRUE(dictionary.HasKeyCollision());
    EXPECT_EQ(dictionary.begin()->Value, 2);
}

TEST(ArrayPool, GivesBackTheLatestArrayOfALength)
{
    ArrayPool<int>::Release({1, 2});
    // The flag clears this array on release, so it returns first as zeros, while 1, 2 comes back
    // untouched. The third request finds no array of length 2 left and gets a new one.
    ArrayPool<int>::Release({3, 4}, true);
    ArrayPool<int>::Release({5});
    EXPECT_THAT(ArrayPool<int>::Get(2), ElementsAre(0, 0));
    EXPECT_THAT(ArrayPool<int>::Get(2), ElementsAre(1, 2));
    EXPECT_THAT(ArrayPool<int>::Get(2), ElementsAre(0, 0));
}

TEST_F(BufferPoolTest, ServesFromTheFirstBucketThatFitsAndRefusesWhatNoneDoes)
{
    // The bucket sizes match 10, 46.4, 215.4 and 1000, each rounded up to a multiple of 3: 12, 48,
    // 216 and 1002. A request for 1001 is still refused, because the limit is the 1000 asked for
    // and not the rounded size.
    const BufferPool<int> pool(4, 10, 1000, 3);
    for (const auto& [size, count] : {std::pair{-1, 12}, {13, 48}, {216, 216}, {1000, 1002}, {1001, 0}})
        EXPECT_EQ(pool.Take(size).Count(), count);
    EXPECT_EQ(BufferPool<int>(1, 1, 10).Take(1).Count(), 0);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Size (1001) is greater than largest (1000)"),
                                          HasSubstr("bucketsCount must be at least 2"), HasSubstr("largest (0)")));
}

TEST_F(BufferPoolTest, ABufferHasOneHolderAtATime)
{
    const BufferPool<int> pool(2, 5, 5);
    ArrayBuffer<int> buffer = pool.Take(5);
    buffer[0] = 7;
    buffer.Release();
    // A repeated release must not put the array into the pool twice, or the last Take below would
    // return the array that buffer still holds and read 7.
    buffer.Release();
    buffer = pool.Take(5);
    EXPECT_EQ(buffer[0], 7);
    EXPECT_EQ(pool.Take(5)[0], 0);

    const auto borrow = [&](int mark) {
        for (int round = 0; round < 1000; ++round)
        {
            const ArrayBuffer<int> own = pool.Take(1);
            own[0] = mark;
            EXPECT_EQ(own[0], mark);
        }
    };
    // Both threads join at the end of this scope, before the pool and the lambda they use are
    // destroyed.
    const std::jthread first(borrow, 1), second(borrow, 2);
}

TEST(Collections, ShuffleDrawsNothingForTwoItemsAndTwiceForThree)
{
    for (const auto& [size, draws] : {std::pair{2, 0}, {3, 2}})
    {
        // This is a copy of the shared generator, moved on by the expected number of draws. If
        // Shuffle drew more or fewer, the next bits of the two would differ.
        Random expected = Random::Shared();
        for (int i = 0; i < draws; ++i)
            expected.NextBits();
        std::vector<int> items(size);
        Shuffle(items);
        EXPECT_EQ(Random::Shared().NextBits(), expected.NextBits());
    }
    EXPECT_THROW(GetRandomElement(Empty::List<int>()), std::invalid_argument);
}

TEST(Collections, ChunksKeepTheOrderAndTheRest)
{
    using Chunks = std::vector<std::vector<int>>;
    const std::vector items{0, 1, 2, 3, 4};
    EXPECT_EQ(ChunkBy(items, 2), (Chunks{{0, 1}, {2, 3}, {4}}));
    // A size of -5 puts the whole list into one chunk, whereas an empty list gives no chunk at
    // all.
    EXPECT_EQ(ChunkBy(items, -5), Chunks{items});
    EXPECT_EQ(ChunkBy(std::vector<int>(), 3), Chunks());
}
