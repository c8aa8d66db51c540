using System.Security.Cryptography;
using System.Text;
using Nexo;
using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Logging;
using static Vrelworks.Framework.Services.QuenzaPallix.QuenzaPallixAdapterConsts;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.QuenzaPallix;

/// <summary>
/// Requests experiment variants without the publisher's SDK. Each request is authenticated with a signed token that contains the player's
/// ID.
/// </summary>
public class QuenzaPallixAdapter(string appId, string clientId, string? environmentOverride, float timeout) : IQuenzaPallixAdapter
{
    private const string OperationName = "get-assignments";
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromHours(24);

    private readonly Logger _logger = Logger.Factory.Create<QuenzaPallixAdapter>();
    private readonly NexoWebRequestHttpAdapter _httpAdapter = new(new CoroutineController(), timeout);
    private readonly string _environmentName = QuenzaPallixUtils.SelectEnvironment(environmentOverride);

    public string GetCurrentEnvironment() => _environmentName;

    /// <param name="id">The caller's ID of this request, which is passed to the handler.</param>
    public void GetAssignments(
        string id,
        string qid,
        PallixGetAssignmentsRequest request,
        InternalPallixGetAssignmentsSuccessHandler successHandler,
        InternalPallixGetAssignmentsErrorHandler errorHandler)
    {
        request.appId = appId;
        request.clientId = clientId;
        request.environment = _environmentName;
        request.playerId = qid;
        request.qid = qid;
        var body = request.ToJson();
        _logger.Info(RestUtils.CreateCallLogString(nameof(QuenzaPallixAdapter), "POST", OperationName, Api.Url, body, Api.SdkVersion));
        _httpAdapter.Post(Api.Url, body, response => HandleResponse(id, response, successHandler, errorHandler), headers: CreateHeaders(qid));
    }

    private static PallixErrorResponse ReadError(ResponseData response)
    {
        if (string.IsNullOrEmpty(response.ErrorMessage))
        {
            return PallixErrorResponse.Create(RejectReason.Unknown);
        }

        try
        {
            return RecordJson.Read<PallixErrorResponse>(response.ErrorMessage) ?? PallixErrorResponse.Create(response.Body);
        }
        catch (JsonFormatException)
        {
            return PallixErrorResponse.Create(response.Body);
        }
    }

    private void HandleResponse(
        string id,
        ResponseData response,
        InternalPallixGetAssignmentsSuccessHandler successHandler,
        InternalPallixGetAssignmentsErrorHandler errorHandler)
    {
        _logger.Info(RestUtils.CreateResponseLogString(
            nameof(QuenzaPallixAdapter), OperationName, Api.Url, response.Body, response.ErrorType, response.ErrorMessage));
        if (response.ErrorType != HttpError.None)
        {
            errorHandler(id, ReadError(response), response.ErrorMessage);
            return;
        }

        var assignments = ReadAssignments(response.Body);
        if (assignments == null)
        {
            errorHandler(id, PallixErrorResponse.Create(RejectReason.InvalidJson), response.ErrorMessage);
            return;
        }

        successHandler(id, assignments, response.Body);
    }

    private PallixGetAssignmentsResponse? ReadAssignments(string? body)
    {
        try
        {
            return string.IsNullOrEmpty(body) ? null : RecordJson.Read<PallixGetAssignmentsResponse>(body);
        }
        catch (JsonFormatException e)
        {
            _logger.Error("Json deserialization has been failed with an exception: " + e.Message);
            return null;
        }
    }

    private Dictionary<string, string> CreateHeaders(string qid) => new()
    {
        ["Authorization"] = "token " + CreateToken(qid),
        ["app-id"] = appId,
        ["auth-type"] = "user",
        ["content-type"] = "application/json",
    };

    private string CreateToken(string qid)
    {
        // The expiry time is in the device's local time, because this is what the publisher expects.
        var expiry = (long)(Clock.Now + TokenLifetime - DateTime.UnixEpoch).TotalSeconds;
        var tokenText = $"vrel|{qid}|{appId}|{expiry}";
        var settings = Settings.GetInstance();
        var sharedSecret = settings.GetData(Context.SigningName, Context.KeySharedSecret);
        var seed = settings.GetData(Context.SigningName, Context.KeySeed);
        var signingKey = Encoding.UTF8.GetBytes($"{sharedSecret}|{seed}");
        var signature = Convert.ToHexStringLower(HMACSHA256.HashData(signingKey, Encoding.UTF8.GetBytes(tokenText)));
        return Convert.ToBase64String(Encoding.UTF8.GetBytes($"{signature}|{tokenText}"));
    }
}
