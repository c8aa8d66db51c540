using Nexo;

namespace Outside.Shop;

public enum OnlineServicesState
{
    Uninitialized = 0,
    Initializing = 1,
    Initialized = 2,
}

/// <summary>What the shop needs to run before it opens.</summary>
public interface IOnlineServices
{
    OnlineServicesState State { get; }

    /// <param name="environment">"dev" or "production".</param>
    Task Start(string environment);
}

/// <summary>Services that are there after a frame, unless a developer keeps them away.</summary>
public sealed class SimulatedOnlineServices : IOnlineServices
{
    public OnlineServicesState State { get; private set; }

    public bool AreAway { get; set; }

    public Task Start(string environment)
    {
        State = OnlineServicesState.Initializing;
        var start = new TaskCompletionSource();
        MainThread.Post(() =>
        {
            State = AreAway ? OnlineServicesState.Uninitialized : OnlineServicesState.Initialized;
            if (AreAway)
            {
                start.SetException(new IOException($"The online services for '{environment}' cannot be reached."));
            }
            else
            {
                start.SetResult();
            }
        });
        return start.Task;
    }
}
