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

    private readonly List<string> _results = [];
    private readonly List<string> _sentTokens = [];
    private Action<string>? _reportRevocation;

    [Fact]
    public void AppleSignInIsUnsupportedOnThisPlatform()
    {
        Apple.Initialize();
        Assert.False(Apple.IsSupported());
        Assert.Equal("AppleAuthManager is not supported in this platform", Assert.Throws<NotSupportedException>(Apple.Login).Message);
    }

    [Fact]
    public void OnlyAResponseWithTheRightStateSignsIn()
    {
        RespondWith(static (_, _, succeed, _) => succeed(CreateCredential("another state")));
        SignIn();
        RespondWith(static (_, _, succeed, _) => succeed(new AppleCredential("ada")));
        SignIn();
        Assert.Empty(_results);
        Assert.False(Apple.IsBound());

        RespondWith(static (_, state, succeed, _) => succeed(CreateCredential(state)));
        SignIn();
        Assert.Equal(["success"], _results);
        Assert.True(Apple.IsBound());
        Assert.Equal("Dr Ada  Appleyard", Apple.GetMe()!.Name);
        Assert.Equal(6, _sentTokens.Distinct().Count());
        Assert.All(_sentTokens, static state => Assert.Matches("^VX_SNS_(NONCE|STATE)_[0-9]{30,}$", state));
    }

    [Fact]
    public void ARevokedLoginIsNoLongerBound()
    {
        RespondWith(static (_, state, succeed, _) => succeed(CreateCredential(state)));
        SignIn();
        var wasBound = Apple.IsBound();
        Apple.OnCredentialsRevoked += (_, _) => _results.Add($"revoked, bound: {Apple.IsBound()}");
        _reportRevocation!("The player has taken it back.");
        Assert.True(wasBound);
        Assert.Equal("success, revoked, bound: False", string.Join(", ", _results));
    }

    [Theory]
    [InlineData(CanceledError, "", CanceledError, "cancelled Canceled", 1)]
    [InlineData(CanceledError, "why", FailedError, "failed Failed", 2)]
    [InlineData(UnknownError, "", CanceledError, "cancelled Canceled", 2)]
    public void OnlyACancelledQuickLoginIsNotRepeated(int quickCode, string quickReason, int code, string result, int loginCount)
    {
        RespondWith((isQuick, _, _, fail) => fail(new AppleError(isQuick ? quickCode : code, ErrorDomain, "", isQuick ? quickReason : "")));
        Apple.OnError += (_, args) => _results[^1] += $" {args.Error}";
        SignIn();
        Assert.Equal([result], _results);

        // Each login sends a nonce and a state.
        Assert.Equal(loginCount * 2, _sentTokens.Count);
    }

    [Theory]
    [InlineData(SignInWithAppleCredentialState.Authorized, true, "")]
    [InlineData(SignInWithAppleCredentialState.NotFound, false, "")]
    [InlineData(SignInWithAppleCredentialState.Revoked, false, "revoked")]
    public void CredentialsThatAreNoLongerValidAreDeleted(SignInWithAppleCredentialState state, bool staysBound, string expectedEvent)
    {
        var wrapper = new VSignInWithAppleWrapperNexo(new FakeAppleWrapper(state), GetService<IPersistencyService>());
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        var service = new AppleSignInServiceWrapper(wrapper);
        service.OnCredentialsRevoked += (_, _) => _results.Add("revoked");
        service.Login(() => _results.Add("success"), null);
        WaitFor(() => _results.Count == 1);
        Assert.True(service.IsBound());
        Assert.Equal("ada", wrapper.GetPersistentUserId());
        Assert.Equal("Ada", service.GetMe()!.Name);

        CredentialState? credentialState = null;
        service.GetIdCredentialState(received => credentialState = received, failure: null);
        WaitFor(() => credentialState != null);
        Assert.Equal(staysBound, service.IsBound());
        Assert.Equal(staysBound ? "ada" : null, wrapper.GetPersistentUserId());
        Assert.Equal((int)state, (int)credentialState!);
        Assert.Equal(expectedEvent, string.Concat(_results[1..]));
    }

    [Fact]
    public void TheLoginFailsWithoutAWrapper()
    {
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        var service = new AppleSignInServiceWrapper();
        service.Login(null, isCancelled => _results.Add($"{isCancelled}"));
        service.GetSIWATransfersForUser(null, () => _results.Add("no transfers"));
        Assert.Equal(["False", "no transfers"], _results);
        Assert.Null(service.GetMe());
    }

    private static AppleIdCredential CreateCredential(string state) => new("ada", state, new AppleName("Dr", "Ada", null, "Appleyard"));

    private void SignIn() => Apple.Login(() => _results.Add("success"), isCancelled => _results.Add(isCancelled ? "cancelled" : "failed"));

    private void RespondWith(Action<bool, string, Action<AppleCredential>, Action<AppleError>> respond)
    {
        PlatformServices.AppleSignIn = ScriptedFake<IAppleSignInPlatform>.CreateInstance((operation, arguments) =>
        {
            if (operation == "SetRevokedCallback")
            {
                _reportRevocation = (Action<string>)arguments[0]!;
            }

            if (operation is "QuickLogin" or "Login")
            {
                string[] texts = [.. arguments.OfType<string>()];
                _sentTokens.AddRange(texts);
                respond(operation == "QuickLogin", texts[1], (Action<AppleCredential>)arguments[^2]!, (Action<AppleError>)arguments[^1]!);
            }

            return operation == "get_IsSupported" ? true : null;
        });
        Apple.Initialize();
    }

    private sealed class FakeAppleWrapper(SignInWithAppleCredentialState state) : SignInWithAppleWrapperBase
    {
        public override Task<Result<SiwaLoginInfo, LoginChannelFailure>> Authenticate() =>
            Task.FromResult(Result<SiwaLoginInfo, LoginChannelFailure>.Success(new SiwaLoginInfo("Ada", null, "ada", null, null)));

        public override Task<SignInWithAppleCredentialState> GetCredentialState(string? userId) => Task.FromResult(state);
    }
}

/// <summary>Provides the Apple sign-in service with the embedded backend.</summary>
public abstract class AppleSignInTest : Bridge.BackendTest
{
    static AppleSignInTest() => Environment.SetEnvironmentVariable("ORCHADO_TRANSFERS_SECRET", "the transfers-secret");

    protected static IAppleSignInService Apple => ServiceUtils.LoadDependency<IAppleSignInService, AppleSignInService>();
}
