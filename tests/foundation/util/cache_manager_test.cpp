/*
 * Stores small pictures under a name and a folder and checks when they expire and where their
 * files lie, moving the clock instead of waiting.
 */
#include "foundation/util/cache_manager.h"

#include "engine/system/files.h"
#include "support/engine_test.h"

using namespace std::chrono_literals;

namespace {

using CacheManagerTest = EngineTest;

constexpr unsigned kWeek = 604'800;

TEST_F(CacheManagerTest, APictureLivesFromItsLastWrite) {
    const Pixel colour{9, 8, 7, 255};
    CacheManager::setTextureNamed(Pixels(1, 1), "me", "faces");
    Clock::SetUtcNow(Clock::UtcNow() + 1h);
    CacheManager::setTextureNamed(Pixels(3, 2, colour), "me", "faces");
    // Now 604,800 seconds after the second write, exactly the limit, which still counts as fresh;
    // from the first write it would be an hour too much.
    Clock::SetUtcNow(Clock::UtcNow() + 168h);
    EXPECT_EQ(CacheManager::textureNamed("me", "faces", kWeek).value().At(2, 1), colour);

    Clock::SetUtcNow(Clock::UtcNow() + 1s);
    EXPECT_TRUE(CacheManager::textureNamed("me", "faces", 0));
    // Too old by a second, so the picture is dropped, and even age 0, which sets no limit, finds
    // nothing afterwards.
    EXPECT_FALSE(CacheManager::textureNamed("me", "faces", kWeek));
    EXPECT_FALSE(CacheManager::textureNamed("me", "faces", 0));
}

TEST_F(CacheManagerTest, WhatIsNoPictureIsDeletedAndNoNameLeavesTheCache) {
    const Files::Path file = CacheManager::PathForName("../../me", "..");
    EXPECT_EQ(file.lexically_normal().parent_path().parent_path(), options.cacheFolder);
    Files::Write(file, "<html>");
    EXPECT_FALSE(CacheManager::textureNamed("../../me", "..", 0));
    EXPECT_FALSE(Files::Exists(file));
}

}  // namespace
