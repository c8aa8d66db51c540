using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

public enum NexoGamingServiceState
{
    Uninitialized = 0,
    Initializing = 1,
    Initialized = 2,
    InitializationFailed = 3,
}

/// <summary>Starts the online services that the platform's shop needs. They are started only once per run.</summary>
public interface INexoGamingService : IService
{
    event EventHandler? OnInitializationSuccess;

    event EventHandler? OnInitializationFailed;

    NexoGamingServiceState State { get; }

    void Initialize();

    /// <summary>Starts the services and calls back once with the result. If they are already running, calls back immediately.</summary>
    /// <remarks>Never calls back after the game's online services have been shut down (sunset phase 2).</remarks>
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

        /// <summary>
        /// The key of the setting that replaces the default environment. Its value must be one of <see cref="ValidEnvironmentNames"/>.
        /// </summary>
        public const string KeyEnvironmentOverride = "NexoGamingServiceEnvironmentOverride";

        /// <summary>
        /// The key of the setting that determines whether a failed start of the online services is retried until it succeeds.
        /// </summary>
        public const string KeyRetryUntilSuccess = "NexoGamingServiceRetryUntilSuccess";
    }
}
