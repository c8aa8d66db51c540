/*
 * Tests WebViewCheckout with a FakeWebView that loads nothing by itself, so the tests decide when
 * a page starts, finishes or fails. The constructor installs the factory for web views, subscribes
 * to the closing event and opens a checkout, so each test begins with an open checkout whose page
 * has not loaded. The tests then raise events or let simulated time pass, and examine the web
 * view, the screen, the loading scene and the number of reported closings.
 */
using Nexo;
using Outside;
using Outside.Pages;
using Vrelworks.Framework.Services.QWebStore;
using Xunit;

namespace Framework.Tests.Store.Web;

/// <summary>Tests the checkout inside the game with a simulated web view.</summary>
public sealed class CheckoutTests : IDisposable
{
    /// <summary>
    /// Attribute arguments must be constants, so test data name an event and the action is looked
    /// up here. The return address is in upper case once and in lower case once, because both must
    /// be recognised.
    /// </summary>
    private static readonly Dictionary<ClosingEvent, Action<FakeWebView>> ClosingEvents = new()
    {
        [ClosingEvent.ReturnPageRequested] = static page => page.RaisePageStarted("https://store.example/STORE-RETURN/900"),
        [ClosingEvent.ReturnPageLoaded] = static page => page.RaisePageFinished(200, "https://store.example/store-return/900"),
        [ClosingEvent.LoadingFailed] = static page => page.RaiseLoadingFailed(),
        [ClosingEvent.ClosedByPlayer] = static page => page.ShouldClose!(),
    };

    private readonly HeadlessHost _host = new();
    private readonly List<FakeWebView> _webViews = [];
    private readonly WebViewCheckout _checkout = new();
    private int _closedCount;

    /// <summary>An event that closes the checkout.</summary>
    public enum ClosingEvent
    {
        ReturnPageRequested,
        ReturnPageLoaded,
        LoadingFailed,
        ClosedByPlayer,
    }

    public CheckoutTests()
    {
        // Must be set before OpenWebview, which obtains its web view here. The list also reveals
        // how many were created.
        PlatformServices.CreateWebView = _ =>
        {
            var webView = new FakeWebView();
            _webViews.Add(webView);
            return webView;
        };
        _checkout.Initialize();
        _checkout.OnWebviewClosed += (_, _) => _closedCount++;
        // IsLoading finds the scene by this name.
        _checkout.ShowLoadingPrefab((Func<SceneObject>)(static () => SceneObject.CreateOutsideScene("loading")));
        _checkout.OpenWebview("https://store.example/checkout");
    }

    private FakeWebView WebView => _webViews[0];

    private static bool IsLoading => SceneObject.Find("loading") != null;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ThePageIsHiddenUntilItHasLoaded()
    {
        // The blank page also reports that it has finished, but it must not reveal the web view.
        WebView.RaisePageFinished(200, "about:blank");
        Assert.Equal(0, WebView.Alpha);
        WebView.RaisePageFinished(200, "https://store.example/checkout");
        Assert.Equal(1, WebView.Alpha);
    }

    [Theory]
    [InlineData(ClosingEvent.ReturnPageRequested)]
    [InlineData(ClosingEvent.ReturnPageLoaded)]
    [InlineData(ClosingEvent.LoadingFailed)]
    [InlineData(ClosingEvent.ClosedByPlayer)]
    public void ClosingIsReportedOnceAndRestoresTheScreen(ClosingEvent closingEvent)
    {
        // A loaded page lets the screen rotate, so there is a change for closing to undo.
        WebView.RaisePageFinished(200, "https://store.example/checkout");
        Assert.Equal(ScreenOrientation.AutoRotation, Screen.Orientation);

        ClosingEvents[closingEvent](WebView);

        // Later events have no effect.
        foreach (var raiseLaterEvent in ClosingEvents.Values)
        {
            raiseLaterEvent(WebView);
        }

        _checkout.CloseWebview();
        // Lets work that waits for a frame finish before the results are checked.
        _host.RunFrames();
        Assert.Equal(1, _closedCount);
        Assert.Equal(ScreenOrientation.Portrait, Screen.Orientation);
        Assert.False(Screen.CanRotateToLandscapeLeft);
        Assert.False(IsLoading);
    }

    [Fact]
    public void OnlyOneCheckoutCanBeOpen()
    {
        // The constructor has already opened a checkout, so this call must not create a second web
        // view.
        _checkout.OpenWebview("https://store.example/other");
        Assert.Single(_webViews);
    }

    [Fact]
    public void APageThatDoesNotLoadCanBeClosedAfterHalfAMinute()
    {
        // No page event is raised here. Checks after 29 and 31 seconds enclose the limit without
        // depending on an exact frame.
        _host.Run(29);
        Assert.True(IsLoading);
        Assert.Equal(0, WebView.Alpha);
        _host.Run(2);
        Assert.False(IsLoading);
        Assert.Equal(1, WebView.Alpha);

        // The toolbar contains a close button.
        Assert.True(WebView.ShowsToolbar);
    }

    private sealed class FakeWebView : IWebView
    {
        /// <summary>
        /// No test raises this event, so subscribers need not be kept.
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

        public bool ShowsSpinner { get; set; }

        public bool ShowsToolbar { get; set; }

        public Color Background { get; set; }

        /// <summary>
        /// Starts visible, so an alpha of 0 shows that the checkout has hidden the web view.
        /// </summary>
        public float Alpha { get; set; } = 1;

        /// <summary>
        /// Throws if nobody has subscribed. The checkout must therefore keep its handlers after
        /// closing, when the tests raise further events.
        /// </summary>
        public void RaisePageStarted(string address) => PageStarted!(address);

        public void RaisePageFinished(int status, string address) => PageFinished!(status, address);

        public void RaiseLoadingFailed() => LoadingFailed!(new WebViewError(7, "moo", new Dictionary<string, object?>()));

        public void Load(string address)
        {
        }

        public void Show()
        {
        }

        public void Stop()
        {
        }

        public void Resize()
        {
        }

        /// <summary>
        /// Leaves the object usable, so tests can still raise events after the checkout has closed.
        /// </summary>
        public void Destroy()
        {
        }
    }
}
