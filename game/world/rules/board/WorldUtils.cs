using Nexo;
using Nexo.Entities;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>The record of the farm: written from what stands on the board, and fitted to the board when it is read.</summary>
public static partial class WorldUtils
{
    private const string IsCurrentFormat = "didWorldDataMigrateToV2";

    /// <summary>The state of the game, or none before it is loaded.</summary>
    public static GameData? game => Settings.GetInstance().GetData(PlayerUtils.ContextName, PlayerUtils.DataKey) as GameData;

    /// <summary>The stored farm, or none when a new one is to be made.</summary>
    public static WorldData? Load()
    {
        var (storage, config) = (GameServices.GetDB(), ConfigUtils.config);
        if (storage.GetBool(IsCurrentFormat, false) && SavedGame.ReadWorld(data => Fit(data, config)) is { } stored)
        {
            return stored;
        }

        EngineConsole.Log("Creating empty world");
        storage.SetBool(IsCurrentFormat, true, true);
        return null;
    }

    /// <summary>Whether any tile of a farm is the player's. Without one, it was never begun.</summary>
    public static bool HasLand(WorldData data) => data.tiles.Exists(static tile => tile.isBought);

    /// <summary>Saves the game: the farm as it stands on its board, and the player with it.</summary>
    public static void Save() => SavedGame.Save(Pools.sharedInstance.game is { hasGrid: true });

    /// <summary>The farm as it stands now, without what is on its way out. The records in it are those of the items themselves.</summary>
    internal static WorldData CreateRecord() => new()
    {
        tiles = [.. Pools.sharedInstance.game!.GetGroup(GameMatcher.Tile).Entities.Select(static e => e.tile.data)],
        crops = Collect(GameMatcher.Crop, static e => e.crop.data, static (crop, cell) => crop.gridPosition = cell),
        unidentifiedCrops = Collect(
            GameMatcher.UnidentifiedCrop, static e => e.unidentifiedCrop.data, static (crop, cell) => crop.gridPosition = cell),
        buildings = Collect(GameMatcher.Building, static e => e.building.data, static (building, cell) => building.gridPosition = cell),
        decorations = Collect(
            GameMatcher.Decoration, static e => e.decoration.data, static (decoration, cell) => decoration.gridPosition = cell),
        animals = Collect(GameMatcher.Animal, static e => e.animal.data, static (animal, cell) => animal.gridPosition = cell),
        savedTime = (SavedGame.LeftAt ?? Clock.UtcNow).ToLocalTime(),
    };

    private static List<T> Collect<T>(Matcher matcher, Func<Entity, T> read, Action<T, IntVector2> setCell)
    {
        var records = new List<T>();
        foreach (var entity in Pools.sharedInstance.game!.GetGroup(matcher).Entities)
        {
            if (!entity.isDestroy && entity.gridElement.gridEntity != null)
            {
                var record = read(entity);
                setCell(record, entity.gridElement.origin);
                records.Add(record);
            }
        }

        return records;
    }

    private static void Fit(WorldData data, ConfigData config)
    {
        AddMissingLists(data);
        LeaveOutUnknown(data, config);
        if (HasItems(data) && !HasLand(data))
        {
            throw new FormatException("None of its tiles is the player's.");
        }

        ResizeGrid(data);
    }

    private static bool HasItems(WorldData data) =>
        data.crops.Count + data.unidentifiedCrops.Count + data.buildings.Count + data.decorations.Count + data.animals.Count > 0;

    private static void AddMissingLists(WorldData data)
    {
        data.tiles ??= [];
        data.crops ??= [];
        data.unidentifiedCrops ??= [];
        data.buildings ??= [];
        if (data.decorations == null)
        {
            data.decorations = [];
            EngineConsole.Log("Added decorations for saved user data");
        }

        if (data.animals == null)
        {
            data.animals = [];
            EngineConsole.Log("Added animals for saved user data");
        }
    }
}
