/*
 * Checks that PracticeServer.Read gives null for links that are no complete web address.
 */
using Nexo;
using Outside.Practice;
using Xunit;

namespace Outside.Tests;

public sealed class PracticeServerTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    /// <summary>Such a link may stand in a letter.</summary>
    [Theory]
    [InlineData("the barn")]
    [InlineData("https://")]
    public void WhatIsNoAddressDoesNotAnswer(string link)
    {
        var page = PracticeServer.Read(link);
        // Checked before Result is read, which would block on an unfinished task.
        Assert.True(page.IsCompletedSuccessfully);
        Assert.Null(page.Result);
    }
}
