using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows short messages that grow, rise and fade. The instance in the scene provides the default style.</summary>
public sealed class FloatingTextManager : Component
{
    public const string DEFAULT_FONT_NAME = "Arial.ttf";
    private const float RepeatInterval = 1;
    private static readonly Color TextOutline = Color.Parse("#7a4a2b");
    private const float MessageDuration = 1.8f;
    private const float AnnouncementDuration = 3.5f;
    private const float FadeDuration = 0.3f;
    private const float EdgeMargin = 12;
    private static readonly BoxStyle MessageStyle = Styles.Card with { Padding = new Insets(28, 20, 28, 16) };
    private static SceneObject? _message;
    private static bool continuous;
    private static float timer;
    private static string _textToShow = "";
    private static Vector3 _popupPosition;

    /// <summary>A message that is shown as soon as the menu for a discovered item has closed, or null.</summary>
    private static (Vector3 Position, string Text)? _pendingMessage;

    static FloatingTextManager()
    {
        ResetState();
        StaticState.OnReset(ResetState);
    }

    /// <summary>The name of the default font, or null for <see cref="DEFAULT_FONT_NAME"/>.</summary>
    public static string? DEFAULT_FONT { get; private set; }

    public static Color DEFAULT_COLOR { get; private set; }

    public static int DEFAULT_FONT_SIZE { get; private set; }

    public static Vector3 DEFAULT_POSITION { get; private set; }

    /// <summary>How far the text rises by default, in canvas units.</summary>
    public static float DEFAULT_TRANSLATION { get; private set; }

    public static Vector2 DEFAULT_RECT_SIZE { get; private set; }

    /// <summary>The canvas that contains the floating messages.</summary>
    public static SceneObject? CANVAS_TRANSFORM { get; private set; }

    private static bool IsItemDiscoveredMenuOpen => Main.GetInstance().menuManager.activeMenu?.type == MenuType.ItemDiscovered;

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
        var textSize = rectFrameSize ?? DEFAULT_RECT_SIZE;
        var textStyle = new TextStyle(DEFAULT_FONT_SIZE, fontColor ?? DEFAULT_COLOR)
        {
            Font = fontToUse ?? DEFAULT_FONT ?? DEFAULT_FONT_NAME,
            IsBold = true,
            OutlineColor = TextOutline,
            OutlineWidth = 5,
        };
        var textObject = Ui.Text(textToShow.Length > 0 ? textToShow : "ERROR", textStyle)
            .Named("tempTextGC")
            .Size(textSize.X, textSize.Y)
            .With<Label>(label =>
            {
                label.AdaptsFontSize = true;
                label.MinFontSize = 14;
                label.MaxFontSize = 250;
                label.Alignment = alignment;
            })
            .StoreIn(out Label label)
            .AddToScene(CANVAS_TRANSFORM);
        textObject.LocalPosition = popupPosition ?? DEFAULT_POSITION;

        // The text rises and grows throughout the animation, and fades in the second half.
        var distance = (int)(translation ?? DEFAULT_TRANSLATION);
        Tweens.Fade(label, 0, (timeOnScreen * 0.5f) - 0.1f).WithDelay(timeOnScreen * 0.5f);
        Tweens.Scale(textObject, new Vector3(scaleFactor), timeOnScreen);
        Tweens.MoveLocalY(textObject, textObject.LocalPosition.Y + distance, timeOnScreen)
            .WithEase(Ease.OutCubic)
            .OnComplete(textObject.Destroy);
    }

    /// <summary>
    /// Shows a message above an object on the farm, within the view. Replaces the previous message. If the menu for a discovered item is
    /// open, shows the message after the menu has closed.
    /// </summary>
    public static void ShowAbove(Vector3 position, string text)
    {
        if (IsItemDiscoveredMenuOpen)
        {
            _pendingMessage = (position, text);
            return;
        }

        var canvas = CANVAS_TRANSFORM?.GetInParents<Canvas>();
        if (canvas == null)
        {
            return;
        }

        var messagePosition = canvas.WorldToCanvas(position + Vector3.UnitY);
        var viewEdge = canvas.WorldToCanvas(new Vector3(InGameLayout.HorizontalLimits.Right, position.Y, position.Z));
        ShowMessage(new Vector3(messagePosition.X, messagePosition.Y, 0), text, MessageDuration, viewEdge.X);
    }

    /// <summary>Shows a message in the middle of the view. Replaces the previous message.</summary>
    public static void ShowAnnouncement(string text) => ShowMessage(DEFAULT_POSITION, text, AnnouncementDuration);

    /// <param name="maxDistance">How far the message may extend to either side of the canvas's centre, in canvas units.</param>
    private static void ShowMessage(Vector3 position, string text, float duration, float maxDistance = float.PositiveInfinity)
    {
        _message?.Destroy();
        var messageBox = Ui.Box("saying", MessageStyle)
            .Row()
            .With<PopIn>()
            .With<GraphicGroup>(static group => group.IsTouchable = false)
            .Children(Ui.Text(text, Styles.Body with { IsBold = true }).StoreIn(out Label label))
            .AddToScene(CANVAS_TRANSFORM);

        var halfTextWidth = label.GetCaretPosition(text.Length) / 2;
        var maxOffset = MathF.Max(0, maxDistance - halfTextWidth - MessageStyle.Padding.Left - EdgeMargin);
        messageBox.LocalPosition = position with { X = Math.Clamp(position.X, -maxOffset, maxOffset) };

        var group = messageBox.Get<GraphicGroup>()!;
        Tweens.Value(1, 0, FadeDuration, alpha => group.Alpha = alpha, messageBox).WithDelay(duration).OnComplete(messageBox.Destroy);
        _message = messageBox;
    }

    /// <summary>Shows a floating text every second until <see cref="StopFloatingText"/> is called.</summary>
    public static void ContinuousFloatingText(string textToShow, Vector3 popupPosition)
    {
        _textToShow = textToShow;
        _popupPosition = popupPosition;
        continuous = true;
    }

    public static void StopFloatingText()
    {
        continuous = false;
        timer = 0;
        _textToShow = "";
    }

    /// <summary>
    /// Makes the settings of this instance the defaults. A font size or translation of 0 and a font of null leave their defaults unchanged.
    /// </summary>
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
        ShowPendingMessage();
        if (!continuous)
        {
            return;
        }

        timer += Time.DeltaTime;
        if (timer >= RepeatInterval)
        {
            CreateFloatingText(_textToShow, _popupPosition, translation: 8, scaleFactor: 3);
            timer -= RepeatInterval;
        }
    }

    private static void ShowPendingMessage()
    {
        if (_pendingMessage is var (position, text) && !IsItemDiscoveredMenuOpen)
        {
            _pendingMessage = null;
            ShowAbove(position, text);
        }
    }

    private static void ResetState()
    {
        StopFloatingText();
        _message = null;
        _pendingMessage = null;
        CANVAS_TRANSFORM = null;
        DEFAULT_FONT = null;
        DEFAULT_COLOR = Color.White;
        DEFAULT_FONT_SIZE = 50;
        DEFAULT_RECT_SIZE = new Vector2(100);
        DEFAULT_POSITION = Vector3.Zero;
        DEFAULT_TRANSLATION = 0;
    }
}
