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

/// <summary>Requests assignments without the publisher's SDK. Each request is authenticated with a signed token that contains the player's ID.</summary>
public class QuenzaPallixAdapter(string appId, string clientId, string? environmentOverride, float timeout) : IQuenzaPallixAdapter
{
    private const string OperationName = "get-assignments";
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromHours(24);

    private readonly Logger _logger = Logger.Factory.Create<QuenzaPallixAdapter>();
    private readonly NexoWebRequestHttpAdapter _httpAdapter = new(new CoroutineController(), timeout);
    private readonly string _environmentName = QuenzaPallixUtils.SelectEnvironment(environmentOverride);

    public string GetCurrentEnvironment() => _environmentName;

    public void GetAssignments(
        string id,
        string qid,
        PallixGetAssignmentsRequest request,
        InternalPallixGetAssignmentsSuccessHandler successHandler,
        InternalPallixGetAssignmentsErrorHandler errorHandler)
    {
        (request.appId, request.clientId, request.environment, request.playerId, request.qid) = (appId, clientId, _environmentName, qid, qid);
        var body = request.ToJson();
        _logger.Info(RestUtils.CreateCallLogString(nameof(QuenzaPallixAdapter), "POST", OperationName, Api.Url, body, Api.SdkVersion));
        _httpAdapter.Post(Api.Url, body, answer => HandleResponse(id, answer, successHandler, errorHandler), headers: CreateHeaders(qid));
    }

    private static PallixErrorResponse ReadError(ResponseData answer)
    {
        if (string.IsNullOrEmpty(answer.ErrorMessage))
        {
            return PallixErrorResponse.Create(RejectReason.Unknown);
        }

        try
        {
            return RecordJson.Read<PallixErrorResponse>(answer.ErrorMessage) ?? PallixErrorResponse.Create(answer.Body);
        }
        catch (JsonFormatException)
        {
            return PallixErrorResponse.Create(answer.Body);
        }
    }

    private void HandleResponse(
        string id, ResponseData answer, InternalPallixGetAssignmentsSuccessHandler successHandler, InternalPallixGetAssignmentsErrorHandler errorHandler)
    {
        _logger.Info(RestUtils.CreateResponseLogString(
            nameof(QuenzaPallixAdapter), OperationName, Api.Url, answer.Body, answer.ErrorType, answer.ErrorMessage));
        if (answer.ErrorType != HttpError.None)
        {
            errorHandler(id, ReadError(answer), answer.ErrorMessage);
        }
        else if (ReadAssignments(answer.Body) is { } response)
        {
            successHandler(id, response, answer.Body);
        }
        else
        {
            errorHandler(id, PallixErrorResponse.Create(RejectReason.InvalidJson), answer.ErrorMessage);
        }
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
        // The publisher reads the device's own clock, whatever its time zone.
        var expiry = (long)(Clock.Now + TokenLifetime - DateTime.UnixEpoch).TotalSeconds;
        var data = $"vrel|{qid}|{appId}|{expiry}";
        var settings = Settings.GetInstance();
        var secret = $"{settings.GetData(Context.SigningName, Context.KeySharedSecret)}|{settings.GetData(Context.SigningName, Context.KeySeed)}";
        var signature = Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(data)));
        return Convert.ToBase64String(Encoding.UTF8.GetBytes($"{signature}|{data}"));
    }
}
