using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Lets a lesson point at things whose places on the screen are not known before it is shown.</summary>
internal static class LessonPointer
{
    private const float Gap = 90;

    /// <summary>Canvas units that the hand takes below its finger.</summary>
    private const float Hand = 200;

    /// <summary>Where Hazel stands on her speech, to the left or to the right.</summary>
    private const float Left = 230;
    private const float Right = 850;

    /// <summary>How round cards and tiles are.</summary>
    private const float CardCorner = 32;
    private const float TileCorner = 30;

    private static GridConfigComponent Board => Pools.sharedInstance.game!.gridEntity!.gridConfig;

    /// <summary>Shows several cells and ends the way of the hand at the first one.</summary>
    public static void DragTo(TutorialData lesson, params ReadOnlySpan<IntVector2> cells)
    {
        foreach (var cell in cells)
        {
            Highlight(lesson, HoleOver(cell, IntVector2.one), TileCorner);
        }

        lesson.endAnimationPosition = HoleOver(cells[0], IntVector2.one).Center;
    }

    /// <summary>Shows two cells and lets the hand go from one to the other.</summary>
    public static void DragFrom(TutorialData lesson, IntVector2 from, IntVector2 to)
    {
        DragTo(lesson, to, from);
        lesson.animationPosition = HoleOver(from, IntVector2.one).Center;
    }

    /// <summary>Shows a block of cells, to which the view goes, moves the speech out of its way, and lets the hand go from one cell to another.</summary>
    public static void DragFrom(TutorialData lesson, IntVector2 origin, IntVector2 size, IntVector2 from, IntVector2 to)
    {
        var (left, right) = (Math.Min(origin.x, to.x), Math.Max(origin.x + size.x, to.x + 1));
        LookAt(HoleOver(new IntVector2(left, origin.y), new IntVector2(right - left, size.y)));
        var hole = HoleOver(origin, size);
        Highlight(lesson, hole, TileCorner);
        MakeRoom(lesson, hole);
        Drag(lesson, HoleOver(from, IntVector2.one), HoleOver(to, IntVector2.one));
    }

    /// <summary>Shows the first two things that are both in view, and lets the hand carry one to the other. Where there are none, the words must do.</summary>
    public static void DragAny(TutorialData lesson, IEnumerable<(Entity From, Entity To)> pairs)
    {
        var (from, to) = pairs.FirstOrDefault(static pair => IsInView(pair.From) && IsInView(pair.To));
        if (from == null)
        {
            OnlySpeak(lesson);
            return;
        }

        var (start, end) = (HoleOver(from), HoleOver(to));
        Highlight(lesson, start, TileCorner);
        Highlight(lesson, end, TileCorner);

        // Hazel stands beside a single thing, but right below one of two.
        var bottom = MathF.Min(start.Y, end.Y) + Hand - SpeechPlace.HazelHeight;
        MakeRoom(lesson, start with { Y = bottom, Height = MathF.Max(start.Top, end.Top) - bottom });
        Drag(lesson, start, end);
    }

    /// <summary>
    /// Points at the lowest thing of a kind that is in view, and moves the speech out of its way. When there is none, the view goes to the
    /// nearest one; where that is not possible, the words must do, and no veil hides what they speak of.
    /// </summary>
    public static void PointAt(TutorialData lesson, Matcher kind, Predicate<Entity>? isMeant = null)
    {
        var meant = Pools.sharedInstance.game!.GetGroup(kind).Entities.Where(e => isMeant?.Invoke(e) ?? true).ToArray();
        if (meant.Length > 0 && !lesson.keepsView && !meant.Any(IsInView))
        {
            LookAt(meant.Select(HoleOver).MinBy(static hole => MathF.Abs(hole.Center.X)));
        }

        lesson.keepsView = true;
        var holes = meant.Where(IsInView).Select(HoleOver).ToArray();
        if (holes.Length == 0)
        {
            OnlySpeak(lesson);
            return;
        }

        var lowest = holes.MinBy(static hole => hole.Y);
        Highlight(lesson, lowest, TileCorner);
        PutHandBeside(lesson, lowest);
        MakeRoom(lesson, lowest);
    }

