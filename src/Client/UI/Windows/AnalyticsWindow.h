#pragma once

#include "Analytics/IAnalytics.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
/// A pop-up whose showing, acceptance and rejection are reported. Closing it reports nothing by itself.
template <class Concrete, class Record = Unit>
class AnalyticsWindow : public TypedWindow<Concrete, Record>
{
public:
    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }

protected:
    /// An override calls this first.
    void Init() override
    {
        SendAnalyticsPopup("show");
        Accepted().Subscribe([this] { SendAnalyticsPopup("accept"); }).AddTo(this->Disposables());
        Rejected().Subscribe([this] { SendAnalyticsPopup("reject"); }).AddTo(this->Disposables());
    }

    // Read at each report.
    virtual std::string AnalyticsParameterPopUpID() const = 0;
    virtual std::string AnalyticsParameterShowReason() const = 0;

    // Read once for each showing.
    virtual Observable<> Accepted() const = 0;
    virtual Observable<> Rejected() const = 0;

private:
    void SendAnalyticsPopup(const char* result) const
    {
        this->Client().Analytics->SendPopup(AnalyticsParameterPopUpID(), AnalyticsParameterShowReason(), result);
    }
};
}
