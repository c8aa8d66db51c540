using Kit;
using Nexo;

namespace Outside.Pages;

/// <summary>Shows the pages of the practice servers. A desktop's view never turns.</summary>
internal sealed class SimulatedWebView : IWebView
{
    private const int Order = 39_000;
    private const int Unreachable = -2;
    private const float BarHeight = 132;
    private const float Highest = 1400;

    private readonly Rectangle _frame;
    private readonly PageRoom _pages;
    private readonly SceneObject _canvas;
    private readonly SceneObject _bar;
    private readonly Rectangle _sheet;
    private readonly GraphicGroup _group;
    private readonly Image _background;
    private readonly Label _host;

    public SimulatedWebView(Rectangle frame)
    {
        _frame = frame;
        _canvas = Ui.Canvas("web view").With<Canvas>(static canvas => canvas.SortingOrder = Order).Children(
            Ui.Box("sheet", Styles.Blocker with { CoversWindow = true }).BottomLeft()
                .With<Modal>().With<GraphicGroup>().With(new DialogKeys(Close)).StoreIn(out _group).StoreIn(out _background).StoreIn(out _sheet).Children(
                Ui.Box("meadow", Styles.Stage).Fill(top: BarHeight - 24).Children(
                    Ui.Box("page", Styles.Sheet).Width(PageRoom.Width + 120).Column().Children(
                        Ui.Column(gap: 30).FillWidth().StoreIn(out SceneObject place))),
                Ui.Box("bar", Styles.Shelf).Top().FillWidth().Height(BarHeight).StoreIn(out _bar).Children(
                    Ui.Text("", Styles.Strong).Fill(sides: 150, bottom: 12).ShrinkToFit().StoreIn(out _host),
                    Ui.IconButton("ui/close", Styles.Round).Size(104, 110).Right(20).OnClick(Close)))).AddToScene();
        _canvas.SetActive(false);
        _pages = new PageRoom(place, Highest);
        _pages.Started += address =>
        {
            _host.Text = address.Host;
            PageStarted?.Invoke(address.AbsoluteUri);
        };
        _pages.Finished += (status, address) => PageFinished?.Invoke(status, address.AbsoluteUri);
        _pages.Failed += address => Fail(address.AbsoluteUri);
        Ui.Box("fit").AdaptToWindow(_ => Resize()).AddToScene(_canvas);
    }

    public event Action<ScreenOrientation>? OrientationChanged
    {
        add { }
        remove { }
    }

    public event Action<string>? PageStarted;

    public event Action<int, string>? PageFinished;

    public event Action<WebViewError>? LoadingFailed;

    public Func<bool>? ShouldClose { get; set; }

    public bool ShowsSpinner
    {
        get => _pages.ShowsWaiting;
        set => _pages.ShowsWaiting = value;
    }

    public bool ShowsToolbar
    {
        get => _bar.ActiveSelf;
        set => _bar.SetActive(value);
    }

    public Color Background
    {
        get => _background.Color;
        set => _background.Color = value;
    }

    public float Alpha
    {
        get => _group.Alpha;
        set => _group.Alpha = value;
    }

    public void Load(string address)
    {
        if (Uri.TryCreate(address, UriKind.Absolute, out var target) && target.Scheme == Uri.UriSchemeHttps)
        {
            _pages.Open(target);
        }
        else
        {
            MainThread.Post(() => Fail(address));
        }
    }

    public void Show() => _canvas.SetActive(true);

    public void Stop() => _pages.Stop();

    public void Resize()
    {
        var (area, scale) = (_frame.ToScreen(_frame.Area), _canvas.Get<Canvas>()!.ScaleFactor);
        (_sheet.FitsWidth, _sheet.FitsHeight) = (false, false);
        _sheet.AnchoredPosition = new(area.X / scale, area.Y / scale);
        _sheet.SizeDelta = new(area.Width / scale, area.Height / scale);
    }

    public void Destroy()
    {
        _pages.Stop();
        _canvas.Destroy();
    }

    private void Fail(string address) => LoadingFailed?.Invoke(new WebViewError(
        Unreachable, "The page does not open.", new Dictionary<string, object?> { ["failingURL"] = address }));

    private void Close()
    {
        if (ShouldClose?.Invoke() != false)
        {
            Destroy();
        }
    }
}
