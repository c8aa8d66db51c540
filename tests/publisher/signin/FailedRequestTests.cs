/*
 * Checks that sign-in operations survive a failure of any single request. For each pair of
 * operation and failure, TestFailedRequest runs the operation again and again, and each time a
 * later request fails. Every run starts with PrepareAccount, which builds the required accounts
 * from empty data. Only then is FailingRequestHandler installed in SharedHttp, because it must
 * count the requests of the operation and not those of the preparation. An operation that fails is
 * repeated without the handler and must then succeed, and in both cases the player must end up
 * signed in.
 */
using System.Net;
using Backend;
using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Xunit;
using Operation = Publisher.Tests.SignIn.SignInOperation;
using QuenzaAccountAuthCodeFlowBase = Quenza.Authentication.V2.QuenzaAccountAuthCodeFlowBase;

namespace Publisher.Tests.SignIn;

/// <summary>
/// Tests sign-in operations in which the server rejects one request or sends an unusual response, for each request in turn.
/// </summary>
public sealed class FailedRequestTests : SignInTestBase
{
    private const AuthenticationMethod Facebook = AuthenticationMethod.Facebook;
    private const AuthenticationMethod Email = AuthenticationMethod.QuenzaEmailUnverified;

    private readonly SimulatedLoginChannel _loginChannel;
    /// <summary>
    /// Answers the prompts instead of the inherited Player, so the tests here have to change the
    /// answers on this object.
    /// </summary>
    private readonly PersistentPlayer _player;

    public FailedRequestTests()
    {
        _player = new PersistentPlayer { ReadCode = GetLastCode, SolveCaptcha = Player.SolveCaptcha, EmailAddress = PlayerEmail };
        // From here on, prompts go to _player. The inherited Player only contributes its way of
        // solving a captcha.
        Settings.AuthenticationFlowCallbacks = _player;
        _loginChannel = new SimulatedLoginChannel(Facebook, () => CreateNetworkLogin());
        Channels.Add(_loginChannel);
    }

    /// <summary>
    /// The first two values fail through the HTTP status, 503 and 404. The other two arrive with
    /// status 200, so the SDK can recognise them only by their content: text that is not JSON, or a
    /// success without any data.
    /// </summary>
    public enum ServerFailure
    {
        Unavailable,
        NotFound,
        MalformedResponse,
        EmptyResponse,
    }

    /// <summary>
    /// Combines every operation with every failure. New enum values are included automatically, but
    /// a new operation also needs suitable cases in PrepareAccount and RunOperation, which
    /// otherwise use their defaults.
    /// </summary>
    public static TheoryData<SignInOperation, ServerFailure> FailedOperations { get; } =
        new MatrixTheoryData<SignInOperation, ServerFailure>(Enum.GetValues<SignInOperation>(), Enum.GetValues<ServerFailure>());

    /// <summary>Fails the first request of the operation, then the second request and so on.</summary>
    [Theory]
    [MemberData(nameof(FailedOperations))]
    public void AnOperationWithAFailedRequestEndsAndCanBeRepeated(SignInOperation operation, ServerFailure failure)
    {
        var requestIndex = 0;
        // If an operation sends three requests, the indexes 0, 1 and 2 return true and index 3
        // returns false, because no request is left to fail. The loop then ends with requestIndex
        // at 3.
        while (TestFailedRequest(operation, requestIndex, failure))
        {
            requestIndex++;
        }

        // Without this check, an operation that sends no request at all would pass without having
        // been tested.
        Assert.True(requestIndex > 0);
    }

