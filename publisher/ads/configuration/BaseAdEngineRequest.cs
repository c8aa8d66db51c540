using System.Collections;
using System.Text;
using Nexo;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>The parameters of a request to the ad servers. The defaults describe the current session.</summary>
public class AdEngineRequestParameters
{
    public string? Path { get; set; }

    public string HttpMethod { get; set; } = "GET";

    /// <summary>Whether to add the client ID and the device information to the request.</summary>
    public bool ShouldAddDefaultParameters { get; set; } = true;

    public PallixContext? PallixContextParameters { get; set; } = QADEManager.Instance?.Context.PallixContext;

    public UserContext? UserContextParameters { get; set; } = QADEManager.Instance?.Context.UserContext;

    public string? AuthToken { get; set; } = QADEManager.Instance?.Context.UserContext.GetUserAuthInfo().SnAuthToken;

    /// <summary>
    /// Decides whether to retry a successful request, based on its response text. If null, only failed requests are retried.
    /// </summary>
    public Predicate<string>? Retry { get; set; }

    public INexoWebRequestProxy? WebRequest { get; set; } = new NexoWebRequestProxy();
}

/// <summary>The error reported when the last attempt of a request has failed.</summary>
public class RequestFailedResponse(string? errorMessage, long errorCode = 0, IReadOnlyDictionary<string, string>? headers = null)
{
    private const string ErrorCategoryHeader = "error-category";

    public long ErrorCode => errorCode;

    public string? ErrorMessage => errorMessage;

    public IReadOnlyDictionary<string, string>? Headers => headers;

    public bool IsAuthSessionExpired => HasErrorCategory("zav.auth.expired");

    public bool IsAuthException => HasErrorCategory("zav.auth.exception");

    public bool IsNetworkTokenInvalid => HasErrorCategory("zav.auth.NetworkTokenInvalid");

    private bool HasErrorCategory(string category) =>
        string.Equals(headers?.GetValueOrDefault(ErrorCategoryHeader), category, StringComparison.OrdinalIgnoreCase);
}

/// <summary>A request to the publisher's ad servers. Failed attempts are retried with increasing delays. Runs as a coroutine.</summary>
public class BaseAdEngineRequest
{
    private const string Tag = "BaseAdEngineRequest";
    private const string Host = "https://api.quenza.example";
    private const int DEFAULT_CONNECTION_TIMEOUT = 10;
    private const int DEFAULT_RETRY_LIMIT = 5;

    private static QAPEnvironment? _environment;

    private readonly AdEngineRequestParameters _parameters;
    private readonly OrderedDictionary<string, object?> _body = [];
    private readonly OrderedDictionary<string, object?> _context = [];
    private readonly INexoWebRequestProxy? _request;
    private volatile bool _isCancelled;
    private int _attemptNumber = 1;

    static BaseAdEngineRequest() => StaticState.OnReset(static () => _environment = null);

    public BaseAdEngineRequest(AdEngineRequestParameters parameters)
    {
        _parameters = parameters;
        _request = parameters.WebRequest;
        if (parameters.ShouldAddDefaultParameters)
        {
            _body["misc"] = new Dictionary<string, object?> { ["clientId"] = ClientParameters.Instance.ClientId };
            _body["outputFormat"] = "json";
            DeviceInfo.Instance.AddTo(_context);
        }

        var userContext = parameters.UserContextParameters;
        if (userContext != null)
        {
            AddUserContextToRequest(userContext);
        }

        foreach (var (attributeName, value) in parameters.PallixContextParameters?.Attributes ?? [])
        {
            AddToContext($"custom.{attributeName}", value);
        }
    }

    /// <summary>The base URL for all requests. The environment cannot change after the first request.</summary>
    private static string BaseUrl
    {
        get
        {
            _environment ??= QADEManager.Instance?.Environment ?? QAPEnvironment.staging;
            return _environment == QAPEnvironment.production ? $"{Host}/adEngine" : $"{Host}/adEngine-staging";
        }
    }

