using Outside;
using Outside.Apple;
using Vrelworks.Framework.Services.AppleSignIn;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Social;

/// <summary>Signing in with Apple, here and where there is such a thing.</summary>
public sealed class AppleSignInTests : TransferTest
{
    private const string Domain = "com.apple.AuthenticationServices.AuthorizationError";

    private readonly List<string> _ends = [];
    private readonly List<string> _states = [];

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

    private void Login() => Apple.Login(() => _ends.Add("success"), isCancelled => _ends.Add(isCancelled ? "cancelled" : "failed"));

    private void Offer(Action<bool, string, Action<AppleCredential>, Action<AppleError>> answer)
    {
        Surroundings.AppleSignIn = Scripted<IAppleSignInPlatform>.As((operation, arguments) =>
        {
            if (operation is "QuickLogin" or "Login")
            {
                string[] texts = [.. arguments.OfType<string>()];
                _states.AddRange(texts);
                answer(operation == "QuickLogin", texts[1], (Action<AppleCredential>)arguments[^2]!, (Action<AppleError>)arguments[^1]!);
            }

            return null;
        });
        Apple.Initialize();
    }
}

/// <summary>The service for Apple's players before the embedded backend.</summary>
public abstract class TransferTest : Bridge.BridgeTest
{
    static TransferTest() => Environment.SetEnvironmentVariable("ORCHADO_TRANSFERS_SECRET", "the transfers-secret");

    protected static IAppleSignInService Apple => ServiceUtils.LoadDependency<IAppleSignInService, AppleSignInService>();
}
