using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The position of the character Hazel and her speech bubble in a wide window.</summary>
/// <remarks>
/// The bubble is placed near the subject of the lesson, but does not hide what the player must touch, the path of the animated
/// hand or, if possible, the land. Unless stated otherwise, positions are in canvas units from the centre of the screen.
/// </remarks>
internal sealed class SpeechPlacement
{
    /// <summary>
    /// The width of the speech bubble in canvas units. It is as narrow as a card, because a wide window has little space beside the land.
    /// </summary>
    private const float Width = 680;

    /// <summary>The total space that the speech bubble needs to the left and right of its text, in canvas units.</summary>
    private const float HorizontalPadding = 88;

    /// <summary>The total space that the speech bubble needs above and below its text, in canvas units.</summary>
    private const float VerticalPadding = 66;

    /// <summary>The factor by which text needs more space in a narrow speech bubble, because its lines are filled less evenly.</summary>
    private const float NarrowBubbleFactor = 1.15f;

    /// <summary>
    /// The preferred space between the speech bubble and a target or land beside it, in canvas units. Also the minimum distance of the
    /// bubble from the edges of the window.
    /// </summary>
    private const float Margin = 50;

    /// <summary>The size of the animated hand, in canvas units.</summary>
    private const float HandSize = 200;

    /// <summary>The height of the character, who stands on top of her speech bubble, in canvas units.</summary>
    internal const float CharacterHeight = 300;

    /// <summary>The horizontal distance between the character and the centre of her speech bubble, in canvas units.</summary>
    private const float CharacterOffset = 170;

    /// <summary>How far the lesson's character overlaps the top edge of her speech bubble, in canvas units.</summary>
    private const float CharacterOverlap = 6;

    /// <summary>
    /// The penalty for each square canvas unit of a target that the speech bubble hides. The bubble is placed where the sum of all
    /// penalties is lowest.
    /// </summary>
    private const float HiddenTargetCost = 1000;

    /// <summary>
    /// The penalty for each square canvas unit of land that the speech bubble hides. The bubble is placed where the sum of all penalties
    /// is lowest.
    /// </summary>
    private const float HiddenLandCost = 2;

    /// <summary>
    /// The penalty for each canvas unit between the speech bubble and the main target. The bubble is placed where the sum of all penalties
    /// is lowest.
    /// </summary>
    private const float DistanceCost = 150;

    private SpeechPlacement(Rect bubble, Vector2 characterPosition, bool isFacingLeft)
    {
        Bubble = bubble;
        CharacterPosition = characterPosition;
        IsFacingLeft = isFacingLeft;
    }

    /// <summary>The centre of the speech bubble in the 1080 × 1920 design frame, and its size.</summary>
    public Rect Bubble { get; }

    /// <summary>The position of the character in the 1080 × 1920 design frame.</summary>
    public Vector2 CharacterPosition { get; }

    public bool IsFacingLeft { get; }

    /// <summary>Returns the position at which the lesson's speech bubble hides as little as possible.</summary>
    public static SpeechPlacement FindBest(TutorialData lesson)
    {
        var land = GetLandAreaOnCanvas();
        var targets = GetTargets(lesson);
        var mainTarget = targets.Count > 0 ? targets[0].Center : land.Center;
        var bubbleSize = GetBubbleSize(lesson.popupRect);
        var best = FindBestArea(bubbleSize, targets, land, mainTarget);

        // The area is relative to the centre of the canvas, but the bubble's position is relative to the lower left corner.
        var bubbleCenter = new Vector2(best.Center.X, best.Y + (bubbleSize.Y / 2)) + (Canvas.ReferenceSize / 2);

        // The character stands on top of the bubble.
        var isFacingLeft = mainTarget.X < best.Center.X;
        var characterX = bubbleCenter.X + (isFacingLeft ? CharacterOffset : -CharacterOffset);
        var characterY = bubbleCenter.Y + (bubbleSize.Y / 2) - CharacterOverlap;
        return new SpeechPlacement(
            new Rect(bubbleCenter.X, bubbleCenter.Y, bubbleSize.X, bubbleSize.Y), new Vector2(characterX, characterY), isFacingLeft);
    }

    /// <summary>
    /// Returns the size of a speech bubble that is <see cref="Width"/> wide and fits the text of the lesson's original bubble.
    /// </summary>
    private static Vector2 GetBubbleSize(Rect originalBubble)
    {
        var originalTextHeight = originalBubble.Height - VerticalPadding;
        var originalTextWidth = originalBubble.Width - HorizontalPadding;
        var textWidth = Width - HorizontalPadding;
        var textHeight = originalTextHeight * originalTextWidth / textWidth * NarrowBubbleFactor;
        return new Vector2(Width, VerticalPadding + textHeight);
    }

