/*
 * Tests LoginChannelFacebook on top of a wrapper, which talks to the SimulatedNetwork installed in
 * PlatformServices. Tests choose the network's LoginOutcome first and then log in, and the channel
 * turns the answer into credentials or a LoginChannelFailure. Two nested wrappers change this
 * path: one requests a limited login, the other answers with a fixed result and leaves the network
 * out. Expiry and timeouts are tested by moving the time of Host, so a pending task is examined
 * between two calls of Host.Run.
 */
using Outside;
using Outside.Social;
using Publisher.Tests.Services;
using Quenza.Authentication;
using Quenza.Authentication.Facebook;
using Xunit;
using Login = Quenza.Core.Util.Result<Quenza.Qdk.Services.Identity.LoginCredentials, Quenza.Authentication.Impl.LoginChannelErrorInfo>;

namespace Publisher.Tests.SignIn;

/// <summary>Tests the Facebook login with the simulated social network.</summary>
public sealed class FacebookLoginTests : IdentityTestBase
{
    /// <summary>
    /// Shared by all channels, so that a channel created after a simulated restart has the same
    /// settings as the one before.
    /// </summary>
    private static readonly LoginChannelFacebookSettings Settings =
        new(fbAppId: "1", permissions: null, facebookWrapper: null, clientToken: "2");

    /// <summary>
    /// Not readonly, because the restart test replaces the channel.
    /// </summary>
    private LoginChannelFacebook _channel = CreateChannel();

    /// <summary>
    /// Looks up the network on each access, because a test may install a new one. A stored
    /// reference would still point to the network from before the restart.
    /// </summary>
    private static SimulatedNetwork Network => (SimulatedNetwork)PlatformServices.SocialNetwork;

    [Fact]
    public void ALoginIsAcceptedByTheIdentityService()
    {
        Network.LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer;
        var login = Await(_channel.Login()).SuccessValue;
        // The name is read from the account that was created with the channel's credentials, so
        // the test covers the whole way from the network's token to the identity service.
        Assert.Equal("Ada Appleyard", CreateAccount(login).UserAccount!.Facebook!.Name);
    }

    /// <summary>A login without interaction succeeds only if the player has signed in before.</summary>
    [Fact]
    public void ALoginSurvivesARestartUntilItExpires()
    {
        Network.LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer;
        // Has to come before the interactive login, which would leave behind a login that can be
        // restored.
        Assert.Equal(LoginChannelFailure.Canceled, GetFailure(_channel.LoginFrictionless()));
        var login = Await(_channel.Login()).SuccessValue;

        // After the restart, a new login would fail.
        PlatformServices.SocialNetwork = new SimulatedNetwork { LoginOutcome = SimulatedLoginOutcome.Failed };
        // The new channel and the new network replace the objects that took part in the login. The
        // equal secret below shows that the earlier token was restored and not issued again.
        _channel = CreateChannel();
        Assert.Equal(login.Secret, Await(_channel.LoginFrictionless()).SuccessValue.Secret);

        const string LastPlayerId = "1001";
        Assert.Equal(LastPlayerId, Network.CurrentAccessToken!.UserId);

        const int TokenLifetimeInDays = 60;
        // Moves the time to day 61, one day past the token's lifetime of 60 days.
        Host.Now += TimeSpan.FromDays(TokenLifetimeInDays + 1);
        Assert.False(Await(_channel.IsAuthenticated));
    }

    [Theory]
    [InlineData(SimulatedLoginOutcome.Cancelled, LoginChannelFailure.Canceled)]
    [InlineData(SimulatedLoginOutcome.Failed, LoginChannelFailure.Unknown)]
    public void AFailedLoginDoesNotSignIn(SimulatedLoginOutcome outcome, LoginChannelFailure failure)
    {
        Network.LoginOutcome = outcome;
        Assert.Equal(failure, GetFailure(_channel.Login()));
        Assert.False(Await(_channel.IsAuthenticated));
    }

