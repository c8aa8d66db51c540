/*
 * Takes the adapters from initialization to completed startup. Run connects all adapters and
 * starts them, and RunAdapters then handles the interactive ones in turn: it waits for their
 * initialization and dependencies and enqueues their dialogs. Each resolved adapter reports to
 * HandleResolved, which marks its AdapterRun as finished, and when all runs are finished,
 * CompleteIfAllAdaptersResolved ends startup. A mandatory dialog that fails leaves its run
 * unfinished, which blocks completion until RetryMandatoryDialog succeeds.
 */
using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Core.Scene;

namespace Vrelworks.Framework.Services.Compliance;

/// <content>Initialization and execution of the adapters at startup.</content>
internal sealed partial class ComplianceServiceInternal
{
    /// <summary>
    /// How long adapters may continue their initialization after the startup timeout, in seconds. Adapters that work correctly complete it
    /// at the timeout or earlier.
    /// </summary>
    private const float InitializationGracePeriod = 1;
    /// <summary>
    /// Holds the enabled interactive adapters in the order of their registration. Startup does not
    /// wait for other adapters.
    /// </summary>
    private readonly List<AdapterRun> _adapterRuns = [];

    /// <summary>
    /// Tries again to show the mandatory dialogs that have failed to open. If the player has no dialog to complete at the moment, also
    /// shows all other unfinished mandatory dialogs.
    /// </summary>
    public void RetryMandatoryDialog()
    {
        var isWaitingForPlayer = IsWaitingForPlayer;
        // The array fixes the selection before the loop clears flags and enqueues dialogs. For
        // example, if A has failed and B is merely unfinished, only A is selected while the player
        // has a dialog open, but both are if there is none.
        var pendingRuns = _adapterRuns
            .Where(static run => !run.IsFinished && run.Adapter is IMandatoryDialogAdapter)
            .Where(run => run.HasDialogFailed || !isWaitingForPlayer)
            .ToArray();
        foreach (var run in pendingRuns)
        {
            run.HasDialogFailed = false;
            // Must happen before RunAdapter, because it replaces the completed task of the failed
            // attempt with a new one for RunAdapter to wait for.
            if (run.HasFailed)
            {
                InitializeAdapter(run);
            }

            SafeInvoker.FireAndForget(RunAdapter(run));
        }
    }

    /// <summary>Logs which adapters startup is still waiting for.</summary>
    public void DumpAdapterResolveMap() => _logger.Debug(string.Concat(
        [
            " ================= Begin Adapter Resolve Map Dump ============== \n",
            .. _adapterRuns.Select(static run => $"{run.Name,-30} = {run.IsFinished}\n"),
            " ================= End Adapter Resolve Map Dump ============== \n",
        ]));

    public void Run()
    {
        _adapterRuns.Clear();

        // If the remote configuration cannot be fetched, startup continues without it.
        GetAdapter<IPallixAdapter>()!.SetForceInvokeWhenCallsAfterQueryMade(true);
        GetAdapter<IUKAADCAdapterLegacy>()!.WhenResolved(HandleAgeGateVerified);
        // All adapters are connected before the next loop starts the first one, since an adapter
        // can reach others through GetAdapter while it starts.
        foreach (var adapter in _adapters.Values)
        {
            adapter.SetPlatformLayer(_platformLayer);
            adapter.SetServiceProvider(_provider);
            adapter.SetRestInternal(_rest);
            adapter.SetAnalyticsBinding(_analyticsBinding);
        }

        foreach (var (type, adapter) in _adapters)
        {
            adapter.ResolveInternalDependencies(GetAdapter);
            StartAdapter(type.Name, adapter);
        }

        SceneAttachment.AttachCoroutine(FailUnfinishedInitializations());
        // An unfinished deletion of data goes first: no dialog of an adapter is enqueued until it
        // calls back. The initializations have already begun, and their timeout keeps running
        // meanwhile.
        if (PrivacySettings.IsDeletionPending)
        {
            PrivacySettings.ResumeDeletion(GetOrCreateDialogManager(), () => SafeInvoker.FireAndForget(RunAdapters()));
        }
        else
        {
            SafeInvoker.FireAndForget(RunAdapters());
        }
    }

