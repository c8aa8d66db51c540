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
    private string? _environment;
    private bool? _retriesUntilSuccess;

    public event EventHandler? OnInitializationSuccess;

    public event EventHandler? OnInitializationFailed;

    public NexoGamingServiceState State { get; private set; }

    public ITaskSchedulerService? Scheduler { get; set; }

    private static OnlineServicesState Platform => Surroundings.OnlineServices.State;

    public void Initialize(Action<NexoGamingServiceState> onComplete)
    {
        if (SunsetActivation.IsPhase2)
        {
            return;
        }

        State = (NexoGamingServiceState)Platform;
        if (Platform == OnlineServicesState.Initialized)
        {
            _logger.Debug("NexoService is already initialized.");
            onComplete(NexoGamingServiceState.Initialized);
            return;
        }

        OnInitializationSuccess += Succeed;
        OnInitializationFailed += Fail;
        if (Platform == OnlineServicesState.Uninitialized)
        {
            Initialize();
        }
        else
        {
            _logger.Debug("NexoService is in progress already. Just waiting for the events. Current State: {0}", State);
        }

        void Succeed(object? sender, EventArgs args) => End(NexoGamingServiceState.Initialized);

        void Fail(object? sender, EventArgs args) => End(NexoGamingServiceState.InitializationFailed);

        void End(NexoGamingServiceState state)
        {
            OnInitializationSuccess -= Succeed;
            OnInitializationFailed -= Fail;
            onComplete(state);
        }
    }

    public void Initialize()
    {
        if (SunsetActivation.IsPhase2)
        {
            return;
        }

        State = (NexoGamingServiceState)Platform;
        if (Platform != OnlineServicesState.Uninitialized)
        {
            _logger.Debug("NexoServices cannot be reinitialize. Current state: {0}", State);
            return;
        }

        try
        {
            _environment ??= ChooseEnvironment();
            _logger.Debug("Initializing the NexoServices with " + _environment + " environment.");
            Surroundings.OnlineServices.Start(_environment).ContinueOnMainThread(_logger, End);
        }
        catch (Exception e)
        {
            _logger.Error("NexoService initialization result in exception: " + e.Message, e);
            End(false);
        }
    }

    private void End(bool hasWorked)
    {
        _logger.Debug(hasWorked ? "NexoService initialization is success: {0}" : "NexoService initialization has failed: {0}", Platform);
        State = (NexoGamingServiceState)Platform;
        foreach (var listener in Delegate.EnumerateInvocationList(hasWorked ? OnInitializationSuccess : OnInitializationFailed))
        {
            Guard.Run(() => listener(this, EventArgs.Empty));
        }

        if (hasWorked)
        {
            return;
        }

        if (!(_retriesUntilSuccess ??= ChooseRetry()))
        {
            _logger.Warn("Cannot retry the Nexo Gaming Services initialization.");
            return;
        }

        var delay = _backOff.Next();
        _logger.Debug("Rescheduling the initialization of NexoService with exponential back off. Delay Time: {0}", delay);
        Scheduler!.ScheduleTaskRealtime(delay, Initialize);
    }

    private string ChooseEnvironment()
    {
        const string Key = NexoGamingServiceConsts.Context.KeyEnvironmentOverride;
        var usual = ApplicationInfo.Environment == Environment.Production ? NexoGamingServiceConsts.Production : NexoGamingServiceConsts.Development;
        if (!Settings.GetInstance().ContainsData(NexoGamingServiceConsts.Context.Name, Key))
        {
            _logger.Debug("No override wanted for NexoService environment. Using automatic switching by ADHOC: " + usual);
            return usual;
        }

        var intent = Settings.GetInstance().GetData(NexoGamingServiceConsts.Context.Name, Key);
        if (intent is string name && NexoGamingServiceConsts.ValidEnvironmentNames.Contains(name))
        {
            _logger.Debug("NexoService environment name has overridden by the Context: " + name);
            return name;
        }

        _logger.Warn(
            "Getting NexoService environment overriden by Context has failed: " +
            $"Intent: {intent}, Valid Names: {string.Join(", ", NexoGamingServiceConsts.ValidEnvironmentNames)}");
        return usual;
    }

    private bool ChooseRetry()
    {
        const string Key = NexoGamingServiceConsts.Context.KeyRetryUntilSuccess;
        if (!Settings.GetInstance().ContainsData(NexoGamingServiceConsts.Context.Name, Key))
        {
            _logger.Debug("No option wanted for NexoService Retry Until Success feature. Using default behavior: {0}", false);
            return false;
        }

        var intent = Settings.GetInstance().GetData(NexoGamingServiceConsts.Context.Name, Key);
        if (intent is bool retries)
        {
            _logger.Debug("NexoService Retry Until Success feature option provided by the Context: {0}", retries);
            return retries;
        }

        _logger.Warn($"Getting NexoService Retry Until Success feature by Context has failed: Intent: {intent}, Should be boolean value.");
        return false;
    }
}
