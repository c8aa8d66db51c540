/*
 * Checks the publisher's Facebook wrapper, and the game's service when it runs on top of that
 * wrapper. LoadPublisherNetwork starts the SDK and records four of the wrapper's events as short
 * texts in a list, whose order and length the tests compare. The simulated network underneath
 * decides how a login ends, so its outcome, its faults and the chosen person must be set before
 * the login that they concern. One test builds a wrapper by hand around UnreachableNetwork, to see
 * what happens if the start fails.
 */
using Backend;
using Outside.Social;
using Quenza.Authentication.Facebook;
using Quenza.Core.Platform;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Social;

/// <summary>Tests the events that the game receives when the player signs in to Facebook through the publisher.</summary>
public sealed class SignInWrapperTests : SocialTest
{
    [Fact]
    public void ASignInThroughThePublisherIsReported()
    {
        var (publisherNetwork, events) = LoadPublisherNetwork();
        Assert.Equal(AdaId, WaitFor(publisherNetwork.Login(["email"])).AccessToken!.UserId);
        // The login can complete before the profile has arrived, so the test waits for the second
        // event before it reads the user's name.
        WaitFor(() => events.Count == 2);
        Assert.Equal(["logged in", "profile loaded"], events);
        Assert.True(publisherNetwork.IsBound());
        Assert.Equal(AdaId, publisherNetwork.GetPersistentUserId());
        Assert.Equal("Ada Appleyard", publisherNetwork.CurrentUser!.Name);

        // The effect is checked without waiting: the link and the stored ID must be gone as soon
        // as Logout returns.
        publisherNetwork.Logout();
        Assert.False(publisherNetwork.IsBound());
        Assert.Null(publisherNetwork.GetPersistentUserId());
    }

    [Theory]
    [InlineData(SimulatedLoginOutcome.Cancelled)]
    [InlineData(SimulatedLoginOutcome.Failed)]
    public void AFailedSignInIsNotStored(SimulatedLoginOutcome outcome)
    {
        // An earlier session has stored that the player is signed in.
        GetService<IPersistencyService>().SetBool("facebookBound", true, flush: true);
        // With the stored flag set to true, the final check of IsBound proves that a failed login
        // clears an earlier link, not just that it adds none.
        Network.LoginOutcome = outcome;
        var (publisherNetwork, events) = LoadPublisherNetwork();
        // This listener comes after the recording one, so "profile failed" is still listed. The
        // login must complete normally although the listener throws.
        publisherNetwork.OnSelfLoadFailed += static (_, _) => throw new InvalidOperationException("The gate is stuck.");
        Assert.Null(WaitFor(publisherNetwork.Login(null)).AccessToken);
        // A failed login raises both failure events, so a listener that waits only for the profile
        // is told as well.
        Assert.Equal(["login failed", "profile failed"], events);
        Assert.False(publisherNetwork.IsBound());

        // The exception of a listener is only logged.
        Assert.Contains("Exception: InvalidOperationException: The gate is stuck.", Console.Lines);
    }

    [Fact]
    public void ThePreviousPlayerIsNotReportedIfTheProfileOfTheNextOneCannotBeLoaded()
    {
        var (publisherNetwork, events) = LoadPublisherNetwork();
        WaitFor(publisherNetwork.Login(null));
        publisherNetwork.Logout();
        // Added only after Ada's login, so that her profile loads and Bruno's is refused.
        AddFault(FaultKind.Refusing, "graph.people.example/me");
        SelectPerson(BrunoId);
        Assert.Equal(BrunoId, WaitFor(publisherNetwork.Login(null)).AccessToken!.UserId);
        // Each login adds two events, one for the login and one for the profile. Four events
        // therefore mean that the outcome of Bruno's profile is known.
        WaitFor(() => events.Count == 4);
        Assert.Equal("profile failed", events[^1]);
        // Bruno's login succeeded, but without his profile there is no user ID. Null is required
        // here because Ada's ID would credit his session to her.
        Assert.Null(publisherNetwork.GetUserId());
        Assert.Null(publisherNetwork.GetPersistentUserId());
    }

