using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows short texts that grow, rise and fade. The instance in the scene provides the default style.</summary>
public sealed class FloatingTextManager : Component
{
    public const string DEFAULT_FONT_NAME = "Arial.ttf";
    private const float Interval = 1;
    private static readonly Color Outline = Color.Parse("#7a4a2b");
    private const float ReadingSeconds = 1.8f;
    private const float AnnouncementSeconds = 3.5f;
    private const float FadeSeconds = 0.3f;
    private const float FromEdge = 12;
    private static readonly BoxStyle Paper = Styles.Card with { Padding = new Insets(28, 20, 28, 16) };
    private static SceneObject? _saying;
    private static bool continuous;
    private static float timer;
    private static string _textToShow = "";
    private static Vector3 _popupPosition;

    /// <summary>A message that is shown as soon as the menu for a discovered item has closed, or null.</summary>
    private static (Vector3 Place, string Text)? _later;

    static FloatingTextManager()
    {
        Forget();
        ProcessState.OnReset(Forget);
    }

    /// <summary>The name of the default font, or null for <see cref="DEFAULT_FONT_NAME"/>.</summary>
    public static string? DEFAULT_FONT { get; private set; }

    public static Color DEFAULT_COLOR { get; private set; }

    public static int DEFAULT_FONT_SIZE { get; private set; }

    public static Vector3 DEFAULT_POSITION { get; private set; }

    /// <summary>The distance that a text rises.</summary>
    public static float DEFAULT_TRANSLATION { get; private set; }

    public static Vector2 DEFAULT_RECT_SIZE { get; private set; }

    /// <summary>The canvas that contains the texts.</summary>
    public static SceneObject? CANVAS_TRANSFORM { get; private set; }

    private static bool IsHidden => Main.GetInstance().menuManager.activeMenu?.type == MenuType.ItemDiscovered;

    public Color editorColor { get; set; } = Color.White;

    public int editorFontSize { get; set; } = 50;

    public Vector3 editorPosition { get; set; }

    public float editorTranslation { get; set; } = 50;

    public string? editorFont { get; set; }

    public Vector2 editorRectSize { get; set; } = new(100);

    public SceneObject? canvasTransform { get; set; }

    /// <param name="translation">The distance that the text rises, rounded down to whole units.</param>
    /// <param name="scaleFactor">The final scale of the text.</param>
    /// <param name="parent">Ignored. Texts are always children of <see cref="CANVAS_TRANSFORM"/>.</param>
    public static void CreateFloatingText(
        string textToShow,
        Vector3? popupPosition = null,
        float? translation = null,
        Vector2? rectFrameSize = null,
        string? fontToUse = null,
        Color? fontColor = null,
        float timeOnScreen = 1,
        float scaleFactor = 1,
        SceneObject? parent = null,
        TextAlignment alignment = TextAlignment.Center)
    {
        var size = rectFrameSize ?? DEFAULT_RECT_SIZE;
        var look = new TextStyle(DEFAULT_FONT_SIZE, fontColor ?? DEFAULT_COLOR)
        {
            Font = fontToUse ?? DEFAULT_FONT ?? DEFAULT_FONT_NAME,
            IsBold = true,
            OutlineColor = Outline,
            OutlineWidth = 5,
        };
        var text = Ui.Text(textToShow.Length > 0 ? textToShow : "ERROR", look).Named("tempTextGC").Size(size.X, size.Y)
            .With<Label>(label => (label.FitsArea, label.MinFontSize, label.MaxFontSize, label.Alignment) = (true, 14, 250, alignment))
            .StoreIn(out Label label)
            .AddToScene(CANVAS_TRANSFORM);
        text.LocalPosition = popupPosition ?? DEFAULT_POSITION;
        Tweens.Fade(label, 0, (timeOnScreen * 0.5f) - 0.1f).WithDelay(timeOnScreen * 0.5f);
        Tweens.Scale(text, new Vector3(scaleFactor), timeOnScreen);
        Tweens.MoveLocalY(text, text.LocalPosition.Y + (int)(translation ?? DEFAULT_TRANSLATION), timeOnScreen)
            .WithEase(Ease.OutCubic)
            .OnComplete(text.Destroy);
    }

