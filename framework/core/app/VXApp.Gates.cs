/*
 * Leads the start-up through gates made of static flags, because the signals behind them can
 * arrive in different orders. A signal handler sets its flag and then calls a check, which goes on
 * only if the other flags of that gate are set too. Tiers 2 and 3 need tier 1 and core compliance;
 * tier 4 needs those tiers, the compliance result and the tracking answer. Two timed coroutines
 * keep a missing signal from holding up the start forever. Attempt turns an exception in a step
 * into a reported failure, which Retry can take up again.
 */
using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Services.Compliance;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Core.App;

/// <summary>What the tiers wait for, and for how long.</summary>
public static partial class VXApp
{
    /// <summary>Longest wait for a signal of a machine, in real seconds.</summary>
    private const float SignalLimit = 15;
    private const string IncompleteSettings = "The game's settings are incomplete.";
    private const string OpenQuestion = "There is a question for you that could not be shown.";

    /// <summary>
    /// The first two flags form the gate before tier 2. The next three form the gate before tier 4
    /// and are cleared once that tier has loaded.
    /// </summary>
    private static bool _flagTier1ServiceLoadCompleted;
    private static bool _coreComplianceServiceLoadCompleted;
    private static bool _flagVXAppCoreInitCompletedEventReceived;
    private static bool _flagComplianceServiceCompletedEventReceived;
    private static bool _flagAppleATTComplianceCompletedEventReceived;
    /// <summary>
    /// Holds only the latest failure; a newer one replaces it.
    /// </summary>
    private static Action? _failedStep;
    private static Routine? _complianceWatch;

    /// <summary>Takes a failed start up again at the step that failed.</summary>
    public static void Retry()
    {
        // A file that was missing may be there now.
        Resources.Refresh();
        var step = _failedStep;
        // Cleared before the step runs, because the step may fail again and store a new retry,
        // which clearing afterwards would erase. Without a stored step, nothing happens.
        _failedStep = null;
        step?.Invoke();
    }

