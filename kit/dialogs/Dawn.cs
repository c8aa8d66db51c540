using Nexo;

namespace Kit;

/// <summary>Lets the game get bright again behind the last window that has closed, unless another one opens meanwhile.</summary>
internal sealed class Dawn : Component
{
    /// <summary>How long it takes from full light to full shade, or back.</summary>
    public const float Seconds = 0.15f;
    private static Dawn? _present;
    private Graphic _veil = null!;
    private float _darkness;

    static Dawn() => ProcessState.OnReset(static () => _present = null);

    /// <summary>Begins where the shade of the last window has ended.</summary>
    /// <param name="order">The order of the canvas on which that window lay.</param>
    /// <param name="darkness">How dark the game was, from 0 to 1.</param>
    /// <param name="bright">The height that was bright already at the upper edge of a wide window.</param>
    public static void Begin(int order, float darkness, float bright)
    {
        if (darkness > 0)
        {
            Break();
            _present = new Dawn { _darkness = darkness };
            var shade = Ui.Box("shade", Styles.Shade with { Spills = bright == 0 });
            _ = bright > 0 ? shade.FillWindow(top: bright) : shade.Fill();
            Ui.Canvas("dawn").With<Canvas>(canvas => canvas.SortingOrder = order).Children(
                shade.With<Image>(static veil => veil.IsTouchable = false).With(_present)).Wake();
        }
    }

    /// <summary>Ends a dawn at once, and tells how dark the game still is, from 0 to 1.</summary>
    public static float Break()
    {
        var darkness = _present.Exists() ? _present._darkness : 0;
        _present?.End();
        return darkness;
    }

    protected override void OnCreated()
    {
        _veil = Object.Get<Graphic>()!;
        Dim();
    }

    protected override void OnUpdate()
    {
        _darkness -= Time.UnscaledDeltaTime / Seconds;
        Dim();
        if (_darkness <= 0)
        {
            End();
        }
    }

    /// <summary>Ends at once: a window on what covers the game could not take it away any more.</summary>
    protected override void OnPause(bool paused) => End();

    private void Dim() => _veil.Color = Styles.Shade.Color.WithAlpha(Styles.Shade.Color.A * MathF.Max(0, _darkness));

    private void End()
    {
        Object.Parent?.Destroy();
        _present = null;
    }
}
