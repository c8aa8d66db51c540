/*
 * Runs the README's example client through the SDK's container and checks both the request it
 * makes and the result it returns. The nested client only builds requests, while the test base
 * supplies the service client, exposes the last attempt and lets the test play the server through
 * Respond. A second test compares the README's examples with the code.
 */
using Publisher.Tests.Services;
using Quenza.Core;
using Quenza.Core.Net;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests;

/// <summary>Tests the client in the README, which must be identical to the code here.</summary>
public sealed class ReadmeTests : ServiceClientTestBase
{
    [Fact]
    public void TheGuestBookClientSendsAnEntry()
    {
        var builder = new Qdk.Builder(new QdkSettings("77", "1"));
        builder.Set<ServiceClientBase>(Services);
        // The factory takes the service client registered just before, so the example's requests
        // go through the test's own Services and can be inspected.
        builder.SetFactory(static container => new GuestBookClient(container.Get<ServiceClientBase>()));
        Services.SetSession(CreateSession());

        // The task is kept, not awaited, because the answer comes from this same thread: reading
        // Result before Respond would block.
        var request = builder.Build(validateDependencyUnions: true).Get<GuestBookClient>().AddEntry("summer", "What a harvest!");
        Assert.Equal("POST", LastAttempt.Method);
        Assert.Equal($"{BaseUrl}guestbook/v1/summer/entries", LastAttempt.Url);
        Assert.Equal("""{"text":"What a harvest!"}""", LastRequestBody);

        Respond(200, """{"status_code":0}""");
        Assert.True(request.Result.IsSuccessful);
    }

    [Fact]
    public void TheReadmeContainsThisExample() => Assert.Empty(ReadmeExamples.FindMissing("../../publisher/README.md"));

    /// <summary>Reads and writes the guest book on behalf of the signed-in player.</summary>
    public sealed class GuestBookClient(ServiceClientBase serviceClient)
    {
        public Task<ServiceClientResult<string>> AddEntry(string page, string text)
        {
            var body = new Dictionary<string, object?> { ["text"] = text };
            return serviceClient
                .RequestString($"guestbook/v1/{page}/entries", WebMethod.Post, body)
                .CallbackDisposeRequestOnSuccess();
        }

        public Task<ServiceClientResult<string>> GetEntries(string page) => serviceClient
            .RequestString($"guestbook/v1/{page}/entries", WebMethod.Get)
            .CallbackDisposeRequestOnSuccess();
    }
}
