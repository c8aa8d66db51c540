/*
 * Stands in for the player and answers sign-in callbacks from properties that a test sets
 * beforehand. Callbacks that receive a flow object answer by calling it, while the others answer
 * through the returned task. The properties are read when a prompt arrives, so a test can change
 * them between prompts. What was shown, rejected or changed is collected in lists for the test to
 * compare afterwards.
 */
using Quenza.Authentication;
using Quenza.Qdk.Services.Identity;
using AuthenticationFlowCallbacksBase = Quenza.Authentication.V2.AuthenticationFlowCallbacksBase;
using QuenzaAccountAuthCodeFlowBase = Quenza.Authentication.V2.QuenzaAccountAuthCodeFlowBase;
using QuenzaAccountLoginFlowBase = Quenza.Authentication.V2.QuenzaAccountLoginFlowBase;

namespace Publisher.Tests.SignIn;

/// <summary>Responds to sign-in prompts as a test specifies, and records the prompts.</summary>
public class ScriptedPlayer : AuthenticationFlowCallbacksBase
{
    /// <summary>
    /// In the order shown. Entries are fixed texts, some with a value added, such as "account 7"
    /// for a conflict with player 7.
    /// </summary>
    public List<string> ShownPrompts { get; } = [];

    /// <summary>The e-mail address that the player enters, or null if they cancel.</summary>
    public string? EmailAddress { get; set; }

    /// <summary>Whether the player enters a wrong code before the correct one.</summary>
    public bool EntersWrongCodeFirst { get; set; }

    /// <summary>
    /// Checked before EntersWrongCodeFirst, so it wins if both are set.
    /// </summary>
    public bool CancelsCodePrompt { get; set; }

    public bool ConfirmsNewAccount { get; set; } = true;

    /// <summary>The player's choice about marketing e-mail.</summary>
    public OptInChoice MarketingChoice { get; set; } = OptInChoice.Yes;

    /// <summary>The player's choice if a login belongs to another account.</summary>
    public RecoveryChoice AccountChoice { get; set; } = RecoveryChoice.Recover;

    /// <summary>Called while a prompt is open, before the player responds.</summary>
    public Func<Task> DuringPrompt { get; set; } = static () => Task.CompletedTask;

    /// <summary>How the player solves security challenges, or null if they cancel.</summary>
    public SecurityMethodChoice? SecurityMethod { get; set; } = SecurityMethodChoice.EmailAuth;

    /// <summary>
    /// Takes the address and returns the code sent to it. It is called afresh for each entry.
    /// </summary>
    public required Func<string, string> ReadCode { get; init; }

    public required Func<Uri, string> SolveCaptcha { get; init; }

    /// <summary>The errors of the player's rejected entries.</summary>
    public List<IdentityError> Errors { get; } = [];

    /// <summary>
    /// Player ids after and before each change. An id is null where there was no account or no game
    /// account.
    /// </summary>
    public List<(long? Now, long? Before)> AccountChanges { get; } = [];

    public override void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow) => EnterEmailAddress("address", loginFlow);

    public override void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow) => EnterEmailAddress("new address", loginFlow);

    public override Task OnPromptEmailAttribution(QuenzaAccountLoginFlowBase loginFlow, string currentEmail)
    {
        // Not awaited: the finished task returned below says only that the prompt was shown, not
        // that the address was accepted.
        EnterEmailAddress($"address of this game instead of '{currentEmail}'", loginFlow);
        return Task.CompletedTask;
    }

    /// <summary>
    /// Agrees regardless of MarketingChoice and leaves no entry in ShownPrompts.
    /// </summary>
    public override Task<OptInChoice> OnPromptEmailAttributionComplete(string? emailAddress, ConsentSettings consentSettings) =>
        Task.FromResult(OptInChoice.Yes);

    public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo)
    {
        ShownPrompts.Add("security challenge");
        // Giving up is a cancelled task, which throws in the caller that awaits it, not a special
        // choice.
        return SecurityMethod is { } choice
            ? Task.FromResult(choice)
            : Task.FromCanceled<SecurityMethodChoice>(new CancellationToken(canceled: true));
    }

    public override async void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
    {
        ShownPrompts.Add("code");
        if (CancelsCodePrompt)
        {
            authCodeFlow.Cancel();
            return;
        }

        if (EntersWrongCodeFirst)
        {
            var code = ReadCode(authCodeFlow.Identifier);
            // Changing only the last digit keeps the length and guarantees a different code:
            // "123450" becomes "123451", and "123457" becomes "123450". The code must not be
            // empty, or the index fails.
            var wrongDigit = code[^1] == '0' ? '1' : '0';
            var rejected = await authCodeFlow.SubmitCode(code[..^1] + wrongDigit);
            Errors.Add(rejected.ErrorValue.IdentityError);
        }

        // Reads the code again instead of reusing the one above, so a newer code would be picked
        // up after the wrong entry.
        var accepted = await authCodeFlow.SubmitCode(ReadCode(authCodeFlow.Identifier));
        Assert.True(accepted.IsSuccessful);
    }

    public override void OnPromptCaptcha(CaptchaChallengeFlowBase flow)
    {
        ShownPrompts.Add("captcha");
        flow.CompleteChallenge(SolveCaptcha(flow.CaptchaUrl!));
    }

    public override Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, ConsentSettings consentSettings)
    {
        ShownPrompts.Add("new account");
        return Task.FromResult(new ConfirmCreateResult(ConfirmsNewAccount, MarketingChoice));
    }

    public override async Task<RecoveryChoice> OnPromptAccountRecovery(
        AccountDetails? currentAccount, IdentityErrorInfo attachConflict, AuthenticationMethod authMethod)
    {
        ShownPrompts.Add($"account {attachConflict.PlayerId}");
        // AccountChoice is read only after this, so the callback may still change it. Of the
        // prompts here, this one alone waits for DuringPrompt.
        await DuringPrompt();
        return AccountChoice;
    }

    public override void OnGameAccountChanged(AccountDetails? currentAccount, AccountDetails? oldAccount) =>
        AccountChanges.Add((currentAccount?.GameAccount?.PlayerId.Value, oldAccount?.GameAccount?.PlayerId.Value));

    public override Task OnQisTokenInvalid(AccountDetails? account)
    {
        ShownPrompts.Add("invalid token");
        return Task.CompletedTask;
    }

    private async void EnterEmailAddress(string prompt, QuenzaAccountLoginFlowBase flow)
    {
        ShownPrompts.Add(prompt);
        if (EmailAddress == null)
        {
            // Giving up ends the flow without an entry in Errors.
            flow.Cancel();
            return;
        }

        var result = await flow.SubmitIdentifier(EmailAddress);
        if (!result.IsSuccessful)
        {
            Errors.Add(result.ErrorValue.IdentityError);
            // A rejected address is not tried again. Failing the flow ends it, since nobody else
            // would answer the prompt.
            flow.Fail(result.ErrorInfo);
        }
    }
}
