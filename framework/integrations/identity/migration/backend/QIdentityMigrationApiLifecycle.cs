using System.Globalization;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Signs requests, and rejects responses without a valid signature for their own request.</summary>
public class QIdentityMigrationApiLifecycle(string sharedSecret) : IURApiLifecycle
{
    private const string TimestampKey = "requestTimestamp";

    public void OnSetBody(URBaseRequest request, SerializableBaseObject body)
    {
        if (body is not QIdentityMigrationRequestDataBase data)
        {
            return;
        }

        var timestamp = data.RequestTimestamp.ToString(CultureInfo.InvariantCulture);
        data.Header = RestUtils.CreateHeaderHash(
            sharedSecret, timestamp, data.AppId, data.AppVersion, data.UserId, data.Platform, data.SdkVersion);
        request.Meta[TimestampKey] = timestamp;
    }

    public void OnSentRequest(URBaseRequest request)
    {
    }

    public void OnReceiveResponse(URBaseResponse response)
    {
    }

    public bool ValidateResponse(URBaseResponse response, out string? errorMessage)
    {
        if (response is not QIdentityMigrationResponseBase signedResponse || HasValidSignature(signedResponse))
        {
            errorMessage = null;
            return true;
        }

        errorMessage = "Response header cannot be validated.";
        return false;
    }

    private bool HasValidSignature(QIdentityMigrationResponseBase response)
    {
        if (string.IsNullOrEmpty(response.Header))
        {
            return false;
        }

        return response.Request?.Meta.GetValueOrDefault(TimestampKey) is string timestamp
            && response.Header == RestUtils.CreateHeaderHash(sharedSecret, timestamp);
    }
}
