/*
 * Gives entities typed access to the components that carry data, on top of a store that finds a
 * component by its id from GameComponentIds. Each of these components has the same five members: a
 * getter that casts, a presence check, and methods to add, replace and remove. Adding and
 * replacing first run the private New method of that component, which takes an object from the
 * entity's pool and assigns its fields, and then hand the filled object to the entity under the
 * same id. The id, the component class and the New method must therefore agree. Components without
 * data are handled by EntityFlags.
 */
using System.Numerics;
using Nexo.Entities;
using Ids = Vrelworks.Orchado.GameComponentIds;

namespace Vrelworks.Orchado;

/// <summary>The components of an entity by name. Adding and replacing fill a component object that was used before, if there is one.</summary>
public static class EntityComponents
{
    extension(Entity entity)
    {
        // The cast only succeeds while the component stored under this id is an AngleComponent,
        // which the add and replace methods below ensure. Callers should keep the value rather
        // than the component: an object that has left the entity can be filled again with other
        // values.
        public AngleComponent angle => (AngleComponent)entity.Get(Ids.Angle);

        // Asks by id alone, without fetching or casting a component. Check this before the getter
        // wherever the component is optional, as SaveManager does with the input status.
        public bool hasAngle => entity.Has(Ids.Angle);

        // C# evaluates the argument first, so NewAngle has finished before entity.Add is called,
        // and the entity only receives a component whose fields are already set. Passing on the
        // Entity that Add returns lets calls be chained.
        public Entity AddAngle(Vector3 newValue) => entity.Add(Ids.Angle, NewAngle(entity, newValue));

        // Hands the entity a filled component instead of writing into the one that the getter
        // returns. Assigning entity.angle.value directly would also compile, but it would bypass
        // entity.Replace.
        public Entity ReplaceAngle(Vector3 newValue) => entity.Replace(Ids.Angle, NewAngle(entity, newValue));

        public Entity RemoveAngle() => entity.Remove(Ids.Angle);

        public AnimalComponent animal => (AnimalComponent)entity.Get(Ids.Animal);

        public bool hasAnimal => entity.Has(Ids.Animal);

        public Entity AddAnimal(AnimalGridData newData) => entity.Add(Ids.Animal, NewAnimal(entity, newData));

        public Entity ReplaceAnimal(AnimalGridData newData) => entity.Replace(Ids.Animal, NewAnimal(entity, newData));

        public Entity RemoveAnimal() => entity.Remove(Ids.Animal);

        public BuildingComponent building => (BuildingComponent)entity.Get(Ids.Building);

        public bool hasBuilding => entity.Has(Ids.Building);

        public Entity AddBuilding(float newPreviousUIUpdate, BuildingGridData newData) => entity.Add(Ids.Building, NewBuilding(entity, newPreviousUIUpdate, newData));

        // Both fields are written, so a caller that only wants a new update time must pass the
        // present data too, as in ReplaceBuilding(time, entity.building.data). That is sound
        // because the old data is read before this method runs.
        public Entity ReplaceBuilding(float newPreviousUIUpdate, BuildingGridData newData) => entity.Replace(Ids.Building, NewBuilding(entity, newPreviousUIUpdate, newData));

        public Entity RemoveBuilding() => entity.Remove(Ids.Building);

        public CropComponent crop => (CropComponent)entity.Get(Ids.Crop);

        public bool hasCrop => entity.Has(Ids.Crop);

        public Entity AddCrop(CropGridData newData) => entity.Add(Ids.Crop, NewCrop(entity, newData));

        public Entity ReplaceCrop(CropGridData newData) => entity.Replace(Ids.Crop, NewCrop(entity, newData));

        public Entity RemoveCrop() => entity.Remove(Ids.Crop);

        public DecorationComponent decoration => (DecorationComponent)entity.Get(Ids.Decoration);

        public bool hasDecoration => entity.Has(Ids.Decoration);

        public Entity AddDecoration(DecorationGridData newData) => entity.Add(Ids.Decoration, NewDecoration(entity, newData));

        public Entity ReplaceDecoration(DecorationGridData newData) => entity.Replace(Ids.Decoration, NewDecoration(entity, newData));

