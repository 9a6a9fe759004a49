#pragma once

#include <string>
#include <vector>

/// Where files are. Set these before other threads start; no result ends in a slash.
namespace Engine::Paths
{
/// The folder of the running program.
std::string Program();
/// The shipped files: the nearest folder "assets" above the program.
std::string Assets();

/// A second folder whose files are taken before the shipped ones; empty for none.
void SetAssetOverlay(std::string folder);
/// The overlay, if there is one, the shipped files, and those that the build made: "generated" beside `Program`.
std::vector<std::string> AssetFolders();
/// The full path of a file below the asset folders.
std::string Asset(const std::string& relativePath);

/// The folder for everything that is kept for the user. It may not exist yet.
std::string UserData();
void SetUserData(std::string folder);
/// The desktop's usual place for the data of a program called `name`.
std::string DefaultUserData(const std::string& name);
}
