/*
 * Checks that the map keeps its entries in the order of addition and still finds them by key after
 * heavy change.
 */
#include "Engine/Base/OrderedMap.h"

#include <gmock/gmock.h>

using namespace Engine;

TEST(OrderedMap, KeepsTheOrderOfAdditionThroughReplacingAndRemoving)
{
    OrderedMap<std::string, int> map{{"c", 1}, {"a", 2}, {"b", 3}};
    EXPECT_FALSE(map.Add("a", 9));
    map.Set("c", 4);
    EXPECT_TRUE(map.Remove("a"));
    EXPECT_FALSE(map.Remove("a"));
    // The removed key starts again from 0, which gives 5 and not 7.
    map["a"] += 5;

    EXPECT_EQ(map, (OrderedMap<std::string, int>{{"c", 4}, {"b", 3}, {"a", 5}}));
    EXPECT_EQ(map.At("b"), 3);
    EXPECT_THAT([&] { map.At("z"); },
                testing::ThrowsMessage<std::out_of_range>("Expected the key z in a map, found 3 others"));
}

TEST(OrderedMap, FindsEveryKeyAfterGrowingShrinkingAndMoving)
{
    OrderedMap<int, int> map;
    for (int i = 0; i < 500; ++i)
        map[i * 1024] = i;
    for (int i = 0; i < 500; i += 3)
        map.Remove(i * 1024);
    OrderedMap<int, int>& emptied = map;
    const auto moved = std::move(map);

    for (int i = 0; i < 500; ++i)
    {
        const int* value = moved.Find(i * 1024);
        // Every third key was removed, and -1 stands for a key that is not found.
        EXPECT_EQ(value ? *value : -1, i % 3 ? i : -1);
    }
    emptied[7] = 1;
    EXPECT_EQ(emptied.IndexOf(7), 0);
}
