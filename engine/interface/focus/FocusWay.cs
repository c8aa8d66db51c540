using System.Numerics;

namespace Nexo;

/// <summary>Finds the element to which a key moves the focus.</summary>
internal static class FocusWay
{
    /// <summary>Returns the next focus stop, the current one if there is none in this direction, or null if no element can have the focus.</summary>
    public static FocusStop? Next(FocusStop? present, KeyPress press)
    {
        var stops = Find();
        if (stops.Count == 0)
        {
            return null;
        }

        var place = present is { } stop ? stops.IndexOf(stop) : -1;
        if (place < 0)
        {
            return press.WithShift ? stops[^1] : stops[0];
        }

        return press.Key == Key.Tab
            ? stops[(place + (press.WithShift ? stops.Count - 1 : 1)) % stops.Count]
            : Nearest(stops, stops[place], DirectionOf(press.Key));
    }

    /// <summary>Returns all reachable focus stops in drawing order.</summary>
    private static List<FocusStop> Find()
    {
        var found = new List<FocusStop>();
        foreach (var renderer in DrawingOrder.Shown.ToArray())
        {
            if (renderer is Canvas { IsActive: true } canvas)
            {
                foreach (var owner in canvas.Object.GetAllInChildren<IFocusable>())
                {
                    Add(found, owner, canvas);
                }
            }
        }

        return found;
    }

    private static void Add(List<FocusStop> found, IFocusable owner, Canvas canvas)
    {
        for (var number = 0; number < owner.FocusStops; number++)
        {
            var stop = new FocusStop(owner, number);
            if (stop.Rectangle.Canvas == canvas && stop.IsReachable)
            {
                found.Add(stop);
            }
        }
    }

    private static Vector2 DirectionOf(Key key) => key switch
    {
        Key.Left => -Vector2.UnitX,
        Key.Right => Vector2.UnitX,
        Key.Up => Vector2.UnitY,
        _ => -Vector2.UnitY,
    };

    private static FocusStop Nearest(List<FocusStop> stops, FocusStop present, Vector2 direction)
    {
        var (nearest, least, from) = (present, float.MaxValue, present.OnScreen);
        foreach (var stop in stops)
        {
            var way = WayTo(stop.OnScreen, from, direction);
            if (stop != present && way < least)
            {
                (nearest, least) = (stop, way);
            }
        }

        return nearest;
    }

    /// <summary>Returns a distance for comparing targets in a direction. Targets at an angle count as further away, and targets mostly to the side are excluded.</summary>
    private static float WayTo(Rect target, Rect from, Vector2 direction)
    {
        var way = target.Center - from.Center;
        var room = new Vector2(target.Width + from.Width, target.Height + from.Height) / 2;
        var across = new Vector2(direction.Y, direction.X);
        var ahead = Vector2.Dot(way, direction);
        var aside = MathF.Abs(Vector2.Dot(way, across));
        var gap = MathF.Max(0, aside - MathF.Abs(Vector2.Dot(room, across)));
        return ahead <= 1 || gap > ahead ? float.MaxValue : ahead + (4 * gap) + (aside / 2);
    }
}
