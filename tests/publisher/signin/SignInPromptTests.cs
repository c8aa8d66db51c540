using Publisher.Tests.Kernel;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Xunit;
using V2 = Quenza.Authentication.V2.Impl;

namespace Publisher.Tests.SignIn;

/// <summary>Tests sign-in prompts. Each prompt ends once, and a wrong entry leaves it open.</summary>
public class SignInPromptTests : PublisherTestBase
{
    private const string PlayerEmail = "ada@farm.example";
    private readonly SignInStepRecorder _stepRecorder = new();

    /// <summary>The actions of the recorded steps, such as "View" or "Submit".</summary>
    private IEnumerable<string> RecordedActions => _stepRecorder.Steps.Select(static step => step.Split(' ')[2]);

    [Fact]
    public void ACodePromptStaysOpenUntilTheCodeIsCorrect()
    {
        var prompt = CreateCodePrompt();
        Assert.True(prompt.VerificationOptional);
        Assert.Equal(IdentityError.Preconditions, prompt.SubmitCode("").Result.ErrorValue.IdentityError);
        Assert.Equal(IdentityError.RequestDenied, prompt.SubmitCode("peas").Result.ErrorValue.IdentityError);
        Assert.False(prompt.CompletionTask.IsCompleted);

        Assert.True(prompt.SubmitCode("corn").Result.IsSuccessful);
        Assert.Equal(new LoginCredentials(AuthenticationMethod.QuenzaEmailAuthCode, PlayerEmail, "corn"), prompt.CompletionTask.Result);
        Assert.Equal(["View", "Submit", "Fail", "Submit", "Success"], RecordedActions);
    }

    [Fact]
    public void ACompletedCodePromptAcceptsNoFurtherCode()
    {
        var prompt = CreateCodePrompt();
        Assert.True(prompt.SubmitCode("corn").Result.IsSuccessful);
        Assert.Equal(IdentityError.AuthenticationCodeInvalid, prompt.SubmitCode("corn").Result.ErrorValue.IdentityError);
        Assert.True(prompt.ResendCode().Result.IsSuccessful);

        prompt.Cancel();
        Assert.Contains("Auth code flow: Cancel Return - Completed/Faulted/Canceled task", LoggedMessages);
        Assert.Equal(["View", "Submit", "Success", "Resend"], RecordedActions);
    }

    [Fact]
    public void ACancelledCodePromptHasNoResult()
    {
        var prompt = new QuenzaAccountAuthCodeFlow(
            AuthenticationMethod.QuenzaEmailUnverified,
            _stepRecorder,
            PlayerEmail,
            AuthContext.Verify,
            static _ => throw new InvalidOperationException("The pen is empty."),
            static () => Task.FromResult(Result<AuthSecretError>.Success()));
        var failure = prompt.SubmitCode("corn").Result;
        Assert.Equal(AuthSecretError.Unknown, failure.ErrorValue);
        Assert.Equal("Exception during SubmitCode", failure.ErrorInfo!.Message);

        prompt.Cancel();
        Assert.Null(prompt.CompletionTask.Result);
        Assert.False(prompt.Optional);
        Assert.Equal(AuthContext.Verify, prompt.AuthContext);
    }

    [Fact]
    public void AnEmailVerificationPromptReportsErrors()
    {
        var prompt = new V2.EmailVerificationAuthCodeFlow(
            _stepRecorder, PlayerEmail, AuthContext.AttributeEmail, CheckCode,
            static () => Task.FromResult(Result<IdentityErrorInfo>.Success()));
        Assert.Equal("Auth code is null or empty.", prompt.SubmitCode("").Result.ErrorValue.Message);

        prompt.Cancel();
        Assert.Equal("Task is already completed/canceled/faulted.", prompt.SubmitCode("corn").Result.ErrorValue.Message);
        Assert.Equal(["Code EmailAttribution View", "Code EmailAttribution Cancel"], _stepRecorder.Steps);
    }

    [Fact]
    public void APromptWithMissingArgumentsIsNotShown()
    {
        var code = new V2.QuenzaAccountAuthCodeFlow(
            AuthenticationMethod.QuenzaEmailUnverified, _stepRecorder, null!, AuthContext.Create, CheckCode, null!);
        Assert.Contains(LoggedMessages, static line => line.EndsWith("requestAuthCode", StringComparison.Ordinal));
        Assert.True(code.CompletionTask.IsCanceled);
        Assert.False(code.ResendCode().Result.IsSuccessful);

        var login = new V2.QuenzaAccountLoginFlow(
            AuthenticationMethod.QuenzaEmailUnverified, null!, AuthContext.ChangeEmail, static _ => null!);
        login.Cancel();
        Assert.False(login.SubmitIdentifier(PlayerEmail).Result.IsSuccessful);
        Assert.Empty(_stepRecorder.Steps);
    }

