/*
 * Gives most kinds of balance data a named loader that fixes the record type and leaves the
 * reading to ConfigFactory. ConfigFactory.Create calls them with paths such as "Data/folder/crop",
 * without the extension. A missing file or bad content raises an exception there, which passes
 * through unchanged.
 */
namespace Vrelworks.Orchado;

public static class CropFactory
{
    /// <summary>
    /// The records are structs, so an entry read from the dictionary is a copy, and changing its
    /// fields leaves the dictionary as it was.
    /// </summary>
    public static Dictionary<string, CropConfigData> CreateDefault(string path) => ConfigFactory.ReadDictionary<CropConfigData>(path);
}

public static class UnidentifiedCropFactory
{
    public static UnidentifiedCropConfigData CreateDefault(string path) => ConfigFactory.Read<UnidentifiedCropConfigData>(path);
}

public static class BuildingFactory
{
    public static Dictionary<string, BuildingConfigData> CreateDefault(string path) =>
        ConfigFactory.ReadDictionary<BuildingConfigData>(path);
}

public static class DecorationFactory
{
    public static Dictionary<string, DecorationConfigData> CreateDefault(string path) =>
        ConfigFactory.ReadDictionary<DecorationConfigData>(path);
}

public static class AnimalFactory
{
    public static Dictionary<string, AnimalConfigData> CreateDefault(string path) => ConfigFactory.ReadDictionary<AnimalConfigData>(path);
}

public static class ProductFactory
{
    public static Dictionary<string, ProductConfigData> CreateDefault(string path) => ConfigFactory.ReadDictionary<ProductConfigData>(path);
}

public static class DailyChallengeConfigFactory
{
    public static DailyChallengeConfigData CreateDefault(string path) => ConfigFactory.Read<DailyChallengeConfigData>(path);
}

public static class AdsConfigFactory
{
    public static AdsConfigData CreateDefault(string path) => ConfigFactory.Read<AdsConfigData>(path);
}
