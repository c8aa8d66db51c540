using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>
/// Tests sign-in operations that are interrupted at each of their requests in turn,
/// before the server receives the request or before it has responded.
/// </summary>
public sealed class InterruptedSignInTests : SignInTestBase
{
    private const AuthenticationMethod Facebook = AuthenticationMethod.Facebook;
    private const AuthenticationMethod Email = AuthenticationMethod.QuenzaEmailUnverified;

    public InterruptedSignInTests()
    {
        Channels.Add(new SimulatedLoginChannel(Facebook, () => CreateNetworkLogin()));
        Player.EmailAddress = PlayerEmail;
    }

    public static TheoryData<string, bool> Operations { get; } = new MatrixTheoryData<string, bool>(
        [
            "start again", "attach network login", "attach e-mail", "switch to network account", "switch to e-mail account",
            "sign out other devices", "change e-mail",
        ],
        [false, true]);

    [Theory]
    [MemberData(nameof(Operations))]
    public void AnInterruptedOperationKeepsAKnownAccountAndCanBeRepeated(string operation, bool isResponseLost)
    {
        var requests = 0;
        for (var isDisconnected = true; isDisconnected; requests++)
        {
            var (mine, other) = PrepareAccounts(operation);
            using var handler = new DisconnectingHandler(Backend.CreateHandler(), requests, isResponseLost);
            WebGateway.Handler = handler;
            var operationTask = StartOperation(operation);
            WaitUntil(() => operationTask.IsCompleted || handler.IsDisconnected);
            isDisconnected = handler.IsDisconnected;

            WebGateway.Handler = Backend.CreateHandler();
            var next = GetPlayerId(SignInAgain());
            Assert.True(next == mine || next == other, $"After {requests} requests of '{operation}', the player has an unknown account.");

            // The operation can be completed now that the connection works again.
            var expected = operation.StartsWith("switch", StringComparison.Ordinal) ? other : mine;
            Assert.Equal(expected, GetPlayerId(ExpectAccount(StartOperation(operation))));
        }

        Assert.True(requests > 1);
    }

    [Theory]
    [InlineData("token/refresh")]
    [InlineData("account/attach")]
    [InlineData("detachLogin")]
    [InlineData("account/info")]
    [InlineData("account/invalidate")]
    [InlineData("email/attribute")]
    public void ALateResponseDoesNotChangeTheNextPlayer(string path)
    {
        ExpectAccount(RestartGame().LoginWith(Email, createGameAccountIfNotFound: true));
        if (path != "account/attach")
        {
            ExpectAccount(Flow.Attach(Facebook));
        }

        using var handler = new DelayedResponseHandler(Backend.CreateHandler(), path);
        WebGateway.Handler = handler;
        var lateOperation = path switch
        {
            "token/refresh" => Flow.RefreshLogin(),
            "account/attach" => Flow.Attach(Facebook),
            "detachLogin" => Flow.Detach(Facebook),
            "account/info" => Flow.FetchAccountDetails(Flow.Account!.InstallCredentials!),
            "account/invalidate" => Flow.InvalidateTokens(),
            _ => Flow.AttributeEmail(),
        };
        WaitUntil(() => handler.HasReceivedRequest);
        Assert.True(Await(Flow.Logout(allDevices: false)).IsSuccessful);

        var next = ExpectAccount(Flow.CreateAnonymousAccount());
        var expectedAccount = $"{next.ToJson()}";
        handler.ResponseRelease.SetResult();

        var result = Await(lateOperation);
        Assert.False(result.IsSuccessful);
        Assert.Equal(IdentityError.Canceled, result.ErrorValue.IdentityError);
        Assert.Equal(expectedAccount, $"{Flow.Account!.ToJson()}");
        Assert.Equal(GetPlayerId(next), Services.Session!.PlayerId.Value);
        Assert.Equal(expectedAccount, $"{Assert.Single(AccountStore.GetAccounts()!).ToJson()}");
    }

    /// <summary>Creates a signed-in player and, if the operation needs it, another account that already has the player's login.</summary>
    private (long Mine, long Other) PrepareAccounts(string operation)
    {
        Backend.DeleteAllData();
        StartGameOnNewDevice();
        long other = 0;
        if (operation.StartsWith("switch", StringComparison.Ordinal))
        {
            other = GetPlayerId(
                ExpectAccount(Flow.LoginWith(operation.Contains("e-mail", StringComparison.Ordinal) ? Email : Facebook, true)));
            StartGameOnNewDevice();
        }

        var ownPlayerId = GetPlayerId(ExpectAccount(Flow.CreateAnonymousAccount()));
        if (operation == "change e-mail")
        {
            ExpectAccount(Flow.Attach(Email));
            Player.EmailAddress = "bea@farm.example";
        }

        return (ownPlayerId, other);
    }

    /// <summary>Signs in as the game does: with the stored token or, if the server rejects it, with the install credentials.</summary>
    private AccountDetails SignInAgain()
    {
        var login = Await(RestartGame().Login(frictionlessRecoveryEnabled: true));
        return login.IsSuccessful ? login.SuccessValue : ExpectAccount(
            Flow.RecoverAnonymousAccount(AccountStore.GetLastUsedAccount()!.InstallCredentials));
    }

    private Task<Result<AccountDetails, IdentityErrorInfo>> StartOperation(string operation) => operation switch
    {
        "start again" => RestartGame().Login(frictionlessRecoveryEnabled: true),
        "attach network login" or "switch to network account" => Flow.Attach(Facebook),
        "sign out other devices" => Flow.InvalidateTokens(),
        "change e-mail" => Flow.InitiateEmailUpdate(),
        _ => Flow.Attach(Email),
    };

    /// <summary>Forwards the given number of requests. Later requests never receive a response.</summary>
    private sealed class DisconnectingHandler(HttpMessageHandler servers, int requests, bool isResponseLost) : DelegatingHandler(servers)
    {
        private int _count;

        public bool IsDisconnected { get; private set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var number = Interlocked.Increment(ref _count);
            if (number <= requests)
            {
                return await base.SendAsync(request, cancellationToken);
            }

            if (isResponseLost && number == requests + 1)
            {
                using var lost = await base.SendAsync(request, cancellationToken);
            }

            IsDisconnected = true;
            await Task.Delay(Timeout.Infinite, cancellationToken);
            throw new OperationCanceledException();
        }
    }
}
