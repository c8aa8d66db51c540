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
    private readonly List<string> _changes = [];

    public NetStatusTests()
    {
        _status = new NetStatus(Client, Dispatcher, new NetSettings.Builder { ActiveCheckUrl = "probe.example" }.Build());
        _status.WentOnline += (_, _) => _changes.Add("online");
        _status.WentOffline += (_, _) => _changes.Add("offline");
        _status.StatusChanged += (_, _) => _changes.Add("changed");
        _status.ConnectionUpdated += (_, _) => _changes.Add("updated");
        _status.FirstCheckPerformed += (_, _) => _changes.Add("first");
    }

    [Fact]
    public void StatusChangesAreReportedOnce()
    {
        Assert.False(_status.IsOnline);

        _status.IsOnline = false;
        _status.IsOnline = true;
        _status.IsOnline = true;
        _status.Dispose();
        _status.IsOnline = true;
        Assert.False(_status.IsOnline);
        Assert.Equal("updated first updated online changed updated updated offline changed", string.Join(' ', _changes));
    }

    [Theory]
    [InlineData(200, null, true)]
    [InlineData(404, "HTTP/1.1 404", true)]
    [InlineData(0, "odd", true)]
    [InlineData(0, "No Internet Connection", false)]
    [InlineData(0, "no internet connection", true)]
    [InlineData(0, "Cannot resolve destination host", false)]
    [InlineData(0, "Cannot connect to destination host.", false)]
    [InlineData(0, "Request timeout", false)]
    public void RequestOutcomesDetermineTheOnlineStatus(int code, string? error, bool isOnline)
    {
        _status.IsOnline = !isOnline;
        using var request = CreateGetRequest();
        request.Send();
        for (var i = 0; i < 4 && !LastAttempt.IsDisposed; i++)
        {
            Respond(code, text: null, error);
        }

        Assert.Equal(isOnline, _status.IsOnline);
    }

    [Fact]
    public void AnySuccessfulRequestMeansOnline()
    {
        _status.NotifyRequestSuccess(new WebRequestEventArgs(null, null!));
        Assert.True(_status.IsOnline);
    }

    [Fact]
    public void TheConnectionIsLaggingUntilAFastRequestEnds()
    {
        using var slow = CreateGetRequest();
        slow.Send();
        Host.Run(7.4);
        Assert.False(_status.IsLagging);

        Host.Run(0.2);
        Assert.True(_status.IsLagging);

        Respond(200, "");
        Assert.True(_status.IsLagging);

        using var fast = CreateGetRequest();
        fast.Send();
        Respond(200, "");
        Assert.False(_status.IsLagging);
    }

    [Fact]
    public void CallersCanWaitForTheConnection()
    {
        var results = new List<bool>();
        _status.RunWhenOnline(results.Add, TimeSpan.FromSeconds(2));
        Host.Run(2.1);
        Assert.Equal([false], results);

        _status.RunWhenOnline(results.Add, TimeSpan.FromSeconds(2));
        var waiting = _status.WaitUntilOnline();
        var first = _status.WaitForFirstCheck();
        Assert.False(waiting.IsCompleted);
        Assert.False(first.IsCompleted);

        _status.IsOnline = true;
        Assert.True(waiting.IsCompleted);
        Assert.True(first.IsCompleted);
        Assert.Equal([false, true], results);
    }

    [Theory]
    [InlineData(200, false, true)]
    [InlineData(404, false, false)]
    [InlineData(200, true, false)]
    public void AnActiveCheckSendsARequestToTheHost(int code, bool forceFail, bool isOnline)
    {
        _status.ForceFailPeriodicCheck = forceFail;
        var check = _status.ActiveCheck();
        Assert.Equal("https://probe.example/", LastAttempt.Url);
        Assert.Equal("GET", LastAttempt.Method);
        Assert.Equal(5, LastAttempt.timeout);

        Respond(code, "", code == 200 ? null : "HTTP/1.1 404");
        Assert.True(check.IsCompletedSuccessfully);
        Assert.Equal(isOnline, _status.IsOnline);
    }

    [Fact]
    public void AStoppedPeriodicCheckStaysStoppedWhenAnotherStarts()
    {
        _status.StartPeriodicCheck();
        _status.StartPeriodicCheck();
        Respond(200, "");
        _status.StopPeriodicCheck();
        Host.Run(5);
        _status.StartPeriodicCheck();
        Respond(200, "");
        Host.Run(9);
        Assert.Equal(2, Attempts.Count);

        Host.Run(1.1);
        Respond(200, "");
        Assert.Equal(3, Attempts.Count);

        _status.StopPeriodicCheck();
        Host.Run(30);
        Assert.Equal(3, Attempts.Count);
    }

    [Fact]
    public void ChecksWithoutADelayDoNotBlockFrames()
    {
        var checks = 0;
        ReachabilityNetStatus status = null!;
        status = new ReachabilityNetStatus(Check, new NetSettings(), Dispatcher);
        status.StartPeriodicCheck();
        Assert.Equal(1, checks);

        Host.Run(1);
        Assert.InRange(checks, 2, 999);

        status.Dispose();

        int Check()
        {
            if (++checks == 1000)
            {
                status.StopPeriodicCheck();
            }

            return 1;
        }
    }

    [Fact]
    public void AnOfflineDeviceIsCheckedUntilAResponseArrives()
    {
        var builder = new Qdk.Builder(new QdkSettings("1", "1.0"));
        builder.Register<QdkDependencyCoreUtilNexo>();
        builder.Register<QdkDependencyCoreNetNexo>();
        using var container = builder.Build(validateDependencyUnions: false);
        var client = Assert.IsType<NexoWebClient>(container.Get<WebClientBase>());
        client.CreateNexoWebRequestProxy = () =>
        {
            Attempts.Add(new FakeWebRequestProxy());
            return LastAttempt;
        };
        Host.Run(9.9);
        Assert.Empty(Attempts);

        Host.Run(0.2);
        Respond(0, text: null, NexoWebRequest.NoInternet);
        Host.Run(10.1);
        Assert.Equal(2, Attempts.Count);
        Assert.False(container.Get<NetStatusBase>().IsOnline);

        Respond(404, "", "HTTP/1.1 404");
        Assert.True(container.Get<NetStatusBase>().IsOnline);

        Host.Run(60);
        Assert.Equal(2, Attempts.Count);
    }

    [Fact]
    public void TheReachabilityOfTheDeviceDeterminesTheStatus()
    {
        var reachability = 1;
        var events = new List<string>();
        using var status = new ReachabilityNetStatus(() => reachability, new NetSettings.Builder().Build(), Dispatcher);
        status.LostReachability += (_, _) => events.Add("lost");
        status.GainedCarrierDataNet += (_, _) => events.Add("carrier");
        status.GainedLocalAreaNet += (_, _) => events.Add("local");
        Assert.True(status.GetLatestOnlineStatus());

        foreach (var next in new[] { 1, 2, 1, 0, 0, 2 })
        {
            reachability = next;
            status.ActiveCheck();
        }

        Assert.Equal(["carrier", "local", "carrier", "lost", "local"], events);
        Assert.True(status.IsOnline);
        Assert.Equal(2, status.Reachability);
    }
}
