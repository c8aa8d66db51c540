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
    private static readonly string[] Kinds =
        ["crop", "unidentifiedCrop", "building", "grid", "orders", "product", "decoration", "animal", "dailyChallenge", "ads"];

    private readonly HeadlessHost _host = new();
    private readonly string _shipped = Resources.Folder;

    public ConfigLoadingTests()
    {
        ServiceLocator.Instance.LoadServices(new() { [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]) });
        Resources.Folder = Directory.CreateDirectory(Path.Combine(_host.DataFolder, "assets")).FullName;
        foreach (var kind in Kinds)
        {
            Write($"standard/{kind}", "{}");
        }

        Write("standard/crop", """{"wheat": {"maxLevel": 5, "gridSize": {"x": 1, "y": 2}}, "apple": {}, "beet": {}}""");
        Write("standard/orders", """{"everyNthOrderWeighted": 3, "xpForNextLevel": [0, 10]}""");
        Write("generous/crop", """{"wheat": {"maxLevel": 9}}""");
        Write("data_variants", """{"defaultFolder": "standard", "variants": {"b": {"folder": "generous", "effectedJsons": ["crop", "moon"]}}}""");
    }

    public void Dispose()
    {
        Resources.Folder = _shipped;
        _host.Dispose();
    }

    [Theory]
    [InlineData(null, 5)]
    [InlineData("b", 9)]
    [InlineData("unknown", 5)]
    public void AVariantReplacesPartOfTheData(string? variant, int maxLevel)
    {
        var config = ConfigFactory.Create(variant);
        Assert.Equal(maxLevel, config.crops["wheat"].maxLevel);
        Assert.Equal(3, config.orders.everyNthOrderWeighted);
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
        var standard = ConfigUtils.config;
        var other = new ConfigData();
        ContextBuilder.Create().BeginContext("config_context").PutData("config_data", other, updateIfExists: true);
        Assert.Same(other, ConfigUtils.config);

        Context.Destroy();
        Assert.NotSame(standard, ConfigUtils.config);
        Assert.Equal(3, ConfigUtils.config.orders.everyNthOrderWeighted);
    }

    [Theory]
    [InlineData("grid", "{\"gridSize\": 7", "Data/standard/grid")]
    [InlineData("orders", "{\"xpForNextLevel\": [10, 0.4]}", "xpForNextLevel")]
    public void AnErrorNamesTheInvalidData(string kind, string text, string expected)
    {
        Write("standard/" + kind, text);
        var error = Assert.ThrowsAny<FormatException>(() => ConfigFactory.Create(""));
        Assert.Contains(expected, error.Message, StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("standard/crop", "{\n\"wheat\": {\n\"maxLevl\": 5}}", "standard/crop.json, line 3: unknown key 'maxLevl'")]
    [InlineData("generous/grid", "{\"gridSize\": {\n\"z\": 5}}", "generous/grid.json, line 2: unknown key 'z'")]
    [InlineData("player", "{\"xpLevel\": 1,\n\"softCurency\": {\n}}", "player.json, line 2: unknown key 'softCurency'")]
    [InlineData("tutorial", "[{},\n{\"popupTxt\": \"Hello\"}]", "tutorial.json, line 2: unknown key 'popupTxt'")]
    public void AnErrorNamesTheFileAndLineOfAMisspeltKey(string path, string text, string expected)
    {
        Write("player", "{}");
        Write("tutorial", "[]");
        Write("customers", "[]");
        Write(path, text);
        var faults = ConfigCheck.FindErrors(ConfigFactory.Create("")).Concat(ConfigCheck.FindErrors([]));
        Assert.Contains(faults, fault => fault.StartsWith(expected, StringComparison.Ordinal));
    }

    private void Write(string path, string text)
    {
        var file = Path.Combine(Resources.Folder, "data", path + ".json");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }
}