    [Fact]
    public void ACaptchaAcceptsOnlyTheFirstResponse()
    {
        var captcha = new CaptchaChallengeFlow(new Uri("https://captcha.example/1"), _stepRecorder);
        captcha.CompleteChallenge("token");
        captcha.CompleteChallenge("other");
        captcha.Cancel();
        captcha.Fail(CaptchaChallengeFlowError.Network);
        Assert.Equal("token", captcha.CompletionTask.Result.SuccessValue);
        Assert.Equal(["Captcha View", "Captcha Submit"], _stepRecorder.Steps);

        var unsolved = new CaptchaChallengeFlow(new Uri("https://captcha.example/2"), _stepRecorder);
        unsolved.CompleteChallenge(null);
        Assert.Equal(CaptchaChallengeFlowError.Preconditions, unsolved.CompletionTask.Result.ErrorValue);
    }

    [Fact]
    public void AnExpiredTokenIsReportedOnceUntilItIsHandled()
    {
        var callbacks = new ControlledCallbacks();
        var mapper = new V2.AuthenticationFlowCallbackMapper(new AuthenticationFlowSettings.Builder(callbacks).Build());
        var first = mapper.OnQisTokenExpired(null);
        Assert.True(mapper.OnQisTokenExpired(null).IsCompletedSuccessfully);
        Assert.False(first.IsCompleted);

        callbacks.TokenHandling.SetException(new InvalidOperationException("The host has lost his keys."));
        Assert.True(first.IsFaulted);

        callbacks.TokenHandling = new TaskCompletionSource();
        callbacks.TokenHandling.SetResult();
        Assert.True(mapper.OnQisTokenExpired(null).IsCompletedSuccessfully);
        Assert.Equal(2, callbacks.ExpiredTokenCount);
    }

    [Fact]
    public void AnExceptionInACallbackFailsOnlyItsPrompt()
    {
        var mapper = new V2.AuthenticationFlowCallbackMapper(
            new AuthenticationFlowSettings.Builder(new ControlledCallbacks { ErrorMessage = "The host is out." }).Build());
        Task[] prompts =
        [
            mapper.OnPromptUserAccountLogin(
                AuthenticationMethod.QuenzaEmailUnverified, _stepRecorder, AuthContext.Recover, static _ => null!),
            mapper.OnVerificationLinkSent(PlayerEmail),
            mapper.OnHandleSecurityChallenge(PlayerEmail, info: null),
        ];
        Assert.All(prompts, static prompt => Assert.Equal("The host is out.", prompt.Exception!.InnerException!.Message));
    }

    private V2.QuenzaAccountAuthCodeFlow CreateCodePrompt() => new(
        AuthenticationMethod.QuenzaEmailUnverified,
        _stepRecorder,
        PlayerEmail,
        AuthContext.Create,
        CheckCode,
        static () => Task.FromResult(Result<IdentityErrorInfo>.Success()));

    /// <summary>Accepts only the code "corn".</summary>
    private static Task<Result<LoginCredentials, IdentityErrorInfo>> CheckCode(LoginCredentials credentials)
    {
        if (credentials.Secret == "corn")
        {
            return Task.FromResult(Result<LoginCredentials, IdentityErrorInfo>.Success(credentials));
        }

        var error = new IdentityErrorInfo(IdentityError.RequestDenied, IdentityErrorCategory.AuthenticationSecret);
        return Task.FromResult(Result<LoginCredentials, IdentityErrorInfo>.Error(error));
    }

    private sealed class ControlledCallbacks : ScriptedPlayer
    {
        [System.Diagnostics.CodeAnalysis.SetsRequiredMembers]
        public ControlledCallbacks()
        {
            ReadCode = static _ => "";
            SolveCaptcha = static _ => "";
        }

        public TaskCompletionSource TokenHandling { get; set; } = new();

        public int ExpiredTokenCount { get; private set; }

        /// <summary>The message of the exception that all prompts throw.</summary>
        public string? ErrorMessage { get; init; }

        public override void OnPromptUserAccountLogin(Quenza.Authentication.V2.QuenzaAccountLoginFlowBase loginFlow) =>
            throw new InvalidOperationException(ErrorMessage);

        public override Task OnVerificationLinkSent(string? emailAddress) => throw new InvalidOperationException(ErrorMessage);

        public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(
            string? identifier, SecurityChallengeInfo? securityChallengeInfo) =>
            throw new InvalidOperationException(ErrorMessage);

        public override Task OnQisTokenExpired(AccountDetails? account)
        {
            ExpiredTokenCount++;
            return TokenHandling.Task;
        }
    }
}
