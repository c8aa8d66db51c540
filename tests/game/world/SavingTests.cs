using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests which parts of the farm are saved, and when.</summary>
public sealed class SavingTests : IDisposable
{
    private readonly RunningFarm _farm = new();
    private int _saveCount;

    public SavingTests() => CountSaves();

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData("")]
    [InlineData("dragging")]
    [InlineData("harvesting")]
    public void TheGameIsSavedEvery30SecondsUnlessThePlayerIsDragging(string busy)
    {
        _farm[3, 3]!.isSelected = busy == "dragging";
        _farm.Pool.ReplaceInputStatus(busy == "harvesting" ? InputStatus.HARVESTER : InputStatus.GRID_SELECTING);
        _farm.Host.Run(29);
        Assert.Equal(0, _saveCount);

        _farm.Host.Run(2);
        Assert.Equal(busy.Length == 0 ? 1 : 0, _saveCount);

        _farm[3, 3]!.isSelected = false;
        _farm.Pool.ReplaceInputStatus(InputStatus.GRID_SELECTING);
        _farm.Host.RunFrames();
        Assert.Equal(1, _saveCount);
    }

    /// <summary>Whenever the player's data is saved, for example after an order, the farm is saved as well.</summary>
    [Fact]
    public void ACrashNeverLosesABuildingThatWasPaidFor()
    {
        _farm.Player.softCurrency = 100;
        _farm.Player.xpLevel = 3;
        _farm.BuyAllTiles();
        Assert.True(BuildingUtils.BuyBuilding("bakery"));

        CropUtils.SellCrop(_farm[3, 3] is { hasCrop: true } crop ? crop : _farm[2, 2]!, takeReward: true);
        var gold = _farm.Player.softCurrency;
        PlayerUtils.Save();
        _farm.Host.Run(20);
        _farm.Player.softCurrency = 7;

        _farm.RestartAfterCrash();
        Assert.Equal(gold, _farm.Player.softCurrency);
        Assert.Single(_farm.Pool.GetGroup(GameMatcher.Building).Entities);
        Assert.Single(_farm.Pool.GetGroup(GameMatcher.Crop).Entities);
    }

    [Fact]
    public void AFailedSaveIsLoggedAndRepeated()
    {
        _farm.Player.softCurrency = 55;
        PlayerUtils.Save();
        _farm.Player.softCurrency = 66;
        _farm.Player.dailyChallenge = new DailyChallenge { endDate = DateTime.MaxValue, orders = [new UnwritableOrder()] };
        _farm.Host.Run(31);
        Assert.Contains(_farm.Log, static message => message.StartsWith("The game could not be saved", StringComparison.Ordinal));
        Assert.Equal(1, _saveCount);

        _farm.Player.dailyChallenge = null;
        _farm.Host.Run(31);
        Assert.Equal(2, _saveCount);

        _farm.RestartAfterCrash();
        Assert.Equal(66, _farm.Player.softCurrency);
    }

    [Fact]
    public void DeletedDataIsNotRestored()
    {
        _farm.Player.softCurrency = 12345;
        PlayerUtils.Save();
        SavedGame.DisableSaving();
        GameServices.GetDB().DeleteAll();
        _farm.Host.Run(31);
        _farm.Host.PauseFor(TimeSpan.FromHours(1));
        _farm.Restart();
        Assert.NotEqual(12345, _farm.Player.softCurrency);
        Assert.Equal(2, _farm[3, 3]!.crop.data.level);
    }

    [Theory]
    [InlineData("player")]
    [InlineData("worlddatakey")]
    public void AnUnreadableRecordIsBackedUpAndReplaced(string key)
    {
        _farm.Player.softCurrency = 777;
        _farm.Player.hasPermanentSeedBoost = true;
        _farm.Drop(_farm[2, 2]!, 4, 2);
        _farm.Restart();
        GameServices.GetDB().SetString(key, "{\"softCurrency\": 777, \"tiles\": [{", flush: true);
        _farm.RestartAfterCrash();
        Assert.Equal(key != "player", _farm.Player.softCurrency == 777);
        Assert.Equal(key == "player", _farm[4, 2] != null);
        Assert.Equal(key != "player", _farm.Pool.hasSeedBoost);
        Assert.StartsWith("{\"softCurrency\": 777", GameServices.GetDB().GetString(key + "_unreadable", ""), StringComparison.Ordinal);

        _farm.Log.Clear();
        _farm.Restart();
        Assert.DoesNotContain(_farm.Log, static message => message.Contains("cannot be read", StringComparison.Ordinal));
    }

    /// <summary>After an update, the game may be able to read the record again.</summary>
    [Theory]
    [InlineData(9, 777)]
    [InlineData(11, 40)]
    public void ABackedUpRecordIsRestoredUnlessThePlayerHasProgressedFurther(int levelSince, int gold)
    {
        _farm.Player.softCurrency = 777;
        _farm.Player.xpLevel = 10;
        PlayerUtils.Save();
        var storage = GameServices.GetDB();
        storage.SetString("player_unreadable", storage.GetString("player", null), flush: true);
        _farm.Player.softCurrency = 40;
        _farm.Player.xpLevel = levelSince;
        _farm.Player.hasRemoveAds = true;
        _farm.Restart();
        Assert.Equal(gold, _farm.Player.softCurrency);
        Assert.True(_farm.Player.hasRemoveAds);

        _farm.Player.xpLevel = 1;
        _farm.Restart();
        Assert.Equal(1, _farm.Player.xpLevel);
    }

    /// <summary>Developers and tests create farms manually, without the rest of the game.</summary>
    [Fact]
    public void AManuallyCreatedFarmCanBeSaved()
    {
        using var farm = new ManualFarm();
        farm.AddCrop("wheat", level: 2, x: 1, y: 3);
        farm.Pool.ReplaceSeedBoost(120);
        PlayerUtils.Save();
        Assert.Equal(120, farm.Player.seedBoostTimer);
        Assert.Null(SavedGame.ReadWorld());

        WorldUtils.Save();
        Assert.Equal(new IntVector2(1, 3), Assert.Single(SavedGame.ReadWorld()!.crops).gridPosition);
    }

    private void CountSaves() => GameServices.GetDB().AddListener("worlddatakey", (_, _) => _saveCount++);

    private sealed class UnwritableOrder : DailyChallengeOrder
    {
        public string Name => throw new InvalidOperationException("It has no name.");
    }
}
