using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The base of adapters that keep a consent and tell the backend of each change.</summary>
public abstract class ConsentAdapterAbstract : ApplicableAdapterAbstract, IConsentBasedAdapter
{
    private readonly ConsentKeys _keys;
    private readonly AnswerReport<ConsentStatus> _report;

    private protected ConsentAdapterAbstract(ConsentKeys keys, string failed = "Cannot sent request with following error: ")
        : base(keys.Applicable, keys.WasApplicable)
    {
        _keys = keys;
        _report = new AnswerReport<ConsentStatus>(
            logger,
            () => Consent,
            (consent, onSuccess, onFail) =>
            {
                logger.Debug(consent == ConsentStatus.Accept
                    ? "Consent is accepted. Sending Accept request."
                    : "Consent is denied. Sending Deny request.");
                Send(consent, onSuccess, onFail);
            },
            () =>
            {
                logger.Debug(Consent == ConsentStatus.Accept ? "Accept request has been completed." : "Deny request has been completed.");
                Mark(isChanged: false);
            },
            "Invoked onComplete callback within the adapter based duplicate request send protection.",
            failed);
    }

    public event EventHandler<ConsentChangedEventArgs>? OnConsentChanged;

    public ConsentStatus Consent
    {
        get
        {
            var stored = ServiceProvider.Persistency.GetInt(_keys.Status, 0);
            if (!stored.TryToConsentStatus(out var status))
            {
                WarnOfStored(stored);
            }

            return status;
        }
    }

    private bool IsSynchronized => ServiceProvider.Persistency.GetBool(_keys.Synced, false);

    public override bool ShouldSynchronize() => IsResolved && ServiceProvider.Persistency.GetBool(_keys.Changed, false) && !IsSynchronized;

    public override void Synchronize(Action<bool>? onComplete)
    {
        if (IsSynchronized)
        {
            logger.Debug("Synchronization has already done.");
            onComplete?.Invoke(true);
        }
        else if (!PlatformLayer.IsInternetReachable())
        {
            logger.Debug("Internet is not reachable. Cannot synchronize.");
            onComplete?.Invoke(false);
        }
        else if (Consent == ConsentStatus.NoResponse)
        {
            logger.Error("Cannot synchronize because Consent Status is {0}. This should not be happening!", Consent);
            onComplete?.Invoke(false);
        }
        else
        {
            _report.Send(onComplete);
        }
    }

    /// <summary>Only for what the player has said; what holds by default was never told.</summary>
    public override void MarkAsResynchronize()
    {
        if (ServiceProvider.Persistency.HasKey(_keys.Changed))
        {
            Mark(isChanged: true);
        }
    }

    /// <summary>Sends an answer to the backend, and calls one of both.</summary>
    protected abstract void Send(ConsentStatus consent, Action<ComplianceResponseBase> onSuccess, Action<URApiError> onFail);

    /// <summary>Keeps a new answer before anybody hears of it.</summary>
    protected void Change(ConsentStatus consent, ConsentDetail detail)
    {
        ServiceProvider.Persistency.SetInt(_keys.Status, consent.ToInt(), false);
        Mark(isChanged: true);
        OnConsentChanged?.Invoke(this, new ConsentChangedEventArgs(consent, detail));
    }

    protected void WarnOfStored(int value) => logger.Error(
        "Cannot handle the Consent Database value for '{0}' Compliance Adapter. Returning default. Database Value: {1}", GetType().Name, value);

    /// <param name="isChanged">Whether the backend has to be told.</param>
    protected void Mark(bool isChanged)
    {
        ServiceProvider.Persistency.SetBool(_keys.Changed, isChanged, false);
        ServiceProvider.Persistency.SetBool(_keys.Synced, !isChanged, true);
    }
}

/// <summary>Under which keys an adapter keeps a consent, whether the backend knows it, and whether it is asked for.</summary>
internal sealed record ConsentKeys(string Status, string Changed, string Synced, string Applicable, string WasApplicable);
