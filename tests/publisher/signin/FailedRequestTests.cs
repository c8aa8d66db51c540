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
            "begin", "begin with the network", "come back", "come back without a token", "come back with the network", "come back with an address",
            "add the network", "take the network's account", "take off the network", "add an address", "take the address's account",
            "verify the address", "change the address", "claim an address", "claim the address", "look up", "sign out others",
            "come back as somebody doubtful", "begin as a machine",
        ],
        ["busy", "gone", "nonsense", "nothing"]);

    [Theory]
    [MemberData(nameof(Operations))]
    public void AnOperationWithAFailedRequestEndsAndCanBeRepeated(string operation, string failure)
    {
        var requests = 0;
        for (var hasFailedRequest = true; hasFailedRequest; requests++)
        {
            PrepareAccount(operation);
            using var handler = new FailingRequestHandler(Backend.CreateHandler(), requests, failure);
            WebGateway.Handler = handler;
            var result = Await(RunOperation(operation));
            WebGateway.Handler = Backend.CreateHandler();
            hasFailedRequest = handler.HasFailedRequest;
            if (!result.IsSuccessful)
            {
                Assert.True(result.ErrorInfo?.Exception == null, $"Request {requests} of '{operation}': {result}");

                result = Await(RunOperation(operation));
                Assert.True(result.IsSuccessful, $"Again after request {requests} of '{operation}': {result}");
            }

            Assert.Equal((GetPlayerId(Flow.Account), true), (Services.Session!.PlayerId.Value, Services.HasUserAuth));
        }

        Assert.True(requests > 1);
    }

    [Fact]
    public void SigningOutDuringACodePromptCancelsTheOperation()
    {
        ExpectAccount(Flow.LoginWith(Email, true));
        _player.EmailAddress = "bea@farm.example";
        _player.DuringPrompt = () => Flow.Logout(false);
        Assert.Equal((IdentityError.Canceled, IdentityErrorCategory.EmailUpdate), ExpectIdentityError(Flow.InitiateEmailUpdate()));
    }

    private void PrepareAccount(string operation)
    {
        Backend.DeleteAllData();
        StartGameOnNewDevice();
        _loginChannel.IsSignedIn = false;
        _player.EmailAddress = PlayerEmail;
        _player.CancelsCodePrompt = false;
        _player.SecurityMethod = operation == "begin as a machine" ? SecurityMethodChoice.Captcha : SecurityMethodChoice.EmailAuth;
        switch (operation)
        {
            case "begin" or "begin as a machine":
                break;

            case "begin with the network" or "come back with the network":
                ExpectAccount(Flow.LoginWith(Facebook, true));
                StartGameOnNewDevice();
                _loginChannel.IsSignedIn = operation == "begin with the network";
                break;

            case "come back with an address":
                ExpectAccount(Flow.LoginWith(Email, true));
                StartGameOnNewDevice();
                break;

            case "take the network's account" or "take the address's account":
                ExpectAccount(Flow.LoginWith(operation == "take the network's account" ? Facebook : Email, true));
                StartGameOnNewDevice();
                ExpectAccount(Flow.CreateAnonymousAccount());
                break;

            case "take off the network":
                ExpectAccount(Flow.LoginWith(Facebook, true));
                break;

            case "verify the address" or "claim the address":
                _player.CancelsCodePrompt = true;
                ExpectAccount(Flow.LoginWith(Email, true));
                _player.CancelsCodePrompt = false;
                break;

            case "change the address" or "come back as somebody doubtful":
                ExpectAccount(Flow.LoginWith(Email, true));
                _player.EmailAddress = "bea@farm.example";
                break;

            default:
                ExpectAccount(Flow.CreateAnonymousAccount());
                break;
        }

        if (operation is "begin as a machine" or "come back as somebody doubtful")
        {
            Backend.Faults.Add(new Fault(FaultKind.Challenge) { Times = 1 });
        }
    }

    private async Task<Result<IdentityErrorInfo>> RunOperation(string operation) => operation switch
    {
        "begin" or "begin with the network" or "begin as a machine" or "come back" or "come back as somebody doubtful" => await StartGame().Login(true),
        "come back without a token" => await Flow.RecoverAnonymousAccount(AccountStore.GetLastUsedAccount()!.InstallCredentials),
        "come back with the network" => await Flow.LoginWith(Facebook, true),
        "come back with an address" => await Flow.LoginWith(Email, false),
        "add the network" or "take the network's account" => await Flow.Attach(Facebook),
        "take off the network" => await Flow.Detach(Facebook),
        "verify the address" => await Flow.InitiateEmailVerification(),
        "change the address" => await Flow.InitiateEmailUpdate(),
        "claim an address" or "claim the address" => await Flow.AttributeEmail(),
        "look up" => await Flow.FetchAccountDetails(Flow.Account!.InstallCredentials!),
        "sign out others" => await Flow.InvalidateTokens(),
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
                "busy" => (HttpStatusCode.ServiceUnavailable, ""),
                "gone" => (HttpStatusCode.NotFound, """
                    {"success":false,"http_code":404,"status_code":1,"error_data":{"code":1,"category":"NOT_FOUND","message":"gone","detail":null}}
                    """),
                "nonsense" => (HttpStatusCode.OK, "<html>"),
                _ => (HttpStatusCode.OK, """{"success":true,"http_code":200,"status_code":0,"data":{}}"""),
            };
            return new HttpResponseMessage(status) { Content = new StringContent(text), RequestMessage = request };
        }
    }
}
