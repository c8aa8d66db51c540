using System.Numerics;

namespace Nexo;

/// <summary>Finds what lies under a point of the world.</summary>
public static class Colliders
{
    /// <summary>All active colliders that contain a world point, the topmost first, as they are drawn.</summary>
    public static List<Collider> At(Vector2 worldPoint)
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
