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
    private readonly SharedRequest<bool> _acceptance;
    private List<string> _acceptedVersions = [];
    private bool _isAmended;
    private bool _isComparing;
    private bool _hasHeardVersion;

    public TOSAdapter() => _acceptance = new SharedRequest<bool>(logger);

    public event Action? OnQuestionFailed;

    public bool IsAccepted => ServiceProvider.Persistency.GetBool(Keys.PersistencyDataPolicyTermsOfServicesStatus, false);

    public bool IsSynchronized => ServiceProvider.Persistency.GetBool(Keys.PersistencyTermsOfServicesStatusSynced, false);

    private bool KnowsVersion => ServiceProvider.Persistency.GetBool(Keys.PersistencyLegalVersionSyncedWithServerOnce, false);

    public override void Initialize(Action<bool>? onComplete)
    {
        _acceptedVersions = ReadAcceptedVersions();

        // Who has accepted terms before, and has none accepted now, was interrupted before new ones.
        _isAmended = KnowsVersion && !IsAccepted;
        if (PlatformLayer.IsInternetReachable() && KnowsVersion)
        {
            logger.Debug("Requesting Amended Legal");
            Rest.PostGetLastAmendedLegal(
                response =>
                {
                    // Who plays already is asked at his next start.
                    if (!IsResolved)
                    {
                        HandleAmendedLegal(response.Version);
                        Complete();
                    }
                },
                error =>
                {
                    WarnOfVersion(error.ErrorMessage);
                    Complete();
                });
            if (IsAccepted)
            {
                WhenTimeIsUp(hasAnswers: true, Complete);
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

    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss) => dialogManager.EnqueueTOSDialog(_isAmended, result =>
    {
        if (result.ResultType != ResultType.Success)
        {
            OnQuestionFailed?.Invoke();
            return;
        }

        Accept();
        DoResolve();
        onDismiss?.Invoke();
    });

    public override bool ShouldSynchronize() => IsResolved && IsAccepted && (!KnowsVersion || !IsSynchronized);

    public override void Synchronize(Action<bool>? onComplete) => SyncIfNecessary(isSynchronized =>
    {
        if (isSynchronized && IsSynchronized && !KnowsVersion && !_isComparing)
        {
            CompareVersion();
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
            var isShared = _acceptance.IsUnderWay;
            _acceptance.Join(
                isSynchronized =>
                {
                    if (isShared)
                    {
                        logger.Debug("[ToS] Invoked onComplete callback within the ToS Task based duplicate request send protection.");
                    }

                    onComplete?.Invoke(isSynchronized);
                },
                SendAcceptance);
        }
    }

    private void SendAcceptance(Action<bool> end)
    {
        logger.Debug("[ToS] Syncing terms of service accepted");
        Rest.PostAcceptTOS(
            _ =>
            {
                logger.Debug("[ToS] AcceptToSRequest sync successful.");
                ServiceProvider.Persistency.SetBool(Keys.PersistencyTermsOfServicesStatusSynced, true, true);
                end(true);
            },
            _ =>
            {
                logger.Warn("[ToS] AcceptToSRequest sync wasn't successful.");
                end(false);
            });
    }

    private void Accept()
    {
        if (!IsAccepted)
        {
            ServiceProvider.Persistency.SetBool(Keys.PersistencyDataPolicyTermsOfServicesStatus, true, false);
            AnalyticsBinding?.Track(Keys.Analytics.TosNotice, Keys.Analytics.Accept, _acceptedVersions.LastOrDefault());
            if (!_hasHeardVersion)
            {
                // The version is unknown. It is compared later with the time of the acceptance, which the servers store.
                ServiceProvider.Persistency.SetBool(Keys.PersistencyLegalVersionSyncedWithServerOnce, false, false);
            }
        }

        KeepAcceptedVersions();
    }

    private void HandleAmendedLegal(string? version)
    {
        _hasHeardVersion = true;
        if (IsHandled(version))
        {
            logger.Debug($"AmendedLegal Version '{version}' acquired but already handled.");
            return;
        }

        logger.Debug($"AmendedLegal Version '{version}' acquired and TOS will be shown.");
        _acceptedVersions.Add(version!);
        _isAmended = true;
        var store = ServiceProvider.Persistency;
        store.SetBool(Keys.PersistencyDataPolicyTermsOfServicesStatus, false, false);
        store.SetBool(Keys.PersistencyTermsOfServicesStatusSynced, false, false);
        store.PersistData();
    }

    /// <summary>
    /// Finds out whether the player has accepted the terms as they are now. Only when that is known, later starts can tell a change from what
    /// he has seen.
    /// </summary>
    private void CompareVersion()
    {
        _isComparing = true;
        Rest.PostGetLastAmendedLegal(
            legal =>
            {
                logger.Debug("LastAmendedLegal retrieved.");
                if (IsHandled(legal.Version))
                {
                    logger.Debug($"LastAmendedLegal version '{legal.Version}' processing has been skipped.");
                    End(true);
                    return;
                }

                logger.Debug($"LastAmendedLegal version '{legal.Version}' is now processing.");
                Rest.PostGetUserData(
                    data => End(TryCompare(legal.Version!, data)),
                    error =>
                    {
                        logger.Warn("GetUserData couldn't fetch. Error: " + error.ErrorMessage);
                        End(false);
                    });
            },
            error =>
            {
                WarnOfVersion(error.ErrorMessage);
                End(false);
            });

        void End(bool isKnown)
        {
            _isComparing = false;
            if (isKnown)
            {
                ServiceProvider.Persistency.SetBool(Keys.PersistencyLegalVersionSyncedWithServerOnce, true, true);
            }
        }
    }

    private bool TryCompare(string version, ComplianceResponseBase data)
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
            KeepAcceptedVersions();
            logger.Debug("Accept Time for TOS is later than the version rollout, it will be updated. policyAcceptedTime: {0}", accepted);
        }
        else
        {
            logger.Debug($"Accept Time for TOS is earlier than version={version}, policyAcceptedTime={accepted}");
        }

        return true;
    }

    private bool IsHandled(string? version) => string.IsNullOrEmpty(version) || _acceptedVersions.Contains(version);

    private void WarnOfVersion(string? message) => logger.Error("Couldn't fetch last amended legal version from server. Message: " + message);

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

    private void KeepAcceptedVersions() =>
        ServiceProvider.Persistency.SetString(Keys.PersistencyAcceptedLegalVersions, RecordJson.Write(_acceptedVersions.Distinct()), true);
}
