using System.Numerics;
using Nexo;

namespace Quenza.Ads;

/// <summary>Finds the topmost scene objects at several points of a UI element.</summary>
public sealed class DAPRaycaster : Component
{
    /// <summary>
    /// The offset from a rectangle's upper-left corner to the point that is checked, in pixels. The corner itself belongs to the
    /// neighbouring element.
    /// </summary>
    private static readonly Vector2 InwardOffset = new(0.5f, -0.5f);

    private readonly List<SceneObject> _topmostObjects = [];

    /// <summary>
    /// Marks the points to check for covering objects: the upper-left corner of each rectangle. If empty, the UI element counts as covered.
    /// </summary>
    public UiTransform[] raycastPoints { get; set; } = [];

    /// <summary>
    /// Returns the topmost object at each raycast point. Points without an object are skipped. The next call reuses the list.
    /// </summary>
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
