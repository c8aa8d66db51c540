using System.Net;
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
    public static TheoryData<string> InvalidResponses { get; } =
        ["", "eggs", "[]", "5", "null", "{}", """{"data":null}""", """{"data":{}}""", """{"data":[null]}""", """{"data":[5]}""", """{"data":[{}]}""",
            """{"data":[{"id":null,"user":{},"score":1}]}""", """{"data":[{"user":{"id":"1"},"score":"many"}]}"""];

    [Theory]
    [MemberData(nameof(InvalidResponses))]
    public void AnInvalidResponseIsAFailure(string raw)
    {
        var service = StartFacebook();
        PlatformServices.SocialNetwork = ScriptedFake<ISocialNetwork>.CreateInstance((operation, arguments) =>
        {
            if (operation == nameof(ISocialNetwork.CallApi))
            {
                ((Action<SocialResponse>)arguments[3]!)(new SocialResponse(Raw: raw));
            }

            return null;
        });
        var failures = 0;
        _ = new GetMe(limitedLogin: false, static _ => Assert.Fail("Nobody is there."), _ => failures++, detailed: false);
        _ = new GetFriends(limitedLogin: false, static _ => Assert.Fail("Nobody is there."), _ => failures++);
        _ = new Vrelworks.Framework.Services.Facebook.Permissions(static _ => Assert.Fail("Nothing is allowed."), () => failures++);
        service.GetScore("1", static _ => Assert.Fail("Nobody has a score."), () => failures++);
        Assert.Equal(4, failures);
    }

    [Fact]
    public void AnOfflineErrorArrivesInALaterFrame()
    {
        StartFacebook();
        WebGateway.Handler = new OfflineHandler();
        var errors = new List<string?>();
        Network.CallApi(HttpMethod.Get, "/me", form: null, response => errors.Add(response.Error));
        Network.LogInWithReadPermissions([], login => errors.Add(login.Error));
        Assert.Empty(errors);
        WaitFor(() => errors.Count == 2);
        Assert.DoesNotContain(null, errors);
    }

    [Fact]
    public void ScoresAreSortedAndCachedForAnHour()
    {
        var service = StartFacebook("user_friends");
        SignIn();
        WaitFor(() => service.GetFriends() != null);
        Backend.Records<long>("network scores").Set("1003", 900);
        var updates = 0;
        service.OnScoreUpdate += (_, _) => updates++;
        WaitForCallback(end => service.SetScore(500, end, null));
        Assert.Equal(1, updates);

        _ = TakeRequestedPaths();
        Assert.Equal(["900 Cleo Clover", "500 Ada Appleyard"], GetScores());
        Assert.Equal(500, GetScore());
        Assert.Single(TakeRequestedPaths());
        Backend.Records<long>("network scores").Set("1001", 700);
        Assert.Equal(500, GetScore());
        Host.Now += TimeSpan.FromHours(1);
        Assert.Equal(700, GetScore());
        Assert.Single(TakeRequestedPaths());

        Host.Now += TimeSpan.FromHours(1);
        WaitForCallback(end => service.SetScore(0, end, null));
        WaitForCallback(end => service.GetScore("1002", null, end));

        string[] GetScores()
        {
            string[]? scores = null;
            service.GetScoredFriends(true, friends => scores = [.. friends.Select(static friend => $"{friend.Score} {friend.Name}")], null);
            WaitFor(() => scores != null);
            return scores!;
        }

        long GetScore()
        {
            long? score = null;
            service.GetMyScore(receivedScore => score = receivedScore, null);
            WaitFor(() => score != null);
            return score!.Value;
        }
    }

    [Theory]
    [InlineData(false, "1002", true)]
    [InlineData(true, "1002", false)]
    [InlineData(true, "1001", true)]
    public void OnlyPicturesOfPermittedPeopleAreLoaded(bool isTrackingDenied, string personId, bool isLoaded)
    {
        IsTrackingDenied = isTrackingDenied;
        var service = StartFacebook();
        SignIn();
        Assert.Equal(isLoaded ? (200, 200) : null, LoadPicture(service, personId));
        Assert.Equal(isLoaded ? (200, 200) : null, LoadPicture(service, personId));
        Assert.Equal(isLoaded ? 1 : 0, TakeRequestedPaths().Count(static path => path.EndsWith("/picture", StringComparison.Ordinal)));

        // The picture's URL contains the player's token.
        Assert.DoesNotContain(Console.Lines, line => line.Contains(service.GetCurrentAccessToken()!, StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(SKEncodedImageFormat.Jpeg, 60, true)]
    [InlineData(SKEncodedImageFormat.Png, 8, false)]
    [InlineData(null, 60, false)]
    public void OnlyValidPicturesAreAccepted(SKEncodedImageFormat? format, int size, bool isLoaded)
    {
        var service = StartFacebook();
        SignIn();
        using var bitmap = new SKBitmap(size, size);
        var bytes = format == null ? "no picture"u8.ToArray() : bitmap.Encode(format.Value, 90).ToArray();
        WebGateway.Handler = new PictureServer(bytes);
        Assert.Equal(isLoaded ? (size, size) : null, LoadPicture(service, "1002"));
    }

    private (int, int)? LoadPicture(IFacebookService service, string personId)
    {
        (int, int)? size = null;
        WaitForCallback(end => service.GetPicture(
            personId,
            picture =>
            {
                size = (picture.Width, picture.Height);
                end();
            },
            end));
        return size;
    }

    /// <summary>Waits until the started operation calls back.</summary>
    private void WaitForCallback(Action<Action> start)
    {
        var isCalledBack = false;
        start(() => isCalledBack = true);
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