    /// <summary>Shows a message above an object on the farm, within the view. Replaces the previous message.</summary>
    public static void SayOver(Vector3 place, string text)
    {
        if (IsHidden)
        {
            _later = (place, text);
        }
        else if (CANVAS_TRANSFORM?.GetInParents<Canvas>() is { } canvas)
        {
            var above = canvas.WorldToCanvas(place + Vector3.UnitY);
            var edge = canvas.WorldToCanvas(new Vector3(InGameLayout.HorizontalLimits.Right, place.Y, place.Z));
            Say(new Vector3(above.X, above.Y, 0), text, ReadingSeconds, edge.X);
        }
    }

    /// <summary>Shows a message in the middle of the view. Replaces the previous message.</summary>
    public static void Announce(string text) => Say(DEFAULT_POSITION, text, AnnouncementSeconds);

    /// <param name="edge">The maximum distance that the message may extend to either side of the middle.</param>
    private static void Say(Vector3 place, string text, float seconds, float edge = float.PositiveInfinity)
    {
        _saying?.Destroy();
        var saying = Ui.Box("saying", Paper).Row().With<PopIn>().With<GraphicGroup>(static all => all.IsTouchable = false)
            .Children(Ui.Text(text, Styles.Body with { IsBold = true }).StoreIn(out Label words)).AddToScene(CANVAS_TRANSFORM);
        var room = MathF.Max(0, edge - (words.GetCaretPosition(text.Length) / 2) - Paper.Padding.Left - FromEdge);
        saying.LocalPosition = place with { X = Math.Clamp(place.X, -room, room) };
        Tweens.Value(1, 0, FadeSeconds, alpha => saying.Get<GraphicGroup>()!.Alpha = alpha, saying).WithDelay(seconds).OnComplete(saying.Destroy);
        _saying = saying;
    }

    /// <summary>Shows a text again every second until <see cref="StopFloatingText"/> is called.</summary>
    public static void ContinuousFloatingText(string textToShow, Vector3 popupPosition) =>
        (_textToShow, _popupPosition, continuous) = (textToShow, popupPosition, true);

    public static void StopFloatingText() => (continuous, timer, _textToShow) = (false, 0, "");

    /// <summary>Makes the settings of this instance the defaults. Settings that are 0 or null leave the default unchanged.</summary>
    protected override void OnStart()
    {
        DEFAULT_COLOR = editorColor;
        DEFAULT_FONT_SIZE = editorFontSize != 0 ? editorFontSize : DEFAULT_FONT_SIZE;
        DEFAULT_POSITION = editorPosition;
        DEFAULT_TRANSLATION = editorTranslation != 0 ? editorTranslation : DEFAULT_TRANSLATION;
        DEFAULT_FONT = editorFont ?? DEFAULT_FONT;
        DEFAULT_RECT_SIZE = editorRectSize;
        CANVAS_TRANSFORM = canvasTransform;
    }

    protected override void OnUpdate()
    {
        if (_later is var (place, text) && !IsHidden)
        {
            _later = null;
            SayOver(place, text);
        }

        if (!continuous)
        {
            return;
        }

        timer += Time.DeltaTime;
        if (timer >= Interval)
        {
            CreateFloatingText(_textToShow, _popupPosition, translation: 8, scaleFactor: 3);
            timer -= Interval;
        }
    }

    private static void Forget()
    {
        StopFloatingText();
        (DEFAULT_FONT, CANVAS_TRANSFORM, _saying, _later) = (null, null, null, null);
        (DEFAULT_COLOR, DEFAULT_FONT_SIZE, DEFAULT_RECT_SIZE) = (Color.White, 50, new Vector2(100));
        (DEFAULT_POSITION, DEFAULT_TRANSLATION) = (Vector3.Zero, 0);
    }
}
