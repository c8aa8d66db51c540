using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>
/// Highlights the farm objects and UI elements that a lesson explains, and places the speech bubble and the animated hand near them.
/// </summary>
internal static class LessonHighlighter
{
    /// <summary>The name of the animation of a hand that points at a target, as used in the tutorial file.</summary>
    public const string PointingFinger = "pointing_finger";

    /// <summary>The name of the animation of a hand that drags from one target to another, as used in the tutorial file.</summary>
    public const string DraggingFinger = "dragging_finger";

    /// <summary>
    /// The minimum distance between a highlighted area and a speech bubble above it, in canvas units. A closer bubble is moved.
    /// </summary>
    private const float MinGapAboveArea = 90;

    /// <summary>The distance between a highlighted area and a speech bubble that was moved above it, in canvas units.</summary>
    private const float GapAboveArea = 30;

    /// <summary>The height of the animated hand below its fingertip, in canvas units.</summary>
    private const float HandHeight = 200;
    private const float HandWidthRightOfFingertip = 0.75f * HandHeight;

    /// <summary>The rotation of a hand that points at a target from the right, in degrees.</summary>
    private const float HandAngleFromRight = 45;

    /// <summary>The rotation of a hand that points at a target from the left, in degrees.</summary>
    private const float HandAngleFromLeft = -70;

    /// <summary>
    /// The horizontal position of the lesson's character when she stands on the left end of her speech bubble, in canvas units.
    /// </summary>
    private const float CharacterLeftX = 230;

    /// <summary>
    /// The horizontal position of the lesson's character when she stands on the right end of her speech bubble, in canvas units.
    /// </summary>
    private const float CharacterRightX = 850;

    /// <summary>The corner radius of a highlighted card, in canvas units.</summary>
    private const float CardCornerRadius = 32;

    /// <summary>The corner radius of a highlighted tile, in canvas units.</summary>
    private const float TileCornerRadius = 30;

    private static GridConfigComponent Board => Pools.sharedInstance.game!.gridEntity!.gridConfig;

    /// <summary>Highlights the cells, and animates the hand dragging from the lesson's start position to the first cell.</summary>
    public static void ShowDragTo(TutorialData lesson, params ReadOnlySpan<IntVector2> cells)
    {
        foreach (var cell in cells)
        {
            Highlight(lesson, GetCanvasArea(cell, IntVector2.one), TileCornerRadius);
        }

        lesson.endAnimationPosition = GetCanvasArea(cells[0], IntVector2.one).Center;
    }

    /// <summary>Highlights two cells, and animates the hand dragging from one cell to the other.</summary>
    public static void ShowDrag(TutorialData lesson, IntVector2 from, IntVector2 to)
    {
        ShowDragTo(lesson, to, from);
        lesson.animationPosition = GetCanvasArea(from, IntVector2.one).Center;
    }

    /// <summary>
    /// Highlights a block of cells, and animates the hand dragging from one cell to another. Moves the camera to the block, and the speech
    /// bubble away from it.
    /// </summary>
    public static void ShowDrag(TutorialData lesson, IntVector2 origin, IntVector2 size, IntVector2 from, IntVector2 to)
    {
        var leftColumn = Math.Min(origin.x, to.x);
        var endColumn = Math.Max(origin.x + size.x, to.x + 1);
        MoveCameraTo(GetCanvasArea(new IntVector2(leftColumn, origin.y), new IntVector2(endColumn - leftColumn, size.y)));

        var area = GetCanvasArea(origin, size);
        Highlight(lesson, area, TileCornerRadius);
        MoveSpeechAway(lesson, area);
        AnimateDrag(lesson, GetCanvasArea(from, IntVector2.one), GetCanvasArea(to, IntVector2.one));
    }

