using System.Numerics;
using Nexo;

namespace Quenza.Ads;

/// <summary>Looks what lies uppermost at some points of an element.</summary>
public sealed class DAPRaycaster : Component
{
    /// <summary>A corner itself belongs to what lies beside it.</summary>
    private static readonly Vector2 Inwards = new(0.5f, -0.5f);

    /// <summary>The upper left corners of these are looked at. Without any, the element counts as covered.</summary>
    public Rectangle[] raycastPoints { get; set; } = [];

    /// <summary>Whether the element can be seen at all points.</summary>
    /// <param name="obstruction">What covers it, if that is known.</param>
    public bool Sees(SceneObject element, out SceneObject? obstruction)
    {
        obstruction = null;
        var isSeen = false;
        foreach (var point in raycastPoints)
        {
            var place = ElementPlace.Of(point);
            if (EventSystem.Raycast(new Vector2(place.X, place.Top) + Inwards) is { } hit)
            {
                isSeen = true;
                if (hit.Object != element)
                {
                    obstruction = hit.Object;
                    return false;
                }
            }
        }

        return isSeen;
    }
}
