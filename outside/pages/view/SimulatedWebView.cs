/*
 * Implements IWebView with a PageView on a separate canvas, placed over the rectangle of a frame
 * that the caller owns. The constructor builds everything hidden; Show reveals it, and Load hands
 * valid addresses to the PageView, whose events are passed on as those of the interface. The close
 * button and the key handler both lead to Close, which asks ShouldClose before it destroys the
 * view.
 */
using Kit;
using Nexo;

namespace Outside.Pages;

/// <summary>A simulated web view, which shows pages from the simulated servers. Its orientation never changes on a desktop.</summary>
internal sealed class SimulatedWebView : IWebView
{
    private const int SortingOrder = 39_000;
    /// <summary>
    /// Used for every failure, including an address that Load rejects, so the code does not tell
    /// callers the cause.
    /// </summary>
    private const int HostNotFound = -2;
    private const float BarHeight = 132;
    private const float MaximumHeight = 1400;

    /// <summary>
    /// Only read, to find the area to cover. Destroy leaves it alone.
    /// </summary>
    private readonly UiTransform _frame;
    private readonly PageView _pageView;
    private readonly SceneObject _canvas;
    private readonly SceneObject _bar;
    private readonly UiTransform _area;
    private readonly GraphicGroup _group;
    private readonly Image _background;
    private readonly Label _hostLabel;

    public SimulatedWebView(UiTransform frame)
    {
        _frame = frame;
        // The meadow begins at 132 - 24 = 108 from the top, so it reaches 24 units under the bar
        // and leaves no gap at the bar's lower edge.
        _canvas = Ui.Canvas("web view").With<Canvas>(static canvas => canvas.SortingOrder = SortingOrder).Children(
            Ui.Box("sheet", Styles.Blocker with { CoversWindow = true }).BottomLeft()
                .With<Modal>().With<GraphicGroup>().With(new DialogKeyHandler(Close))
                .StoreIn(out _group).StoreIn(out _background).StoreIn(out _area).Children(
                Ui.Box("meadow", Styles.Stage).Fill(top: BarHeight - 24).Children(
                    Ui.Box("page", Styles.UntitledWindow).Width(PageView.Width + 120).Column().Children(
                        Ui.Column(gap: 30).FillWidth().StoreIn(out SceneObject container))),
                Ui.Box("bar", Styles.WoodPanel).Top().FillWidth().Height(BarHeight).StoreIn(out _bar).Children(
                    Ui.Text("", Styles.Strong).Fill(sides: 150, bottom: 12).ShrinkToFit().StoreIn(out _hostLabel),
                    Ui.IconButton("ui/close", Styles.Round).Size(104, 110).Right(20).OnClick(Close)))).AddToScene();
        _canvas.SetActive(false);
        _pageView = new PageView(container, MaximumHeight);
        _pageView.LoadingStarted += url =>
        {
            _hostLabel.Text = url.Host;
            PageStarted?.Invoke(url.AbsoluteUri);
        };
        _pageView.LoadingFinished += (status, url) => PageFinished?.Invoke(status, url.AbsoluteUri);
        _pageView.LoadingFailed += url => ReportFailure(url.AbsoluteUri);

        // This empty box only detects changes of the window size.
        Ui.Box("fit").AdaptToWindow(_ => Resize()).AddToScene(_canvas);
    }

    /// <summary>
    /// Handlers are accepted and dropped, because the event is never raised here.
    /// </summary>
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
        get => _pageView.ShowsSpinner;
        set => _pageView.ShowsSpinner = value;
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

    /// <summary>
    /// A malformed or non-HTTPS address, such as one with "http", fails through MainThread.Post.
    /// LoadingFailed is therefore raised after Load has returned, as the interface promises, and
    /// carries the text exactly as it was passed.
    /// </summary>
    public void Load(string url)
    {
        if (Uri.TryCreate(url, UriKind.Absolute, out var parsedUrl) && parsedUrl.Scheme == Uri.UriSchemeHttps)
        {
            _pageView.Open(parsedUrl);
        }
        else
        {
            MainThread.Post(() => ReportFailure(url));
        }
    }

    public void Show() => _canvas.SetActive(true);

    public void Stop() => _pageView.Stop();

    public void Resize()
    {
        // The frame lies on another canvas, so its area is taken in screen pixels and divided by
        // this canvas's scale. At a scale of 1.5, a width of 1080 pixels becomes 720 units.
        var area = _frame.ToScreen(_frame.Area);
        var scale = _canvas.Get<Canvas>()!.ScaleFactor;
        // Sizing to the content is turned off, as it would compete with the size set below.
        _area.FitsContentWidth = false;
        _area.FitsContentHeight = false;
        _area.AnchoredPosition = new(area.X / scale, area.Y / scale);
        _area.SizeDelta = new(area.Width / scale, area.Height / scale);
    }

    /// <summary>
    /// Does not ask ShouldClose. Loading is stopped first, while the objects that the page view
    /// draws into still exist.
    /// </summary>
    public void Destroy()
    {
        _pageView.Stop();
        _canvas.Destroy();
    }

    private void ReportFailure(string url) => LoadingFailed?.Invoke(new WebViewError(
        HostNotFound, "The page cannot be opened.", new Dictionary<string, object?> { ["failingURL"] = url }));

    private void Close()
    {
        // Without a callback the result is null, which differs from false, so the view closes.
        // Only an explicit false keeps it open.
        if (ShouldClose?.Invoke() != false)
        {
            Destroy();
        }
    }
}
