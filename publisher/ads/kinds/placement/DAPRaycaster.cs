using System.Numerics;
using Nexo;

namespace Quenza.Ads;

/// <summary>Looks what lies uppermost at some points of an element.</summary>
public sealed class DAPRaycaster : Component
{
    /// <summary>A corner itself belongs to what lies beside it.</summary>
    private static readonly Vector2 Inwards = new(0.5f, -0.5f);

    private readonly List<SceneObject> _found = [];

    /// <summary>The upper left corners of these are looked at. Without any, the element counts as covered.</summary>
    public Rectangle[] raycastPoints { get; set; } = [];

    /// <summary>What lies uppermost at each point, where there is anything. Good until the next call.</summary>
    public IReadOnlyList<SceneObject> GetObstructionObjects()
    {
        _found.Clear();
        foreach (var point in raycastPoints)
        {
            var place = ElementPlace.Of(point);
            if (EventSystem.Raycast(new Vector2(place.X, place.Top) + Inwards) is { } hit)
            {
                _found.Add(hit.Object);
            }
        }

        return _found;
    }
}
