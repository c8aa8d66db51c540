/*
 * Tests how NetStatus and ReachabilityNetStatus decide whether the device is online and which
 * events they raise. The NetStatus under test observes the base class's Client, so a test moves it
 * by answering requests with Respond, by assigning IsOnline or by starting a check. Delays and
 * timeouts pass only while Host runs, which lets a test stop just before and just after a limit.
 * Tests of reachability or of the dependency setup build their own status and use the same
 * Dispatcher or Attempts.
 */
using Quenza.Core;
using Quenza.Core.Net;
using Quenza.Core.Net.Nexo;
using Quenza.Core.Net.NexoWebRequestImplementation;
using Quenza.Core.NexoUtil;
using Xunit;

namespace Publisher.Tests.Net;

public class NetStatusTests : WebClientTestBase
{
    private readonly NetStatus _status;
    /// <summary>
    /// Names of the events of _status in the order in which they were raised. Tests clear the list
    /// between steps, so that each assertion covers one step.
    /// </summary>
    private readonly List<string> _events = [];

    public NetStatusTests()
    {
        _status = new NetStatus(Client, Dispatcher, new NetSettings.Builder { ActiveCheckUrl = "probe.example" }.Build());
        _status.WentOnline += (_, _) => _events.Add("online");
        _status.WentOffline += (_, _) => _events.Add("offline");
        _status.StatusChanged += (_, _) => _events.Add("changed");
        _status.ConnectionUpdated += (_, _) => _events.Add("updated");
        _status.FirstCheckPerformed += (_, _) => _events.Add("first check");
    }

    [Fact]
    public void StatusChangesAreReportedOnce()
    {
        Assert.False(_status.IsOnline);

        // The status is already offline, so this reports an update and the first check, but no
        // change.
        _status.IsOnline = false;
        Assert.Equal(["updated", "first check"], _events);

        _events.Clear();
        // "first check" is missing from here on because it is raised only for the first update.
        _status.IsOnline = true;
        Assert.Equal(["updated", "online", "changed"], _events);

        _events.Clear();
        _status.IsOnline = true;
        Assert.Equal(["updated"], _events);
    }

    [Fact]
    public void ADisposedStatusStaysOffline()
    {
        _status.IsOnline = true;
        _events.Clear();
        _status.Dispose();
        // Dispose has already taken the status offline and raised the three events; this
        // assignment must neither add an event nor change the value.
        _status.IsOnline = true;
        Assert.False(_status.IsOnline);
        Assert.Equal(["updated", "offline", "changed"], _events);
    }

    /// <summary>Only certain error messages mean that the device is offline. Failed connections are retried three times.</summary>
    [Theory]
    [InlineData(200, null, true)]
    [InlineData(404, "HTTP/1.1 404", true)]
    [InlineData(0, "odd", true)]
    [InlineData(0, "No Internet Connection", false)]
    [InlineData(0, "no internet connection", true)]
    [InlineData(0, "Cannot resolve destination host", false)]
    [InlineData(0, "Cannot connect to destination host.", false)]
    [InlineData(0, "Request timeout", false)]
    public void RequestOutcomesDetermineTheOnlineStatus(int status, string? errorMessage, bool isOnline)
    {
        // Starting from the opposite value means that the outcome itself must set the status.
        _status.IsOnline = !isOnline;
        using var request = CreateGetRequest();
        request.Send();
        // A retry adds a fresh attempt that is not disposed, so the loop goes on. When the client
        // gives up or succeeds, the last attempt stays disposed and the loop ends: after one round
        // for status 200, after four for a failed connection.
        for (var attempt = 1; attempt <= 1 + 3 && !LastAttempt.IsDisposed; attempt++)
        {
            Respond(status, text: null, errorMessage);
        }

        Assert.Equal(isOnline, _status.IsOnline);
    }

    [Fact]
    public void AnySuccessfulRequestMeansOnline()
    {
        // Both arguments are null, so the status must go online without looking into them.
        _status.NotifyRequestSuccess(new WebRequestEventArgs(null, null!));
        Assert.True(_status.IsOnline);
    }