    /// <summary>The completion event must also be raised after a failure, so that listeners do not wait forever.</summary>
    [Fact]
    public void AFailedStartIsReported()
    {
        var container = ServiceUtils.LoadDependency<IQdkService, QdkService>().Qdk!;
        var wrapper = new VFacebookWrapperNexo(
            new UnreachableNetwork(), GetService<IPersistencyService>(), container.Get<DeviceInfoBase>());
        var completionCount = 0;
        wrapper.OnInitComplete += (_, _) => completionCount++;
        // Init passes the failure on through its task, while the event only says that the attempt
        // is over. Listeners of OnInitComplete must not take it for a success.
        Assert.True(wrapper.Init("app", "token").IsFaulted);
        WaitFor(() => completionCount > 0);
        Assert.Equal(1, completionCount);
    }

    [Fact]
    public void TheGameCanUseThePublishersNetwork()
    {
        var (publisherNetwork, _) = LoadPublisherNetwork();
        var service = new FacebookServiceWrapper(["email"], publishPermissions: null, disableLimitedLogin: false);
        var isSignedIn = false;
        service.Login(() => isSignedIn = true, static reason => Assert.Fail($"{reason}"));
        // The login callback and the profile can arrive in different frames, so both are awaited
        // before the user ID is read.
        WaitFor(() => isSignedIn && service.GetMe() != null);
        Assert.Equal(AdaId, service.GetUserId());
        // Equal tokens show that the service uses the publisher's login instead of starting one of
        // its own.
        Assert.Equal(publisherNetwork.GetTokenString(), service.GetCurrentToken()!.GetTokenString());

        // The publisher's network provides neither friends, scores nor pictures.
        Assert.Null(service.GetFriends());
        Assert.Null(service.Score);
        Assert.Null(service.Picture);
    }

    [Fact]
    public void ACancelledLoginThroughThePublisherIsARequestError()
    {
        LoadPublisherNetwork();
        Network.LoginOutcome = SimulatedLoginOutcome.Cancelled;
        var service = new FacebookServiceWrapper(["email"], publishPermissions: null, disableLimitedLogin: false);
        // Starts as null instead of LoginFailureReason.None, so that the wait ends only when the
        // callback has really run.
        LoginFailureReason? failureReason = null;
        service.Login(static () => Assert.Fail("The login was cancelled."), reason => failureReason = reason);
        WaitFor(() => failureReason != null);
        // The publisher's route reports a cancellation like any other failure, whereas
        // LoginWithReadPermissions reports UserCancelled. Code that treats a cancellation
        // differently cannot rely on the reason here.
        Assert.Equal(LoginFailureReason.RequestError, failureReason);
    }

    /// <summary>Starts the publisher's SDK. Returns the social network that the SDK provides, and a list of its events.</summary>
    private static (VFacebookWrapperNexo PublisherNetwork, List<string> Events) LoadPublisherNetwork()
    {
        var container = ServiceUtils.LoadDependency<IQdkService, QdkService>().Qdk!;
        var publisherNetwork = container.Get<VFacebookWrapperNexo>();

        // The SDK itself uses the base class.
        Assert.Same(container.Get<FacebookWrapperBase>(), publisherNetwork);
        var events = new List<string>();
        // The listeners are added before the caller can log in, so the list holds the events of
        // each later login in the order in which they were raised.
        publisherNetwork.OnLoggedIn += (_, _) => events.Add("logged in");
        publisherNetwork.OnLoginFailed += (_, _) => events.Add("login failed");
        publisherNetwork.OnSelfLoad += (_, _) => events.Add("profile loaded");
        publisherNetwork.OnSelfLoadFailed += (_, _) => events.Add("profile failed");
        return (publisherNetwork, events);
    }

    /// <summary>A social network that can neither be started nor used.</summary>
    private sealed class UnreachableNetwork : FacebookWrapperBase
    {
        public override bool IsInitialized => false;

        public override bool IsLoggedIn => false;

        public override FacebookAccessToken? CurrentAccessToken => null;

        public override FacebookAuthenticationToken? CurrentAuthenticationToken => null;

        public override Task<FacebookLoginResult> Login(IEnumerable<string>? permissions) => throw new IOException("It is away.");

        public override void Logout()
        {
        }

        /// <summary>
        /// Returns a failed task, whereas Login above throws directly. The wrapper thus meets a
        /// failure that it can observe only through the task.
        /// </summary>
        public override Task Init(string? appId, string? clientToken) => Task.FromException(new IOException("It is away."));
    }
}