        public Entity RemoveDecoration() => entity.Remove(Ids.Decoration);

        public FlyingSeedComponent flyingSeed => (FlyingSeedComponent)entity.Get(Ids.FlyingSeed);

        public bool hasFlyingSeed => entity.Has(Ids.FlyingSeed);

        public Entity AddFlyingSeed(bool newDirectionRight, bool newRotationDirection) => entity.Add(Ids.FlyingSeed, NewFlyingSeed(entity, newDirectionRight, newRotationDirection));

        // The two arguments are both bool, so the compiler does not notice when they are swapped.
        // Named arguments make a call readable: the first sets directionRight, the second
        // rotationDirection.
        public Entity ReplaceFlyingSeed(bool newDirectionRight, bool newRotationDirection) => entity.Replace(Ids.FlyingSeed, NewFlyingSeed(entity, newDirectionRight, newRotationDirection));

        public Entity RemoveFlyingSeed() => entity.Remove(Ids.FlyingSeed);

        // Returns the component, not the enum. A comparison needs the field, as in
        // entity.gameStatus.value == GameStatus.FAILED.
        public GameStatusComponent gameStatus => (GameStatusComponent)entity.Get(Ids.GameStatus);

        public bool hasGameStatus => entity.Has(Ids.GameStatus);

        public Entity AddGameStatus(GameStatus newValue) => entity.Add(Ids.GameStatus, NewGameStatus(entity, newValue));

        public Entity ReplaceGameStatus(GameStatus newValue) => entity.Replace(Ids.GameStatus, NewGameStatus(entity, newValue));

        public Entity RemoveGameStatus() => entity.Remove(Ids.GameStatus);

        public GridComponent grid => (GridComponent)entity.Get(Ids.Grid);

        public bool hasGrid => entity.Has(Ids.Grid);

        // The arrays differ only in whether their elements may be null, which is no difference at
        // run time. Swapping them gives at most a nullability warning, so keep the order: items,
        // which can have empty cells, then tiles.
        public Entity AddGrid(Entity?[,] newItems, Entity[,] newTiles) => entity.Add(Ids.Grid, NewGrid(entity, newItems, newTiles));

        public Entity ReplaceGrid(Entity?[,] newItems, Entity[,] newTiles) => entity.Replace(Ids.Grid, NewGrid(entity, newItems, newTiles));

        public Entity RemoveGrid() => entity.Remove(Ids.Grid);

        public GridConfigComponent gridConfig => (GridConfigComponent)entity.Get(Ids.GridConfig);

        public bool hasGridConfig => entity.Has(Ids.GridConfig);

        public Entity AddGridConfig(IntVector2 newGridSize, Vector2 newTileSize, Vector2 newSpacing, Vector2 newGridCenter) => entity.Add(Ids.GridConfig, NewGridConfig(entity, newGridSize, newTileSize, newSpacing, newGridCenter));

        // The last three arguments are all Vector2 and are told apart by position only: tile size,
        // spacing, center. To change one setting, pass the other three from the present component.
        // Edits made to a ShallowCopy reach the entity only when the fields of the copy are passed
        // here.
        public Entity ReplaceGridConfig(IntVector2 newGridSize, Vector2 newTileSize, Vector2 newSpacing, Vector2 newGridCenter) => entity.Replace(Ids.GridConfig, NewGridConfig(entity, newGridSize, newTileSize, newSpacing, newGridCenter));

        public Entity RemoveGridConfig() => entity.Remove(Ids.GridConfig);

        public GridElementComponent gridElement => (GridElementComponent)entity.Get(Ids.GridElement);

        public bool hasGridElement => entity.Has(Ids.GridElement);

        // Pass null and the origin (-1, -1) for an item that is not on the board. Origin and size
        // have the same type, so their order matters: a 2 by 1 item at cell (4, 3) has the origin
        // (4, 3) and the size (2, 1).
        public Entity AddGridElement(Entity? newGridEntity, IntVector2 newOrigin, IntVector2 newSize) => entity.Add(Ids.GridElement, NewGridElement(entity, newGridEntity, newOrigin, newSize));

