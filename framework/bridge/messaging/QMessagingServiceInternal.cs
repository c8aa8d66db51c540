namespace Vrelworks.Framework.Services.Qdk;

internal sealed class QMessagingServiceInternal : QApiServiceInternalAbstract
{
    public void SendEmail(QMessagingChannelEmail channel, Action? onSuccess, Action? onFail)
    {
        Validate();
        Request<QPutMessagingChannelEmailResponse>(
            (needs, onAnswer, onError) =>
                ApiService.PutMessagingChannelEmail(needs.QAppId, needs.Qid, channel.CreateRequest(), needs.QJwtToken!, onAnswer, onError),
            answer =>
            {
                logger.Debug($"Email sending succeed. CreatedAt: {answer.Data?.CreatedAt} UpdatedAt: {answer.Data?.UpdatedAt}");
                onSuccess?.Invoke();
            },
            onFail,
            "Email sending failed: ");
    }

    public Task<bool> SendEmailAsync(QMessagingChannelEmail channel) =>
        TaskCallbacks.AsTask<bool>((end, onFail) => SendEmail(channel, () => end(true), onFail));

    public void GetConsentV2(string email, Action<QMessagingChannelEmailConsentV2ResponseData?>? onSuccess, Action? onFail)
    {
        Validate();
        Request<QPostMessagingChannelEmailConsentV2Response>(
            (needs, onAnswer, onError) =>
                ApiService.PostMessagingChannelEmailConsentV2(needs.QAppId, needs.Qid, new(email), needs.QJwtToken!, onAnswer, onError),
            answer =>
            {
                logger.Debug("Consent getting succeed. AskConsent: {0} AskDoubleConsent: {1}", answer.Data?.AskConsent, answer.Data?.AskDoubleConsent);
                onSuccess?.Invoke(answer.Data);
            },
            onFail,
            "Consent getting failed: ");
    }

    public Task<QMessagingChannelEmailConsentV2ResponseData?> GetConsentV2Async(string email) =>
        TaskCallbacks.AsTask<QMessagingChannelEmailConsentV2ResponseData>((end, onFail) => GetConsentV2(email, end, onFail));

    public void SendOptOuts(bool optOut, Action<QMessagingChannelEmailOptOutsResponseData?>? onSuccess, Action? onFail)
    {
        Validate();
        Request<QPostMessagingChannelEmailOptOutsResponse>(
            (needs, onAnswer, onError) =>
                ApiService.PostMessagingChannelEmailOptOuts(needs.QAppId, needs.Qid, new(needs.QAppId!, optOut), needs.QJwtToken!, onAnswer, onError),
            answer =>
            {
                logger.Debug("Send OptOuts succeed. Response? " + answer.ToJson());
                onSuccess?.Invoke(answer.Data);
            },
            onFail,
            "Send OptOuts failed: ");
    }

    public Task<QMessagingChannelEmailOptOutsResponseData?> SendOptOutsAsync(bool optOut) =>
        TaskCallbacks.AsTask<QMessagingChannelEmailOptOutsResponseData>((end, onFail) => SendOptOuts(optOut, end, onFail));
}