    [Fact]
    public void ALimitedLoginUsesAnIdentityToken()
    {
        Network.LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer;
        var channel = new LoginChannelFacebook(new LimitedLoginWrapper(), Settings);
        // The credentials carry the text of the identity token. The access token stays null, which
        // distinguishes this login from a regular one.
        Assert.Equal(Await(channel.Login()).SuccessValue.Secret, Network.CurrentIdentityToken!.Text);
        Assert.Null(Network.CurrentAccessToken);
    }

    [Fact]
    public void AnErrorTakesPrecedenceOverACancellation()
    {
        // Contains an error and a cancellation at once. A channel that looked at the cancellation
        // first would report Canceled instead of Unknown.
        var errorAndCancellation = new FacebookLoginResult(
            accessToken: null, error: "No.", resultDictionary: null, rawResult: null, cancelled: true);
        var channel = new LoginChannelFacebook(new FixedResultWrapper(errorAndCancellation), Settings);
        Assert.Equal(LoginChannelFailure.Unknown, GetFailure(channel.Login()));
    }

    /// <summary>The first login waits for the network for about ten seconds. Later logins fail immediately.</summary>
    [Fact]
    public void AnUnresponsiveNetworkDelaysOnlyTheFirstLogin()
    {
        Network.LoginOutcome = SimulatedLoginOutcome.NoResponse;
        // The task is kept instead of awaited, so that its state can be checked while time passes.
        // It is pending after 9 seconds and finished after 11, so the limit lies in between.
        var firstLogin = _channel.LoginFrictionless();
        Host.Run(9);
        Assert.False(firstLogin.IsCompleted);

        Host.Run(2);
        Assert.Equal(LoginChannelFailure.Unknown, firstLogin.Result.ErrorValue.LoginChannelFailure);
        // Host does not run between the call and the check, so this login must finish without any
        // waiting.
        Assert.True(_channel.LoginFrictionless().IsCompleted);

        // The network responds late.
        Network.LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer;
        Network.Init(new SocialNetworkSettings("", ""), static () => { });
        // The frames give the channel the chance to notice the late response. The earlier timeout
        // must not be final: the same channel can log in afterwards.
        Host.RunFrames(2);
        Assert.True(Await(_channel.Login()).IsSuccessful);
    }

    /// <summary>The network has about a second to sign the player out.</summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(0.5f, true)]
    [InlineData(1.5f, false)]
    public void ASlowLogoutFails(float logoutSeconds, bool isSuccessful)
    {
        Network.LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer;
        Network.LogoutDelaySeconds = logoutSeconds;
        Assert.True(Await(_channel.Login()).IsSuccessful);

        var logout = _channel.Logout();
        // This duration separates the cases. A logout of 0.5 seconds has succeeded by then. One of
        // 1.5 seconds is still running in the network, but the channel must already have given up
        // and reported a failure.
        Host.Run(1.4);
        Assert.Equal(isSuccessful, logout.Result.IsSuccessful);
    }

    private static LoginChannelFacebook CreateChannel() =>
        new(new FacebookWrapper(), Settings);

    /// <summary>
    /// Meant for logins that are expected to fail, since it reads the error without checking for
    /// success.
    /// </summary>
    private LoginChannelFailure GetFailure(Task<Login> task) => Await(task).ErrorValue.LoginChannelFailure;

    /// <summary>
    /// Only the kind of login differs. Everything else is inherited, so the login still reaches the
    /// simulated network.
    /// </summary>
    private sealed class LimitedLoginWrapper : FacebookWrapper
    {
        public override Task<FacebookLoginResult> Login(IEnumerable<string>? permissions) => LimitedLoginInternal(permissions);
    }

    /// <summary>
    /// Reports itself as initialized and completes Init at once, so the channel receives the given
    /// result without waiting for a network.
    /// </summary>
    private sealed class FixedResultWrapper(FacebookLoginResult result) : FacebookWrapperBase
    {
        public override bool IsInitialized => true;

        public override bool IsLoggedIn => false;

        public override FacebookAccessToken? CurrentAccessToken => null;

        public override FacebookAuthenticationToken? CurrentAuthenticationToken => null;

        public override Task Init(string? appId, string? clientToken) => Task.CompletedTask;

        public override Task<FacebookLoginResult> Login(IEnumerable<string>? permissions) => Task.FromResult(result);

        public override void Logout()
        {
        }
    }
}
