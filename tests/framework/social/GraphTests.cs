/*
 * Checks how requests for profiles, friends, permissions, scores and pictures end, both when the
 * network answers properly and when it does not. Most tests start the service, sign a player in
 * and then wait with WaitFor or WaitForCallback, because responses arrive in later frames. Bad
 * answers come from a scripted network, a fault in the backend or a replaced SharedHttp.Handler.
 * Each of these is put in place only after the service has started, so that the start itself still
 * meets a working network.
 */
using System.Net;
using Backend;
using Nexo;
using Outside;
using Outside.Social;
using SkiaSharp;
using Vrelworks.Framework.Services.Facebook;
using Xunit;

namespace Framework.Tests.Social;

/// <summary>Tests requests for people, scores and pictures from the social network.</summary>
public sealed class GraphTests : SocialTest
{
    /// <summary>
    /// The bodies range from text that is not JSON, through wrong root values and missing lists, to
    /// entries with wrong fields. A body belongs here only if all four requests of the test must
    /// reject it, because each of them receives the same one.
    /// </summary>
    public static TheoryData<string> InvalidResponses { get; } =
    [
        "", "eggs", "[]", "5", "null", "{}",
        """{"data":null}""", """{"data":{}}""", """{"data":[null]}""", """{"data":[5]}""", """{"data":[{}]}""",
        """{"data":[{"id":null,"user":{},"score":1}]}""", """{"data":[{"user":{"id":"1"},"score":"many"}]}""",
    ];

    [Theory]
    [MemberData(nameof(InvalidResponses))]
    public void AnInvalidResponseIsAFailure(string responseBody)
    {
        var service = StartFacebook();
        PlatformServices.SocialNetwork = ScriptedFake<ISocialNetwork>.CreateInstance((operation, arguments) =>
        {
            // The fake answers inside the call itself, so all callbacks have run when the
            // constructors and GetScore return. That is why the count is checked below without
            // waiting.
            if (operation == nameof(ISocialNetwork.CallApi))
            {
                var onResponse = (Action<SocialResponse>)arguments[^1]!;
                onResponse(new SocialResponse(Raw: responseBody));
            }

            return null;
        });

        // Each of these objects sends its request when it is created.
        var failureCount = 0;
        _ = new GetMe(limitedLogin: false, static _ => Assert.Fail("There is no profile."), _ => failureCount++, detailed: false);
        _ = new GetFriends(limitedLogin: false, static _ => Assert.Fail("There are no friends."), _ => failureCount++);
        _ = new Vrelworks.Framework.Services.Facebook.Permissions(
            static _ => Assert.Fail("There are no permissions."), () => failureCount++);
        service.GetScore("1", static _ => Assert.Fail("There is no score."), () => failureCount++);
        Assert.Equal(4, failureCount);
    }

    [Fact]
    public void AnOfflineErrorArrivesInALaterFrame()
    {
        StartFacebook();
        SharedHttp.Handler = new OfflineHandler();
        var errors = new List<string?>();
        // The handler throws during the call, yet neither method may pass that on to its caller or
        // invoke its callback before it returns. The list must therefore still be empty right
        // after both calls.
        Network.CallApi(HttpMethod.Get, "/me", form: null, response => errors.Add(response.Error));
        Network.LogInWithReadPermissions([], login => errors.Add(login.Error));
        Assert.Empty(errors);
        WaitFor(() => errors.Count == 2);
        // A response without an error would add null to the list, so this rules out that one of
        // the two calls counts as a success.
        Assert.DoesNotContain(null, errors);
    }

    [Fact]
    public void ChangingTheScoreIsReportedToTheGame()
    {
        var service = StartFacebook();
        SignIn();
        var updateCount = 0;
        // The listener is added after the sign-in, so only updates caused by SetScore are counted.
        service.OnScoreUpdate += (_, _) => updateCount++;
        WaitForCallback(onComplete => service.SetScore(500, onComplete, null));
        Assert.Equal(1, updateCount);
    }

    [Fact]
    public void TheLoginPageOfAPublicNetworkDoesNotConfirmAScore()
    {
        var service = StartFacebook();
        SignIn();
        // The status is 200, so a check of the status alone would take this page for a success.
        // The service has to look at the body to notice that nothing was saved.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "me/scores", Status = 200, Body = "<html>Please log in.</html>" });
        WaitForCallback(onFailure => service.SetScore(500, static () => Assert.Fail("The score was not saved."), onFailure));
    }

    [Fact]
    public void ScoresAreSortedAndCachedForAnHour()
    {
        var service = StartFacebook("user_friends");
        SignIn();
        WaitFor(() => service.GetFriends() != null);
        var scores = Backend.Records<long>("network scores");
        // This score goes straight into the backend, so the service can learn of it only through a
        // request.
        scores.Set(CleoId, 900);
        WaitForCallback(onComplete => service.SetScore(500, onComplete, null));

        // Drops the paths requested so far, for the sign-in, the friends and the saved score, so
        // that the next check counts only requests for scores.
        _ = TakeRequestedPaths();
        Assert.Equal(["900 Cleo Clover", "500 Ada Appleyard"], GetScoresOfFriends());
        Assert.Equal(500, GetPlayerScore());
        // One request serves both calls: the player's own 500 comes from the scores that were
        // loaded for the list of friends.
        Assert.Single(TakeRequestedPaths());

        // The new score is loaded only after an hour.
        scores.Set(AdaId, 700);
        Assert.Equal(500, GetPlayerScore());
        Host.Now += TimeSpan.FromHours(1);
        Assert.Equal(700, GetPlayerScore());
        // Covers both reads since the last check. The one before the hour passed returned the old
        // 500 without a request, and the one after it sent the single request that found 700.
        Assert.Single(TakeRequestedPaths());

        string[] GetScoresOfFriends()
        {
            string[]? descriptions = null;
            service.GetScoredFriends(
                includeSelf: true, friends => descriptions = [.. friends.Select(static friend => $"{friend.Score} {friend.Name}")], null);
            WaitFor(() => descriptions != null);
            return descriptions!;
        }

        long GetPlayerScore()
        {
            long? score = null;
            service.GetMyScore(receivedScore => score = receivedScore, null);
            WaitFor(() => score != null);
            return score!.Value;
        }
    }