    /// <summary>
    /// Highlights the first pair of entities that are both visible, and animates the hand dragging one to the other. Shows only text if
    /// there is no such pair.
    /// </summary>
    public static void ShowFirstVisibleDrag(TutorialData lesson, IEnumerable<(Entity From, Entity To)> pairs)
    {
        var (from, to) = pairs.FirstOrDefault(static pair => IsInView(pair.From) && IsInView(pair.To));
        if (from == null)
        {
            ShowOnlyText(lesson);
            return;
        }

        var startArea = GetCanvasArea(from);
        var endArea = GetCanvasArea(to);
        Highlight(lesson, startArea, TileCornerRadius);
        Highlight(lesson, endArea, TileCornerRadius);

        // With two targets, the character could hide one of them. She therefore stands below both, not beside them.
        var bottom = MathF.Min(startArea.Y, endArea.Y) + HandHeight - SpeechPlacement.CharacterHeight;
        var top = MathF.Max(startArea.Top, endArea.Top);
        MoveSpeechAway(lesson, startArea with { Y = bottom, Height = top - bottom });
        AnimateDrag(lesson, startArea, endArea);
    }

    /// <summary>
    /// Points at the lowest visible entity that matches, and moves the speech bubble away from it. If no matching entity is visible, moves
    /// the camera to the nearest one.
    /// </summary>
    /// <remarks>If that is not possible either, the lesson shows only text, and the farm is not dimmed.</remarks>
    public static void PointAt(TutorialData lesson, Matcher matcher, Predicate<Entity>? isTarget = null)
    {
        var targets = Pools.sharedInstance.game!.GetGroup(matcher).Entities.Where(entity => isTarget == null || isTarget(entity)).ToArray();

        // Once the lesson has shown its targets, the camera stays where the player scrolls it.
        if (targets.Length > 0 && !lesson.hasShownTargets && !targets.Any(IsInView))
        {
            MoveCameraTo(targets.Select(GetCanvasArea).MinBy(static area => MathF.Abs(area.Center.X)));
        }

        lesson.hasShownTargets = true;
        var areas = targets.Where(IsInView).Select(GetCanvasArea).ToArray();
        if (areas.Length == 0)
        {
            ShowOnlyText(lesson);
            return;
        }

        var lowest = areas.MinBy(static area => area.Y);
        Highlight(lesson, lowest, TileCornerRadius);
        PlaceHandBeside(lesson, lowest);
        MoveSpeechAway(lesson, lowest);
    }

    // Tolerates a difference of less than one canvas unit: after a camera movement, rounding can leave the entity slightly outside the
    // window.
    private static bool IsInView(Entity entity) => MathF.Abs(GetOverflow(GetCanvasArea(entity))) < 1;

    /// <summary>
    /// Moves the camera no further than necessary to show the area, so that players still recognise where they are on the farm.
    /// </summary>
    private static void MoveCameraTo(Rect area)
    {
        var camera = Camera.Main.Object;
        var distance = GetOverflow(area) * 2 * Camera.Main.HalfHeight / Screen.Height;
        camera.Position = camera.Position with { X = camera.Position.X + distance };
        Main.GetInstance().game?.Get<InputController>()?.cameraInputController.CheckBounds();
    }

    /// <summary>
    /// Returns how far the area extends beyond the right edge of the window, or beyond the left edge as a negative number.
    /// </summary>
    private static float GetOverflow(Rect area)
    {
        var left = Rendering.Window.X - (Canvas.ReferenceSize.X / 2);
        var right = Rendering.Window.Right - (Canvas.ReferenceSize.X / 2);
        return MathF.Max(area.Right - right, 0) + MathF.Min(area.X - left, 0);
    }

    /// <summary>Points at a UI element, or at the first item if the element is a list. Does not move the speech bubble.</summary>
    /// <param name="elementName">The registered name of the element.</param>
    public static void PointAt(TutorialData lesson, string elementName, bool isRound)
    {
        var element = FindElement(elementName);
        var firstItem = element?.Object.GetInChildren<ListItemButton>()?.Object.Get<UiTransform>();
        var target = firstItem ?? element;
        if (target == null || !target.Object.ActiveInHierarchy || target.Size.X <= 0)
        {
            return;
        }

        ScrollToStartIfHidden(target);
        var area = GetCanvasArea(target);
        Highlight(lesson, area, isRound ? area.Height : CardCornerRadius);
        if (lesson.animation == DraggingFinger)
        {
            lesson.animationPosition = area.Center;
        }
        else
        {
            PlaceHandBeside(lesson, area);
        }
    }

