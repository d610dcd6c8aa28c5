#include <pwd.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

#include "engine/system/assets.h"
#include "engine/system/data_folder.h"
#include "engine/system/database.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "support/engine_test.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class PreferencesTest : public EngineTest {
protected:
    // In place, as a disk would do it.
    static void Overwrite(const Files::Path& path, std::size_t offset, std::string_view bytes) {
        std::fstream(path, std::ios::in | std::ios::out | std::ios::binary).seekp(offset) << bytes;
    }
    static void Ruin(const Files::Path& path) { Overwrite(path, 0, "no database"); }

    const Files::Path file = Files::PathOf(Folder::Persistent, "preferences.db");
    const Files::Path copy = Files::PathOf(Folder::Persistent, "preferences.db.last-good");
};

// Root may write everything. From here on the folder is another user's, and so is the program.
class AsOrdinaryUser {
public:
    explicit AsOrdinaryUser(const fs::path& home) {
        if (!_wasRoot) return;
        constexpr uid_t kNobody = 65534;
        EXPECT_EQ(chown(home.c_str(), kNobody, -1), 0);
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(home))
            EXPECT_EQ(chown(entry.path().c_str(), kNobody, -1), 0);
        EXPECT_EQ(seteuid(kNobody), 0);
    }
    ~AsOrdinaryUser() { EXPECT_EQ(seteuid(_wasRoot ? 0 : geteuid()), 0); }

private:
    const bool _wasRoot = geteuid() == 0;
};

// No file can grow beyond that.
class FullDisk {
public:
    explicit FullDisk(rlim_t room) {
        getrlimit(RLIMIT_FSIZE, &_former);
        const rlimit tight{room, _former.rlim_max};
        _formerHandler = std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &tight);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &_former);
        std::signal(SIGXFSZ, _formerHandler);
    }

private:
    rlimit _former;
    void (*_formerHandler)(int);
};

using DatabaseTest = PreferencesTest;
using FilesTest = EngineTest;

TEST_F(PreferencesTest, ValuesKeepTheirTypeOverARestart) {
    const std::string awkward("a\0'); --\xFF", 9);
    Preferences::SetInt("", -3);
    Preferences::SetFloat("whole", 2);
    Preferences::SetString(awkward, awkward);
    Preferences::SetString("digits", "12");
    Preferences::SetString("empty", "");
    Restart();
    EXPECT_EQ(Preferences::GetInt(""), -3);
    EXPECT_EQ(Preferences::GetFloat("whole"), 2);
    EXPECT_EQ(Preferences::GetString(awkward), awkward);
    EXPECT_EQ(Preferences::GetInt("digits", 7), 7);
    EXPECT_EQ(Preferences::GetString("empty", "absent"), "");

    Preferences::DeleteKey("whole");
    Restart();
    EXPECT_FALSE(Preferences::HasKey("whole"));
    Preferences::DeleteAll();
    Preferences::SetInt("digits", 1);
    Restart();
    EXPECT_FALSE(Preferences::HasKey(""));
    EXPECT_EQ(Preferences::GetInt("digits"), 1);
}

TEST_F(PreferencesTest, APauseFlushes) {
    Preferences::SetInt("before", 1);
    Running().SetPaused(true);
    Preferences::SetInt("after", 1);
    RestartWithoutQuit();
    EXPECT_TRUE(Preferences::HasKey("before"));
    EXPECT_FALSE(Preferences::HasKey("after"));
}

TEST_F(PreferencesTest, AFrameIsCommittedWholeAtItsEndWithWhatTheHookAdds) {
    struct Last : Component {
        void OnDestroyed() override { Preferences::SetInt("last", 1); }
    };
    Preferences::SetInt("earlier", 1);
    Frames();
    int commits = 0;
    Preferences::OnCommitting().Add(this, [&] {
        ++commits;
        Preferences::SetInt("goods", Preferences::GetInt("mark"));
        Preferences::Flush();
    });
    Timers::After(this, 0.001f, [&] {
        Preferences::SetInt("mark", 5);
        Preferences::Flush();
        Spawn<Last>().Object().Destroy();
    });
    Frames();
    EXPECT_EQ(commits, 1);
    RestartWithoutQuit();
    EXPECT_EQ(Preferences::GetInt("goods"), 5);
    EXPECT_TRUE(Preferences::HasKey("earlier") && Preferences::HasKey("mark") && Preferences::HasKey("last"));
}

