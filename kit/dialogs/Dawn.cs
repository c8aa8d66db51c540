using Nexo;

namespace Kit;

/// <summary>Fades out the shade over the game after the last dialog has closed, unless another dialog opens in the meantime.</summary>
internal sealed class Dawn : Component
{
    /// <summary>The time to fade the shade in or out completely, in seconds.</summary>
    public const float Seconds = 0.15f;
    private static Dawn? _present;
    private Graphic _veil = null!;
    private float _darkness;

    static Dawn() => ProcessState.OnReset(static () => _present = null);

    /// <summary>Starts to fade out from the darkness that the last dialog has left.</summary>
    /// <param name="order">The sorting order of the closed dialog's canvas.</param>
    /// <param name="darkness">The darkness of the game, from 0 to 1.</param>
    /// <param name="bright">The height at the upper edge of a wide window that was not darkened.</param>
    public static void Begin(int order, float darkness, float bright)
    {
        if (darkness <= 0)
        {
            return;
        }

        Break();
        _present = new Dawn { _darkness = darkness };
        var shade = Ui.Box("shade", Styles.Shade with { Spills = bright == 0 });
        if (bright > 0)
        {
            shade.FillWindow(top: bright);
        }
        else
        {
            shade.Fill();
        }

        shade.With<Image>(static image => image.IsTouchable = false).With(_present);
        Ui.Canvas("dawn").With<Canvas>(canvas => canvas.SortingOrder = order).Children(shade).Wake();
    }

    /// <summary>Stops fading immediately. Returns the current darkness of the game, from 0 to 1.</summary>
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

    /// <summary>Stops fading when the game is paused, because a dialog in an overlay could not remove the shade any more.</summary>
    protected override void OnPause(bool paused) => End();

    private void Dim()
    {
        var alpha = Styles.Shade.Color.A * MathF.Max(0, _darkness);
        _veil.Color = Styles.Shade.Color.WithAlpha(alpha);
    }

    private void End()
    {
        Object.Parent?.Destroy();
        _present = null;
    }
}
