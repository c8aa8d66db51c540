/*
 * Starts the platform's online services and reports the outcome through two events and, for
 * callers that pass one, a single callback. A start picks the environment name, hands it to the
 * platform and continues in HandleInitializationResult, which updates the state, raises an event
 * and, after a failure, may schedule Initialize again. The platform's own state decides whether a
 * start goes ahead; State is a copy of it. Once sunset phase 2 is active, both Initialize methods
 * return at once.
 */
using Nexo;
using Outside;
using Outside.Shop;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Services.Scheduler;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance;
using Environment = Vrelworks.Framework.Core.Infra.Environment;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.IAP;

internal sealed class NexoGamingServiceInternal
{
    private readonly Logger _logger = Logger.Factory.Create<NexoGamingServiceInternal>();
    private readonly ExponentialBackOff _backOff = new(2000, 120_000, 1.5f);
    /// <summary>
    /// Null until the first start reads the setting. Later attempts reuse the name, so a setting
    /// changed afterwards has no effect.
    /// </summary>
    private string? _environment;
    private bool? _shouldRetryUntilSuccess;

    public event EventHandler? OnInitializationSuccess;

    public event EventHandler? OnInitializationFailed;

    public NexoGamingServiceState State { get; private set; }

    public ITaskSchedulerService? Scheduler { get; set; }

    private static OnlineServicesState PlatformState => PlatformServices.OnlineServices.State;

    public void Initialize(Action<NexoGamingServiceState> onComplete)
    {
        if (SunsetActivation.IsPhase2)
        {
            // The online services have been shut down, so the callback is never called.
            return;
        }

        // The cast goes by number, so the members of NexoGamingServiceState must keep the same
        // values as those of OnlineServicesState.
        State = (NexoGamingServiceState)PlatformState;
        if (PlatformState == OnlineServicesState.Initialized)
        {
            _logger.Debug("NexoService is already initialized.");
            onComplete(NexoGamingServiceState.Initialized);
            return;
        }

        // Subscribe before starting: if the start throws, Initialize raises the failure event
        // before it returns, and a later subscription would miss it.
        OnInitializationSuccess += HandleSuccess;
        OnInitializationFailed += HandleFailure;
        if (PlatformState == OnlineServicesState.Uninitialized)
        {
            Initialize();
        }
        else
        {
            _logger.Debug("NexoService is in progress already. Just waiting for the events. Current State: {0}", State);
        }

        void HandleSuccess(object? sender, EventArgs args) => Complete(NexoGamingServiceState.Initialized);

        void HandleFailure(object? sender, EventArgs args) => Complete(NexoGamingServiceState.InitializationFailed);

        // Unsubscribes both handlers before calling back, so a later attempt that raises the
        // events again cannot call onComplete a second time.
        void Complete(NexoGamingServiceState state)
        {
            OnInitializationSuccess -= HandleSuccess;
            OnInitializationFailed -= HandleFailure;
            onComplete(state);
        }
    }

    public void Initialize()
    {
        if (SunsetActivation.IsPhase2)
        {
            return;
        }

        State = (NexoGamingServiceState)PlatformState;
        // A state other than Uninitialized ends the call without an event, so a start that is
        // under way is not begun twice.
        if (PlatformState != OnlineServicesState.Uninitialized)
        {
            _logger.Debug("NexoServices cannot be reinitialize. Current state: {0}", State);
            return;
        }

        try
        {
            _environment ??= ReadEnvironmentSetting();
            _logger.Debug("Initializing the NexoServices with " + _environment + " environment.");
            PlatformServices.OnlineServices.Start(_environment).ContinueOnMainThread(_logger, HandleInitializationResult);
        }
        catch (Exception e)
        {
            _logger.Error("NexoService initialization result in exception: " + e.Message, e);
            // An exception thrown before the continuation is attached would reach no handler, so
            // it is turned into a failed result here and waiting callbacks are still answered.
            HandleInitializationResult(false);
        }
    }

    private void HandleInitializationResult(bool hasSucceeded)
    {
        _logger.Debug(hasSucceeded ? "NexoService initialization is success: {0}" : "NexoService initialization has failed: {0}", PlatformState);
        State = (NexoGamingServiceState)PlatformState;
        // Raised before a retry is considered: callers of the callback overload learn of this
        // failure and are not told the outcome of later attempts.
        SafeInvoker.Raise(hasSucceeded ? OnInitializationSuccess : OnInitializationFailed, this);
        if (hasSucceeded)
        {
            return;
        }

        _shouldRetryUntilSuccess ??= ReadRetryUntilSuccessSetting();
        if (_shouldRetryUntilSuccess == false)
        {
            _logger.Warn("Cannot retry the Nexo Gaming Services initialization.");
            return;
        }

        var delay = _backOff.Next();
        _logger.Debug("Rescheduling the initialization of NexoService with exponential back off. Delay Time: {0}", delay);
        Scheduler!.ScheduleTaskRealtime(delay, Initialize);
    }

    /// <summary>
    /// Returns the override only if it is a string that exactly matches a valid name. In
    /// production, "dev" gives "dev", while "Dev" or a number logs a warning and gives
    /// "production". A missing setting gives "production" without a warning.
    /// </summary>
    private string ReadEnvironmentSetting()
    {
        const string Key = NexoGamingServiceConsts.Context.KeyEnvironmentOverride;
        var isProduction = ApplicationInfo.Environment == Environment.Production;
        var defaultName = isProduction ? NexoGamingServiceConsts.Production : NexoGamingServiceConsts.Development;
        if (!Settings.GetInstance().ContainsData(NexoGamingServiceConsts.Context.Name, Key))
        {
            _logger.Debug("No override wanted for NexoService environment. Using automatic switching by ADHOC: " + defaultName);
            return defaultName;
        }

        var setting = Settings.GetInstance().GetData(NexoGamingServiceConsts.Context.Name, Key);
        if (setting is string name && NexoGamingServiceConsts.ValidEnvironmentNames.Contains(name))
        {
            _logger.Debug("NexoService environment name has overridden by the Context: " + name);
            return name;
        }

        _logger.Warn(
            "Getting NexoService environment overriden by Context has failed: " +
            $"Intent: {setting}, Valid Names: {string.Join(", ", NexoGamingServiceConsts.ValidEnvironmentNames)}");
        return defaultName;
    }

    /// <summary>
    /// Accepts only a real bool: the string "true" logs a warning and gives false, the same result
    /// as a missing setting.
    /// </summary>
    private bool ReadRetryUntilSuccessSetting()
    {
        const string Key = NexoGamingServiceConsts.Context.KeyRetryUntilSuccess;
        if (!Settings.GetInstance().ContainsData(NexoGamingServiceConsts.Context.Name, Key))
        {
            _logger.Debug("No option wanted for NexoService Retry Until Success feature. Using default behavior: False");
            return false;
        }

        var setting = Settings.GetInstance().GetData(NexoGamingServiceConsts.Context.Name, Key);
        if (setting is bool shouldRetry)
        {
            _logger.Debug("NexoService Retry Until Success feature option provided by the Context: {0}", shouldRetry);
            return shouldRetry;
        }

        _logger.Warn($"Getting NexoService Retry Until Success feature by Context has failed: Intent: {setting}, Should be boolean value.");
        return false;
    }
}
