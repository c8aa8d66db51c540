using Nexo;

namespace Outside.Shop;

public enum OnlineServicesState
{
    Uninitialized = 0,
    Initializing = 1,
    Initialized = 2,
}

/// <summary>The online services of the shop, which must be started before the shop is opened.</summary>
public interface IOnlineServices
{
    OnlineServicesState State { get; }

    /// <param name="environment">"dev" or "production".</param>
    Task Start(string environment);
}

/// <summary>Simulates the online services. They start within a frame, unless a developer has made them unreachable.</summary>
public sealed class SimulatedOnlineServices : IOnlineServices
{
    public OnlineServicesState State { get; private set; }

    public bool AreUnreachable { get; set; }

    public Task Start(string environment)
    {
        State = OnlineServicesState.Initializing;
        var completion = new TaskCompletionSource();
        MainThread.Post(() =>
        {
            State = AreUnreachable ? OnlineServicesState.Uninitialized : OnlineServicesState.Initialized;
            if (AreUnreachable)
            {
                completion.SetException(new IOException($"Cannot reach the online services for the environment '{environment}'."));
            }
            else
            {
                completion.SetResult();
            }
        });
        return completion.Task;
    }
}
