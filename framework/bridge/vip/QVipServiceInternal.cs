/*
 * Registers a player through a chain of up to three requests: the demographic event, the phone
 * number and the e-mail address. Each one starts in the success callback of the one before, and
 * the first failure ends the chain with onFail, without taking back what was already sent. Phone
 * numbers and consents share Track, which adds the failure logging. The setters and then
 * Initialize must run before anything is sent, because the sending methods rely on the fields
 * being set.
 */
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Sends the player's VIP profile and consents through the tracking and e-mail services.</summary>
internal sealed class QVipServiceInternal
{
    private readonly Logger _logger = Logger.Factory.Create<QVipServiceInternal>();
    private IAnalyticsService? _analyticsService;
    private IQTrackService? _qTrackService;
    private IQMessagingService? _qMessagingService;
    private IQApiService? _qApiService;

    public void SetAnalyticsService(IAnalyticsService? analyticsService) => _analyticsService = analyticsService;

    public void SetQTrackService(IQTrackService qTrackService) => _qTrackService = qTrackService;

    public void SetQMessagingService(IQMessagingService qMessagingService) => _qMessagingService = qMessagingService;

    public void SetQApiService(IQApiService qApiService) => _qApiService = qApiService;

    /// <summary>
    /// Only checks the services, so it belongs after the four setters.
    /// </summary>
    public void Initialize() => Validate();

    /// <summary>Throws if a required service is missing.</summary>
    public void Validate()
    {
        ServiceUtils.CheckPreloadedDependency(_analyticsService);
        ServiceUtils.CheckPreloadedDependency(_qTrackService);
        ServiceUtils.CheckPreloadedDependency(_qMessagingService);
        ServiceUtils.CheckPreloadedDependency(_qApiService);
    }

    public void SendData(QVipProfile profile, Action? onSuccess, Action? onFail)
    {
        // Build validates the event and throws before any request is sent. In that case neither
        // callback is called.
        var qEvent = new QEventDemographicPlayer.Builder()
            .SetName(profile.FirstName, profile.LastName)
            .SetEmail(profile.Email)
            .SetState(profile.State)
            .SetCountry(profile.Country)
            .SetSurfaceName(profile.SurfaceName)
            .Build();

        // Each request starts the next one after it has succeeded.
        _qTrackService!.TrackEvent(qEvent, SendPhoneNumber, () => HandleTrackingFailure(onFail));

        // The phone number is optional. With only an e-mail address, the chain is event, then
        // e-mail; with only a phone number, it is event, then phone number, and SendEmail just
        // reports success.
        void SendPhoneNumber()
        {
            if (string.IsNullOrEmpty(profile.PhoneNumber))
            {
                SendEmail();
            }
            else
            {
                // The plain onFail is enough here, because Track adds the logging itself; wrapping
                // it again would log one failure twice.
                Track(new QLogEncryptAssociatePhoneNumber(profile.PhoneNumber, profile.Availability.ToStringValue()), SendEmail, onFail);
            }
        }

        void SendEmail()
        {
            // Without an address there is nothing left to send, so the chain ends here as a
            // success.
            if (string.IsNullOrEmpty(profile.Email))
            {
                onSuccess?.Invoke();
                return;
            }

            _qMessagingService!.SendEmail(profile.Email, onSuccess, () =>
            {
                _logger.Error("Messaging Save Email has failed. Details has been logged.");
                onFail?.Invoke();
            });
        }
    }

    /// <summary>
    /// For example, an accepted consent with dialog version 3 and country "DE" becomes Kingdom
    /// "tos_accepted", Clazz "dialogue_v3" and Genus "DE".
    /// </summary>
    public void SendVipConsentData(QVipConsent consent, Action? onSuccess, Action? onFail) => Track(
        new QLogEncryptAssociateVipConsent(consent.Status?.ToConsentStringValue(), consent.DialogVersion, consent.CountryCode),
        onSuccess,
        onFail);

    public void GetEmailConsent(string email, Action<QMessagingChannelEmailConsentV2ResponseData?>? onSuccess, Action? onFail) =>
        _qMessagingService!.GetConsentV2(email, onSuccess, onFail);

    /// <summary>
    /// The argument of the success callback is dropped, because callers learn only whether the
    /// request succeeded.
    /// </summary>
    public void SendEmailOptOuts(bool optOut, Action? onSuccess, Action? onFail) =>
        _qMessagingService!.SendEmailOptOuts(optOut, _ => onSuccess?.Invoke(), onFail);

    /// <summary>
    /// The wrapper is passed even if onFail is null, so that a failure is logged either way.
    /// </summary>
    private void Track(QLogEncryptAssociate record, Action? onSuccess, Action? onFail) =>
        _qTrackService!.TrackLogEncryptAssociate(record, onSuccess, () => HandleTrackingFailure(onFail));

    private void HandleTrackingFailure(Action? onFail)
    {
        _logger.Error("Tracking QEvent has failed. Details has been logged.");
        onFail?.Invoke();
    }
}