        public Entity ReplaceGridElement(Entity? newGridEntity, IntVector2 newOrigin, IntVector2 newSize) => entity.Replace(Ids.GridElement, NewGridElement(entity, newGridEntity, newOrigin, newSize));

        public Entity RemoveGridElement() => entity.Remove(Ids.GridElement);

        public HarvestAccelerateComponent harvestAccelerate => (HarvestAccelerateComponent)entity.Get(Ids.HarvestAccelerate);

        public bool hasHarvestAccelerate => entity.Has(Ids.HarvestAccelerate);

        public Entity AddHarvestAccelerate(float newTimer) => entity.Add(Ids.HarvestAccelerate, NewHarvestAccelerate(entity, newTimer));

        public Entity ReplaceHarvestAccelerate(float newTimer) => entity.Replace(Ids.HarvestAccelerate, NewHarvestAccelerate(entity, newTimer));

        public Entity RemoveHarvestAccelerate() => entity.Remove(Ids.HarvestAccelerate);

        public HarvestParticleComponent harvestParticle => (HarvestParticleComponent)entity.Get(Ids.HarvestParticle);

        public bool hasHarvestParticle => entity.Has(Ids.HarvestParticle);

        public Entity AddHarvestParticle(string newType) => entity.Add(Ids.HarvestParticle, NewHarvestParticle(entity, newType));

        public Entity ReplaceHarvestParticle(string newType) => entity.Replace(Ids.HarvestParticle, NewHarvestParticle(entity, newType));

        public Entity RemoveHarvestParticle() => entity.Remove(Ids.HarvestParticle);

        public InputStatusComponent inputStatus => (InputStatusComponent)entity.Get(Ids.InputStatus);

        public bool hasInputStatus => entity.Has(Ids.InputStatus);

        public Entity AddInputStatus(string newStatus) => entity.Add(Ids.InputStatus, NewInputStatus(entity, newStatus));

        // Takes any string, so use the constants of InputStatus. SaveManager compares the status
        // with InputStatus.HARVESTER to put off its timed save, and a misspelled status would not
        // match.
        public Entity ReplaceInputStatus(string newStatus) => entity.Replace(Ids.InputStatus, NewInputStatus(entity, newStatus));

        public Entity RemoveInputStatus() => entity.Remove(Ids.InputStatus);

        public MergeComponent merge => (MergeComponent)entity.Get(Ids.Merge);

        public bool hasMerge => entity.Has(Ids.Merge);

        // The link goes one way: this entity gets a reference to the other one, which is itself
        // left untouched.
        public Entity AddMerge(Entity newOtherEntity) => entity.Add(Ids.Merge, NewMerge(entity, newOtherEntity));

        public Entity ReplaceMerge(Entity newOtherEntity) => entity.Replace(Ids.Merge, NewMerge(entity, newOtherEntity));

        public Entity RemoveMerge() => entity.Remove(Ids.Merge);

        public ObjectNameComponent objectName => (ObjectNameComponent)entity.Get(Ids.ObjectName);

        public bool hasObjectName => entity.Has(Ids.ObjectName);

        public Entity AddObjectName(string newName) => entity.Add(Ids.ObjectName, NewObjectName(entity, newName));

        public Entity ReplaceObjectName(string newName) => entity.Replace(Ids.ObjectName, NewObjectName(entity, newName));

        public Entity RemoveObjectName() => entity.Remove(Ids.ObjectName);

        public PlacementComponent placement => (PlacementComponent)entity.Get(Ids.Placement);

        public bool hasPlacement => entity.Has(Ids.Placement);

        public Entity AddPlacement(Entity newGridEntity, IntVector2 newPosition) => entity.Add(Ids.Placement, NewPlacement(entity, newGridEntity, newPosition));

        public Entity ReplacePlacement(Entity newGridEntity, IntVector2 newPosition) => entity.Replace(Ids.Placement, NewPlacement(entity, newGridEntity, newPosition));

        public Entity RemovePlacement() => entity.Remove(Ids.Placement);

        public PositionComponent position => (PositionComponent)entity.Get(Ids.Position);