[[noreturn]] void CountForEver(int reports) {
    for (int count = Preferences::GetInt("count") + 1;; ++count) {
        Preferences::SetInt("count", count);
        Preferences::SetString("copy", std::string(20'000, 'x') + ToText(count));
        Preferences::Flush();
        if (write(reports, &count, sizeof count) < 0) _exit(1);
    }
}

TEST_F(PreferencesTest, AKillLosesNothingFlushedAndSplitsNoFlush) {
    for (int round = 1; round <= 5; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) CountForEver(ends[1]);
        close(ends[1]);
        int flushed = 0;
        for (int reports = 1; read(ends[0], &flushed, sizeof flushed) > 0; ++reports) {
            if (reports != round * 7) continue;
            usleep(round * 130);
            kill(child, SIGKILL);
        }
        close(ends[0]);
        waitpid(child, nullptr, 0);

        const int count = Preferences::GetInt("count");
        EXPECT_GE(flushed, round * 7);
        EXPECT_GE(count, flushed);
        EXPECT_EQ(Preferences::GetString("copy").substr(20'000), ToText(count));
        RestartWithoutQuit();
    }
}

TEST_F(PreferencesTest, ADamagedFileIsSetAsideAndTheLastGoodCopyTakesItsPlace) {
    const std::pair<const char*, Callback> damages[] = {
        {"the first bytes", [&] { Ruin(file); }},
        {"the write version", [&] { Overwrite(file, 18, "x"); }},
        {"the schema format", [&] { Overwrite(file, 47, "x"); }},
        {"a column's name", [&] { Overwrite(file, Files::Read(file)->find("value)"), "x"); }},
        {"the second page", [&] { Overwrite(file, 4096, std::string(4096, 'x')); }},
        {"cut short", [&] { fs::resize_file(file, 4096); }},
        {"emptied", [&] { fs::resize_file(file, 0); }},
        {"gone", [&] { fs::remove(file); }},
    };
    int number = 0;
    for (const auto& [what, damage] : damages) {
        SCOPED_TRACE(what);
        Preferences::SetInt("number", ++number);
        Restart();
        damage();
        const std::optional<std::string> bytes = Files::Read(file);

        EXPECT_EQ(Preferences::GetInt("number"), number);
        EXPECT_TRUE(Preferences::WasRestored());
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("damaged")));
        EXPECT_EQ(Files::Read(Format("{0}.damaged-{1}", file.string(), number)), bytes);
        Preferences::SetInt("number", -number);
        Frames();
        RestartWithoutQuit();
        EXPECT_EQ(Preferences::GetInt("number"), -number);
        EXPECT_FALSE(Preferences::WasRestored());
    }
}

TEST_F(PreferencesTest, WithTheCopyDamagedTooTheyStartEmpty) {
    Preferences::SetInt("old", 1);
    Restart();
    Ruin(file);
    Ruin(copy);
    EXPECT_FALSE(Preferences::HasKey("old") || Preferences::WasRestored());
    EXPECT_EQ(TakeErrors().size(), 2u);
    Preferences::SetInt("new", 1);
    Restart();
    EXPECT_TRUE(Preferences::HasKey("new"));
}

TEST_F(PreferencesTest, DamageInMidRunIsMendedFromMemory) {
    Preferences::SetInt("deleted", 1);
    Restart();
    Preferences::DeleteKey("deleted");
    Preferences::SetInt("new", 1);
    Frames();
    Overwrite(file, 47, "x");
    Restart();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("damaged")));
    EXPECT_TRUE(Preferences::HasKey("new"));
    EXPECT_FALSE(Preferences::HasKey("deleted") || Preferences::WasRestored());
}

TEST_F(PreferencesTest, WhatCouldNotBeReadIsNeverWritten) {
    Preferences::SetInt("games", 300);
    Restart();
    const Files::Path away = file.string() + ".away";
    fs::rename(file, away);
    fs::create_directory(file);
    Preferences::SetInt("games", Preferences::GetInt("games") + 1);
    EXPECT_TRUE(Program::WantsToQuit());
    EXPECT_THAT(UnreadableData::Explanation().value_or(""),
                testing::AllOf(HasSubstr(file.string()), HasSubstr("Is a directory")));

    fs::remove(file);
    fs::rename(away, file);
    Frames();
    Restart();
    EXPECT_EQ(Preferences::GetInt("games"), 300);
    EXPECT_FALSE(Preferences::WasRestored());
}

TEST_F(PreferencesTest, WriteProtectedOnesAreNamedAndNotPlayedOn) {
    Preferences::SetInt("games", 300);
    Restart();
    const AsOrdinaryUser user(options.persistentFolder.parent_path());
    fs::permissions(file, fs::perms::owner_read);
    Preferences::Load();
    EXPECT_TRUE(Program::WantsToQuit());
    EXPECT_THAT(UnreadableData::Explanation().value_or(""),
                testing::AllOf(HasSubstr(file.string()), HasSubstr("write-protected")));

    // Its copy is as protected as it was, but what is made of it can be written.
    fs::rename(file, copy);
    Restart();
    EXPECT_EQ(Preferences::GetInt("games"), 300);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("it is gone")));
}

