using System.Numerics;

namespace Nexo;

/// <summary>A part of an element that can receive the focus, such as a single link in a paragraph.</summary>
internal readonly record struct FocusStop(IFocusable Owner, int Index)
{
    public Component Component => (Component)Owner;

    public UiTransform UiTransform => Component.Object.UiTransform!;

    /// <summary>The sorting order of the canvas that contains the element.</summary>
    public int SortingOrder => UiTransform.Canvas?.SortingOrder ?? 0;

    /// <summary>The area of the screen that the focusable part currently covers.</summary>
    public Rect ScreenArea => UiTransform.ToScreen(Owner.GetFocusArea(Index));

    /// <summary>The area of the screen that the focusable part will cover when all lists around it have finished scrolling.</summary>
    public Rect FinalScreenArea
    {
        get
        {
            var area = ScreenArea;
            for (var list = FindScrollViewAround(Component.Object); list != null; list = FindScrollViewAround(list.Object))
            {
                var distance = list.Object.Get<ScrollView>()!.RemainingScreenDistance;
                area = area with { X = area.X + distance.X, Y = area.Y + distance.Y };
            }

            return area;
        }
    }

    /// <summary>Whether the player could touch the focusable part, if necessary after scrolling.</summary>
    public bool IsReachable
    {
        get
        {
            if (!Component.IsActive || Index >= Owner.FocusStopCount)
            {
                return false;
            }

            var target = Component.Object;
            var point = ScreenArea.Center;
            while (!EventSystem.IsTopmost(target, point))
            {
                // An element outside the visible part of a list can be reached if the list itself can be reached.
                var list = FindScrollViewAround(target);
                if (list == null || IsVisibleIn(list, point))
                {
                    return false;
                }

                target = list.Object;
                point = list.ToScreen(list.Area).Center;
            }

            return true;
        }
    }

    /// <summary>Whether the focusable part is in view, or will be when all lists around it have finished scrolling.</summary>
    public bool IsInView
    {
        get
        {
            var area = Owner.GetFocusArea(Index);
            for (var list = FindScrollViewAround(Component.Object); list != null; list = FindScrollViewAround(list.Object))
            {
                if (!list.Object.Get<ScrollView>()!.IsScrolledTo(UiTransform, area))
                {
                    return false;
                }
            }

            return true;
        }
    }

    public void ScrollIntoView()
    {
        var area = Owner.GetFocusArea(Index);
        for (var list = FindScrollViewAround(Component.Object); list != null; list = FindScrollViewAround(list.Object))
        {
            list.Object.Get<ScrollView>()!.ScrollIntoView(UiTransform, area);
        }
    }

    /// <summary>Returns whether a point is inside the visible part of a list, exactly as <see cref="EventSystem"/> decides it.</summary>
    private static bool IsVisibleIn(UiTransform list, Vector2 screenPoint)
    {
        var worldPoint = list.Canvas?.ViewCamera?.ScreenToWorld(screenPoint) ?? screenPoint;
        return ClipArea.IsVisible(list.Object.Get<ClipArea>(), worldPoint);
    }

    private static UiTransform? FindScrollViewAround(SceneObject part) => part.Parent?.GetInParents<ScrollView>()?.Object.UiTransform;
}