    [Fact]
    public void ALateResponseDoesNotChangeTheScoreOfTheNextPlayer()
    {
        var heldRequests = HoldRequests("/me/scores");
        var service = StartFacebook();
        SignIn();
        var isSaved = false;
        service.SetScore(500, () => isSaved = true, null);
        // The request must have left while Ada was signed in. If she signed out earlier, the test
        // would not cover a response that arrives during Bruno's session.
        WaitFor(() => heldRequests.IsAnySent);
        service.Logout();
        SignInAs(BrunoId);
        heldRequests.Release();
        WaitFor(() => isSaved);
        // Bruno has no score, so loading it must fail. If the late response had stored Ada's 500
        // as the current player's score, the call would succeed and this wait would never see its
        // callback.
        WaitForCallback(onFailure => service.GetMyScore(null, onFailure));
    }

    /// <summary>The responses of the network do not contain scores of 0.</summary>
    [Fact]
    public void AMissingScoreIsAFailure()
    {
        var service = StartFacebook("user_friends");
        SignIn();
        // Saving 0 must still succeed, although such a score does not show up in later responses.
        // The next line then asks for Bruno, for whom this test has saved nothing.
        WaitForCallback(onComplete => service.SetScore(0, onComplete, null));
        WaitForCallback(onFailure => service.GetScore(BrunoId, null, onFailure));
    }

    /// <summary>After a limited login, the game may load only the player's own picture.</summary>
    [Theory]
    [InlineData(false, BrunoId, true)]
    [InlineData(true, BrunoId, false)]
    [InlineData(true, AdaId, true)]
    public void OnlyPicturesOfPermittedPeopleAreLoaded(bool isTrackingDenied, string personId, bool isPermitted)
    {
        // Must be set before the sign-in, because the kind of login is chosen then and a later
        // change has no effect until the player logs out.
        IsTrackingDenied = isTrackingDenied;
        var service = StartFacebook();
        SignIn();

        // The service requests pictures of this size.
        (int, int)? expectedSize = isPermitted ? (200, 200) : null;
        Assert.Equal(expectedSize, LoadPicture(service, personId));

        // The picture is cached, so the second call sends no request.
        Assert.Equal(expectedSize, LoadPicture(service, personId));
        // Counts the requests of both loads together. With tracking allowed, Bruno's picture gives
        // 1, as the second load uses the cache; after a limited login it gives 0, as the service
        // refuses before it sends anything.
        var pictureRequestCount = TakeRequestedPaths().Count(static path => path.EndsWith("/picture", StringComparison.Ordinal));
        Assert.Equal(isPermitted ? 1 : 0, pictureRequestCount);

        // The picture's URL contains the player's token.
        Assert.False(Console.Contains(service.GetCurrentAccessToken()!));
    }

    /// <summary>
    /// The format is null if the response is not a picture. For people without a picture, the network returns a placeholder of 8 by 8
    /// pixels.
    /// </summary>
    [Theory]
    [InlineData(SKEncodedImageFormat.Jpeg, 60, true)]
    [InlineData(SKEncodedImageFormat.Png, 8, false)]
    [InlineData(null, 60, false)]
    public void OnlyValidPicturesAreAccepted(SKEncodedImageFormat? format, int size, bool isAccepted)
    {
        var service = StartFacebook();
        SignIn();
        using var bitmap = new SKBitmap(size, size);
        var responseBody = format == null ? "no picture"u8.ToArray() : bitmap.Encode(format.Value, quality: 90).ToArray();
        // Replaced only after the sign-in, because this handler answers every request with the
        // same bytes, which would break the login as well.
        SharedHttp.Handler = new PictureServer(responseBody);
        // A JPEG of 60 by 60 gives (60, 60). The PNG of 8 by 8 gives null although it can be
        // decoded, because its size marks it as the placeholder.
        Assert.Equal(isAccepted ? (size, size) : null, LoadPicture(service, BrunoId));
    }

    /// <summary>Loads the picture of a person and returns its size, or null if this failed.</summary>
    private (int Width, int Height)? LoadPicture(IFacebookService service, string personId)
    {
        (int, int)? size = null;
        // The failure callback also ends the wait, so a refused picture leaves the size null
        // instead of blocking the test.
        WaitForCallback(onComplete => service.GetPicture(
            personId,
            picture =>
            {
                size = (picture.Width, picture.Height);
                onComplete();
            },
            onComplete));
        return size;
    }

    /// <summary>Starts an operation and waits until it calls the function that it receives.</summary>
    private void WaitForCallback(Action<Action> startOperation)
    {
        // The flag also covers an operation that calls back before startOperation returns; the
        // wait then ends at once.
        var isCalledBack = false;
        startOperation(() => isCalledBack = true);
        WaitFor(() => isCalledBack);
    }

    private sealed class OfflineHandler : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            throw new HttpRequestException(HttpRequestError.NameResolutionError);
    }

    private sealed class PictureServer(byte[] picture) : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            Task.FromResult(new HttpResponseMessage(HttpStatusCode.OK) { Content = new ByteArrayContent(picture) });
    }
}
