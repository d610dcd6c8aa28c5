/*
 * Checks the queue's order, first with one thread and move-only items, then with two producers and
 * two consumers at once. The numbers encode their producer, so loss, duplicates and changed order
 * all show up afterwards.
 */
#include "foundation/dormant/concurrent_queue.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <numeric>
#include <thread>

namespace {

TEST(ConcurrentQueueTest, IsFirstInFirstOut) {
    ConcurrentQueue<std::unique_ptr<int>> queue;
    for (const int number : {1, 2}) queue.Enqueue(std::make_unique<int>(number));
    std::unique_ptr<int> item;
    for (const int number : {1, 2}) EXPECT_TRUE(queue.TryDequeue(item) && *item == number);
    // Also empties the caller's item, which held the 2 until now.
    EXPECT_FALSE(queue.TryDequeue(item));
    EXPECT_EQ(item, nullptr);
    queue.Enqueue(std::make_unique<int>(3));  // for the leak checker
}

TEST(ConcurrentQueueTest, EveryItemComesOutOnceAndInItsProducersOrder) {
    constexpr int kEach = 10'000;
    ConcurrentQueue<int> queue;
    std::atomic<int> left = 2 * kEach;
    std::vector<int> taken[2];
    std::vector<std::jthread> threads;
    for (const int side : {0, 1}) {
        threads.emplace_back([&, side] {
            for (int i = 0; i < kEach; ++i) queue.Enqueue(side * kEach + i);
        });
        threads.emplace_back([&, side] {
            for (int item; left > 0;) {
                if (!queue.TryDequeue(item)) continue;
                taken[side].push_back(item);
                --left;
            }
        });
    }
    // Joins all threads; the vectors may be read only after this.
    threads.clear();

    for (std::vector<int>& items : taken) {
        // Numbers below 10,000 come from the first producer; after the split, a sorted list means
        // both producers' orders were kept.
        std::ranges::stable_partition(items, [](int item) { return item < kEach; });
        ASSERT_TRUE(std::ranges::is_sorted(items));
    }
    std::vector<int> all, expected(2 * kEach);
    std::ranges::merge(taken[0], taken[1], std::back_inserter(all));
    std::iota(expected.begin(), expected.end(), 0);
    EXPECT_EQ(all, expected);
}

}  // namespace
