using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Finds what lies under a finger.</summary>
public static class InputUtils
{
    /// <summary>The point of the world under a finger, seen by the main camera unless another is given.</summary>
    public static Vector3 GetWorldPosition(Finger finger, Camera? camera = null) => ToWorld(finger.Position, camera);

    /// <summary>Everything that can be touched at a point, the topmost first.</summary>
    public static List<Entity> GetEntities(Vector3 worldPoint)
    {
        var found = new List<Entity>();
        foreach (var collider in Colliders.FindAt(new Vector2(worldPoint.X, worldPoint.Y)))
        {
            if (collider.Object.GetEntityLink()?.entity is { } entity)
            {
                found.Add(entity);
            }
        }

        return found;
    }

    public static Entity? GetTile(Vector3 worldPosition) => GetEntities(worldPosition).Find(static e => e.hasTile);

    public static Entity? GetTile(Finger finger) => GetTile(GetWorldPosition(finger));

    /// <summary>What stands on the tile at a point.</summary>
    public static Entity? GetItem(Vector3 position) => GetTile(position) is { } tile ? ItemOn(tile) : null;

    public static Entity? GetItem(Finger finger) => GetItem(GetWorldPosition(finger));

    /// <summary>The flying seed at a point.</summary>
    public static Entity? GetFloatingObject(Vector3 worldPosition) => GetEntities(worldPosition).Find(static e => e.hasFlyingSeed);

    public static Entity? GetFloatingObject(Finger finger) => GetFloatingObject(GetWorldPosition(finger));

    /// <summary>The topmost thing that can be touched at a point, whatever it is.</summary>
    internal static Entity? GetEntity(Vector3 worldPoint) => GetEntities(worldPoint) is [var first, ..] ? first : null;

    internal static Entity? ItemOn(Entity tile) => tile.tile.gridEntity.grid.items[tile.tile.position.x, tile.tile.position.y];

    internal static Vector3 ToWorld(Vector2 screenPoint, Camera? camera = null) => new((camera ?? Camera.Main).ScreenToWorld(screenPoint), 0);
}
