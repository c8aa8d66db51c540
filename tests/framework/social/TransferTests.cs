using System.Text;
using System.Text.Json.Nodes;
using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.AppleSignIn;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests.Social;

/// <summary>Tests the new Apple IDs that players receive after their game has moved to another publisher.</summary>
public sealed class TransferTests : AppleSignInTest
{
    private const string TokenKey = "PublisherMigrationAuthToken";

    public TransferTests() => Backend.Records<JsonArray>("transfers").Set(
        GetService<IUserService>().GetUserId(),
        [
            new JsonObject { ["oldSIWAId"] = "a", ["newSIWAId"] = "b", ["status"] = "GENERATED" },
            new JsonObject { ["oldSIWAId"] = "c", ["newSIWAId"] = "d", ["status"] = "FAILED" },
        ]);

    [Fact]
    public void TheTokenIsStoredEncryptedUntilItExpires()
    {
        Logger.GlobalSettings.Level = LogLevel.Debug;
        Assert.Equal("a b GENERATED, c d FAILED", RequestTransfers());
        Assert.Equal("a b COMPLETED, c d FAILED", RequestTransfers(isComplete: true));
        Assert.Equal(["/authenticate", "/get-transfers-for-user", "/complete-for-user"], TakeRequestedPaths());

        RestartGame();
        Assert.Equal("a b COMPLETED, c d FAILED", RequestTransfers());
        Assert.Equal(["/get-transfers-for-user"], TakeRequestedPaths());

        var token = GetService<IPersistencyService>().GetString(TokenKey, null)!;
        Preferences.Save();
        Assert.DoesNotContain(Console.Lines, line => line.Contains(token, StringComparison.Ordinal));
        Assert.Contains(
            Console.Lines, static line => line.Contains("Response received from service SocialNetworkService", StringComparison.Ordinal));
        Assert.All(Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories), file =>
            Assert.DoesNotContain(token, Encoding.Latin1.GetString(AtomicFile.ReadBytes(file)), StringComparison.Ordinal));

        Host.Now += TimeSpan.FromHours(1);
        Assert.Equal("a b COMPLETED, c d FAILED", RequestTransfers());
        Assert.Equal(["/authenticate", "/get-transfers-for-user"], TakeRequestedPaths());
    }

    [Theory]
    [InlineData("a.eyJleHAiOjk5OTk5OTk5OTk5fQ.c")]
    [InlineData("a.eggs.c")]
    [InlineData("eyJleHAiOjk5OTk5OTk5OTk5fQ==")]
    [InlineData("")]
    public void AnInvalidStoredTokenIsReplaced(string stored)
    {
        GetService<IPersistencyService>().SetString(TokenKey, stored, flush: true);
        Assert.Equal("a b GENERATED, c d FAILED", RequestTransfers());
        Assert.Equal("/authenticate", TakeRequestedPaths()[0]);
    }

    [Theory]
    [InlineData("\"a\"", "\"x\"")]
    [InlineData("FAILED", "COMPLETED")]
    [InlineData("\"responseTimestamp\":", "\"responseTimestamp\":1")]
    [InlineData("\"header\"", "\"footer\"")]
    [InlineData("\"status\":\"ok\",", "")]
    [InlineData("\"transfers\":[", "\"transfers\":[null,")]
    [InlineData("[{", "{")]
    public void AModifiedResponseIsAFailure(string value, string replacement)
    {
        WebGateway.Handler = new ResponseModifier(WebGateway.Handler!, value, replacement);
        Assert.Equal("failed", RequestTransfers());
    }

    private string RequestTransfers(bool isComplete = false)
    {
        string? result = null;
        if (isComplete)
        {
            Apple.CompleteSIWATransfersForUser(OnSuccess, OnFailure);
        }
        else
        {
            Apple.GetSIWATransfersForUser(OnSuccess, OnFailure);
        }

        WaitFor(() => result != null);
        return result!;

        void OnSuccess(SIWATransferEventArgs response)
        {
            var transfers = response.Transfers.Select(static transfer => $"{transfer.oldSIWAId} {transfer.newSIWAId} {transfer.status}");
            result = string.Join(", ", transfers);
        }

        void OnFailure() => result = "failed";
    }

    private sealed class ResponseModifier(HttpMessageHandler server, string value, string replacement) : DelegatingHandler(server)
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var response = await base.SendAsync(request, cancellationToken);
            if (request.RequestUri!.AbsolutePath == "/get-transfers-for-user")
            {
                response.Content = new StringContent(
                    (await response.Content.ReadAsStringAsync(cancellationToken)).Replace(value, replacement, StringComparison.Ordinal));
            }

            return response;
        }
    }
}
