using Backend;
using Nexo;
using Outside;
using Outside.Social;
using Quenza.Authentication.Facebook;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Framework.Services.Qdk;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Social;

/// <summary>Tests the player's session in the social network, across restarts.</summary>
public sealed class FacebookServiceTests : SocialTest
{
    /// <summary>The access tokens of the social network expire after 60 days.</summary>
    private const int DaysUntilTokenHasExpired = 61;

    /// <summary>A placeholder for the nonce that the service sent with its login request.</summary>
    private const string CurrentNonce = "current";

    [Fact]
    public void TheServiceLoadsThePlayerAndTheirFriends()
    {
        var service = StartFacebook("email", "user_friends");
        Assert.False(service.IsBound());
        SignIn();
        WaitFor(() => service.GetFriends() != null);
        Assert.Equal(AdaId, service.GetMe()!.Id);
        Assert.Equal("Ada Appleyard", service.GetMe()!.Name);
        Assert.True(service.GetMe()!.IsSelf());
        Assert.Equal(["Bruno Barley", "Cleo Clover"], service.GetFriends()!.Select(static friend => friend.Name));
        Assert.Equal(BrunoId, service.GetFriend(BrunoId)!.Id);
    }

    /// <summary>The next start restores the session, and renews it if its token has expired.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(DaysUntilTokenHasExpired)]
    public void ASignedInPlayerIsRestoredAtTheNextStart(int daysUntilNextStart)
    {
        StartFacebook("email", "user_friends");
        SignIn();
        Host.Now += TimeSpan.FromDays(daysUntilNextStart);

        // A new login would have to wait for the player.
        RestartNetwork(SimulatedLoginOutcome.AskPlayer);
        var service = StartFacebook("email", "user_friends");
        WaitFor(() => service.GetMe() != null);
        Assert.True(service.IsLoggedIn());
    }

    [Fact]
    public void APlayerWhoHasSignedOutIsNotRestored()
    {
        var service = StartFacebook();
        SignIn();
        service.Logout();

        // A new login would succeed without the player.
        RestartNetwork(SimulatedLoginOutcome.SignInLastPlayer);
        service = StartFacebook();
        Host.RunFrames(5);
        Assert.False(service.IsLoggedIn());
        Assert.False(service.IsBound());
        Assert.Null(service.GetMe());
    }

    /// <summary>The publisher's sign-in uses the same login as the service.</summary>
    [Fact]
    public void ALogoutThroughThePublisherIsReportedOnce()
    {
        var service = StartFacebook();
        SignIn();
        var logoutCount = 0;
        service.OnLoggedOut += (_, _) => logoutCount++;
        ServiceUtils.LoadDependency<IQdkService, QdkService>().Qdk!.Get<FacebookWrapperBase>().Logout();
        Assert.Equal(1, logoutCount);
    }

    /// <summary>Ada signs out while a request is pending. Bruno then signs in, but does not give access to his friends.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData("/me/friends")]
    public void TheNextPlayerDoesNotSeeTheFriendsOfThePreviousOne(string? pendingPath)
    {
        var heldRequests = pendingPath == null ? null : HoldRequests(pendingPath);
        var service = StartFacebook("user_friends");
        SignIn();
        WaitFor(() => heldRequests?.IsAnySent ?? service.GetFriends() != null);
        service.Logout();

        Network.DeniedPermissions = ["user_friends"];
        SignInAs(BrunoId);
        heldRequests?.Release();
        WaitFor(() => service.GetMe()?.Id == BrunoId);
        Host.Run(1);
        Assert.Null(service.GetFriends());
    }

    [Fact]
    public void NoSessionIsRenewedOffline()
    {
        StartFacebook();
        SignIn();
        Host.Now += TimeSpan.FromDays(DaysUntilTokenHasExpired);
        RestartNetwork(SimulatedLoginOutcome.SignInLastPlayer);
        Reachability.IsForcedOffline = true;
        var service = StartFacebook();
        Host.RunFrames(5);

        // The account is still linked, but has no valid session.
        Assert.True(service.IsBound());
        Assert.False(service.IsLoggedIn());
    }

    [Fact]
    public void SigningOutDuringARenewalIsPermanent()
    {
        StartFacebook();
        SignIn();
        Host.Now += TimeSpan.FromDays(DaysUntilTokenHasExpired);
        RestartNetwork(SimulatedLoginOutcome.SignInLastPlayer);
        var heldRequests = HoldRequests("/tokens");
        var service = StartFacebook();
        var loginResultCount = 0;
        service.OnLoggedIn += (_, _) => loginResultCount++;
        service.OnLoginFailed += (_, _) => loginResultCount++;
        WaitFor(() => heldRequests.IsAnySent);
        service.Logout();
        heldRequests.Release();
        WaitFor(() => loginResultCount == 1);
        Assert.False(service.IsBound());
        Assert.False(service.IsLoggedIn());
    }

