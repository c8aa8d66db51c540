using System.Net;
using Nexo;
using Publisher.Tests.Services;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Authentication.SignInWithApple;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Xunit;
using Login = Quenza.Core.Util.Result<Quenza.Qdk.Services.Identity.LoginCredentials, Quenza.Authentication.Impl.LoginChannelErrorInfo>;

namespace Publisher.Tests.SignIn;

/// <summary>Tests signing in through the login channels of other companies.</summary>
public sealed class LoginChannelTests : BackendTestBase
{
    private const string AppleKey = "quenza_siwa_token_v2_" + AppId;

    [Theory]
    [InlineData("login", false, "Exception during Login: The barn burns.", "Connect", "Connect Fail Quenza.Authentication.Impl.LoginChannelErrorInfo")]
    [InlineData("silent login", false, "Exception during Login", "ConnectFrictionless", "ConnectFrictionless Fail Quenza.Authentication.Impl.LoginChannelErrorInfo")]
    [InlineData("logout", false, "Exception during Logout", "Logout", "Logout Fail Quenza.Authentication.Impl.LoginChannelErrorInfo")]
    [InlineData("login", true, "Login Canceled", "Connect", "Connect Cancel")]
    [InlineData("silent login", true, "Login Canceled", "ConnectFrictionless", "Connect Cancel")]
    [InlineData("logout", true, "Logout Canceled", "Logout", "Connect Cancel")]
    public void AnExceptionInAChannelBecomesAnError(
        string operation, bool isCancelled, string message, string startedStep, string endedStep)
    {
        var stepRecorder = new SignInStepRecorder();
        var channel = new LoginChannelTracked(
            new ThrowingChannel(isCancelled ? new OperationCanceledException() : new InvalidOperationException("The barn burns.")),
            stepRecorder);
        Result<LoginChannelErrorInfo> result = operation switch
        {
            "login" => channel.Login().Result,
            "silent login" => channel.LoginFrictionless().Result,
            _ => channel.Logout().Result,
        };
        Assert.Equal(isCancelled ? LoginChannelFailure.Canceled : LoginChannelFailure.Unknown, result.ErrorValue.LoginChannelFailure);
        Assert.Equal(message, result.ErrorInfo!.Message);
        Assert.Equal([$"Facebook {startedStep} Submit", $"Facebook {endedStep}"], stepRecorder.Steps);
    }

    [Fact]
    public void AppleSignInStoresThePlayerNameAndIgnoresDamagedData()
    {
        var preferences = new NexoPreferences();
        var apple = new FakeAppleWrapper();
        using var tokenService = new FakeTokenService();
        WebGateway.Handler = tokenService;
        var channel = new LoginChannelSignInWithApple(
            apple, Services, preferences, LoginChannelSignInWithApple.DefaultPreferencesKey, networkAppId: null);
        foreach (var damagedData in new[] { "{\"loginInfo\":", "{\"loginInfo\":n" })
        {
            preferences.SetString(AppleKey, damagedData);
            Assert.False(Await(channel.IsAuthenticated));
        }

        apple.LoginInfo = new SiwaLoginInfo("Ada", email: null, "7", "code", idToken: null);
        Assert.Equal(("7", "corn", "Ada"), GetLoginDetails(Await(channel.Login())));
        Assert.Equal("5120347", tokenService.Headers["app-id"]);
        Assert.Equal("code", tokenService.Headers["auth-code"]);
        Assert.Equal("54", tokenService.Headers["network-id"]);

        apple.LoginInfo = new SiwaLoginInfo(" ", email: null, "7", "code", idToken: null);
        Assert.Equal(("7", "corn", "Ada"), GetLoginDetails(Await(channel.Login())));

        apple.LoginInfo = new SiwaLoginInfo(null, null, "8", "code", null);
        Assert.Equal(("8", "corn", null), GetLoginDetails(Await(channel.Login())));

        tokenService.ResponseText = "{}";
        Assert.Equal(LoginChannelFailure.ResponseParsing, Await(channel.Login()).ErrorValue.LoginChannelFailure);
        Assert.True(Await(channel.Logout()).IsSuccessful);
        Assert.False(preferences.HasKey(AppleKey));

        static (string?, string?, object?) GetLoginDetails(Login login) => (
            login.SuccessValue.Identifier, login.SuccessValue.Secret, login.SuccessValue.ExtraMetaData?.GetValueOrDefault("siwa_name"));
    }

    private sealed class ThrowingChannel(Exception exception) : LoginChannelBase
    {
        public override AuthenticationMethod AuthenticationMethod => AuthenticationMethod.Facebook;

        public override bool SupportsFrictionless => true;

        public override Task<bool> IsAuthenticated => throw exception;

        public override Task<Login> Login() => throw exception;

        public override Task<Login> LoginFrictionless() => throw exception;

        public override Task<Result<LoginChannelErrorInfo>> Logout() => throw exception;
    }

    private sealed class FakeAppleWrapper : SignInWithAppleWrapperBase
    {
        public SiwaLoginInfo LoginInfo { get; set; } = new();

        public override Task<Result<SiwaLoginInfo, LoginChannelFailure>> Authenticate() =>
            Task.FromResult(Result<SiwaLoginInfo, LoginChannelFailure>.Success(LoginInfo));

        public override Task<SignInWithAppleCredentialState> GetCredentialState(string? userId) =>
            Task.FromResult(userId == null ? SignInWithAppleCredentialState.NotFound : SignInWithAppleCredentialState.Authorized);
    }

    /// <summary>Simulates the service that exchanges Apple's authorization code for an access token.</summary>
    private sealed class FakeTokenService : HttpMessageHandler
    {
        public string ResponseText { get; set; } = """{"accessToken":"corn"}""";

        public Dictionary<string, string> Headers { get; private set; } = [];

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            Headers = request.Headers.ToDictionary(static header => header.Key, static header => string.Concat(header.Value));
            return Task.FromResult(
                new HttpResponseMessage(HttpStatusCode.OK) { Content = new StringContent(ResponseText), RequestMessage = request });
        }
    }
}
