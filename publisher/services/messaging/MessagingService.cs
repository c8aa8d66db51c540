using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using JsonResult = Quenza.Qdk.Services.Common.ServiceClientResult<System.Collections.Generic.Dictionary<string, object?>>;
using JsonObject = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>Sends requests to the publisher's messaging service through the service client.</summary>
/// <remarks>Each operation checks its arguments, sends one request and reads the response.</remarks>
public partial class MessagingService : MessagingServiceBase
{
    public const string PushNotificationChannel = "pn";
    public const string EmailChannel = "email";
    public const string AppToUserChannel = "a2u";

    // These values are the same in the error enums of all operations.
    private const int Unknown = -1;
    private const int PreconditionFailure = -2;
    private const int InternalError = -3;

    private readonly ServiceClientBase? _serviceClient;
    private readonly ServicesSettings? _settings;

    /// <summary>Creates the service. If the client is null, logs an error, and every operation fails.</summary>
    public MessagingService(ServiceClientBase? serviceClient, DeviceInfoBase? deviceInfo)
    {
        DeviceInfoBase = deviceInfo;
        if (Preconditions.NotNull(serviceClient, "serviceClient"))
        {
            _serviceClient = serviceClient;
            _settings = serviceClient!.Settings;
        }
    }

    public DeviceInfoBase? DeviceInfoBase { get; }

    private string AppId => _settings?.QuenzaAppId ?? "";

    private Qid? SessionQid => _serviceClient?.Session?.Qid;

    private Pid? SessionPid => _serviceClient?.Session?.PlayerId;

    private static TError ToError<TError>(int value)
        where TError : struct, Enum => (TError)Enum.ToObject(typeof(TError), value);

    /// <summary>Combines several checks. The result contains all failures, in the same order as the checks.</summary>
    private static PreconditionsResult CombineChecks(params ReadOnlySpan<PreconditionsResult> checks)
    {
        var combinedChecks = default(MultiPreconditions);
        foreach (var check in checks)
        {
            combinedChecks.CheckForFailure(check);
        }

        return combinedChecks.AsPreconditionsResult();
    }

    private static Task<Result<TError>> CreatePreconditionError<TError>(string? message)
        where TError : struct, Enum => Task.FromResult(Result<TError>.Error(ToError<TError>(PreconditionFailure), message));

    private static Task<Result<TValue, TError>> CreatePreconditionError<TValue, TError>(string? message)
        where TError : struct, Enum => Task.FromResult(Result<TValue, TError>.Error(ToError<TError>(PreconditionFailure), message));

    /// <summary>Checks that there is a player whose data the operation can use. Authentication is checked separately.</summary>
    private PreconditionsResult CheckHasPlayer() =>
        Preconditions.True(SessionQid != null || _serviceClient?.HasInternalAuth != true, "The client has a session.");

    private PreconditionsResult CheckAuthentication() => ServicesPreconditions.HasUserOrInternalAuth(_serviceClient);

    private PreconditionsResult CheckAuthentication(Qid? id) => ServicesPreconditions.HasUserOrInternalAuth(_serviceClient, id);

    private PreconditionsResult CheckAuthentication(Pid? id) => ServicesPreconditions.HasUserOrInternalAuth(_serviceClient, id);

    private Task<JsonResult> Send(WebMethod method, string path, JsonObject? body = null)
    {
        var uri = $"messaging/v1/app/{AppId}/{path}";
        var request = body == null ? _serviceClient!.RequestJson(uri, method) : _serviceClient!.RequestJson(uri, method, body);
        return request.CallbackDisposeRequestOnSuccess();
    }

    private async Task<Result<TError>> SendCommand<TError>(WebMethod method, string path, JsonObject? body = null)
        where TError : struct, Enum
    {
        var response = Send(method, path, body);
        return await ServiceUtils
            .CheckIfResponseSuccessful(response, ToError<TError>(Unknown), ToError<TError>(InternalError))
            .ConfigureAwait(true);
    }

    /// <summary>Sends a request and reads its response. A response that cannot be read causes an internal error.</summary>
    private Task<Result<TValue, TError>> RequestData<TValue, TError>(
        WebMethod method, string path, Func<JsonObject, TValue> readResponse, JsonObject? body = null)
        where TError : struct, Enum =>
        ServiceUtils.ExtractResponse(
            Send(method, path, body), ToError<TError>(InternalError), ToError<TError>(InternalError), readResponse);
}