    /// <summary>Requests that take more than 7.5 seconds are slow.</summary>
    [Fact]
    public void TheConnectionIsLaggingUntilAFastRequestEnds()
    {
        using var slowRequest = CreateGetRequest();
        slowRequest.Send();
        Host.Run(7.4);
        Assert.False(_status.IsLagging);

        // 7.4 + 0.2 = 7.6 seconds: the lag is noticed while the request is still pending.
        Host.Run(0.2);
        Assert.True(_status.IsLagging);

        // The slow request succeeds, but its own end must not clear the lag.
        Respond(200, "");
        Assert.True(_status.IsLagging);

        using var fastRequest = CreateGetRequest();
        fastRequest.Send();
        Respond(200, "");
        Assert.False(_status.IsLagging);
    }

    [Fact]
    public void AnActionRunsWhenTheDeviceIsOnlineOrAfterATimeout()
    {
        var onlineStates = new List<bool>();
        // The action receives the online state: false if the timeout ran out, true if the
        // connection came first.
        _status.RunWhenOnline(onlineStates.Add, TimeSpan.FromSeconds(2));
        Host.Run(2.1);
        Assert.Equal([false], onlineStates);

        _status.RunWhenOnline(onlineStates.Add, TimeSpan.FromSeconds(2));
        _status.IsOnline = true;
        // No frame has run since the assignment, so the action runs within it. A second true would
        // mean that the first action, already ended by its timeout, had run again.
        Assert.Equal([false, true], onlineStates);
    }

    [Fact]
    public void CallersCanWaitForTheConnection()
    {
        var connection = _status.WaitUntilOnline();
        var firstCheck = _status.WaitForFirstCheck();
        Assert.False(connection.IsCompleted);
        Assert.False(firstCheck.IsCompleted);

        _status.IsOnline = true;
        // Checked without running a frame: setting the status completes both waits directly.
        Assert.True(connection.IsCompleted);
        Assert.True(firstCheck.IsCompleted);
    }

    /// <summary>
    /// A 404 counts as offline here, although it counts as online for an ordinary request. Forcing
    /// a failure overrides even a 200.
    /// </summary>
    [Theory]
    [InlineData(200, false, true)]
    [InlineData(404, false, false)]
    [InlineData(200, true, false)]
    public void AnActiveCheckSendsARequestToTheHost(int responseStatus, bool isForcedToFail, bool isOnline)
    {
        // Shorter than the 15 seconds that an ordinary request gets by default.
        const int CheckTimeoutSeconds = 5;
        _status.ForceFailPeriodicCheck = isForcedToFail;
        var check = _status.ActiveCheck();
        Assert.Equal("https://probe.example/", LastAttempt.Url);
        Assert.Equal("GET", LastAttempt.Method);
        Assert.Equal(CheckTimeoutSeconds, LastAttempt.timeout);

        Respond(responseStatus, "", responseStatus == 200 ? null : "HTTP/1.1 404");
        Assert.True(check.IsCompletedSuccessfully);
        Assert.Equal(isOnline, _status.IsOnline);
    }

    [Fact]
    public void ThePeriodicCheckRunsEveryTenSecondsUntilItIsStopped()
    {
        // The first check is sent at once, so it can be answered before any time passes.
        _status.StartPeriodicCheck();

        // A second call has no effect while the check is running.
        _status.StartPeriodicCheck();
        Respond(200, "");
        Host.Run(9);
        Assert.Single(Attempts);

        // 9 + 1.1 = 10.1 seconds, just past the period.
        Host.Run(1.1);
        Respond(200, "");
        Assert.Equal(2, Attempts.Count);

        _status.StopPeriodicCheck();
        // Long enough for about three more checks if the stop had no effect.
        Host.Run(30);
        Assert.Equal(2, Attempts.Count);
    }

    /// <summary>The delay of the stopped check is not over yet when the next check starts.</summary>
    [Fact]
    public void AStoppedPeriodicCheckStaysStoppedWhenAnotherStarts()
    {
        _status.StartPeriodicCheck();
        Respond(200, "");
        _status.StopPeriodicCheck();
        Host.Run(5);
        _status.StartPeriodicCheck();
        Respond(200, "");
        // Now 5 + 9 = 14 seconds have passed. The stopped check would have run again at 10 and the
        // new one is due at 15, so a third attempt could only come from the stopped one.
        Host.Run(9);
        Assert.Equal(2, Attempts.Count);
    }

