// Copies the phrases that the start-up needs from the shipped game data into their asset file.

#include "Client/Loading/CachedLocalization.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Records.h"
#include "Engine/Scene/Catalogue.h"
#include "WebContent/Content.h"

using namespace Game;

int main()
{
    LogSink::Guard([] {
        CachedLocalization& cache = *Catalogue::Get<CachedLocalization>(CachedLocalization::AssetPath);
        // Fills the cache in memory from the shipped content; the file below is then written from
        // that object.
        cache.UpdatePhrases(*Content::LoadShipped());

        // The type's name goes in first, and the cache's fields follow one by one at the same
        // level.
        Json file = Json::Object({{"Type", CachedLocalization::Desc.Name}});
        const Json fields = Records::ToJson(cache);
        for (const Json& field : fields.Members())
            file.Add(field.Name(), field);
        // Reached only if loading and converting did not throw, so a failure leaves the old file
        // in place.
        Files::Write(Paths::Asset(std::string(CachedLocalization::AssetPath) + ".json"), file.ToIndentedText() + "\n");
    });
    Loop::Reset();
    return LogSink::ErrorCount() == 0 ? 0 : 1;
}
