using Publisher.Tests.Services;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.NexoUtil;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;
using AuthenticationFlow = Quenza.Authentication.V2.Impl.AuthenticationFlow;

namespace Publisher.Tests.SignIn;

/// <summary>Signs players in using the complete backend. A scripted player responds to the prompts and reads the e-mails.</summary>
public abstract class SignInTestBase : IdentityTestBase
{
    protected const string PlayerEmail = "ada@farm.example";

    protected SignInTestBase()
    {
        Player = new ScriptedPlayer { ReadCode = GetLastCode, SolveCaptcha = SolveCaptcha };
        Settings = new AuthenticationFlowSettings.Builder(Player).Build();
        LoginFlow = RestartGame();
    }

    protected NexoPreferences StoredPreferences { get; } = new();

    protected SignInStepRecorder StepRecorder { get; } = new();

    protected ScriptedPlayer Player { get; }

    protected AuthenticationFlowSettings Settings { get; }

    /// <summary>The player's choices about marketing e-mail that were sent to the server.</summary>
    protected List<bool> SentMarketingChoices { get; } = [];

    protected LoginChannels Channels { get; } = [];

    protected AuthenticationFlow LoginFlow { get; private set; }

    protected AccountStorePreferences AccountStore => new(StoredPreferences, AppId);

    /// <summary>Creates a new sign-in flow from the stored data, as if the game had been restarted.</summary>
    protected AuthenticationFlow RestartGame()
    {
        LoginFlow?.Dispose();
        Services.SetSession(null);
        return LoginFlow = new AuthenticationFlow(
            Settings,
            AccountStore,
            new SingularSsoTokenStoreWrappingMultiple(new SsoTokenStorePreferences(StoredPreferences, AppId)),
            StepRecorder,
            Identity,
            new RecordingMessagingService(this),
            Services,
            Channels);
    }

    /// <summary>Starts the game without stored data, as if on a new device.</summary>
    protected AuthenticationFlow StartGameOnNewDevice()
    {
        StoredPreferences.DeleteAll();
        return RestartGame();
    }

    /// <summary>Runs frames until a condition is true. The game clock barely advances.</summary>
    protected void WaitUntil(Func<bool> condition)
    {
        const int MaxFrameCount = 1_000_000;
        var originalFrameDuration = Host.FrameDuration;
        Host.FrameDuration = 1e-6;
        for (var frame = 0; frame < MaxFrameCount && !condition(); frame++)
        {
            Host.RunFrames();
            Thread.Yield();
        }

        Host.FrameDuration = originalFrameDuration;
        Assert.True(condition());
    }

    /// <summary>Signs in as the game does when it starts: to the last account or, if there is none, to a new anonymous account.</summary>
    protected AccountDetails SignInAutomatically() => ExpectAccount(LoginFlow.Login(frictionlessRecoveryEnabled: true));

    protected AccountDetails RestartGameAndSignIn()
    {
        RestartGame();
        return SignInAutomatically();
    }

    /// <summary>Signs in with an e-mail address or a social network. If the login belongs to no account, creates one.</summary>
    protected AccountDetails SignInWith(AuthenticationMethod method) =>
        ExpectAccount(LoginFlow.LoginWith(method, createGameAccountIfNotFound: true));

    /// <summary>Waits for an operation that must succeed, and returns the account that is now signed in.</summary>
    protected AccountDetails ExpectAccount(Task<Result<AccountDetails, IdentityErrorInfo>> task)
    {
        var result = Await(task);
        Assert.True(result.IsSuccessful, $"{result}");
        Assert.Same(LoginFlow.Account, result.SuccessValue);

        return result.SuccessValue;
    }

    /// <summary>Waits for an operation that must fail with the given error.</summary>
    protected void ExpectIdentityError<T>(IdentityError error, IdentityErrorCategory category, Task<T> task)
        where T : Result<IdentityErrorInfo>
    {
        var result = Await(task);
        Assert.False(result.IsSuccessful);
        Assert.Equal(error, result.ErrorValue.IdentityError);
        Assert.Equal(category, result.ErrorValue.Category);
    }

    protected static long GetPlayerId(AccountDetails? account) => account!.GameAccount!.PlayerId.Value;

    private string SolveCaptcha(Uri captchaPage)
    {
        var answer = (string)RequestPage(captchaPage.AbsoluteUri)["wanted"]!;
        return (string)RequestPage(captchaPage.AbsoluteUri, new { answer })["token"]!;
    }

    private sealed class RecordingMessagingService(SignInTestBase test) : MessagingService(test.Services, new DeviceInfoDefault())
    {
        public override Task<Result<OptInStatusError>> SetOptInStatusV2(
            bool optIn, OptOutStatusInputType type, Pid? appAuthPid = null, CategoryOptouts? categoryOptouts = null)
        {
            test.SentMarketingChoices.Add(optIn);
            return base.SetOptInStatusV2(optIn, type, appAuthPid, categoryOptouts);
        }
    }
}
