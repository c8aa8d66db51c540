using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Services.Compliance.UI;
using Keys = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Asks players in the United Kingdom for their age. Blocks players who are too young until they correct their age or delete their account.
/// </summary>
/// <remarks>The stated age is stored and applies at every start, even without a connection.</remarks>
public sealed class UKAADCAdapterLegacy : ApplicableAdapterAbstract, IUKAADCAdapterLegacy
{
    private readonly ChoiceSynchronizer<string?> _ageSynchronizer;
    private ITOSAdapter? _tosAdapter;
    private IUKAADCAdapter? _ageGateSelector;
    private IPrivacySettingsAdapter? _privacySettingsAdapter;
    private IDialogManager? _dialogManager;
    private bool _isVerified;

    public UKAADCAdapterLegacy()
        : base(Keys.PersistencyAgeGateIsSubject, Keys.PersistencyAgeGateWasSubject) => _ageSynchronizer = new ChoiceSynchronizer<string?>(
            logger,
            getChoice: GetPersistentAge,
            sendChoice: SendAge,
            markSynchronized: MarkAgeSynchronized,
            sharedRequestMessage: "[AgeGate] Invoked onComplete callback within the Age Gate Task based duplicate request send protection.",
            failureMessage: "[AgeGate] AgeGateData sync failed: ");

    public event Action? OnMandatoryDialogFailed;

    private PallixUKAADCConfig Config => AgeGateRules.GetValidConfig(Pallix?.UKAADCConfig);

    private long AgeEntryTimestamp => Services.Persistency.GetLong(Keys.PersistencyAgeGateEntryUtcDate, 0);

    private bool IsSynchronized => Services.Persistency.GetBool(Keys.PersistencyAgeGateSynced, false);

    /// <summary>When the player stated their age, in their local time and ISO 8601 format. Null if they have not.</summary>
    private string? LocalAgeEntryTime
    {
        get
        {
            if (AgeEntryTimestamp < 1)
            {
                return null;
            }

            var entryTime = DateTimeUtils.FromEpochSeconds(AgeEntryTimestamp);
            var utcOffset = Clock.Source.LocalTimeZone.GetUtcOffset(entryTime);
            return new DateTimeOffset(entryTime, TimeSpan.Zero)
                .ToOffset(utcOffset)
                .ToString("yyyy-MM-dd'T'HH:mm:ss.fffzzz", CultureInfo.InvariantCulture);
        }
    }

    public override void ResolveInternalDependencies(GetComplianceAdapterDelegate getAdapter)
    {
        base.ResolveInternalDependencies(getAdapter);
        _tosAdapter = ResolveDependency<ITOSAdapter>(getAdapter);
        _ageGateSelector = ResolveDependency<IUKAADCAdapter>(getAdapter);
        _privacySettingsAdapter = ResolveDependency<IPrivacySettingsAdapter>(getAdapter);
    }

    public override IReadOnlyList<IInteractiveComplianceAdapter> GetDependencies() => _ageGateSelector == null ? [] : [_ageGateSelector];

    public override void OnPostDependenciesResolve()
    {
        WhenInitialized(() =>
        {
            if (ShouldInteractOnBoot())
            {
                return;
            }

            if (_ageGateSelector?.ShouldUseLegacy == true)
            {
                // This age gate is in use, but the player does not have to state their age now.
                AcceptAge();
            }
            else
            {
                // Another age gate is in use.
                DoResolve();
            }
        });
    }

    public override void Initialize(Action<bool>? onComplete)
    {
        // The initialization may be repeated, so the handler must not be added twice.
        DialogLinkHandler.OnAgeGateDeleteAccountRequested -= HandleDeleteAccountRequested;
        DialogLinkHandler.OnAgeGateDeleteAccountRequested += HandleDeleteAccountRequested;
        CheckIfApplicable(
            onComplete: isApplicable =>
            {
                SaveApplicability(isApplicable);
                logger.Debug("UKAADC apply status: {0}", isApplicable);
                DoCompleteInitialization(isSuccess: true, onComplete);
            },
            // If it is unknown whether the age gate applies, the player is not asked for their age.
            onFailed: () => DoCompleteInitialization(isSuccess: true, onComplete));
    }

    public override void CheckIfApplicable(Action<bool> onComplete, Action onFailed)
    {
        Pallix!.WhenConfigsFetched(
            () =>
            {
                if (Pallix.UAConfig is { } config)
                {
                    Services.Persistency.SetBool(Keys.PersistencyAgeGateIsSubject, config.IsUK, flush: true);
                    LoadApplicability();
                    onComplete(config.IsUK);
                }
                else if (Services.Persistency.HasKey(Keys.PersistencyAgeGateIsSubject))
                {
                    logger.Warn("Failed Age Gate Location API. Using local cache value");
                    onComplete(Services.Persistency.GetBool(Keys.PersistencyAgeGateIsSubject, false));
                }
                else
                {
                    logger.Warn("Failed Age Gate Location API.");
                    onFailed();
                }
            },
            ignoreCache: false);
    }

