using Quenza.Authentication;
using Quenza.Qdk.Services.Identity;
using AuthenticationFlowCallbacksBase = Quenza.Authentication.V2.AuthenticationFlowCallbacksBase;
using QuenzaAccountAuthCodeFlowBase = Quenza.Authentication.V2.QuenzaAccountAuthCodeFlowBase;
using QuenzaAccountLoginFlowBase = Quenza.Authentication.V2.QuenzaAccountLoginFlowBase;

namespace Publisher.Tests.SignIn;

/// <summary>A player who types what a test wants, and notes what he was asked.</summary>
public class ScriptedPlayer : AuthenticationFlowCallbacksBase
{
    public List<string> ShownPrompts { get; } = [];

    /// <summary>What he types as his e-mail address; without one he gives up.</summary>
    public string? EmailAddress { get; set; }

    /// <summary>Whether he types a wrong code first.</summary>
    public bool EntersWrongCodeFirst { get; set; }

    public bool CancelsCodePrompt { get; set; }

    public bool ConfirmsNewAccount { get; set; } = true;

    /// <summary>What he says about marketing e-mail.</summary>
    public OptInChoice MarketingChoice { get; set; } = OptInChoice.Yes;

    public RecoveryChoice AccountChoice { get; set; } = RecoveryChoice.Recover;

    /// <summary>What happens while he chooses.</summary>
    public Func<Task> DuringPrompt { get; set; } = static () => Task.CompletedTask;

    public SecurityMethodChoice? SecurityMethod { get; set; } = SecurityMethodChoice.EmailAuth;

    public required Func<string, string> ReadCode { get; init; }

    public required Func<Uri, string> SolveCaptcha { get; init; }

    public List<IdentityError> Errors { get; } = [];

    public List<(long? Now, long? Before)> AccountChanges { get; } = [];

    public override void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow) => EnterEmailAddress("address", loginFlow);

    public override void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow) => EnterEmailAddress("new address", loginFlow);

    public override Task OnPromptEmailAttribution(QuenzaAccountLoginFlowBase loginFlow, string currentEmail)
    {
        EnterEmailAddress($"address of this game instead of '{currentEmail}'", loginFlow);
        return Task.CompletedTask;
    }

    public override Task<OptInChoice> OnPromptEmailAttributionComplete(string? emailAddress, ConsentSettings consentSettings) =>
        Task.FromResult(OptInChoice.Yes);

    public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo)
    {
        ShownPrompts.Add("who he is");
        return SecurityMethod is { } choice
            ? Task.FromResult(choice)
            : Task.FromCanceled<SecurityMethodChoice>(new CancellationToken(true));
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
            Errors.Add((await authCodeFlow.SubmitCode(code[..^1] + (code[^1] == '0' ? '1' : '0'))).ErrorValue.IdentityError);
        }

        Assert.True((await authCodeFlow.SubmitCode(ReadCode(authCodeFlow.Identifier))).IsSuccessful);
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
            flow.Cancel();
        }
        else if (await flow.SubmitIdentifier(EmailAddress) is { IsSuccessful: false } failure)
        {
            Errors.Add(failure.ErrorValue.IdentityError);
            flow.Fail(failure.ErrorInfo);
        }
    }
}
