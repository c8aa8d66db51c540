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

/// <summary>Signing in with Apple, here and where there is such a thing.</summary>
public sealed class AppleSignInTests : TransferTest
{
    private const string Domain = "com.apple.AuthenticationServices.AuthorizationError";

    private readonly List<string> _ends = [];
    private readonly List<string> _states = [];
    private Action<string>? _revoke;

    [Fact]
    public void ThisPlatformSaysThatItHasNone()
    {
        Apple.Initialize();
        Assert.False(Apple.IsSupported());
        Assert.Equal("AppleAuthManager is not supported in this platform", Assert.Throws<NotSupportedException>(Apple.Login).Message);
    }

    [Fact]
    public void OnlyTheAnswerToThisVeryLoginSignsIn()
    {
        Offer(static (_, state, succeed, _) => succeed(new AppleIdCredential("ada", "another", new AppleName("Dr", "Ada", null, "Appleyard"))));
        Login();
        Offer(static (_, _, succeed, _) => succeed(new AppleCredential("ada")));
        Login();
        Assert.Empty(_ends);
        Assert.False(Apple.IsBound());

        Offer(static (_, state, succeed, _) => succeed(new AppleIdCredential("ada", state, new AppleName("Dr", "Ada", null, "Appleyard"))));
        Login();
        Assert.Equal(["success"], _ends);
        Assert.Equal((true, "Dr Ada  Appleyard"), (Apple.IsBound(), Apple.GetMe()!.Name));
        Assert.Equal(6, _states.Distinct().Count());
        Assert.All(_states, static state => Assert.Matches("^VX_SNS_(NONCE|STATE)_[0-9]{30,}$", state));
    }

    [Fact]
    public void ALoginThatAppleRevokesIsNoLongerBound()
    {
        Offer(static (_, state, succeed, _) => succeed(new AppleIdCredential("ada", state, new AppleName("Dr", "Ada", null, "Appleyard"))));
        Login();
        var wasBound = Apple.IsBound();
        Apple.OnCredentialsRevoked += (_, _) => _ends.Add($"revoked, bound: {Apple.IsBound()}");
        _revoke!("The player has taken it back.");
        Assert.Equal((true, "success, revoked, bound: False"), (wasBound, string.Join(", ", _ends)));
    }

    [Theory]
    [InlineData(1001, "", 1001, "cancelled Canceled", 1)]
    [InlineData(1001, "why", 1004, "failed Failed", 2)]
    [InlineData(1000, "", 1001, "cancelled Canceled", 2)]
    public void OnlyWhoHasSaidNoIsNotAskedAgain(int quickCode, string quickReason, int code, string end, int logins)
    {
        Offer((isQuick, _, _, fail) => fail(new AppleError(isQuick ? quickCode : code, Domain, "", isQuick ? quickReason : "")));
        Apple.OnError += (_, args) => _ends[^1] += $" {args.Error}";
        Login();
        Assert.Equal([end], _ends);
        Assert.Equal(logins * 2, _states.Count);
    }

    [Theory]
    [InlineData(SignInWithAppleCredentialState.Authorized, true, "")]
    [InlineData(SignInWithAppleCredentialState.NotFound, false, "")]
    [InlineData(SignInWithAppleCredentialState.Revoked, false, "revoked")]
    public void WhomAppleForgetsIsForgotten(SignInWithAppleCredentialState state, bool isBound, string heard)
    {
        var wrapper = new VSignInWithAppleWrapperNexo(new Siwa(state), Service<IPersistencyService>());
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        var service = new AppleSignInServiceWrapper(wrapper);
        service.OnCredentialsRevoked += (_, _) => _ends.Add("revoked");
        service.Login(() => _ends.Add("success"), null);
        Await(() => _ends.Count == 1);
        Assert.Equal((true, "ada", "Ada"), (service.IsBound(), wrapper.GetPersistentUserId(), service.GetMe()!.Name));

        CredentialState? answer = null;
        service.GetIdCredentialState(given => answer = given, null);
        Await(() => answer != null);
        Assert.Equal((isBound, isBound ? "ada" : null, (int)state), (service.IsBound(), wrapper.GetPersistentUserId(), (int)answer!));
        Assert.Equal(heard, string.Concat(_ends[1..]));
    }

    [Fact]
    public void WithoutAWrapperNobodyIsLetIn()
    {
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        var service = new AppleSignInServiceWrapper();
        service.Login(null, isCancelled => _ends.Add($"{isCancelled}"));
        service.GetSIWATransfersForUser(null, () => _ends.Add("no transfers"));
        Assert.Equal(["False", "no transfers"], _ends);
        Assert.Null(service.GetMe());
    }

    private void Login() => Apple.Login(() => _ends.Add("success"), isCancelled => _ends.Add(isCancelled ? "cancelled" : "failed"));

    private void Offer(Action<bool, string, Action<AppleCredential>, Action<AppleError>> answer)
    {
        PlatformServices.AppleSignIn = Scripted<IAppleSignInPlatform>.As((operation, arguments) =>
        {
            if (operation == "SetRevokedCallback")
            {
                _revoke = (Action<string>)arguments[0]!;
            }

            if (operation is "QuickLogin" or "Login")
            {
                string[] texts = [.. arguments.OfType<string>()];
                _states.AddRange(texts);
                answer(operation == "QuickLogin", texts[1], (Action<AppleCredential>)arguments[^2]!, (Action<AppleError>)arguments[^1]!);
            }

            return operation == "get_IsSupported" ? true : null;
        });
        Apple.Initialize();
    }

    private sealed class Siwa(SignInWithAppleCredentialState state) : SignInWithAppleWrapperBase
    {
        public override Task<Result<SiwaLoginInfo, LoginChannelFailure>> Authenticate() =>
            Task.FromResult(Result<SiwaLoginInfo, LoginChannelFailure>.Success(new SiwaLoginInfo("Ada", null, "ada", null, null)));

        public override Task<SignInWithAppleCredentialState> GetCredentialState(string? userId) => Task.FromResult(state);
    }
}

/// <summary>The service for Apple's players before the embedded backend.</summary>
public abstract class TransferTest : Bridge.BridgeTest
{
    static TransferTest() => Environment.SetEnvironmentVariable("ORCHADO_TRANSFERS_SECRET", "the transfers-secret");

    protected static IAppleSignInService Apple => ServiceUtils.LoadDependency<IAppleSignInService, AppleSignInService>();
}
