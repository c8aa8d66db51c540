using Publisher.Tests.Services;
using Quenza.Core;
using Quenza.Core.Net;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests;

/// <summary>The client of the README, word for word.</summary>
public sealed class ReadmeTests : ServiceClientTestBase
{
    [Fact]
    public void TheReadmeClientSendsItsRequest()
    {
        var builder = new Qdk.Builder(new QdkSettings("77", "1"));
        builder.Set<ServiceClientBase>(Services);
        builder.SetFactory(static container => new GuestBook(container.Get<ServiceClientBase>()));
        Services.SetSession(CreateSession());

        var response = builder.Build(true).Get<GuestBook>().Write("summer", "What a harvest!");
        Assert.Equal(
            ("POST", $"{BaseUrl}guestbook/v1/summer/entries", """{"text":"What a harvest!"}"""),
            (LastAttempt.Method, LastAttempt.Url, LastRequestBody));

        Respond(200, """{"status_code":0}""");
        Assert.True(response.Result.IsSuccessful);
    }

    [Fact]
    public void TheReadmeContainsThisClient() => Assert.Empty(ReadmeExamples.Missing("../../publisher/README.md"));

    /// <summary>Writes into the guest book and reads it, for the player who is signed in.</summary>
    public sealed class GuestBook(ServiceClientBase services)
    {
        public Task<ServiceClientResult<string>> Write(string page, string text) =>
            services.RequestString($"guestbook/v1/{page}/entries", WebMethod.Post, new Dictionary<string, object?> { ["text"] = text })
                .CallbackDisposeRequestOnSuccess();

        public Task<ServiceClientResult<string>> Read(string page) =>
            services.RequestString($"guestbook/v1/{page}/entries", WebMethod.Get).CallbackDisposeRequestOnSuccess();
    }
}
