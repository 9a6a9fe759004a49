#pragma once

#include "Engine/Reactive/ReactiveDictionary.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/Sections/Profile.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// How far the player has come in the tutorial. A step that was never reported is absent.
class UserTutorial final : public UserPart<TutorialDiff>
{
public:
    /// A step of the chain that every new player follows.
    class TutorialHardStep
    {
    public:
        explicit TutorialHardStep(std::string code) : _code(std::move(code)) {}

        const std::string& Code() const { return _code; }
        const ReadOnlyProperty<int>& Progress() const { return _progress; }

    private:
        friend UserTutorial;

        std::string _code;
        ReactiveProperty<int> _progress;
    };

    /// A hint that is shown once.
    class TutorialSoftStep
    {
    public:
        explicit TutorialSoftStep(std::string code) : _code(std::move(code)) {}

        const std::string& Code() const { return _code; }
        const ReadOnlyProperty<bool>& Complete() const { return _complete; }

    private:
        friend UserTutorial;

        std::string _code;
        ReactiveProperty<bool> _complete;
    };

    explicit UserTutorial(const UserServices& services);

    const ReactiveDictionary<std::string, std::shared_ptr<TutorialHardStep>>& HardSteps() const { return _hardSteps; }
    const ReactiveDictionary<std::string, std::shared_ptr<TutorialSoftStep>>& SoftSteps() const { return _softSteps; }

    RpcCall ReportHardProgress(const std::string& step, int progress);
    RpcCall ReportSoftComplete(const std::string& step);

private:
    void Apply(const TutorialDiff& section) override;

    ReactiveDictionary<std::string, std::shared_ptr<TutorialHardStep>> _hardSteps;
    ReactiveDictionary<std::string, std::shared_ptr<TutorialSoftStep>> _softSteps;
};
}
