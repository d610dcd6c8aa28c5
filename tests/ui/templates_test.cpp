#include "backend/play_fab_manager.h"
#include "support/engine_test.h"
#include "ui/house/pieces.h"

namespace {

using EveryTemplate = EngineTest;

// A picture or font that is missing is an error in the log too.
TEST_F(EveryTemplate, IsBuiltWithoutAnError) {
    const std::vector<std::string> names = Templates::Names();
    ASSERT_THAT(names, testing::IsSupersetOf({"idConfirmationDialog", "idLobbyView"}));
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        if (name.starts_with("DebugConsole/")) {  // its tabs read the account
            PlayFabManager::Signin();
            ASSERT_TRUE(WaitUntil([] { return PlayFabManager::IsLoggedIn(); }));
        }
        Ref<SceneObject> object =
            Templates::Instantiate(name, house::MakeScreen(SceneObject::Create("Screen")).Object());
        ASSERT_TRUE(object);
        Frames(3);
        RestartWithoutQuit();
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    }
}

}  // namespace
