/*
 * Turns the assignments fetched by the prefetch service into typed configurations that other
 * adapters read. Initialize waits for a running fetch or starts one, and completes successfully
 * even without a usable result, so the configurations may be null afterwards. ReadConfigs is the
 * one place that fills them, and it raises OnConfigsFetched when done. WhenConfigsFetched waits
 * for that event, and ForceFetchConfigs brings about another read after initialization.
 */
using Nexo;

namespace Vrelworks.Framework.Services.Compliance;

/// <inheritdoc cref="IPallixAdapter"/>
public sealed class PallixAdapter : ComplianceAdapterAbstract, IPallixAdapter
{
    /// <summary>
    /// When true, WhenConfigsFetched accepts a fetch that has ended, whatever its result, instead
    /// of waiting for the next one.
    /// </summary>
    private bool _acceptsFailedFetch;

    public event EventHandler? OnConfigsFetched;

    public PallixUAConfig? UAConfig { get; private set; }

    public PallixCCPAConfig? CCPAConfig { get; private set; }

    public PallixVPPAConfig? VPPAConfig { get; private set; }

    public PallixUKAADCConfig? UKAADCConfig { get; private set; }

    public PallixCMPConfig? CMPConfig { get; private set; }

    public PallixAgeAssuranceConfig? AgeAssuranceConfig { get; private set; }

    public bool DidQueriedOnce => Prefetch.DidQueriedOnce;

    private IPallixPrefetchService Prefetch => Services.PallixPrefetchService;

    public override void Initialize(Action<bool>? onComplete)
    {
        // The handler is registered before the state is examined, so the fetch started further
        // down also reports to it.
        var isResultAvailableOrPending = Prefetch.WhenFetched(HandleFetched, ignoreCache: false);
        if (isResultAvailableOrPending)
        {
            return;
        }

        // A query was already made but left no result to wait for. Completing with success keeps
        // startup going, with the configurations still null.
        if (Prefetch.DidQueriedOnce)
        {
            logger.Warn("Pallix prefetch failed. Completing the initialization...");
            DoCompleteInitialization(isSuccess: true, onComplete);
            return;
        }

        logger.Debug("Prefetch status={0}, Prefetch did not happened. We need to try now...", Prefetch.PrefetchEnabled);

        // HandleFetched, registered above, is called at the end of the fetch, even if the fetch fails.
        Prefetch.Fetch();

        void HandleFetched()
        {
            // If an earlier fetch has failed, the adapter has already been initialized without its result.
            if (!IsInitialized)
            {
                ReadConfigs();
                DoCompleteInitialization(isSuccess: true, onComplete);
            }
        }
    }

    /// <returns>Whether the callback was called immediately or a fetch is running.</returns>
    public bool WhenConfigsFetched(Action onFetched, bool ignoreCache)
    {
        logger.Debug(
            "WhenConfigsFetched: IgnoreCache={0}, ForceInvokeWhenCallsAfterQueryMade={1}, DidQueryOnce={2}, Pallix InProgress={3}",
            ignoreCache, _acceptsFailedFetch, DidQueriedOnce, Prefetch.InProgress);
        // DidQueriedOnce alone is not enough, because a repeated fetch may be running whose result
        // has not been read yet.
        var hasFetchEnded = DidQueriedOnce && !Prefetch.InProgress;
        if (!ignoreCache && _acceptsFailedFetch && hasFetchEnded)
        {
            onFetched();
            return true;
        }

        void HandleConfigsFetched(object? sender, EventArgs args)
        {
            // Each registration is served by one fetch only; a caller that wants the next result
            // must register again.
            OnConfigsFetched -= HandleConfigsFetched;
            onFetched();
        }

        // Subscribing comes before the registration below, so that the event raised by ReadConfigs
        // reaches this handler.
        OnConfigsFetched += HandleConfigsFetched;
        // Before initialization has completed, HandleFetched in Initialize does the reading, so no
        // extra registration is made here.
        if (IsInitialized && Prefetch.InProgress)
        {
            // Another caller may have started this fetch. Without this callback, its result would never be read.
            Prefetch.WhenFetched(ReadConfigs, ignoreCache: true);
        }

        // False tells the caller that the action stays registered but no fetch is running, so one
        // has to be started, for instance with ForceFetchConfigs.
        return Prefetch.InProgress;
    }

    public void SetForceInvokeWhenCallsAfterQueryMade(bool value) => _acceptsFailedFetch = value;

    public void ForceFetchConfigs()
    {
        logger.Debug("Forcing to fetch Pallix configs...");
        // ReadConfigs is registered in both cases and before Fetch, so it sees the end of a fetch
        // that is already running as well as of a new one. A running fetch is reused rather than
        // started twice.
        var isFetchRunning = Prefetch.WhenFetched(ReadConfigs, ignoreCache: true);
        if (isFetchRunning)
        {
            logger.Debug("Pallix fetching is in progress. Waiting for the event...");
        }
        else
        {
            logger.Debug("Pallix fetching is not in progress. Trying to fetch it now...");
            Prefetch.Fetch();
        }
    }

    private void ReadConfigs()
    {
        if (Prefetch.Assignments is { IsSuccessful: true })
        {
            logger.Debug("Assignments has successfully fetched.");
        }
        else
        {
            logger.Error("Pallix Assignments fetch has failed or is not successful: {0}", Prefetch.Assignments?.IsSuccessful);
        }

        // The configurations are replaced even after a failed fetch, and all of them before the
        // event, so that handlers never see a mix of old and new values.
        UAConfig = Prefetch.GetConfigFromAssignment<PallixUAConfig>(ComplianceServiceConsts.DefaultPallixUAConfigName);
        CCPAConfig = Prefetch.GetConfigFromAssignment<PallixCCPAConfig>(ComplianceServiceConsts.DefaultPallixCCPAConfigName);
        UKAADCConfig = Prefetch.GetConfigFromAssignment<PallixUKAADCConfig>(ComplianceServiceConsts.DefaultPallixUKAADCConfigName);
        VPPAConfig = Prefetch.GetConfigFromAssignment<PallixVPPAConfig>(ComplianceServiceConsts.DefaultPallixVPPAConfigName);
        CMPConfig = Prefetch.GetConfigFromAssignment<PallixCMPConfig>(ComplianceServiceConsts.DefaultPallixCMPAdConsentConfigName);
        AgeAssuranceConfig = Prefetch.GetConfigFromAssignment<PallixAgeAssuranceConfig>(
            ComplianceServiceConsts.DefaultPallixAgeAssuranceConfigName);

        // SafeInvoker.Raise calls all handlers, even if one of them throws.
        SafeInvoker.Raise(OnConfigsFetched, this);
    }
}
