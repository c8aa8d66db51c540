using Nexo;
using Nexo.Entities;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>
/// Creates the record of the farm from the items on the board, and updates a loaded record to the current version of the game.
/// </summary>
public static partial class WorldUtils
{
    private const string CurrentFormatKey = "didWorldDataMigrateToV2";

    /// <summary>The saved data of the player and the farm, or null before it has been loaded.</summary>
    public static GameData? game => Settings.GetInstance().GetData(PlayerUtils.ContextName, PlayerUtils.DataKey) as GameData;

    /// <summary>Returns the saved farm, or null if a new farm must be created.</summary>
    public static WorldData? Load()
    {
        var storage = GameServices.GetDB();
        var config = ConfigUtils.config;
        var isInCurrentFormat = storage.GetBool(CurrentFormatKey, false);
        var savedWorld = isInCurrentFormat ? SavedGame.ReadWorld(data => UpdateRecord(data, config)) : null;
        if (savedWorld != null)
        {
            return savedWorld;
        }

        EngineConsole.Log("Creating empty world");
        storage.SetBool(CurrentFormatKey, true, flush: true);
        return null;
    }

    /// <summary>Returns whether the player owns any tile, which is the case on every farm that has been started.</summary>
    public static bool OwnsLand(WorldData data) => data.tiles.Exists(static tile => tile.isBought);

    /// <summary>Saves the player's data, and the farm if it exists.</summary>
    public static void Save() => SavedGame.Save(Pools.sharedInstance.game is { hasGrid: true });

    /// <summary>
    /// Creates a record of the farm, without items that are being destroyed. The record contains the items' own data objects, not copies.
    /// </summary>
    internal static WorldData CreateRecord() => new()
    {
        tiles = [.. Pools.sharedInstance.game!.GetGroup(GameMatcher.Tile).Entities.Select(static entity => entity.tile.data)],
        crops = GetRecords(GameMatcher.Crop, static entity => entity.crop.data, static (crop, cell) => crop.gridPosition = cell),
        unidentifiedCrops = GetRecords(
            GameMatcher.UnidentifiedCrop, static entity => entity.unidentifiedCrop.data, static (crop, cell) => crop.gridPosition = cell),
        buildings = GetRecords(
            GameMatcher.Building, static entity => entity.building.data, static (building, cell) => building.gridPosition = cell),
        decorations = GetRecords(
            GameMatcher.Decoration, static entity => entity.decoration.data, static (decoration, cell) => decoration.gridPosition = cell),
        animals = GetRecords(GameMatcher.Animal, static entity => entity.animal.data, static (animal, cell) => animal.gridPosition = cell),
        savedTime = (SavedGame.PausedAt ?? Clock.UtcNow).ToLocalTime(),
    };

    private static List<T> GetRecords<T>(Matcher matcher, Func<Entity, T> getRecord, Action<T, IntVector2> setPosition)
    {
        var records = new List<T>();
        foreach (var entity in Pools.sharedInstance.game!.GetGroup(matcher).Entities)
        {
            if (entity.isDestroy || entity.gridElement.gridEntity == null)
            {
                continue;
            }

            var record = getRecord(entity);
            setPosition(record, entity.gridElement.origin);
            records.Add(record);
        }

        return records;
    }

    private static void UpdateRecord(WorldData data, ConfigData config)
    {
        AddMissingLists(data);
        RemoveInvalidItems(data, config);
        if (HasItems(data) && !OwnsLand(data))
        {
            throw new FormatException("The farm has items, but the player owns none of its tiles.");
        }

        ResizeGrid(data);
    }

    private static bool HasItems(WorldData data) =>
        data.crops.Count + data.unidentifiedCrops.Count + data.buildings.Count + data.decorations.Count + data.animals.Count > 0;

    private static void AddMissingLists(WorldData world)
    {
        world.tiles ??= [];
        world.crops ??= [];
        world.unidentifiedCrops ??= [];
        world.buildings ??= [];
        if (world.decorations == null)
        {
            world.decorations = [];
            EngineConsole.Log("Added decorations for saved user data");
        }

        if (world.animals == null)
        {
            world.animals = [];
            EngineConsole.Log("Added animals for saved user data");
        }
    }
}
