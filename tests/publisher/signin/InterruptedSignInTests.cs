using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Xunit;
using Operation = Publisher.Tests.SignIn.SignInOperation;

namespace Publisher.Tests.SignIn;

/// <summary>
/// Tests sign-in operations that are interrupted at each of their requests in turn, before the server receives the request or before it has
/// responded.
/// </summary>
public sealed class InterruptedSignInTests : SignInTestBase
{
    private const AuthenticationMethod Facebook = AuthenticationMethod.Facebook;
    private const AuthenticationMethod Email = AuthenticationMethod.QuenzaEmailUnverified;

    public InterruptedSignInTests()
    {
        Channels.Add(new SimulatedLoginChannel(Facebook, () => CreateNetworkLogin()));
        RestartGame();
        Player.EmailAddress = PlayerEmail;
    }

    public static TheoryData<SignInOperation, bool> InterruptedOperations { get; } = new MatrixTheoryData<SignInOperation, bool>(
        [
            Operation.Restart, Operation.AttachNetworkLogin, Operation.AttachEmail, Operation.SwitchToNetworkAccount,
            Operation.SwitchToEmailAccount, Operation.SignOutOtherDevices, Operation.ChangeEmail,
        ],
        [false, true]);

    /// <summary>Interrupts the operation at its first request, then at the second request and so on.</summary>
    [Theory]
    [MemberData(nameof(InterruptedOperations))]
    public void AnInterruptedOperationKeepsAKnownAccountAndCanBeRepeated(SignInOperation operation, bool isResponseLost)
    {
        var requestIndex = 0;
        while (TestInterruption(operation, requestIndex, isResponseLost))
        {
            requestIndex++;
        }

        Assert.True(requestIndex > 0);
    }

    /// <param name="delayedRequest">A part of the path of the request that receives its response only after the player has changed.</param>
    [Theory]
    [InlineData("token/refresh")]
    [InlineData("account/attach")]
    [InlineData("detachLogin")]
    [InlineData("account/info")]
    [InlineData("account/invalidate")]
    [InlineData("email/attribute")]
    public void ALateResponseDoesNotChangeTheNextPlayer(string delayedRequest)
    {
        SignInWith(Email);
        if (delayedRequest != "account/attach")
        {
            ExpectAccount(LoginFlow.Attach(Facebook));
        }

        using var handler = new DelayedResponseHandler(Backend.CreateHandler(), delayedRequest);
        SharedHttp.Handler = handler;
        var lateOperation = delayedRequest switch
        {
            "token/refresh" => LoginFlow.RefreshLogin(),
            "account/attach" => LoginFlow.Attach(Facebook),
            "detachLogin" => LoginFlow.Detach(Facebook),
            "account/info" => LoginFlow.FetchAccountDetails(LoginFlow.Account!.InstallCredentials!),
            "account/invalidate" => LoginFlow.InvalidateTokens(),
            _ => LoginFlow.AttributeEmail(),
        };
        WaitUntil(() => handler.HasReceivedRequest);
        Assert.True(Await(LoginFlow.Logout(allDevices: false)).IsSuccessful);

        var nextAccount = ExpectAccount(LoginFlow.CreateAnonymousAccount());
        var nextAccountJson = $"{nextAccount.ToJson()}";
        handler.ResponseRelease.SetResult();
        ExpectCancellation(lateOperation);
        Assert.Equal(GetPlayerId(nextAccount), Services.Session!.PlayerId.Value);
        Assert.Equal(nextAccountJson, $"{LoginFlow.Account!.ToJson()}");
        Assert.Equal(nextAccountJson, $"{Assert.Single(AccountStore.GetAccounts()!).ToJson()}");
    }

