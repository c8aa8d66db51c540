using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Services.Compliance.UI;
using Vrelworks.Framework.Services.Qdk;
using Keys = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Asks the player to accept the terms of service before anything else starts, and again when the terms have changed.</summary>
/// <remarks>A version of the terms is its publication time, in seconds since 1970.</remarks>
public sealed class TOSAdapter : InteractiveComplianceAdapterAbstract, ITOSAdapter
{
    private readonly SharedRequest<bool> _acceptanceRequest;
    private List<string> _acceptedVersions = [];
    private bool _areTermsAmended;
    private bool _isCheckingVersion;
    private bool _hasReceivedVersion;

    public TOSAdapter() => _acceptanceRequest = new SharedRequest<bool>(logger);

    public event Action? OnMandatoryDialogFailed;

    public bool IsAccepted => Services.Persistency.GetBool(Keys.PersistencyDataPolicyTermsOfServicesStatus, false);

    public bool IsSynchronized => Services.Persistency.GetBool(Keys.PersistencyTermsOfServicesStatusSynced, false);

    private bool IsVersionSynchronized => Services.Persistency.GetBool(Keys.PersistencyLegalVersionSyncedWithServerOnce, false);

    public override void Initialize(Action<bool>? onComplete)
    {
        _acceptedVersions = ReadAcceptedVersions();

        // True if the player accepted earlier terms, but the program ended before they accepted the amended ones.
        _areTermsAmended = IsVersionSynchronized && !IsAccepted;

        // Until the accepted version has been compared with the servers once, a newer version cannot be detected.
        if (!PlatformLayer.IsInternetReachable() || !IsVersionSynchronized)
        {
            Complete();
            return;
        }

        logger.Debug("Requesting Amended Legal");
        Rest.PostGetLastAmendedLegal(
            response =>
            {
                // A player who is already playing is asked at the next start.
                if (!IsResolved)
                {
                    HandleTermsVersion(response.Version);
                    Complete();
                }
            },
            error =>
            {
                LogVersionRequestFailure(error.ErrorMessage);
                Complete();
            });
        if (IsAccepted)
        {
            RunAfterServerTimeout(hasStoredResponses: true, Complete);
        }
        else
        {
            // The player has to accept the terms in any case, so there is no need to wait for their version.
            Complete();
        }

        // Called by the response and by the time limit. Only the first call has an effect.
        void Complete()
        {
            ResolveIfNoInteractionNeeded();
            DoCompleteInitialization(isSuccess: true, onComplete);
        }
    }

