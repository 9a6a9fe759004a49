#pragma once

#include "Client/ClientComponent.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
/// Shows a phrase in a label while it is enabled. Without a key, or before the client has its phrases, the label stays
/// as it is.
class LocalizedText final : public ClientComponent
{
    OBJECT_TYPE(LocalizedText)

    void SetKey(std::string key);

private:
    void OnEnabled() override;

    std::string _key;
    /// None for the first active one on or below this object, such as a button's caption.
    Ref<Label> _label;
};
}
