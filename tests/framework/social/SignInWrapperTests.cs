using Outside.Social;
using Quenza.Authentication.Facebook;
using Quenza.Core.Platform;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Social;

/// <summary>What the game hears of whoever signs in to Facebook through the publisher.</summary>
public sealed class SignInWrapperTests : SocialTest
{
    [Fact]
    public void TheGameKnowsWhoSignsInAtThePublisher()
    {
        var (wrapper, heard) = Listen();
        Assert.Equal("1001", Await(wrapper.Login(["email"])).AccessToken!.UserId);
        Await(() => heard.Count == 2);
        Assert.Equal(["logged in", "self"], heard);
        Assert.Equal((true, "1001", "Ada Appleyard"), (wrapper.IsBound(), wrapper.GetPersistentUserId(), wrapper.CurrentUser!.Name));

        wrapper.Logout();
        Assert.Equal((false, null), (wrapper.IsBound(), wrapper.GetPersistentUserId()));
    }

    [Theory]
    [InlineData(SimulatedLoginOutcome.Cancelled)]
    [InlineData(SimulatedLoginOutcome.Failed)]
    public void WhoIsNotLetInIsNotKnown(SimulatedLoginOutcome answer)
    {
        Service<IPersistencyService>().SetBool("facebookBound", true, true);
        Practice.LoginOutcome = answer;
        var (wrapper, heard) = Listen();
        wrapper.OnSelfLoadFailed += static (_, _) => throw new InvalidOperationException("The gate is stuck.");
        Assert.Null(Await(wrapper.Login(null)).AccessToken);
        Assert.Equal(["failed", "no self"], heard);
        Assert.False(wrapper.IsBound());
        Assert.Contains("Exception: InvalidOperationException: The gate is stuck.", Console.All);
    }

    /// <summary>Whoever waits for the network learns that there is none.</summary>
    [Fact]
    public void TheGameHearsOfTheEndOfAStartThatFails()
    {
        var container = ServiceUtils.LoadDependency<IQdkService, QdkService>().Qdk!;
        var wrapper = new VFacebookWrapperNexo(new AwayNetwork(), Service<IPersistencyService>(), container.Get<DeviceInfoBase>());
        var ends = 0;
        wrapper.OnInitComplete += (_, _) => ends++;
        Assert.True(wrapper.Init("app", "token").IsFaulted);
        Await(() => ends > 0);
        Assert.Equal(1, ends);
    }

    [Fact]
    public void AGameWithoutAnotherNetworkUsesThatOfThePublisher()
    {
        var wrapper = Listen().Wrapper;
        var service = new FacebookServiceWrapper(["email"], null, false);
        var end = "";
        service.Login(() => end = "signed in", reason => end = $"{reason}");
        Await(() => end != "" && service.GetMe() != null);
        Assert.Equal(("signed in", "1001", wrapper.GetTokenString()), (end, service.GetUserId(), service.GetCurrentToken()!.GetTokenString()));
        Assert.Equal((null, null, null), (service.GetFriends(), service.Score, service.Picture));

        service.Logout();
        Practice.LoginOutcome = SimulatedLoginOutcome.Cancelled;
        service.Login(() => end = "signed in", reason => end = $"{reason}");
        Await(() => end == "RequestError");
    }

    /// <summary>The container hands out the same wrapper under both of its types.</summary>
    private static (VFacebookWrapperNexo Wrapper, List<string> Heard) Listen()
    {
        var container = ServiceUtils.LoadDependency<IQdkService, QdkService>().Qdk!;
        var (wrapper, heard) = (container.Get<VFacebookWrapperNexo>(), new List<string>());
        Assert.Same(container.Get<FacebookWrapperBase>(), wrapper);
        wrapper.OnLoggedIn += (_, _) => heard.Add("logged in");
        wrapper.OnLoginFailed += (_, _) => heard.Add("failed");
        wrapper.OnSelfLoad += (_, _) => heard.Add("self");
        wrapper.OnSelfLoadFailed += (_, _) => heard.Add("no self");
        return (wrapper, heard);
    }

    private sealed class AwayNetwork : FacebookWrapperBase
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