    /// <summary>Highlights a UI element, points at a button on it, and moves the speech bubble away from the element.</summary>
    /// <param name="elementName">The registered name of the element.</param>
    /// <param name="buttonName">The registered name of the button.</param>
    public static void PointAt(TutorialData lesson, string elementName, string buttonName)
    {
        var element = FindElement(elementName);
        var buttonElement = FindElement(buttonName);
        if (element == null || buttonElement == null)
        {
            return;
        }

        var area = GetCanvasArea(element);
        Highlight(lesson, area, CardCornerRadius);
        PlaceHandBeside(lesson, GetCanvasArea(buttonElement));
        MoveSpeechAway(lesson, area);
    }

    /// <summary>Highlights an additional UI element that is related to the lesson.</summary>
    public static void HighlightElement(TutorialData lesson, string elementName)
    {
        var element = FindElement(elementName);
        if (element == null || !element.Object.ActiveInHierarchy)
        {
            return;
        }

        // A radius as large as the area makes it round.
        var area = GetCanvasArea(element);
        Highlight(lesson, area, area.Width);
    }

    /// <summary>Returns the UI element that is registered under the name, or null if there is none.</summary>
    public static UiTransform? FindElement(string name) =>
        UiUtils.uiContext.GetValue<SceneObject>($"tutorialref.{name}")?.Get<UiTransform>();