    /// <summary>Runs a step of the start. When it fails, that is reported, and <see cref="Retry"/> runs it again.</summary>
    /// <param name="whatFailed">A sentence for the player.</param>
    /// <param name="step">What to run.</param>
    /// <param name="retry">What to run again instead, when the cause may lie before the step.</param>
    public static void Attempt(string whatFailed, Action step, Action? retry = null)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            Logger.Fatal(whatFailed, e);
            // The retry goes through Attempt as well, so a second failure is reported in the same
            // way. If a separate retry was given, it takes the place of the step from then on.
            // Only exceptions thrown before the step returns arrive here, not those of coroutines
            // it has started.
            Fail(whatFailed, () => Attempt(whatFailed, retry ?? step));
        }
    }

    private static void OnCoreComplianceReady()
    {
        // Both the signal and the time limit in WatchCoreCompliance can lead here. Whichever comes
        // second is ignored, so that tier 2 is not loaded twice.
        if (_coreComplianceServiceLoadCompleted)
        {
            return;
        }

        _coreComplianceServiceLoadCompleted = true;
        Logger.Info("=== KRVNCoreComplianceService.OnInitialized received... call ContinueWithTier2");
        CheckAndContinueLoadingTier2Services();
    }

    private static void CheckAndContinueLoadingTier2Services()
    {
        Logger.Info("=== CheckAndContinueLoadingTier2Services: " +
            $"[_flagTier1ServiceLoadCompleted:{_flagTier1ServiceLoadCompleted}][_coreComplianceServiceLoadCompleted:{_coreComplianceServiceLoadCompleted}]");
        if (_flagTier1ServiceLoadCompleted && _coreComplianceServiceLoadCompleted)
        {
            // The retry begins at Init instead of at tier 2, since the cause may lie in an earlier
            // tier.
            Attempt("Some of the game's services could not be started.", LoadTiers2And3, StartAgain);
        }
    }

    private static void LoadTiers2And3()
    {
        LoadCoreTier2Services();
        // Set only after tier 2 has loaded without an exception. The check at the end is needed
        // because the compliance signals may have arrived before this flag was set, and no further
        // signal would then trigger it.
        _flagVXAppCoreInitCompletedEventReceived = true;
        WatchCompliance();
        CheckAndContinueInitIfFlagAreOk();
    }

    /// <summary>Goes through the whole start once more; services that run already stay.</summary>
    private static void StartAgain() => Init(_appConfig!);

    /// <summary>
    /// Opens the compliance gate and the tracking gate together, so tier 4 does not wait for a
    /// separate tracking answer after this. WatchCompliance also calls it when the signal stays
    /// away.
    /// </summary>
    private static void OnComplianceServiceAllResolved(object? sender, EventArgs e)
    {
        _flagComplianceServiceCompletedEventReceived = true;
        Logger.Info("Game running on a non-iOS Device. Do not check if Apple AppTracking supported on current device, continue execution.");
        _flagAppleATTComplianceCompletedEventReceived = true;
        CheckAndContinueInitIfFlagAreOk();
    }

    private static void OnAppleAppTrackingTransparencyConsentChangedCallback(object? sender, AppTrackingAuthorizationStatus status)
    {
        // Only the first change counts for the start, so the handler removes itself. The status is
        // just logged; denial opens the gate as much as consent does.
        _krvnCoreComplianceService!.OnAppleAppTrackingTransparencyConsentChanged -= OnAppleAppTrackingTransparencyConsentChangedCallback;
        Logger.Info("=== VXApp received AppTrackingAuthorizationStatus change signal -- {0}", status);
        _flagAppleATTComplianceCompletedEventReceived = true;
        CheckAndContinueInitIfFlagAreOk();
    }

    private static void CheckAndContinueInitIfFlagAreOk()
    {
        // Initialized keeps a late signal from loading tier 4 a second time, even though the flags
        // are cleared after the first.
        if (Initialized
            || !_flagComplianceServiceCompletedEventReceived
            || !_flagVXAppCoreInitCompletedEventReceived
            || !_flagAppleATTComplianceCompletedEventReceived)
        {
            return;
        }

        Logger.Info("Completed starting Tier 3 core services...");
        // This Attempt is nested in the one around LoadTiers2And3 when the last flag is set there.
        // It catches failures of tier 4 itself, so a retry repeats only this step and not the
        // whole start.
        Attempt("The game's last services could not be started.", ContinueAfterLoadingTier3CoreServicesCompleted);
    }

    private static void ContinueAfterLoadingTier3CoreServicesCompleted()
    {
        Logger.Debug("Compliance Service boot complete event received... Continuing to initialize...");
        LoadCoreTier4Services();
        Initialized = true;
        Logger.Debug("Starting initialization Vrelworks Core App ended successfully! =============================");
        _flagAppleATTComplianceCompletedEventReceived = false;
        _flagComplianceServiceCompletedEventReceived = false;
        _flagVXAppCoreInitCompletedEventReceived = false;
        OnInitCompleted?.Invoke(null, EventArgs.Empty);
    }

    private static void Fail(string reason, Action retry)
    {
        // Stored before the event is raised, so that a handler can call Retry at once.
        _failedStep = retry;
        OnInitFailed?.Invoke(reason);
    }

    /// <summary>
    /// Without the context, no time limit is started, and the failure is reported immediately.
    /// Otherwise the coroutine waits the full limit and then acts only if the flag is still unset.
    /// </summary>
    private static void WatchCoreCompliance()
    {
        if (!Settings.GetInstance().HasContext(KRVNCoreComplianceServiceConts.Context.Name))
        {
            Logger.Fatal($"Start-up cannot go on: the context '{KRVNCoreComplianceServiceConts.Context.Name}' is missing.");
            Fail(IncompleteSettings, static () => Attempt(IncompleteSettings, StartAgain));
            return;
        }

        SceneAttachment.AttachCoroutine(Watch());

        static IEnumerator Watch()
        {
            yield return Wait.RealSeconds(SignalLimit);
            if (!_coreComplianceServiceLoadCompleted)
            {
                Logger.Fatal("The signal KRVNCoreComplianceService.OnServiceInitialized is missing. Start-up goes on without identifiers.");
                OnCoreComplianceReady();
            }
        }
    }

    /// <summary>
    /// The last guard behind all time limits. It waits as long as the player is being asked. A machine that stays silent has given no consent,
    /// but nobody plays who must answer something first.
    /// </summary>
    private static void WatchCompliance()
    {
        // Ends the previous watch, so that after a retry only the new one, with a fresh limit, can
        // report a failure.
        SceneAttachment.KillCoroutine(_complianceWatch);
        _complianceWatch = SceneAttachment.AttachCoroutine(Watch());

        static IEnumerator Watch()
        {
            for (var waited = 0f; waited < SignalLimit && !Initialized && !_flagComplianceServiceCompletedEventReceived;)
            {
                yield return null;
                // Frames in which the player is being asked add 0. After 10 seconds of silence, a
                // dialog open for a minute leaves the count at 10, and 5 more seconds without a
                // dialog reach the limit of 15.
                waited += WaitedInFrame();
            }

            if (Initialized || _flagComplianceServiceCompletedEventReceived)
            {
                yield break;
            }

            // A blocked game must not pass the gate by timeout, so the player gets a failure to
            // retry. Otherwise the missing signal is replaced by calling its handler directly.
            if (_complianceService!.IsGameBlocked)
            {
                OnComplianceQuestionFailed();
            }
            else
            {
                Logger.Fatal("The signal ComplianceService.OnAllResolved is missing. Start-up goes on without any consent.");
                OnComplianceServiceAllResolved(null, EventArgs.Empty);
            }
        }
    }

    private static void OnComplianceQuestionFailed() => Fail(OpenQuestion, static () =>
    {
        // The dialog is requested again before the new watch starts. Each further timeout in a
        // blocked game leads back here.
        _complianceService!.RetryMandatoryDialog();
        WatchCompliance();
    });

    /// <summary>
    /// Returns the static state to its initial values, which closes all gates. The subscribers of
    /// both events are dropped too, so they must subscribe again before the next start.
    /// </summary>
    private static void Reset()
    {
        _ctxInitialized = false;
        _appConfig = null;
        OnInitCompleted = null;
        OnInitFailed = null;
        Initialized = false;
        _flagTier1ServiceLoadCompleted = _coreComplianceServiceLoadCompleted = false;
        _flagVXAppCoreInitCompletedEventReceived = _flagComplianceServiceCompletedEventReceived = false;
        _flagAppleATTComplianceCompletedEventReceived = false;
        _failedStep = null;
        _complianceWatch = null;
        _budget = null;
        _waited = 0;
        _krvnCoreComplianceService = null;
        _krvnCoreAttributionService = null;
        _complianceService = null;
        _analyticsBridge = null;
    }
}
