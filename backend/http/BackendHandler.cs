using System.Net;
using System.Net.Http.Headers;

namespace Backend;

/// <summary>Passes the requests of HTTP clients to a backend in the same process.</summary>
internal sealed class BackendHandler(BackendState state) : HttpMessageHandler
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        var headers = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        AddHeaders(headers, request.Headers);
        byte[] body = [];
        if (request.Content is { } content)
        {
            body = await content.ReadAsByteArrayAsync(cancellationToken).ConfigureAwait(false);
            AddHeaders(headers, content.Headers);
        }

        // The caller may be on the main thread, which must not wait for the backend.
        var backendRequest = new Request(request.Method.Method, request.RequestUri!, headers, body);
        var backendResponse = await Task.Run(() => state.Handle(backendRequest, cancellationToken), cancellationToken).ConfigureAwait(false)
            ?? throw new HttpRequestException(HttpRequestError.ResponseEnded, "The connection ended without a response.");
        return CreateResponse(backendResponse, request);
    }

    private static void AddHeaders(Dictionary<string, string> headers, HttpHeaders source)
    {
        foreach (var (name, values) in source.NonValidated)
        {
            headers[name] = values.ToString();
        }
    }

    private static HttpResponseMessage CreateResponse(Response backendResponse, HttpRequestMessage request)
    {
        var response = new HttpResponseMessage((HttpStatusCode)backendResponse.Status)
        {
            RequestMessage = request,
            Content = new ByteArrayContent(backendResponse.Body),
        };
        foreach (var (name, value) in backendResponse.Headers)
        {
            // Some headers, such as Content-Type, belong to the content instead of the response.
            if (!response.Headers.TryAddWithoutValidation(name, value))
            {
                response.Content.Headers.TryAddWithoutValidation(name, value);
            }
        }

        return response;
    }
}
