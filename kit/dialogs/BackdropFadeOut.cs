using Nexo;

namespace Kit;

/// <summary>
/// After the last dialog has closed, gradually brightens the game that was darkened behind it. Ends early if another dialog opens.
/// </summary>
internal sealed class BackdropFadeOut : Component
{
    /// <summary>How long the dark overlay takes to fade in or out, in seconds.</summary>
    public const float FadeDuration = 0.15f;
    private static BackdropFadeOut? _activeFadeOut;
    private Graphic _graphic = null!;
    private float _darkness;

    static BackdropFadeOut() => StaticState.OnReset(static () => _activeFadeOut = null);

    /// <summary>Starts brightening the game after the last open dialog has closed.</summary>
    /// <param name="sortingOrder">The sorting order of the closed dialog's canvas.</param>
    /// <param name="darkness">How much the game is darkened, from 0 to 1.</param>
    /// <param name="brightHeight">The height of the area at the top of a wide window that was not darkened, in canvas units.</param>
    public static void Start(int sortingOrder, float darkness, float brightHeight)
    {
        if (darkness <= 0)
        {
            return;
        }

        Stop();
        _activeFadeOut = new BackdropFadeOut { _darkness = darkness };
        var backdrop = Ui.Box("shade", Styles.Backdrop with { CoversWindow = brightHeight == 0 });
        if (brightHeight > 0)
        {
            backdrop.FillWindow(top: brightHeight);
        }
        else
        {
            backdrop.Fill();
        }

        backdrop.With<Image>(static image => image.IsTouchable = false).With(_activeFadeOut);
        Ui.Canvas("dawn").With<Canvas>(canvas => canvas.SortingOrder = sortingOrder).Children(backdrop).AddToScene();
    }

    /// <summary>
    /// Removes the dark overlay that is fading out. Returns how much it still darkened the game, from 0 to 1, or 0 if there was none.
    /// </summary>
    public static float Stop()
    {
        var darkness = _activeFadeOut.Exists() ? _activeFadeOut._darkness : 0;
        _activeFadeOut?.End();
        return darkness;
    }

    protected override void OnCreated()
    {
        _graphic = Object.Get<Graphic>()!;
        UpdateOpacity();
    }

    protected override void OnUpdate()
    {
        _darkness -= Time.UnscaledDeltaTime / FadeDuration;
        UpdateOpacity();
        if (_darkness <= 0)
        {
            End();
        }
    }

    /// <summary>Removes the dark overlay immediately when the game is paused, because it cannot fade out during the pause.</summary>
    /// <remarks>A dialog in an overlay could not remove it either, because the overlay has a scene of its own.</remarks>
    protected override void OnPause(bool paused) => End();

    private void UpdateOpacity()
    {
        var alpha = Styles.Backdrop.Color.A * MathF.Max(0, _darkness);
        _graphic.Color = Styles.Backdrop.Color.WithAlpha(alpha);
    }

    private void End()
    {
        Object.Parent?.Destroy();
        _activeFadeOut = null;
    }
}