        public bool hasPosition => entity.Has(Ids.Position);

        public Entity AddPosition(Vector3 newValue) => entity.Add(Ids.Position, NewPosition(entity, newValue));

        // Stores the whole vector, so a move along one axis has to carry the other coordinates
        // over. From (2, 3, 0), ReplacePosition(entity.position.value + new Vector3(1, 0, 0))
        // stores (3, 3, 0).
        public Entity ReplacePosition(Vector3 newValue) => entity.Replace(Ids.Position, NewPosition(entity, newValue));

        public Entity RemovePosition() => entity.Remove(Ids.Position);

        public PrefabComponent prefab => (PrefabComponent)entity.Get(Ids.Prefab);

        public bool hasPrefab => entity.Has(Ids.Prefab);

        public Entity AddPrefab(string newName) => entity.Add(Ids.Prefab, NewPrefab(entity, newName));

        public Entity ReplacePrefab(string newName) => entity.Replace(Ids.Prefab, NewPrefab(entity, newName));

        public Entity RemovePrefab() => entity.Remove(Ids.Prefab);

        public ScaleComponent scale => (ScaleComponent)entity.Get(Ids.Scale);

        public bool hasScale => entity.Has(Ids.Scale);

        public Entity AddScale(Vector3 newValue) => entity.Add(Ids.Scale, NewScale(entity, newValue));

        public Entity ReplaceScale(Vector3 newValue) => entity.Replace(Ids.Scale, NewScale(entity, newValue));

        public Entity RemoveScale() => entity.Remove(Ids.Scale);

        // Marked [Unique], like the grid and the tick, yet it has the same members as other
        // components. The limit of one in a pool is not checked in this class.
        public SeedBoostComponent seedBoost => (SeedBoostComponent)entity.Get(Ids.SeedBoost);

        public bool hasSeedBoost => entity.Has(Ids.SeedBoost);

        public Entity AddSeedBoost(float newTimer) => entity.Add(Ids.SeedBoost, NewSeedBoost(entity, newTimer));

        public Entity ReplaceSeedBoost(float newTimer) => entity.Replace(Ids.SeedBoost, NewSeedBoost(entity, newTimer));

        public Entity RemoveSeedBoost() => entity.Remove(Ids.SeedBoost);

        public TickComponent tick => (TickComponent)entity.Get(Ids.Tick);

        public bool hasTick => entity.Has(Ids.Tick);

        public Entity AddTick(ulong newValue) => entity.Add(Ids.Tick, NewTick(entity, newValue));

        // Sets an absolute value and does not count by itself. To advance from 41 to 42, the
        // caller passes entity.tick.value + 1, which is computed before the component is replaced.
        public Entity ReplaceTick(ulong newValue) => entity.Replace(Ids.Tick, NewTick(entity, newValue));

        public Entity RemoveTick() => entity.Remove(Ids.Tick);

        public TileComponent tile => (TileComponent)entity.Get(Ids.Tile);

        public bool hasTile => entity.Has(Ids.Tile);

        public Entity AddTile(TileData newData, Entity newGridEntity, IntVector2 newPosition) => entity.Add(Ids.Tile, NewTile(entity, newData, newGridEntity, newPosition));

        // Replaces the data, the grid entity and the position together. When only the data
        // changes, pass the present grid entity and position along, or the tile loses its place.
        public Entity ReplaceTile(TileData newData, Entity newGridEntity, IntVector2 newPosition) => entity.Replace(Ids.Tile, NewTile(entity, newData, newGridEntity, newPosition));

        public Entity RemoveTile() => entity.Remove(Ids.Tile);

        public UnidentifiedCropComponent unidentifiedCrop => (UnidentifiedCropComponent)entity.Get(Ids.UnidentifiedCrop);

        public bool hasUnidentifiedCrop => entity.Has(Ids.UnidentifiedCrop);

        public Entity AddUnidentifiedCrop(UnidentifiedCropData newData, bool newIsVisible) => entity.Add(Ids.UnidentifiedCrop, NewUnidentifiedCrop(entity, newData, newIsVisible));

