/*
 * Gives each component kind of the game pool a fixed number and lists the kinds' names and classes
 * in the order of these numbers. The constants and the two arrays are tied only by position, so a
 * change to one needs the matching change in the others. GameMatcher builds its matchers from the
 * constants and hands them the names, and Pools creates the game pool with the same array of
 * names.
 */
namespace Vrelworks.Orchado;

/// <summary>The component kinds of the game's pool; each constant is the kind's slot.</summary>
public static class GameComponentIds
{
    /// <summary>
    /// The numbers run from 0 to 32 without gaps because each is also an index into the two arrays.
    /// A kind inserted in the middle shifts the later numbers, so its name and class must go in at
    /// the same place.
    /// </summary>
    public const int Angle = 0;
    public const int Animal = 1;
    public const int Building = 2;
    public const int Compost = 3;
    public const int Composter = 4;
    public const int Crop = 5;
    public const int Decoration = 6;
    public const int Destroy = 7;
    /// <summary>
    /// This slot precedes Harvest, so the order is not strictly alphabetical. Sorting just one of
    /// the lists would swap slots 15 and 16 there.
    /// </summary>
    public const int Draggable = 8;
    public const int Dragged = 9;
    public const int FlyingSeed = 10;
    public const int GameStatus = 11;
    public const int Grid = 12;
    public const int GridConfig = 13;
    public const int GridElement = 14;
    public const int HarvestAccelerate = 15;
    public const int Harvest = 16;
    public const int HarvestParticle = 17;
    public const int InputStatus = 18;
    public const int Merge = 19;
    public const int ObjectName = 20;
    public const int Particle = 21;
    public const int Placement = 22;
    public const int Position = 23;
    public const int Prefab = 24;
    public const int Scale = 25;
    public const int SeedBoost = 26;
    public const int Selected = 27;
    public const int Tick = 28;
    public const int Tile = 29;
    public const int UnidentifiedCrop = 30;
    public const int UnidentifiedSeed = 31;
    public const int View = 32;
    /// <summary>
    /// A count, not a kind: one more than the last slot, View = 32, and equal to the length of both
    /// arrays. It must rise with each added kind.
    /// </summary>
    public const int TotalComponents = 33;

    /// <summary>
    /// The element at a slot is that kind's name, so componentNames[5] is "Crop". The field is
    /// readonly, but its elements are not, and the matchers are all given this same array.
    /// </summary>
    public static readonly string[] componentNames =
    [
        "Angle",
        "Animal",
        "Building",
        "Compost",
        "Composter",
        "Crop",
        "Decoration",
        "Destroy",
        "Draggable",
        "Dragged",
        "FlyingSeed",
        "GameStatus",
        "Grid",
        "GridConfig",
        "GridElement",
        "HarvestAccelerate",
        "Harvest",
        "HarvestParticle",
        "InputStatus",
        "Merge",
        "ObjectName",
        "Particle",
        "Placement",
        "Position",
        "Prefab",
        "Scale",
        "SeedBoost",
        "Selected",
        "Tick",
        "Tile",
        "UnidentifiedCrop",
        "UnidentifiedSeed",
        "View",
    ];

    /// <summary>
    /// Follows the same order as the names: componentTypes[16] is HarvestComponent, because Harvest
    /// = 16.
    /// </summary>
    public static readonly Type[] componentTypes =
    [
        typeof(AngleComponent),
        typeof(AnimalComponent),
        typeof(BuildingComponent),
        typeof(CompostComponent),
        typeof(ComposterComponent),
        typeof(CropComponent),
        typeof(DecorationComponent),
        typeof(DestroyComponent),
        typeof(DraggableComponent),
        typeof(DraggedComponent),
        typeof(FlyingSeedComponent),
        typeof(GameStatusComponent),
        typeof(GridComponent),
        typeof(GridConfigComponent),
        typeof(GridElementComponent),
        typeof(HarvestAccelerateComponent),
        typeof(HarvestComponent),
        typeof(HarvestParticleComponent),
        typeof(InputStatusComponent),
        typeof(MergeComponent),
        typeof(ObjectNameComponent),
        typeof(ParticleComponent),
        typeof(PlacementComponent),
        typeof(PositionComponent),
        typeof(PrefabComponent),
        typeof(ScaleComponent),
        typeof(SeedBoostComponent),
        typeof(SelectedComponent),
        typeof(TickComponent),
        typeof(TileComponent),
        typeof(UnidentifiedCropComponent),
        typeof(UnidentifiedSeedComponent),
        typeof(ViewComponent),
    ];
}

/// <summary>The second pool has no kinds.</summary>
public static class NewPoolComponentIds
{
    /// <summary>
    /// Must stay equal to the length of the two empty arrays below.
    /// </summary>
    public const int TotalComponents = 0;
    public static readonly string[] componentNames = [];
    public static readonly Type[] componentTypes = [];
}
