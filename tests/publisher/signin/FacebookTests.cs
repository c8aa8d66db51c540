/*
 * Exercises LoginChannelFacebook with a practice network whose LoginOutcome decides how the next
 * login ends. The channel calls a wrapper, the wrapper asks the network, and the result becomes
 * credentials or a failure. ShyWrapper switches to the limited login, and AnsweringWrapper returns
 * a prepared result without a network. Waiting and expiry depend on the time of Host, which the
 * tests move themselves.
 */
using Outside;
using Outside.Social;
using Publisher.Tests.Services;
using Quenza.Authentication;
using Quenza.Authentication.Facebook;
using Xunit;
using Login = Quenza.Core.Util.Result<Quenza.Qdk.Services.Identity.LoginCredentials, Quenza.Authentication.Impl.LoginChannelErrorInfo>;

namespace Publisher.Tests.SignIn;

/// <summary>Signing in with Facebook, on the practice network and before the identity service.</summary>
public sealed class FacebookTests : IdentityWorldTest
{
    /// <summary>
    /// Replaced during the restart test. Other tests keep this channel or create a local one with a
    /// special wrapper.
    /// </summary>
    private LoginChannelFacebook _channel = CreateChannel();

    /// <summary>
    /// Read from PlatformServices each time, so it also returns the network that a test has
    /// installed after a restart.
    /// </summary>
    private static SimulatedNetwork Network => (SimulatedNetwork)PlatformServices.SocialNetwork;

    [Fact]
    public void TheServiceKnowsWhoSignsInAndTheLoginHoldsOverARestart()
    {
        Network.LoginOutcome = SimulatedChoice.SignInLastPlayer;
        // Nobody has signed in yet, so a login without interaction has nothing to restore. After
        // the next login this check would no longer hold.
        Assert.Equal(LoginChannelFailure.Canceled, WhyNot(_channel.LoginFrictionless()));

        var login = Await(_channel.Login()).SuccessValue;
        Assert.Equal("Ada Appleyard", Create(login).UserAccount!.Facebook!.Name);

        // The new network would reject a fresh login. The following login can succeed only by
        // restoring the earlier one, which the equal secret confirms.
        PlatformServices.SocialNetwork = new SimulatedNetwork { LoginOutcome = SimulatedChoice.Failed };
        _channel = CreateChannel();
        Assert.Equal(login.Secret, Await(_channel.LoginFrictionless()).SuccessValue.Secret);
        Assert.Equal("1001", Network.CurrentAccessToken!.UserId);

        // One day more than the 60 days for which the login is valid.
        Host.Now += TimeSpan.FromDays(61);
        Assert.False(Await(_channel.IsAuthenticated));
    }

    [Theory]
    [InlineData(SimulatedChoice.Cancelled, LoginChannelFailure.Canceled)]
    [InlineData(SimulatedChoice.Failed, LoginChannelFailure.Unknown)]
    public void WhoIsNotLetInIsNotSignedIn(SimulatedChoice answer, LoginChannelFailure failure)
    {
        Network.LoginOutcome = answer;
        Assert.Equal(failure, WhyNot(_channel.Login()));
        Assert.False(Await(_channel.IsAuthenticated));
    }

    [Fact]
    public void WhoDoesNotWantToBeFollowedSignsInWithAProof()
    {
        Network.LoginOutcome = SimulatedChoice.SignInLastPlayer;
        var channel = new LoginChannelFacebook(new ShyWrapper(), new LoginChannelFacebookSettings("1", null, null, "2"));
        // The secret is the identity token's text, and no access token exists after such a login.
        Assert.Equal(Await(channel.Login()).SuccessValue.Secret, Network.CurrentIdentityToken!.Text);
        Assert.Null(Network.CurrentAccessToken);
    }

    [Fact]
    public void AnErrorCountsBeforeACancellation()
    {
        // The second argument is the error and the last one marks the cancellation. With both
        // present, Unknown shows that the error was considered first, since a cancellation alone
        // gives Canceled.
        var both = new FacebookLoginResult(null, "No.", null, null, true);
        var channel = new LoginChannelFacebook(new AnsweringWrapper(both), new LoginChannelFacebookSettings("1", null, null, "2"));
        Assert.Equal(LoginChannelFailure.Unknown, WhyNot(channel.Login()));
    }

    /// <summary>Nobody waits for ever, and after the first time nobody waits at all.</summary>
    [Fact]
    public void ANetworkThatNeverGetsReadyHoldsNobodyUp()
    {
        Network.LoginOutcome = SimulatedChoice.NoResponse;
        // Kept as a task to observe it in between: still waiting after 9 seconds, but given up
        // after 11.
        var first = _channel.LoginFrictionless();
        Host.Run(9);
        Assert.False(first.IsCompleted);
        Host.Run(2);
        Assert.Equal(LoginChannelFailure.Unknown, first.Result.ErrorValue.LoginChannelFailure);
        // Checked without running Host again, so the second login must fail at once instead of
        // waiting another time.
        Assert.True(_channel.LoginFrictionless().IsCompleted);

        Network.LoginOutcome = SimulatedChoice.SignInLastPlayer;
        // The network becomes ready only now, and two frames let the channel take notice. The same
        // channel then works, so its earlier failure is not permanent.
        Network.Init(new SocialNetworkSettings("", ""), static () => { });
        Host.RunFrames(2);
        Assert.True(Await(_channel.Login()).IsSuccessful);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(0.5f, true)]
    [InlineData(1.5f, false)]
    public void ALogoutMayTakeASecond(float seconds, bool succeeds)
    {
        (Network.LoginOutcome, Network.LogoutSeconds) = (SimulatedChoice.SignInLastPlayer, seconds);
        Assert.True(Await(_channel.Login()).IsSuccessful);
        var logout = _channel.Logout();
        // Long enough for the logout of 0.5 seconds, too short for the one of 1.5 seconds. The
        // slow one must nevertheless have ended by now, as a failure.
        Host.Run(1.4);
        Assert.Equal(succeeds, logout.Result.IsSuccessful);
    }

    private static LoginChannelFacebook CreateChannel() =>
        new(new FacebookWrapper(), new LoginChannelFacebookSettings("1", null, null, "2"));

    /// <summary>
    /// Reads the error directly, so it is only useful for logins that should fail.
    /// </summary>
    private LoginChannelFailure WhyNot(Task<Login> task) => Await(task).ErrorValue.LoginChannelFailure;

    /// <summary>
    /// Overrides only the login and inherits the rest, so the practice network still answers.
    /// </summary>
    private sealed class ShyWrapper : FacebookWrapper
    {
        public override Task<FacebookLoginResult> Login(IEnumerable<string>? permissions) => LimitedLoginInternal(permissions);
    }

    /// <summary>
    /// Appears ready from the start, so that the channel goes straight to Login and gets the
    /// prepared answer, whatever permissions it asks for.
    /// </summary>
    private sealed class AnsweringWrapper(FacebookLoginResult answer) : FacebookWrapperBase
    {
        public override bool IsInitialized => true;

        public override bool IsLoggedIn => false;

        public override FacebookAccessToken? CurrentAccessToken => null;

        public override FacebookAuthenticationToken? CurrentAuthenticationToken => null;

        public override Task Init(string? appId, string? clientToken) => Task.CompletedTask;

        public override Task<FacebookLoginResult> Login(IEnumerable<string>? permissions) => Task.FromResult(answer);

        public override void Logout()
        {
        }
    }
}
