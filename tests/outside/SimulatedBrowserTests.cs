using System.IO.Compression;
using System.Text;
using Nexo;
using Outside.Pages;
using Xunit;

namespace Outside.Tests;

/// <summary>Tests which page the simulated browser shows if a server fails.</summary>
public sealed class SimulatedBrowserTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ALocalCopyIsShownIfTheServerIsSilentForFourSeconds()
    {
        SharedHttp.Handler = new SilentServer();
        var browser = new SimulatedBrowser(readLocalCopy: static (_, _) => Task.FromResult<string?>("Be kind to hens."));
        browser.Open("https://pages.example/terms");
        _host.Run(3);
        Assert.False(IsVisible("Be kind to hens."));

        _host.Run(2);
        Assert.True(WaitForText("Be kind to hens."));
    }

    [Fact]
    public void APageWithoutLocalCopyFailsIfTheServerIsSilentForTenSeconds()
    {
        SharedHttp.Handler = new SilentServer();
        var browser = new SimulatedBrowser(readLocalCopy: static (_, _) => Task.FromResult<string?>(null));
        browser.Open("https://pages.example/store");
        _host.Run(9);
        Assert.False(IsVisible("Try again"));

        _host.Run(2);
        Assert.True(WaitForText("Try again"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALocalCopyIsShownIfTheServerSendsNoPage(bool isCorrupt)
    {
        SharedHttp.Handler = new FaultyServer(isCorrupt);
        var browser = new SimulatedBrowser(readLocalCopy: static (_, _) => Task.FromResult<string?>("Be kind to hens."));
        browser.Open("https://pages.example/terms");
        Assert.True(WaitForText("Be kind to hens."));
    }

    private static bool IsVisible(string text) => Scene.FindAll<Label>().Any(label => label.Text == text);

    /// <summary>Runs frames until the text is visible. Returns false if it does not appear within 5 seconds.</summary>
    private bool WaitForText(string text) => SpinWait.SpinUntil(
        () =>
        {
            _host.RunFrames();
            return IsVisible(text);
        },
        TimeSpan.FromSeconds(5));

    /// <summary>Responds to every request with JSON instead of a page, or with data that cannot be decompressed.</summary>
    private sealed class FaultyServer(bool isCorrupt) : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            Task.FromResult(new HttpResponseMessage
            {
                Content = isCorrupt
                    ? new StreamContent(new GZipStream(new MemoryStream("Be good to cows."u8.ToArray()), CompressionMode.Decompress))
                    : new StringContent("{}", Encoding.UTF8, "application/json"),
            });
    }

    private sealed class SilentServer : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            await Task.Delay(Timeout.InfiniteTimeSpan, cancellationToken);
            return new HttpResponseMessage();
        }
    }
}
