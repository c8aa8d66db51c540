using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Builds the balance of the game from its data files.</summary>
public static class ConfigFactory
{
    /// <summary>The files of the balance, each with what it holds.</summary>
    internal static readonly Dictionary<string, Type> Kinds = new()
    {
        ["crop"] = typeof(Dictionary<string, CropConfigData>),
        ["unidentifiedCrop"] = typeof(UnidentifiedCropConfigData),
        ["building"] = typeof(Dictionary<string, BuildingConfigData>),
        ["grid"] = typeof(GridConfigData),
        ["orders"] = typeof(OrdersConfigData),
        ["product"] = typeof(Dictionary<string, ProductConfigData>),
        ["decoration"] = typeof(Dictionary<string, DecorationConfigData>),
        ["animal"] = typeof(Dictionary<string, AnimalConfigData>),
        ["dailyChallenge"] = typeof(DailyChallengeConfigData),
        ["ads"] = typeof(AdsConfigData),
    };

    /// <summary>All balance data but the lessons. A variant replaces some of the standard files by its own.</summary>
    public static ConfigData Create(string? varientKey)
    {
        var folders = FoldersOf(varientKey);
        EngineConsole.Log($"[ConfigFactory] Data variant key: {varientKey}");
        string PathOf(string kind) => GetDataPath(folders[kind], kind);
        var config = new ConfigData
        {
            crops = CropFactory.CreateDefault(PathOf("crop")),
            unidentifiedCrop = UnidentifiedCropFactory.CreateDefault(PathOf("unidentifiedCrop")),
            buildings = BuildingFactory.CreateDefault(PathOf("building")),
            grid = GridUtils.CreateGridConfigData(PathOf("grid")),
            orders = OrderProvider.CreateConfigData(PathOf("orders")),
            products = ProductFactory.CreateDefault(PathOf("product")),
            decoration = DecorationFactory.CreateDefault(PathOf("decoration")),
            animals = AnimalFactory.CreateDefault(PathOf("animal")),
            dailyChallenges = DailyChallengeConfigFactory.CreateDefault(PathOf("dailyChallenge")),
            ads = AdsConfigFactory.CreateDefault(PathOf("ads")),
        };
        DemandLevelsThatEnd(config.orders.xpForNextLevel);
        return config;
    }

    public static string GetDataPath(string folderName, string fileName) => $"Data/{folderName}/{fileName}";

    /// <summary>Which folders there are.</summary>
    internal static DataABTestConfig ReadVariants() => Read<DataABTestConfig>("Data/data_variants");

    /// <summary>A record from a data file that comes with the game.</summary>
    public static T Read<T>(string path)
        where T : class
    {
        var text = Resources.ReadText(path) ?? throw new FileNotFoundException($"The data file '{path}' is missing.");
        try
        {
            return RecordJson.Read<T>(text) ?? throw new FormatException("It is empty.");
        }
        catch (FormatException e)
        {
            throw new FormatException($"The data file '{path}' cannot be read. {e.Message}", e);
        }
    }

    /// <summary>Records by id, in the order of the file.</summary>
    public static Dictionary<string, T> ReadMap<T>(string path) => Read<Dictionary<string, T>>(path);

    /// <summary>A level that needs no experience would be left again and again without end. The first entry counts only where it is the last one too.</summary>
    private static void DemandLevelsThatEnd(float[]? xpForNextLevel)
    {
        var levels = xpForNextLevel ?? [];
        var wrong = Array.FindIndex(levels, Math.Min(1, Math.Max(0, levels.Length - 1)), static xp => !(MathF.Round(xp) >= 1));
        if (wrong >= 0)
        {
            throw new FormatException($"orders: xpForNextLevel needs at least 1 for each level, but entry {wrong} is lower.");
        }
    }

    private static Dictionary<string, string> FoldersOf(string? variantKey)
    {
        var index = ReadVariants();
        var folders = Kinds.Keys.ToDictionary(static kind => kind, _ => index.defaultFolder);
        if (string.IsNullOrEmpty(variantKey))
        {
            return folders;
        }

        if (!index.variants.TryGetValue(variantKey, out var variant))
        {
            EngineConsole.LogWarning($"There is no data variant '{variantKey}'; the standard data is used.");
            return folders;
        }

        foreach (var kind in variant.effectedJsons)
        {
            folders[kind] = variant.folder;
        }

        return folders;
    }
}
