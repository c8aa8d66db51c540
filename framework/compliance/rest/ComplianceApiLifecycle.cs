/*
 * Signs the bodies of compliance requests and checks the signature of answers that carry player
 * data, using the same shared secret for both. OnSetBody delegates to the Sign method of the body.
 * ValidateResponse goes the other way: it rebuilds the hash from the answer's user data and
 * timestamp in CreateSignature and compares it with the received header. Nothing is remembered
 * between calls, so requests do not affect each other here.
 */
using System.Globalization;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Signs requests, and checks the signature of responses that contain data about the player.</summary>
public sealed class ComplianceApiLifecycle(string sharedSecret) : IURApiLifecycle
{
    /// <summary>
    /// CreateSignature reads these keys with the indexer, which throws on a missing key. A field
    /// added to the hash there must be added here too.
    /// </summary>
    private static readonly string[] SignedFields = ["appId", "appVersion", "language", "platform", "sdkVersion", "userId"];
    private readonly Logger _logger = Logger.Factory.Create<ComplianceApiLifecycle>();

    public void OnSetBody(URBaseRequest request, SerializableBaseObject body) => (body as ComplianceRequestDataBase)?.Sign(sharedSecret);

    public void OnSentRequest(URBaseRequest request) => _logger.Debug("OnSentRequest: " + request.Url);

    public void OnReceiveResponse(URBaseResponse response) => _logger.Debug("OnReceiveResponse: " + response.Request?.Url);

    public bool ValidateResponse(URBaseResponse response, out string? errorMessage)
    {
        errorMessage = null;
        if (response is not ComplianceResponseBase complianceResponse)
        {
            _logger.Warn(
                "ApiLifecycle instance has been sent to API Adapter but response is not the expected object: {0}", response.GetType());
            return true;
        }

        // Only responses with user data are signed.
        var userData = complianceResponse.Userdata;
        if (userData == null || userData.Count == 0)
        {
            return true;
        }

        // Only the presence of the keys is tested. A key with a null value passes and enters the
        // hash as an empty string.
        if (!Array.TrueForAll(SignedFields, userData.ContainsKey))
        {
            errorMessage = "fieldName is not in userdata.";
        }
        else if (complianceResponse.Header != CreateSignature(complianceResponse, userData))
        {
            errorMessage = "Header signature cannot validated.";
        }

        return errorMessage == null;
    }

    /// <summary>
    /// The order of the values is part of the signature and matches ComplianceRequestDataBase.Sign,
    /// with the timestamp between platform and sdkVersion.
    /// </summary>
    private string? CreateSignature(ComplianceResponseBase response, Dictionary<string, object?> userData)
    {
        return RestUtils.CreateHeaderHash(
            sharedSecret,
            GetFieldText("appId"),
            GetFieldText("appVersion"),
            GetFieldText("language"),
            GetFieldText("platform"),
            $"{response.ResponseTimestamp}",
            GetFieldText("sdkVersion"),
            GetFieldText("userId"));

        // The invariant culture keeps the text independent of the device: 1.5 stays "1.5" and does
        // not become "1,5", which would give another hash.
        string? GetFieldText(string field) => Convert.ToString(userData[field], CultureInfo.InvariantCulture);
    }
}
