using System.IO.Compression;
using System.Text;
using Nexo;
using Outside.Pages;
using Xunit;

namespace Outside.Tests;

public sealed class SimulatedBrowserTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData("terms", "Be kind to hens.")]
    [InlineData("store", "Try again")]
    public void WhatTheProgramHasItselfCanBeReadBeforeASilentServer(string page, string expected)
    {
        WebGateway.Handler = new SilentServer();
        var browser = new SimulatedBrowser(
            readOwnCopy: static (url, _) => Task.FromResult(url.AbsolutePath == "/terms" ? "Be kind to hens." : null));
        browser.Open($"https://pages.example/{page}");
        _host.Run(3);
        Assert.False(Sees(expected));

        _host.Run(expected == "Try again" ? 9 : 2);
        Assert.True(WaitFor(expected));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AServerThatConfusesItsPagesDoesNotHideThoseOfTheProgram(bool isCorrupt)
    {
        WebGateway.Handler = new ConfusedServer(isCorrupt);
        var browser = new SimulatedBrowser(readOwnCopy: static (_, _) => Task.FromResult<string?>("Be kind to hens."));
        browser.Open("https://pages.example/terms");
        Assert.True(WaitFor("Be kind to hens."));
    }

    private static bool Sees(string text) => Scene.FindAll<Label>().Any(label => label.Text == text);

    /// <summary>Runs frames until the text is visible. Returns false if it does not appear within 5 seconds.</summary>
    private bool WaitFor(string text) => SpinWait.SpinUntil(
        () =>
        {
            _host.RunFrames();
            return Sees(text);
        },
        TimeSpan.FromSeconds(5));

    /// <summary>Responds to every request with JSON instead of a page, or with data that cannot be decompressed.</summary>
    private sealed class ConfusedServer(bool isCorrupt) : HttpMessageHandler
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
