using System.Numerics;

namespace Nexo;

/// <summary>Finds the element that receives the focus when the player presses Tab or an arrow key.</summary>
internal static class FocusNavigation
{
    /// <summary>How far ahead a target must be, in screen units. Ignores rounding errors between elements in the same row.</summary>
    private const float MinForwardDistance = 1;

    /// <summary>
    /// Returns the next focus stop, the current one if there is none in this direction, or null if no element can have the focus.
    /// </summary>
    public static FocusStop? FindNext(FocusStop? current, KeyPress press)
    {
        var stops = FindStops();
        if (stops.Count == 0)
        {
            return null;
        }

        var index = current == null ? -1 : stops.IndexOf(current.Value);
        if (index < 0)
        {
            return press.WithShift ? stops[^1] : stops[0];
        }

        if (press.Key != Key.Tab)
        {
            return FindNearest(stops, stops[index], GetDirection(press.Key));
        }

        var step = press.WithShift ? stops.Count - 1 : 1;
        return stops[(index + step) % stops.Count];
    }

    /// <summary>Returns everything that the focus can move to, in drawing order.</summary>
    private static List<FocusStop> FindStops()
    {
        var found = new List<FocusStop>();
        foreach (var renderer in DrawingOrder.ActiveRenderers.ToArray())
        {
            if (renderer is Canvas { IsActive: true } canvas)
            {
                foreach (var owner in canvas.Object.GetAllInChildren<IFocusable>())
                {
                    AddStops(found, owner, canvas);
                }
            }
        }

        return found;
    }

    private static void AddStops(List<FocusStop> found, IFocusable owner, Canvas canvas)
    {
        for (var index = 0; index < owner.FocusStopCount; index++)
        {
            var stop = new FocusStop(owner, index);
            if (stop.UiTransform.Canvas == canvas && stop.IsReachable)
            {
                found.Add(stop);
            }
        }
    }

    private static Vector2 GetDirection(Key key) => key switch
    {
        Key.Left => -Vector2.UnitX,
        Key.Right => Vector2.UnitX,
        Key.Up => Vector2.UnitY,
        _ => -Vector2.UnitY,
    };

    private static FocusStop FindNearest(List<FocusStop> stops, FocusStop current, Vector2 direction)
    {
        var nearest = current;
        var shortestDistance = float.MaxValue;
        var currentArea = current.FinalScreenArea;
        foreach (var stop in stops)
        {
            var distance = GetDistance(stop.FinalScreenArea, currentArea, direction);
            if (stop != current && distance < shortestDistance)
            {
                nearest = stop;
                shortestDistance = distance;
            }
        }

        return nearest;
    }

    /// <summary>
    /// Returns a distance for comparing targets in a direction. Targets at an angle count as further away. Returns
    /// <see cref="float.MaxValue"/> for targets that are behind or mostly to the side.
    /// </summary>
    private static float GetDistance(Rect targetArea, Rect currentArea, Vector2 direction)
    {
        var offset = targetArea.Center - currentArea.Center;
        var sideways = new Vector2(direction.Y, direction.X);
        var forwardDistance = Vector2.Dot(offset, direction);
        var sidewaysDistance = MathF.Abs(Vector2.Dot(offset, sideways));

        // The space between the two areas, measured sideways. 0 if they overlap in this direction.
        var averageSize = new Vector2(targetArea.Width + currentArea.Width, targetArea.Height + currentArea.Height) / 2;
        var sidewaysGap = MathF.Max(0, sidewaysDistance - MathF.Abs(Vector2.Dot(averageSize, sideways)));
        if (forwardDistance <= MinForwardDistance || sidewaysGap > forwardDistance)
        {
            return float.MaxValue;
        }

        // These weights prefer targets that are straight ahead, even if others are slightly closer.
        var distance = forwardDistance + (4 * sidewaysGap) + (sidewaysDistance / 2);
        if (sidewaysGap == 0)
        {
            return distance;
        }

        // The focus should stay in the current row or column, even if an element beside this row or column is much closer. But the up and
        // down keys must not skip a row that is slightly to the side, so their penalty is low for elements that are mainly ahead.
        var sidewaysShare = sidewaysDistance / (sidewaysDistance + forwardDistance);
        var penalty = direction.X != 0 ? distance : sidewaysShare * sidewaysDistance;
        return distance + penalty;
    }
}
