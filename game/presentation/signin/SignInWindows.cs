/*
 * Answers the prompts of the authentication flow with windows on one shared SignInScreen. Do opens
 * that screen, keeps it in an AsyncLocal while the account operation runs, and closes it at the
 * end. The overrides called meanwhile read it through Screen. Without a screen they cancel,
 * decline or return a neutral answer, so the flow never waits for a player who was not asked. With
 * one, they open a window whose callbacks either drive the flow object directly or complete a task
 * that the flow awaits.
 */
using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Services.Qdk;
using QuenzaAccountAuthCodeFlowBase = Quenza.Authentication.V2.QuenzaAccountAuthCodeFlowBase;
using QuenzaAccountLoginFlowBase = Quenza.Authentication.V2.QuenzaAccountLoginFlowBase;

namespace Vrelworks.Orchado;

/// <summary>
/// Shows what signing in asks as windows, but only when the player has asked for something himself. Whatever else has a question is turned down
/// at once, above all while the game starts.
/// </summary>
public sealed class SignInWindows : AuthenticationFlowCallback
{
    /// <summary>
    /// Flows along the async calls started by Do, so a prompt finds its screen without a parameter.
    /// Code that starts elsewhere, such as an input event, does not inherit it and must set it
    /// again, as Judge does.
    /// </summary>
    private static readonly AsyncLocal<SignInScreen?> Asked = new();

    /// <summary>Where the player is asked back; none when this is not his doing.</summary>
    private static SignInScreen? Screen => !AutomaticLogin.IsRunning && Asked.Value.Exists() ? Asked.Value : null;

    /// <summary>Does with the account what the player wants. Until it is done, he can be asked, and the farm is out of his reach.</summary>
    public static async Task<T> Do<T>(Func<Task<T>> wish)
    {
        // Must be set before the operation starts, because its async calls inherit the value from
        // here. The caller of Do does not see the assignment, since an async method's changes to
        // an AsyncLocal end with it.
        var screen = Asked.Value = SignInScreen.Open();
        try
        {
            return await wish();
        }
        finally
        {
            // Also runs if the operation throws or is cancelled. Otherwise the screen would stay
            // over the farm and keep blocking touches.
            screen.Close();
        }
    }