    /// <summary>Returns whether players in this age range are too young to play.</summary>
    public bool IsAgeOptionSubjectToHardAgeGate(string? ageOption)
    {
        var config = Config;
        if (!string.IsNullOrEmpty(ageOption) && !config.IsValidAgeOption(ageOption))
        {
            logger.Error("Cannot find selected age option from UI in Pallix config: " + ageOption);
        }

        return config.IsTooYoung(ageOption);
    }

    public string? GetPersistentAge() => Services.Persistency.GetString(Keys.PersistencyAgeGateAge, null);

    public void SetPersistentAge(string? value) => Services.Persistency.SetString(Keys.PersistencyAgeGateAge, value, flush: true);

    public void SetPersistentEntryUtcDateTimestamp(long value, bool flush = true) =>
        Services.Persistency.SetLong(Keys.PersistencyAgeGateEntryUtcDate, value, flush);

    public void SetPersistentCountryCode(string? value) =>
        Services.Persistency.SetString(Keys.PersistencyAgeGateCountry, value, flush: true);

    public override bool ShouldInteractOnBoot()
    {
        if (_ageGateSelector?.ShouldUseLegacy != true || !IsApplicable)
        {
            return false;
        }

        var age = GetPersistentAge();
        return string.IsNullOrEmpty(age) || IsAgeOptionSubjectToHardAgeGate(age);
    }

    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss)
    {
        _dialogManager = dialogManager;
        if (IsAgeOptionSubjectToHardAgeGate(GetPersistentAge()))
        {
            if (AgeEntryTimestamp > DateTimeUtils.GetCurrentEpochSeconds())
            {
                // The device's clock was wrong when the player stated their age. Without this correction, the cooldown would last until
                // that date.
                SetPersistentEntryUtcDateTimestamp(DateTimeUtils.GetCurrentEpochSeconds());
            }

            EnqueueHardAgeGate(dialogManager, onDismiss);
        }
        else
        {
            EnqueueAgeSelection(dialogManager, onDismiss);
        }
    }

    public override bool ShouldSynchronize() =>
        _ageGateSelector?.ShouldUseLegacy == true && !IsSynchronized && !string.IsNullOrEmpty(GetPersistentAge());

    /// <summary>
    /// Sends the player's age to the backend. Always reports success, because a failure would stop the synchronization of later adapters.
    /// </summary>
    /// <remarks>If the age could not be sent, it is sent at the next opportunity.</remarks>
    public override void Synchronize(Action<bool>? onComplete) => SyncIfNecessary(_ => onComplete?.Invoke(true));

    public override void MarkAsResynchronize() => Services.Persistency.SetBool(Keys.PersistencyAgeGateSynced, false, flush: true);

    /// <summary>Sends the player's age, unless the backend already knows it or the player has not stated it.</summary>
    /// <param name="onComplete">Receives true if the backend knows the player's age.</param>
    public void SyncIfNecessary(Action<bool>? onComplete)
    {
        if (IsSynchronized)
        {
            logger.Debug("[AgeGate] already synced before.");
            onComplete?.Invoke(true);
        }
        else if (string.IsNullOrEmpty(GetPersistentAge()))
        {
            logger.Debug("[AgeGate] No need for synchronization.");
            onComplete?.Invoke(false);
        }
        else
        {
            _ageSynchronizer.Send(onComplete);
        }
    }

    private void SendAge(string? age, Action<ComplianceResponseBase> onSuccess, Action<URApiError> onFail)
    {
        var country = Services.Persistency.GetString(Keys.PersistencyAgeGateCountry, null);
        logger.Debug($"[AgeGate] Syncing AgeGate Entry : {age} {LocalAgeEntryTime} {country}");
        Rest.PostAgeGateData(LocalAgeEntryTime, age!, country, onSuccess, onFail);
    }

    private void MarkAgeSynchronized()
    {
        logger.Debug("[AgeGate] AgeGateData Sync Succeed.");
        Services.Persistency.SetBool(Keys.PersistencyAgeGateSynced, true, flush: true);
    }

    private void EnqueueAgeSelection(IDialogManager dialogManager, Action? onDismiss)
    {
        dialogManager.EnqueueAgeSelectionDialog(
            Config,
            result =>
            {
                switch (result.ResultType)
                {
                    case ResultType.Deferred:
                        // The player has selected an option, but can still change it before they continue. The dialog stays open.
                        Track(Keys.Analytics.AgeVerificationRequired, Keys.Analytics.EnterAge, result.SelectedOption);
                        break;
                    case ResultType.Success when !string.IsNullOrEmpty(result.SelectedOption):
                        Track(Keys.Analytics.AgeVerificationRequired, Keys.Analytics.Continue, result.SelectedOption);
                        HandleSelectedAge(dialogManager, result.SelectedOption, onDismiss);
                        break;
                    default:
                        OnMandatoryDialogFailed?.Invoke();
                        break;
                }
            },
            priorityQueue: true);
    }

    /// <summary>Stores the age range that the player has selected, and blocks the game if they are too young.</summary>
    private void HandleSelectedAge(IDialogManager dialogManager, string ageOption, Action? onDismiss)
    {
        if (ageOption == GetPersistentAge())
        {
            logger.Debug("Age Gate age option has NOT changed.");
        }
        else
        {
            logger.Debug("Age Gate age option has changed. Re-synchronizing...");
            Services.Persistency.SetBool(Keys.PersistencyAgeGateSynced, false, flush: false);
            SetPersistentEntryUtcDateTimestamp(DateTimeUtils.GetCurrentEpochSeconds(), flush: false);
            SetPersistentAge(ageOption);
        }

        if (IsAgeOptionSubjectToHardAgeGate(ageOption))
        {
            logger.Debug("Hard Age Gate has been activated due to player choice.");
            EnqueueHardAgeGate(dialogManager, onDismiss);
            return;
        }

        logger.Debug("No Hard Age Gate required.");
        AcceptAge();
        onDismiss?.Invoke();
    }

    private void EnqueueHardAgeGate(IDialogManager dialogManager, Action? onDismiss)
    {
        long? cooldownEnd = AgeEntryTimestamp > 0 ? AgeEntryTimestamp + Config.Cooldown : null;
        dialogManager.EnqueueHardAgeGateDialog(
            Services.User.GetUserId(),
            cooldownEnd,
            result =>
            {
                switch (result)
                {
                    case { ResultType: ResultType.Success }:
                        logger.Debug("Update Age requested.");
                        Track(Keys.Analytics.HardAgeGate, Keys.Analytics.UpdateAge);
                        EnqueueAgeSelection(dialogManager, onDismiss);
                        break;
                    case { ResultType: ResultType.Deferred, IsExpired: true }:
                        logger.Debug("Hard Age Gate expired");
                        Track(Keys.Analytics.AgeGateExpired, Keys.Analytics.Visible);
                        break;
                    case { ResultType: ResultType.Deferred }:
                        // The dialog stays open.
                        break;
                    default:
                        logger.Error("Invalid result returned from the Hard Age Dialog.");
                        OnMandatoryDialogFailed?.Invoke();
                        break;
                }
            },
            priorityQueue: true);
    }

    /// <summary>
    /// Marks the player's age as verified. The adapter is then resolved as soon as the player has also accepted the terms of service.
    /// </summary>
    private void AcceptAge()
    {
        if (_isVerified)
        {
            logger.Debug("Age Gate already verified. No need to invoke OnAgeGateVerified event.");
            return;
        }

        logger.Debug("Age Gate Verified.");
        _isVerified = true;
        DialogLinkHandler.OnAgeGateDeleteAccountRequested -= HandleDeleteAccountRequested;
        ResolveWhenDependencyResolved(_tosAdapter);
    }

    /// <summary>
    /// Lets a player who is too young delete their account. If they cancel or the deletion fails, the age gate is shown again.
    /// </summary>
    private void HandleDeleteAccountRequested(object? sender, DialogLinkInfo link)
    {
        if (_dialogManager is not { } dialogManager)
        {
            return;
        }

        if (dialogManager.Current is HardAgeGateDialog dialog)
        {
            logger.Debug("Hard Age Gate Account Delete request executed.");
            var screenName = dialog.IsCooldownExpired() ? Keys.Analytics.AgeGateExpired : Keys.Analytics.HardAgeGate;
            Track(screenName, Keys.Analytics.ClickDeleteThisAccount);
        }

        logger.Debug("Showing Delete Personal Data Dialog with the link: " + link.LinkId);
        _privacySettingsAdapter!.EnqueueDeletePersonalDataDialog(dialogManager, onDismiss: ShowAgeGateAgain, onError: ShowAgeGateAgain);

        // Closes the age gate, so that the dialog in the queue can open.
        dialogManager.Dismiss();

        void ShowAgeGateAgain() => EnqueueDialog(dialogManager, onDismiss: null);
    }

    private void Track(string screen, string type, string? age = null) => AnalyticsBinding?.TrackAgeGate(screen, type, age);
}
