using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Creates a new farm, or restores the saved farm and advances it by the time that has passed since.</summary>
public sealed class InitializeGameSystem : IPoolSystem, IInitializeSystem
{
    private Pool _pool = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Initialize()
    {
        _pool.ReplaceInputStatus(InputStatus.GRID_SELECTING);
        if (PlayerUtils.game.world is { } world && WorldUtils.HasLand(world))
        {
            LoadGame();
        }
        else
        {
            CreateNewGame();
        }

        GameServices.GetOrders().Init();
        SavedGame.IncreaseGameIndex();
        AnalyticsUtils.SendStartEvent("newg");
        TutorialController.context.AddTrigger("first_game_started");
        SessionUtils.InitSessionData();
        SavedGame.HasFarm = true;
    }

    /// <summary>Creates a farm with a few bought tiles in the middle, and two tomato plants that can be merged.</summary>
    public void CreateNewGame()
    {
        var grid = CreateGrid();
        var size = grid.gridConfig.gridSize;
        for (var x = 0; x < size.x; x++)
        {
            for (var y = 0; y < size.y; y++)
            {
                CreateTile(grid, CreateTileData(size, new IntVector2(x, y)));
            }
        }

        CropUtils.CreateCropEntity(_pool, size / 2, CropUtils.CreateCropData("tomato", 2, false));
        CropUtils.CreateCropEntity(_pool, (size / 2) - IntVector2.one, CropUtils.CreateCropData("tomato", 2, false));

        // A player whose farm was unreadable keeps the boosts that they have paid for.
        RestoreBoosts(PlayerUtils.game.player, 0);
    }

    public void LoadGame()
    {
        var (player, world) = (PlayerUtils.game.player, PlayerUtils.game.world!);
        var grid = CreateGrid();
        foreach (var tile in world.tiles)
        {
            tile.price = GridUtils.GetTilePrice(grid.gridConfig.gridSize, tile.position);
            tile.isSelected = false;
            CreateTile(grid, tile);
        }

        var extra = TimeAway.Since(world.savedTime);
        EngineConsole.Log($"Game starts with: {extra} extra seconds");
        AddItems(world, extra, areLost: false);

        // Items with an unreadable position are added last, to the cells that are still free.
        AddItems(world, extra, areLost: true);
        RestoreBoosts(player, extra);
        UiUtils.UpdateContext();
    }

    private void AddItems(WorldData world, float extra, bool areLost)
    {
        bool IsNext(IntVector2 place) => areLost != GridUtils.IsInBounds(_pool.gridEntity!.gridConfig.gridSize, place);
        world.crops.FindAll(crop => IsNext(crop.gridPosition)).ForEach(crop => AddCrop(crop, extra));
        world.unidentifiedCrops.FindAll(crop => IsNext(crop.gridPosition)).ForEach(AddUnidentifiedCrop);
        world.buildings.FindAll(building => IsNext(building.gridPosition)).ForEach(building => AddBuilding(building, extra));
        world.animals.FindAll(animal => IsNext(animal.gridPosition)).ForEach(animal => AddAnimal(animal, extra));
        world.decorations.FindAll(decoration => IsNext(decoration.gridPosition)).ForEach(AddDecoration);
    }

    public void AddCrop(CropGridData c, float timeDiff)
    {
        TimeAway.Credit(c, timeDiff);
        if (FindPlace(c.id, c.gridPosition, CropUtils.GetCropConfig(c).gridSize) is { } place)
        {
            CropUtils.CreateCropEntity(_pool, place, c);
        }
    }

    public void AddBuilding(BuildingGridData b, float timeDiff)
    {
        if (b.level == 0)
        {
            Migrate(b);
        }

        TimeAway.Credit(b, timeDiff);
        if (FindPlace(b.id, b.gridPosition, BuildingUtils.GetBuildingConfig(b.id).gridSize) is { } place)
        {
            BuildingUtils.CreateBuildingEntity(_pool, place, b);
        }
    }

