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

    /// <param name="mediaType">
    /// The media type of the response, which is HTML if it comes from the login page of a public network. Null for a response that cannot
    /// be decompressed.
    /// </param>
    [Theory]
    [InlineData("application/json")]
    [InlineData("text/html")]
    [InlineData(null)]
    public void ALocalCopyIsShownIfTheServerSendsNoPage(string? mediaType)
    {
        SharedHttp.Handler = new FaultyServer(mediaType);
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

    /// <summary>Responds to every request with another type of content than a page, or with data that cannot be decompressed.</summary>
    private sealed class FaultyServer(string? mediaType) : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            Task.FromResult(new HttpResponseMessage
            {
                Content = mediaType == null
                    ? new StreamContent(new GZipStream(new MemoryStream("Be good to cows."u8.ToArray()), CompressionMode.Decompress))
                    : new StringContent("{}", Encoding.UTF8, mediaType),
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
