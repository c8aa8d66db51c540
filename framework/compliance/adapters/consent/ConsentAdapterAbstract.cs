using Nexo;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of adapters that store a consent and send each change to the backend.</summary>
public abstract class ConsentAdapterAbstract : ApplicableAdapterAbstract, IConsentBasedAdapter
{
    private readonly ConsentKeys _storageKeys;
    private readonly ChoiceSynchronizer<ConsentStatus> _synchronizer;

    private protected ConsentAdapterAbstract(ConsentKeys keys, string failureMessage = "Cannot sent request with following error: ")
        : base(keys.Applicable, keys.WasApplicable)
    {
        _storageKeys = keys;
        _synchronizer = new ChoiceSynchronizer<ConsentStatus>(
            logger,
            getChoice: () => Consent,
            sendChoice: (consent, onSuccess, onFail) =>
            {
                logger.Debug(consent == ConsentStatus.Accept
                    ? "Consent is accepted. Sending Accept request."
                    : "Consent is denied. Sending Deny request.");
                Send(consent, onSuccess, onFail);
            },
            markSynchronized: () =>
            {
                logger.Debug(Consent == ConsentStatus.Accept ? "Accept request has been completed." : "Deny request has been completed.");
                MarkSynchronizationPending(isPending: false);
            },
            sharedRequestMessage: "Invoked onComplete callback within the adapter based duplicate request send protection.",
            failureMessage);
    }

    public event EventHandler<ConsentChangedEventArgs>? OnConsentChanged;

    public ConsentStatus Consent
    {
        get
        {
            var storedValue = Services.Persistency.GetInt(_storageKeys.Status, 0);
            if (!storedValue.TryToConsentStatus(out var status))
            {
                LogInvalidStoredValue(storedValue);
            }

            return status;
        }
    }

    private bool IsSynchronized => Services.Persistency.GetBool(_storageKeys.Synced, false);

    public override bool ShouldSynchronize() => IsResolved && Services.Persistency.GetBool(_storageKeys.Changed, false) && !IsSynchronized;

    public override void Synchronize(Action<bool>? onComplete)
    {
        if (IsSynchronized)
        {
            logger.Debug("Synchronization has already done.");
            onComplete?.Invoke(true);
            return;
        }

        if (!PlatformLayer.IsInternetReachable())
        {
            logger.Debug("Internet is not reachable. Cannot synchronize.");
            onComplete?.Invoke(false);
            return;
        }

        if (Consent == ConsentStatus.NoResponse)
        {
            logger.Error("Cannot synchronize because Consent Status is {0}. This should not be happening!", Consent);
            onComplete?.Invoke(false);
            return;
        }

        _synchronizer.Send(onComplete);
    }

    /// <summary>
    /// Marks the consent as unsent if the player has changed it, so that it is sent again. The default consent is never sent.
    /// </summary>
    public override void MarkAsResynchronize()
    {
        if (Services.Persistency.HasKey(_storageKeys.Changed))
        {
            MarkSynchronizationPending(isPending: true);
        }
    }

    /// <summary>Sends a consent to the backend, then calls one of the two callbacks.</summary>
    protected abstract void Send(ConsentStatus consent, Action<ComplianceResponseBase> onSuccess, Action<URApiError> onFail);

    /// <summary>Stores a new consent, then raises <see cref="OnConsentChanged"/>.</summary>
    protected void SaveConsent(ConsentStatus consent, ConsentDetail detail)
    {
        Services.Persistency.SetInt(_storageKeys.Status, consent.ToInt(), flush: false);
        MarkSynchronizationPending(isPending: true);
        SafeInvoker.Raise(OnConsentChanged, this, new ConsentChangedEventArgs(consent, detail));
    }

    protected void LogInvalidStoredValue(int storedValue) => logger.Error(
        "Cannot handle the Consent Database value for '{0}' Compliance Adapter. Returning default. Database Value: {1}",
        GetType().Name,
        storedValue);

    /// <param name="isPending">Whether the consent still has to be sent to the backend.</param>
    protected void MarkSynchronizationPending(bool isPending)
    {
        Services.Persistency.SetBool(_storageKeys.Changed, isPending, flush: false);
        Services.Persistency.SetBool(_storageKeys.Synced, !isPending, flush: true);
    }
}

/// <summary>
/// The persistence keys for one consent. They store the player's decision, whether the backend has received it, and whether the consent is
/// required now and was required at the previous start.
/// </summary>
internal sealed record ConsentKeys(string Status, string Changed, string Synced, string Applicable, string WasApplicable);