    /// <summary>To the nearest canvas unit: what the view has just been moved to ends at the very edge, give or take what rounding leaves.</summary>
    private static bool IsInView(Entity e) => MathF.Abs(Beyond(HoleOver(e))) < 1;

    /// <summary>Goes no further than it must: the player finds his farm where he left it.</summary>
    private static void LookAt(Rect hole)
    {
        var view = Camera.Main.Object;
        view.Position = view.Position with { X = view.Position.X + (Beyond(hole) * 2 * Camera.Main.Size / Screen.Height) };
        Main.GetInstance().game?.Get<InputController>()?.cameraInputController.CheckBounds();
    }

    /// <summary>How far something stands out of the window to the right, or below 0 to the left.</summary>
    private static float Beyond(Rect hole)
    {
        var (left, right) = (Drawing.Window.X - (Canvas.ReferenceSize.X / 2), Drawing.Window.Right - (Canvas.ReferenceSize.X / 2));
        return MathF.Max(hole.Right - right, 0) + MathF.Min(hole.X - left, 0);
    }

    /// <summary>Points at a part of the interface; of a list, at its first item. The speech keeps its place.</summary>
    /// <param name="part">Its name for lessons.</param>
    public static void PointAt(TutorialData lesson, string part, bool isRound)
    {
        var named = PartOf(part);
        if ((named?.Object.GetInChildren<ListItemButton>()?.Object.Get<Rectangle>() ?? named) is not { Object.ActiveInHierarchy: true, Size.X: > 0 } shown)
        {
            return;
        }

        BringIntoView(shown);
        var hole = HoleOver(shown);
        Highlight(lesson, hole, isRound ? hole.Height : CardCorner);
        if (lesson.animation == "dragging_finger")
        {
            lesson.animationPosition = hole.Center;
        }
        else
        {
            PutHandBeside(lesson, hole);
        }
    }

    /// <summary>Shows a part of the interface that is as large as what it says, and points at a button on it.</summary>
    /// <param name="part">Its name for lessons, as that of the button.</param>
    public static void PointAt(TutorialData lesson, string part, string button)
    {
        if (PartOf(part) is { } shown && PartOf(button) is { } pressed)
        {
            var hole = HoleOver(shown);
            Highlight(lesson, hole, CardCorner);
            PutHandBeside(lesson, HoleOver(pressed));
            MakeRoom(lesson, hole);
        }
    }

    /// <summary>Takes the veil off a further part, which belongs to what the lesson shows.</summary>
    public static void Light(TutorialData lesson, string part)
    {
        if (PartOf(part) is { Object.ActiveInHierarchy: true } shown)
        {
            var hole = HoleOver(shown);
            Highlight(lesson, hole, hole.Width);
        }
    }

    /// <summary>A part of the interface by its name for lessons.</summary>
    public static Rectangle? PartOf(string name) => UiUtils.uiContext.GetValue<SceneObject>($"tutorialref.{name}")?.Get<Rectangle>();

    /// <summary>The row in which a part stands, when that can be moved.</summary>
    public static ScrollView? RowOf(Rectangle? part)
    {
        for (var above = part?.Object; above != null; above = above.Parent)
        {
            if (above.Get<ScrollView>() is { Content: not null } row)
            {
                return row;
            }
        }

        return null;
    }

    /// <summary>Lessons speak of what comes first in a row. The player may have moved that away, and so may something new at its end.</summary>
    private static void BringIntoView(Rectangle part)
    {
        if (RowOf(part) is not { } row)
        {
            return;
        }

        row.Stop();
        Tweens.Cancel(row.Content!.Object);
        if (!row.IsInView(part))
        {
            row.Content.AnchoredPosition = row.IsVertical ? row.Content.AnchoredPosition with { Y = 0 } : row.Content.AnchoredPosition with { X = 0 };
        }
    }

