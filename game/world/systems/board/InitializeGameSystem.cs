using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Creates a new farm, or restores the saved farm and advances it by the time that the player was away.</summary>
public sealed class InitializeGameSystem : IPoolSystem, IInitializeSystem
{
    /// <summary>The timer value that marks a boost as permanent.</summary>
    private const float PermanentTimer = -1;

    private Pool _pool = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Initialize()
    {
        _pool.ReplaceInputStatus(InputStatus.GRID_SELECTING);

        var world = PlayerUtils.game.world;
        if (world != null && WorldUtils.OwnsLand(world))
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
        foreach (var position in GridUtils.GetGridPositions(IntVector2.zero, size))
        {
            CreateTile(grid, CreateTileData(size, position));
        }

        var center = size / 2;
        CropUtils.CreateCropEntity(_pool, center, CropUtils.CreateCropData("tomato", level: 2, hasSeedBoost: false));
        CropUtils.CreateCropEntity(_pool, center - IntVector2.one, CropUtils.CreateCropData("tomato", level: 2, hasSeedBoost: false));

        // A player whose farm was unreadable keeps the boosts that they have paid for.
        RestoreBoosts(PlayerUtils.game.player, secondsAway: 0);
    }

    public void LoadGame()
    {
        var world = PlayerUtils.game.world!;
        var grid = CreateGrid();
        foreach (var tile in world.tiles)
        {
            // The prices may have changed since the farm was saved.
            tile.price = GridUtils.GetTilePrice(grid.gridConfig.gridSize, tile.position);
            tile.isSelected = false;
            CreateTile(grid, tile);
        }

        var secondsAway = OfflineProgress.GetSecondsSince(world.savedTime);
        EngineConsole.Log($"Game starts with: {secondsAway} extra seconds");
        AddItems(world, secondsAway, isOutsideBoard: false);

        // Items with an unreadable position are added last, to the tiles that are still free.
        AddItems(world, secondsAway, isOutsideBoard: true);
        RestoreBoosts(PlayerUtils.game.player, secondsAway);
        UiUtils.UpdateContext();
    }

    /// <summary>Adds saved items to the farm, and advances them by the time that the player was away.</summary>
    /// <param name="isOutsideBoard">
    /// Whether to add only the items whose saved position is outside the board, instead of only those inside.
    /// </param>
    private void AddItems(WorldData world, float secondsAway, bool isOutsideBoard)
    {
        bool ShouldAdd(IntVector2 position) => isOutsideBoard != GridUtils.IsInBounds(_pool.gridEntity!.gridConfig.gridSize, position);

        world.crops.FindAll(crop => ShouldAdd(crop.gridPosition)).ForEach(crop => AddCrop(crop, secondsAway));
        world.unidentifiedCrops.FindAll(crop => ShouldAdd(crop.gridPosition)).ForEach(AddUnidentifiedCrop);
        world.buildings.FindAll(building => ShouldAdd(building.gridPosition)).ForEach(building => AddBuilding(building, secondsAway));
        world.animals.FindAll(animal => ShouldAdd(animal.gridPosition)).ForEach(animal => AddAnimal(animal, secondsAway));
        world.decorations.FindAll(decoration => ShouldAdd(decoration.gridPosition)).ForEach(AddDecoration);
    }

    /// <summary>
    /// Adds a saved crop, and advances it by the time that the player was away. If the crop no longer fits at its position, it is moved, or
    /// removed if the farm has no space for it.
    /// </summary>
    public void AddCrop(CropGridData crop, float secondsAway)
    {
        OfflineProgress.Advance(crop, secondsAway);
        var position = FindPosition(crop.id, crop.gridPosition, CropUtils.GetCropConfig(crop).gridSize);
        if (position != null)
        {
            CropUtils.CreateCropEntity(_pool, position.Value, crop);
        }
    }

    /// <summary>
    /// Adds a saved building, and advances it by the time that the player was away. If the building no longer fits at its position, it is
    /// moved, or removed if the farm has no space for it.
    /// </summary>
    public void AddBuilding(BuildingGridData building, float secondsAway)
    {
        if (building.level == 0)
        {
            UpdateOldBuilding(building);
        }

        OfflineProgress.Advance(building, secondsAway);
        var position = FindPosition(building.id, building.gridPosition, BuildingUtils.GetBuildingConfig(building.id).gridSize);
        if (position != null)
        {
            BuildingUtils.CreateBuildingEntity(_pool, position.Value, building);
        }
    }

