#pragma once

#include "CityGenerator/Graph/RoadGraph.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

namespace Testing
{
/// A graph over nothing.
class GraphTest : public EngineTest
{
protected:
    using RoadSettings = Game::CityGenerator::RoadSettings;
    using ZeltNode = Game::CityGenerator::ZeltNode;
    using ZeltRoad = Game::CityGenerator::ZeltRoad;

    /// Lanes of 3 m and shoulders of 2 m: two lanes make a road of 10 m.
    static RoadSettings Lanes(int count)
    {
        RoadSettings settings;
        settings.Lanes = static_cast<Game::CityGenerator::LaneType>(count / 2);
        settings.LaneWidth = 3;
        settings.LeftShoulderWidth = settings.RightShoulderWidth = 2;
        return settings;
    }

    /// The one that is there, or a new one.
    ZeltNode& Node(Engine::Vector2 place)
    {
        const Engine::Vector3 position = Engine::Vector3::FromXZ(place);
        ZeltNode* found = Graph.FindMasterNode(position);
        return found ? *found : Graph.NewMasterNode(position);
    }

    /// A road from each place to the next. Gives the last.
    ZeltRoad& Lay(std::vector<Engine::Vector2> places, const RoadSettings& settings = Lanes(2))
    {
        Engine::Ref<ZeltRoad> road;
        for (size_t i = 1; i < places.size(); ++i)
        {
            ZeltNode& from = Node(places[i - 1]);
            road = Graph.ConnectNodes(from, Node(places[i]), settings);
        }
        return *road;
    }

    Game::CityGenerator::RoadGraph Graph{Game::CityGenerator::CreateObject("City", nullptr)};
};
}
