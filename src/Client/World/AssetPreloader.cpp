/*
 * Works through the configured templates one after another: starts a load, lets frames pass until
 * it ends, then has the pool stock the wanted number of copies.
 */
#include "Client/World/AssetPreloader.h"

#include "Engine/Scene/Catalogue.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE(PrewarmedAssetsParameter, FIELD(AssetReference), FIELD(Count));
DESCRIBE_TYPE(PrewarmedAssetsSettings, Asset, FIELD(PrewarmedObjects));

Task<> AssetPreloader::PreloadAssets(Ref<TemplatePool> templatePool, Ref<const PrewarmedAssetsSettings> settings)
{
    for (const PrewarmedAssetsParameter& entry : settings->PrewarmedObjects)
    {
        const std::shared_ptr<AssetLoad> load = Catalogue::Load(entry.AssetReference);
        Disposable(load).AddTo(_loads);
        while (load->GetStatus() == AssetLoad::Status::Loading)
            co_await NextFrame();

        // A load that yields no component and did not end as Loaded matches neither branch, so the
        // loop goes on without a message here.
        if (const Ref<InitializableComponentBase> original = load->Get<InitializableComponentBase>())
            templatePool->Prewarm(*original, entry.Count);
        else if (load->GetStatus() == AssetLoad::Status::Loaded)
            Log::Error("Expected an initialisable component on the root of " + entry.AssetReference);
    }
}
}
