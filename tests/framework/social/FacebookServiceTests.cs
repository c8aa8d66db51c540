using Nexo;
using Outside;
using Outside.Social;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Facebook;
using Xunit;

namespace Framework.Tests.Social;

/// <summary>Tests the player's session in the social network, across restarts.</summary>
public sealed class FacebookServiceTests : SocialTest
{
    [Fact]
    public void ASignedInPlayerIsRestoredAtEachStart()
    {
        var service = StartFacebook("email", "user_friends");
        Assert.False(service.IsBound());
        SignIn();
        WaitFor(() => service.GetFriends() != null);
        Assert.Equal("1001", service.GetMe()!.Id);
        Assert.Equal("Ada Appleyard", service.GetMe()!.Name);
        Assert.True(service.GetMe()!.IsSelf());
        Assert.Equal(["Bruno Barley", "Cleo Clover"], service.GetFriends()!.Select(static friend => friend.Name));
        Assert.Equal("1002", service.GetFriend("1002")!.Id);

        // The next start restores the session. After a long time, the session is renewed.
        foreach (var days in (int[])[0, 70])
        {
            Host.Now += TimeSpan.FromDays(days);
            PlatformServices.SocialNetwork = new SimulatedNetwork { LoginOutcome = SimulatedLoginOutcome.AskPlayer };
            service = StartFacebook("email", "user_friends");
            WaitFor(() => service.GetMe() != null);
            Assert.True(service.IsLoggedIn());
        }

        service.Logout();
        PlatformServices.SocialNetwork = new SimulatedNetwork { LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer };
        service = StartFacebook();
        Host.RunFrames(5);
        Assert.False(service.IsLoggedIn());
        Assert.False(service.IsBound());
        Assert.Null(service.GetMe());
    }

    [Fact]
    public void NoSessionIsRenewedOffline()
    {
        StartFacebook();
        SignIn();
        Host.Now += TimeSpan.FromDays(70);
        PlatformServices.SocialNetwork = new SimulatedNetwork { LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer };
        Reachability.IsDisconnected = true;
        var service = StartFacebook();
        Host.RunFrames(5);
        Assert.True(service.IsBound());
        Assert.False(service.IsLoggedIn());
    }

    [Fact]
    public void SigningOutDuringARenewalIsPermanent()
    {
        StartFacebook();
        SignIn();
        Host.Now += TimeSpan.FromDays(70);
        PlatformServices.SocialNetwork = new SimulatedNetwork();
        var response = new TaskCompletionSource();
        DelayRequest = _ => response.Task;
        var service = StartFacebook();
        var loginResults = 0;
        service.OnLoggedIn += (_, _) => loginResults++;
        service.OnLoginFailed += (_, _) => loginResults++;
        WaitFor(() => TakeRequestedPaths().Any(static path => path.EndsWith("/tokens", StringComparison.Ordinal)));
        service.Logout();
        response.SetResult();
        WaitFor(() => loginResults == 1);
        Assert.False(service.IsBound());
        Assert.False(service.IsLoggedIn());
    }

    [Fact]
    public void DataUseIsLimitedEvenIfTheGameFails()
    {
        ServiceLocator.Instance.ConfigureAsync<IFacebookService>(static service =>
            service.OnInitComplete += static (_, _) => throw new InvalidOperationException("The gate is stuck."));
        StartFacebook();
        Assert.Equal(["LDU"], Network.DataOptions);
    }

    [Fact]
    public void ExceptionsInCallbacksAreLogged()
    {
        var service = StartFacebook();
        service.Login(static () => throw new InvalidOperationException("The gate is stuck."), null);
        WaitFor(service.IsLoggedIn);
        service.SetScore(500, static () => throw new InvalidOperationException("The cup is lost."), null);
        WaitFor(() => Console.Lines.Count(static line => line.StartsWith("Exception: InvalidOperationException: The ", StringComparison.Ordinal)) == 2);
    }

