/*
 * Checks that SimulatedServerClient.FetchText answers an unusable link with null instead of an
 * exception.
 */
using Nexo;
using Outside.Simulation;
using Xunit;

namespace Outside.Tests;

public sealed class SimulatedServerClientTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    /// <summary>Simulated e-mails can contain such links.</summary>
    [Theory]
    [InlineData("the barn")]
    [InlineData("https://")]
    public void FetchTextReturnsNullForAnInvalidUrl(string link)
    {
        var page = SimulatedServerClient.FetchText(link);
        // The task must already be complete on return, without any frame being run.
        Assert.True(page.IsCompletedSuccessfully);
        Assert.Null(page.Result);
    }
}