    private void StartAdapter(string interfaceName, IComplianceAdapter adapter)
    {
        if (adapter.IsDisabled)
        {
            // Other adapters may wait for a disabled adapter, so it counts as initialized and resolved.
            _logger.Debug($"Adapter '{interfaceName}' is disabled. Forcing to fake initialize.");
            (adapter as ComplianceAdapterAbstract)?.ForceInitialized();
            if (adapter is InteractiveComplianceAdapterAbstract disabledAdapter)
            {
                _logger.Debug($"Adapter '{interfaceName}' is disabled. Forcing to fake resolve.");
                disabledAdapter.ForceResolved();
            }

            return;
        }

        if (adapter is IInteractiveComplianceAdapter interactiveAdapter)
        {
            var run = new AdapterRun(interfaceName, interactiveAdapter);
            _adapterRuns.Add(run);
            if (adapter is IMandatoryDialogAdapter mandatoryAdapter)
            {
                // Attached before the initialization, so that a failure raised during it is
                // noticed.
                mandatoryAdapter.OnMandatoryDialogFailed += () => HandleFailure(run);
            }

            InitializeAdapter(run);
            return;
        }

        TryInitialize(interfaceName, adapter.Initialize);
        if (adapter.ShouldSynchronize())
        {
            adapter.Synchronize(onComplete: null);
        }
    }

    private void InitializeAdapter(AdapterRun run)
    {
        // Only an exception leads here. If the adapter merely reports false, that is logged, and
        // the run continues once the adapter counts as initialized.
        if (!TryInitialize(run.InterfaceName, run.Initialize))
        {
            run.FailIfRunning();
        }
    }

    /// <summary>
    /// Returns true if the call did not throw, which says nothing about the result that the
    /// callback receives later.
    /// </summary>
    private bool TryInitialize(string interfaceName, Action<Action<bool>> initialize)
    {
        _logger.Debug($"Initializing Compliance Adapter '{interfaceName}'");
        return TryRun($"Initialization of Compliance Adapter '{interfaceName}'", () => initialize(isSuccess =>
            _logger.Debug("Initialization of Compliance Adapter '{0}' result is success?: {1}", interfaceName, isSuccess)));
    }

    private IEnumerator FailUnfinishedInitializations()
    {
        // Uses the longer of the two startup timeouts, so that no adapter counts as failed too early.
        var startupTimeout = VXApp.WaitForServerTimeout(hasStoredResponses: false);
        while (!startupTimeout.IsCompleted)
        {
            yield return null;
        }

        yield return Wait.RealSeconds(InitializationGracePeriod);
        // FailIfRunning immediately continues the code that waits for the run, and this may
        // advance other runs. The array keeps the loop independent of that, and FailIfRunning
        // checks each run again.
        foreach (var run in _adapterRuns.Where(static run => !run.Initialization.IsCompleted).ToArray())
        {
            _logger.Error($"'{run.Name}' initialization has never completed.");
            run.FailIfRunning();
        }
    }

    private async Task RunAdapters()
    {
        // Dialogs are enqueued in the order of the runs, because each run must get that far before
        // the next one begins. An adapter with a slow dependency therefore holds up those after
        // it.
        foreach (var run in _adapterRuns.ToArray())
        {
            await RunAdapter(run);
        }

        // Needed if there are no interactive adapters, as no run would then trigger the check. If
        // the last run has already completed startup, this call only logs the warning.
        CompleteIfAllAdaptersResolved();
        _logger.Debug("All Adapters initialized.");
    }

    /// <summary>Runs one adapter when its dependencies are resolved. Does not wait until the player has answered its dialog.</summary>
    private async Task RunAdapter(AdapterRun run)
    {
        try
        {
            await WaitForInitialization(run);
            var dependencies = run.Adapter.GetDependencies();
            if (dependencies.Count > 0)
            {
                await WaitForDependencies(run, dependencies);
                run.Adapter.OnPostDependenciesResolve();
            }

            // A retry registers this callback again, which is harmless because HandleResolved
            // ignores finished runs.
            run.Adapter.WhenResolved(() => HandleResolved(run));
            if (run.Adapter.IsResolved)
            {
                return;
            }

            // A failed initialization does not matter if the adapter can still show its dialog. If
            // it has no dialog and has not failed, the run stays open until the adapter resolves
            // itself.
            if (run.Adapter.ShouldInteractOnBoot())
            {
                _logger.Debug($"Enqueuing Compliance Adapter '{run.Name}' Dialog");
                run.Adapter.EnqueueDialog(GetOrCreateDialogManager(), onDismiss: null);
            }
            else if (run.HasFailed)
            {
                HandleFailure(run);
            }
        }
        catch (Exception e)
        {
            _logger.Error($"An exception occurred while running Compliance Adapter '{run.Name}', Message={e.Message}", e);
            HandleFailure(run);
        }
    }

