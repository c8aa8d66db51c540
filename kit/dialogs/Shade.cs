using Nexo;

namespace Kit;

/// <summary>Darkens everything behind a dialog or menu. If several are open, only the topmost one is visible.</summary>
/// <remarks>
/// The others remain active, keep everything that the player has entered, and become visible again when the topmost one closes. The game is
/// only darkened once, even if one dialog replaces another.
/// </remarks>
public sealed class Shade : Component
{
    /// <summary>The shades of all open dialogs and menus, the topmost last.</summary>
    private static readonly List<Shade> Open = [];

    private readonly GraphicGroup _window = new();
    private Graphic _veil = null!;
    private float _full;
    private float _dusk;
    private bool _isPart;
    private int _overlayCount;
    private int _order;

    static Shade() => ProcessState.OnReset(Open.Clear);

    /// <summary>The graphic that darkens only a part of a wide window, for menus that leave a strip at the upper edge bright.</summary>
    public Graphic? Part { get; set; }

    /// <summary>The current darkness of the game, from 0 to 1. Some menus do not darken the game.</summary>
    private float Darkness => _full > 0 ? _dusk : 0;

    /// <summary>The height at the upper edge of the window that is currently not darkened.</summary>
    private float Bright => _isPart ? Object.Get<Rectangle>()!.Size.Y - Part!.Rectangle.Size.Y : 0;

    protected override void OnCreated()
    {
        _veil = Object.Get<Graphic>()!;
        _full = _veil.Color.A;
        Object.Add(_window);
    }

    protected override void OnEnabled()
    {
        _dusk = Open.Count > 0 ? Open[^1].Darkness : Dawn.Break();
        _overlayCount = Overlay.Count;
        _order = Object.GetInParents<Canvas>()!.SortingOrder;
        Open.Insert(Open.FindLastIndex(LiesOver) + 1, this);
        ShowUppermost();
        Dim();
    }

    protected override void OnDisabled()
    {
        Open.Remove(this);
        ShowUppermost();
        if (Open.Count == 0 && _overlayCount == Overlay.Count)
        {
            Dawn.Begin(_order, Darkness, Bright);
        }
    }

    protected override void OnUpdate()
    {
        var isAnimating = _dusk < 1;
        var hasLayoutChanged = _isPart != (Part != null && Layout.IsWide);
        if (isAnimating || hasLayoutChanged)
        {
            _dusk = MathF.Min(1, _dusk + (Time.UnscaledDeltaTime / Dawn.Seconds));
            Dim();
        }
    }

    /// <summary>
    /// Finishes the animation when the game is paused, because the game would otherwise stay half dark below a web page or video.
    /// </summary>
    protected override void OnPause(bool paused)
    {
        _dusk = 1;
        Dim();
    }

    private static void ShowUppermost()
    {
        for (var i = 0; i < Open.Count; i++)
        {
            var isTopmost = i == Open.Count - 1;
            Open[i]._window.Alpha = isTopmost ? 1 : 0;
            Open[i]._window.IsTouchable = isTopmost;
        }
    }

    /// <summary>Returns whether this dialog is above another one. Dialogs in an overlay are above all dialogs of the game.</summary>
    private bool LiesOver(Shade other)
    {
        if (other._overlayCount != _overlayCount)
        {
            return other._overlayCount < _overlayCount;
        }

        return other._order <= _order;
    }

    /// <summary>Updates the opacity of the graphics that darken the game.</summary>
    private void Dim()
    {
        var alpha = _full * _dusk;
        _isPart = Part != null && Layout.IsWide;
        _veil.Color = _veil.Color.WithAlpha(_isPart ? 0 : alpha);
        Part?.Color = Part.Color.WithAlpha(_isPart ? alpha : 0);
    }
}
