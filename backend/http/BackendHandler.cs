using System.Net;

namespace Backend;

/// <summary>Hands the requests of HTTP clients to the world inside the same program.</summary>
internal sealed class BackendHandler(BackendState world) : HttpMessageHandler
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        var headers = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (var (name, values) in request.Headers.NonValidated)
        {
            headers[name] = values.ToString();
        }

        byte[] body = [];
        if (request.Content is { } content)
        {
            body = await content.ReadAsByteArrayAsync(cancellationToken).ConfigureAwait(false);
            foreach (var (name, values) in content.Headers.NonValidated)
            {
                headers[name] = values.ToString();
            }
        }

        // Away from the caller's thread, which may be the one that draws.
        var asked = new Request(request.Method.Method, request.RequestUri!, headers, body);
        var answer = await Task.Run(() => world.Handle(asked, cancellationToken), cancellationToken).ConfigureAwait(false)
            ?? throw new HttpRequestException(HttpRequestError.ResponseEnded, "The answer was lost.");
        var response = new HttpResponseMessage((HttpStatusCode)answer.Status) { RequestMessage = request, Content = new ByteArrayContent(answer.Body) };
        foreach (var (name, value) in answer.Headers)
        {
            if (!response.Headers.TryAddWithoutValidation(name, value))
            {
                response.Content.Headers.TryAddWithoutValidation(name, value);
            }
        }

        return response;
    }
}