    /// <summary>The option "LDU" tells the network to limit its use of the player's data.</summary>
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
        WaitFor(() => Console.Contains("Exception: InvalidOperationException: The gate is stuck."));
        service.SetScore(500, static () => throw new InvalidOperationException("The cup is lost."), null);
        WaitFor(() => Console.Contains("Exception: InvalidOperationException: The cup is lost."));
    }

    /// <summary>A limited login returns an identity token, which gives no access to the player's friends.</summary>
    [Fact]
    public void ThePlayerSignsInWithLimitedDataIfTheyDenyTracking()
    {
        IsTrackingDenied = true;
        var service = StartFacebook("email", "user_friends");
        SignIn();
        Assert.Null(Network.CurrentAccessToken);
        Assert.True(service.GetCurrentToken()!.IsLimitedLoginAuthenticationToken());
        Assert.Equal(Network.CurrentIdentityToken!.Text, service.GetCurrentAccessToken());
        Assert.Equal("Ada Appleyard", service.GetMe()!.Name);
        Assert.Null(service.GetFriends());

        // The profile contains all fields, even if the player has no middle name.
        Assert.Contains("\"middle_name\":null", service.GetMe()!.RawData!, StringComparison.Ordinal);
        Assert.True(Console.Contains("user_friends permission removed"));
    }

    [Fact]
    public void EachLimitedLoginUsesANewNonce()
    {
        IsTrackingDenied = true;
        StartFacebook();
        SignIn();
        var firstNonce = Network.CurrentIdentityToken!.Nonce;
        SignIn();
        Assert.Matches("^[0-9a-f]{32}$", firstNonce);
        Assert.NotEqual(firstNonce, Network.CurrentIdentityToken!.Nonce);
    }

    [Fact]
    public void AChangedTrackingPermissionAppliesAfterALogout()
    {
        IsTrackingDenied = true;
        var service = StartFacebook();
        SignIn();
        IsTrackingDenied = false;
        Assert.True(service.IsLimitedLoginActive());
        service.Logout();
        SignIn();
        Assert.Null(Network.CurrentIdentityToken);
    }

    /// <summary>The token must contain the nonce of the current login. The nonce is null if the network returns no token.</summary>
    [Theory]
    [InlineData(true, "No.", true, CurrentNonce, LoginFailureReason.UserCancelled)]
    [InlineData(false, "No.", true, CurrentNonce, LoginFailureReason.RequestError)]
    [InlineData(false, null, false, CurrentNonce, LoginFailureReason.ApiNotLoggedIn)]
    [InlineData(false, null, true, "another nonce", LoginFailureReason.RequestNonceNotMatched)]
    [InlineData(false, null, true, null, LoginFailureReason.RequestNonceNotMatched)]
    [InlineData(false, null, true, CurrentNonce, LoginFailureReason.None)]
    public void OnlyTheResponseToTheCurrentLoginSignsIn(
        bool isCancelled, string? error, bool isLoggedIn, string? tokenNonce, LoginFailureReason expectedReason)
    {
        PlatformServices.SocialNetwork = ScriptedFake<ISocialNetwork>.CreateInstance((operation, arguments) =>
        {
            if (operation == nameof(ISocialNetwork.LogInLimited))
            {
                Respond(loginNonce: (string)arguments[1]!, (Action<SocialLoginResult>)arguments[2]!);
            }

            return operation == "get_IsLoggedIn" ? isLoggedIn : null;
        });
        var failureReason = LoginFailureReason.None;
        _ = new LoginWithReadPermissions([], limitedLogin: true, success: null, (reason, _) => failureReason = reason);
        Assert.Equal(expectedReason, failureReason);

        void Respond(string loginNonce, Action<SocialLoginResult> onComplete)
        {
            var nonce = tokenNonce == CurrentNonce ? loginNonce : tokenNonce;
            var identityToken = nonce == null ? null : new SocialIdentityToken("secret", nonce, Clock.UtcNow);
            onComplete(new SocialLoginResult(Error: error, IsCancelled: isCancelled, IdentityToken: identityToken));
        }
    }

    /// <summary>The player taps the button twice, but only one request is sent.</summary>
    [Fact]
    public void ARequestIsSentOnceToTheChosenFriends()
    {
        var service = StartFacebook("user_friends");
        SignIn();
        string[]? recipients = null;
        service.SendAppRequest("Help!", [CleoId], new { gift = "egg" }, filters: null, excludeIds: null, ids => recipients = ids, null);

        // The dialog opens, loads the friends and then changes its size.
        WaitForText("Cleo Clover");
        var sendButton = FindButton("Send");
        Host.Tap(sendButton);
        Host.Tap(sendButton);
        WaitFor(() => recipients != null);
        Assert.Equal([CleoId], recipients!);
        Assert.Single(Backend.Records<object>("network requests").All());
    }

    [Fact]
    public void TheListOfFriendsCanBeLoadedAgainIfTheNetworkDoesNotRespond()
    {
        var service = StartFacebook("user_friends");
        SignIn();
        WaitFor(() => service.GetFriends() != null);
        AddFault(FaultKind.Refusing, "people.example", times: 1);
        service.SendAppRequest("Help!", null, payload: null, filters: null, excludeIds: null, onComplete: null, onFail: null);
        WaitForText("The social network is not responding.");
        Host.Tap(FindButton("Try again"));
        WaitForText("Cleo Clover");
    }

    /// <summary>Waits until a dialog shows the text and has its final size.</summary>
    private void WaitForText(string text)
    {
        Host.Run(0.5);
        WaitFor(() => Scene.FindAll<Label>().Any(label => label.Text == text));
        Host.Run(0.3);
    }

    private static SceneObject FindButton(string caption) => Scene.FindAll<Button>().Single(button =>
        button.Object.GetAllInChildren<Label>(includeInactive: true).Any(label => label.Text == caption)).Object;

    /// <summary>
    /// Replaces the simulated network with a new one, which knows only the stored data. A restart of the program does the same.
    /// </summary>
    private static void RestartNetwork(SimulatedLoginOutcome loginOutcome) =>
        PlatformServices.SocialNetwork = new SimulatedNetwork { LoginOutcome = loginOutcome };
}
