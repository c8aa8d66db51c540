using System.Collections;
using System.Numerics;
using Newtonsoft.Json;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A tutorial lesson: its conditions, its contents, and the action that dismisses it.</summary>
public class TutorialData
{
    public string id = null!;
    public string type = null!;
    public int step;

    /// <summary>The triggers that must all be active before the lesson is shown, such as "owns_building".</summary>
    public string[]? conditions;

    /// <summary>The trigger that makes the lesson unnecessary, because the player already knows what it teaches.</summary>
    public string? skipWhen;
    public bool showHighlight;
    public Rect[]? highlightRects;

    /// <summary>
    /// The registered name of the UI element to highlight, such as "storageButton". If the element is a list, its first item is
    /// highlighted.
    /// </summary>
    public string? pointAt;

    /// <summary>Whether the highlighted UI element is round.</summary>
    public bool isRound;
    public Rect popupRect;
    public string? popupText;
    public Rect buttonRect;
    public string? buttonText;
    public bool showAnimation;
    public string? animation;
    public Vector2 animationPosition;
    public Vector2 endAnimationPosition;
    public float animationRotation;
    public bool showCharacter;
    public Vector2 characterPosition;
    public Vector2 characterScale;
    public bool showArrow;
    public Vector2 arrowPosition;
    public Vector2 arrowScale;

    /// <summary>The player's action that dismisses the lesson, such as "tap_anywhere".</summary>
    public string? dismissWhen;

    /// <summary>
    /// The trigger that completes the lesson after the player has dismissed it. If this is null, dismissing the lesson also completes it.
    /// </summary>
    public string? completeWhen;

    /// <summary>The names of the scene objects that are hidden while the lesson is visible.</summary>
    public string[]? hideUI;
    public bool pauseGame;

    /// <summary>How long to wait before showing the lesson once its conditions are met, in seconds.</summary>
    public float delay;
    public float highlightTransparency;

    /// <summary>
    /// The corner radii of the areas in <see cref="highlightRects"/>, in the same order. Areas without an entry have the default radius.
    /// </summary>
    [JsonIgnore]
    public float[]? highlightCornerRadii;

    /// <summary>Whether the lesson shows only text. The farm is then not dimmed, because nothing can be highlighted.</summary>
    [JsonIgnore]
    public bool showsOnlyText;

    /// <summary>
    /// Whether the camera has already shown what the lesson highlights. If so, the lesson does not move the camera again. Reset when the
    /// window has changed.
    /// </summary>
    [JsonIgnore]
    public bool hasShownTargets;

    /// <summary>The coroutine that shows the lesson, or null if the lesson is not visible.</summary>
    [JsonIgnore]
    public IEnumerator? loop;

    /// <summary>
    /// Whether the player has completed the lesson. Stored in the player's record, and copied from there when the lessons are loaded.
    /// </summary>
    [JsonIgnore]
    public bool isCompleted;
}
