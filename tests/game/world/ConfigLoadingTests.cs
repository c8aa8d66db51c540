/*
 * Gives each test a small data folder on disk and checks what ConfigFactory, ConfigUtils and
 * ConfigCheck make of it. The constructor points the static Resources.Folder to this folder and
 * fills it with standard data and one variant. Tests then overwrite single files through
 * WriteData, which must happen before the data is loaded. Dispose puts the static folder back, so
 * the tests do not influence each other through it.
 */
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests how the balance data is loaded, and the errors for invalid data.</summary>
public sealed class ConfigLoadingTests : IDisposable
{
    /// <summary>
    /// Each of these gets an empty object in the standard folder, so a value that no test writes
    /// keeps its default.
    /// </summary>
    private static readonly string[] FileNames =
        ["crop", "unidentifiedCrop", "building", "grid", "orders", "product", "decoration", "animal", "dailyChallenge", "ads"];

    private readonly HeadlessHost _host = new();
    /// <summary>
    /// Read before the constructor body replaces the folder, so that Dispose can restore it.
    /// </summary>
    private readonly string _originalFolder = Resources.Folder;

    public ConfigLoadingTests()
    {
        ServiceLocator.Instance.LoadServices(new() { [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]) });
        Resources.Folder = Directory.CreateDirectory(Path.Combine(_host.DataFolder, "assets")).FullName;
        foreach (var fileName in FileNames)
        {
            // This has to come before the writes below, because WriteData replaces a file that
            // already exists.
            WriteData($"standard/{fileName}", "{}");
        }

        // The crops are deliberately not in alphabetical order, so a sorted result would differ
        // from the order in the file.
        WriteData("standard/crop", """{"wheat": {"maxLevel": 5, "gridSize": {"x": 1, "y": 2}}, "apple": {}, "beet": {}}""");
        WriteData("standard/orders", """{"everyNthOrderWeighted": 3, "xpForNextLevel": [0, 10]}""");

        // The variant "more levels" replaces only the data of the crops. "moon" is not a kind of data and is ignored.
        WriteData("generous/crop", """{"wheat": {"maxLevel": 9}}""");
        WriteData("data_variants", """
            {"defaultFolder": "standard", "variants": {"more levels": {"folder": "generous", "effectedJsons": ["crop", "moon"]}}}
            """);
    }

    public void Dispose()
    {
        Resources.Folder = _originalFolder;
        _host.Dispose();
    }

    /// <summary>
    /// With "more levels", the crops come from the folder "generous" and wheat has 9 levels.
    /// Without a variant, or with a name that is not listed, the standard value 5 remains.
    /// </summary>
    [Theory]
    [InlineData(null, 5)]
    [InlineData("more levels", 9)]
    [InlineData("unknown", 5)]
    public void AVariantReplacesPartOfTheData(string? variant, int expectedMaxLevel)
    {
        var config = ConfigFactory.Create(variant);
        Assert.Equal(expectedMaxLevel, config.crops["wheat"].maxLevel);

        // The variant has no orders of its own, so the standard ones are used.
        Assert.Equal(3, config.orders.everyNthOrderWeighted);

        // No file contains this value, so it has its default.
        Assert.Equal(10, config.orders.earlyCooldown);
    }

    [Fact]
    public void TheDataIsLoadedOnceAndInOrder()
    {
        Assert.Same(ConfigUtils.config, ConfigUtils.config);
        Assert.Equal(["wheat", "apple", "beet"], ConfigUtils.config.crops.Keys);
        Assert.Equal(new IntVector2(1, 2), ConfigUtils.config.crops["wheat"].gridSize);
    }

    [Fact]
    public void TheBalanceDataIsStoredInItsContext()
    {
        var loadedConfig = ConfigUtils.config;
        var newConfig = new ConfigData();
        // Reading the property above has already loaded the data, so this replaces an existing
        // entry, which the property must then return.
        ContextBuilder.Create().BeginContext("config_context").PutData("config_data", newConfig, updateIfExists: true);
        Assert.Same(newConfig, ConfigUtils.config);

        // Without its context, the data is loaded again.
        Context.Destroy();
        Assert.NotSame(loadedConfig, ConfigUtils.config);
        // The 3 stands in the standard orders file, so the new instance was filled from disk.
        Assert.Equal(3, ConfigUtils.config.orders.everyNthOrderWeighted);
    }

    [Theory]
    [InlineData("grid", "{\"gridSize\": 7", "Data/standard/grid")] // The closing brace is missing.
    [InlineData("orders", "{\"xpForNextLevel\": [10, 0.4]}", "xpForNextLevel")] // A level must require at least one point.
    [InlineData("crop", "{\"wheat\": {\n\"maxLevel\": \"five\"}}", "Check the value of 'wheat.maxLevel' in line 2")]
    public void AnErrorNamesTheInvalidData(string fileName, string invalidJson, string expectedName)
    {
        WriteData("standard/" + fileName, invalidJson);
        var error = Assert.ThrowsAny<FormatException>(static () => ConfigFactory.Create(""));
        Assert.Contains(expectedName, error.Message, StringComparison.Ordinal);
    }

    /// <summary>
    /// The variant does not list "grid", yet a misspelt key in its folder must be reported too.
    /// </summary>
    [Theory]
    [InlineData("standard/crop", "{\n\"wheat\": {\n\"maxLevl\": 5}}", "standard/crop.json, line 3: unknown key 'maxLevl'")]
    [InlineData("generous/grid", "{\"gridSize\": {\n\"z\": 5}}", "generous/grid.json, line 2: unknown key 'z'")]
    [InlineData("player", "{\"xpLevel\": 1,\n\"softCurency\": {\n}}", "player.json, line 2: unknown key 'softCurency'")]
    [InlineData("tutorial", "[{},\n{\"popupTxt\": \"Hello\"}]", "tutorial.json, line 2: unknown key 'popupTxt'")]
    public void AnErrorNamesTheFileAndLineOfAMisspeltKey(string path, string json, string expectedError)
    {
        WriteData("player", "{}");
        WriteData("tutorial", "[]");
        WriteData("customers", "[]");
        // Written last, so that the invalid file replaces a valid one of the same name.
        WriteData(path, json);
        var balanceErrors = ConfigCheck.FindErrors(ConfigFactory.Create(""));
        var lessonErrors = ConfigCheck.FindErrors(lessons: []);
        // The two checks cover different files, so the expected error may come from either.
        // Further errors do not matter.
        Assert.Contains(balanceErrors.Concat(lessonErrors), error => error.StartsWith(expectedError, StringComparison.Ordinal));
    }

    /// <summary>Writes a data file, for example "standard/crop".</summary>
    private static void WriteData(string path, string json)
    {
        var file = Path.Combine(Resources.Folder, "data", path + ".json");
        // File.WriteAllText does not create missing folders.
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, json);
    }
}
