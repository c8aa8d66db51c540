/*
 * A reply can arrive intact and still carry a rejection in its status_code field. Validate turns
 * such a rejection into a validation failure, so that callers need not inspect the envelope
 * themselves. Each concrete response only chooses the type of Data.
 */
using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class of responses that contain the result in an envelope, or the reason why the request was rejected.</summary>
public abstract class QApiInternalBaseResponse<TData> : URBaseResponse
    where TData : class
{
    private const int RejectedStatusCode = 1;

    [JsonProperty("status_code")]
    public int QStatusCode { get; protected set; }

    [JsonProperty("error_data")]
    public QApiErrorDetails? ErrorData { get; protected set; }

    [JsonProperty("data")]
    public TData? Data { get; protected set; }

    public override bool Validate(out string? errorMessage)
    {
        // The base check runs first, and if it fails, its message is kept and the status is not
        // examined. Only status 1 counts as a rejection: with 1 and no error_data, the log says
        // "Details: N/A" and the result is false, while 0, which is also the value if the field is
        // absent, passes.
        if (base.Validate(out errorMessage) && QStatusCode == RejectedStatusCode)
        {
            errorMessage = "Response validation failed because Server rejected the request.";
            Logger.Factory.Create(GetType()).Error($"{errorMessage} Details: {ErrorData?.ToString() ?? "N/A"}");
        }

        return errorMessage == null;
    }
}

/// <summary>The reason why a server rejected a request.</summary>
public class QApiErrorDetails : SerializableBaseObject
{
    [JsonProperty("code")]
    public int Code { get; set; }

    [JsonProperty("category")]
    public string? Category { get; set; }

    [JsonProperty("msg")]
    public string? Message { get; set; }

    public override string ToString() => $"{nameof(QApiErrorDetails)}(Code={Code}, Category={Category}, Message={Message})";
}

public class QPutMessagingChannelEmailResponse : QApiInternalBaseResponse<QMessagingChannelEmailResponseData>;

public class QPostMessagingChannelEmailConsentV2Response : QApiInternalBaseResponse<QMessagingChannelEmailConsentV2ResponseData>;

public class QPostMessagingChannelEmailOptOutsResponse : QApiInternalBaseResponse<QMessagingChannelEmailOptOutsResponseData>;
