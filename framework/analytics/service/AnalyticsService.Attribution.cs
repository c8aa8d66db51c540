using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Internal = Vrelworks.Framework.Services.Analytics.AnalyticsServiceConsts.Internal;

namespace Vrelworks.Framework.Services.Analytics;

/// <content>Selects the attribution provider, and starts it when the player's consent allows it.</content>
public partial class AnalyticsService
{
    private string? _activeAttributionImplementationId = Internal.DefaultTrackingAttributionImplementation;
    private ATTAttributionAdapterRunMode _attAttributionAdapterRunMode;
    private bool? _forceToUseOlderVersionOfAttributionProvider;

    private static AppsFlyerAdapter CreateAttributionAdapter() => new();

    private static DateTime GetEffectivenessDate(string id) =>
        id == AppsFlyerAdapter.ImplementationId ? AppsFlyerAdapter.EffectivenessDate : DateTime.UnixEpoch;

    /// <summary>
    /// Selects the attribution provider. An installation normally keeps its first provider, because a change would count the player twice.
    /// </summary>
    private void SetupTrackingAttributionProvider()
    {
        var requestedProviderId = GetKnownProviderId(_activeAttributionImplementationId, "Requested");
        _activeAttributionImplementationId = requestedProviderId;
        if (_db!.GetString(Internal.DbKeyTrackingAttributionImplementationId, null) is { } storedId)
        {
            var storedProviderId = GetKnownProviderId(storedId, "Database");
            if (storedProviderId == requestedProviderId)
            {
                logger.Debug("Using Tracking Attribution Provider '{0}'.", requestedProviderId);
                return;
            }

            _activeAttributionImplementationId = ChooseProviderId(requestedProviderId, storedProviderId);
        }

        logger.Debug("Saving Tracking Attribution Provider '{0}' for locking it to use future launches.", _activeAttributionImplementationId);
        _db.SetString(Internal.DbKeyTrackingAttributionImplementationId, _activeAttributionImplementationId, flush: true);
    }

    /// <summary>
    /// Chooses between the requested provider and the provider used in earlier runs. The studio's newer provider wins, unless the settings
    /// force an older one.
    /// </summary>
    private string ChooseProviderId(string requestedId, string storedId)
    {
        var requestedDate = GetEffectivenessDate(requestedId);
        var storedDate = GetEffectivenessDate(storedId);
        if (requestedDate < storedDate && _forceToUseOlderVersionOfAttributionProvider == true)
        {
            logger.Warn("Forced to use an older version of Tracking Attribution Provider '{0}' over '{1}'.", requestedId, storedId);
            return requestedId;
        }

        if (requestedDate > storedDate)
        {
            logger.Warn("Switching to a newer version of Tracking Attribution Provider from '{0}' to '{1}'", storedId, requestedId);
            return requestedId;
        }

        logger.Error(
            "Switching back to an older version of Tracking Attribution Provider as in this case '{0}' over '{1}', "
            + "cannot be allowed. Use context to force it, if you really need that.",
            requestedId,
            storedId);
        return storedId;
    }

    private string GetKnownProviderId(string? id, string source)
    {
        if (id == AppsFlyerAdapter.ImplementationId)
        {
            return id;
        }

        logger.Debug("{0} Tracking Attribution Provider '{1}' is unknown. Using the default provider.", source, id);
        return Internal.DefaultTrackingAttributionImplementation;
    }

    /// <summary>Adds the attribution provider, unless the player still has to decide about tracking.</summary>
    private void AddAttributionAdapterWhenAllowed()
    {
        var adapter = CreateAttributionAdapter();
        var isWaitingForPlayer = adapter.IsFullyiOS14Compliant()
            && _coreComplianceService?.IsAppleAppTrackingSupportedOnCurrentDevice() == true
            && _coreComplianceService.AppleAppTrackingTransparencyUserConsentStatus() == AppTrackingAuthorizationStatus.NotDetermined;
        if (!isWaitingForPlayer)
        {
            AddActiveAttributionAdapter(adapter);
        }
    }

