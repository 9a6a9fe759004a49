/*
 * Serves the generator's requests for assets from the catalogue, under one resource folder, and
 * passes changes of parent and removals straight to the scene object. `LoadAll` collects names
 * from the asset folders and sends each through `Load`. The one instance is installed while
 * statics are initialised, without a call from the program.
 */
#include "Client/City/GeneratorSupport.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Scene/Catalogue.h"

#include <set>

namespace Game::CityGenerator
{
namespace
{
const std::string ResourceFolder = "ZeltResources/";

/// A city is made from its plan each time, so nothing is recorded for taking a change back.
class GeneratorTools final : public IGeneratorTools
{
    Ref<Object> Load(const std::string& pathInResources) override
    {
        const std::string address = ResourceFolder + pathInResources;
        return Catalogue::Contains(address) ? Catalogue::Get<Object>(address) : nullptr;
    }

    std::vector<Ref<Object>> LoadAll(const std::string& pathInResources) override
    {
        // The set sorts the names and drops repeats, so an asset found in two folders, or as
        // `a.png` and `a.txt`, is loaded once as `a`.
        std::set<std::string> names;
        for (const std::string& folder : Paths::AssetFolders())
            for (const std::string& file : Files::List(folder + "/" + ResourceFolder + pathInResources))
                names.insert(file.substr(0, file.rfind('.')));
        std::vector<Ref<Object>> assets;
        for (const std::string& name : names)
            if (const Ref<Object> asset = Load(pathInResources + "/" + name))
                assets.push_back(asset);
        return assets;
    }

    void RegisterCreated(SceneObject&, std::string_view) override {}
    void RegisterChange(Object&) override {}
    void SetParent(SceneObject& object, SceneObject* newParent) override { object.SetParent(newParent); }
    void Destroy(SceneObject& object) override { object.DestroyImmediate(); }
};

// Whatever program links the generator has its tools.
GeneratorTools tools;
// Stands after `tools`, so it is initialised later and destroyed earlier than the object it refers
// to.
const Disposable installed = IGeneratorTools::Install(tools);
}
}