TEST_F(PreferencesTest, AfterAWipeOnlyTheKeptComeBack) {
    Preferences::SetInt("old", 1);
    Preferences::SetInt("kept", 1);
    Restart();
    Preferences::OnCommitting().Add(this, [] { Preferences::SetInt("old", 1); });
    Preferences::Wipe({"kept"});
    Preferences::SetInt("kept", 2);
    Frames();
    RestartWithoutQuit();
    Ruin(file);
    EXPECT_FALSE(Preferences::HasKey("old"));
    EXPECT_EQ(Preferences::GetInt("kept"), 1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("damaged")));
}

TEST_F(DatabaseTest, TheCopyIsRenewedOnOpeningAndAtTheQuitButNeverFromDamage) {
    const auto restoredRows = [&] {
        Ruin(file);
        Database database(file);
        EXPECT_TRUE(database.WasRestored());
        EXPECT_EQ(TakeErrors().size(), 1u);
        return database.Run("SELECT * FROM t").size();
    };
    Database(file).Run("CREATE TABLE t AS SELECT 1");
    Database(file).Run("INSERT INTO t VALUES (2)");
    EXPECT_EQ(restoredRows(), 1u);

    for (const bool damaged : {false, true}) {
        {
            Database database(file);
            database.Run("INSERT INTO t VALUES (3)");
            if (damaged) Overwrite(file, 47, "x");
            Running().AnnounceQuit();
        }
        EXPECT_EQ(restoredRows(), 2u);
    }
}

TEST_F(DatabaseTest, WhatIsDeletedInMidRunIsWrittenAnewAtTheQuit) {
    for (const bool wholeFolder : {false, true}) {
        {
            Database database(file);
            database.Run("CREATE TABLE t AS SELECT 1");
            wholeFolder ? fs::remove_all(options.persistentFolder) : fs::remove(file);
            database.Run("INSERT INTO t VALUES (2)");
            Running().AnnounceQuit();
        }
        Database database(file);
        EXPECT_FALSE(database.WasRestored());
        EXPECT_EQ(database.Run("SELECT * FROM t").size(), 2u);
        database.Run("DROP TABLE t");
    }
}

TEST_F(DatabaseTest, OneThatNeverHadRoomForATableIsNotTakenForThePlayersData) {
    for (const rlim_t room : {0, 1, 2, 4, 7}) {
        SCOPED_TRACE(room);
        {
            const FullDisk disk(room * 4096);
            for (int i = 0; i < 3; ++i) EXPECT_THROW(Database(file).Run("CREATE TABLE t AS SELECT 1"), DatabaseError);
        }
        std::ofstream(file.string() + "-wal") << std::string(2 * 4096, '\0');  // a kill leaves a log that was only begun
        EXPECT_FALSE(Database::IsStored(file));
        EXPECT_EQ(UnreadableData::Explanation(), std::nullopt);
        Database(file).Run("CREATE TABLE t AS SELECT 1");
        EXPECT_TRUE(Database::IsStored(file));
        fs::remove_all(options.persistentFolder);
    }
}

TEST_F(DatabaseTest, OneGameAtATimeHasTheFolderWhichIsPrivateAndClean) {
    const Files::Path own = Files::PathOf(Folder::Persistent, "Streams/own");
    Files::Write(own, "");
    Files::Write(own.parent_path() / ".draft-x7Yz09", "what a kill has left");
    fs::permissions(options.persistentFolder, fs::perms::all);

    std::optional<DataFolderLock> first(options.persistentFolder);
    EXPECT_THROW(DataFolderLock{options.persistentFolder}, std::runtime_error);
    first.reset();
    EXPECT_NO_THROW(DataFolderLock{options.persistentFolder});
    EXPECT_EQ(fs::status(options.persistentFolder).permissions(), fs::perms::owner_all);
    EXPECT_TRUE(Files::Exists(own));
    EXPECT_EQ(std::distance(fs::directory_iterator(own.parent_path()), {}), 1);
}

