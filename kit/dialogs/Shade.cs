using Nexo;

namespace Kit;

/// <summary>
/// Dims what lies behind a window. Of all open windows only the uppermost is seen; the others stay active, with all that is written in them,
/// and come back when it closes. The game behind gets dark once and bright once, however many windows take each other's place.
/// </summary>
public sealed class Shade : Component
{
    /// <summary>The shades of all open windows, the uppermost last.</summary>
    private static readonly List<Shade> Open = [];

    private readonly GraphicGroup _window = new();
    private Graphic _veil = null!;
    private float _full;
    private float _dusk;
    private bool _isPart;
    private int _overlayCount;
    private int _order;

    static Shade() => ProcessState.OnReset(Open.Clear);

    /// <summary>Takes the place of the veil over everything in a wide window, where a window leaves a part of the game bright.</summary>
    public Graphic? Part { get; set; }

    /// <summary>How dark the shade makes the game, from 0 to 1. Some windows leave the game bright.</summary>
    private float Darkness => _full > 0 ? _dusk : 0;

    /// <summary>The height that the window leaves bright at its upper edge now.</summary>
    private float Bright => _isPart ? Object.Get<Rectangle>()!.Size.Y - Part!.Rectangle.Size.Y : 0;

    protected override void OnCreated()
    {
        _veil = Object.Get<Graphic>()!;
        _full = _veil.Color.A;
        Object.Add(_window);
    }

    protected override void OnEnabled()
    {
        _dusk = Open is [.., var uppermost] ? uppermost.Darkness : Dawn.Break();
        (_overlayCount, _order) = (Overlay.Count, Object.GetInParents<Canvas>()!.SortingOrder);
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
        if (_dusk < 1 || _isPart != (Part != null && Layout.IsWide))
        {
            _dusk = MathF.Min(1, _dusk + (Time.UnscaledDeltaTime / Dawn.Seconds));
            Dim();
        }
    }

    /// <summary>Ends the dusk at once: a game that lies half dark below a page or a video would stay so until that closes.</summary>
    protected override void OnPause(bool paused)
    {
        _dusk = 1;
        Dim();
    }

    private static void ShowUppermost()
    {
        for (var i = 0; i < Open.Count; i++)
        {
            var isUppermost = i == Open.Count - 1;
            (Open[i]._window.Alpha, Open[i]._window.IsTouchable) = (isUppermost ? 1 : 0, isUppermost);
        }
    }

    /// <summary>Whether the window opens over another one. Those on a cover lie over all of the game, whatever order their canvases have.</summary>
    private bool LiesOver(Shade other) => other._overlayCount < _overlayCount || (other._overlayCount == _overlayCount && other._order <= _order);

    private void Dim()
    {
        _isPart = Part != null && Layout.IsWide;
        _veil.Color = _veil.Color.WithAlpha(_isPart ? 0 : _full * _dusk);
        Part?.Color = Part.Color.WithAlpha(_isPart ? _full * _dusk : 0);
    }
}
