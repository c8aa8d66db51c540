using System.Collections;
using System.Numerics;
using Newtonsoft.Json;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A lesson for the player: when it comes, what it shows, and what ends it.</summary>
public class TutorialData
{
    public string id = null!;
    public string type = null!;
    public int step;
    public string[]? conditions;

    /// <summary>What makes the lesson needless: who has come so far counts as taught.</summary>
    public string? skipWhen;
    public bool showHighlight;
    public Rect[]? highlightRects;

    /// <summary>The name for lessons of the part of the interface that is shown; of a list, its first item.</summary>
    public string? pointAt;

    /// <summary>Whether that part is round.</summary>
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
    public string? dismissWhen;
    public string? completeWhen;
    public string[]? hideUI;
    public bool pauseGame;
    public float delay;
    public float highlightTransparency;

    /// <summary>How round the corners of the holes are, as far as it is known.</summary>
    [JsonIgnore]
    public float[]? highlightCorners;

    /// <summary>Whether the lesson speaks of something that no hole can show, so that no veil may hide it.</summary>
    [JsonIgnore]
    public bool isClear;

    /// <summary>Whether the lesson has led the view once. Who has moved it since then is not led back, unless the window changes.</summary>
    [JsonIgnore]
    public bool keepsView;

    /// <summary>Runs while the lesson is on screen.</summary>
    [JsonIgnore]
    public IEnumerator? loop;

    /// <summary>Kept in the player's record, and copied from it when the lessons are loaded.</summary>
    [JsonIgnore]
    public bool isCompleted;
}