    /// <summary>The check stops after 1000 runs, so that the test ends even if a single frame runs all of them.</summary>
    [Fact]
    public void ChecksWithoutADelayDoNotBlockFrames()
    {
        const int MaxCheckCount = 1000;
        var checkCount = 0;
        // GetReachability uses this variable, so it needs a value before the function can be
        // passed to the constructor.
        ReachabilityNetStatus status = null!;
        status = new ReachabilityNetStatus(GetReachability, new NetSettings(), Dispatcher);
        status.StartPeriodicCheck();
        Assert.Equal(1, checkCount);

        Host.Run(1);
        // At least 2 shows that the checks go on after the first; fewer than 1000 shows that the
        // emergency stop was not what ended them.
        Assert.InRange(checkCount, 2, MaxCheckCount - 1);

        status.Dispose();

        int GetReachability()
        {
            checkCount++;
            if (checkCount == MaxCheckCount)
            {
                status.StopPeriodicCheck();
            }

            return MobileNetwork;
        }
    }

    [Fact]
    public void AnOfflineDeviceIsCheckedUntilAResponseArrives()
    {
        var builder = new Qdk.Builder(new QdkSettings("1", "1.0"));
        builder.Register<QdkDependencyCoreUtilNexo>();
        builder.Register<QdkDependencyCoreNetNexo>();
        using var qdk = builder.Build(validateDependencyUnions: false);
        var status = qdk.Get<NetStatusBase>();
        var client = Assert.IsType<NexoWebClient>(qdk.Get<WebClientBase>());
        // Replaced before any time passes, because the first check would otherwise go to the
        // engine. Adding to Attempts lets Respond answer this client too.
        client.CreateNexoWebRequestProxy = () =>
        {
            Attempts.Add(new FakeWebRequestProxy());
            return LastAttempt;
        };

        // The first check follows after ten seconds.
        Host.Run(9.9);
        Assert.Empty(Attempts);

        Host.Run(0.2);
        Respond(0, text: null, NexoWebRequest.NoInternet);
        // While the device is offline, the next check follows after another ten seconds.
        Host.Run(10.1);
        Assert.Equal(2, Attempts.Count);
        Assert.False(status.IsOnline);

        // Any response proves that the device is online.
        Respond(404, "", "HTTP/1.1 404");
        Assert.True(status.IsOnline);

        // Room for about six more checks, none of which may be sent once the device is online.
        Host.Run(60);
        Assert.Equal(2, Attempts.Count);
    }

    [Fact]
    public void TheReachabilityOfTheDeviceDeterminesTheStatus()
    {
        const int NoNetwork = 0;
        const int LocalNetwork = 2;
        var reachability = MobileNetwork;
        var events = new List<string>();
        // The lambda reads the local variable at each call, so the loop below changes what the
        // status sees.
        using var status = new ReachabilityNetStatus(() => reachability, new NetSettings.Builder().Build(), Dispatcher);
        status.LostReachability += (_, _) => events.Add("no network");
        status.GainedCarrierDataNet += (_, _) => events.Add("mobile network");
        status.GainedLocalAreaNet += (_, _) => events.Add("local network");
        Assert.True(status.GetLatestOnlineStatus());

        // Six checks give five events: the repeated NoNetwork is silent, but the first
        // MobileNetwork is reported although the status was already queried above.
        foreach (var newReachability in new[] { MobileNetwork, LocalNetwork, MobileNetwork, NoNetwork, NoNetwork, LocalNetwork })
        {
            reachability = newReachability;
            status.ActiveCheck();
        }

        // Only changes are reported.
        Assert.Equal(["mobile network", "local network", "mobile network", "no network", "local network"], events);
        Assert.True(status.IsOnline);
        Assert.Equal(LocalNetwork, status.Reachability);
    }
}