    public override void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow) =>
        AskAddress(loginFlow, "Your e-mail", "With your e-mail address you find your account again on any computer.");

    public override void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow) =>
        AskAddress(loginFlow, "New e-mail", "Which address shall your account have from now on?");

    public override Task OnPromptEmailAttribution(QuenzaAccountLoginFlowBase loginFlow, string currentEmail)
    {
        AskAddress(loginFlow, "Your e-mail", "At which address can we reach you about this game?", currentEmail);
        // Completes at once, without waiting for the address. The answer reaches the flow later,
        // through SubmitIdentifier or Cancel.
        return Task.CompletedTask;
    }

    public override void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
    {
        if (Screen is not { } screen)
        {
            authCodeFlow.Cancel();
            return;
        }

        CodeWindow.Ask(
            screen,
            authCodeFlow.Identifier,
            authCodeFlow.VerificationOptional,
            async code => Explain(await authCodeFlow.SubmitCode(code)),
            async () => Explain(await authCodeFlow.ResendCode()),
            authCodeFlow.Cancel);
    }

    public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo)
    {
        // A task source accepts one outcome only, and a second SetResult or SetCanceled throws.
        // The window must therefore call exactly one of its callbacks, once.
        var choice = new TaskCompletionSource<SecurityMethodChoice>();
        var (address, captcha) = (securityChallengeInfo?.EmailAuthId, securityChallengeInfo?.Captcha);
        if (Screen is not { } screen || (address ?? captcha) == null)
        {
            choice.SetCanceled();
        }
        else
        {
            // Without a captcha its callback is null, so that choice has no action. The e-mail
            // login is named by its label, or by its ID if it has none.
            ChallengeWindow.Ask(
                screen,
                address?.Label ?? address?.Id,
                () => choice.SetResult(SecurityMethodChoice.EmailAuth),
                captcha == null ? null : () => choice.SetResult(SecurityMethodChoice.Captcha),
                choice.SetCanceled);
        }

        return choice.Task;
    }

    public override void OnPromptCaptcha(CaptchaChallengeFlowBase flow)
    {
        if (Screen is { } screen && flow.CaptchaUrl is { } page)
        {
            // The override returns void, so nothing can await the window's task. A failure is
            // reported as a network error, which keeps it distinct from the player's cancelling.
            Guard.FireAndForget(CaptchaWindow.Ask(screen, page, flow.CompleteChallenge, () => flow.Fail(CaptchaChallengeFlowError.Network), flow.Cancel));
        }
        else
        {
            flow.Cancel();
        }
    }

    public override async Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, ConsentSettings consentSettings)
    {
        if (Screen is not { } screen)
        {
            return new ConfirmCreateResult(false, OptInChoice.No);
        }

        var answer = new TaskCompletionSource<bool?>();
        NewAccountWindow.Ask(
            screen, emailAddress ?? "", consentSettings.DisplayOptIn, wantsNews => answer.SetResult(wantsNews), () => answer.SetResult(null));
        // Null means cancelled, so no account is created, while false still creates one. If the
        // opt-in was not displayed, the result is NoChoice whatever the window passed. For
        // example, false with the opt-in displayed gives a confirmed account with No.
        return await answer.Task is not { } wantsNews ? new ConfirmCreateResult(false, OptInChoice.No)
            : !consentSettings.DisplayOptIn ? new ConfirmCreateResult(true, OptInChoice.NoChoice)
            : new ConfirmCreateResult(true, await Confirm(screen, wantsNews, consentSettings));
    }

    /// <summary>
    /// The conditions are checked from left to right, so the question appears only with a screen
    /// and a required opt-in. Closing it gives NoChoice, whereas declining gives No.
    /// </summary>
    public override async Task<OptInChoice> OnPromptEmailAttributionComplete(string? emailAddress, ConsentSettings consentSettings) =>
        Screen is { } screen && consentSettings.DisplayOptIn && await AskAboutNews(screen, "May we send you letters with news and offers?") is { } wantsNews
            ? await Confirm(screen, wantsNews, consentSettings)
            : OptInChoice.NoChoice;

    public override Task OnVerificationLinkSent(string? emailAddress)
    {
        if (Screen is not { } screen)
        {
            return Task.CompletedTask;
        }

        var end = new TaskCompletionSource();
        LinkWindow.Tell(screen, emailAddress ?? "", end.SetResult);
        return end.Task;
    }

    public override Task<RecoveryChoice> OnPromptAccountRecovery(
        AccountDetails? currentAccount, IdentityErrorInfo attachConflict, AuthenticationMethod authMethod)
    {
        if (Screen is not { } screen)
        {
            return Task.FromResult(RecoveryChoice.Cancel);
        }

        var choice = new TaskCompletionSource<RecoveryChoice>();
        // Without a login identifier, the name of the authentication method is shown. A missing
        // account or player ID becomes an empty text. Keeping the current account is reported as
        // Cancel.
        ConflictWindow.Ask(
            screen,
            attachConflict.LoginCredentials?.Identifier ?? $"{authMethod}",
            $"{currentAccount?.GameAccount?.PlayerId}",
            $"{attachConflict.PlayerId}",
            () => choice.SetResult(RecoveryChoice.Cancel),
            () => choice.SetResult(RecoveryChoice.Recover));
        return choice.Task;
    }

    private static void AskAddress(QuenzaAccountLoginFlowBase flow, string title, string text, string known = "")
    {
        if (Screen is { } screen)
        {
            AddressWindow.Ask(screen, title, text, known, address => Judge(screen, flow, address), flow.Cancel);
        }
        else
        {
            flow.Cancel();
        }
    }

    /// <summary>
    /// Returns null to let the address dialog close, or a text to keep it open. An empty text,
    /// which Explain gives for a cancelled step, keeps it open without marking the address as
    /// wrong.
    /// </summary>
    private static async Task<string?> Judge(SignInScreen screen, QuenzaAccountLoginFlowBase flow, string address)
    {
        // This begins with a key or a touch, but belongs to what the player has asked for before.
        Asked.Value = screen;
        // The flow may raise further prompts before this completes, and they look up the screen
        // through the value set above.
        var result = await flow.SubmitIdentifier(address);
        // Handled before Explain, which has no message of its own for this conflict and would tell
        // the player to try again in a moment.
        if (!result.IsSuccessful && result.ErrorValue.IdentityError == IdentityError.AttachConflict)
        {
            // The address is right; which of the two accounts it shall be is another question.
            flow.Fail(result.ErrorInfo);
            return null;
        }

        return Explain(result);
    }

    private static string? Explain(Result<IdentityErrorInfo> result) => result.IsSuccessful ? null : SignInErrors.Explain(result.ErrorValue);

    /// <summary>Where the law wants a Yes to be given twice, it is.</summary>
    private static async Task<OptInChoice> Confirm(SignInScreen screen, bool wantsNews, ConsentSettings consent)
    {
        if (wantsNews && consent.DisplayDoubleOptIn)
        {
            // Only a clear yes counts: closing the second question gives null, and null == true is
            // false, so the result is No. A first answer of no skips this question.
            wantsNews = await AskAboutNews(screen, "You want letters with news and offers. Is that right?") == true;
        }

        return wantsNews ? OptInChoice.Yes : OptInChoice.No;
    }

    /// <summary>None when the player has not answered.</summary>
    private static Task<bool?> AskAboutNews(SignInScreen screen, string text)
    {
        var answer = new TaskCompletionSource<bool?>();
        NewsWindow.Ask(screen, text, wantsNews => answer.SetResult(wantsNews), () => answer.SetResult(null));
        return answer.Task;
    }
}
