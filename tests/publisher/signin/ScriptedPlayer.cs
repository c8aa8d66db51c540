using Quenza.Authentication;
using Quenza.Qdk.Services.Identity;
using AuthenticationFlowCallbacksBase = Quenza.Authentication.V2.AuthenticationFlowCallbacksBase;
using QuenzaAccountAuthCodeFlowBase = Quenza.Authentication.V2.QuenzaAccountAuthCodeFlowBase;
using QuenzaAccountLoginFlowBase = Quenza.Authentication.V2.QuenzaAccountLoginFlowBase;

namespace Publisher.Tests.SignIn;

/// <summary>A player who types what a test wants, and notes what he was asked.</summary>
public class ScriptedPlayer : AuthenticationFlowCallbacksBase
{
    public List<string> Asked { get; } = [];

    /// <summary>What he types as his e-mail address; without one he gives up.</summary>
    public string? Address { get; set; }

    /// <summary>Whether he types a wrong code first.</summary>
    public bool Mistypes { get; set; }

    public bool GivesUpOnCodes { get; set; }

    public bool WantsAccount { get; set; } = true;

    /// <summary>What he says about marketing e-mail.</summary>
    public OptInChoice Letters { get; set; } = OptInChoice.Yes;

    public RecoveryChoice Choice { get; set; } = RecoveryChoice.Recover;

    /// <summary>What happens while he chooses.</summary>
    public Func<Task> Meanwhile { get; set; } = static () => Task.CompletedTask;

    public SecurityMethodChoice? Security { get; set; } = SecurityMethodChoice.EmailAuth;

    public required Func<string, string> ReadCode { get; init; }

    public required Func<Uri, string> SolveCaptcha { get; init; }

    public List<IdentityError> Refusals { get; } = [];

    public List<(long? Now, long? Before)> Changes { get; } = [];

    public override void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow) => TypeAddress("address", loginFlow);

    public override void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow) => TypeAddress("new address", loginFlow);

    public override Task OnPromptEmailAttribution(QuenzaAccountLoginFlowBase loginFlow, string currentEmail)
    {
        TypeAddress($"address of this game instead of '{currentEmail}'", loginFlow);
        return Task.CompletedTask;
    }

    public override Task<OptInChoice> OnPromptEmailAttributionComplete(string? emailAddress, ConsentSettings consentSettings) =>
        Task.FromResult(OptInChoice.Yes);

    public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo)
    {
        Asked.Add("who he is");
        return Security is { } choice
            ? Task.FromResult(choice)
            : Task.FromCanceled<SecurityMethodChoice>(new CancellationToken(true));
    }

    public override async void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
    {
        Asked.Add("code");
        if (GivesUpOnCodes)
        {
            authCodeFlow.Cancel();
            return;
        }

        if (Mistypes)
        {
            var code = ReadCode(authCodeFlow.Identifier);
            Refusals.Add((await authCodeFlow.SubmitCode(code[..^1] + (code[^1] == '0' ? '1' : '0'))).ErrorValue.IdentityError);
        }

        Assert.True((await authCodeFlow.SubmitCode(ReadCode(authCodeFlow.Identifier))).IsSuccessful);
    }

    public override void OnPromptCaptcha(CaptchaChallengeFlowBase flow)
    {
        Asked.Add("captcha");
        flow.CompleteChallenge(SolveCaptcha(flow.CaptchaUrl!));
    }

    public override Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, ConsentSettings consentSettings)
    {
        Asked.Add("new account");
        return Task.FromResult(new ConfirmCreateResult(WantsAccount, Letters));
    }

    public override async Task<RecoveryChoice> OnPromptAccountRecovery(
        AccountDetails? currentAccount, IdentityErrorInfo attachConflict, AuthenticationMethod authMethod)
    {
        Asked.Add($"account {attachConflict.PlayerId}");
        await Meanwhile();
        return Choice;
    }

    public override void OnGameAccountChanged(AccountDetails? currentAccount, AccountDetails? oldAccount) =>
        Changes.Add((currentAccount?.GameAccount?.PlayerId.Value, oldAccount?.GameAccount?.PlayerId.Value));

    public override Task OnQisTokenInvalid(AccountDetails? account)
    {
        Asked.Add("invalid token");
        return Task.CompletedTask;
    }

    private async void TypeAddress(string question, QuenzaAccountLoginFlowBase flow)
    {
        Asked.Add(question);
        if (Address == null)
        {
            flow.Cancel();
        }
        else if (await flow.SubmitIdentifier(Address) is { IsSuccessful: false } refused)
        {
            Refusals.Add(refused.ErrorValue.IdentityError);
            flow.Fail(refused.ErrorInfo);
        }
    }
}