    [Fact]
    public void ThePlayerSignsInWithLimitedDataIfTheyDenyTracking()
    {
        IsTrackingDenied = true;
        var service = StartFacebook("email", "user_friends");
        SignIn();
        var identityToken = Network.CurrentIdentityToken!;
        Assert.Null(Network.CurrentAccessToken);
        Assert.True(service.GetCurrentToken()!.IsLimitedLoginAuthenticationToken());
        Assert.Equal(identityToken.Text, service.GetCurrentAccessToken());
        Assert.Equal("Ada Appleyard", service.GetMe()!.Name);
        Assert.Contains("\"middle_name\":null", service.GetMe()!.RawData!, StringComparison.Ordinal);
        Assert.Null(service.GetFriends());
        Assert.Single(Console.Lines, static line => line.Contains("user_friends permission removed", StringComparison.Ordinal));

        // Each login uses a new nonce, which cannot be predicted.
        SignIn();
        Assert.Matches("^[0-9a-f]{32}$", identityToken.Nonce);
        Assert.NotEqual(identityToken.Nonce, Network.CurrentIdentityToken!.Nonce);

        // A changed tracking permission applies from the first login after a logout.
        IsTrackingDenied = false;
        Assert.True(service.IsLimitedLoginActive());
        service.Logout();
        SignIn();
        Assert.Null(Network.CurrentIdentityToken);
    }

    [Theory]
    [InlineData(true, "No.", true, "", LoginFailureReason.UserCancelled)]
    [InlineData(false, "No.", true, "", LoginFailureReason.RequestError)]
    [InlineData(false, null, false, "", LoginFailureReason.ApiNotLoggedIn)]
    [InlineData(false, null, true, "another", LoginFailureReason.RequestNonceNotMatched)]
    [InlineData(false, null, true, null, LoginFailureReason.RequestNonceNotMatched)]
    [InlineData(false, null, true, "", LoginFailureReason.None)]
    public void OnlyTheResponseToTheCurrentLoginSignsIn(
        bool isCancelled, string? error, bool isLoggedIn, string? nonce, LoginFailureReason expected)
    {
        PlatformServices.SocialNetwork = ScriptedFake<ISocialNetwork>.CreateInstance((operation, arguments) =>
        {
            if (operation == nameof(ISocialNetwork.LogInLimited))
            {
                var identityToken = nonce == null ? null : new SocialIdentityToken(
                    "secret", nonce == "" ? (string)arguments[1]! : nonce, Clock.UtcNow);
                ((Action<SocialLoginResult>)arguments[2]!)(
                    new SocialLoginResult(Error: error, IsCancelled: isCancelled, IdentityToken: identityToken));
            }

            return operation == "get_IsLoggedIn" ? isLoggedIn : null;
        });
        var reason = LoginFailureReason.None;
        _ = new LoginWithReadPermissions([], limitedLogin: true, success: null, (receivedReason, _) => reason = receivedReason);
        Assert.Equal(expected, reason);
    }

    [Fact]
    public void ARequestIsSentToTheChosenFriends()
    {
        var service = StartFacebook("user_friends");
        SignIn();
        string[]? recipients = null;
        service.SendAppRequest("Help!", ["1003"], new { gift = "egg" }, filters: null, excludeIds: null, ids => recipients = ids, null);
        Host.Run(0.5);
        WaitFor(static () => Scene.FindAll<Label>().Any(static label => label.Text == "Cleo Clover"));
        Host.Run(0.3);
        var sendButton = Scene.FindAll<Button>()
            .Single(static button => button.Object.GetAllInChildren<Label>(includeInactive: true).Any(static label => label.Text == "Send"))
            .Object;
        Host.Tap(sendButton);
        Host.Tap(sendButton);
        WaitFor(() => recipients != null);
        Assert.Equal(["1003"], recipients!);
        Assert.Single(Backend.Records<object>("network requests").All());
    }
}
