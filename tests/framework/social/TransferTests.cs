using System.Text;
using System.Text.Json.Nodes;
using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests.Social;

/// <summary>Under which new identifiers players sign in with Apple since their game has another publisher.</summary>
public sealed class TransferTests : TransferTest
{
    private const string TokenKey = "PublisherMigrationAuthToken";

    public TransferTests() => World.Records<JsonArray>("transfers").Set(
        Service<IUserService>().GetUserId(),
        [
            new JsonObject { ["oldSIWAId"] = "a", ["newSIWAId"] = "b", ["status"] = "GENERATED" },
            new JsonObject { ["oldSIWAId"] = "c", ["newSIWAId"] = "d", ["status"] = "FAILED" },
        ]);

    [Fact]
    public void TheTokenServesOverRestartsUntilItExpiresAndNobodyReadsIt()
    {
        Logger.GlobalSettings.Level = LogLevel.Debug;
        Assert.Equal("a b GENERATED, c d FAILED", Ask());
        Assert.Equal("a b COMPLETED, c d FAILED", Ask(isComplete: true));
        Assert.Equal(["/authenticate", "/get-transfers-for-user", "/complete-for-user"], Paths);

        Restart();
        Assert.Equal("a b COMPLETED, c d FAILED", Ask());
        Assert.Equal(["/get-transfers-for-user"], Paths);

        var token = Service<IPersistencyService>().GetString(TokenKey, null)!;
        Preferences.Save();
        Assert.DoesNotContain(Console.All, line => line.Contains(token, StringComparison.Ordinal));
        Assert.Contains(Console.All, static line => line.Contains("Response received from service SocialNetworkService", StringComparison.Ordinal));
        Assert.All(Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories), file =>
            Assert.DoesNotContain(token, Encoding.Latin1.GetString(AtomicFile.ReadBytes(file)), StringComparison.Ordinal));

        Host.Now += TimeSpan.FromHours(1);
        Assert.Equal("a b COMPLETED, c d FAILED", Ask());
        Assert.Equal(["/authenticate", "/get-transfers-for-user"], Paths);
    }

    [Theory]
    [InlineData("a.eyJleHAiOjk5OTk5OTk5OTk5fQ.c")]
    [InlineData("a.eggs.c")]
    [InlineData("eyJleHAiOjk5OTk5OTk5OTk5fQ==")]
    [InlineData("")]
    public void AnythingElseThanATokenIsReplaced(string stored)
    {
        Service<IPersistencyService>().SetString(TokenKey, stored, true);
        Assert.Equal("a b GENERATED, c d FAILED", Ask());
        Assert.Equal("/authenticate", Paths[0]);
    }

    [Theory]
    [InlineData("\"a\"", "\"x\"")]
    [InlineData("FAILED", "COMPLETED")]
    [InlineData("\"responseTimestamp\":", "\"responseTimestamp\":1")]
    [InlineData("\"header\"", "\"footer\"")]
    [InlineData("\"status\":\"ok\",", "")]
    [InlineData("\"transfers\":[", "\"transfers\":[null,")]
    [InlineData("[{", "{")]
    public void AnAnswerWithOneChangedValueIsAFailure(string value, string changed)
    {
        WebGateway.Handler = new Changer(WebGateway.Handler!, value, changed);
        Assert.Equal("failed", Ask());
    }

    private string Ask(bool isComplete = false)
    {
        string? end = null;
        (isComplete ? Apple.CompleteSIWATransfersForUser : (Action<Action<Vrelworks.Framework.Services.AppleSignIn.SIWATransferEventArgs>?, Action?>)Apple.GetSIWATransfersForUser)(
            answer => end = string.Join(", ", answer.Transfers.Select(static transfer => $"{transfer.oldSIWAId} {transfer.newSIWAId} {transfer.status}")),
            () => end = "failed");
        Await(() => end != null);
        return end!;
    }

    private sealed class Changer(HttpMessageHandler server, string value, string changed) : DelegatingHandler(server)
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var answer = await base.SendAsync(request, cancellationToken);
            if (request.RequestUri!.AbsolutePath == "/get-transfers-for-user")
            {
                answer.Content = new StringContent((await answer.Content.ReadAsStringAsync(cancellationToken)).Replace(value, changed, StringComparison.Ordinal));
            }

            return answer;
        }
    }
}
