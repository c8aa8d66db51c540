using System.ComponentModel;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The game's options in the debug console. Names and order of the public members define the console's menu.</summary>
public sealed partial class DebugOptions : INotifyPropertyChanged
{
    private const string DebugMode = "Debug Mode";
    private const string Persistence = "Persistance";
    private const string Player = "Player";
    private const string CropSettings = "Crop Settings";
    private const string Offers = "Offers";
    private const int HighestLevel = 11;

    static DebugOptions() => ProcessState.OnReset(static () => Current = null);

    private DebugOptions()
    {
    }

    public event PropertyChangedEventHandler? PropertyChanged;

    /// <summary>The options that are shown in the debug console, or null before the first scene.</summary>
    public static DebugOptions? Current { get; private set; }

    [Category(CropSettings)]
    public int CropLevel
    {
        get;
        set => Change(ref field, value, nameof(CropLevel));
    }

    /// <summary>The index of the crop in the balance data.</summary>
    [Category(CropSettings)]
    public int CropType
    {
        get;
        set => Change(ref field, value, nameof(CropType));
    }

    [Category("Currency")]
    public int SetCoin
    {
        get => PlayerUtils.game.player.softCurrency;
        set
        {
            Change(ref PlayerUtils.game.player.softCurrency, value, nameof(SetCoin));
            UiUtils.UpdateContext();
        }
    }

    [Category("Orders")]
    public int LastGivenOrderId
    {
        get => PlayerUtils.game.player.orders.lastGivenOrderId;
        set => Change(ref PlayerUtils.game.player.orders.lastGivenOrderId, value, nameof(LastGivenOrderId));
    }

    /// <summary>Adds the options to the debug console.</summary>
    public static void Create()
    {
        Current = new DebugOptions();
        DebugConsole.Add(Current);
    }

    [Category(DebugMode)]
    public void DebugMode_ON() => Main.DEBUG_MODE = true;

    [Category(DebugMode)]
    public void DebugMode_OFF() => Main.DEBUG_MODE = false;

    /// <summary>Resets the player's progress and removes all crops. Everything else on the board stays.</summary>
    [Category(Persistence)]
    public void ClearAllData()
    {
        GameServices.GetDB().DeleteAll();
        ClearCrops();
        ForgetProgress(PlayerUtils.game.player);
        AddTomato(new IntVector2(0, 5));
        AddTomato(new IntVector2(1, 5));
    }

    [Category(Persistence)]
    public void ClearAllData_AndQuit()
    {
        SavedGame.Close();
        GameServices.GetDB().DeleteAll();
        GameLoop.RequestQuit();
    }

    [Category(Player)]
    public void Add10XP() => AddXp(10);

    [Category(Player)]
    public void Add100XP() => AddXp(100);

    [Category(Player)]
    public void Add1000XP() => AddXp(1000);

    [Category(CropSettings)]
    public void CreateCrop()
    {
        var crops = ConfigUtils.config.crops;
        var isValidIndex = CropType >= 0 && CropType < crops.Count;
        var id = isValidIndex ? crops.Keys.ElementAt(CropType) : "tomato";
        var level = Math.Clamp(CropLevel, 1, Math.Min(HighestLevel, crops[id].maxLevel));
        CropUtils.BuyCrop(id, level, false);
    }

    /// <summary>Upgrades the crop that is selected in the info panel.</summary>
    [Category(CropSettings)]
    public void UpgradeCrop()
    {
        if (UiUtils.Crop.GetCurrentCrop() is { IsEnabled: true } crop)
        {
            CropUtils.UpgradeCrop(crop, 1);
            UiUtils.UpdateContext();
        }
    }

    [Category("Currency")]
    public void Add_100000_Coin() => PlayerUtils.EarnSoftCurrency(100_000);

    [Category("Inventory")]
    public void Add_10000_Items()
    {
        foreach (var id in ConfigUtils.config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(id, 10_000);
        }
    }

    [Category(Offers)]
    public void ResetStarterPack_AndQuit() => GameLoop.RequestQuit();

    [Category(Offers)]
    public void ResetBoosterPack_AndQuit() => GameLoop.RequestQuit();

    [Category(Offers)]
    public void ResetAllOffers_AndQuit() => GameLoop.RequestQuit();

    [Category("DailyChallenges")]
    public void ResetDailyChallenges_AndQuit()
    {
        PlayerUtils.game.player.dailyChallenge = null;
        GameLoop.RequestQuit();
    }

    [Category("AB Test")]
    public void LogVariant() => EngineConsole.Log($"ABTEST Variant: {GameServices.GetDB().GetString("data_ab", "")}");

    private static void AddXp(int amount)
    {
        PlayerUtils.AddXp((ulong)amount);
        PlayerUtils.game.player.orders.lastGivenOrderId += amount;
    }

    private static void ClearCrops()
    {
        foreach (var crop in Pools.sharedInstance.game!.GetGroup(GameMatcher.Crop).Entities)
        {
            GridUtils.Remove(crop.gridElement.gridEntity, crop.gridElement.origin);
            crop.IsDestroy(true);
        }
    }

    // The flags of the lessons must be reset too, because each save copies them into the player's record.
    private static void ForgetProgress(PlayerData player)
    {
        player.xpLevel = 1;
        player.xpAfterCurrentLevel = 0;
        player.softCurrency = 100;
        player.crops.Clear();
        player.tutorialData = player.tutorialData?.Keys.ToDictionary(static id => id, static _ => false);
        foreach (var lesson in ConfigUtils.config.tutorials ?? [])
        {
            lesson.isCompleted = false;
        }
    }

    private static void AddTomato(IntVector2 position)
    {
        var pool = Pools.sharedInstance.game!;
        var cell = GridUtils.IsFree(pool.gridEntity!, position, IntVector2.one)
            ? position
            : GridUtils.GetRandomEmptyTileWithSize(pool.gridEntity!, IntVector2.one);
        var hasFreeCell = cell.x >= 0;
        if (hasFreeCell)
        {
            CropUtils.CreateCropEntity(pool, cell, CropUtils.CreateCropData("tomato", 2, false));
        }
    }

    private void Change(ref int field, int value, string name)
    {
        field = value;
        PropertyChanged?.Invoke(this, new PropertyChangedEventArgs(name));
    }
}