    /// <summary>
    /// Adds a saved pen, and advances it by the time that the player was away. If the pen no longer fits at its position, it is moved, or
    /// removed if the farm has no space for it.
    /// </summary>
    public void AddAnimal(AnimalGridData animal, float secondsAway)
    {
        OfflineProgress.Advance(animal, secondsAway);
        var position = FindPosition(animal.id, animal.gridPosition, AnimalUtils.GetAnimalConfig(animal.id).gridSize);
        if (position != null)
        {
            AnimalUtils.CreateAnimalEntity(_pool, position.Value, animal);
        }
    }

    /// <summary>
    /// Adds a saved decoration. If the decoration no longer fits at its position, it is moved, or removed if the farm has no space for it.
    /// </summary>
    public void AddDecoration(DecorationGridData decoration)
    {
        var position = FindPosition(decoration.id, decoration.gridPosition, DecorationUtils.GetDecorationConfig(decoration.id).gridSize);
        if (position != null)
        {
            DecorationUtils.CreateDecorationEntity(_pool, position.Value, decoration);
        }
    }

    private void AddUnidentifiedCrop(UnidentifiedCropData crop)
    {
        var position = FindPosition(crop.id, crop.gridPosition, IntVector2.one);
        if (position != null)
        {
            CropUtils.CreateUnidentifiedCropEntity(_pool, position.Value, crop, isVisible: true);
        }
    }

    /// <summary>
    /// Returns the saved position of an item, or a free position if the item no longer fits there. Returns null if there is not enough
    /// space.
    /// </summary>
    private IntVector2? FindPosition(string id, IntVector2 position, IntVector2 size)
    {
        var board = _pool.gridEntity!;
        if (GridUtils.IsAreaFree(board, position, size))
        {
            return position;
        }

        var otherPosition = GridUtils.GetRandomEmptyTileWithSize(board, size);
        var isBoardFull = otherPosition.x < 0;
        if (isBoardFull)
        {
            EngineConsole.LogWarning($"The saved {id} no longer fits at {position} and is removed, because there is no other space.");
            return null;
        }

        EngineConsole.LogWarning($"The saved {id} no longer fits at {position} and is moved to {otherPosition}.");
        return otherPosition;
    }

    private static TileData CreateTileData(IntVector2 boardSize, IntVector2 position)
    {
        var offsetFromCenter = position - ((boardSize - IntVector2.one) / 2);
        var distanceX = Math.Abs(offsetFromCenter.x);
        var distanceY = Math.Abs(offsetFromCenter.y);
        var isBought = Math.Max(distanceX, distanceY) <= 1;

        // The 5 × 5 tiles around the centre, without the corners, are next to bought tiles.
        var isUnlocked = Math.Max(distanceX, distanceY) <= 2 && Math.Min(distanceX, distanceY) < 2;
        return new TileData
        {
            position = position,
            price = GridUtils.GetTilePrice(boardSize, position),
            isBought = isBought,
            isUnlocked = isUnlocked,
        };
    }

    /// <summary>
    /// Updates a building that was saved by the first version of the game, in which buildings had no levels. Completes its current
    /// production.
    /// </summary>
    private static void UpdateOldBuilding(BuildingGridData building)
    {
        EngineConsole.Log("MIGRATE");
        building.level = 1;
        var recipe = building.activeRecipe;
        if (recipe == null)
        {
            return;
        }

        building.timer = 0;
        building.readyRecipe = recipe;
        building.readyAmount = recipe.outputAmount[0];
        building.activeRecipe = null;
        building.activeAmount = 0;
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

    private void RestoreBoosts(PlayerData player, float secondsAway)
    {
        // A positive timer is the remaining time of a temporary boost. A negative timer stands for a permanent seed boost. A harvest boost
        // with a negative timer ends in the first frame.
        if (player.harvestAccelerateTimer != 0)
        {
            var isTemporary = player.harvestAccelerateTimer > 0;
            _pool.ReplaceHarvestAccelerate(isTemporary ? player.harvestAccelerateTimer - secondsAway : PermanentTimer);
        }

        if (player.hasPermanentSeedBoost || player.seedBoostTimer != 0)
        {
            var isTemporary = !player.hasPermanentSeedBoost && player.seedBoostTimer > 0;
            _pool.ReplaceSeedBoost(isTemporary ? player.seedBoostTimer - secondsAway : PermanentTimer);
        }
    }
}