        // To show or hide a crop, pass its present data with the new visibility, as in
        // ReplaceUnidentifiedCrop(entity.unidentifiedCrop.data, true).
        public Entity ReplaceUnidentifiedCrop(UnidentifiedCropData newData, bool newIsVisible) => entity.Replace(Ids.UnidentifiedCrop, NewUnidentifiedCrop(entity, newData, newIsVisible));

        public Entity RemoveUnidentifiedCrop() => entity.Remove(Ids.UnidentifiedCrop);

        public ViewComponent view => (ViewComponent)entity.Get(Ids.View);

        public bool hasView => entity.Has(Ids.View);

        public Entity AddView(IViewController newController) => entity.Add(Ids.View, NewView(entity, newController));

        public Entity ReplaceView(IViewController newController) => entity.Replace(Ids.View, NewView(entity, newController));

        public Entity RemoveView() => entity.Remove(Ids.View);
    }

    /// <summary>
    /// The pattern for the New methods below: take an object from the pool of this very entity,
    /// fill it and return it. It does not attach the component, which is left to the calling add or
    /// replace method.
    /// </summary>
    private static AngleComponent NewAngle(Entity entity, Vector3 value)
    {
        // The object may have been used before and still hold its old values. A New method must
        // therefore assign each field of its component, and a field added to the class needs a
        // parameter and an assignment here, or an old value shows through.
        var component = entity.Pool.Take<AngleComponent>(Ids.Angle);
        component.value = value;
        return component;
    }

    private static AnimalComponent NewAnimal(Entity entity, AnimalGridData data)
    {
        var component = entity.Pool.Take<AnimalComponent>(Ids.Animal);
        // Stores a reference to the caller's data object, not a copy. Later changes inside that
        // object are visible through the component without a call to ReplaceAnimal.
        component.data = data;
        return component;
    }

    private static BuildingComponent NewBuilding(Entity entity, float previousUIUpdate, BuildingGridData data)
    {
        var component = entity.Pool.Take<BuildingComponent>(Ids.Building);
        component.previousUIUpdate = previousUIUpdate;
        component.data = data;
        return component;
    }

    private static CropComponent NewCrop(Entity entity, CropGridData data)
    {
        var component = entity.Pool.Take<CropComponent>(Ids.Crop);
        component.data = data;
        return component;
    }

    private static DecorationComponent NewDecoration(Entity entity, DecorationGridData data)
    {
        var component = entity.Pool.Take<DecorationComponent>(Ids.Decoration);
        component.data = data;
        return component;
    }

    private static FlyingSeedComponent NewFlyingSeed(Entity entity, bool directionRight, bool rotationDirection)
    {
        var component = entity.Pool.Take<FlyingSeedComponent>(Ids.FlyingSeed);
        // False must be written as well as true, because a reused object may still hold true from
        // an earlier seed.
        component.directionRight = directionRight;
        component.rotationDirection = rotationDirection;
        return component;
    }

    private static GameStatusComponent NewGameStatus(Entity entity, GameStatus value)
    {
        var component = entity.Pool.Take<GameStatusComponent>(Ids.GameStatus);
        component.value = value;
        return component;
    }

    private static GridComponent NewGrid(Entity entity, Entity?[,] items, Entity[,] tiles)
    {
        var component = entity.Pool.Take<GridComponent>(Ids.Grid);
        // The component shares both arrays with the caller. Writing a cell, such as items[2, 5],
        // changes the board at once and does not pass through entity.Replace.
        component.items = items;
        component.tiles = tiles;
        return component;
    }

    private static GridConfigComponent NewGridConfig(Entity entity, IntVector2 gridSize, Vector2 tileSize, Vector2 spacing, Vector2 gridCenter)
    {
        var component = entity.Pool.Take<GridConfigComponent>(Ids.GridConfig);
        // IntVector2 and the parameters that follow are assigned one by one, so the component
        // depends on no default values.
        component.gridSize = gridSize;
        component.tileSize = tileSize;
        component.spacing = spacing;
        component.gridCenter = gridCenter;
        return component;
    }