    /// <summary>Returns the scroll view that contains the UI element, or null if there is none.</summary>
    public static ScrollView? FindScrollView(UiTransform? element)
    {
        for (var current = element?.Object; current != null; current = current.Parent)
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
    /// Scrolls to the start if the element is not visible. Lessons explain the first items, which may have been scrolled out of view.
    /// </summary>
    private static void ScrollToStartIfHidden(UiTransform element)
    {
        var scrollView = FindScrollView(element);
        if (scrollView == null)
        {
            return;
        }

        var content = scrollView.Content!;
        scrollView.Stop();
        Tweens.Cancel(content.Object);
        if (scrollView.IsInView(element))
        {
            return;
        }

        var position = content.AnchoredPosition;
        content.AnchoredPosition = scrollView.IsVertical ? position with { Y = 0 } : position with { X = 0 };
    }

    private static void ShowOnlyText(TutorialData lesson)
    {
        lesson.showsOnlyText = true;
        lesson.showAnimation = false;
    }

    private static void Highlight(TutorialData lesson, Rect area, float cornerRadius)
    {
        lesson.showHighlight = true;
        lesson.highlightRects = [.. lesson.highlightRects ?? [], area];
        lesson.highlightCornerRadii = [.. lesson.highlightCornerRadii ?? [], cornerRadius];
    }

    /// <summary>
    /// Places the hand below the target. If there is no space below, places the hand at the right edge, or else at the left edge.
    /// </summary>
    private static void PlaceHandBeside(TutorialData lesson, Rect target)
    {
        lesson.showAnimation = true;
        lesson.animation = PointingFinger;

        var hasSpaceBelow = target.Y - HandHeight > -Canvas.ReferenceSize.Y / 2;
        var windowRight = Rendering.Window.Right - (Canvas.ReferenceSize.X / 2);
        if (hasSpaceBelow)
        {
            // Most of the hand is to the right of its fingertip, and must stay inside the window.
            var rightOfCenter = target.Center.X + (target.Width / 6);
            var maxX = windowRight - HandWidthRightOfFingertip;
            lesson.animationPosition = new Vector2(MathF.Min(rightOfCenter, maxX), target.Y);
            lesson.animationRotation = 0;
            return;
        }

        // The hand comes from the side, so it must be rotated.
        var hasSpaceRight = target.Right + HandHeight < windowRight;
        var belowCenter = target.Center.Y - (target.Height / 6);
        lesson.animationPosition = new Vector2(hasSpaceRight ? target.Right : target.X, belowCenter);
        lesson.animationRotation = hasSpaceRight ? HandAngleFromRight : HandAngleFromLeft;
    }

    private static void AnimateDrag(TutorialData lesson, Rect from, Rect to)
    {
        lesson.showAnimation = true;
        lesson.animation = DraggingFinger;
        lesson.animationPosition = from.Center;
        lesson.endAnimationPosition = to.Center;
    }

    /// <summary>
    /// Moves the speech bubble below the area, or above it if there is no space below. Does nothing if the bubble is already far enough
    /// above the area.
    /// </summary>
    private static void MoveSpeechAway(TutorialData lesson, Rect area)
    {
        // The position of the speech bubble is its centre, measured from the lower edge of the canvas.
        var speech = lesson.popupRect;
        var areaTop = area.Top + (Canvas.ReferenceSize.Y / 2);
        var isAboveArea = speech.Y - (speech.Height / 2) > areaTop + MinGapAboveArea;
        if (isAboveArea)
        {
            return;
        }

        // Below the area, there must also be space for the hand.
        var bottomBelowArea = area.Y + (Canvas.ReferenceSize.Y / 2) - HandHeight - speech.Height;
        var newBottom = bottomBelowArea > 0 ? bottomBelowArea : areaTop + GapAboveArea;
        var shift = newBottom + (speech.Height / 2) - speech.Y;
        lesson.popupRect = speech with { Y = speech.Y + shift };

        // The character stands on the side away from the area, and faces it.
        var isCharacterOnLeft = area.Center.X > 0;
        lesson.characterPosition = new Vector2(isCharacterOnLeft ? CharacterLeftX : CharacterRightX, lesson.characterPosition.Y + shift);
        lesson.characterScale = lesson.characterScale with { X = lesson.characterScale.Y * (isCharacterOnLeft ? 1 : -1) };
    }

    /// <summary>Returns the area that a UI element covers on the canvas.</summary>
    private static Rect GetCanvasArea(UiTransform element)
    {
        var area = element.Area;
        var world = element.Object.WorldMatrix;
        var lowerLeft = ToCanvas(Vector2.Transform(new Vector2(area.X, area.Y), world));
        var upperRight = ToCanvas(Vector2.Transform(new Vector2(area.Right, area.Top), world));
        var size = upperRight - lowerLeft;
        return new Rect(lowerLeft.X, lowerLeft.Y, size.X, size.Y);
    }

    /// <summary>Returns the area that a tile or item covers on the canvas.</summary>
    private static Rect GetCanvasArea(Entity entity) =>
        entity.hasTile
            ? GetCanvasArea(entity.tile.position, IntVector2.one)
            : GetCanvasArea(entity.gridElement.origin, entity.gridElement.size);

    /// <summary>Returns the area that a block of farm cells covers on the canvas.</summary>
    private static Rect GetCanvasArea(IntVector2 origin, IntVector2 size)
    {
        var worldCenter = GridUtils.GetWorldCenterOfNodes(Board, origin, size);
        var center = new Vector2(worldCenter.X, worldCenter.Y);
        var lowerLeft = ToCanvas(center - (Board.tileSize * size / 2));
        var canvasSize = 2 * (ToCanvas(center) - lowerLeft);
        return new Rect(lowerLeft.X, lowerLeft.Y, canvasSize.X, canvasSize.Y);
    }

    /// <summary>Converts a position in the world to a position on the canvas.</summary>
    private static Vector2 ToCanvas(Vector2 point) =>
        Main.GetInstance().menuManager.Object.Get<Canvas>()!.WorldToCanvas(new Vector3(point, 0));
}
