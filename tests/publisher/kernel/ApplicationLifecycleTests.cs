using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class ApplicationLifecycleTests : PublisherTestBase
{
    private readonly ApplicationLifecycle _lifecycle = new();
    private readonly List<string> _events = [];

    [Fact]
    public void EveryLifecycleEventReachesEverySubscriber()
    {
        _lifecycle.Started += () => throw new InvalidOperationException("boom");
        _lifecycle.Started += () => _events.Add("started");
        _lifecycle.Paused += paused => _events.Add($"paused {paused}");
        _lifecycle.Stopped += () => _events.Add("stopped");

        _lifecycle.Start();
        _lifecycle.Pause(paused: true);
        _lifecycle.Pause(paused: true);
        _lifecycle.Stop();

        Assert.Equal(["started", "paused True", "paused True", "stopped"], _events);
        Assert.StartsWith("Encountered exception in event handler: ", Assert.Single(LoggedMessages));
    }

    [Fact]
    public void UpdateHandlersRunAfterSubscribersAndMayChangeTheirList()
    {
        _lifecycle.AddUpdateHandler(Once);
        _lifecycle.AddUpdateHandler(Always);
        _lifecycle.AddUpdateHandler(Always);
        _lifecycle.Updated += seconds => _events.Add($"updated {seconds}");

        _lifecycle.Update(0.5f);
        _lifecycle.RemoveUpdateHandler(Always);
        _lifecycle.Update(0.25f);

        Assert.Equal(["updated 0.5", "once", "always", "always", "updated 0.25", "always", "late"], _events);
        Assert.Equal(3, LoggedMessages.Length);

        void Once(float seconds)
        {
            _lifecycle.RemoveUpdateHandler(Once);
            _lifecycle.AddUpdateHandler(_ => _events.Add("late"));
            _events.Add("once");
        }

        void Always(float seconds)
        {
            _events.Add("always");
            throw new InvalidOperationException("boom");
        }
    }
}
