using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class ApplicationLifecycleTests : KernelTest
{
    private readonly ApplicationLifecycle _lifecycle = new();
    private readonly List<string> _heard = [];

    [Fact]
    public void EveryMomentReachesEverySubscriberAsOftenAsItComes()
    {
        _lifecycle.Started += () => throw new InvalidOperationException("boom");
        _lifecycle.Started += () => _heard.Add("started");
        _lifecycle.Paused += paused => _heard.Add($"paused {paused}");
        _lifecycle.Stopped += () => _heard.Add("stopped");

        _lifecycle.Start();
        _lifecycle.Pause(true);
        _lifecycle.Pause(true);
        _lifecycle.Stop();

        Assert.Equal(["started", "paused True", "paused True", "stopped"], _heard);
        Assert.StartsWith("Encountered exception in event handler: ", Assert.Single(Logged));
    }

    [Fact]
    public void FrameHandlersRunAfterSubscribersAndMayChangeTheirList()
    {
        _lifecycle.AddUpdateHandler(Once);
        _lifecycle.AddUpdateHandler(Always);
        _lifecycle.AddUpdateHandler(Always);
        _lifecycle.Updated += seconds => _heard.Add($"updated {seconds}");

        _lifecycle.Update(0.5f);
        _lifecycle.RemoveUpdateHandler(Always);
        _lifecycle.Update(0.25f);

        Assert.Equal(["updated 0.5", "once", "always", "always", "updated 0.25", "always", "late"], _heard);
        Assert.Equal(3, Logged.Length);

        void Once(float seconds)
        {
            _lifecycle.RemoveUpdateHandler(Once);
            _lifecycle.AddUpdateHandler(_ => _heard.Add("late"));
            _heard.Add("once");
        }

        void Always(float seconds)
        {
            _heard.Add("always");
            throw new InvalidOperationException("boom");
        }
    }
}
