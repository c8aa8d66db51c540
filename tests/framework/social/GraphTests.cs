using System.Net;
using Nexo;
using Outside;
using Outside.Social;
using SkiaSharp;
using Vrelworks.Framework.Services.Facebook;
using Xunit;

namespace Framework.Tests.Social;

/// <summary>What the game asks the social network: people, scores and pictures.</summary>
public sealed class GraphTests : SocialTest
{
    public static TheoryData<string> OddAnswers { get; } =
        ["", "eggs", "[]", "5", "null", "{}", """{"data":null}""", """{"data":{}}""", """{"data":[null]}""", """{"data":[5]}""", """{"data":[{}]}""",
            """{"data":[{"id":null,"user":{},"score":1}]}""", """{"data":[{"user":{"id":"1"},"score":"many"}]}"""];

    [Theory]
    [MemberData(nameof(OddAnswers))]
    public void AnAnswerOfAnotherShapeIsAFailure(string raw)
    {
        var service = Begin();
        PlatformServices.SocialNetwork = Scripted<ISocialNetwork>.As((operation, arguments) =>
        {
            if (operation == nameof(ISocialNetwork.CallApi))
            {
                ((Action<SocialResponse>)arguments[3]!)(new SocialResponse(Raw: raw));
            }

            return null;
        });
        var failures = 0;
        _ = new GetMe(false, static _ => Assert.Fail("Nobody is there."), _ => failures++, false);
        _ = new GetFriends(false, static _ => Assert.Fail("Nobody is there."), _ => failures++);
        _ = new Vrelworks.Framework.Services.Facebook.Permissions(static _ => Assert.Fail("Nothing is allowed."), () => failures++);
        service.GetScore("1", static _ => Assert.Fail("Nobody has a score."), () => failures++);
        Assert.Equal(4, failures);
    }

    [Fact]
    public void EvenWithoutANetworkTheAnswerComesLater()
    {
        Begin();
        WebGateway.Handler = new NoNetwork();
        var answers = new List<string?>();
        Practice.CallApi(HttpMethod.Get, "/me", null, answer => answers.Add(answer.Error));
        Practice.LogInWithReadPermissions([], login => answers.Add(login.Error));
        Assert.Empty(answers);
        Await(() => answers.Count == 2);
        Assert.DoesNotContain(null, answers);
    }

    [Fact]
    public void ScoresOfFriendsAreSortedAndKeptForAnHour()
    {
        var service = Begin("user_friends");
        SignIn();
        Await(() => service.GetFriends() != null);
        World.Records<long>("network scores").Set("1003", 900);
        var updates = 0;
        service.OnScoreUpdate += (_, _) => updates++;
        Await(end => service.SetScore(500, end, null));
        Assert.Equal(1, updates);

        _ = Paths;
        Assert.Equal(["900 Cleo Clover", "500 Ada Appleyard"], Scores());
        Assert.Equal(500, Score());
        Assert.Single(Paths);
        World.Records<long>("network scores").Set("1001", 700);
        Assert.Equal(500, Score());
        Host.Now += TimeSpan.FromHours(1);
        Assert.Equal(700, Score());
        Assert.Single(Paths);

        Host.Now += TimeSpan.FromHours(1);
        Await(end => service.SetScore(0, end, null));
        Await(end => service.GetScore("1002", null, end));

        string[] Scores()
        {
            string[]? scores = null;
            service.GetScoredFriends(true, friends => scores = [.. friends.Select(static friend => $"{friend.Score} {friend.Name}")], null);
            Await(() => scores != null);
            return scores!;
        }

        long Score()
        {
            long? score = null;
            service.GetMyScore(given => score = given, null);
            Await(() => score != null);
            return score!.Value;
        }
    }

    [Theory]
    [InlineData(false, "1002", true)]
    [InlineData(true, "1002", false)]
    [InlineData(true, "1001", true)]
    public void NobodyGetsThePictureOfSomebodyElse(bool isTrackingDenied, string person, bool isThere)
    {
        IsTrackingDenied = isTrackingDenied;
        var service = Begin();
        SignIn();
        Assert.Equal(isThere ? (200, 200) : null, Load(service, person));
        Assert.Equal(isThere ? (200, 200) : null, Load(service, person));
        Assert.Equal(isThere ? 1 : 0, Paths.Count(static path => path.EndsWith("/picture", StringComparison.Ordinal)));

        // The address holds the player's token.
        Assert.DoesNotContain(Console.All, line => line.Contains(service.GetCurrentAccessToken()!, StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(SKEncodedImageFormat.Jpeg, 60, true)]
    [InlineData(SKEncodedImageFormat.Png, 8, false)]
    [InlineData(null, 60, false)]
    public void APictureIsWhatCanBeSeen(SKEncodedImageFormat? format, int size, bool isThere)
    {
        var service = Begin();
        SignIn();
        using var bitmap = new SKBitmap(size, size);
        var bytes = format == null ? "no picture"u8.ToArray() : bitmap.Encode(format.Value, 90).ToArray();
        WebGateway.Handler = new PictureServer(bytes);
        Assert.Equal(isThere ? (size, size) : null, Load(service, "1002"));
    }

    private (int, int)? Load(IFacebookService service, string person)
    {
        (int, int)? size = null;
        Await(end => service.GetPicture(
            person,
            picture =>
            {
                size = (picture.Width, picture.Height);
                end();
            },
            end));
        return size;
    }

    /// <summary>Waits until something calls back.</summary>
    private void Await(Action<Action> begin)
    {
        var isEnded = false;
        begin(() => isEnded = true);
        Await(() => isEnded);
    }

    private sealed class NoNetwork : HttpMessageHandler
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
