/*
 * Checks how the application lifecycle passes start, pause, stop and update calls on to its
 * listeners. Each test registers listeners that append to a shared event list, triggers the
 * lifecycle by hand and compares the list, so the order of calls is checked as well. Exceptions
 * thrown by listeners must end up in the log that the base class captures and must not reach the
 * caller.
 */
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
        // The failing subscriber is registered first, so "started" can only appear in the list if
        // the exception doesn't end the round.
        _lifecycle.Started += () => throw new InvalidOperationException("boom");
        _lifecycle.Started += () => _events.Add("started");
        _lifecycle.Paused += paused => _events.Add($"paused {paused}");
        _lifecycle.Stopped += () => _events.Add("stopped");

        _lifecycle.Start();
        _lifecycle.Pause(paused: true);
        // Pausing again with the same value is reported again; repeated states are not filtered
        // out.
        _lifecycle.Pause(paused: true);
        _lifecycle.Stop();

        Assert.Equal(["started", "paused True", "paused True", "stopped"], _events);
        Assert.StartsWith("Encountered exception in event handler: ", Assert.Single(LoggedMessages));
    }

    [Fact]
    public void UpdateHandlersRunAfterSubscribers()
    {
        _lifecycle.AddUpdateHandler(Handle);
        _lifecycle.AddUpdateHandler(Handle);
        // This subscriber is registered last but is expected first, so the order depends on the
        // kind of listener and not on the time of registration.
        _lifecycle.Updated += seconds => _events.Add($"subscriber {seconds}");
        _lifecycle.Update(0.5f);
        Assert.Equal(["subscriber 0.5", "handler 0.5", "handler 0.5"], _events);

        // The handler was added twice, so it must also be removed twice.
        _events.Clear();
        _lifecycle.RemoveUpdateHandler(Handle);
        _lifecycle.Update(0.25f);
        Assert.Equal(["subscriber 0.25", "handler 0.25"], _events);

        void Handle(float seconds) => _events.Add($"handler {seconds}");
    }

    [Fact]
    public void AnUpdateHandlerCanReplaceItselfWhileItRuns()
    {
        _lifecycle.AddUpdateHandler(HandleFirstUpdate);
        _lifecycle.Update(0.5f);
        _lifecycle.Update(0.5f);
        Assert.Equal(["first handler", "new handler"], _events);

        void HandleFirstUpdate(float seconds)
        {
            // Changes made during an update count from the next one. The first update yields only
            // "first handler" although the new handler is already registered, and the second
            // yields only "new handler".
            _lifecycle.RemoveUpdateHandler(HandleFirstUpdate);
            _lifecycle.AddUpdateHandler(_ => _events.Add("new handler"));
            _events.Add("first handler");
        }
    }

    [Fact]
    public void AnExceptionInAnUpdateHandlerDoesNotStopTheOthers()
    {
        _lifecycle.AddUpdateHandler(static _ => throw new InvalidOperationException("boom"));
        _lifecycle.AddUpdateHandler(_ => _events.Add("next handler"));
        _lifecycle.Update(0.5f);
        Assert.Equal(["next handler"], _events);
        Assert.Contains("boom", Assert.Single(LoggedMessages));
    }
}
