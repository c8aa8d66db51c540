/*
 * Turns each HttpClient request into a backend Request, has World.Handle answer it on a
 * thread-pool thread, and turns the answer back into an HttpResponseMessage. No connection is
 * opened here. A null answer becomes an HttpRequestException, which callers see like a dropped
 * connection.
 */
using System.Net;

namespace Backend;

/// <summary>Passes the requests of HTTP clients to a backend in the same process.</summary>
internal sealed class WorldHandler(World world) : HttpMessageHandler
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
            // .NET keeps content headers such as Content-Type apart from the request's own. They
            // are copied second, so they win if a name occurs in both.
            foreach (var (name, values) in content.Headers.NonValidated)
            {
                headers[name] = values.ToString();
            }
        }

        // The caller may be on the main thread, which must not wait for the backend.
        var asked = new Request(request.Method.Method, request.RequestUri!, headers, body);
        var answer = await Task.Run(() => world.Handle(asked, cancellationToken), cancellationToken).ConfigureAwait(false)
            ?? throw new HttpRequestException(HttpRequestError.ResponseEnded, "The answer was lost.");
        var response = new HttpResponseMessage((HttpStatusCode)answer.Status) { RequestMessage = request, Content = new ByteArrayContent(answer.Body) };
        foreach (var (name, value) in answer.Headers)
        {
            // The response's own headers refuse content headers such as Content-Type, so those go
            // to the content instead.
            if (!response.Headers.TryAddWithoutValidation(name, value))
            {
                response.Content.Headers.TryAddWithoutValidation(name, value);
            }
        }

        return response;
    }
}
