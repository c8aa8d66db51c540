using Outside;
using Outside.Apple;
using Quenza.Authentication;
using Quenza.Authentication.SignInWithApple;
using Quenza.Core.Util;
using Vrelworks.Framework.Services.AppleSignIn;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Xunit;
using Assert = Xunit.Assert;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Social;

/// <summary>Tests signing in with Apple, with a simulated platform that supports it.</summary>
public sealed class AppleSignInTests : AppleSignInTest
{
    private const string ErrorDomain = "com.apple.AuthenticationServices.AuthorizationError";
    private const int UnknownError = 1000;
    private const int CanceledError = 1001;
    private const int FailedError = 1004;
    private const string SuccessResult = "signed in";

    /// <summary>The results of all logins and the reported events, in order.</summary>
    private readonly List<string> _results = [];

    /// <summary>The nonce and the state of each login that was sent to the platform.</summary>
    private readonly List<string> _sentRandomValues = [];
    private Action<string>? _reportRevocation;

    [Fact]
    public void AppleSignInIsUnsupportedOnThisPlatform()
    {
        Apple.Initialize();
        Assert.False(Apple.IsSupported());
        var exception = Assert.Throws<NotSupportedException>(Apple.Login);
        Assert.Equal("AppleAuthManager is not supported in this platform", exception.Message);
    }

    /// <summary>Each login has a random state, which the response must repeat. Any other response could come from an attacker.</summary>
    [Fact]
    public void OnlyAResponseWithTheRightStateSignsIn()
    {
        RespondWith(static login => login.Succeed(CreateCredential("another state")));
        SignIn();

        // This response has no state.
        RespondWith(static login => login.Succeed(new AppleCredential("ada")));
        SignIn();

        Assert.Empty(_results);
        Assert.False(Apple.IsBound());

        RespondWith(static login => login.Succeed(CreateCredential(login.State)));
        SignIn();
        Assert.Equal([SuccessResult], _results);
        Assert.True(Apple.IsBound());

        // The second space belongs to the missing middle name.
        Assert.Equal("Dr Ada  Appleyard", Apple.GetMe()!.Name);
    }

    [Fact]
    public void EachLoginSendsNewRandomValues()
    {
        RespondWith(static login => login.Succeed(CreateCredential(login.State)));
        SignIn();
        SignIn();
        Assert.Equal(4, _sentRandomValues.Distinct().Count());
        Assert.All(_sentRandomValues, static value => Assert.Matches("^VX_SNS_(NONCE|STATE)_[0-9]{30,}$", value));
    }

    [Fact]
    public void ARevokedLoginIsNoLongerBound()
    {
        RespondWith(static login => login.Succeed(CreateCredential(login.State)));
        SignIn();
        Assert.True(Apple.IsBound());
        var isBoundDuringEvent = true;
        Apple.OnCredentialsRevoked += (_, _) => isBoundDuringEvent = Apple.IsBound();
        _reportRevocation!("The player has taken it back.");
        Assert.False(isBoundDuringEvent);
    }

    /// <summary>
    /// The service first tries a quick login without a dialog. If this fails, a normal login follows, unless the player has cancelled the
    /// quick one. A cancellation has no reason text.
    /// </summary>
    [Theory]
    [InlineData(CanceledError, "", CanceledError, "cancelled Canceled", 1)]
    [InlineData(CanceledError, "why", FailedError, "failed Failed", 2)]
    [InlineData(UnknownError, "", CanceledError, "cancelled Canceled", 2)]
    public void OnlyACancelledQuickLoginIsNotRepeated(
        int quickLoginError, string quickLoginReason, int normalLoginError, string expectedResult, int expectedLoginCount)
    {
        RespondWith(login => login.Fail(login.IsQuick
            ? new AppleError(quickLoginError, ErrorDomain, "", quickLoginReason)
            : new AppleError(normalLoginError, ErrorDomain, "", "")));

        // The error is reported after the result of the login.
        Apple.OnError += (_, args) => _results[^1] += $" {args.Error}";
        SignIn();
        Assert.Equal([expectedResult], _results);

        // Each login sends a nonce and a state.
        Assert.Equal(expectedLoginCount * 2, _sentRandomValues.Count);
    }

