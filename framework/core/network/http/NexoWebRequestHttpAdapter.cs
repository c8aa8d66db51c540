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
        using var sent = CreateNexoWebRequest(request);
        sent.Send();
        yield return sent;
        ProcessResponse(request, ResponseOf(request, sent));
    }

    /// <summary>Creates the engine's request without sending it. Its timeout is rounded up to whole seconds.</summary>
    internal static WebRequest CreateNexoWebRequest(RequestData request)
    {
        if (request.Method != HttpMethod.Get && request.Method != HttpMethod.Post && request.Method != HttpMethod.Put)
        {
            throw new NotSupportedException($"Method not supported: {request.Method}");
        }

        var created = new WebRequest(request.Method.Method, request.Url, request.Body) { Timeout = (int)MathF.Ceiling(request.Timeout) };
        foreach (var (name, value) in request.Headers ?? ReadOnlyDictionary<string, string>.Empty)
        {
            created.SetHeader(name, value);
        }

        return created;
    }

    private static ResponseData ResponseOf(RequestData request, WebRequest sent) => new()
    {
        Body = request.BinaryResponseOnly && sent.Result == WebResult.Success ? "" : sent.Text,
        RawBody = sent.Bytes,
        Headers = request.IgnoreResponseHeaders ? null : sent.Headers,
        StatusCode = sent.StatusCode,
        ErrorType = sent.Result switch
        {
            WebResult.Success => HttpError.None,
            WebResult.ConnectionError => sent.Failure == WebFailure.Timeout ? HttpError.Timeout : HttpError.Client,
            _ => HttpError.Network,
        },
        ErrorMessage = sent.Error,
    };
}
