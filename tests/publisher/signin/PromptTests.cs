/*
 * Drives the sign-in prompts directly, with local callbacks in place of a server. Each test builds
 * a flow, plays the player by submitting, resending, cancelling or failing, and then compares the
 * returned error, the completion task and the steps kept by the funnel. Reading `.Result` does not
 * block for long, because the callbacks return finished tasks or throw. The last two tests go
 * through the callback mapper instead, with a host whose callbacks throw or wait on a task that
 * the test completes itself.
 */
using Publisher.Tests.Kernel;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Xunit;
using V2 = Quenza.Authentication.V2.Impl;

namespace Publisher.Tests.SignIn;

/// <summary>Questions to the player: each ends once, and what he mistypes leaves it open.</summary>
public class PromptTests : KernelTest
{
    private const string Ada = "ada@farm.example";
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so the exact step lists below hold
    /// nothing from another test.
    /// </summary>
    private readonly Funnel _funnel = new();

    [Fact]
    public void ACodeIsTriedUntilItIsRight()
    {
        // Check judges a submitted code, and the last callback serves ResendCode. Both answer at
        // once.
        var prompt = new V2.QuenzaAccountAuthCodeFlow(
            AuthenticationMethod.QuenzaEmailUnverified, _funnel, Ada, AuthContext.Create, Check, static () => Task.FromResult(Result<IdentityErrorInfo>.Success()));
        Assert.True(prompt.VerificationOptional);
        // Check would answer an empty code with RequestDenied. Preconditions therefore shows that
        // the flow turned it down before asking Check.
        Assert.Equal(IdentityError.Preconditions, prompt.SubmitCode("").Result.ErrorValue.IdentityError);
        Assert.Equal(IdentityError.RequestDenied, prompt.SubmitCode("peas").Result.ErrorValue.IdentityError);
        // A wrong code must not end the flow, or the right one below could no longer be submitted.
        Assert.False(prompt.CompletionTask.IsCompleted);

        Assert.True(prompt.SubmitCode("corn").Result.IsSuccessful);
        Assert.Equal(new LoginCredentials(AuthenticationMethod.QuenzaEmailAuthCode, Ada, "corn"), prompt.CompletionTask.Result);
        // Check would still accept "corn", so this error comes from the flow itself, which is
        // already completed.
        Assert.Equal(IdentityError.AuthenticationCodeInvalid, prompt.SubmitCode("corn").Result.ErrorValue.IdentityError);
        Assert.True(prompt.ResendCode().Result.IsSuccessful);
        prompt.Cancel();
        Assert.Contains("Auth code flow: Cancel Return - Completed/Faulted/Canceled task", Logged);
        // The third word of a step is its action, as in "Code EmailAttribution View". "peas" gives
        // Submit and Fail, and the first "corn" gives Submit and Success. The empty code, the
        // second "corn" and the late Cancel leave no step, while ResendCode still works and is
        // recorded after completion.
        Assert.Equal(
            ["View", "Submit", "Fail", "Submit", "Success", "Resend"],
            _funnel.Steps.Select(static step => step.Split(' ')[2]));
    }

    [Fact]
    public void WhoGivesUpHasNoCode()
    {
        // The submit callback throws instead of returning a failed result. The flow has to turn
        // that into an error value, because nothing here catches an exception.
        var prompt = new QuenzaAccountAuthCodeFlow(
            AuthenticationMethod.QuenzaEmailUnverified,
            _funnel,
            Ada,
            AuthContext.Verify,
            static _ => throw new InvalidOperationException("The pen is empty."),
            static () => Task.FromResult(Result<AuthSecretError>.Success()));
        var refused = prompt.SubmitCode("corn").Result;
        Assert.Equal((AuthSecretError.Unknown, "Exception during SubmitCode"), (refused.ErrorValue, refused.ErrorInfo!.Message));
        // The failed submission left the flow open, so Cancel can still end it. The task then
        // completes normally with null; a cancelled task would throw when its Result is read.
        prompt.Cancel();
        Assert.Null(prompt.CompletionTask.Result);
        Assert.Equal((false, AuthContext.Verify), (prompt.Optional, prompt.AuthContext));
    }

    [Fact]
    public void APlayerWhoVerifiesHisAddressIsToldWhatIsWrong()
    {
        var prompt = new V2.EmailVerificationAuthCodeFlow(
            _funnel, Ada, AuthContext.AttributeEmail, Check, static () => Task.FromResult(Result<IdentityErrorInfo>.Success()));
        Assert.Equal("Auth code is null or empty.", prompt.SubmitCode("").Result.ErrorValue.Message);
        prompt.Cancel();
        // Check is not reached, since it would have accepted "corn". After Cancel the flow answers
        // with its own message.
        Assert.Equal("Task is already completed/canceled/faulted.", prompt.SubmitCode("corn").Result.ErrorValue.Message);
        // Neither refused submission is recorded: the empty one came before any check and the
        // other after the end.
        Assert.Equal(["Code EmailAttribution View", "Code EmailAttribution Cancel"], _funnel.Steps);
    }

    [Fact]
    public void APromptThatLacksSomethingIsNotShown()
    {
        // The address and the resend callback are both null. The constructor does not throw: it
        // logs and cancels its own completion task, so whoever awaits the prompt is not left
        // waiting.
        var code = new V2.QuenzaAccountAuthCodeFlow(AuthenticationMethod.QuenzaEmailUnverified, _funnel, null!, AuthContext.Create, Check, null!);
        Assert.Contains(Logged, static line => line.EndsWith("requestAuthCode", StringComparison.Ordinal));
        Assert.Equal((true, false), (code.CompletionTask.IsCanceled, code.ResendCode().Result.IsSuccessful));

        // This flow gets no funnel, and its callback would return a null task. Cancel must still
        // not throw, and a later submission must end in an error result.
        var login = new V2.QuenzaAccountLoginFlow(AuthenticationMethod.QuenzaEmailUnverified, null!, AuthContext.ChangeEmail, static _ => null!);
        login.Cancel();
        Assert.False(login.SubmitIdentifier(Ada).Result.IsSuccessful);
        // Only the code flow was given this funnel, so the empty list proves that it did not
        // record a View.
        Assert.Empty(_funnel.Steps);
    }

