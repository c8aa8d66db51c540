/*
 * Gives sign-in tests a running flow against the simulated backend, together with a scripted
 * player and helpers that wait for results. Start replaces the flow but keeps Stored, as a restart
 * of the program would, whereas StartElsewhere clears Stored first. Accounts at the servers
 * survive both. Tests pass the tasks of the flow to SignIn when they must succeed and to WhyNot
 * when they must fail.
 */
using Publisher.Tests.Services;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.NexoUtil;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Messaging;
using AuthenticationFlow = Quenza.Authentication.V2.Impl.AuthenticationFlow;

namespace Publisher.Tests.SignIn;

/// <summary>Signs players in at the backend. The player answers as a test says, and reads the letters that he gets.</summary>
public abstract class SignInBackendTest : IdentityWorldTest
{
    protected const string Ada = "ada@farm.example";

    protected SignInBackendTest()
    {
        // The order matters: Settings needs the player, and Start reads Settings. The properties
        // with initialisers, such as Stored and Channels, are already set by then.
        Player = new ScriptedPlayer { ReadCode = LastCode, SolveCaptcha = Solve };
        Settings = new AuthenticationFlowSettings.Builder(Player).Build();
        Flow = Start();
    }

    protected NexoPreferences Stored { get; } = new();

    protected Funnel Funnel { get; } = new();

    protected ScriptedPlayer Player { get; }

    protected AuthenticationFlowSettings Settings { get; }

    /// <summary>What the servers are told about his wish for marketing e-mail.</summary>
    protected List<bool> Wishes { get; } = [];

    protected LoginChannels Channels { get; } = [];

    protected AuthenticationFlow Flow { get; private set; }

    /// <summary>
    /// A new view of the same storage at each access, so it shows what the current flow has saved.
    /// </summary>
    protected AccountStorePreferences Accounts => new(Stored, App);

    /// <summary>Begins anew with what is stored, as the next start of the program does.</summary>
    protected AuthenticationFlow Start()
    {
        // The first call comes from the constructor, when there is no flow yet. Later the old flow
        // is disposed before its session is removed, so that two flows are not at work on the same
        // storage.
        Flow?.Dispose();
        Services.SetSession(null);
        return Flow = new AuthenticationFlow(
            Settings,
            Accounts,
            new SingularSsoTokenStoreWrappingMultiple(new SsoTokenStorePreferences(Stored, App)),
            Funnel,
            Identity,
            new Letters(this),
            Services,
            Channels);
    }

    /// <summary>A device that knows nothing yet.</summary>
    protected AuthenticationFlow StartElsewhere()
    {
        Stored.DeleteAll();
        return Start();
    }

    protected void Await(Func<bool> isReached)
    {
        var step = Host.FrameDuration;
        // Very short frames let many rounds pass in little time of the host. The limit on rounds
        // keeps a condition that never comes true from hanging the test.
        Host.FrameDuration = 1e-6;
        for (var frames = 0; !isReached() && frames < 1_000_000; frames++)
        {
            Host.RunFrames();
            Thread.Yield();
        }

        // Restored before the assertion, so that a failed wait does not leave the short frames
        // behind. The condition is evaluated once more below and must still hold then.
        Host.FrameDuration = step;
        Assert.True(isReached());
    }

    protected AccountDetails SignIn(Task<Result<AccountDetails, IdentityErrorInfo>> task)
    {
        var result = Await(task);
        Assert.True(result.IsSuccessful, $"{result}");
        // Success alone is not enough: the returned account must be the very object that the flow
        // now holds as current.
        Assert.Same(Flow.Account, result.SuccessValue);
        return result.SuccessValue;
    }

    /// <summary>
    /// Generic because a task of a derived result does not convert to a task of its base. The
    /// constraint lets any result with an IdentityErrorInfo through.
    /// </summary>
    protected (IdentityError Error, IdentityErrorCategory Category) WhyNot<T>(Task<T> task)
        where T : Result<IdentityErrorInfo>
    {
        var result = Await(task);
        Assert.False(result.IsSuccessful);
        return (result.ErrorValue.IdentityError, result.ErrorValue.Category);
    }

    protected static long IdOf(AccountDetails? account) => account!.GameAccount!.PlayerId.Value;

    private string Solve(Uri page)
    {
        // The first visit tells which answer the page wants, and the second sends it and receives
        // the token.
        var wanted = (string)Visit(page.AbsoluteUri)["wanted"]!;
        return (string)Visit(page.AbsoluteUri, new { answer = wanted })["token"]!;
    }

    private sealed class Letters(SignInBackendTest test) : MessagingService(test.Services, new DeviceInfoDefault())
    {
        public override Task<Result<OptInStatusError>> SetOptInStatusV2(
            bool optIn, OptOutStatusInputType type, Pid? appAuthPid = null, CategoryOptouts? categoryOptouts = null)
        {
            // Noted before the request is sent, so a wish is listed even if the servers then
            // refuse it.
            test.Wishes.Add(optIn);
            return base.SetOptInStatusV2(optIn, type, appAuthPid, categoryOptouts);
        }
    }
}
