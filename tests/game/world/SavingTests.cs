using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests which parts of the farm are saved, and when.</summary>
public sealed class SavingTests : IDisposable
{
    private const string PlayerKey = "player";
    private const string WorldKey = "worlddatakey";
    private readonly RunningFarm _farm = new();
    private int _saveCount;

    public SavingTests() => CountSaves();

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void TheGameIsSavedEvery30Seconds()
    {
        _farm.Host.Run(29);
        Assert.Equal(0, _saveCount);

        _farm.Host.Run(2);
        Assert.Equal(1, _saveCount);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void TheGameIsNotSavedWhileThePlayerIsDragging(bool isDraggingItem, bool isDraggingHarvester)
    {
        _farm[3, 3]!.isSelected = isDraggingItem;
        _farm.Pool.ReplaceInputStatus(isDraggingHarvester ? InputStatus.HARVESTER : InputStatus.GRID_SELECTING);
        _farm.Host.Run(31);
        Assert.Equal(0, _saveCount);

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

        var soldTomato = _farm.Pool.GetGroup(GameMatcher.Crop).Entities[0];
        CropUtils.SellCrop(soldTomato, takeReward: true);
        var savedGold = _farm.Player.softCurrency;
        PlayerUtils.Save();

        _farm.Host.Run(20);
        const int UnsavedGold = 7;
        _farm.Player.softCurrency = UnsavedGold;
        _farm.RestartAfterCrash();
        Assert.Equal(savedGold, _farm.Player.softCurrency);
        Assert.Single(_farm.Pool.GetGroup(GameMatcher.Building).Entities);
        Assert.Single(_farm.Pool.GetGroup(GameMatcher.Crop).Entities);
    }

    [Fact]
    public void AFailedSaveIsLoggedAndRepeated()
    {
        var failingChallenge = new DailyChallenge { endDate = DateTime.MaxValue, orders = [new UnwritableOrder()] };
        _farm.Player.softCurrency = 55;
        PlayerUtils.Save();
        _farm.Player.softCurrency = 66;
        _farm.Player.dailyChallenge = failingChallenge;

        // The game is saved every 30 seconds.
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

        // Otherwise, the game would be saved every 30 seconds and at each pause.
        _farm.Host.Run(31);
        _farm.Host.PauseFor(TimeSpan.FromHours(1));
        _farm.Restart();
        Assert.NotEqual(12345, _farm.Player.softCurrency);

        // A new farm has a tomato on level 2 there.
        Assert.Equal(2, _farm[3, 3]!.crop.data.level);
    }

    /// <summary>If only the player's record is unreadable, the farm is kept, and vice versa.</summary>
    [Theory]
    [InlineData(PlayerKey, false, true)]
    [InlineData(WorldKey, true, false)]
    public void AnUnreadableRecordIsBackedUpAndReplaced(string recordKey, bool keepsPlayer, bool keepsFarm)
    {
        _farm.Player.softCurrency = 777;
        _farm.Player.hasPermanentSeedBoost = true;
        _farm.Drop(_farm[2, 2]!, 4, 2);
        _farm.Restart();

        const string UnreadableRecord = "{\"softCurrency\": 777, \"tiles\": [{";
        GameServices.GetDB().SetString(recordKey, UnreadableRecord, flush: true);
        _farm.RestartAfterCrash();
        Assert.Equal(keepsPlayer, _farm.Player.softCurrency == 777);
        Assert.Equal(keepsPlayer, _farm.Pool.hasSeedBoost);
        Assert.Equal(keepsFarm, _farm[4, 2] != null);
        Assert.Equal(UnreadableRecord, GameServices.GetDB().GetString(recordKey + "_unreadable", ""));

        _farm.Log.Clear();
        _farm.Restart();
        Assert.DoesNotContain(_farm.Log, static message => message.Contains("cannot be read", StringComparison.Ordinal));
    }

    /// <summary>
    /// A backed-up record may become readable again after an update. It belongs to a player on level 10 with 777 gold, and replaces the
    /// current record unless the current level is higher.
    /// </summary>
    [Theory]
    [InlineData(9, 777)]
    [InlineData(11, 40)]
    public void ABackedUpRecordIsRestoredUnlessThePlayerHasProgressedFurther(int currentLevel, int expectedGold)
    {
        _farm.Player.softCurrency = 777;
        _farm.Player.xpLevel = 10;
        PlayerUtils.Save();

        // The game stores a backup under this key when it cannot read the player's record.
        var storage = GameServices.GetDB();
        storage.SetString("player_unreadable", storage.GetString(PlayerKey, null), flush: true);

        _farm.Player.softCurrency = 40;
        _farm.Player.xpLevel = currentLevel;
        _farm.Player.hasRemoveAds = true;
        _farm.Restart();
        Assert.Equal(expectedGold, _farm.Player.softCurrency);
        Assert.True(_farm.Player.hasRemoveAds);

        // The backup is restored only once.
        _farm.Player.xpLevel = 1;
        _farm.Restart();
        Assert.Equal(1, _farm.Player.xpLevel);
    }

    /// <summary>
    /// Developers and tests can create a farm without the rest of the game. The player and the items of such a farm are saved by separate
    /// calls.
    /// </summary>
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

    private void CountSaves() => GameServices.GetDB().AddListener(WorldKey, (_, _) => _saveCount++);

    /// <summary>An order that makes saving fail, because one of its properties throws.</summary>
    private sealed class UnwritableOrder : DailyChallengeOrder
    {
        public string Name => throw new InvalidOperationException("It has no name.");
    }
}
