using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>
/// Highlights the farm objects and UI elements that a lesson explains, and places the speech bubble and the animated hand near them.
/// </summary>
internal static class LessonPointer
{
    /// <summary>The animation of a hand that points at a target. The tutorial file uses the same name.</summary>
    public const string PointingFinger = "pointing_finger";

    /// <summary>The animation of a hand that drags from one target to another. The tutorial file uses the same name.</summary>
    public const string DraggingFinger = "dragging_finger";

    /// <summary>The minimum distance between a highlighted area and the speech bubble above it, in canvas units.</summary>
    private const float Gap = 90;

    /// <summary>The height of the animated hand below its fingertip, in canvas units.</summary>
    private const float Hand = 200;

    /// <summary>The horizontal position of the character on the left side of her speech bubble.</summary>
    private const float Left = 230;

    /// <summary>The horizontal position of the character on the right side of her speech bubble.</summary>
    private const float Right = 850;

    /// <summary>The corner radius of a highlighted card, in canvas units.</summary>
    private const float CardCorner = 32;

    /// <summary>The corner radius of a highlighted tile, in canvas units.</summary>
    private const float TileCorner = 30;

    private static GridConfigComponent Board => Pools.sharedInstance.game!.gridEntity!.gridConfig;

    /// <summary>Highlights the cells, and lets the animated hand drag to the first cell.</summary>
    public static void DragTo(TutorialData lesson, params ReadOnlySpan<IntVector2> cells)
    {
        foreach (var cell in cells)
        {
            Highlight(lesson, HoleOver(cell, IntVector2.one), TileCorner);
        }

        lesson.endAnimationPosition = HoleOver(cells[0], IntVector2.one).Center;
    }

    /// <summary>Highlights two cells, and lets the animated hand drag from one cell to the other.</summary>
    public static void DragFrom(TutorialData lesson, IntVector2 from, IntVector2 to)
    {
        DragTo(lesson, to, from);
        lesson.animationPosition = HoleOver(from, IntVector2.one).Center;
    }

    /// <summary>
    /// Highlights a block of cells, and lets the animated hand drag from one cell to another. Moves the camera to the block, and the speech
    /// bubble away from the block.
    /// </summary>
    public static void DragFrom(TutorialData lesson, IntVector2 origin, IntVector2 size, IntVector2 from, IntVector2 to)
    {
        var left = Math.Min(origin.x, to.x);
        var right = Math.Max(origin.x + size.x, to.x + 1);
        LookAt(HoleOver(new IntVector2(left, origin.y), new IntVector2(right - left, size.y)));

        var hole = HoleOver(origin, size);
        Highlight(lesson, hole, TileCorner);
        MakeRoom(lesson, hole);
        Drag(lesson, HoleOver(from, IntVector2.one), HoleOver(to, IntVector2.one));
    }

    /// <summary>
    /// Highlights the first pair of entities that are both visible, and lets the animated hand drag one to the other. Shows only text if
    /// there is no such pair.
    /// </summary>
    public static void DragAny(TutorialData lesson, IEnumerable<(Entity From, Entity To)> pairs)
    {
        var (from, to) = pairs.FirstOrDefault(static pair => IsInView(pair.From) && IsInView(pair.To));
        if (from == null)
        {
            OnlySpeak(lesson);
            return;
        }

        var start = HoleOver(from);
        var end = HoleOver(to);
        Highlight(lesson, start, TileCorner);
        Highlight(lesson, end, TileCorner);

        // With two targets, the character could hide one of them. She therefore stands below both, not beside them.
        var bottom = MathF.Min(start.Y, end.Y) + Hand - SpeechPlace.HazelHeight;
        var top = MathF.Max(start.Top, end.Top);
        MakeRoom(lesson, start with { Y = bottom, Height = top - bottom });
        Drag(lesson, start, end);
    }