    private static GridElementComponent NewGridElement(Entity entity, Entity? gridEntity, IntVector2 origin, IntVector2 size)
    {
        var component = entity.Pool.Take<GridElementComponent>(Ids.GridElement);
        // Assigned even when it is null: otherwise an item outside the board could keep the grid
        // entity that the object referred to in its earlier use.
        component.gridEntity = gridEntity;
        component.origin = origin;
        component.size = size;
        return component;
    }

    private static HarvestAccelerateComponent NewHarvestAccelerate(Entity entity, float timer)
    {
        var component = entity.Pool.Take<HarvestAccelerateComponent>(Ids.HarvestAccelerate);
        // Starts from the given number of the caller, not from what is left on a reused object.
        // Nothing here advances the timer.
        component.timer = timer;
        return component;
    }

    private static HarvestParticleComponent NewHarvestParticle(Entity entity, string type)
    {
        var component = entity.Pool.Take<HarvestParticleComponent>(Ids.HarvestParticle);
        component.type = type;
        return component;
    }

    private static InputStatusComponent NewInputStatus(Entity entity, string status)
    {
        var component = entity.Pool.Take<InputStatusComponent>(Ids.InputStatus);
        component.status = status;
        return component;
    }

    private static MergeComponent NewMerge(Entity entity, Entity otherEntity)
    {
        var component = entity.Pool.Take<MergeComponent>(Ids.Merge);
        component.otherEntity = otherEntity;
        return component;
    }

    private static ObjectNameComponent NewObjectName(Entity entity, string name)
    {
        var component = entity.Pool.Take<ObjectNameComponent>(Ids.ObjectName);
        component.name = name;
        return component;
    }

    private static PlacementComponent NewPlacement(Entity entity, Entity gridEntity, IntVector2 position)
    {
        var component = entity.Pool.Take<PlacementComponent>(Ids.Placement);
        // The cell is only meaningful together with the grid entity it belongs to, so the two are
        // set as a pair.
        component.gridEntity = gridEntity;
        component.position = position;
        return component;
    }

    private static PositionComponent NewPosition(Entity entity, Vector3 value)
    {
        var component = entity.Pool.Take<PositionComponent>(Ids.Position);
        component.value = value;
        return component;
    }

    private static PrefabComponent NewPrefab(Entity entity, string name)
    {
        var component = entity.Pool.Take<PrefabComponent>(Ids.Prefab);
        component.name = name;
        return component;
    }

    private static ScaleComponent NewScale(Entity entity, Vector3 value)
    {
        var component = entity.Pool.Take<ScaleComponent>(Ids.Scale);
        component.value = value;
        return component;
    }

    private static SeedBoostComponent NewSeedBoost(Entity entity, float timer)
    {
        var component = entity.Pool.Take<SeedBoostComponent>(Ids.SeedBoost);
        component.timer = timer;
        return component;
    }

    private static TickComponent NewTick(Entity entity, ulong value)
    {
        var component = entity.Pool.Take<TickComponent>(Ids.Tick);
        component.value = value;
        return component;
    }

    private static TileComponent NewTile(Entity entity, TileData data, Entity gridEntity, IntVector2 position)
    {
        var component = entity.Pool.Take<TileComponent>(Ids.Tile);
        // The data object is shared with the caller, while the position belongs to the grid entity
        // assigned next to it.
        component.data = data;
        component.gridEntity = gridEntity;
        component.position = position;
        return component;
    }

    private static UnidentifiedCropComponent NewUnidentifiedCrop(Entity entity, UnidentifiedCropData data, bool isVisible)
    {
        var component = entity.Pool.Take<UnidentifiedCropComponent>(Ids.UnidentifiedCrop);
        component.data = data;
        // Without this line, a crop added with false could appear as visible when the reused
        // object last held true.
        component.isVisible = isVisible;
        return component;
    }

    private static ViewComponent NewView(Entity entity, IViewController controller)
    {
        var component = entity.Pool.Take<ViewComponent>(Ids.View);
        // Keeps only the interface reference. Creating the controller beforehand, and whatever it
        // needs after the component is removed, is not done here.
        component.controller = controller;
        return component;
    }
}
