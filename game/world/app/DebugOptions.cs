/*
 * Offers the developer console options and actions that change the running game directly. Create
 * makes the instance and hands it to DebugConsole; Main arranges that call for after the first
 * scene. Number options write through SetValue, which also raises PropertyChanged, while most
 * actions work on PlayerUtils.game.player or on the entities in the game pool. They therefore need
 * a loaded player, and the crop actions also need a running farm.
 */
using System.ComponentModel;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// The game's options in the developer console. The console creates its menu from the names and the order of the public members.
/// </summary>
public sealed partial class DebugOptions : INotifyPropertyChanged
{
    private const string DebugModeCategory = "Debug Mode";
    private const string PersistenceCategory = "Persistance";
    private const string PlayerCategory = "Player";
    private const string CropCategory = "Crop Settings";
    private const string OfferCategory = "Offers";
    /// <summary>
    /// Upper limit for crops made by CreateCrop, applied together with the crop's own maxLevel.
    /// </summary>
    private const int MaximumCropLevel = 11;

    /// <summary>
    /// Drops the old instance when static state is reset, so Current is null again until Create
    /// runs.
    /// </summary>
    static DebugOptions() => StaticState.OnReset(static () => Current = null);

    private DebugOptions()
    {
    }

    public event PropertyChangedEventHandler? PropertyChanged;

    /// <summary>The current options, or null before the first scene has been built.</summary>
    public static DebugOptions? Current { get; private set; }

    /// <summary>
    /// Any number is accepted here, because CreateCrop limits it to a valid level. The initial 0
    /// therefore creates a level 1 crop.
    /// </summary>
    [Category(CropCategory)]
    public int CropLevel
    {
        get;
        set => SetValue(ref field, value, nameof(CropLevel));
    }

    /// <summary>The crop that <see cref="CreateCrop"/> creates, as an index into the crops of the balance data.</summary>
    [Category(CropCategory)]
    public int CropType
    {
        get;
        set => SetValue(ref field, value, nameof(CropType));
    }

    /// <summary>
    /// Works on the player's balance itself and keeps no copy, so the getter also shows coins
    /// earned in play. The setter refreshes the UI context after the balance has changed.
    /// </summary>
    [Category("Currency")]
    public int SetCoin
    {
        get => PlayerUtils.game.player.softCurrency;
        set
        {
            SetValue(ref PlayerUtils.game.player.softCurrency, value, nameof(SetCoin));
            UiUtils.UpdateContext();
        }
    }

    [Category("Orders")]
    public int LastGivenOrderId
    {
        get => PlayerUtils.game.player.orders.lastGivenOrderId;
        set => SetValue(ref PlayerUtils.game.player.orders.lastGivenOrderId, value, nameof(LastGivenOrderId));
    }

    /// <summary>Adds the options to the developer console.</summary>
    public static void Create()
    {
        Current = new DebugOptions();
        DebugConsole.Add(Current);
    }

    [Category(DebugModeCategory)]
    public void DebugMode_ON() => Main.DEBUG_MODE = true;

    [Category(DebugModeCategory)]
    public void DebugMode_OFF() => Main.DEBUG_MODE = false;

    /// <summary>Resets the player's progress and replaces all crops with two tomato plants. All other items stay on the board.</summary>
    [Category(PersistenceCategory)]
    public void ClearAllData()
    {
        // This only empties the database. The game keeps running with its data in memory, so the
        // player's record and the board have to be reset as well.
        GameServices.GetDB().DeleteAll();
        ClearCrops();
        ResetProgress(PlayerUtils.game.player);
        // The crops are already gone from the grid, so these cells are free unless another item
        // stands there. In that case the plant goes to a random empty cell.
        PlantTomatoNear(new IntVector2(0, 5));
        PlantTomatoNear(new IntVector2(1, 5));
    }

    [Category(PersistenceCategory)]
    public void ClearAllData_AndQuit()
    {
        // Saving must be off before the data is deleted: GameController saves when the farm is
        // destroyed, which would write the old progress back during the quit.
        SavedGame.DisableSaving();
        GameServices.GetDB().DeleteAll();
        GameLoop.RequestQuit();
    }

    [Category(PlayerCategory)]
    public void Add10XP() => AddXp(10);

    [Category(PlayerCategory)]
    public void Add100XP() => AddXp(100);

    [Category(PlayerCategory)]
    public void Add1000XP() => AddXp(1000);

