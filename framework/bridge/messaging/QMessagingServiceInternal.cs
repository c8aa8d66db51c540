using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Each request answers null when it fails.</summary>
internal sealed class QMessagingServiceInternal(IQidService qidService, IQH4ProxyService proxyService, QApiService apiService, Settings context)
    : QApiServiceInternalAbstract(qidService, proxyService, context)
{
    public async Task<QPutMessagingChannelEmailResponse?> SendEmail(QMessagingChannelEmail channel)
    {
        var answer = await Request(
            needs => apiService.PutMessagingChannelEmailAsync(needs.QAppId, needs.Qid, channel.CreateRequest(), needs.QJwtToken!), "Email sending failed: ");
        if (answer != null)
        {
            logger.Debug($"Email sending succeed. CreatedAt: {answer.Data?.CreatedAt} UpdatedAt: {answer.Data?.UpdatedAt}");
        }

        return answer;
    }

    public async Task<QPostMessagingChannelEmailConsentV2Response?> GetConsentV2(string email)
    {
        var answer = await Request(
            needs => apiService.PostMessagingChannelEmailConsentV2Async(needs.QAppId, needs.Qid, new(email), needs.QJwtToken!), "Consent getting failed: ");
        if (answer != null)
        {
            logger.Debug("Consent getting succeed. AskConsent: {0} AskDoubleConsent: {1}", answer.Data?.AskConsent, answer.Data?.AskDoubleConsent);
        }

        return answer;
    }

    public async Task<QPostMessagingChannelEmailOptOutsResponse?> SendOptOuts(bool optOut)
    {
        var answer = await Request(
            needs => apiService.PostMessagingChannelEmailOptOutsAsync(needs.QAppId, needs.Qid, new(needs.QAppId!, optOut), needs.QJwtToken!),
            "Send OptOuts failed: ");
        if (answer != null)
        {
            logger.Debug("Send OptOuts succeed. Response? " + answer.ToJson());
        }

        return answer;
    }
}