    [Fact]
    public void ACaptchaTakesTheFirstAnswer()
    {
        var captcha = new CaptchaChallengeFlow(new Uri("https://captcha.example/1"), _funnel);
        // The first call completes the task. The second token, the Cancel and the Fail that follow
        // neither change the result nor add a step.
        captcha.CompleteChallenge("token");
        captcha.CompleteChallenge("other");
        captcha.Cancel();
        captcha.Fail(CaptchaChallengeFlowError.Network);
        Assert.Equal("token", captcha.CompletionTask.Result.SuccessValue);
        Assert.Equal(["Captcha View", "Captcha Submit"], _funnel.Steps);

        var unsolved = new CaptchaChallengeFlow(new Uri("https://captcha.example/2"), _funnel);
        // A null token ends the challenge with an error, whereas an empty code leaves a code
        // prompt open.
        unsolved.CompleteChallenge(null);
        Assert.Equal(CaptchaChallengeFlowError.Preconditions, unsolved.CompletionTask.Result.ErrorValue);
    }

    [Fact]
    public void AHostIsToldOfATokenOnceUntilItHasDealtWithIt()
    {
        var host = new SlowHost();
        var mapper = new V2.AuthenticationFlowCallbackMapper(new AuthenticationFlowSettings.Builder(host).Build());
        var first = mapper.OnQisTokenExpired(null);
        // The first call is still waiting for the host. The second returns a finished task at once
        // and does not reach the host, which the count at the end confirms.
        Assert.True(mapper.OnQisTokenExpired(null).IsCompletedSuccessfully);
        Assert.False(first.IsCompleted);
        // The next line looks at the task immediately. That relies on continuations running inside
        // SetException, as a TaskCompletionSource with default options allows.
        host.Work.SetException(new InvalidOperationException("The host has lost his keys."));
        Assert.True(first.IsFaulted);

        // A task that ended in failure also frees the way for the next notice. The host is told by
        // the first and third calls but not by the second, which makes 2.
        host.Work = new TaskCompletionSource();
        host.Work.SetResult();
        Assert.True(mapper.OnQisTokenExpired(null).IsCompletedSuccessfully);
        Assert.Equal(2, host.Told);
    }

    [Fact]
    public void WhatAHostThrowsFailsOnlyTheQuestion()
    {
        var mapper = new V2.AuthenticationFlowCallbackMapper(new AuthenticationFlowSettings.Builder(new SlowHost { Hindrance = "The host is out." }).Build());
        // The host throws before it returns anything, yet building this array must not throw: the
        // mapper has to catch the exception and hand back a faulted task, even for the login
        // prompt, whose host method returns void.
        Task[] questions =
        [
            mapper.OnPromptUserAccountLogin(AuthenticationMethod.QuenzaEmailUnverified, _funnel, AuthContext.Recover, static _ => null!),
            mapper.OnVerificationLinkSent(Ada),
            mapper.OnHandleSecurityChallenge(Ada, null),
        ];
        // A task wraps its failure in an AggregateException, so the host's own message is one
        // level down.
        Assert.All(questions, static question => Assert.Equal("The host is out.", question.Exception!.InnerException!.Message));
    }

    /// <summary>
    /// Accepts the secret "corn" and returns the same credentials; anything else gets
    /// RequestDenied.
    /// </summary>
    private static Task<Result<LoginCredentials, IdentityErrorInfo>> Check(LoginCredentials credentials) => Task.FromResult(credentials.Secret == "corn"
        ? Result<LoginCredentials, IdentityErrorInfo>.Success(credentials)
        : Result<LoginCredentials, IdentityErrorInfo>.Error(new IdentityErrorInfo(IdentityError.RequestDenied, IdentityErrorCategory.AuthenticationSecret)));

    private sealed class SlowHost : ScriptedPlayer
    {
        /// <summary>
        /// The attribute lets tests write `new SlowHost()` without naming the required ReadCode and
        /// SolveCaptcha, which the constructor fills with dummies.
        /// </summary>
        [System.Diagnostics.CodeAnalysis.SetsRequiredMembers]
        public SlowHost() => (ReadCode, SolveCaptcha) = (static _ => "", static _ => "");

        /// <summary>
        /// Can be replaced, because a TaskCompletionSource can be completed only once and the test
        /// needs a second notice.
        /// </summary>
        public TaskCompletionSource Work { get; set; } = new();

        public int Told { get; private set; }

        /// <summary>Why he cannot put questions to the player.</summary>
        public string? Hindrance { get; init; }

        public override void OnPromptUserAccountLogin(Quenza.Authentication.V2.QuenzaAccountLoginFlowBase loginFlow) =>
            throw new InvalidOperationException(Hindrance);

        public override Task OnVerificationLinkSent(string? emailAddress) => throw new InvalidOperationException(Hindrance);

        public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo) =>
            throw new InvalidOperationException(Hindrance);

        public override Task OnQisTokenExpired(AccountDetails? account)
        {
            // Counted before the work ends, so Told is the number of calls that reached the host,
            // whatever became of them.
            Told++;
            return Work.Task;
        }
    }
}
