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
    public void WhatTheProgramHasItselfCanBeReadBeforeASilentServer(string page, string shown)
    {
        WebGateway.Handler = new SilentServer();
        new SimulatedBrowser(readOwnCopy: static (address, _) => Task.FromResult(address.AbsolutePath == "/terms" ? "Be kind to hens." : null))
            .Open($"https://pages.example/{page}");
        _host.Run(3);
        Assert.False(Sees(shown));
        _host.Run(shown == "Try again" ? 9 : 2);
        Assert.True(SpinWait.SpinUntil(
            () =>
            {
                _host.RunFrames();
                return Sees(shown);
            },
            TimeSpan.FromSeconds(5)));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AServerThatConfusesItsPagesDoesNotHideThoseOfTheProgram(bool saysThatTheyArePacked)
    {
        WebGateway.Handler = new ConfusedServer(saysThatTheyArePacked);
        new SimulatedBrowser(readOwnCopy: static (_, _) => Task.FromResult<string?>("Be kind to hens.")).Open("https://pages.example/terms");
        Assert.True(SpinWait.SpinUntil(
            () =>
            {
                _host.RunFrames();
                return Sees("Be kind to hens.");
            },
            TimeSpan.FromSeconds(5)));
    }

    private static bool Sees(string text) => Scene.FindAll<Label>().Any(label => label.Text == text);

    /// <summary>Answers with a store, whatever it is asked for, or with what cannot be unpacked.</summary>
    private sealed class ConfusedServer(bool saysThatTheyArePacked) : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            Task.FromResult(new HttpResponseMessage
            {
                Content = saysThatTheyArePacked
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
