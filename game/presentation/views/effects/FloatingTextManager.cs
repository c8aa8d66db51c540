using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows short texts that grow, rise and fade. The one in the scene says how they look where a caller does not.</summary>
public sealed class FloatingTextManager : Component
{
    private const float Interval = 1;
    private static FloatingTextManager? _defaults;
    private static (string Text, Vector3 Position)? _repeated;
    private static float _timer;

    static FloatingTextManager() => ProcessState.OnReset(static () => (_defaults, _repeated, _timer) = (null, null, 0));

    public Color editorColor { get; set; } = Color.White;

    public Vector3 editorPosition { get; set; }

    /// <summary>Units by which a text rises.</summary>
    public float editorTranslation { get; set; } = 50;

    /// <summary>None for the game's own lettering.</summary>
    public string editorFont { get; set; } = "";

    public Vector2 editorRectSize { get; set; } = new(100);

    /// <summary>The canvas on which texts are shown; its own object when left out.</summary>
    public SceneObject? canvasTransform { get; set; }

    /// <param name="translation">Whole units by which the text rises.</param>
    /// <param name="scaleFactor">The size that it has at its end.</param>
    public static void CreateFloatingText(
        string textToShow,
        Vector3? popupPosition = null,
        float? translation = null,
        Vector2? rectFrameSize = null,
        string? fontToUse = null,
        Color? fontColor = null,
        float timeOnScreen = 1,
        float scaleFactor = 1,
        TextAlignment alignment = TextAlignment.Center)
    {
        var defaults = _defaults ?? throw new InvalidOperationException("Nobody in the scene shows floating texts.");
        var size = rectFrameSize ?? defaults.editorRectSize;
        var look = new TextLook(size.Y, fontColor ?? defaults.editorColor) { Font = fontToUse ?? defaults.editorFont };
        var text = Ui.Text(textToShow.Length > 0 ? textToShow : "ERROR", look).Named("tempTextGC").Size(size.X, size.Y)
            .With<Label>(label => (label.BestFit, label.Alignment) = (true, alignment))
            .Out(out Label label)
            .Wake(defaults.canvasTransform ?? defaults.Object);
        text.LocalPosition = popupPosition ?? defaults.editorPosition;
        Tweens.Fade(label, 0, (timeOnScreen * 0.5f) - 0.1f).After(timeOnScreen * 0.5f);
        Tweens.Scale(text, new Vector3(scaleFactor), timeOnScreen);
        Tweens.MoveLocalY(text, text.LocalPosition.Y + (int)(translation ?? defaults.editorTranslation), timeOnScreen)
            .Eased(Ease.OutCubic)
            .OnComplete(text.Destroy);
    }

    /// <summary>Shows a text every second until it is stopped.</summary>
    public static void ContinuousFloatingText(string textToShow, Vector3 popupPosition) => _repeated = (textToShow, popupPosition);

    public static void StopFloatingText() => (_repeated, _timer) = (null, 0);

    protected override void OnStart() => _defaults = this;

    protected override void OnUpdate()
    {
        if (_repeated is not var (text, position))
        {
            return;
        }

        _timer += Time.DeltaTime;
        if (_timer >= Interval)
        {
            _timer -= Interval;
            CreateFloatingText(text, position, translation: 8, scaleFactor: 3);
        }
    }
}
