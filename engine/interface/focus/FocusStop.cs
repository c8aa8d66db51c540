namespace Nexo;

/// <summary>One place that can have the focus.</summary>
internal readonly record struct FocusStop(IFocusable Owner, int Number)
{
    public Component Component => (Component)Owner;

    public Rectangle Rectangle => Component.Object.Rectangle!;

    /// <summary>Where it lies on the screen now.</summary>
    public Rect OnScreen => Rectangle.OnScreen(Owner.FocusArea(Number));

    /// <summary>Whether a finger would reach it too, if need be after scrolling.</summary>
    public bool IsReachable
    {
        get
        {
            if (!Component.IsActive || Number >= Owner.FocusStops)
            {
                return false;
            }

            var (from, point) = (Component.Object, OnScreen.Center);
            while (!EventSystem.IsTopmost(from, point))
            {
                // What is scrolled away is as reachable as its list.
                if (ListAround(from) is not { } list || list.OnScreen(list.Area).Contains(point))
                {
                    return false;
                }

                (from, point) = (list.Object, list.OnScreen(list.Area).Center);
            }

            return true;
        }
    }

    public void ScrollIntoView()
    {
        var area = Owner.FocusArea(Number);
        for (var list = ListAround(Component.Object); list != null; list = ListAround(list.Object))
        {
            list.Object.Get<ScrollView>()!.Reveal(Rectangle, area);
        }
    }

    private static Rectangle? ListAround(SceneObject part) => part.Parent?.GetInParents<ScrollView>()?.Object.Rectangle;
}
