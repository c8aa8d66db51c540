/*
 * Runs the service client against a test backend to check sign-in, token expiry, retries and
 * recovery from server faults. A test usually calls SignIn first, sends requests through Services
 * and completes them with Await. Time passes by moving the clock of Host, and failures are planned
 * by adding entries to Backend.Faults before the request is sent.
 */
using Backend;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Services;

public class ServiceBackendTests : BackendTestBase
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASessionLastsUntilItsTokenExpires(bool usesNetwork)
    {
        if (usesNetwork)
        {
            // Comes before SignIn, so that the login uses the network as well.
            ConnectOverNetwork();
        }

        SignIn(123);
        Assert.Equal(new Pid(123), Services.Session!.PlayerId);
        Assert.Equal(Snid.QisGameAccount, Services.Session.Snid);

        var response = Await(Services.RequestJson("session", WebMethod.Get));
        Assert.Equal(123L, response.ResponseValue!["playerId"]);

        var expiredCount = 0;
        // Counts the events instead of setting a flag, so a repeated event would be noticed.
        Services.SessionExpired += (_, _) => expiredCount++;
        // Moves the clock instead of waiting. The 403 below relies on the token lasting no longer
        // than an hour.
        Host.Now += TimeSpan.FromHours(1);
        Assert.Equal(403, Await(Services.RequestString("session", WebMethod.Get)).Response!.Status);
        Assert.Equal(1, expiredCount);

        // The client keeps the expired session.
        Assert.True(Services.HasUserAuth);
    }

    [Fact]
    public void ARejectedTokenReportsTheMessageOfTheServer()
    {
        var login = Await(Services.SetSessionFromJwt("JWT.a.b.c"));
        Assert.Equal(ServiceClientJwtError.Internal, login.ErrorValue);
        Assert.Equal("The token was not issued by this backend.", login.ErrorInfo!.Message);
    }

    /// <summary>The first attempt fails, so the test covers the retry as well.</summary>
    [Fact]
    public void ARequestCanBeSentFromAnyThread()
    {
        SignIn();
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Times = 1 });
        Task<ServiceClientResult<string>>? task = null;
        // The variable is assigned on the worker and read on the next line, so RunOnWorkerThread
        // must not return before the action has run.
        RunOnWorkerThread(() => task = Services.RequestString("session", WebMethod.Get));
        Assert.True(Await(task!).IsSuccessful);
    }

    /// <summary>A lost connection is retried three times before the request fails.</summary>
    [Theory]
    [InlineData(FaultKind.Refusing, 1, TransportError.InternalError, true)]
    [InlineData(FaultKind.Lost, 1 + 3, TransportError.InternalError, true)]
    [InlineData(FaultKind.Broken, 1, TransportError.CouldNotDeserializeResponse, false)]
    public void ARequestSucceedsAfterATemporaryServerFault(
        FaultKind faultKind, int failingAttemptCount, TransportError expectedError, bool isRetryable)
    {
        SignIn();
        // The count equals the attempts that one request makes, so the first request uses up the
        // fault and the second finds a working server. With fewer than four lost attempts, a retry
        // would already succeed. With more, the second request would meet the rest.
        Backend.Faults.Add(new Fault(faultKind) { Times = failingAttemptCount });
        // JSON is requested because a broken response shows only when it is parsed.
        var failedResponse = Await(Services.RequestJson("session", WebMethod.Get));
        Assert.Equal(expectedError, failedResponse.ErrorValue.ErrorType);
        Assert.Equal(isRetryable, failedResponse.IsRetryable);
        Assert.True(Await(Services.RequestJson("session", WebMethod.Get)).IsSuccessful);
    }
}