    /// <summary>After a lost response, the SDK repeats the request although the server has already changed the account.</summary>
    [Fact]
    public void ALoginIsAddedDespiteALostResponse()
    {
        StartGameOnNewDevice();
        ExpectAccount(LoginFlow.CreateAnonymousAccount());
        // Restricted to the attach request, so that no other request uses up the single fault.
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = "account/attach", Times = 1 });
        Assert.NotNull(ExpectAccount(LoginFlow.Attach(Facebook)).UserAccount?.Facebook);
        // The fault must have been used up. Otherwise the login would have been added without a
        // lost response, and the test would prove nothing.
        Assert.Empty(Backend.Faults.All);
    }

    [Fact]
    public void SigningOutDuringACodePromptCancelsTheOperation()
    {
        SignInWith(Email);
        _player.EmailAddress = "bea@farm.example";
        // Set after the first sign-in, which shows a code prompt too and would otherwise be
        // interrupted itself. The player awaits this action before submitting a code, so the
        // logout happens while the prompt is open.
        _player.DuringPrompt = () => LoginFlow.Logout(allDevices: false);
        ExpectIdentityError(IdentityError.Canceled, IdentityErrorCategory.EmailUpdate, LoginFlow.InitiateEmailUpdate());
    }

    /// <summary>Runs an operation in which one request fails. Returns false if the operation ends before this request.</summary>
    private bool TestFailedRequest(SignInOperation operation, int requestIndex, ServerFailure failure)
    {
        PrepareAccount(operation);
        // Each run needs a new handler, because the count of requests starts at zero in it.
        using var handler = new FailingRequestHandler(Backend.CreateHandler(), requestIndex, failure);
        SharedHttp.Handler = handler;
        var result = Await(RunOperation(operation));
        // Removes the failing handler before the operation is repeated. A new handler is created
        // because disposing a DelegatingHandler also disposes the inner one.
        SharedHttp.Handler = Backend.CreateHandler();
        // Success is allowed as well, since an operation may cope with the failed request. If it
        // fails, it must report an ordinary error without an exception.
        if (!result.IsSuccessful)
        {
            Assert.True(result.ErrorInfo?.Exception == null, $"Request {requestIndex} of {operation}: {result}");

            // Repeated without a new preparation, so whatever the failed attempt left on the
            // device and on the server must not stand in the way.
            var repeatedResult = Await(RunOperation(operation));
            Assert.True(repeatedResult.IsSuccessful, $"Repeated after request {requestIndex} of {operation}: {repeatedResult}");
        }

        // Applies to successful and repeated operations alike: the flow and the session must agree
        // on the player.
        Assert.Equal(GetPlayerId(LoginFlow.Account), Services.Session!.PlayerId.Value);
        Assert.True(Services.HasUserAuth);
        return handler.HasFailedRequest;
    }

    /// <summary>Deletes all data and creates the accounts and logins that an operation needs.</summary>
    private void PrepareAccount(SignInOperation operation)
    {
        // All runs use the same address and the same network login. Accounts from the previous run
        // would turn a first start into a login to an existing account.
        Backend.DeleteAllData();
        StartGameOnNewDevice();
        _loginChannel.IsSignedIn = false;
        _player.EmailAddress = PlayerEmail;
        _player.CancelsCodePrompt = false;
        _player.SecurityMethod =
            operation == Operation.FirstStartWithCaptcha ? SecurityMethodChoice.Captcha : SecurityMethodChoice.EmailAuth;
        switch (operation)
        {
            // Empty data and a new device are already the right starting point.
            case Operation.FirstStart or Operation.FirstStartWithCaptcha:
                break;

            case Operation.FirstStartWithNetworkLogin or Operation.LogInWithNetwork:
                SignInWith(Facebook);
                StartGameOnNewDevice();
                // Separates the two operations: the game is started with a channel that is already
                // signed in, or the player logs in explicitly with LoginWith.
                _loginChannel.IsSignedIn = operation == Operation.FirstStartWithNetworkLogin;
                break;

            case Operation.LogInWithEmail:
                SignInWith(Email);
                StartGameOnNewDevice();
                break;

            case Operation.SwitchToNetworkAccount or Operation.SwitchToEmailAccount:
                var otherAccountMethod = operation == Operation.SwitchToNetworkAccount ? Facebook : Email;
                // Creates the account that already owns the login. The device then gets an
                // anonymous account, so the later Attach meets a login that belongs to someone
                // else.
                ExpectAccount(LoginFlow.LoginWith(otherAccountMethod, createGameAccountIfNotFound: true));
                StartGameOnNewDevice();
                ExpectAccount(LoginFlow.CreateAnonymousAccount());
                break;

            case Operation.DetachNetworkLogin:
                SignInWith(Facebook);
                break;

            case Operation.VerifyEmail or Operation.AttributeExistingEmail:
                // Cancelling the code leaves the address unverified, which both operations need.
                // The prompt is enabled again afterwards so that the operation itself can succeed.
                _player.CancelsCodePrompt = true;
                SignInWith(Email);
                _player.CancelsCodePrompt = false;
                break;

            case Operation.ChangeEmail or Operation.RestartWithSecurityChallenge:
                SignInWith(Email);
                // Changed only after the sign-in, so the account keeps the old address and the
                // next address prompt is answered with the new one.
                _player.EmailAddress = "bea@farm.example";
                break;

            default:
                ExpectAccount(LoginFlow.CreateAnonymousAccount());
                break;
        }

        // Added last, because the requests of the preparation would otherwise use up the single
        // challenge.
        if (operation is Operation.FirstStartWithCaptcha or Operation.RestartWithSecurityChallenge)
        {
            Backend.Faults.Add(new Fault(FaultKind.Challenge) { Times = 1 });
        }
    }

    /// <summary>
    /// The restart is part of the operation, so a repetition starts the game again too.
    /// LogInWithEmail must find the prepared account, as it may not create one. The last case
    /// serves SwitchToEmailAccount and all operations that are not listed.
    /// </summary>
    private async Task<Result<IdentityErrorInfo>> RunOperation(SignInOperation operation) => operation switch
    {
        Operation.FirstStart or Operation.FirstStartWithNetworkLogin or Operation.FirstStartWithCaptcha or Operation.Restart
            or Operation.RestartWithSecurityChallenge => await RestartGame().Login(frictionlessRecoveryEnabled: true),
        Operation.RecoverWithInstallCredentials =>
            await LoginFlow.RecoverAnonymousAccount(AccountStore.GetLastUsedAccount()!.InstallCredentials),
        Operation.LogInWithNetwork => await LoginFlow.LoginWith(Facebook, createGameAccountIfNotFound: true),
        Operation.LogInWithEmail => await LoginFlow.LoginWith(Email, createGameAccountIfNotFound: false),
        Operation.AttachNetworkLogin or Operation.SwitchToNetworkAccount => await LoginFlow.Attach(Facebook),
        Operation.DetachNetworkLogin => await LoginFlow.Detach(Facebook),
        Operation.VerifyEmail => await LoginFlow.InitiateEmailVerification(),
        Operation.ChangeEmail => await LoginFlow.InitiateEmailUpdate(),
        Operation.AttributeNewEmail or Operation.AttributeExistingEmail => await LoginFlow.AttributeEmail(),
        Operation.FetchAccountDetails => await LoginFlow.FetchAccountDetails(LoginFlow.Account!.InstallCredentials!),
        Operation.SignOutOtherDevices => await LoginFlow.InvalidateTokens(),
        _ => await LoginFlow.Attach(Email),
    };

    /// <summary>Enters codes until one is accepted, but at most three times.</summary>
    private sealed class PersistentPlayer : ScriptedPlayer
    {
        /// <summary>
        /// The callback returns void, so the flow learns the outcome only through authCodeFlow.
        /// Each way out therefore either has a code accepted or calls Cancel, and the operation
        /// does not wait for an answer for ever. With CancelsCodePrompt the loop is skipped and the
        /// prompt is cancelled at once.
        /// </summary>
        public override async void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
        {
            await DuringPrompt();
            for (var attempt = 1; attempt <= 3 && !CancelsCodePrompt; attempt++)
            {
                if ((await authCodeFlow.SubmitCode(ReadCode(authCodeFlow.Identifier))).IsSuccessful)
                {
                    return;
                }

                // The failed request may have been the submission or the sending of the code, so a
                // new code is requested before the next attempt.
                await authCodeFlow.ResendCode();
            }

            authCodeFlow.Cancel();
        }
    }

    /// <summary>Fails one request without sending it to the server.</summary>
    private sealed class FailingRequestHandler(
        HttpMessageHandler servers, int failedRequestIndex, ServerFailure failure) : DelegatingHandler(servers)
    {
        /// <summary>
        /// Incremented with Interlocked, because requests may be sent at the same time.
        /// </summary>
        private int _count;

        /// <summary>
        /// Stays false if the operation ends before the chosen request, which tells the test loop
        /// to stop.
        /// </summary>
        public bool HasFailedRequest { get; private set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            // The index starts at 0 but the first increment returns 1, hence the added one. Later
            // requests pass through again, including a repetition of the failed one.
            if (Interlocked.Increment(ref _count) != failedRequestIndex + 1)
            {
                return await base.SendAsync(request, cancellationToken);
            }

            HasFailedRequest = true;
            var (status, text) = failure switch
            {
                ServerFailure.Unavailable => (HttpStatusCode.ServiceUnavailable, ""),
                ServerFailure.NotFound => (HttpStatusCode.NotFound, """
                    {"success":false,"http_code":404,"status_code":1,"error_data":{"code":1,"category":"NOT_FOUND","message":"gone","detail":null}}
                    """),
                ServerFailure.MalformedResponse => (HttpStatusCode.OK, "<html>"),
                _ => (HttpStatusCode.OK, """{"success":true,"http_code":200,"status_code":0,"data":{}}"""),
            };
            // The servers' handler is bypassed, so the request has to be assigned to the response
            // here.
            return new HttpResponseMessage(status) { Content = new StringContent(text), RequestMessage = request };
        }
    }
}
