using Nexo;

namespace Vrelworks.Orchado;

/// <content>Reads what was stored, and loses as little as possible of what is damaged.</content>
public static partial class SavedGame
{
    private const string UnreadableSuffix = "_unreadable";
    private const string ReplacedSuffix = "_replaced";

    /// <param name="fit">Brings the record up to date with the present game.</param>
    public static PlayerData? ReadPlayer(Action<PlayerData>? fit = null) =>
        TakeBack(PlayerKey, Read(PlayerKey, fit), fit, static player => player.xpLevel, KeepPurchases);

    /// <param name="fit">Brings the record up to date with the present game.</param>
    public static WorldData? ReadWorld(Action<WorldData>? fit = null) =>
        TakeBack(WorldKey, Read(WorldKey, fit), fit, static world => world.tiles.Count(static tile => tile.isBought), static (_, _) => { });

    /// <summary>
    /// A stored record, or none. One that cannot be read or made to fit is kept aside, so that it can still be rescued; it must never
    /// keep the game from starting.
    /// </summary>
    internal static T? Read<T>(string key, Action<T>? fit = null)
        where T : class
    {
        var storage = GameServices.GetDB();
        if (storage.GetString(key, null) is not { Length: > 0 } text)
        {
            return null;
        }

        try
        {
            return Parse(key, text, fit);
        }
        catch (Exception e)
        {
            EngineConsole.LogError($"The stored record '{key}' cannot be read and is kept as '{key}{UnreadableSuffix}'. {e.Message}");
            storage.SetString(key + UnreadableSuffix, text, true);
            return null;
        }
    }

    private static T Parse<T>(string key, string text, Action<T>? fit)
        where T : class
    {
        T? record;
        try
        {
            record = RecordJson.Read<T>(text);
        }
        catch (JsonFormatException)
        {
            record = RecordJson.ReadValidMembers<T>(
                text, path => EngineConsole.LogWarning($"The stored record '{key}' has no fitting value at '{path}', which is left out."), Doubt);
        }

        fit?.Invoke(record ?? throw new FormatException("It is empty."));
        return record!;
    }

    /// <summary>What is lost of a damaged record must not pass for a place or a price. Land of which nobody knows whose it is belongs to the player.</summary>
    private static void Doubt(object record)
    {
        switch (record)
        {
            case TileData tile:
                (tile.position, tile.isBought) = (IntVector2.lost, true);
                break;
            case CropGridData crop:
                crop.gridPosition = IntVector2.lost;
                break;
            case UnidentifiedCropData crop:
                crop.gridPosition = IntVector2.lost;
                break;
            case BuildingGridData building:
                building.gridPosition = IntVector2.lost;
                break;
            case DecorationGridData decoration:
                decoration.gridPosition = IntVector2.lost;
                break;
            case AnimalGridData animal:
                animal.gridPosition = IntVector2.lost;
                break;
            case OrderData order:
                order.rewardGold = -1;
                break;
        }
    }

    /// <summary>
    /// Looks whether a record that was kept aside can be read now, as after an update that mends a fault. Once it can, the player goes on
    /// with it or with the present one, whichever is further; the other stays in the storage.
    /// </summary>
    private static T? TakeBack<T>(string key, T? present, Action<T>? fit, Func<T, int> progressOf, Action<T, T> complete)
        where T : class
    {
        var storage = GameServices.GetDB();
        if (storage.GetString(key + UnreadableSuffix, null) is not { Length: > 0 } text || TryParse(key, text, fit) is not { } old)
        {
            return present;
        }

        var (best, other) = present != null && progressOf(present) > progressOf(old) ? (present, old) : (old, present);
        if (other != null)
        {
            complete(best, other);
            storage.SetString(key + ReplacedSuffix, RecordJson.Write(other), false);
        }

        EngineConsole.Log($"The record '{key}{UnreadableSuffix}' can be read again, and the game goes on with {(best == old ? "it" : "the present one")}.");
        storage.Remove(key + UnreadableSuffix);
        storage.SetString(key, RecordJson.Write(best), true);
        return best;
    }

    private static T? TryParse<T>(string key, string text, Action<T>? fit)
        where T : class
    {
        try
        {
            return Parse(key, text, fit);
        }
        catch (Exception)
        {
            return null;
        }
    }

    private static void KeepPurchases(PlayerData player, PlayerData other)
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