    /// <summary>
    /// Points at the lowest visible entity that matches, and moves the speech bubble away from it. If no matching entity is visible, moves
    /// the camera to the nearest one. If that is not possible either, shows only text, without dimming the farm.
    /// </summary>
    public static void PointAt(TutorialData lesson, Matcher matcher, Predicate<Entity>? isTarget = null)
    {
        var targets = Pools.sharedInstance.game!.GetGroup(matcher).Entities.Where(e => isTarget == null || isTarget(e)).ToArray();
        if (targets.Length > 0 && !lesson.keepsView && !targets.Any(IsInView))
        {
            LookAt(targets.Select(HoleOver).MinBy(static hole => MathF.Abs(hole.Center.X)));
        }

        lesson.keepsView = true;
        var holes = targets.Where(IsInView).Select(HoleOver).ToArray();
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

    // Tolerates a difference of less than one canvas unit: after a camera movement, rounding can leave the entity slightly outside the
    // window.
    private static bool IsInView(Entity e) => MathF.Abs(Beyond(HoleOver(e))) < 1;

    /// <summary>Moves the camera only as far as necessary, so that players recognise the part of the farm where they were.</summary>
    private static void LookAt(Rect hole)
    {
        var camera = Camera.Main.Object;
        var distance = Beyond(hole) * 2 * Camera.Main.Size / Screen.Height;
        camera.Position = camera.Position with { X = camera.Position.X + distance };
        Main.GetInstance().game?.Get<InputController>()?.cameraInputController.CheckBounds();
    }

    /// <summary>
    /// Returns how far the hole extends beyond the right edge of the window, or beyond the left edge as a negative number.
    /// </summary>
    private static float Beyond(Rect hole)
    {
        var left = Drawing.Window.X - (Canvas.Reference.X / 2);
        var right = Drawing.Window.Right - (Canvas.Reference.X / 2);
        return MathF.Max(hole.Right - right, 0) + MathF.Min(hole.X - left, 0);
    }

    /// <summary>Points at a UI element, or at the first item if the element is a list. Does not move the speech bubble.</summary>
    /// <param name="part">The name under which the element is registered for lessons.</param>
    public static void PointAt(TutorialData lesson, string part, bool isRound)
    {
        var element = PartOf(part);
        var firstItem = element?.Object.GetInChildren<ListItemButton>()?.Object.Get<Rectangle>();
        var target = firstItem ?? element;
        if (target == null || !target.Object.ActiveInHierarchy || target.Size.X <= 0)
        {
            return;
        }

        BringIntoView(target);
        var hole = HoleOver(target);
        Highlight(lesson, hole, isRound ? hole.Height : CardCorner);
        if (lesson.animation == DraggingFinger)
        {
            lesson.animationPosition = hole.Center;
        }
        else
        {
            PutHandBeside(lesson, hole);
        }
    }

    /// <summary>Highlights a UI element, points at a button on it, and moves the speech bubble away from the element.</summary>
    /// <param name="part">The name under which the element is registered for lessons.</param>
    /// <param name="button">The name under which the button is registered for lessons.</param>
    public static void PointAt(TutorialData lesson, string part, string button)
    {
        var element = PartOf(part);
        var buttonElement = PartOf(button);
        if (element == null || buttonElement == null)
        {
            return;
        }

        var hole = HoleOver(element);
        Highlight(lesson, hole, CardCorner);
        PutHandBeside(lesson, HoleOver(buttonElement));
        MakeRoom(lesson, hole);
    }

    /// <summary>Highlights another UI element that belongs to what the lesson shows.</summary>
    public static void Light(TutorialData lesson, string part)
    {
        var element = PartOf(part);
        if (element == null || !element.Object.ActiveInHierarchy)
        {
            return;
        }

        // A radius as large as the hole makes it round.
        var hole = HoleOver(element);
        Highlight(lesson, hole, hole.Width);
    }

    /// <summary>Returns the UI element that is registered under the name, or null if there is none.</summary>
    public static Rectangle? PartOf(string name) => UiUtils.uiContext.GetValue<SceneObject>($"tutorialref.{name}")?.Get<Rectangle>();

    /// <summary>Returns the scroll view that contains the UI element, or null if there is none.</summary>
    public static ScrollView? RowOf(Rectangle? part)
    {
        for (var current = part?.Object; current != null; current = current.Parent)
        {
            var scrollView = current.Get<ScrollView>();
            if (scrollView?.Content != null)
            {
                return scrollView;
            }
        }

        return null;
    }

    /// <summary>
    /// Scrolls to the start if the element is not visible. Lessons explain the first items, which the player may have scrolled away.
    /// </summary>
    private static void BringIntoView(Rectangle part)
    {
        var scrollView = RowOf(part);
        if (scrollView == null)
        {
            return;
        }

        var content = scrollView.Content!;
        scrollView.Stop();
        Tweens.Cancel(content.Object);
        if (scrollView.IsInView(part))
        {
            return;
        }

        var position = content.AnchoredPosition;
        content.AnchoredPosition = scrollView.IsVertical ? position with { Y = 0 } : position with { X = 0 };
    }

    private static void OnlySpeak(TutorialData lesson)
    {
        lesson.isClear = true;
        lesson.showAnimation = false;
    }

    private static void Highlight(TutorialData lesson, Rect hole, float corner)
    {
        lesson.showHighlight = true;
        lesson.highlightRects = [.. lesson.highlightRects ?? [], hole];
        lesson.highlightCorners = [.. lesson.highlightCorners ?? [], corner];
    }

    /// <summary>
    /// Places the hand below the target. If there is no space below, places the hand at the right edge, or else at the left edge.
    /// </summary>
    private static void PutHandBeside(TutorialData lesson, Rect target)
    {
        lesson.showAnimation = true;
        lesson.animation = PointingFinger;

        var hasSpaceBelow = target.Y - Hand > -Canvas.Reference.Y / 2;
        var windowRight = Drawing.Window.Right - (Canvas.Reference.X / 2);
        if (hasSpaceBelow)
        {
            var x = MathF.Min(target.Center.X + (target.Width / 6), windowRight - (Hand * 0.75f));
            lesson.animationPosition = new Vector2(x, target.Y);
            lesson.animationRotation = 0;
            return;
        }

        var hasSpaceRight = target.Right + Hand < windowRight;
        lesson.animationPosition = new Vector2(hasSpaceRight ? target.Right : target.X, target.Center.Y - (target.Height / 6));
        lesson.animationRotation = hasSpaceRight ? 45 : -70;
    }

    private static void Drag(TutorialData lesson, Rect from, Rect to)
    {
        lesson.showAnimation = true;
        lesson.animation = DraggingFinger;
        lesson.animationPosition = from.Center;
        lesson.endAnimationPosition = to.Center;
    }

    /// <summary>Moves the speech bubble below the hole, or above the hole if there is no space below.</summary>
    private static void MakeRoom(TutorialData lesson, Rect hole)
    {
        var speech = lesson.popupRect;
        var holeTop = hole.Top + (Canvas.Reference.Y / 2);
        var isAboveHole = speech.Y - (speech.Height / 2) > holeTop + Gap;
        if (isAboveHole)
        {
            return;
        }

        var bottomBelowHole = hole.Y + (Canvas.Reference.Y / 2) - Hand - speech.Height;
        var bottom = bottomBelowHole > 0 ? bottomBelowHole : holeTop + (Gap / 3);
        var shift = bottom + (speech.Height / 2) - speech.Y;
        lesson.popupRect = speech with { Y = speech.Y + shift };

        // The character stands on the side away from the hole, and faces it.
        var isLeft = hole.Center.X > 0;
        lesson.characterPosition = new Vector2(isLeft ? Left : Right, lesson.characterPosition.Y + shift);
        lesson.characterScale = lesson.characterScale with { X = lesson.characterScale.Y * (isLeft ? 1 : -1) };
    }

    private static Rect HoleOver(Rectangle part)
    {
        var area = part.Area;
        var world = part.Object.World;
        var lowerLeft = Screened(Vector2.Transform(new Vector2(area.X, area.Y), world));
        var upperRight = Screened(Vector2.Transform(new Vector2(area.Right, area.Top), world));
        var size = upperRight - lowerLeft;
        return new Rect(lowerLeft.X, lowerLeft.Y, size.X, size.Y);
    }

    private static Rect HoleOver(Entity e) =>
        e.hasTile ? HoleOver(e.tile.position, IntVector2.one) : HoleOver(e.gridElement.origin, e.gridElement.size);

    private static Rect HoleOver(IntVector2 origin, IntVector2 size)
    {
        var worldCenter = GridUtils.GetWorldCenterOfNodes(Board, origin, size);
        var center = new Vector2(worldCenter.X, worldCenter.Y);
        var lowerLeft = Screened(center - (Board.tileSize * size / 2));
        var canvasSize = 2 * (Screened(center) - lowerLeft);
        return new Rect(lowerLeft.X, lowerLeft.Y, canvasSize.X, canvasSize.Y);
    }

    /// <summary>Converts a position in the world to a position on the canvas.</summary>
    private static Vector2 Screened(Vector2 point) =>
        Main.GetInstance().menuManager.Object.Get<Canvas>()!.WorldToCanvas(new Vector3(point, 0));
}