    private static void OnlySpeak(TutorialData lesson) => (lesson.isClear, lesson.showAnimation) = (true, false);

    private static void Highlight(TutorialData lesson, Rect hole, float corner)
    {
        lesson.showHighlight = true;
        lesson.highlightRects = [.. lesson.highlightRects ?? [], hole];
        lesson.highlightCorners = [.. lesson.highlightCorners ?? [], corner];
    }

    /// <summary>The finger touches the lower edge from below, or where there is no room for the hand the right one, or the left one.</summary>
    private static void PutHandBeside(TutorialData lesson, Rect target)
    {
        var hasRoom = target.Y - Hand > -Canvas.ReferenceSize.Y / 2;
        var end = Drawing.Window.Right - (Canvas.ReferenceSize.X / 2);
        var below = MathF.Min(target.Center.X + (target.Width / 6), end - (Hand * 0.75f));
        (lesson.showAnimation, lesson.animation) = (true, "pointing_finger");
        (lesson.animationPosition, lesson.animationRotation) = hasRoom
            ? (new Vector2(below, target.Y), 0)
            : target.Right + Hand < end
            ? (new Vector2(target.Right, target.Center.Y - (target.Height / 6)), 45)
            : (new Vector2(target.X, target.Center.Y - (target.Height / 6)), -70);
    }

    private static void Drag(TutorialData lesson, Rect from, Rect to)
    {
        (lesson.showAnimation, lesson.animation) = (true, "dragging_finger");
        (lesson.animationPosition, lesson.endAnimationPosition) = (from.Center, to.Center);
    }

    /// <summary>The speech goes below what the lesson shows, or where the window ends there, over it.</summary>
    private static void MakeRoom(TutorialData lesson, Rect hole)
    {
        var speech = lesson.popupRect;
        var top = hole.Top + (Canvas.ReferenceSize.Y / 2);
        if (speech.Y - (speech.Height / 2) > top + Gap)
        {
            return;
        }

        var bottom = hole.Y + (Canvas.ReferenceSize.Y / 2) - Hand - speech.Height;
        var shift = (bottom > 0 ? bottom : top + (Gap / 3)) + (speech.Height / 2) - speech.Y;
        lesson.popupRect = speech with { Y = speech.Y + shift };
        var isLeft = hole.Center.X > 0;
        lesson.characterPosition = new Vector2(isLeft ? Left : Right, lesson.characterPosition.Y + shift);
        lesson.characterScale = lesson.characterScale with { X = lesson.characterScale.Y * (isLeft ? 1 : -1) };
    }

    private static Rect HoleOver(Rectangle part)
    {
        var (area, world) = (part.Area, part.Object.WorldMatrix);
        var corner = Screened(Vector2.Transform(new Vector2(area.X, area.Y), world));
        var extent = Screened(Vector2.Transform(new Vector2(area.Right, area.Top), world)) - corner;
        return new Rect(corner.X, corner.Y, extent.X, extent.Y);
    }

    private static Rect HoleOver(Entity e) =>
        e.hasTile ? HoleOver(e.tile.position, IntVector2.one) : HoleOver(e.gridElement.origin, e.gridElement.size);

    private static Rect HoleOver(IntVector2 origin, IntVector2 size)
    {
        var center = GridUtils.GetWorldCenterOfNodes(Board, origin, size);
        var middle = new Vector2(center.X, center.Y);
        var corner = Screened(middle - (Board.tileSize * size / 2));
        var extent = 2 * (Screened(middle) - corner);
        return new Rect(corner.X, corner.Y, extent.X, extent.Y);
    }

    /// <summary>Where a point of the world is seen on the canvas.</summary>
    private static Vector2 Screened(Vector2 point) =>
        Main.GetInstance().menuManager.Object.Get<Canvas>()!.WorldToCanvas(new Vector3(point, 0));
}
