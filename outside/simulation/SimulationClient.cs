using System.Net.Http.Json;
using Nexo;
using Outside.Pages;

namespace Outside.Simulation;

/// <summary>Asks the servers that play the companies and people outside. None when they do not answer, or not as they should.</summary>
public static class SimulationClient
{
    /// <summary>How long an answer may take when nobody says otherwise.</summary>
    public static readonly TimeSpan DefaultTimeout = TimeSpan.FromSeconds(10);

    /// <param name="body">Sent as JSON.</param>
    public static Task<T?> Ask<T>(HttpMethod method, string address, object? body = null)
        where T : class =>
        Ask(method, address, body, static (answer, end) => answer.EnsureSuccessStatusCode().Content.ReadFromJsonAsync<T>(end));

    public static Task<string?> Read(string address) => Ask(
        HttpMethod.Get,
        address,
        null,
        static async (answer, end) => (string?)await answer.EnsureSuccessStatusCode().Content.ReadAsStringAsync(end));

    /// <summary>A page as it comes, also one that says no.</summary>
    /// <param name="language">In which the player would like to read.</param>
    internal static Task<PageAnswer?> Visit(HttpMethod method, string address, string language) => Ask<PageAnswer>(
        method,
        address,
        null,
        static async (answer, end) => new PageAnswer(
            (int)answer.StatusCode,
            await answer.Content.ReadAsStringAsync(end),
            answer.Content.Headers.ContentType?.MediaType == "application/json"
                ? await answer.Content.ReadFromJsonAsync<StorePage>(end)
                : null),
        language);

    /// <summary>
    /// Sends a request and has its answer read, all within the time. Servers err in more ways than one can list, so <paramref name="fail"/>
    /// gets whatever goes wrong, and answers instead.
    /// </summary>
    /// <param name="create">Makes the request. That may fail too: it may have to carry an address or a token that a server has answered.</param>
    /// <param name="completion">When the head is enough, the answer may be longer than <see cref="WebGateway.MaxResponseSize"/>.</param>
    public static async Task<T> Ask<T>(
        Func<HttpRequestMessage> create,
        Func<HttpResponseMessage, CancellationToken, Task<T>> read,
        Func<Exception, T> fail,
        TimeSpan? patience = null,
        HttpCompletionOption completion = HttpCompletionOption.ResponseContentRead)
    {
        try
        {
            using var end = new CancellationTokenSource(patience ?? DefaultTimeout, Clock.Source);
            using var request = create();
            using var answer = await WebGateway.Client.SendAsync(request, completion, end.Token);
            return await read(answer, end.Token);
        }
        catch (Exception e)
        {
            return fail(e);
        }
    }

    private static Task<T?> Ask<T>(
        HttpMethod method,
        string address,
        object? body,
        Func<HttpResponseMessage, CancellationToken, Task<T?>> read,
        string? language = null)
        where T : class
    {
        return Ask(Create, read, Complain);

        HttpRequestMessage Create()
        {
            var request = new HttpRequestMessage(method, address) { Content = body == null ? null : JsonContent.Create(body) };
            if (!string.IsNullOrEmpty(language))
            {
                request.Headers.TryAddWithoutValidation("Accept-Language", language);
            }

            return request;
        }

        T? Complain(Exception e)
        {
            // The message may quote a token.
            var server = Uri.TryCreate(address, UriKind.Absolute, out var known) ? known.Host : "What is no address";
            EngineConsole.Log($"{server} does not answer as it should ({e.GetType().Name}).");
            return null;
        }
    }
}

/// <param name="Store">The page as a web store describes it; none when it is only text.</param>
internal sealed record PageAnswer(int Status, string Text, StorePage? Store);
