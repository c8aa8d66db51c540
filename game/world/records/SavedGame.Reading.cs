using Nexo;

namespace Vrelworks.Orchado;

/// <content>Reads the saved game, and recovers as much as possible from damaged records.</content>
public static partial class SavedGame
{
    private const string UnreadableSuffix = "_unreadable";
    private const string ReplacedSuffix = "_replaced";

    /// <summary>Reads the player's record. Returns null if there is none or if it is unreadable.</summary>
    /// <param name="migrate">Updates the record to the current version of the game.</param>
    public static PlayerData? ReadPlayer(Action<PlayerData>? migrate = null) =>
        RecoverUnreadable(PlayerKey, Read(PlayerKey, migrate), migrate, static player => player.xpLevel, MergePurchases);

    /// <summary>Reads the farm's record. Returns null if there is none or if it is unreadable.</summary>
    /// <param name="migrate">Updates the record to the current version of the game.</param>
    public static WorldData? ReadWorld(Action<WorldData>? migrate = null) =>
        RecoverUnreadable(WorldKey, Read(WorldKey, migrate), migrate, CountBoughtTiles, static (_, _) => { });

    /// <summary>
    /// Reads a stored record, or returns null if there is none or if it is unreadable. An unreadable record is kept under another key, so
    /// that it can be recovered later.
    /// </summary>
    internal static T? Read<T>(string key, Action<T>? migrate = null)
        where T : class
    {
        var storage = GameServices.GetDB();
        var json = storage.GetString(key, null);
        if (string.IsNullOrEmpty(json))
        {
            return null;
        }

        try
        {
            return Parse(key, json, migrate);
        }
        catch (Exception e)
        {
            EngineConsole.LogError($"The stored record '{key}' cannot be read and is kept as '{key}{UnreadableSuffix}'. {e.Message}");
            storage.SetString(key + UnreadableSuffix, json, flush: true);
            return null;
        }
    }

    private static int CountBoughtTiles(WorldData world) => world.tiles.Count(static tile => tile.isBought);

    /// <exception cref="FormatException">The text is not JSON, or the record cannot be used.</exception>
    private static T Parse<T>(string key, string json, Action<T>? migrate)
        where T : class
    {
        T? record;
        try
        {
            record = RecordJson.Read<T>(json);
        }
        catch (JsonFormatException)
        {
            // The record is damaged, but some of its members may still be readable.
            record = RecordJson.ReadValidMembers<T>(json, path => LogIgnoredValue(key, path), MarkAsUnreadable);
        }

        if (record == null)
        {
            throw new FormatException("It is empty.");
        }

        migrate?.Invoke(record);
        return record;
    }

    private static void LogIgnoredValue(string key, string path) =>
        EngineConsole.LogWarning($"The stored record '{key}' has an invalid value at '{path}', which is ignored.");

    /// <summary>
    /// Fills a new record with values that mean "unreadable". The readable members of a damaged record are then copied into it.
    /// </summary>
    /// <remarks>Tiles count as bought, so that the player loses no land.</remarks>
    private static void MarkAsUnreadable(object record)
    {
        switch (record)
        {
            case TileData tile:
                tile.position = IntVector2.unreadable;
                tile.isBought = true;
                break;
            case CropGridData crop:
                crop.gridPosition = IntVector2.unreadable;
                break;
            case UnidentifiedCropData crop:
                crop.gridPosition = IntVector2.unreadable;
                break;
            case BuildingGridData building:
                building.gridPosition = IntVector2.unreadable;
                break;
            case DecorationGridData decoration:
                decoration.gridPosition = IntVector2.unreadable;
                break;
            case AnimalGridData animal:
                animal.gridPosition = IntVector2.unreadable;
                break;
            case OrderData order:
                order.rewardGold = -1;
                break;
        }
    }

    /// <summary>
    /// Tries again to read a record that was unreadable at an earlier start. Returns the recovered or the current record, whichever has
    /// more progress.
    /// </summary>
    /// <remarks>An update of the game may have fixed the cause. The other record is stored under another key.</remarks>
    private static T? RecoverUnreadable<T>(
        string key, T? currentRecord, Action<T>? migrate, Func<T, int> getProgress, Action<T, T> mergePurchases)
        where T : class
    {
        var storage = GameServices.GetDB();
        var json = storage.GetString(key + UnreadableSuffix, null);
        if (string.IsNullOrEmpty(json))
        {
            return currentRecord;
        }

        var recoveredRecord = TryParse(key, json, migrate);
        if (recoveredRecord == null)
        {
            return currentRecord;
        }

        var chosenRecord = recoveredRecord;
        if (currentRecord != null)
        {
            var hasCurrentMoreProgress = getProgress(currentRecord) > getProgress(recoveredRecord);
            chosenRecord = hasCurrentMoreProgress ? currentRecord : recoveredRecord;
            var replacedRecord = hasCurrentMoreProgress ? recoveredRecord : currentRecord;
            mergePurchases(chosenRecord, replacedRecord);
            storage.SetString(key + ReplacedSuffix, RecordJson.Write(replacedRecord), flush: false);
        }

        var chosenName = chosenRecord == recoveredRecord ? "recovered" : "current";
        EngineConsole.Log($"The record '{key}{UnreadableSuffix}' can be read again. The game continues with the {chosenName} record.");
        storage.Remove(key + UnreadableSuffix);
        storage.SetString(key, RecordJson.Write(chosenRecord), flush: true);
        return chosenRecord;
    }

    private static T? TryParse<T>(string key, string json, Action<T>? migrate)
        where T : class
    {
        try
        {
            return Parse(key, json, migrate);
        }
        catch (Exception)
        {
            return null;
        }
    }

    private static void MergePurchases(PlayerData player, PlayerData replacedPlayer)
    {
        player.hasRemoveAds |= replacedPlayer.hasRemoveAds;
        player.hasStarterPack |= replacedPlayer.hasStarterPack;
        player.hasBoosterPack |= replacedPlayer.hasBoosterPack;
        player.hasPermanentSeedBoost |= replacedPlayer.hasPermanentSeedBoost;
        player.hasPermanentHarvestBoost |= replacedPlayer.hasPermanentHarvestBoost;
        player.permanentHarvestMultiplier = Math.Max(player.permanentHarvestMultiplier, replacedPlayer.permanentHarvestMultiplier);
        player.permanentTimeBoost = Math.Max(player.permanentTimeBoost, replacedPlayer.permanentTimeBoost);
        player.begunPurchases = [.. player.begunPurchases.Union(replacedPlayer.begunPurchases)];
        player.takenGifts = [.. player.takenGifts.Union(replacedPlayer.takenGifts)];
    }
}