    public override bool ShouldInteractOnBoot() => !IsAccepted;

    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss)
    {
        dialogManager.EnqueueTOSDialog(_areTermsAmended, result =>
        {
            if (result.ResultType != ResultType.Success)
            {
                OnMandatoryDialogFailed?.Invoke();
                return;
            }

            Accept();
            DoResolve();
            onDismiss?.Invoke();
        });
    }

    public override bool ShouldSynchronize() => IsResolved && IsAccepted && (!IsVersionSynchronized || !IsSynchronized);

    public override void Synchronize(Action<bool>? onComplete)
    {
        SyncIfNecessary(isSuccess =>
        {
            if (isSuccess && IsSynchronized && !IsVersionSynchronized && !_isCheckingVersion)
            {
                CheckAcceptedVersion();
            }

            logger.Debug("TOS synchronization status: {0}", isSuccess);
            onComplete?.Invoke(isSuccess);
        });
    }

    public override void MarkAsResynchronize() =>
        Services.Persistency.SetBool(Keys.PersistencyTermsOfServicesStatusSynced, false, flush: true);

    public void SyncIfNecessary(Action<bool>? onComplete)
    {
        if (IsSynchronized)
        {
            logger.Warn("[TOS] already synced before");
            onComplete?.Invoke(true);
            return;
        }

        if (!PlatformLayer.IsInternetReachable())
        {
            logger.Warn("[TOS] Internet is not reachable.");
            onComplete?.Invoke(false);
            return;
        }

        var isRequestRunning = _acceptanceRequest.IsRunning;
        _acceptanceRequest.SendOrJoin(
            isSynchronized =>
            {
                if (isRequestRunning)
                {
                    logger.Debug("[ToS] Invoked onComplete callback within the ToS Task based duplicate request send protection.");
                }

                onComplete?.Invoke(isSynchronized);
            },
            SendAcceptance);
    }

    private void SendAcceptance(Action<bool> onComplete)
    {
        logger.Debug("[ToS] Syncing terms of service accepted");
        Rest.PostAcceptTOS(
            _ =>
            {
                logger.Debug("[ToS] AcceptToSRequest sync successful.");
                Services.Persistency.SetBool(Keys.PersistencyTermsOfServicesStatusSynced, true, flush: true);
                onComplete(true);
            },
            _ =>
            {
                logger.Warn("[ToS] AcceptToSRequest sync wasn't successful.");
                onComplete(false);
            });
    }

    private void Accept()
    {
        if (!IsAccepted)
        {
            Services.Persistency.SetBool(Keys.PersistencyDataPolicyTermsOfServicesStatus, true, flush: false);
            AnalyticsBinding?.Track(Keys.Analytics.TosNotice, Keys.Analytics.Accept, _acceptedVersions.LastOrDefault());
            if (!_hasReceivedVersion)
            {
                // It is unknown which version the player has accepted. Later, the publication date of the current version is compared with the
                // time of the acceptance, which the servers store.
                Services.Persistency.SetBool(Keys.PersistencyLegalVersionSyncedWithServerOnce, false, flush: false);
            }
        }

        SaveAcceptedVersions();
    }

    /// <summary>Makes the player accept the terms again if they have not accepted this version yet.</summary>
    private void HandleTermsVersion(string? version)
    {
        _hasReceivedVersion = true;
        if (IsEmptyOrAccepted(version))
        {
            logger.Debug($"AmendedLegal Version '{version}' acquired but already handled.");
            return;
        }

        logger.Debug($"AmendedLegal Version '{version}' acquired and TOS will be shown.");

        // This list is stored only after the player has accepted the terms.
        _acceptedVersions.Add(version!);
        _areTermsAmended = true;
        var persistency = Services.Persistency;
        persistency.SetBool(Keys.PersistencyDataPolicyTermsOfServicesStatus, false, flush: false);
        persistency.SetBool(Keys.PersistencyTermsOfServicesStatusSynced, false, flush: false);
        persistency.PersistData();
    }

    /// <summary>
    /// Checks whether the player has accepted the current terms. Until this check has succeeded once, changed terms cannot be detected at
    /// startup.
    /// </summary>
    private void CheckAcceptedVersion()
    {
        _isCheckingVersion = true;
        Rest.PostGetLastAmendedLegal(
            legal => CompareCurrentVersion(legal.Version),
            error =>
            {
                LogVersionRequestFailure(error.ErrorMessage);
                FinishVersionCheck(isSuccess: false);
            });
    }

    /// <summary>Marks the current version of the terms as accepted if it was published before the player accepted the terms.</summary>
    private void CompareCurrentVersion(string? version)
    {
        logger.Debug("LastAmendedLegal retrieved.");
        if (IsEmptyOrAccepted(version))
        {
            logger.Debug($"LastAmendedLegal version '{version}' processing has been skipped.");
            FinishVersionCheck(isSuccess: true);
            return;
        }

        logger.Debug($"LastAmendedLegal version '{version}' is now processing.");
        Rest.PostGetUserData(
            userData => FinishVersionCheck(TryUpdateAcceptedVersions(version!, userData)),
            error =>
            {
                logger.Warn("GetUserData couldn't fetch. Error: " + error.ErrorMessage);
                FinishVersionCheck(isSuccess: false);
            });
    }

    private void FinishVersionCheck(bool isSuccess)
    {
        _isCheckingVersion = false;
        if (isSuccess)
        {
            Services.Persistency.SetBool(Keys.PersistencyLegalVersionSyncedWithServerOnce, true, flush: true);
        }
    }

    /// <summary>
    /// Marks this version of the terms as accepted if it was published before the player accepted the terms. Returns false if one of the
    /// times cannot be read.
    /// </summary>
    private bool TryUpdateAcceptedVersions(string version, ComplianceResponseBase userData)
    {
        if (userData.Userdata?.GetValueOrDefault("policyAcceptedTime") is not string acceptedTimeText)
        {
            logger.Error("Invalid response. It is either doesn't has Userdata or expected field in it.");
            return false;
        }

        if (!DateTime.TryParseExact(
                acceptedTimeText, "yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture, DateTimeStyles.None, out var acceptedTime)
            || !long.TryParse(version, NumberStyles.None, CultureInfo.InvariantCulture, out var publicationTimestamp))
        {
            logger.Error("Cannot parse policyAcceptedTime={0}, version={1}", acceptedTimeText, version);
            return false;
        }

        var acceptanceTimestamp = acceptedTime.ToEpochSeconds();
        if (publicationTimestamp < acceptanceTimestamp)
        {
            _acceptedVersions.Add(version);
            SaveAcceptedVersions();
            logger.Debug(
                "Accept Time for TOS is later than the version rollout, it will be updated. policyAcceptedTime: {0}", acceptanceTimestamp);
        }
        else
        {
            logger.Debug($"Accept Time for TOS is earlier than version={version}, policyAcceptedTime={acceptanceTimestamp}");
        }

        return true;
    }

    private bool IsEmptyOrAccepted(string? version) => string.IsNullOrEmpty(version) || _acceptedVersions.Contains(version);

    private void LogVersionRequestFailure(string? message) =>
        logger.Error("Couldn't fetch last amended legal version from server. Message: " + message);

    private List<string> ReadAcceptedVersions()
    {
        var json = Services.Persistency.GetString(Keys.PersistencyAcceptedLegalVersions, null);
        if (string.IsNullOrEmpty(json))
        {
            return [];
        }

        try
        {
            var versions = RecordJson.Read<string[]>(json) ?? [];
            return [.. versions.Distinct()];
        }
        catch (JsonFormatException e)
        {
            logger.Error("Cannot deserialize JSON from the database: " + json, e);
            return [];
        }
    }

    private void SaveAcceptedVersions() =>
        Services.Persistency.SetString(
            Keys.PersistencyAcceptedLegalVersions, RecordJson.Write(_acceptedVersions.Distinct()), flush: true);
}