    private async Task WaitForInitialization(AdapterRun run)
    {
        if (!run.Initialization.IsCompleted)
        {
            _logger.Debug($"'{run.Name}' is not initialized yet. Waiting for the initialization...");
            await run.Initialization;
            _logger.Debug($"'{run.Name}' initialization has completed.");
        }
    }

    /// <summary>
    /// Waits without a time limit, so a dependency whose mandatory dialog has failed also holds up
    /// this adapter. WhenResolved must call back only once, since a second SetResult would throw.
    /// </summary>
    private async Task WaitForDependencies(AdapterRun run, IReadOnlyList<IInteractiveComplianceAdapter> dependencies)
    {
        foreach (var dependency in dependencies)
        {
            _logger.Debug($"Waiting to resolve Adapter '{dependency.GetType().Name}' dependency for '{run.Name}'...");
            var resolution = new TaskCompletionSource();
            dependency.WhenResolved(resolution.SetResult);
            await resolution.Task;
        }
    }

    /// <summary>
    /// Continues startup without an adapter that has failed. If its dialog is mandatory, raises <see cref="OnMandatoryDialogFailed"/>
    /// instead, and the player cannot play.
    /// </summary>
    private void HandleFailure(AdapterRun run)
    {
        if (run.Adapter is IMandatoryDialogAdapter)
        {
            // Set before the event, so that a handler can call RetryMandatoryDialog directly and
            // this run is selected.
            run.HasDialogFailed = true;
            _logger.Fatal($"The mandatory dialog of '{run.Name}' cannot be shown, so the player cannot play.");
            OnMandatoryDialogFailed?.Invoke();
        }
        else
        {
            (run.Adapter as InteractiveComplianceAdapterAbstract)?.ResolveAfterFailure();
            // Called directly because the failure may have occurred before RunAdapter registered
            // its callback.
            HandleResolved(run);
        }
    }

    private void HandleResolved(AdapterRun run)
    {
        if (run.IsFinished)
        {
            return;
        }

        run.IsFinished = true;
        _logger.Debug($"Resolved Compliance Adapter '{run.Name}'");
        // An exception in here is only logged, so that it cannot prevent the completion check
        // below.
        TryRun($"Compliance Adapter '{run.Name}'", () =>
        {
            // The player's ID is requested only after they have accepted the terms of service.
            if (run.Adapter is ITOSAdapter)
            {
                TryGetQid();
            }

            if (run.Adapter.ShouldSynchronize())
            {
                run.Adapter.Synchronize(onComplete: null);
            }
        });
        CompleteIfAllAdaptersResolved();
    }

    private void CompleteIfAllAdaptersResolved()
    {
        if (!_adapterRuns.TrueForAll(static run => run.IsFinished))
        {
            return;
        }

        if (IsAllResolved)
        {
            _logger.Warn("All already resolved. Cannot invoke OnAllResolved event twice.");
            return;
        }

        SynchronizeAdapters();
        // The order matters: the manager is destroyed before the event, so a dialog that a handler
        // opens gets a new manager and is not closed again.
        DestroyDialogManager();
        IsAllResolved = true;
        _logger.Debug("All Compliance Adapters are resolved and ready to continue on App execution.");
        SafeInvoker.Raise(OnAllResolved, this);
    }

    private void HandleAgeGateVerified()
    {
        if (!IsAgeGateVerified)
        {
            _logger.Debug("AgeGate verified now.");
            IsAgeGateVerified = true;
            SafeInvoker.Raise(OnAgeGateVerified, this);
        }
    }

    /// <summary>
    /// Catches only what the action throws before it returns, not errors in callbacks that run
    /// later.
    /// </summary>
    private bool TryRun(string description, Action action)
    {
        try
        {
            action();
            return true;
        }
        catch (Exception e)
        {
            _logger.Error($"{description} has thrown an exception: {e.Message}", e);
            return false;
        }
    }
}
