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

    /// <summary>
    /// The program contains a copy of some pages. It waits four seconds for the server, and for other pages eleven seconds.
    /// </summary>
    [Theory]
    [InlineData("terms", "Be kind to hens.", 5)]
    [InlineData("store", "Try again", 12)]
    public void ALocalCopyIsShownIfTheServerIsSilent(string page, string expectedText, double secondsUntilVisible)
    {
        WebGateway.Handler = new SilentServer();
        var browser = new SimulatedBrowser(
            readOwnCopy: static (url, _) => Task.FromResult(url.AbsolutePath == "/terms" ? "Be kind to hens." : null));
        browser.Open($"https://pages.example/{page}");
        _host.Run(3);
        Assert.False(IsVisible(expectedText));

        _host.Run(secondsUntilVisible - 3);
        Assert.True(WaitForText(expectedText));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALocalCopyIsShownIfTheServerSendsNoPage(bool isCorrupt)
    {
        WebGateway.Handler = new FaultyServer(isCorrupt);
        var browser = new SimulatedBrowser(readOwnCopy: static (_, _) => Task.FromResult<string?>("Be kind to hens."));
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
