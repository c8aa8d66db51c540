using System.Net;
using Backend;
using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Xunit;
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
    private readonly PersistentPlayer _player;

    public FailedRequestTests()
    {
        _player = new PersistentPlayer { ReadCode = GetLastCode, SolveCaptcha = Player.SolveCaptcha, EmailAddress = PlayerEmail };
        Settings.AuthenticationFlowCallbacks = _player;
        _loginChannel = new SimulatedLoginChannel(Facebook, () => CreateNetworkLogin());
        Channels.Add(_loginChannel);
    }

    public static TheoryData<string, string> Operations { get; } = new MatrixTheoryData<string, string>(
        [
            "first start", "first start with network login", "start again", "recover with install credentials", "log in with network",
            "log in with e-mail",
            "attach network login", "switch to network account", "detach network login", "attach e-mail", "switch to e-mail account",
            "verify e-mail", "change e-mail", "attribute new e-mail", "attribute existing e-mail", "fetch account details",
            "sign out other devices",
            "start again with security challenge", "first start with captcha",
        ],
        ["unavailable", "not found", "malformed", "empty"]);

    /// <summary>Fails the first request of the operation, then the second request and so on.</summary>
    [Theory]
    [MemberData(nameof(Operations))]
    public void AnOperationWithAFailedRequestEndsAndCanBeRepeated(string operation, string failure)
    {
        var requestIndex = 0;
        while (TestFailedRequest(operation, requestIndex, failure))
        {
            requestIndex++;
        }

        Assert.True(requestIndex > 0);
    }

    [Fact]
    public void SigningOutDuringACodePromptCancelsTheOperation()
    {
        SignInWith(Email);
        _player.EmailAddress = "bea@farm.example";
        _player.DuringPrompt = () => Flow.Logout(allDevices: false);
        ExpectIdentityError(IdentityError.Canceled, IdentityErrorCategory.EmailUpdate, Flow.InitiateEmailUpdate());
    }

    /// <summary>Runs an operation in which one request fails. Returns false if the operation does not send so many requests.</summary>
    private bool TestFailedRequest(string operation, int requestIndex, string failure)
    {
        PrepareAccount(operation);
        using var handler = new FailingRequestHandler(Backend.CreateHandler(), requestIndex, failure);
        WebGateway.Handler = handler;
        var result = Await(RunOperation(operation));
        WebGateway.Handler = Backend.CreateHandler();
        if (!result.IsSuccessful)
        {
            Assert.True(result.ErrorInfo?.Exception == null, $"Request {requestIndex} of '{operation}': {result}");

            var repeatedResult = Await(RunOperation(operation));
            Assert.True(repeatedResult.IsSuccessful, $"Repeated after request {requestIndex} of '{operation}': {repeatedResult}");
        }

        Assert.Equal(GetPlayerId(Flow.Account), Services.Session!.PlayerId.Value);
        Assert.True(Services.HasUserAuth);
        return handler.HasFailedRequest;
    }

    /// <summary>Deletes all data and creates the accounts and logins that an operation needs.</summary>
    private void PrepareAccount(string operation)
    {
        Backend.DeleteAllData();
        StartGameOnNewDevice();
        _loginChannel.IsSignedIn = false;
        _player.EmailAddress = PlayerEmail;
        _player.CancelsCodePrompt = false;
        _player.SecurityMethod = operation == "first start with captcha" ? SecurityMethodChoice.Captcha : SecurityMethodChoice.EmailAuth;
        switch (operation)
        {
            case "first start" or "first start with captcha":
                break;

            case "first start with network login" or "log in with network":
                SignInWith(Facebook);
                StartGameOnNewDevice();
                _loginChannel.IsSignedIn = operation == "first start with network login";
                break;

            case "log in with e-mail":
                SignInWith(Email);
                StartGameOnNewDevice();
                break;

            case "switch to network account" or "switch to e-mail account":
                ExpectAccount(Flow.LoginWith(operation == "switch to network account" ? Facebook : Email, true));
                StartGameOnNewDevice();
                ExpectAccount(Flow.CreateAnonymousAccount());
                break;

            case "detach network login":
                SignInWith(Facebook);
                break;

            case "verify e-mail" or "attribute existing e-mail":
                _player.CancelsCodePrompt = true;
                SignInWith(Email);
                _player.CancelsCodePrompt = false;
                break;

            case "change e-mail" or "start again with security challenge":
                SignInWith(Email);
                _player.EmailAddress = "bea@farm.example";
                break;

            default:
                ExpectAccount(Flow.CreateAnonymousAccount());
                break;
        }

        if (operation is "first start with captcha" or "start again with security challenge")
        {
            Backend.Faults.Add(new Fault(FaultKind.Challenge) { Times = 1 });
        }
    }

    private async Task<Result<IdentityErrorInfo>> RunOperation(string operation) => operation switch
    {
        "first start" or "first start with network login" or "first start with captcha" => await RestartGame().Login(true),
        "start again" or "start again with security challenge" => await RestartGame().Login(frictionlessRecoveryEnabled: true),
        "recover with install credentials" => await Flow.RecoverAnonymousAccount(AccountStore.GetLastUsedAccount()!.InstallCredentials),
        "log in with network" => await Flow.LoginWith(Facebook, createGameAccountIfNotFound: true),
        "log in with e-mail" => await Flow.LoginWith(Email, createGameAccountIfNotFound: false),
        "attach network login" or "switch to network account" => await Flow.Attach(Facebook),
        "detach network login" => await Flow.Detach(Facebook),
        "verify e-mail" => await Flow.InitiateEmailVerification(),
        "change e-mail" => await Flow.InitiateEmailUpdate(),
        "attribute new e-mail" or "attribute existing e-mail" => await Flow.AttributeEmail(),
        "fetch account details" => await Flow.FetchAccountDetails(Flow.Account!.InstallCredentials!),
        "sign out other devices" => await Flow.InvalidateTokens(),
        _ => await Flow.Attach(Email),
    };

    /// <summary>Enters codes until one is accepted, but at most three times.</summary>
    private sealed class PersistentPlayer : ScriptedPlayer
    {
        public override async void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
        {
            await DuringPrompt();
            for (var tries = 0; tries < 3 && !CancelsCodePrompt; tries++)
            {
                if ((await authCodeFlow.SubmitCode(ReadCode(authCodeFlow.Identifier))).IsSuccessful)
                {
                    return;
                }

                await authCodeFlow.ResendCode();
            }

            authCodeFlow.Cancel();
        }
    }

    /// <summary>Fails one request without sending it to the server.</summary>
    private sealed class FailingRequestHandler(
        HttpMessageHandler servers, int failedRequestIndex, string failure) : DelegatingHandler(servers)
    {
        private int _count;

        public bool HasFailedRequest { get; private set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            if (Interlocked.Increment(ref _count) != failedRequestIndex + 1)
            {
                return await base.SendAsync(request, cancellationToken);
            }

            HasFailedRequest = true;
            var (status, text) = failure switch
            {
                "unavailable" => (HttpStatusCode.ServiceUnavailable, ""),
                "not found" => (HttpStatusCode.NotFound, """
                    {"success":false,"http_code":404,"status_code":1,"error_data":{"code":1,"category":"NOT_FOUND","message":"gone","detail":null}}
                    """),
                "malformed" => (HttpStatusCode.OK, "<html>"),
                _ => (HttpStatusCode.OK, """{"success":true,"http_code":200,"status_code":0,"data":{}}"""),
            };
            return new HttpResponseMessage(status) { Content = new StringContent(text), RequestMessage = request };
        }
    }
}
