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

    public bool IsAccepted => ServiceProvider.Persistency.GetBool(Keys.PersistencyDataPolicyTermsOfServicesStatus, false);

    public bool IsSynchronized => ServiceProvider.Persistency.GetBool(Keys.PersistencyTermsOfServicesStatusSynced, false);

    private bool IsVersionSynchronized => ServiceProvider.Persistency.GetBool(Keys.PersistencyLegalVersionSyncedWithServerOnce, false);

    public override void Initialize(Action<bool>? onComplete)
    {
        _acceptedVersions = ReadAcceptedVersions();

        // Who has accepted terms before, and has none accepted now, was interrupted before new ones.
        _areTermsAmended = IsVersionSynchronized && !IsAccepted;
        if (PlatformLayer.IsInternetReachable() && IsVersionSynchronized)
        {
            logger.Debug("Requesting Amended Legal");
            Rest.PostGetLastAmendedLegal(
                response =>
                {
                    // Who plays already is asked at his next start.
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
                return;
            }
        }

        Complete();

        void Complete()
        {
            ResolveIfNoInteractionNeeded();
            DoCompleteInitialization(true, onComplete);
        }
    }

    public override bool ShouldInteractOnBoot() => !IsAccepted;

    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss) => dialogManager.EnqueueTOSDialog(_areTermsAmended, result =>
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

    public override bool ShouldSynchronize() => IsResolved && IsAccepted && (!IsVersionSynchronized || !IsSynchronized);

    public override void Synchronize(Action<bool>? onComplete) => SyncIfNecessary(isSynchronized =>
    {
        if (isSynchronized && IsSynchronized && !IsVersionSynchronized && !_isCheckingVersion)
        {
            CheckAcceptedVersion();
        }

        logger.Debug("TOS synchronization status: {0}", isSynchronized);
        onComplete?.Invoke(isSynchronized);
    });

    public override void MarkAsResynchronize() =>
        ServiceProvider.Persistency.SetBool(Keys.PersistencyTermsOfServicesStatusSynced, false, true);

    public void SyncIfNecessary(Action<bool>? onComplete)
    {
        if (IsSynchronized)
        {
            logger.Warn("[TOS] already synced before");
            onComplete?.Invoke(true);
        }
        else if (!PlatformLayer.IsInternetReachable())
        {
            logger.Warn("[TOS] Internet is not reachable.");
            onComplete?.Invoke(false);
        }
        else
        {
            var isRequestRunning = _acceptanceRequest.IsUnderWay;
            _acceptanceRequest.Join(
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
    }

    private void SendAcceptance(Action<bool> onComplete)
    {
        logger.Debug("[ToS] Syncing terms of service accepted");
        Rest.PostAcceptTOS(
            _ =>
            {
                logger.Debug("[ToS] AcceptToSRequest sync successful.");
                ServiceProvider.Persistency.SetBool(Keys.PersistencyTermsOfServicesStatusSynced, true, true);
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
            ServiceProvider.Persistency.SetBool(Keys.PersistencyDataPolicyTermsOfServicesStatus, true, false);
            AnalyticsBinding?.Track(Keys.Analytics.TosNotice, Keys.Analytics.Accept, _acceptedVersions.LastOrDefault());
            if (!_hasReceivedVersion)
            {
                // The version is unknown. It is compared later with the time of the acceptance, which the servers store.
                ServiceProvider.Persistency.SetBool(Keys.PersistencyLegalVersionSyncedWithServerOnce, false, false);
            }
        }

        SaveAcceptedVersions();
    }

    private void HandleTermsVersion(string? version)
    {
        _hasReceivedVersion = true;
        if (IsEmptyOrAccepted(version))
        {
            logger.Debug($"AmendedLegal Version '{version}' acquired but already handled.");
            return;
        }

        logger.Debug($"AmendedLegal Version '{version}' acquired and TOS will be shown.");
        _acceptedVersions.Add(version!);
        _areTermsAmended = true;
        var persistency = ServiceProvider.Persistency;
        persistency.SetBool(Keys.PersistencyDataPolicyTermsOfServicesStatus, false, false);
        persistency.SetBool(Keys.PersistencyTermsOfServicesStatusSynced, false, false);
        persistency.PersistData();
    }

    /// <summary>
    /// Finds out whether the player has accepted the terms as they are now. Only when that is known, later starts can tell a change from what
    /// he has seen.
    /// </summary>
    private void CheckAcceptedVersion()
    {
        _isCheckingVersion = true;
        Rest.PostGetLastAmendedLegal(
            legal =>
            {
                logger.Debug("LastAmendedLegal retrieved.");
                if (IsEmptyOrAccepted(legal.Version))
                {
                    logger.Debug($"LastAmendedLegal version '{legal.Version}' processing has been skipped.");
                    End(true);
                    return;
                }

                logger.Debug($"LastAmendedLegal version '{legal.Version}' is now processing.");
                Rest.PostGetUserData(
                    data => End(TryCompareWithAcceptance(legal.Version!, data)),
                    error =>
                    {
                        logger.Warn("GetUserData couldn't fetch. Error: " + error.ErrorMessage);
                        End(false);
                    });
            },
            error =>
            {
                LogVersionRequestFailure(error.ErrorMessage);
                End(false);
            });

        void End(bool isKnown)
        {
            _isCheckingVersion = false;
            if (isKnown)
            {
                ServiceProvider.Persistency.SetBool(Keys.PersistencyLegalVersionSyncedWithServerOnce, true, true);
            }
        }
    }

    private bool TryCompareWithAcceptance(string version, ComplianceResponseBase data)
    {
        if (data.Userdata?.GetValueOrDefault("policyAcceptedTime") is not string text)
        {
            logger.Error("Invalid response. It is either doesn't has Userdata or expected field in it.");
            return false;
        }

        if (!DateTime.TryParseExact(text, "yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture, DateTimeStyles.None, out var time)
            || !long.TryParse(version, NumberStyles.None, CultureInfo.InvariantCulture, out var published))
        {
            logger.Error("Cannot parse policyAcceptedTime={0}, version={1}", text, version);
            return false;
        }

        var accepted = time.ToEpochSeconds();
        if (published < accepted)
        {
            _acceptedVersions.Add(version);
            SaveAcceptedVersions();
            logger.Debug("Accept Time for TOS is later than the version rollout, it will be updated. policyAcceptedTime: {0}", accepted);
        }
        else
        {
            logger.Debug($"Accept Time for TOS is earlier than version={version}, policyAcceptedTime={accepted}");
        }

        return true;
    }

    private bool IsEmptyOrAccepted(string? version) => string.IsNullOrEmpty(version) || _acceptedVersions.Contains(version);

    private void LogVersionRequestFailure(string? message) => logger.Error("Couldn't fetch last amended legal version from server. Message: " + message);

    private List<string> ReadAcceptedVersions()
    {
        var text = ServiceProvider.Persistency.GetString(Keys.PersistencyAcceptedLegalVersions, null);
        try
        {
            return string.IsNullOrEmpty(text) ? [] : [.. (RecordJson.Read<string[]>(text) ?? []).Distinct()];
        }
        catch (JsonFormatException e)
        {
            logger.Error("Cannot deserialize JSON from the database: " + text, e);
            return [];
        }
    }

    private void SaveAcceptedVersions() =>
        ServiceProvider.Persistency.SetString(Keys.PersistencyAcceptedLegalVersions, RecordJson.Write(_acceptedVersions.Distinct()), true);
}
