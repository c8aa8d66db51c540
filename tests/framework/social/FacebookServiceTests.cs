using Nexo;
using Outside;
using Outside.Social;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Facebook;
using Xunit;

namespace Framework.Tests.Social;

/// <summary>Who the player is on the social network, over runs.</summary>
public sealed class FacebookServiceTests : SocialTest
{
    [Fact]
    public void WhoHasSignedInIsThereAgainAtEveryStartWithoutAQuestion()
    {
        var service = Begin("email", "user_friends");
        Assert.False(service.IsBound());
        SignIn();
        Await(() => service.GetFriends() != null);
        Assert.Equal(("1001", "Ada Appleyard", true), (service.GetMe()!.Id, service.GetMe()!.Name, service.GetMe()!.IsSelf()));
        Assert.Equal(["Bruno Barley", "Cleo Clover"], service.GetFriends()!.Select(static friend => friend.Name));
        Assert.Equal("1002", service.GetFriend("1002")!.Id);

        // The next start finds the session, and one after a long time renews it.
        foreach (var days in (int[])[0, 70])
        {
            Host.Now += TimeSpan.FromDays(days);
            PlatformServices.SocialNetwork = new SimulatedNetwork { LoginOutcome = SimulatedLoginOutcome.AskPlayer };
            service = Begin("email", "user_friends");
            Await(() => service.GetMe() != null);
            Assert.True(service.IsLoggedIn());
        }

        service.Logout();
        PlatformServices.SocialNetwork = new SimulatedNetwork { LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer };
        service = Begin();
        Host.RunFrames(5);
        Assert.Equal((false, false, null), (service.IsLoggedIn(), service.IsBound(), service.GetMe()));
    }

    [Fact]
    public void NobodyIsSignedInAgainWithoutANetwork()
    {
        Begin();
        SignIn();
        Host.Now += TimeSpan.FromDays(70);
        PlatformServices.SocialNetwork = new SimulatedNetwork { LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer };
        Reachability.IsDisconnected = true;
        var service = Begin();
        Host.RunFrames(5);
        Assert.Equal((true, false), (service.IsBound(), service.IsLoggedIn()));
    }

    [Fact]
    public void WhoSignsOutWhileHeIsSignedInAgainStaysOut()
    {
        Begin();
        SignIn();
        Host.Now += TimeSpan.FromDays(70);
        PlatformServices.SocialNetwork = new SimulatedNetwork();
        var answer = new TaskCompletionSource();
        Delay = _ => answer.Task;
        var (service, ends) = (Begin(), 0);
        service.OnLoggedIn += (_, _) => ends++;
        service.OnLoginFailed += (_, _) => ends++;
        Await(() => Paths.Any(static path => path.EndsWith("/tokens", StringComparison.Ordinal)));
        service.Logout();
        answer.SetResult();
        Await(() => ends == 1);
        Assert.Equal((false, false), (service.IsBound(), service.IsLoggedIn()));
    }

    [Fact]
    public void ThePlayersDataAreLimitedAlsoWhenTheGameFailsOverTheStart()
    {
        ServiceLocator.Instance.ConfigureAsync<IFacebookService>(static service =>
            service.OnInitComplete += static (_, _) => throw new InvalidOperationException("The gate is stuck."));
        Begin();
        Assert.Equal(["LDU"], Practice.DataOptions);
    }

    [Fact]
    public void WhatTheGameMakesOfAnAnswerIsLoggedWhenItFails()
    {
        var service = Begin();
        service.Login(static () => throw new InvalidOperationException("The gate is stuck."), null);
        Await(service.IsLoggedIn);
        service.SetScore(500, static () => throw new InvalidOperationException("The cup is lost."), null);
        Await(() => Console.All.Count(static line => line.StartsWith("Exception: InvalidOperationException: The ", StringComparison.Ordinal)) == 2);
    }

    [Fact]
    public void WhoDoesNotWantToBeFollowedSignsInWithLess()
    {
        IsTrackingDenied = true;
        var service = Begin("email", "user_friends");
        SignIn();
        var proof = Practice.CurrentIdentityToken!;
        Assert.Null(Practice.CurrentAccessToken);
        Assert.Equal((true, proof.Text), (service.GetCurrentToken()!.IsLimitedLoginAuthenticationToken(), service.GetCurrentAccessToken()));
        Assert.Equal("Ada Appleyard", service.GetMe()!.Name);
        Assert.Contains("\"middle_name\":null", service.GetMe()!.RawData!, StringComparison.Ordinal);
        Assert.Null(service.GetFriends());
        Assert.Single(Console.All, static line => line.Contains("user_friends permission removed", StringComparison.Ordinal));

        // Nobody can guess what the next login will send along.
        SignIn();
        Assert.Matches("^[0-9a-f]{32}$", proof.Nonce);
        Assert.NotEqual(proof.Nonce, Practice.CurrentIdentityToken!.Nonce);

        // Another wish counts from the next login after a logout.
        IsTrackingDenied = false;
        Assert.True(service.IsLimitedLoginActive());
        service.Logout();
        SignIn();
        Assert.Null(Practice.CurrentIdentityToken);
    }

    [Theory]
    [InlineData(true, "No.", true, "", LoginFailureReason.UserCancelled)]
    [InlineData(false, "No.", true, "", LoginFailureReason.RequestError)]
    [InlineData(false, null, false, "", LoginFailureReason.ApiNotLoggedIn)]
    [InlineData(false, null, true, "another", LoginFailureReason.RequestNonceNotMatched)]
    [InlineData(false, null, true, null, LoginFailureReason.RequestNonceNotMatched)]
    [InlineData(false, null, true, "", LoginFailureReason.None)]
    public void OnlyTheAnswerToThisVeryLoginSignsIn(bool isCancelled, string? error, bool isLoggedIn, string? nonce, LoginFailureReason expected)
    {
        PlatformServices.SocialNetwork = Scripted<ISocialNetwork>.As((operation, arguments) =>
        {
            if (operation == nameof(ISocialNetwork.LogInLimited))
            {
                var proof = nonce == null ? null : new SocialIdentityToken("secret", nonce == "" ? (string)arguments[1]! : nonce, Clock.UtcNow);
                ((Action<SocialLoginResult>)arguments[2]!)(new SocialLoginResult(Error: error, IsCancelled: isCancelled, IdentityToken: proof));
            }

            return operation == "get_IsLoggedIn" ? isLoggedIn : null;
        });
        var reason = LoginFailureReason.None;
        _ = new LoginWithReadPermissions([], true, null, (given, _) => reason = given);
        Assert.Equal(expected, reason);
    }

    [Fact]
    public void ARequestReachesTheFriendsWhomThePlayerChooses()
    {
        var service = Begin("user_friends");
        SignIn();
        string[]? asked = null;
        service.SendAppRequest("Help!", ["1003"], new { gift = "egg" }, null, null, ids => asked = ids, null);
        Host.Run(0.5);
        Await(static () => Scene.FindAll<Label>().Any(static label => label.Text == "Cleo Clover"));
        Host.Run(0.3);
        var send = Scene.FindAll<Button>().Single(static button => button.Object.GetAllInChildren<Label>(true).Any(static label => label.Text == "Send")).Object;
        Host.Tap(send);
        Host.Tap(send);
        Await(() => asked != null);
        Assert.Equal(["1003"], asked!);
        Assert.Single(World.Records<object>("network requests").All());
    }
}