    /// <summary>Returns the delay before the next attempt, in seconds: 1, 2, 3, 5, 8 and so on.</summary>
    /// <param name="attempt">The number of the failed attempt, starting at 1.</param>
    public static int GetFibonacciBackoffDelay(int attempt)
    {
        var delay = 1;
        var nextDelay = 2;
        for (var i = 1; i < attempt; i++)
        {
            var followingDelay = delay + nextDelay;
            delay = nextDelay;
            nextDelay = followingDelay;
        }

        return delay;
    }

    public void AddToContext(string key, object? value) => _context[key] = value;

    public void AddExtraParameterToRequest(string key, object? value) => _body[key] = value;

    public void AddUserContextToRequest(UserContext userContext) => UserDescription.AddTo(_context, userContext);

    public IEnumerable<(string Name, string Value)> GetRequestHeaders() =>
    [
        ("Content-Type", "application/json"),
        ("Authorization", _parameters.AuthToken ?? ""),
        ("Client-Id", $"{ClientParameters.Instance.ClientId}"),
    ];

    public string GetRequestBody()
    {
        if (_context.Count > 0)
        {
            _body["context"] = _context;
        }

        return Json.Serialize(_body);
    }

    /// <param name="success">Receives the response text.</param>
    /// <param name="retryLimit">The maximum number of attempts, including the first.</param>
    public void SendRequest(Action<string?> success, Action<RequestFailedResponse> failure, int retryLimit = DEFAULT_RETRY_LIMIT) =>
        AdCoroutines.Start(Execute(success, failure, retryLimit));

    /// <summary>Sends the request. Failed attempts are retried with increasing delays until the limit is reached.</summary>
    /// <param name="success">Receives the response text.</param>
    /// <param name="retryLimit">The maximum number of attempts, including the first.</param>
    public IEnumerator Execute(Action<string?> success, Action<RequestFailedResponse> failure, int retryLimit)
    {
        if (_request == null)
        {
            ReportError("WebRequest is null", failure);
            yield break;
        }

        while (true)
        {
            if (_isCancelled)
            {
                ReportError("Cannot reuse canceled request object. Create a new request object", failure);
                yield break;
            }

            SendAttempt(_request);
            while (!_request.IsDone)
            {
                yield return null;
            }

            var hasFailed = HasFailed(_request);
            if (!hasFailed || _attemptNumber >= retryLimit || _isCancelled)
            {
                ReportResult(_request, hasFailed, success, failure);
                yield break;
            }

            var delay = GetFibonacciBackoffDelay(_attemptNumber);
            AdLogger.Info($"{Tag}: Request failed! Retrying in {delay} seconds...");
            yield return Wait.RealSeconds(delay);
            _attemptNumber++;
        }
    }

    public void Cancel()
    {
        _isCancelled = true;
        _request?.Abort();
    }

    private static void ReportResult(
        INexoWebRequestProxy request, bool hasFailed, Action<string?> success, Action<RequestFailedResponse> failure)
    {
        try
        {
            if (hasFailed)
            {
                failure(new RequestFailedResponse(request.Error, request.ResponseCode, request.GetResponseHeaders()));
            }
            else
            {
                success(request.DownloadHandler);
            }
        }
        finally
        {
            request.Dispose();
        }
    }

    /// <summary>
    /// Returns whether the request failed, or whether <see cref="AdEngineRequestParameters.Retry"/> rejects the response.
    /// </summary>
    private bool HasFailed(INexoWebRequestProxy request)
    {
        if (request.Result != WebResult.Success)
        {
            return true;
        }

        var responseText = request.DownloadHandler ?? "";
        return _parameters.Retry?.Invoke(responseText) == true;
    }

    private void SendAttempt(INexoWebRequestProxy request)
    {
        request.Initialize($"{BaseUrl}/{_parameters.Path}", _parameters.HttpMethod);
        foreach (var (name, value) in GetRequestHeaders())
        {
            request.SetRequestHeader(name, value);
        }

        request.Timeout = DEFAULT_CONNECTION_TIMEOUT;
        request.UploadHandler = Encoding.UTF8.GetBytes(GetRequestBody());
        request.SendWebRequest();
    }

    private void ReportError(string message, Action<RequestFailedResponse> failure)
    {
        AdLogger.Warning($"{Tag}: {message}");
        failure(new RequestFailedResponse(message));
        _request?.Dispose();
    }
}