    /// <summary>Adds the attribution provider if the run mode and the player's tracking permission allow it.</summary>
    private void AddActiveAttributionAdapter(IAnalyticsAdapter adapter)
    {
        // The settings can also contain an unknown mode, which never runs the provider.
        if (!Enum.IsDefined(_attAttributionAdapterRunMode))
        {
            return;
        }

        if (_attAttributionAdapterRunMode == ATTAttributionAdapterRunMode.Normal)
        {
            AddActiveAttributionAdapterInstanceToImplementations(adapter);
            return;
        }

        if (DeviceInfo.Platform == Platform.NexoEditor)
        {
            _implementations!.Add(new MockAnalyticsAdapter());
            return;
        }

        // On iOS, the mode "Off" still runs the provider if the player has given permission. The remaining modes never do.
        var isAllowed = DeviceInfo.Platform != Platform.Ios
            || (_attAttributionAdapterRunMode == ATTAttributionAdapterRunMode.Off
                && _coreComplianceService!.IsAppleAppTrackingTransparencyConsentAuthorized());
        if (isAllowed)
        {
            AddActiveAttributionAdapterInstanceToImplementations(adapter);
        }
    }

    /// <summary>Adds the attribution provider as soon as the player has passed the age gate. Does nothing if it was added before.</summary>
    private void AddActiveAttributionAdapterInstanceToImplementations(IAnalyticsAdapter adapter)
    {
        var id = adapter.GetImplementationId();
        if (GetImplementationById(id) != null)
        {
            logger.Warn("Attribution Implementation already added. Cannot be adding twice: '{0}'", id);
            return;
        }

        ServiceLocator.Instance.GetServiceAsync<IComplianceService>(compliance => compliance.WhenAgeGateVerified(() =>
        {
            logger.Debug("Age gate verified. Adding Analytics Adapter: " + id);
            if (_serviceAwakeCompleted || _serviceStartCompleted)
            {
                AddImplementationAfterInit(adapter);
            }
            else
            {
                // Awake has not finished yet. It initializes this adapter together with the others.
                _implementations!.Add(adapter);
            }
        }));
    }

    /// <summary>
    /// Adds an adapter to the running service, and starts the adapter if the other adapters have been started. If an adapter with the same
    /// ID already exists, only enables the existing one.
    /// </summary>
    private void AddImplementationAfterInit(IAnalyticsAdapter adapter)
    {
        if (GetImplementationById(adapter.GetImplementationId()) is { } existingAdapter)
        {
            existingAdapter.Enable(true);
            return;
        }

        _implementations!.Add(adapter);
        adapter.SetService(this);
        adapter.Awake();
        if (!_serviceStartCompleted)
        {
            return;
        }

        adapter.Start();
        if (adapter.IsReady())
        {
            adapter.OnServiceReady();
        }
    }

    /// <summary>Enables or disables the attribution provider when the player changes the tracking permission.</summary>
    private void AppleAppTransparencyTrackingStatusChangeListener(object? sender, AppTrackingAuthorizationStatus status)
    {
        logger.Debug("The player's tracking permission has changed to {0}", status);
        var adapter = CreateAttributionAdapter();

        // An adapter that complies with the tracking rules may run whatever the player has decided. Other adapters need their permission.
        if (adapter.IsFullyiOS14Compliant())
        {
            if (GetImplementationById(adapter.GetImplementationId()) == null)
            {
                AddActiveAttributionAdapterInstanceToImplementations(adapter);
            }
        }
        else if (status is AppTrackingAuthorizationStatus.Restricted or AppTrackingAuthorizationStatus.Denied)
        {
            GetImplementationById(_activeAttributionImplementationId!)?.Enable(false);
        }
        else if (status == AppTrackingAuthorizationStatus.Authorized)
        {
            AddActiveAttributionAdapterInstanceToImplementations(adapter);
        }
    }
}
