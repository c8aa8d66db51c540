namespace Nexo;

/// <summary>A part of an element that can have the focus, such as one link of a text.</summary>
internal readonly record struct FocusStop(IFocusable Owner, int Number)
{
    public Component Component => (Component)Owner;

    public Rectangle Rectangle => Component.Object.Rectangle!;

    /// <summary>The current area on the screen.</summary>
    public Rect OnScreen => Rectangle.OnScreen(Owner.FocusArea(Number));

    /// <summary>Whether the player could also touch this part, if necessary after scrolling.</summary>
    public bool IsReachable
    {
        get
        {
            if (!Component.IsActive || Number >= Owner.FocusStops)
            {
                return false;
            }

            var target = Component.Object;
            var point = OnScreen.Center;
            while (!EventSystem.IsTopmost(target, point))
            {
                // An element outside the visible part of a list can be reached if the list itself can be reached.
                var list = ListAround(target);
                if (list == null || list.OnScreen(list.Area).Contains(point))
                {
                    return false;
                }

                target = list.Object;
                point = list.OnScreen(list.Area).Center;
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