    [Theory]
    [InlineData(SignInWithAppleCredentialState.Authorized, true, false)]
    [InlineData(SignInWithAppleCredentialState.NotFound, false, false)]
    [InlineData(SignInWithAppleCredentialState.Revoked, false, true)]
    public void CredentialsThatAreNoLongerValidAreDeleted(SignInWithAppleCredentialState state, bool isKept, bool isRevocationReported)
    {
        var wrapper = new VSignInWithAppleWrapperNexo(new FakeAppleWrapper(state), GetService<IPersistencyService>());
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        var service = new AppleSignInServiceWrapper(wrapper);
        var hasRevocationEvent = false;
        service.OnCredentialsRevoked += (_, _) => hasRevocationEvent = true;
        var isSignedIn = false;
        service.Login(() => isSignedIn = true, null);
        WaitFor(() => isSignedIn);
        Assert.True(service.IsBound());
        Assert.Equal("ada", wrapper.GetPersistentUserId());
        Assert.Equal("Ada", service.GetMe()!.Name);

        CredentialState? reportedState = null;
        service.GetIdCredentialState(credentialState => reportedState = credentialState, failure: null);
        WaitFor(() => reportedState != null);
        Assert.Equal((int)state, (int)reportedState!);
        Assert.Equal(isKept, service.IsBound());
        Assert.Equal(isKept ? "ada" : null, wrapper.GetPersistentUserId());
        Assert.Equal(isRevocationReported, hasRevocationEvent);
    }

    [Fact]
    public void LoginsAndTransferRequestsFailWithoutAWrapper()
    {
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        var service = new AppleSignInServiceWrapper();
        bool? isCancelled = null;
        service.Login(null, isLoginCancelled => isCancelled = isLoginCancelled);

        // The login has failed, but not because the player has cancelled it.
        Assert.False(isCancelled);
        Assert.Null(service.GetMe());

        var hasTransferRequestFailed = false;
        service.GetSIWATransfersForUser(null, () => hasTransferRequestFailed = true);
        Assert.True(hasTransferRequestFailed);
    }

    private static AppleIdCredential CreateCredential(string state) => new("ada", state, new AppleName("Dr", "Ada", null, "Appleyard"));

    private void SignIn() => Apple.Login(
        () => _results.Add(SuccessResult),
        isCancelled => _results.Add(isCancelled ? "cancelled" : "failed"));

    /// <summary>Simulates a platform that supports signing in, and that responds to each login with the given function.</summary>
    private void RespondWith(Action<PlatformLogin> respond)
    {
        PlatformServices.AppleSignIn = ScriptedFake<IAppleSignInPlatform>.CreateInstance((operation, arguments) =>
        {
            switch (operation)
            {
                case "get_IsSupported":
                    return true;
                case nameof(IAppleSignInPlatform.SetRevokedCallback):
                    _reportRevocation = (Action<string>)arguments[0]!;
                    return null;
                case nameof(IAppleSignInPlatform.QuickLogin) or nameof(IAppleSignInPlatform.Login):
                    // The arguments contain the nonce and the state, and end with the two callbacks.
                    string[] randomValues = [.. arguments.OfType<string>()];
                    _sentRandomValues.AddRange(randomValues);
                    respond(new PlatformLogin(
                        IsQuick: operation == nameof(IAppleSignInPlatform.QuickLogin),
                        State: randomValues[1],
                        Succeed: (Action<AppleCredential>)arguments[^2]!,
                        Fail: (Action<AppleError>)arguments[^1]!));
                    return null;
                default:
                    return null;
            }
        });
        Apple.Initialize();
    }

    /// <summary>A login that the service has started on the platform.</summary>
    /// <param name="IsQuick">Whether the platform must not show a dialog.</param>
    /// <param name="State">A random value that the credential must contain.</param>
    /// <param name="Succeed">Signs the player in with a credential.</param>
    /// <param name="Fail">Reports an error.</param>
    private sealed record PlatformLogin(bool IsQuick, string State, Action<AppleCredential> Succeed, Action<AppleError> Fail);

    private sealed class FakeAppleWrapper(SignInWithAppleCredentialState state) : SignInWithAppleWrapperBase
    {
        public override Task<Result<SiwaLoginInfo, LoginChannelFailure>> Authenticate() =>
            Task.FromResult(Result<SiwaLoginInfo, LoginChannelFailure>.Success(new SiwaLoginInfo("Ada", null, "ada", null, null)));

        public override Task<SignInWithAppleCredentialState> GetCredentialState(string? userId) => Task.FromResult(state);
    }
}

/// <summary>Base class for tests of signing in with Apple, using the embedded backend.</summary>
public abstract class AppleSignInTest : Bridge.BackendTest
{
    static AppleSignInTest() => Environment.SetEnvironmentVariable("ORCHADO_TRANSFERS_SECRET", "the transfers-secret");

    protected static IAppleSignInService Apple => ServiceUtils.LoadDependency<IAppleSignInService, AppleSignInService>();
}
