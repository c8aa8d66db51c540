/*
 * Sends the player's e-mail address, consent questions and opt-out choice through ApiService. Each
 * callback method calls Validate and then gives SendWithCredentials a lambda that makes the API
 * call with the credentials it receives, a handler that logs the response and passes the result
 * on, the caller's onFail and a prefix for the failure message. The Async methods turn their
 * callback counterparts into tasks through TaskCallbacks, so both forms share one path.
 */
namespace Vrelworks.Framework.Services.Qdk;

internal sealed class QMessagingServiceInternal : QApiServiceInternalAbstract
{
    /// <summary>
    /// The request body is built inside the lambda, so a change to channel.OptOut made before the
    /// lambda runs is still sent. An OptOut of true becomes 1, false becomes 0, and null leaves the
    /// request's value untouched.
    /// </summary>
    public void SendEmail(QMessagingChannelEmail channel, Action? onSuccess, Action? onFail)
    {
        Validate();
        SendWithCredentials<QPutMessagingChannelEmailResponse>(
            (credentials, onResponse, onError) =>
                ApiService.PutMessagingChannelEmail(
                    credentials.QAppId, credentials.Qid, channel.CreateRequest(), credentials.QJwtToken!, onResponse, onError),
            response =>
            {
                // Data may be null here without turning the outcome into a failure; the log then
                // shows blank times.
                logger.Debug($"Email sending succeed. CreatedAt: {response.Data?.CreatedAt} UpdatedAt: {response.Data?.UpdatedAt}");
                onSuccess?.Invoke();
            },
            onFail,
            "Email sending failed: ");
    }

    /// <summary>
    /// SendEmail reports success without a value, so the wrapper supplies true.
    /// </summary>
    public Task<bool> SendEmailAsync(QMessagingChannelEmail channel) =>
        TaskCallbacks.AsTask<bool>((onSuccess, onFail) => SendEmail(channel, () => onSuccess(true), onFail));

    public void GetConsentV2(string email, Action<QMessagingChannelEmailConsentV2ResponseData?>? onSuccess, Action? onFail)
    {
        Validate();
        SendWithCredentials<QPostMessagingChannelEmailConsentV2Response>(
            (credentials, onResponse, onError) =>
                ApiService.PostMessagingChannelEmailConsentV2(
                    credentials.QAppId, credentials.Qid, new(email), credentials.QJwtToken!, onResponse, onError),
            response =>
            {
                logger.Debug(
                    "Consent getting succeed. AskConsent: {0} AskDoubleConsent: {1}", response.Data?.AskConsent, response.Data?.AskDoubleConsent);
                // Data is passed on unchecked, so onSuccess can receive null although the request
                // itself succeeded.
                onSuccess?.Invoke(response.Data);
            },
            onFail,
            "Consent getting failed: ");
    }

    public Task<QMessagingChannelEmailConsentV2ResponseData?> GetConsentV2Async(string email) =>
        TaskCallbacks.AsTask<QMessagingChannelEmailConsentV2ResponseData>((onSuccess, onFail) => GetConsentV2(email, onSuccess, onFail));

    /// <summary>
    /// The app ID is used twice, as an argument of the call and inside the body beside optOut; both
    /// come from the same credentials.
    /// </summary>
    public void SendOptOuts(bool optOut, Action<QMessagingChannelEmailOptOutsResponseData?>? onSuccess, Action? onFail)
    {
        Validate();
        SendWithCredentials<QPostMessagingChannelEmailOptOutsResponse>(
            (credentials, onResponse, onError) =>
                ApiService.PostMessagingChannelEmailOptOuts(
                    credentials.QAppId,
                    credentials.Qid,
                    new(credentials.QAppId!, optOut),
                    credentials.QJwtToken!,
                    onResponse,
                    onError),
            response =>
            {
                logger.Debug("Send OptOuts succeed. Response? " + response.ToJson());
                onSuccess?.Invoke(response.Data);
            },
            onFail,
            "Send OptOuts failed: ");
    }

    public Task<QMessagingChannelEmailOptOutsResponseData?> SendOptOutsAsync(bool optOut) =>
        TaskCallbacks.AsTask<QMessagingChannelEmailOptOutsResponseData>((onSuccess, onFail) => SendOptOuts(optOut, onSuccess, onFail));
}
