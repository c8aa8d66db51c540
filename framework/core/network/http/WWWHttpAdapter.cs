using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Coroutine;

namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>Sends HTTP requests with the engine's <see cref="WebDownload"/>, which provides no status codes.</summary>
/// <remarks>
/// A POST request without a body is sent as a GET request. Except after PUT requests, responses always include their headers.
/// </remarks>
public class WWWHttpAdapter(ICoroutineController coroutineController, float timeoutSeconds) : AbstractHttpAdapter(coroutineController, timeoutSeconds)
{
    protected override IEnumerator ProcessRequest(RequestData request) =>
        request.Method == HttpMethod.Put ? NexoPutRequest(request) : Download(request);

    private static IEnumerator Download(RequestData request)
    {
        using var download = new WebDownload(request.Url, request.Body, request.Headers);
        var elapsedSeconds = 0f;
        do
        {
            yield return null;
            elapsedSeconds += Time.UnscaledDeltaTime;
        }
        while (!download.IsDone && elapsedSeconds <= request.Timeout);

        if (!download.IsDone)
        {
            ProcessResponse(request, ResponseData.TimeoutResponse());
            yield break;
        }

        ProcessResponse(request, new ResponseData
        {
            Body = download.Text,
            RawBody = download.Bytes,
            Headers = download.Headers,
            ErrorType = download.Error == null ? HttpError.None : HttpError.Client,
            ErrorMessage = download.Error,
        });
    }

    /// <summary>
    /// Sends a PUT request with a <see cref="WebRequest"/>, because <see cref="WebDownload"/> does not support this method.
    /// </summary>
    private static IEnumerator NexoPutRequest(RequestData request)
    {
        using var webRequest = NexoWebRequestHttpAdapter.CreateNexoWebRequest(request);
        webRequest.Send();
        yield return webRequest;
        ProcessResponse(request, new ResponseData
        {
            Body = request.BinaryResponseOnly && webRequest.Error == null ? "" : webRequest.Text,
            RawBody = webRequest.Bytes,
            Headers = request.IgnoreResponseHeaders ? null : webRequest.Headers,
            ErrorType = webRequest.Error == null ? HttpError.None : HttpError.Client,
            ErrorMessage = webRequest.Error,
        });
    }
}
