/*
 * Runs the service client against the backend of the test world instead of answers written by
 * hand, so that tokens, expiry and error texts come from the server side. A test signs in if it
 * needs a session, may add faults to the world or move the clock of the host, and uses Await to
 * get the result of a request.
 */
using Backend;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Services;

public class ServicesInTheWorldTests : BackendTest
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ATokenOpensASessionUntilItExpires(bool overConnection)
    {
        // The outcome must be the same with and without a connection opened beforehand.
        if (overConnection)
        {
            Connect();
        }

        SignIn();
        Assert.Equal((new Pid(123), Snid.QisGameAccount), (Services.Session!.PlayerId, Services.Session.Snid));
        var answer = Await(Services.RequestJson("session", WebMethod.Get));
        Assert.Equal(123L, answer.ResponseValue!["playerId"]);

        var expired = 0;
        Services.SessionExpired += (_, _) => expired++;
        // After an hour the session has expired. The next request gets status 403 and raises
        // SessionExpired once, but the client keeps its session, so HasUserAuth remains true.
        Host.Now += TimeSpan.FromHours(1);
        Assert.Equal(403, Await(Services.RequestString("session", WebMethod.Get)).Response!.Status);
        Assert.Equal((1, true), (expired, Services.HasUserAuth));
    }

    [Fact]
    public void AForeignTokenIsRefusedInTheServersWords()
    {
        // The token has the required prefix and is therefore sent. The backend refuses it, and its
        // message reaches the caller.
        var login = Await(Services.SetSessionFromJwt("JWT.a.b.c"));
        Assert.Equal((ServiceClientJwtError.Internal, "The token was not issued by this backend."), (login.ErrorValue, login.ErrorInfo!.Message));
    }

    [Fact]
    public void ARequestMayComeFromAnyThread()
    {
        SignIn();
        // The first attempt is lost, so the request from the worker thread succeeds only if its
        // retry works too.
        World.Faults.Add(new Fault(FaultKind.Lost) { Times = 1 });
        Task<ServiceClientResult<string>>? sent = null;
        OnWorker(() => sent = Services.RequestString("session", WebMethod.Get));
        Assert.True(Await(sent!).IsSuccessful);
    }

    [Theory]
    [InlineData(FaultKind.Refusing, TransportError.InternalError, true)]
    [InlineData(FaultKind.Lost, TransportError.InternalError, true)]
    [InlineData(FaultKind.Broken, TransportError.CouldNotDeserializeResponse, false)]
    public void AMisbehavingServerGivesAnErrorAndLaterAnAnswer(FaultKind fault, TransportError error, bool isRetryable)
    {
        SignIn();
        // A single loss is hidden by a retry, as the test above shows, so four are set up to make
        // the error visible. The other faults appear at once. All are used up before the second
        // request, which must succeed.
        World.Faults.Add(new Fault(fault) { Times = fault == FaultKind.Lost ? 4 : 1 });
        var answer = Await(Services.RequestJson("session", WebMethod.Get));
        Assert.Equal((error, isRetryable), (answer.ErrorValue.ErrorType, answer.IsRetryable));
        Assert.True(Await(Services.RequestJson("session", WebMethod.Get)).IsSuccessful);
    }
}
