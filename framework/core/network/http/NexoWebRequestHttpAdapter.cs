using System.Collections;
using System.Collections.ObjectModel;
using Nexo;
using Vrelworks.Framework.Core.Coroutine;

namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>Sends HTTP requests with the engine's <see cref="WebRequest"/>.</summary>
public class NexoWebRequestHttpAdapter(ICoroutineController coroutineController, float timeoutSeconds)
    : AbstractHttpAdapter(coroutineController, timeoutSeconds)
{
    protected override IEnumerator ProcessRequest(RequestData request)
    {
        using var webRequest = CreateNexoWebRequest(request);
        webRequest.Send();
        yield return webRequest;
        ProcessResponse(request, CreateResponse(request, webRequest));
    }

    /// <summary>Creates the engine's request without sending it. Its timeout is rounded up to whole seconds.</summary>
    internal static WebRequest CreateNexoWebRequest(RequestData request)
    {
        if (request.Method != HttpMethod.Get && request.Method != HttpMethod.Post && request.Method != HttpMethod.Put)
        {
            throw new NotSupportedException($"Method not supported: {request.Method}");
        }

        var webRequest = new WebRequest(request.Method.Method, request.Url, request.Body) { Timeout = (int)MathF.Ceiling(request.Timeout) };
        foreach (var (name, value) in request.Headers ?? ReadOnlyDictionary<string, string>.Empty)
        {
            webRequest.SetHeader(name, value);
        }

        return webRequest;
    }

    private static ResponseData CreateResponse(RequestData request, WebRequest webRequest) => new()
    {
        // The text of an error response is always included, even if the caller wants only bytes.
        Body = request.BinaryResponseOnly && webRequest.Result == WebResult.Success ? "" : webRequest.Text,
        RawBody = webRequest.Bytes,
        Headers = request.IgnoreResponseHeaders ? null : webRequest.Headers,
        StatusCode = webRequest.StatusCode,

        // Despite its name, Client means that no complete response was received. Network means that the response is an error or cannot
        // be read.
        ErrorType = webRequest.Result switch
        {
            WebResult.Success => HttpError.None,
            WebResult.ConnectionError when webRequest.Failure == WebFailure.Timeout => HttpError.Timeout,
            WebResult.ConnectionError => HttpError.Client,
            _ => HttpError.Network,
        },
        ErrorMessage = webRequest.Error,
    };
}