    [Category(CropCategory)]
    public void CreateCrop()
    {
        var crops = ConfigUtils.config.crops;
        // CropType is typed in freely, so an index outside the list selects the tomato instead of
        // making ElementAt throw.
        var isValidIndex = CropType >= 0 && CropType < crops.Count;
        var id = isValidIndex ? crops.Keys.ElementAt(CropType) : "tomato";
        // The lower of the two limits wins: with a maxLevel of 8, level 20 becomes 8 and level 0
        // becomes 1. Math.Clamp throws if the upper bound is below 1, so maxLevel must be at least
        // 1.
        var level = Math.Clamp(CropLevel, 1, Math.Min(MaximumCropLevel, crops[id].maxLevel));
        CropUtils.BuyCrop(id, level, spendCoin: false);
    }

    /// <summary>Upgrades the crop that is selected in the info panel.</summary>
    [Category(CropCategory)]
    public void UpgradeCrop()
    {
        // Does nothing if no crop is selected or if the selected entity is disabled.
        if (UiUtils.Crop.GetCurrentCrop() is { IsEnabled: true } crop)
        {
            CropUtils.UpgradeCrop(crop, amount: 1);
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

    [Category(OfferCategory)]
    public void ResetStarterPack_AndQuit() => GameLoop.RequestQuit();

    [Category(OfferCategory)]
    public void ResetBoosterPack_AndQuit() => GameLoop.RequestQuit();

    [Category(OfferCategory)]
    public void ResetAllOffers_AndQuit() => GameLoop.RequestQuit();

    [Category("DailyChallenges")]
    public void ResetDailyChallenges_AndQuit()
    {
        // Saving stays enabled here, unlike in ClearAllData_AndQuit, so that the cleared challenge
        // can still be saved on the way out.
        PlayerUtils.game.player.dailyChallenge = null;
        GameLoop.RequestQuit();
    }

    [Category("AB Test")]
    public void LogVariant() => EngineConsole.Log($"ABTEST Variant: {GameServices.GetDB().GetString("data_ab", "")}");

    /// <summary>
    /// Also moves the last order ID forward by the same amount: 100 XP turns ID 7 into 107. The
    /// amount must not be negative, because the cast to ulong would turn it into a huge number.
    /// </summary>
    private static void AddXp(int amount)
    {
        PlayerUtils.AddXp((ulong)amount);
        PlayerUtils.game.player.orders.lastGivenOrderId += amount;
    }

    private static void ClearCrops()
    {
        foreach (var crop in Pools.sharedInstance.game!.GetGroup(GameMatcher.Crop).Entities)
        {
            // The cell must be freed at once and not left to the later destruction of the entity,
            // because ClearAllData looks for free cells right after this loop.
            GridUtils.Remove(crop.gridElement.gridEntity, crop.gridElement.origin);
            crop.IsDestroy(true);
        }
    }

    // The lesson flags must be reset too, because each save copies them into the player's record.
    private static void ResetProgress(PlayerData player)
    {
        const int InitialCoins = 100;
        player.xpLevel = 1;
        player.xpAfterCurrentLevel = 0;
        player.softCurrency = InitialCoins;
        player.crops.Clear();
        // Keeps the lesson IDs and sets each to false, so a completed lesson counts as open again.
        // A missing dictionary stays null.
        player.tutorialData = player.tutorialData?.Keys.ToDictionary(static id => id, static _ => false);
        foreach (var lesson in ConfigUtils.config.tutorials ?? [])
        {
            lesson.isCompleted = false;
        }
    }

    private static void PlantTomatoNear(IntVector2 preferredCell)
    {
        var pool = Pools.sharedInstance.game!;
        var cell = GridUtils.IsAreaFree(pool.gridEntity!, preferredCell, IntVector2.one)
            ? preferredCell
            : GridUtils.GetRandomEmptyTileWithSize(pool.gridEntity!, IntVector2.one);
        // A negative x means that the search found no empty cell. The board is full then, and no
        // tomato is planted.
        var hasFreeCell = cell.x >= 0;
        if (hasFreeCell)
        {
            CropUtils.CreateCropEntity(pool, cell, CropUtils.CreateCropData("tomato", level: 2, hasSeedBoost: false));
        }
    }

    /// <summary>
    /// Takes the field by reference, so it serves both the options' own backing fields and fields
    /// in the player's record. The value is written before the event is raised, so handlers that
    /// read the property see the new one. The event is raised even if the value is unchanged.
    /// </summary>
    private void SetValue(ref int field, int value, string name)
    {
        field = value;
        PropertyChanged?.Invoke(this, new PropertyChangedEventArgs(name));
    }
}
