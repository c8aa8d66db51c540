/*
 * Runs the transfer requests of the Apple sign-in service against the embedded backend. The
 * constructor gives the current user two transfers, and RequestTransfers turns the service's
 * callbacks into a text that tests can compare. TakeRequestedPaths returns the paths requested
 * since its previous call, which shows when the game authenticates again. ResponseModifier sits
 * between the game and the backend to alter what the game receives.
 */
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
    /// <summary>
    /// The key must be the one that the service uses. With another key,
    /// AnInvalidStoredTokenIsReplaced would still pass, because a missing token leads to
    /// authentication as well.
    /// </summary>
    private const string TokenKey = "PublisherMigrationAuthToken";
    private const string TransfersPath = "/get-transfers-for-user";
    private const string AuthenticationPath = "/authenticate";

    /// <summary>The transfers before the game has completed them, each with the old ID, the new ID and the status.</summary>
    private const string InitialTransfers = "a b GENERATED, c d FAILED";
    /// <summary>
    /// Completion changes only the transfer that was GENERATED. The FAILED one keeps its status.
    /// </summary>
    private const string CompletedTransfers = "a b COMPLETED, c d FAILED";

    /// <summary>
    /// The records belong to the current user's ID, and their order is the order in the expected
    /// texts.
    /// </summary>
    public TransferTests() => Backend.Records<JsonArray>("transfers").Set(
        GetService<IUserService>().GetUserId(),
        [
            new JsonObject { ["oldSIWAId"] = "a", ["newSIWAId"] = "b", ["status"] = "GENERATED" },
            new JsonObject { ["oldSIWAId"] = "c", ["newSIWAId"] = "d", ["status"] = "FAILED" },
        ]);

    /// <summary>The token is valid for one hour.</summary>
    [Fact]
    public void TheTokenIsStoredUntilItExpires()
    {
        // No token exists yet, so the first request authenticates. Completing the transfers reuses
        // that token, so the two calls cause a single authentication.
        Assert.Equal(InitialTransfers, RequestTransfers());
        Assert.Equal(CompletedTransfers, RequestTransfers(isComplete: true));
        Assert.Equal([AuthenticationPath, TransfersPath, "/complete-for-user"], TakeRequestedPaths());

        // After a restart the token can come only from storage, so the game goes straight to the
        // transfers.
        RestartGame();
        Assert.Equal(CompletedTransfers, RequestTransfers());
        Assert.Equal([TransfersPath], TakeRequestedPaths());

        // Once the clock has moved by the token's full lifetime, the stored token no longer counts
        // and the game authenticates again.
        Host.Now += TimeSpan.FromHours(1);
        Assert.Equal(CompletedTransfers, RequestTransfers());
        Assert.Equal([AuthenticationPath, TransfersPath], TakeRequestedPaths());
    }

    [Fact]
    public void TheTokenIsNeitherLoggedNorStoredInPlainText()
    {
        // The detailed level makes the service log its responses. The check for the response
        // message proves that, since a missing token in an empty log would prove nothing.
        Logger.GlobalSettings.Level = LogLevel.Debug;
        RequestTransfers();
        var token = GetService<IPersistencyService>().GetString(TokenKey, null)!;
        // Saving first puts the preferences on disk, where the search below can see them.
        Preferences.Save();
        Assert.True(Console.Contains("Response received from service SocialNetworkService"));
        Assert.False(Console.Contains(token));
        var files = Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories);
        // Assert.All passes for an empty list, so the test must know that there are files to
        // search.
        Assert.NotEmpty(files);
        // Latin-1 turns each byte into one character, so ASCII text can be found even in binary
        // files.
        Assert.All(files, file =>
            Assert.DoesNotContain(token, Encoding.Latin1.GetString(AtomicFile.ReadBytes(file)), StringComparison.Ordinal));
    }

    /// <summary>The first payload lacks its Base64 padding, the second is not JSON, and the other texts are not tokens.</summary>
    [Theory]
    [InlineData("a.eyJleHAiOjk5OTk5OTk5OTk5fQ.c")]
    [InlineData("a.eggs.c")]
    [InlineData("eyJleHAiOjk5OTk5OTk5OTk5fQ==")]
    [InlineData("")]
    public void AnInvalidStoredTokenIsReplaced(string storedToken)
    {
        GetService<IPersistencyService>().SetString(TokenKey, storedToken, flush: true);
        Assert.Equal(InitialTransfers, RequestTransfers());
        Assert.Equal(AuthenticationPath, TakeRequestedPaths()[0]);
    }

    /// <summary>The server signs its responses, so the game detects each change.</summary>
    [Theory]
    [InlineData("\"a\"", "\"x\"")]
    [InlineData("FAILED", "COMPLETED")]
    [InlineData("\"responseTimestamp\":", "\"responseTimestamp\":1")]
    [InlineData("\"header\"", "\"footer\"")]
    [InlineData("\"status\":\"ok\",", "")]
    [InlineData("\"transfers\":[", "\"transfers\":[null,")]
    [InlineData("[{", "{")]
    public void AModifiedResponseIsAFailure(string originalText, string changedText)
    {
        // The modifier wraps the present handler, so requests still reach the backend. Replacing
        // FAILED with COMPLETED, for example, leaves valid JSON that only the signature can
        // expose. A text that does not occur would leave the response intact, and the test would
        // fail.
        SharedHttp.Handler = new ResponseModifier(SharedHttp.Handler!, originalText, changedText);
        Assert.Equal("failed", RequestTransfers());
    }

    /// <summary>Requests the player's transfers and returns a description of them, or "failed".</summary>
    /// <param name="isComplete">Whether to mark the transfers as completed.</param>
    private string RequestTransfers(bool isComplete = false)
    {
        // Null means that neither callback has run. An empty list of transfers gives an empty
        // text, which still ends the wait.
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

    /// <summary>Replaces a text in each response that contains transfers.</summary>
    private sealed class ResponseModifier(HttpMessageHandler server, string originalText, string changedText) : DelegatingHandler(server)
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var response = await base.SendAsync(request, cancellationToken);
            // The authentication response passes unchanged, so a failure comes from the transfers
            // alone.
            if (request.RequestUri!.AbsolutePath == TransfersPath)
            {
                var responseBody = await response.Content.ReadAsStringAsync(cancellationToken);
                response.Content = new StringContent(responseBody.Replace(originalText, changedText, StringComparison.Ordinal));
            }

            return response;
        }
    }
}
