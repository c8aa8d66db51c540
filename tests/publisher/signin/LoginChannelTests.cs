/*
 * Checks that a tracked channel turns exceptions into error results and recorded steps, and that
 * the Apple channel exchanges codes for tokens, remembers the player's name and clears its data.
 * The constructor routes shared HTTP traffic to a fake token service and gives the Apple channel a
 * fake platform wrapper and its own preferences. A test sets the login that the wrapper returns,
 * calls the channel, and then inspects the result, the preferences or the captured headers.
 */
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
    /// <summary>
    /// Has to match the key under which the channel stores its data, because tests read and write
    /// that entry directly. The `HasKey` check after the login in the sign-out test fails if the
    /// two drift apart.
    /// </summary>
    private const string AppleKey = "quenza_siwa_token_v2_" + AppId;
    private const string AuthorizationCode = "code";
    private const string AccessToken = "corn";

    private readonly NexoPreferences _preferences = new();
    private readonly FakeAppleWrapper _apple = new();
    private readonly FakeTokenService _tokenService = new();
    private readonly LoginChannelSignInWithApple _appleChannel;

    public LoginChannelTests()
    {
        // Requests sent through this handler never reach a network. The fake service supplies the
        // token that the login results contain.
        SharedHttp.Handler = _tokenService;
        _appleChannel = new LoginChannelSignInWithApple(
            _apple, Services, _preferences, LoginChannelSignInWithApple.DefaultPreferencesKey, networkAppId: null);
    }

    /// <summary>
    /// The rows hold two irregularities. Only a failed "login" repeats the exception's own text in
    /// the message, and each cancellation ends with the step "Connect Cancel", even for a silent
    /// login or a logout, although the start step differs.
    /// </summary>
    [Theory]
    [InlineData("login", false, "Exception during Login: The barn burns.", "Connect", "Connect Fail Quenza.Authentication.Impl.LoginChannelErrorInfo")]
    [InlineData("silent login", false, "Exception during Login", "ConnectFrictionless", "ConnectFrictionless Fail Quenza.Authentication.Impl.LoginChannelErrorInfo")]
    [InlineData("logout", false, "Exception during Logout", "Logout", "Logout Fail Quenza.Authentication.Impl.LoginChannelErrorInfo")]
    [InlineData("login", true, "Login Canceled", "Connect", "Connect Cancel")]
    [InlineData("silent login", true, "Login Canceled", "ConnectFrictionless", "Connect Cancel")]
    [InlineData("logout", true, "Logout Canceled", "Logout", "Connect Cancel")]
    public void AnExceptionInAChannelBecomesAnError(
        string operation, bool isCancelled, string expectedMessage, string expectedStartStep, string expectedEndStep)
    {
        var stepRecorder = new SignInStepRecorder();
        Exception exception = isCancelled ? new OperationCanceledException() : new InvalidOperationException("The barn burns.");
        var channel = new LoginChannelTracked(new ThrowingChannel(exception), stepRecorder);
        // The two login results and the logout result are brought to one type so that they share
        // the assertions. If the wrapper let the exception through, this expression would throw
        // and the test would fail here.
        Result<LoginChannelErrorInfo> result = operation switch
        {
            "login" => channel.Login().Result,
            "silent login" => channel.LoginFrictionless().Result,
            _ => channel.Logout().Result,
        };
        Assert.Equal(isCancelled ? LoginChannelFailure.Canceled : LoginChannelFailure.Unknown, result.ErrorValue.LoginChannelFailure);
        Assert.Equal(expectedMessage, result.ErrorInfo!.Message);
        // A cancelled logout, for example, must record "Facebook Logout Submit" and then "Facebook
        // Connect Cancel". The prefix comes from the authentication method of `ThrowingChannel`.
        Assert.Equal([$"Facebook {expectedStartStep} Submit", $"Facebook {expectedEndStep}"], stepRecorder.Steps);
    }

    /// <summary>Apple sends the name only with the first login.</summary>
    [Fact]
    public void AppleSignInStoresThePlayerName()
    {
        _apple.LoginInfo = CreateAppleLogin("Ada", userId: "7");
        Assert.Equal(("7", AccessToken, "Ada"), GetLoginDetails(Await(_appleChannel.Login())));

        // A blank name counts as missing. The user ID is still 7, so the name stored by the first
        // login is used.
        _apple.LoginInfo = CreateAppleLogin(" ", userId: "7");
        Assert.Equal(("7", AccessToken, "Ada"), GetLoginDetails(Await(_appleChannel.Login())));

        // The stored name belongs to another person.
        _apple.LoginInfo = CreateAppleLogin(name: null, userId: "8");
        Assert.Equal(("8", AccessToken, null), GetLoginDetails(Await(_appleChannel.Login())));

        // Apple's user ID arrives as the identifier and the exchanged token as the secret. The
        // name is null if there is no extra data or no such entry in it.
        static (string? UserId, string? AccessToken, object? Name) GetLoginDetails(Login login)
        {
            var credentials = login.SuccessValue;
            return (credentials.Identifier, credentials.Secret, credentials.ExtraMetaData?.GetValueOrDefault("siwa_name"));
        }
    }

    [Fact]
    public void TheCodeFromAppleIsExchangedForAnAccessToken()
    {
        _apple.LoginInfo = CreateAppleLogin("Ada", userId: "7");
        Assert.Equal(AccessToken, Await(_appleChannel.Login()).SuccessValue.Secret);
        Assert.Equal("5120347", _tokenService.Headers["app-id"]);
        Assert.Equal(AuthorizationCode, _tokenService.Headers["auth-code"]);

        const string AppleNetworkId = "54";
        Assert.Equal(AppleNetworkId, _tokenService.Headers["network-id"]);

        // This is valid JSON with status 200 but without a token, and it must be reported as a
        // parsing error rather than a login with an empty secret.
        _tokenService.ResponseText = "{}";
        Assert.Equal(LoginChannelFailure.ResponseParsing, Await(_appleChannel.Login()).ErrorValue.LoginChannelFailure);
    }

    /// <summary>
    /// One text stops after the colon and the other inside a literal, so neither can be parsed. The
    /// check must then answer false instead of throwing.
    /// </summary>
    [Theory]
    [InlineData("{\"loginInfo\":")]
    [InlineData("{\"loginInfo\":n")]
    public void DamagedDataOfAppleSignInIsIgnored(string storedData)
    {
        _preferences.SetString(AppleKey, storedData);
        Assert.False(Await(_appleChannel.IsAuthenticated));
    }

    [Fact]
    public void SigningOutDeletesTheDataOfAppleSignIn()
    {
        _apple.LoginInfo = CreateAppleLogin("Ada", userId: "7");
        Assert.True(Await(_appleChannel.Login()).IsSuccessful);
        // Confirms that the login stored something. Without this, the check after the logout would
        // also pass if nothing had ever been written.
        Assert.True(_preferences.HasKey(AppleKey));

        Assert.True(Await(_appleChannel.Logout()).IsSuccessful);
        Assert.False(_preferences.HasKey(AppleKey));
    }

    /// <summary>
    /// The authorization code is the same for each login, so the tests vary just the name and the
    /// user ID.
    /// </summary>
    private static SiwaLoginInfo CreateAppleLogin(string? name, string userId) =>
        new(name, email: null, userId, AuthorizationCode, idToken: null);

    /// <summary>
    /// Throws before a task even exists, so the wrapper has to catch exceptions from the call
    /// itself and not just from awaiting its result.
    /// </summary>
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

        /// <summary>
        /// The state depends on the user ID alone: null is not found, and any other value counts as
        /// authorized.
        /// </summary>
        public override Task<SignInWithAppleCredentialState> GetCredentialState(string? userId) =>
            Task.FromResult(userId == null ? SignInWithAppleCredentialState.NotFound : SignInWithAppleCredentialState.Authorized);
    }

    /// <summary>Simulates the service that exchanges Apple's authorization code for an access token.</summary>
    private sealed class FakeTokenService : HttpMessageHandler
    {
        /// <summary>
        /// With two dollar signs, double braces mark the inserted value and single braces stay
        /// literal, which gives {"accessToken":"corn"}.
        /// </summary>
        public string ResponseText { get; set; } = $$"""{"accessToken":"{{AccessToken}}"}""";

        public Dictionary<string, string> Headers { get; private set; } = [];

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            // Replaces the headers of the previous request, so tests see those of the latest one.
            // Several values of one header are joined without a separator.
            Headers = request.Headers.ToDictionary(static header => header.Key, static header => string.Concat(header.Value));
            return Task.FromResult(
                new HttpResponseMessage(HttpStatusCode.OK) { Content = new StringContent(ResponseText), RequestMessage = request });
        }
    }
}