    /// <summary>Interrupts an operation at one of its requests. Returns false if the operation ends before this request.</summary>
    private bool TestInterruption(SignInOperation operation, int requestIndex, bool isResponseLost)
    {
        var (ownPlayerId, otherPlayerId) = PrepareAccounts(operation);
        using var handler = new DisconnectingHandler(Backend.CreateHandler(), requestIndex, isResponseLost);
        SharedHttp.Handler = handler;
        var operationTask = StartOperation(operation);
        WaitUntil(() => operationTask.IsCompleted || handler.IsDisconnected);
        var isInterrupted = handler.IsDisconnected;

        SharedHttp.Handler = Backend.CreateHandler();
        var playerId = GetPlayerId(SignInAgain());
        var isKnownPlayer = playerId == ownPlayerId || playerId == otherPlayerId;
        Assert.True(isKnownPlayer, $"After {requestIndex} requests of {operation}, the player has an unknown account.");

        // The operation can be completed now that the connection works again.
        var expectedPlayerId = IsAccountSwitch(operation) ? otherPlayerId : ownPlayerId;
        Assert.Equal(expectedPlayerId, GetPlayerId(ExpectAccount(StartOperation(operation))));
        return isInterrupted;
    }

    private static bool IsAccountSwitch(SignInOperation operation) =>
        operation is Operation.SwitchToNetworkAccount or Operation.SwitchToEmailAccount;

    private void ExpectCancellation(Task<Result<AccountDetails, IdentityErrorInfo>> operation)
    {
        var result = Await(operation);
        Assert.False(result.IsSuccessful);
        Assert.Equal(IdentityError.Canceled, result.ErrorValue.IdentityError);
    }

    /// <summary>
    /// Creates a signed-in player and, if the operation switches accounts, another account that already has the player's login.
    /// </summary>
    /// <returns>The IDs of both players. The second ID is 0 if there is no other account.</returns>
    private (long OwnPlayerId, long OtherPlayerId) PrepareAccounts(SignInOperation operation)
    {
        Backend.DeleteAllData();
        StartGameOnNewDevice();
        long otherPlayerId = 0;
        if (IsAccountSwitch(operation))
        {
            otherPlayerId = GetPlayerId(SignInWith(operation == Operation.SwitchToEmailAccount ? Email : Facebook));
            StartGameOnNewDevice();
        }

        var ownPlayerId = GetPlayerId(ExpectAccount(LoginFlow.CreateAnonymousAccount()));
        if (operation == Operation.ChangeEmail)
        {
            ExpectAccount(LoginFlow.Attach(Email));
            Player.EmailAddress = "bea@farm.example";
        }

        return (ownPlayerId, otherPlayerId);
    }

    /// <summary>Signs in as the game does: with the stored token or, if the server rejects it, with the install credentials.</summary>
    private AccountDetails SignInAgain()
    {
        var login = Await(RestartGame().Login(frictionlessRecoveryEnabled: true));
        return login.IsSuccessful ? login.SuccessValue : ExpectAccount(
            LoginFlow.RecoverAnonymousAccount(AccountStore.GetLastUsedAccount()!.InstallCredentials));
    }

    private Task<Result<AccountDetails, IdentityErrorInfo>> StartOperation(SignInOperation operation) => operation switch
    {
        Operation.Restart => RestartGame().Login(frictionlessRecoveryEnabled: true),
        Operation.AttachNetworkLogin or Operation.SwitchToNetworkAccount => LoginFlow.Attach(Facebook),
        Operation.SignOutOtherDevices => LoginFlow.InvalidateTokens(),
        Operation.ChangeEmail => LoginFlow.InitiateEmailUpdate(),
        _ => LoginFlow.Attach(Email),
    };

    /// <summary>Forwards the given number of requests. Later requests never receive a response.</summary>
    /// <param name="isResponseLost">Whether the servers still receive the next request, so that only its response is lost.</param>
    private sealed class DisconnectingHandler(HttpMessageHandler servers, int forwardedRequestCount, bool isResponseLost)
        : DelegatingHandler(servers)
    {
        private int _count;

        public bool IsDisconnected { get; private set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var number = Interlocked.Increment(ref _count);
            if (number <= forwardedRequestCount)
            {
                return await base.SendAsync(request, cancellationToken);
            }

            if (isResponseLost && number == forwardedRequestCount + 1)
            {
                using var lostResponse = await base.SendAsync(request, cancellationToken);
            }

            IsDisconnected = true;
            await Task.Delay(Timeout.Infinite, cancellationToken);
            throw new OperationCanceledException();
        }
    }
}
