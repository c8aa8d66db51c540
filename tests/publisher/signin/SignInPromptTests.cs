/*
 * Drives code, address and captcha prompts directly and reads the outcome in three places: the
 * result of each submission, the prompt's CompletionTask, and the steps in the shared
 * _stepRecorder. CheckCode plays the server and accepts one code. Two factory methods build the V2
 * and the legacy code prompt, whose error types differ. ControlledCallbacks serves the tests of
 * the callback mapper, which need a callback that ends on demand or throws. The tests read Result
 * without running frames, so a check that returned an unfinished task would block them.
 */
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

    /// <summary>The only code that the prompts accept.</summary>
    private const string CorrectCode = "corn";

    /// <summary>
    /// xUnit creates a new instance of the class for each test, so the list starts empty.
    /// RecordedActions takes the third word of a step: "Code EmailAttribution View" gives "View". A
    /// two-word step such as "Captcha View" would be out of range, so the captcha test compares
    /// whole steps.
    /// </summary>
    private readonly SignInStepRecorder _stepRecorder = new();

    /// <summary>The actions of the recorded steps, such as "View" or "Submit".</summary>
    private IEnumerable<string> RecordedActions => _stepRecorder.Steps.Select(static step => step.Split(' ')[2]);

    [Fact]
    public void ACodePromptStaysOpenUntilTheCodeIsCorrect()
    {
        var prompt = CreateCodePrompt();
        Assert.True(prompt.VerificationOptional);
        // CheckCode answers RequestDenied to whatever is not the correct code, so Preconditions
        // shows that the prompt refused the empty code before calling it.
        Assert.Equal(IdentityError.Preconditions, prompt.SubmitCode("").Result.ErrorValue.IdentityError);
        Assert.Equal(IdentityError.RequestDenied, prompt.SubmitCode("wrong").Result.ErrorValue.IdentityError);
        Assert.False(prompt.CompletionTask.IsCompleted);

        Assert.True(prompt.SubmitCode(CorrectCode).Result.IsSuccessful);
        // CheckCode hands back the credentials it was given, so this compares what the prompt
        // built from the address and the code. The method is QuenzaEmailAuthCode, although the
        // prompt was created with QuenzaEmailUnverified.
        Assert.Equal(
            new LoginCredentials(AuthenticationMethod.QuenzaEmailAuthCode, PlayerEmail, CorrectCode), prompt.CompletionTask.Result);

        // The empty code is not recorded, because it is not submitted.
        Assert.Equal(["View", "Submit", "Fail", "Submit", "Success"], RecordedActions);
    }

    [Fact]
    public void ACompletedCodePromptAcceptsNoFurtherCode()
    {
        var prompt = CreateCodePrompt();
        Assert.True(prompt.SubmitCode(CorrectCode).Result.IsSuccessful);
        // CheckCode would accept this code again, so the error comes from the completed prompt
        // itself. That is also why the steps below contain a single "Submit".
        Assert.Equal(IdentityError.AuthenticationCodeInvalid, prompt.SubmitCode(CorrectCode).Result.ErrorValue.IdentityError);
        // Completion blocks further codes but not a resend, which still succeeds and is recorded.
        Assert.True(prompt.ResendCode().Result.IsSuccessful);

        // Cancelling after completion only leaves a log line. No "Cancel" step follows "Resend" in
        // the recorded actions.
        prompt.Cancel();
        Assert.Contains("Auth code flow: Cancel Return - Completed/Faulted/Canceled task", LoggedMessages);
        Assert.Equal(["View", "Submit", "Success", "Resend"], RecordedActions);
    }

    [Fact]
    public void AnExceptionWhileCheckingACodeLeavesTheLegacyPromptOpen()
    {
        // The delegate throws directly instead of returning a failed task. The prompt must turn
        // this into an error result with its own message, not "boom", so that the player can try
        // again.
        var prompt = CreateLegacyCodePrompt(static _ => throw new InvalidOperationException("boom"));
        var result = prompt.SubmitCode(CorrectCode).Result;
        Assert.Equal(AuthSecretError.Unknown, result.ErrorValue);
        Assert.Equal("Exception during SubmitCode", result.ErrorInfo!.Message);
        Assert.False(prompt.CompletionTask.IsCompleted);
    }

    [Fact]
    public void ACancelledLegacyCodePromptHasNoResult()
    {
        var prompt = CreateLegacyCodePrompt(static _ => throw new InvalidOperationException("boom"));
        prompt.Cancel();
        // The legacy prompt reports a cancellation as a null result. If its task were cancelled
        // instead, reading Result would throw.
        Assert.Null(prompt.CompletionTask.Result);
        Assert.False(prompt.Optional);
        Assert.Equal(AuthContext.Verify, prompt.AuthContext);
    }

    [Fact]
    public void AnEmailVerificationPromptReportsErrors()
    {
        var prompt = new V2.EmailVerificationAuthCodeFlow(
            _stepRecorder,
            PlayerEmail,
            AuthContext.AttributeEmail,
            CheckCode,
            static () => Task.FromResult(Result<IdentityErrorInfo>.Success()));
        // The V2 prompts return an IdentityErrorInfo, so the test can tell an empty code from a
        // finished prompt by the message.
        Assert.Equal("Auth code is null or empty.", prompt.SubmitCode("").Result.ErrorValue.Message);

        prompt.Cancel();
        // The code is correct, so only the earlier cancellation can be the reason for the refusal.
        Assert.Equal("Task is already completed/canceled/faulted.", prompt.SubmitCode(CorrectCode).Result.ErrorValue.Message);
        // The AttributeEmail context appears as "EmailAttribution". Neither refused code adds a
        // step between or after these two.
        Assert.Equal(["Code EmailAttribution View", "Code EmailAttribution Cancel"], _stepRecorder.Steps);
    }

    [Fact]
    public void ACodePromptWithMissingArgumentsIsNotShown()
    {
        // The constructor must not throw when arguments are null. It logs a line that ends with
        // the name of the missing argument, and the prompt begins in the cancelled state.
        var prompt = new V2.QuenzaAccountAuthCodeFlow(
            AuthenticationMethod.QuenzaEmailUnverified,
            _stepRecorder,
            identifier: null!,
            AuthContext.Create,
            CheckCode,
            requestAuthCode: null!);
        Assert.Contains(LoggedMessages, static line => line.EndsWith("requestAuthCode", StringComparison.Ordinal));
        // An already cancelled task releases whoever awaits the prompt. Without it, the sign-in
        // would wait for a prompt that the player never sees.
        Assert.True(prompt.CompletionTask.IsCanceled);
        Assert.False(prompt.ResendCode().Result.IsSuccessful);
        Assert.Empty(_stepRecorder.Steps);
    }

    [Fact]
    public void AnAddressPromptWithMissingArgumentsAcceptsNoAddress()
    {
        // Both the tracking and the task returned by the delegate are null. Cancel must cope
        // without a tracker, and the address must lead to an error result rather than an
        // exception.
        var prompt = new V2.QuenzaAccountLoginFlow(
            AuthenticationMethod.QuenzaEmailUnverified, tracking: null!, AuthContext.ChangeEmail, static _ => null!);
        prompt.Cancel();
        Assert.False(prompt.SubmitIdentifier(PlayerEmail).Result.IsSuccessful);
    }

    [Fact]
    public void ACaptchaAcceptsOnlyTheFirstResponse()
    {
        // The first response settles the result. The second token, the cancellation and the
        // network error must neither replace "token" nor add a step after "Captcha Submit".
        var captcha = new CaptchaChallengeFlow(new Uri("https://captcha.example/1"), _stepRecorder);
        captcha.CompleteChallenge("token");
        captcha.CompleteChallenge("other");
        captcha.Cancel();
        captcha.Fail(CaptchaChallengeFlowError.Network);
        Assert.Equal("token", captcha.CompletionTask.Result.SuccessValue);
        Assert.Equal(["Captcha View", "Captcha Submit"], _stepRecorder.Steps);
    }

    [Fact]
    public void ACaptchaWithoutATokenIsAnError()
    {
        var captcha = new CaptchaChallengeFlow(new Uri("https://captcha.example/2"), _stepRecorder);
        // A missing token ends the captcha with an error, whereas a wrong code leaves a code
        // prompt open.
        captcha.CompleteChallenge(null);
        Assert.Equal(CaptchaChallengeFlowError.Preconditions, captcha.CompletionTask.Result.ErrorValue);
    }

    [Fact]
    public void AnExpiredTokenIsReportedOnceUntilItIsHandled()
    {
        var callbacks = new ControlledCallbacks();
        var mapper = new V2.AuthenticationFlowCallbackMapper(new AuthenticationFlowSettings.Builder(callbacks).Build());
        // TokenHandling is not completed yet, so this report stays pending, and the next one
        // returns at once without calling the callback. The count therefore stays at 1.
        var firstReport = mapper.OnQisTokenExpired(null);
        Assert.True(mapper.OnQisTokenExpired(null).IsCompletedSuccessfully);
        Assert.False(firstReport.IsCompleted);
        Assert.Equal(1, callbacks.ExpiredTokenCount);

        // A failure also counts as handled.
        callbacks.TokenHandling.SetException(new InvalidOperationException("boom"));
        Assert.True(firstReport.IsFaulted);

        // A TaskCompletionSource can be completed only once, so the next report needs a new one.
        // The count of 2 then proves that the failed handling did not block later reports.
        callbacks.TokenHandling = new TaskCompletionSource();
        callbacks.TokenHandling.SetResult();
        Assert.True(mapper.OnQisTokenExpired(null).IsCompletedSuccessfully);
        Assert.Equal(2, callbacks.ExpiredTokenCount);
    }

    [Fact]
    public void AnExceptionInACallbackFailsOnlyItsPrompt()
    {
        var callbacks = new ControlledCallbacks { ErrorMessage = "boom" };
        var mapper = new V2.AuthenticationFlowCallbackMapper(new AuthenticationFlowSettings.Builder(callbacks).Build());
        // The callbacks throw before they return a task. The mapper must catch this and return
        // failed tasks, or the exception would already end the test while this array is being
        // built.
        Task[] prompts =
        [
            mapper.OnPromptUserAccountLogin(
                AuthenticationMethod.QuenzaEmailUnverified, _stepRecorder, AuthContext.Recover, static _ => null!),
            mapper.OnVerificationLinkSent(PlayerEmail),
            mapper.OnHandleSecurityChallenge(PlayerEmail, info: null),
        ];
        // Task.Exception is an AggregateException, so the callback's own exception is found one
        // level deeper.
        Assert.All(prompts, static prompt => Assert.Equal("boom", prompt.Exception!.InnerException!.Message));
    }

    /// <summary>
    /// With the Create context, the verification is expected to be optional. The legacy prompt
    /// below uses Verify and is expected not to be.
    /// </summary>
    private V2.QuenzaAccountAuthCodeFlow CreateCodePrompt() => new(
        AuthenticationMethod.QuenzaEmailUnverified,
        _stepRecorder,
        PlayerEmail,
        AuthContext.Create,
        CheckCode,
        static () => Task.FromResult(Result<IdentityErrorInfo>.Success()));

    /// <summary>
    /// The check is a parameter because CheckCode returns IdentityErrorInfo, while the legacy
    /// prompt needs AuthSecretError.
    /// </summary>
    private QuenzaAccountAuthCodeFlow CreateLegacyCodePrompt(
        Func<LoginCredentials, Task<Result<LoginCredentials, AuthSecretError>>> checkCode) => new(
            AuthenticationMethod.QuenzaEmailUnverified,
            _stepRecorder,
            PlayerEmail,
            AuthContext.Verify,
            checkCode,
            static () => Task.FromResult(Result<AuthSecretError>.Success()));

    /// <summary>
    /// Returns a completed task in both cases, and on success the same credentials that were passed
    /// in.
    /// </summary>
    private static Task<Result<LoginCredentials, IdentityErrorInfo>> CheckCode(LoginCredentials credentials)
    {
        if (credentials.Secret == CorrectCode)
        {
            return Task.FromResult(Result<LoginCredentials, IdentityErrorInfo>.Success(credentials));
        }

        var error = new IdentityErrorInfo(IdentityError.RequestDenied, IdentityErrorCategory.AuthenticationSecret);
        return Task.FromResult(Result<LoginCredentials, IdentityErrorInfo>.Error(error));
    }

    private sealed class ControlledCallbacks : ScriptedPlayer
    {
        /// <summary>
        /// ScriptedPlayer has required members. The attribute lets callers omit them, but it also
        /// turns off the compiler's check, so this constructor has to set them itself.
        /// </summary>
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

        /// <summary>
        /// Counts the call before the handling ends, so a test can see that the callback ran while
        /// its task is still pending.
        /// </summary>
        public override Task OnQisTokenExpired(AccountDetails? account)
        {
            ExpiredTokenCount++;
            return TokenHandling.Task;
        }
    }
}
