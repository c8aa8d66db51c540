using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>Sends requests to the publisher's identity service.</summary>
/// <remarks>Each operation specifies its preconditions, its path, its request body and how to read its response.</remarks>
public partial class IdentityService : IdentityServiceBase
{
    public static readonly IReadOnlyDictionary<ServiceEnvironment, string> IdentityServiceEndpointPaths =
        new Dictionary<ServiceEnvironment, string>
        {
            [ServiceEnvironment.Production] = "qis",
            [ServiceEnvironment.Staging] = "qis-staging",
            [ServiceEnvironment.Staging2] = "qis-staging-2",
            [ServiceEnvironment.Staging3] = "qis-staging-3",
        }.AsReadOnly();

    private const string LogFormat = "Service Call Url : {0}, Method : {1}, Payload : {2}";

    // Operations that were added later are logged without the space after "Payload".
    private const string NewerLogFormat = "Service Call Url : {0}, Method : {1}, Payload: {2}";

    private readonly ServiceClientBase? _serviceClient;
    private readonly string? _baseEndpointPath;

    /// <summary>Creates the service. If the client is null, every operation fails.</summary>
    public IdentityService(ServiceClientBase? serviceClient, ServiceEnvironment serviceEnvironment)
    {
        if (Preconditions.NotNull(serviceClient, "serviceClient"))
        {
            _serviceClient = serviceClient;
            _baseEndpointPath = IdentityServiceEndpointPaths[serviceEnvironment];
        }
    }

    /// <summary>Specifies how a request is authenticated.</summary>
    public enum SessionType
    {
        User = 0,

        /// <summary>The request is sent without authentication.</summary>
        Public = 1,
    }

    private string? AppId => _serviceClient?.Settings?.QuenzaAppId;

    /// <summary>
    /// Returns a function that reads an object. The function throws an exception if the response does not contain the object.
    /// </summary>
    private static Func<JsonReader?, T> RequireObject<T>(Func<JsonReader?, T?> parse)
        where T : class =>
        reader => parse(reader) ?? throw new InvalidDataException($"The response contains no {typeof(T).Name}.");

    private string GetAppPath(string path) => $"{_baseEndpointPath}/v2/app/{AppId}/{path}";

    /// <inheritdoc cref="CheckPreconditions(Func{ServiceClientBase, PreconditionsResult}, ReadOnlySpan{ValueTuple{object, string}})"/>
    private PreconditionsResult CheckPreconditions(params ReadOnlySpan<(object? Value, string Name)> requirements) =>
        CheckPreconditions(checkAuthentication: null, requirements);

    /// <summary>Checks all preconditions of an operation, so that its result can report all failures at once.</summary>
    /// <param name="requirements">Objects that must not be null, and conditions that must be true.</param>
    private PreconditionsResult CheckPreconditions(
        Func<ServiceClientBase?, PreconditionsResult>? checkAuthentication, params ReadOnlySpan<(object? Value, string Name)> requirements)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(_serviceClient, "serviceClient");
        if (checkAuthentication != null)
        {
            checks.CheckForFailure(checkAuthentication(_serviceClient));
        }

        foreach (var (value, name) in requirements)
        {
            if (value is bool condition)
            {
                checks.True(condition, name);
            }
            else
            {
                checks.NotNull(value, name);
            }
        }

        return checks.AsPreconditionsResult();
    }

    /// <summary>Checks the preconditions, sends a request and reads its response.</summary>
    /// <param name="session">The session to use instead of the client's session.</param>
    /// <param name="disposesRequest">Whether to dispose the web request after success.</param>
    private Task<Result<T, IdentityServiceError>> SendRequest<T>(
        PreconditionsResult checks,
        WebMethod method,
        string path,
        SessionType sessionType,
        Func<JsonFragment> createBody,
        Func<JsonReader?, T> parseData,
        ServiceSession? session = null,
        bool disposesRequest = false,
        string logFormat = LogFormat)
    {
        if (!checks)
        {
            return Task.FromResult(IdentityServiceUtils.Fail<T>(IdentityServiceErrorCategory.PreconditionFailure, checks.ErrorMessage));
        }

        var response = Send(method, path, sessionType, createBody, session, logFormat);
        if (disposesRequest)
        {
            response = response.CallbackDisposeRequestOnSuccess();
        }

        return IdentityServiceUtils.ParseIdentityServiceResponse(response, parseData);
    }

    /// <summary>Checks the preconditions and sends a request whose response contains no data.</summary>
    private Task<Result<IdentityServiceError>> SendRequest(
        PreconditionsResult checks, WebMethod method, string path, SessionType sessionType, Func<JsonFragment> createBody)
    {
        if (!checks)
        {
            return Task.FromResult<Result<IdentityServiceError>>(
                IdentityServiceUtils.Fail<Unit>(IdentityServiceErrorCategory.PreconditionFailure, checks.ErrorMessage));
        }

        var response = Send(method, path, sessionType, createBody, session: null, LogFormat);
        return IdentityServiceUtils.ParseIdentityServiceResponse(response);
    }

    private Task<ServiceClientResult<string>> Send(
        WebMethod method, string path, SessionType sessionType, Func<JsonFragment> createBody, ServiceSession? session, string logFormat)
    {
        string json;
        try
        {
            json = createBody().ToString();
        }
        catch (Exception e)
        {
            Log<IdentityService>.Error(e, "Request param serialization error");
            return Task.FromResult(new ServiceClientResult<string>(TransportError.CouldNotSerializeRequest, request: null, response: null));
        }

        // The log calls this function only if it writes the message.
        Func<string> getMaskedJson = () => SecretMask.MaskJson(json);
        Log<IdentityService>.Trace(logFormat, path, method, getMaskedJson);
        if (sessionType == SessionType.Public)
        {
            return _serviceClient!.SimpleRequestString(path, method, json);
        }

        return session == null
            ? _serviceClient!.RequestString(path, method, json)
            : _serviceClient!.RequestString(path, method, json, session, overrideSettings: null);
    }
}
