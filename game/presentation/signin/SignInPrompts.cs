using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Services.Qdk;
using QuenzaAccountAuthCodeFlowBase = Quenza.Authentication.V2.QuenzaAccountAuthCodeFlowBase;
using QuenzaAccountLoginFlowBase = Quenza.Authentication.V2.QuenzaAccountLoginFlowBase;

namespace Vrelworks.Orchado;

/// <summary>
/// Shows the prompts of the sign-in process as dialogs, but only if the player has started the process. Otherwise, prompts are cancelled
/// immediately, in particular during startup.
/// </summary>
public sealed class SignInPrompts : AuthenticationFlowCallback
{
    private static readonly AsyncLocal<SignInScreen?> CurrentScreen = new();

    /// <summary>The screen that shows the sign-in prompts, or null if the current sign-in was not started by the player.</summary>
    private static SignInScreen? Screen => !AutomaticLogin.IsRunning && CurrentScreen.Value.Exists() ? CurrentScreen.Value : null;

    /// <summary>
    /// Runs an operation that the player has requested for their account. Until it ends, it can show sign-in prompts, and the farm does not
    /// respond to touches.
    /// </summary>
    public static async Task<T> RunWithPrompts<T>(Func<Task<T>> operation)
    {
        var screen = SignInScreen.Open();
        CurrentScreen.Value = screen;
        try
        {
            return await operation();
        }
        finally
        {
            screen.Close();
        }
    }

