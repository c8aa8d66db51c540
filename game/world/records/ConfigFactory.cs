using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Loads the balance data from the data files.</summary>
public static class ConfigFactory
{
    /// <summary>Maps the names of the balance data files to the types of their contents.</summary>
    internal static readonly Dictionary<string, Type> DataTypes = new()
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

    /// <summary>Loads all balance data except the tutorial lessons.</summary>
    /// <param name="varientKey">
    /// The name of an A/B test variant, which replaces some of the standard files, or null for the standard data.
    /// </param>
    public static ConfigData Create(string? varientKey)
    {
        var folders = GetFolders(varientKey);
        EngineConsole.Log($"[ConfigFactory] Data variant key: {varientKey}");
        string GetPath(string fileName) => GetDataPath(folders[fileName], fileName);
        var config = new ConfigData
        {
            crops = CropFactory.CreateDefault(GetPath("crop")),
            unidentifiedCrop = UnidentifiedCropFactory.CreateDefault(GetPath("unidentifiedCrop")),
            buildings = BuildingFactory.CreateDefault(GetPath("building")),
            grid = GridUtils.CreateGridConfigData(GetPath("grid")),
            orders = OrderProvider.CreateConfigData(GetPath("orders")),
            products = ProductFactory.CreateDefault(GetPath("product")),
            decoration = DecorationFactory.CreateDefault(GetPath("decoration")),
            animals = AnimalFactory.CreateDefault(GetPath("animal")),
            dailyChallenges = DailyChallengeConfigFactory.CreateDefault(GetPath("dailyChallenge")),
            ads = AdsConfigFactory.CreateDefault(GetPath("ads")),
        };
        ValidateExperiencePerLevel(config.orders.xpForNextLevel);
        return config;
    }

    public static string GetDataPath(string folderName, string fileName) => $"Data/{folderName}/{fileName}";

    /// <summary>Reads the list of folders with balance data: the standard folder, and one for each A/B test variant.</summary>
    internal static DataABTestConfig ReadVariants() => Read<DataABTestConfig>("Data/data_variants");

    /// <summary>Reads a record from one of the game's data files.</summary>
    /// <exception cref="FormatException">The file is empty, or contains invalid JSON or a value of the wrong type.</exception>
    public static T Read<T>(string path)
        where T : class
    {
        var text = Resources.ReadText(path) ?? throw new FileNotFoundException($"The data file '{path}' is missing.");
        return Parse<T>(path, text);
    }

    /// <summary>Parses the content of a data file.</summary>
    /// <inheritdoc cref="Read"/>
    internal static T Parse<T>(string path, string text)
        where T : class
    {
        try
        {
            return RecordJson.Read<T>(text) ?? throw new FormatException($"The data file '{path}.json' is empty.");
        }
        catch (JsonFormatException e)
        {
            throw new FormatException($"The data file '{path}.json' cannot be read. Check the value of '{e.Path}' in line {e.Line}.", e);
        }
    }

    /// <summary>Reads a data file that maps IDs to records. The dictionary preserves the order of the file.</summary>
    public static Dictionary<string, T> ReadDictionary<T>(string path) => Read<Dictionary<string, T>>(path);

    /// <summary>
    /// Throws if a player level requires no experience, because the player's level would then rise endlessly. Ignores the first entry,
    /// which is unused, unless it is the only one.
    /// </summary>
    private static void ValidateExperiencePerLevel(float[]? xpForNextLevel)
    {
        var experiencePerLevel = xpForNextLevel ?? [];
        var firstUsedIndex = experiencePerLevel.Length > 1 ? 1 : 0;
        // The negated comparison also finds NaN.
        var invalidIndex = Array.FindIndex(experiencePerLevel, firstUsedIndex, static xp => !(MathF.Round(xp) >= 1));
        if (invalidIndex >= 0)
        {
            throw new FormatException(
                $"orders: entry {invalidIndex} of xpForNextLevel is {experiencePerLevel[invalidIndex]}, but must be at least 1.");
        }
    }

    /// <summary>Maps the name of each balance data file to its folder. A variant replaces only some of the files.</summary>
    private static Dictionary<string, string> GetFolders(string? variantKey)
    {
        var dataVariants = ReadVariants();
        var folders = DataTypes.Keys.ToDictionary(static fileName => fileName, _ => dataVariants.defaultFolder);
        if (string.IsNullOrEmpty(variantKey))
        {
            return folders;
        }

        if (!dataVariants.variants.TryGetValue(variantKey, out var variant))
        {
            EngineConsole.LogWarning($"There is no data variant '{variantKey}'; the standard data is used.");
            return folders;
        }

        foreach (var fileName in variant.effectedJsons)
        {
            folders[fileName] = variant.folder;
        }

        return folders;
    }
}
