#include "Client/City/GeneratorSupport.h"
#include "Engine/Scene/Catalogue.h"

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
        std::vector<Ref<Object>> assets;
        for (const std::string& address : Catalogue::Addresses())
            if (address.starts_with(ResourceFolder + pathInResources + "/"))
                assets.push_back(Catalogue::Get<Object>(address));
        return assets;
    }

    void RegisterCreated(SceneObject&, std::string_view) override {}
    void RegisterChange(Object&) override {}
    void SetParent(SceneObject& object, SceneObject* newParent) override { object.SetParent(newParent); }
    void Destroy(SceneObject& object) override { object.DestroyImmediate(); }
};

// Whatever program links the generator has its tools.
GeneratorTools tools;
const Disposable installed = IGeneratorTools::Install(tools);
}
}