    /// <summary>
    /// Returns the best area for the speech bubble and the character on top of it, which is the one with the lowest sum of penalties.
    /// </summary>
    private static Rect FindBestArea(Vector2 bubbleSize, List<Rect> targets, Rect land, Vector2 mainTarget)
    {
        var height = bubbleSize.Y + CharacterHeight;
        var halfWindowWidth = Rendering.Window.Width / 2;
        var minX = Margin - halfWindowWidth;
        var maxX = MathF.Max(minX, halfWindowWidth - Margin - bubbleSize.X);
        var minY = InGameLayout.CoveredInsets.Bottom + Margin - (Canvas.ReferenceSize.Y / 2);
        var maxY = MathF.Max(minY, (Canvas.ReferenceSize.Y / 2) - InGameLayout.CoveredInsets.Top - height);

        // Beside the main target, below a target or above a target.
        float[] bottomEdges =
        [
            mainTarget.Y - (height / 2), .. targets.Select(target => target.Y - height), .. targets.Select(static target => target.Top),
        ];

        var best = default(Rect);
        var lowestCost = float.PositiveInfinity;
        foreach (var left in GetLeftEdges(targets, land, mainTarget, halfWindowWidth))
        {
            foreach (var bottom in bottomEdges)
            {
                var area = new Rect(Math.Clamp(left, minX, maxX), Math.Clamp(bottom, minY, maxY), bubbleSize.X, height);
                var cost = (HiddenTargetCost * targets.Sum(target => GetCommonArea(target, area)))
                    + (HiddenLandCost * GetCommonArea(land, area))
                    + (DistanceCost * Vector2.Distance(area.Center, mainTarget));
                if (cost < lowestCost)
                {
                    best = area;
                    lowestCost = cost;
                }
            }
        }

        return best;
    }

    /// <summary>
    /// Returns the left edges of possible speech bubbles: above or beside the targets, beside the land, and at the ends of the window.
    /// </summary>
    private static IEnumerable<float> GetLeftEdges(List<Rect> targets, Rect land, Vector2 mainTarget, float halfWindowWidth)
    {
        yield return mainTarget.X - (Width / 2);
        yield return -halfWindowWidth;
        yield return halfWindowWidth;
        foreach (var area in targets.Append(land))
        {
            yield return area.X - Margin - Width;
            yield return area.Right + Margin;
        }
    }

    /// <summary>Returns the areas that must stay visible: what the lesson highlights, and the path of the animated hand.</summary>
    private static List<Rect> GetTargets(TutorialData lesson)
    {
        var targets = new List<Rect>();
        if (lesson is { showHighlight: true, highlightRects: not null })
        {
            // The last highlighted area is the most important one, so it becomes the first target.
            targets.AddRange(lesson.highlightRects);
            targets.Reverse();
        }

        if (lesson.showAnimation)
        {
            // The hand is positioned by its fingertip. Most of the hand is below and to the right of it.
            var handStart = lesson.animationPosition;
            var handEnd = lesson.animation == LessonHighlighter.DraggingFinger ? lesson.endAnimationPosition : handStart;
            var lowerLeft = Vector2.Min(handStart, handEnd) - new Vector2(HandSize / 2, HandSize);
            var upperRight = Vector2.Max(handStart, handEnd) + new Vector2(HandSize, HandSize / 4);
            targets.Add(CreateRect(lowerLeft, upperRight));
        }

        return targets;
    }

    private static Rect GetLandAreaOnCanvas()
    {
        var land = FarmCamera.GetLandArea(Pools.sharedInstance.game!.gridEntity!.gridConfig, static tile => tile.isBought);
        var canvas = Main.GetInstance().menuManager.Object.Get<Canvas>()!;
        var lowerLeft = canvas.WorldToCanvas(new Vector3(land.X, land.Y, 0));
        var upperRight = canvas.WorldToCanvas(new Vector3(land.Right, land.Top, 0));
        return CreateRect(lowerLeft, upperRight);
    }

    private static Rect CreateRect(Vector2 lowerLeft, Vector2 upperRight)
    {
        var size = upperRight - lowerLeft;
        return new Rect(lowerLeft.X, lowerLeft.Y, size.X, size.Y);
    }

    private static float GetCommonArea(Rect a, Rect b)
    {
        var common = a.Intersect(b);
        return common.Width * common.Height;
    }
}
