using System.Numerics;
using Nexo.Entities;

namespace Vrelworks.Orchado;

// To add a component, only add a class here. The source generator in tools/entities generates `entity.AddCrop(...)`, `hasCrop`,
// `GameMatcher.Crop` and so on. A component marked [Unique] can also be accessed through the pool.

/// <summary>Specifies the entity pool that a component belongs to.</summary>
[AttributeUsage(AttributeTargets.Class)]
public class PoolAttribute(string poolName) : Attribute
{
    public string PoolName => poolName;
}

/// <summary>Marks a component that can exist only once in a pool.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class UniqueAttribute : Attribute;

public sealed class GameAttribute() : PoolAttribute("Game");

public sealed class NewPoolAttribute() : PoolAttribute("NewPool");

public enum GameStatus
{
    WAITING_INPUT = 0,
    MOVING = 1,
    FAILED = 2,
}

/// <summary>The possible values of <see cref="InputStatusComponent"/>: what touching the farm currently does, such as harvesting.</summary>
public static class InputStatus
{
    public const string GRID_SELECTING = "gridSelecting";
    public const string HARVESTER = "harvester";
    public const string NONE = "none";
}

[Game]
public sealed class AngleComponent : IComponent
{
    public Vector3 value;
}

[Game]
public sealed class AnimalComponent : IComponent
{
    public AnimalGridData data = null!;
}

[Game]
public sealed class BuildingComponent : IComponent
{
    public float previousUIUpdate;
    public BuildingGridData data = null!;
}

[Game]
public sealed class CompostComponent : IFlagComponent;

[Game]
public sealed class ComposterComponent : IFlagComponent;

[Game]
public sealed class CropComponent : IComponent
{
    public CropGridData data = null!;
}

[Game]
public sealed class DecorationComponent : IComponent
{
    public DecorationGridData data = null!;
}

[Game]
public sealed class DestroyComponent : IFlagComponent;

[Game]
public sealed class DraggableComponent : IFlagComponent;

[Game]
public sealed class DraggedComponent : IFlagComponent;

[Game]
public sealed class FlyingSeedComponent : IComponent
{
    public bool directionRight;
    public bool rotationDirection;
}

[Game, Unique]
public sealed class GameStatusComponent : IComponent
{
    public GameStatus value;
}

/// <summary>The items and tiles on the board, in arrays that are indexed [x, y].</summary>
[Game, Unique]
public sealed class GridComponent : IComponent
{
    public Entity?[,] items = null!;
    public Entity[,] tiles = null!;
}

[Game]
public sealed class GridConfigComponent : IComponent
{
    public IntVector2 gridSize;
    public Vector2 tileSize;
    public Vector2 spacing;
    public Vector2 gridCenter;

    /// <summary>Returns a copy of this configuration that can be changed without affecting the board.</summary>
    public GridConfigComponent ShallowCopy() => (GridConfigComponent)MemberwiseClone();
}

/// <summary>An item that occupies cells of the board. An item outside the board has no grid entity and the origin (-1, -1).</summary>
[Game]
public sealed class GridElementComponent : IComponent
{
    public Entity? gridEntity;
    public IntVector2 origin;
    public IntVector2 size;
}

[Game, Unique]
public sealed class HarvestAccelerateComponent : IComponent
{
    public float timer;
}

[Game]
public sealed class HarvestComponent : IFlagComponent;

[Game]
public sealed class HarvestParticleComponent : IComponent
{
    public string type = null!;
}

[Game, Unique]
public sealed class InputStatusComponent : IComponent
{
    public string status = null!;
}

[Game]
public sealed class MergeComponent : IComponent
{
    public Entity otherEntity = null!;
}

[Game]
public sealed class ObjectNameComponent : IComponent
{
    public string name = null!;
}

[Game]
public sealed class ParticleComponent : IFlagComponent;

/// <summary>The cell on which the player has dropped the item. Removed in the same frame, when the drop has been handled.</summary>
[Game]
public sealed class PlacementComponent : IComponent
{
    public Entity gridEntity = null!;
    public IntVector2 position;
}

[Game]
public sealed class PositionComponent : IComponent
{
    public Vector3 value;
}

[Game]
public sealed class PrefabComponent : IComponent
{
    public string name = null!;
}

[Game]
public sealed class ScaleComponent : IComponent
{
    public Vector3 value;
}

[Game, Unique]
public sealed class SeedBoostComponent : IComponent
{
    public float timer;
}

[Game]
public sealed class SelectedComponent : IFlagComponent;

[Game, Unique]
public sealed class TickComponent : IComponent
{
    public ulong value;
}

[Game]
public sealed class TileComponent : IComponent
{
    public TileData data = null!;
    public Entity gridEntity = null!;
    public IntVector2 position;
}

[Game]
public sealed class UnidentifiedCropComponent : IComponent
{
    public UnidentifiedCropData data = null!;
    public bool isVisible;
}

[Game]
public sealed class UnidentifiedSeedComponent : IFlagComponent;

[Game]
public sealed class ViewComponent : IComponent
{
    public IViewController controller = null!;
}
