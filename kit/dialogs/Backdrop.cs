using Nexo;

namespace Kit;

/// <summary>Darkens the game behind a dialog or menu, and hides all dialogs and menus below it.</summary>
/// <remarks>
/// The hidden ones remain active, keep everything that the player has entered, and become visible again when the topmost one closes. The
/// game is only darkened once, even if one dialog replaces another.
/// </remarks>
public sealed class Backdrop : Component
{
    /// <summary>The backdrops of all open dialogs and menus, the topmost last.</summary>
    private static readonly List<Backdrop> OpenBackdrops = [];

    private readonly GraphicGroup _windowGroup = new();
    private Graphic _graphic = null!;
    private float _maxAlpha;
    private float _fadeProgress;
    private bool _isPartial;
    private int _overlayCount;
    private int _sortingOrder;

    static Backdrop() => StaticState.OnReset(OpenBackdrops.Clear);

    /// <summary>
    /// The graphic that darkens a wide window except for the elements at its top. Null if the whole window is always darkened.
    /// </summary>
    public Graphic? PartialBackdrop { get; set; }

    /// <summary>How much this backdrop currently darkens the game, from 0 to 1. Always 0 if the menu does not darken the game.</summary>
    private float Darkness => _maxAlpha > 0 ? _fadeProgress : 0;

    /// <summary>The height of the area at the top of the window that is currently not darkened, in canvas units.</summary>
    private float BrightHeight => _isPartial ? Object.Get<UiTransform>()!.Size.Y - PartialBackdrop!.UiTransform.Size.Y : 0;

    protected override void OnCreated()
    {
        _graphic = Object.Get<Graphic>()!;
        _maxAlpha = _graphic.Color.A;
        Object.Add(_windowGroup);
    }

    protected override void OnEnabled()
    {
        // Continues with the current darkness, so that the game does not become brighter when one dialog replaces another.
        _fadeProgress = OpenBackdrops.Count > 0 ? OpenBackdrops[^1].Darkness : BackdropFadeOut.Stop();
        _overlayCount = Overlay.Count;
        _sortingOrder = Object.GetInParents<Canvas>()!.SortingOrder;
        OpenBackdrops.Insert(OpenBackdrops.FindLastIndex(IsAbove) + 1, this);
        UpdateVisibility();
        UpdateOpacity();
    }

    protected override void OnDisabled()
    {
        OpenBackdrops.Remove(this);
        UpdateVisibility();
        if (OpenBackdrops.Count == 0 && _overlayCount == Overlay.Count)
        {
            BackdropFadeOut.Start(_sortingOrder, Darkness, BrightHeight);
        }
    }

    protected override void OnUpdate()
    {
        var isAnimating = _fadeProgress < 1;
        var hasLayoutChanged = _isPartial != (PartialBackdrop != null && Layout.IsWide);
        if (isAnimating || hasLayoutChanged)
        {
            _fadeProgress = MathF.Min(1, _fadeProgress + (Time.UnscaledDeltaTime / BackdropFadeOut.FadeDuration));
            UpdateOpacity();
        }
    }

    /// <summary>
    /// Completes the fade-in when the game is paused. Otherwise, the game would stay partly darkened behind a web page or a video.
    /// </summary>
    protected override void OnPause(bool paused)
    {
        _fadeProgress = 1;
        UpdateOpacity();
    }

    private static void UpdateVisibility()
    {
        for (var i = 0; i < OpenBackdrops.Count; i++)
        {
            var isTopmost = i == OpenBackdrops.Count - 1;
            OpenBackdrops[i]._windowGroup.Alpha = isTopmost ? 1 : 0;
            OpenBackdrops[i]._windowGroup.IsTouchable = isTopmost;
        }
    }

    /// <summary>
    /// Returns whether the dialog of this backdrop is above the dialog of another backdrop. Dialogs in an overlay are above all dialogs of
    /// the game.
    /// </summary>
    private bool IsAbove(Backdrop other)
    {
        if (other._overlayCount != _overlayCount)
        {
            return other._overlayCount < _overlayCount;
        }

        return other._sortingOrder <= _sortingOrder;
    }

    /// <summary>Updates the opacity of the graphics that darken the game.</summary>
    private void UpdateOpacity()
    {
        var alpha = _maxAlpha * _fadeProgress;
        _isPartial = PartialBackdrop != null && Layout.IsWide;
        _graphic.Color = _graphic.Color.WithAlpha(_isPartial ? 0 : alpha);
        PartialBackdrop?.Color = PartialBackdrop.Color.WithAlpha(_isPartial ? alpha : 0);
    }
}