TEST_F(DatabaseTest, ThePlayersFolderNeverDependsOnWhereTheGameIsStarted) {
    const fs::path systems = getpwuid(getuid())->pw_dir;
    const auto set = [](const char* name, const char* value) {
        EXPECT_EQ(value ? setenv(name, value, 1) : unsetenv(name), 0);
    };
    const auto keep = [](const char* name) {
        const char* value = std::getenv(name);
        return value ? std::optional<std::string>(value) : std::nullopt;
    };
    const auto formerData = keep("XDG_DATA_HOME"), formerHome = keep("HOME");
    const std::tuple<const char*, const char*, fs::path> cases[] = {
        {"/data", "/home/ada", "/data"},
        {"data", "/home/ada", "/home/ada/.local/share"},
        {"", "", systems / ".local/share"},
        {nullptr, "ada", systems / ".local/share"},
        {nullptr, nullptr, systems / ".local/share"},
    };
    for (const auto& [data, home, expected] : cases) {
        set("XDG_DATA_HOME", data);
        set("HOME", home);
        EXPECT_EQ(ProgramOptions::ForPlayer("game", "").persistentFolder, expected / "game");
    }
    set("XDG_DATA_HOME", formerData ? formerData->c_str() : nullptr);
    set("HOME", formerHome ? formerHome->c_str() : nullptr);
}

TEST_F(PreferencesTest, ChangesWaitUntilTheyCanBeWritten) {
    Files::Write(options.persistentFolder, "a file in the folder's place");
    Preferences::SetInt("kept", 1);
    Preferences::Flush();
    Preferences::Flush();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("can't be written")));
    Files::Delete(options.persistentFolder);
    Restart();
    EXPECT_EQ(Preferences::GetInt("kept"), 1);
}

TEST_F(FilesTest, AreWrittenWholeAndAgeByTheEnginesClock) {
    const auto file = Files::PathOf(Folder::Cache, "queue/b");
    EXPECT_EQ(Files::Read(file), std::nullopt);
    EXPECT_TRUE(Files::CreateNew(file, "first"));
    EXPECT_FALSE(Files::CreateNew(file, "second"));
    EXPECT_EQ(Files::Read(file), "first");
    Files::Write(file, "");
    EXPECT_EQ(Files::Read(file), "");
    EXPECT_THROW(Files::Write(file.parent_path(), "onto a folder"), std::system_error);
    EXPECT_EQ(std::distance(std::filesystem::recursive_directory_iterator(options.cacheFolder), {}), 2);

    Clock::SetUtcNow(Clock::UtcNow() + 48h);
    EXPECT_EQ(Files::Age(file), 48h);
    Files::Write(file.parent_path() / "a", "x");
    EXPECT_THAT(Files::List(file.parent_path()), ElementsAre("a", "b"));
    EXPECT_TRUE(Files::Delete(file));
    EXPECT_FALSE(Files::Delete(file));
}

TEST_F(FilesTest, NamesFromOutsideStayInTheirFolder) {
    for (const char* name : {"..", "../x", "a/../../x", "/etc/passwd"})
        EXPECT_THROW(Files::PathOf(Folder::Cache, name), std::invalid_argument) << name;

    const std::string longName(400, 'x');
    const std::vector<std::string> texts{"", ".", "..", "../x", "a/b", "a%2Fb", "/", longName + "1", longName + "2"};
    for (const std::string& text : texts) Files::Write(Files::PathOf(Folder::Cache, Files::SafeName(text)), text);
    EXPECT_EQ(Files::List(options.cacheFolder).size(), texts.size());
}

struct Ladder {
    std::vector<int> rungs;
    int loads = 0;
    JSON_FIELDS(rungs)
    void OnLoaded() { ++loads; }
};

TEST_F(FilesTest, DataAssetsAreLoadedOnceAndTheirFaultsNamed) {
    options.assetsFolder = options.cacheFolder;
    Restart();
    Files::Write(options.assetsFolder / "data/Ladders/Good.json", R"({"rungs":[1,2]})");
    Files::Write(options.assetsFolder / "data/Bad.json", R"({"rungs":[1,"two"]})");
    Files::Write(options.assetsFolder / "Outside.json", "{}");

    const Ladder& ladder = Assets::Load<Ladder>("Ladders/Good");
    EXPECT_EQ(Assets::Find<Ladder>("Ladders/Good"), &ladder);
    EXPECT_THAT(ladder.rungs, ElementsAre(1, 2));
    EXPECT_EQ(ladder.loads, 1);
    EXPECT_EQ(Assets::Find<Ladder>("../Outside"), nullptr);
    EXPECT_THAT([] { Assets::Load<Ladder>("Bad"); },
                testing::ThrowsMessage<JsonError>(
                    testing::StrEq(R"(assets/data/Bad.json: rungs[1]: expected a whole number, found "two")")));
    EXPECT_THROW(Assets::Load<Ladder>("Missing"), JsonError);
}

}  // namespace
