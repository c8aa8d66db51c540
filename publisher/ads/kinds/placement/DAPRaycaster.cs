using System.Numerics;
using Nexo;

namespace Quenza.Ads;

/// <summary>Finds the topmost scene objects at several points of a UI element.</summary>
public sealed class DAPRaycaster : Component
{
    /// <summary>
    /// The offset from a tested corner into its rectangle, because the corner itself belongs to the neighbouring element.
    /// </summary>
    private static readonly Vector2 InwardOffset = new(0.5f, -0.5f);

    private readonly List<SceneObject> _topmostObjects = [];

    /// <summary>The rectangles whose upper-left corners are tested. If there are none, the element counts as covered.</summary>
    public Rectangle[] raycastPoints { get; set; } = [];

    /// <summary>Returns the topmost object at each raycast point that has one. The next call reuses the list.</summary>
    public IReadOnlyList<SceneObject> GetObstructionObjects()
    {
        _topmostObjects.Clear();
        foreach (var point in raycastPoints)
        {
            var area = ElementBounds.GetScreenArea(point);
            var upperLeftCorner = new Vector2(area.X, area.Top);
            var hit = EventSystem.Raycast(upperLeftCorner + InwardOffset);
            if (hit != null)
            {
                _topmostObjects.Add(hit.Object);
            }
        }

        return _topmostObjects;
    }
}