    public override void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow) =>
        PromptForAddress(loginFlow, "Your e-mail", "With your e-mail address, you can use your account on any computer.");

    public override void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow) =>
        PromptForAddress(loginFlow, "New address", "Which e-mail address should your account have from now on?");

    public override Task OnPromptEmailAttribution(QuenzaAccountLoginFlowBase loginFlow, string currentEmail)
    {
        PromptForAddress(loginFlow, "Your e-mail", "At which e-mail address can we reach you about this game?", currentEmail);
        return Task.CompletedTask;
    }

    public override void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
    {
        if (Screen is not { } screen)
        {
            authCodeFlow.Cancel();
            return;
        }

        CodeWindow.Show(
            screen,
            authCodeFlow.Identifier,
            authCodeFlow.VerificationOptional,
            async code => GetErrorMessage(await authCodeFlow.SubmitCode(code)),
            async () => GetErrorMessage(await authCodeFlow.ResendCode()),
            authCodeFlow.Cancel);
    }

    public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo)
    {
        var choiceCompletion = new TaskCompletionSource<SecurityMethodChoice>();
        var emailLogin = securityChallengeInfo?.EmailAuthId;
        var captcha = securityChallengeInfo?.Captcha;
        if (Screen is not { } screen || (emailLogin == null && captcha == null))
        {
            choiceCompletion.SetCanceled();
            return choiceCompletion.Task;
        }

        ChallengeWindow.Show(
            screen,
            emailLogin?.Label ?? emailLogin?.Id,
            onEmailChosen: () => choiceCompletion.SetResult(SecurityMethodChoice.EmailAuth),
            onCaptchaChosen: captcha == null ? null : () => choiceCompletion.SetResult(SecurityMethodChoice.Captcha),
            onCancel: choiceCompletion.SetCanceled);
        return choiceCompletion.Task;
    }

    public override void OnPromptCaptcha(CaptchaChallengeFlowBase flow)
    {
        if (Screen is not { } screen || flow.CaptchaUrl is not { } page)
        {
            flow.Cancel();
            return;
        }

        SafeInvoker.FireAndForget(CaptchaWindow.Show(screen, page, flow.CompleteChallenge, Fail, flow.Cancel));

        void Fail() => flow.Fail(CaptchaChallengeFlowError.Network);
    }

    public override async Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, ConsentSettings consentSettings)
    {
        if (Screen is not { } screen)
        {
            return new ConfirmCreateResult(confirmed: false, OptInChoice.No);
        }

        // True or false if the player creates the account, depending on whether they subscribe to news. Null if they cancel.
        var newsChoiceCompletion = new TaskCompletionSource<bool?>();
        NewAccountWindow.Show(
            screen,
            emailAddress ?? "",
            consentSettings.DisplayOptIn,
            onConfirmed: isSubscribing => newsChoiceCompletion.SetResult(isSubscribing),
            onCancel: () => newsChoiceCompletion.SetResult(null));
        if (await newsChoiceCompletion.Task is not { } wantsNews)
        {
            return new ConfirmCreateResult(confirmed: false, OptInChoice.No);
        }

        if (!consentSettings.DisplayOptIn)
        {
            return new ConfirmCreateResult(confirmed: true, OptInChoice.NoChoice);
        }

        var optIn = await ConfirmNewsChoice(screen, wantsNews, consentSettings);
        return new ConfirmCreateResult(confirmed: true, optIn);
    }

    public override async Task<OptInChoice> OnPromptEmailAttributionComplete(string? emailAddress, ConsentSettings consentSettings)
    {
        if (Screen is not { } screen || !consentSettings.DisplayOptIn)
        {
            return OptInChoice.NoChoice;
        }

        var newsChoice = await PromptForNewsConsent(screen, "May we send you e-mails with news and offers?");
        return newsChoice is { } wantsNews ? await ConfirmNewsChoice(screen, wantsNews, consentSettings) : OptInChoice.NoChoice;
    }

    public override Task OnVerificationLinkSent(string? emailAddress)
    {
        if (Screen is not { } screen)
        {
            return Task.CompletedTask;
        }

        var closeCompletion = new TaskCompletionSource();
        LinkWindow.Show(screen, emailAddress ?? "", closeCompletion.SetResult);
        return closeCompletion.Task;
    }

    public override Task<RecoveryChoice> OnPromptAccountRecovery(
        AccountDetails? currentAccount, IdentityErrorInfo attachConflict, AuthenticationMethod authMethod)
    {
        if (Screen is not { } screen)
        {
            return Task.FromResult(RecoveryChoice.Cancel);
        }

        var choiceCompletion = new TaskCompletionSource<RecoveryChoice>();
        ConflictWindow.Show(
            screen,
            attachConflict.LoginCredentials?.Identifier ?? $"{authMethod}",
            currentPlayerId: $"{currentAccount?.GameAccount?.PlayerId}",
            otherPlayerId: $"{attachConflict.PlayerId}",
            onKeep: () => choiceCompletion.SetResult(RecoveryChoice.Cancel),
            onSwitch: () => choiceCompletion.SetResult(RecoveryChoice.Recover));
        return choiceCompletion.Task;
    }

    private static void PromptForAddress(QuenzaAccountLoginFlowBase flow, string title, string text, string initialAddress = "")
    {
        if (Screen is not { } screen)
        {
            flow.Cancel();
            return;
        }

        AddressWindow.Show(screen, title, text, initialAddress, address => SubmitAddress(screen, flow, address), flow.Cancel);
    }

    /// <summary>
    /// Submits the e-mail address that the player has entered. Returns an error message, or null if the dialog can be closed.
    /// </summary>
    private static async Task<string?> SubmitAddress(SignInScreen screen, QuenzaAccountLoginFlowBase flow, string address)
    {
        // This method is called by an input event, where the value that RunWithPrompts has set is not available.
        CurrentScreen.Value = screen;
        var result = await flow.SubmitIdentifier(address);
        if (!result.IsSuccessful && result.ErrorValue.IdentityError == IdentityError.AttachConflict)
        {
            // The address is valid, but belongs to another account. With this error, the flow lets the player choose one of the accounts.
            flow.Fail(result.ErrorInfo);
            return null;
        }

        return GetErrorMessage(result);
    }

    private static string? GetErrorMessage(Result<IdentityErrorInfo> result) =>
        result.IsSuccessful ? null : SignInErrorMessages.GetMessage(result.ErrorValue);

    /// <summary>Returns the player's choice, after asking for a second confirmation where the law requires a double opt-in.</summary>
    private static async Task<OptInChoice> ConfirmNewsChoice(SignInScreen screen, bool wantsNews, ConsentSettings consent)
    {
        if (!wantsNews)
        {
            return OptInChoice.No;
        }

        if (!consent.DisplayDoubleOptIn)
        {
            return OptInChoice.Yes;
        }

        const string Question = "You would like to receive e-mails with news and offers. Is that right?";
        var isConfirmed = await PromptForNewsConsent(screen, Question) == true;
        return isConfirmed ? OptInChoice.Yes : OptInChoice.No;
    }

    /// <summary>Asks whether the player wants to receive e-mails with news. Returns null if they have closed the dialog.</summary>
    private static Task<bool?> PromptForNewsConsent(SignInScreen screen, string text)
    {
        var decision = new TaskCompletionSource<bool?>();
        NewsWindow.Show(screen, text, onAnswered: wantsNews => decision.SetResult(wantsNews), onCancel: () => decision.SetResult(null));
        return decision.Task;
    }
}
