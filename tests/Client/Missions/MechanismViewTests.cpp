#include "Client/Missions/Delivery/Mechanisms/MechanismModel.h"
#include "Client/Missions/MissionWindowTest.h"
#include "Client/Missions/Widgets/SeparatorView.h"
#include "Client/UI/Missions/MechanismView.h"
#include "Client/UI/Missions/MissionUiProvider.h"
#include "Client/UI/Notices/NotificationWindow.h"

using namespace Game;

namespace
{
using SideTaskBar = Testing::MissionWindowTest;

TEST_F(SideTaskBar, PassesAMarkAtItsBorderAndNotBeforeAndKeepsItPassed)
{
    const auto data = Testing::ContentWith(R"({"mechanisms": [{"Id": 1, "Type": "HEATING", "Intervals": [
        {"Border": 10, "Reward": 5}, {"Border": 50, "Reward": 15}, {"Border": 100, "Reward": 30}]}]})");
    const auto model = std::make_shared<MechanismModel>(data->Mechanisms.At(1));
    MechanismView& bar = Make<MissionUiProvider>("templates/hud/Delivery").MechanismView();
    bar.GetSceneObject().Parent()->SetActive(true);
    bar.Init({model, [](std::string_view hint) { return std::string(hint); }}).AddTo(Owner);
    const auto marks = [&] {
        std::string text;
        for (const Ref<SeparatorView>& mark : bar.GetSceneObject().FindAllBelow<SeparatorView>())
            text += At<Label>(*mark, "Text").GetText() + (mark->Passed() ? "! " : " ");
        return text;
    };

    model->SetProgress(9);
    EXPECT_EQ(marks(), "5 10 15 ");
    EXPECT_FALSE(Windows.IsWindowOpened<NotificationWindow>());
    model->SetProgress(10);
    EXPECT_EQ(marks(), "5! 10 15 ");
    EXPECT_TRUE(Windows.IsWindowOpened<NotificationWindow>());
    model->SetProgress(100);
    model->SetProgress(0);
    EXPECT_EQ(marks(), "5! 10! 15! ");
    bar.Dispose();
}
}
