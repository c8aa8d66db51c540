using Nexo;

namespace Vrelworks.Orchado;

/// <content>Reads the saved game, and recovers as much as possible from damaged records.</content>
public static partial class SavedGame
{
    private const string UnreadableSuffix = "_unreadable";
    private const string ReplacedSuffix = "_replaced";

    /// <summary>Reads the player's record. Returns null if there is none or if it is unreadable.</summary>
    /// <param name="update">Updates the record to the current version of the game.</param>
    public static PlayerData? ReadPlayer(Action<PlayerData>? update = null) =>
        RecoverUnreadable(PlayerKey, Read(PlayerKey, update), update, static player => player.xpLevel, MergePurchases);

    /// <summary>Reads the farm's record. Returns null if there is none or if it is unreadable.</summary>
    /// <param name="update">Updates the record to the current version of the game.</param>
    public static WorldData? ReadWorld(Action<WorldData>? update = null) =>
        RecoverUnreadable(WorldKey, Read(WorldKey, update), update, CountBoughtTiles, static (_, _) => { });

    /// <summary>
    /// Reads a stored record. Returns null if there is none or if it is unreadable. An unreadable record never prevents the game from
    /// starting, and stays in the storage under another key, so that it can be recovered later.
    /// </summary>
    internal static T? Read<T>(string key, Action<T>? update = null)
        where T : class
    {
        var storage = GameServices.GetDB();
        var text = storage.GetString(key, null);
        if (string.IsNullOrEmpty(text))
        {
            return null;
        }

        try
        {
            return Parse(key, text, update);
        }
        catch (Exception e)
        {
            EngineConsole.LogError($"The stored record '{key}' cannot be read and is kept as '{key}{UnreadableSuffix}'. {e.Message}");
            storage.SetString(key + UnreadableSuffix, text, flush: true);
            return null;
        }
    }

    private static int CountBoughtTiles(WorldData world) => world.tiles.Count(static tile => tile.isBought);

    /// <exception cref="FormatException">The text is not JSON, or the record cannot be used.</exception>
    private static T Parse<T>(string key, string text, Action<T>? update)
        where T : class
    {
        T? record;
        try
        {
            record = RecordJson.Read<T>(text);
        }
        catch (JsonFormatException)
        {
            record = RecordJson.ReadValidMembers<T>(text, path => LogIgnoredValue(key, path), MarkAsUnreadable);
        }

        if (record == null)
        {
            throw new FormatException("It is empty.");
        }

        update?.Invoke(record);
        return record;
    }

    private static void LogIgnoredValue(string key, string path) =>
        EngineConsole.LogWarning($"The stored record '{key}' has an invalid value at '{path}', which is ignored.");

    /// <summary>
    /// Marks a damaged record as unreadable before its readable members are set, so that missing members can be recognised later. A tile
    /// counts as bought, so that the player loses no land.
    /// </summary>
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
    /// Tries again to read a record that was unreadable, because an update may have fixed the cause. If that works, the game continues with
    /// the recovered or the current record, whichever has more progress, and stores the other under another key.
    /// </summary>
    private static T? RecoverUnreadable<T>(string key, T? current, Action<T>? update, Func<T, int> getProgress, Action<T, T> mergePurchases)
        where T : class
    {
        var storage = GameServices.GetDB();
        var text = storage.GetString(key + UnreadableSuffix, null);
        if (string.IsNullOrEmpty(text))
        {
            return current;
        }

        var recovered = TryParse(key, text, update);
        if (recovered == null)
        {
            return current;
        }

        var chosenRecord = recovered;
        if (current != null)
        {
            var isCurrentBetter = getProgress(current) > getProgress(recovered);
            chosenRecord = isCurrentBetter ? current : recovered;
            var replacedRecord = isCurrentBetter ? recovered : current;
            mergePurchases(chosenRecord, replacedRecord);
            storage.SetString(key + ReplacedSuffix, RecordJson.Write(replacedRecord), flush: false);
        }

        var chosenName = chosenRecord == recovered ? "recovered" : "current";
        EngineConsole.Log($"The record '{key}{UnreadableSuffix}' can be read again. The game continues with the {chosenName} record.");
        storage.Remove(key + UnreadableSuffix);
        storage.SetString(key, RecordJson.Write(chosenRecord), flush: true);
        return chosenRecord;
    }

    private static T? TryParse<T>(string key, string text, Action<T>? update)
        where T : class
    {
        try
        {
            return Parse(key, text, update);
        }
        catch (Exception)
        {
            return null;
        }
    }

    private static void MergePurchases(PlayerData player, PlayerData other)
    {
        player.hasRemoveAds |= other.hasRemoveAds;
        player.hasStarterPack |= other.hasStarterPack;
        player.hasBoosterPack |= other.hasBoosterPack;
        player.hasPermanentSeedBoost |= other.hasPermanentSeedBoost;
        player.hasPermanentHarvestBoost |= other.hasPermanentHarvestBoost;
        player.permanentHarvestMultiplier = Math.Max(player.permanentHarvestMultiplier, other.permanentHarvestMultiplier);
        player.permanentTimeBoost = Math.Max(player.permanentTimeBoost, other.permanentTimeBoost);
        player.begunPurchases = [.. player.begunPurchases.Union(other.begunPurchases)];
        player.takenGifts = [.. player.takenGifts.Union(other.takenGifts)];
    }
}
