using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

public enum NexoGamingServiceState
{
    Uninitialized = 0,
    Initializing = 1,
    Initialized = 2,
    InitializationFailed = 3,
}

/// <summary>Starts the online services that the platform's shop needs, once in each run.</summary>
public interface INexoGamingService : IService
{
    event EventHandler? OnInitializationSuccess;

    event EventHandler? OnInitializationFailed;

    NexoGamingServiceState State { get; }

    void Initialize();

    /// <summary>Calls back once: at once when they run, else when this start or that of somebody else has ended.</summary>
    void Initialize(Action<NexoGamingServiceState> onComplete);
}

public static class NexoGamingServiceConsts
{
    public const string Development = "dev";
    public const string Production = "production";

    public static IReadOnlyList<string> ValidEnvironmentNames { get; } = [Development, Production];

    public static class Context
    {
        public const string Name = "NexoGamingService";

        /// <summary>One of the valid names.</summary>
        public const string KeyEnvironmentOverride = "NexoGamingServiceEnvironmentOverride";

        /// <summary>Whether a failed start is tried again and again.</summary>
        public const string KeyRetryUntilSuccess = "NexoGamingServiceRetryUntilSuccess";
    }
}