    public void AddAnimal(AnimalGridData a, float timeDiff)
    {
        TimeAway.Credit(a, timeDiff);
        if (FindPlace(a.id, a.gridPosition, AnimalUtils.GetAnimalConfig(a.id).gridSize) is { } place)
        {
            AnimalUtils.CreateAnimalEntity(_pool, place, a);
        }
    }

    public void AddDecoration(DecorationGridData d)
    {
        if (FindPlace(d.id, d.gridPosition, DecorationUtils.GetDecorationConfig(d.id).gridSize) is { } place)
        {
            DecorationUtils.CreateDecorationEntity(_pool, place, d);
        }
    }

    private void AddUnidentifiedCrop(UnidentifiedCropData c)
    {
        if (FindPlace(c.id, c.gridPosition, IntVector2.one) is { } place)
        {
            CropUtils.CreateUnidentifiedCropEntity(_pool, place, c, true);
        }
    }

    /// <summary>
    /// Returns the saved position of an item, or a free position if the item no longer fits there. Returns null if there is not enough
    /// space.
    /// </summary>
    private IntVector2? FindPlace(string id, IntVector2 position, IntVector2 size)
    {
        var board = _pool.gridEntity!;
        if (GridUtils.IsFree(board, position, size))
        {
            return position;
        }

        var other = GridUtils.GetRandomEmptyTileWithSize(board, size);
        var outcome = other.x < 0 ? "is left out" : $"goes to {other}";
        EngineConsole.LogWarning($"The saved {id} no longer fits on {position} and {outcome}.");
        return other.x < 0 ? null : other;
    }

    private static TileData CreateTileData(IntVector2 size, IntVector2 position)
    {
        var away = position - ((size - IntVector2.one) / 2);
        var (far, near) = (Math.Max(Math.Abs(away.x), Math.Abs(away.y)), Math.Min(Math.Abs(away.x), Math.Abs(away.y)));
        return new TileData
        {
            position = position,
            price = GridUtils.GetTilePrice(size, position),
            isBought = far <= 1,
            isUnlocked = far <= 2 && near < 2,
        };
    }

    /// <summary>Updates a building of the first version, which had no levels. Its current production is completed.</summary>
    private static void Migrate(BuildingGridData building)
    {
        EngineConsole.Log("MIGRATE");
        building.level = 1;
        if (building.activeRecipe is { } recipe)
        {
            building.timer = 0;
            building.readyRecipe = recipe;
            building.readyAmount = recipe.outputAmount[0];
            building.activeRecipe = null;
            building.activeAmount = 0;
        }
    }

    private Entity CreateGrid()
    {
        var config = ConfigUtils.config.grid;
        return _pool
            .ReplaceGrid(new Entity?[config.gridSize.x, config.gridSize.y], new Entity[config.gridSize.x, config.gridSize.y])
            .AddGridConfig(config.gridSize, config.tileSize, config.spacing, config.gridCenter)
            .AddPrefab("Grid")
            .AddPosition(new System.Numerics.Vector3(config.gridCenter, 0));
    }

    private void CreateTile(Entity grid, TileData data)
    {
        var position = data.position;
        grid.grid.tiles[position.x, position.y] = _pool.CreateEntity()
            .AddTile(data, grid, position)
            .AddPosition(GridUtils.GetWorldGridPosition(grid.gridConfig, position))
            .AddScale(new System.Numerics.Vector3(grid.gridConfig.tileSize, 0))
            .AddPrefab("Tile");
    }

    private void RestoreBoosts(PlayerData player, float extra)
    {
        if (player.harvestAccelerateTimer != 0)
        {
            _pool.ReplaceHarvestAccelerate(player.harvestAccelerateTimer > 0 ? player.harvestAccelerateTimer - extra : -1);
        }

        if (player.hasPermanentSeedBoost || player.seedBoostTimer != 0)
        {
            _pool.ReplaceSeedBoost(!player.hasPermanentSeedBoost && player.seedBoostTimer > 0 ? player.seedBoostTimer - extra : -1);
        }
    }
}
