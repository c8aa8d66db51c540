using System.Numerics;

namespace Nexo;

/// <summary>Finds colliders by position.</summary>
public static class Colliders
{
    /// <summary>Returns all active colliders at a world position, the topmost first.</summary>
    public static List<Collider> FindAt(Vector2 worldPoint)
    {
        var found = new List<Collider>();
        foreach (var collider in DrawingOrder.Colliders)
        {
            if (collider.IsActive && collider.Contains(worldPoint))
            {
                found.Add(collider);
            }
        }

        return found;
    }
}
