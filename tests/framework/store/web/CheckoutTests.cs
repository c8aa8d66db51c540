using Nexo;
using Outside;
using Outside.Pages;
using Vrelworks.Framework.Services.QWebStore;
using Xunit;

namespace Framework.Tests.Store.Web;

/// <summary>Tests the checkout inside the game with a simulated web view.</summary>
public sealed class CheckoutTests : IDisposable
{
    private static readonly Dictionary<string, Action<FakeWebView>> CloseActions = new()
    {
        ["returns"] = static page => page.RaisePageStarted("https://store.example/STORE-RETURN/900"),
        ["has returned"] = static page => page.RaisePageFinished(200, "https://store.example/store-return/900"),
        ["fails"] = static page => page.RaiseLoadingFailed(),
        ["is closed"] = static page => page.ShouldClose!(),
    };

    private readonly HeadlessHost _host = new();
    private readonly List<FakeWebView> _webViews = [];
    private readonly WebViewCheckout _checkout = new();
    private int _closedCount;

    public CheckoutTests()
    {
        PlatformServices.CreateWebView = _ =>
        {
            _webViews.Add(new FakeWebView());
            return _webViews[^1];
        };
        _checkout.Initialize();
        _checkout.OnWebviewClosed += (_, _) => _closedCount++;
        _checkout.ShowLoadingPrefab((Func<SceneObject>)(static () => SceneObject.CreateOutsideScene("loading")));
        _checkout.OpenWebview("https://store.example/checkout");
    }

    private static bool IsLoading => SceneObject.Find("loading") != null;

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData("returns")]
    [InlineData("has returned")]
    [InlineData("fails")]
    [InlineData("is closed")]
    public void EachWayToCloseIsReportedOnceAndRestoresTheScreen(string closeAction)
    {
        _webViews[0].RaisePageFinished(200, "about:blank");
        Assert.Equal(0, _webViews[0].Alpha);
        _webViews[0].RaisePageFinished(200, "https://store.example/checkout");
        Assert.Equal(1, _webViews[0].Alpha);
        Assert.Equal(ScreenOrientation.AutoRotation, Screen.Orientation);
        _checkout.OpenWebview("https://store.example/other");

        CloseActions[closeAction](_webViews[0]);
        foreach (var laterAction in CloseActions.Values)
        {
            laterAction(_webViews[0]);
        }

        _checkout.CloseWebview();
        _host.RunFrames();
        Assert.Equal(1, _closedCount);
        Assert.Single(_webViews);
        Assert.Equal(ScreenOrientation.Portrait, Screen.Orientation);
        Assert.False(Screen.CanRotateToLandscapeLeft);
        Assert.False(IsLoading);
    }

    [Fact]
    public void APageThatDoesNotLoadCanBeClosedAfterHalfAMinute()
    {
        _host.Run(29);
        Assert.True(IsLoading);
        Assert.Equal(0, _webViews[0].Alpha);
        _host.Run(2);
        Assert.False(IsLoading);
        Assert.Equal(1, _webViews[0].Alpha);
        Assert.True(_webViews[0].ShowsToolbar);
    }

    private sealed class FakeWebView : IWebView
    {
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

        public float Alpha { get; set; } = 1;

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

        public void Destroy()
        {
        }
    }
}
