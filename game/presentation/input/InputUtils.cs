using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Finds the farm objects under a finger.</summary>
public static class InputUtils
{
    /// <summary>Returns the position of a finger in the world.</summary>
    /// <param name="camera">The camera that converts the finger's screen position to a world position. If null, the main camera.</param>
    public static Vector3 GetWorldPosition(Finger finger, Camera? camera = null) => ScreenToWorld(finger.Position, camera);

    /// <summary>Returns all touchable entities at a position, starting with the topmost.</summary>
    public static List<Entity> GetEntities(Vector3 worldPoint)
    {
        var found = new List<Entity>();
        foreach (var collider in Colliders.FindAt(new Vector2(worldPoint.X, worldPoint.Y)))
        {
            var entity = collider.Object.GetEntityLink()?.entity;
            if (entity != null)
            {
                found.Add(entity);
            }
        }

        return found;
    }

    public static Entity? GetTile(Vector3 worldPosition) => GetEntities(worldPosition).Find(static e => e.hasTile);

    public static Entity? GetTile(Finger finger) => GetTile(GetWorldPosition(finger));

    /// <summary>Returns the item on the tile at a position, or null.</summary>
    public static Entity? GetItem(Vector3 position)
    {
        var tile = GetTile(position);
        return tile == null ? null : GetItemOnTile(tile);
    }

    public static Entity? GetItem(Finger finger) => GetItem(GetWorldPosition(finger));

    /// <summary>Returns the flying seed at a position, or null.</summary>
    public static Entity? GetFloatingObject(Vector3 worldPosition) => GetEntities(worldPosition).Find(static e => e.hasFlyingSeed);

    public static Entity? GetFloatingObject(Finger finger) => GetFloatingObject(GetWorldPosition(finger));

    /// <summary>Returns the topmost touchable entity at a position, or null.</summary>
    internal static Entity? GetEntity(Vector3 worldPoint) => GetEntities(worldPoint) is [var first, ..] ? first : null;

    internal static Entity? GetItemOnTile(Entity tile) => tile.tile.gridEntity.grid.items[tile.tile.position.x, tile.tile.position.y];

    internal static Vector3 ScreenToWorld(Vector2 screenPoint, Camera? camera = null)
    {
        var usedCamera = camera ?? Camera.Main;
        return new Vector3(usedCamera.ScreenToWorld(screenPoint), 0);
    }
}
