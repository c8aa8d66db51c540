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
        var (wrapper, events) = CreateWrapper();
        Assert.Equal("1001", WaitFor(wrapper.Login(["email"])).AccessToken!.UserId);
        WaitFor(() => events.Count == 2);
        Assert.Equal(["logged in", "profile loaded"], events);
        Assert.True(wrapper.IsBound());
        Assert.Equal("1001", wrapper.GetPersistentUserId());
        Assert.Equal("Ada Appleyard", wrapper.CurrentUser!.Name);

        wrapper.Logout();
        Assert.False(wrapper.IsBound());
        Assert.Null(wrapper.GetPersistentUserId());
    }

    [Theory]
    [InlineData(SimulatedLoginOutcome.Cancelled)]
    [InlineData(SimulatedLoginOutcome.Failed)]
    public void AFailedSignInIsNotStored(SimulatedLoginOutcome outcome)
    {
        // An earlier session has stored that the player is signed in.
        GetService<IPersistencyService>().SetBool("facebookBound", true, flush: true);
        Network.LoginOutcome = outcome;
        var (wrapper, events) = CreateWrapper();
        wrapper.OnSelfLoadFailed += static (_, _) => throw new InvalidOperationException("The gate is stuck.");
        Assert.Null(WaitFor(wrapper.Login(null)).AccessToken);
        Assert.Equal(["login failed", "profile failed"], events);
        Assert.False(wrapper.IsBound());

        // The exception of a listener is only logged.
        Assert.Contains("Exception: InvalidOperationException: The gate is stuck.", Console.Lines);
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
        Assert.True(wrapper.Init("app", "token").IsFaulted);
        WaitFor(() => completionCount > 0);
        Assert.Equal(1, completionCount);
    }

    [Fact]
    public void TheGameCanUseThePublishersNetwork()
    {
        var wrapper = CreateWrapper().Wrapper;
        var service = new FacebookServiceWrapper(["email"], publishPermissions: null, disableLimitedLogin: false);
        var isSignedIn = false;
        service.Login(() => isSignedIn = true, static reason => Assert.Fail($"{reason}"));
        WaitFor(() => isSignedIn && service.GetMe() != null);
        Assert.Equal("1001", service.GetUserId());
        Assert.Equal(wrapper.GetTokenString(), service.GetCurrentToken()!.GetTokenString());

        // The publisher's network provides neither friends, scores nor pictures.
        Assert.Null(service.GetFriends());
        Assert.Null(service.Score);
        Assert.Null(service.Picture);
    }

    [Fact]
    public void ACancelledLoginThroughThePublisherIsARequestError()
    {
        CreateWrapper();
        Network.LoginOutcome = SimulatedLoginOutcome.Cancelled;
        var service = new FacebookServiceWrapper(["email"], publishPermissions: null, disableLimitedLogin: false);
        LoginFailureReason? failureReason = null;
        service.Login(static () => Assert.Fail("The login was cancelled."), reason => failureReason = reason);
        WaitFor(() => failureReason != null);
        Assert.Equal(LoginFailureReason.RequestError, failureReason);
    }

    /// <summary>Returns the wrapper and a list of its events. The container must return the same wrapper for both of its types.</summary>
    private static (VFacebookWrapperNexo Wrapper, List<string> Events) CreateWrapper()
    {
        var container = ServiceUtils.LoadDependency<IQdkService, QdkService>().Qdk!;
        var wrapper = container.Get<VFacebookWrapperNexo>();
        Assert.Same(container.Get<FacebookWrapperBase>(), wrapper);
        var events = new List<string>();
        wrapper.OnLoggedIn += (_, _) => events.Add("logged in");
        wrapper.OnLoginFailed += (_, _) => events.Add("login failed");
        wrapper.OnSelfLoad += (_, _) => events.Add("profile loaded");
        wrapper.OnSelfLoadFailed += (_, _) => events.Add("profile failed");
        return (wrapper, events);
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

        public override Task Init(string? appId, string? clientToken) => Task.FromException(new IOException("It is away."));
    }
}
