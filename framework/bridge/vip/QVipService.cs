using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;

namespace Vrelworks.Framework.Services.Qdk;

public class QVipService : AbstractService, IQVipService
{
    private const string TrackingHasFailed = "Tracking QEvent has failed. Details has been logged.";

    private IQTrackService? _qTrackService;
    private IQMessagingService? _qMessagingService;

    public void Awake()
    {
    }

    public void Start()
    {
        _qTrackService = ServiceUtils.LoadDependency<IQTrackService, QTrackService>();
        _qMessagingService = ServiceUtils.LoadDependency<IQMessagingService, QMessagingService>();
    }

    public void Destroy()
    {
    }

    public void SendData(QVipProfile profile, Action? onSuccess, Action? onFail) => Send(EventOf(profile), profile).Tell(onSuccess, onFail);

    public async Task<bool> SendDataAsync(QVipProfile profile) => await Send(EventOf(profile), profile);

    public void SendVipConsentData(QVipConsent consent, Action? onSuccess, Action? onFail) => SendVipConsentDataAsync(consent).Tell(onSuccess, onFail);

    public Task<bool> SendVipConsentDataAsync(QVipConsent consent)
    {
        var answer = consent.Status == QVipConsentStatus.Accepted ? "tos_accepted" : "tos_declined";
        return Track(new QLogEncryptAssociateVipConsent(answer, consent.DialogVersion, consent.CountryCode));
    }

    public void GetEmailConsent(string email, Action<QMessagingChannelEmailConsentV2ResponseData?>? onSuccess, Action? onFail) =>
        _qMessagingService!.GetConsentV2(email, onSuccess, onFail);

    public Task<QMessagingChannelEmailConsentV2ResponseData?> GetEmailConsentAsync(string email) => _qMessagingService!.GetConsentV2Async(email);

    public void SendEmailOptOuts(bool optOut, Action? onSuccess, Action? onFail) =>
        _qMessagingService!.SendEmailOptOuts(optOut, _ => onSuccess?.Invoke(), onFail);

    public Task<bool> SendEmailOptOutsAsync(bool optOut)
    {
        var source = new TaskCompletionSource<bool>();
        SendEmailOptOuts(optOut, () => source.SetResult(true), () => source.SetResult(false));
        return source.Task;
    }

    private static QEventDemographicPlayer EventOf(QVipProfile profile) => new QEventDemographicPlayer.Builder()
        .SetName(profile.FirstName, profile.LastName)
        .SetEmail(profile.Email)
        .SetState(profile.State)
        .SetCountry(profile.Country)
        .SetSurfaceName(profile.SurfaceName)
        .Build();

    private async Task<bool> Send(QEventDemographicPlayer qEvent, QVipProfile profile)
    {
        if (!await _qTrackService!.TrackEventAsync(qEvent))
        {
            logger.Error(TrackingHasFailed);
            return false;
        }

        if (!string.IsNullOrEmpty(profile.PhoneNumber)
            && !await Track(new QLogEncryptAssociatePhoneNumber(profile.PhoneNumber, profile.Availability.ToStringValue())))
        {
            return false;
        }

        if (string.IsNullOrEmpty(profile.Email) || await _qMessagingService!.SendEmailAsync(profile.Email))
        {
            return true;
        }

        logger.Error("Messaging Save Email has failed. Details has been logged.");
        return false;
    }

    private async Task<bool> Track(QLogEncryptAssociate record)
    {
        var isTaken = await _qTrackService!.TrackLogEncryptAssociateAsync(record);
        if (!isTaken)
        {
            logger.Error(TrackingHasFailed);
        }

        return isTaken;
    }
}
