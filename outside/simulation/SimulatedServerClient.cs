using System.Net.Http.Json;
using Nexo;
using Outside.Pages;

namespace Outside.Simulation;

/// <summary>Sends HTTP requests to the simulated servers. Most methods return null if a request fails or the response is invalid.</summary>
public static class SimulatedServerClient
{
    /// <summary>The default timeout of a request.</summary>
    public static readonly TimeSpan DefaultTimeout = TimeSpan.FromSeconds(10);

    /// <summary>Sends a request and reads the response as JSON. Returns null if that fails.</summary>
    /// <param name="body">The object that is sent as JSON, or null for none.</param>
    public static Task<T?> Send<T>(HttpMethod method, string url, object? body = null)
        where T : class =>
        Send(
            method,
            url,
            body,
            static (response, cancellationToken) => response.EnsureSuccessStatusCode().Content.ReadFromJsonAsync<T>(cancellationToken));

    /// <summary>Returns the text at a URL, or null if it cannot be read.</summary>
    public static Task<string?> FetchText(string url) => Send(
        HttpMethod.Get,
        url,
        body: null,
        static (response, cancellationToken) => ReadPlainText(response.EnsureSuccessStatusCode(), cancellationToken));

    /// <summary>Returns a page, even if it has an error status, or null if there is no response from the server.</summary>
    /// <param name="language">The player's preferred language.</param>
    internal static Task<PageResponse?> FetchPage(HttpMethod method, string url, string language) =>
        Send(method, url, body: null, ReadPage, language);

    private static async Task<PageResponse?> ReadPage(HttpResponseMessage response, CancellationToken cancellationToken)
    {
        var status = (int)response.StatusCode;
        if (response.Content.Headers.ContentType?.MediaType == "application/json")
        {
            return new PageResponse(status, Text: "", await response.Content.ReadFromJsonAsync<StorePage>(cancellationToken));
        }

        var text = await ReadPlainText(response, cancellationToken);
        return text == null ? null : new PageResponse(status, text, StorePage: null);
    }

    /// <summary>Returns the text of a response, or null if it comes from the login page of a public network instead of the server.</summary>
    private static async Task<string?> ReadPlainText(HttpResponseMessage response, CancellationToken cancellationToken)
    {
        // The simulated servers never send HTML or redirects.
        var isFromServer = response.Content.Headers.ContentType?.MediaType == "text/plain";
        return isFromServer ? await response.Content.ReadAsStringAsync(cancellationToken) : null;
    }

    /// <summary>
    /// Sends a request and returns the result of <paramref name="readResponse"/>. If anything fails or takes too long, returns the result
    /// of <paramref name="onFailure"/> instead.
    /// </summary>
    /// <param name="createRequest">
    /// Creates the request. It may throw an exception, for example if a server has provided an invalid URL.
    /// </param>
    /// <param name="completion">
    /// When the response is passed to <paramref name="readResponse"/>. Only responses that are read after their headers may exceed
    /// <see cref="SharedHttp.MaxResponseSize"/>.
    /// </param>
    public static async Task<T> Send<T>(
        Func<HttpRequestMessage> createRequest,
        Func<HttpResponseMessage, CancellationToken, Task<T>> readResponse,
        Func<Exception, T> onFailure,
        TimeSpan? timeout = null,
        HttpCompletionOption completion = HttpCompletionOption.ResponseContentRead)
    {
        try
        {
            using var cancellation = new CancellationTokenSource(timeout ?? DefaultTimeout, Clock.Source);
            using var request = createRequest();
            using var response = await SharedHttp.Client.SendAsync(request, completion, cancellation.Token);
            return await readResponse(response, cancellation.Token);
        }
        catch (Exception e)
        {
            return onFailure(e);
        }
    }

    private static Task<T?> Send<T>(
        HttpMethod method,
        string url,
        object? body,
        Func<HttpResponseMessage, CancellationToken, Task<T?>> readResponse,
        string? language = null)
        where T : class
    {
        return Send(Create, readResponse, LogFailure);

        HttpRequestMessage Create()
        {
            var request = new HttpRequestMessage(method, url) { Content = body == null ? null : JsonContent.Create(body) };
            if (!string.IsNullOrEmpty(language))
            {
                request.Headers.TryAddWithoutValidation("Accept-Language", language);
            }

            return request;
        }

        T? LogFailure(Exception e)
        {
            // Only the type is logged, because the message may contain a token.
            var server = Uri.TryCreate(url, UriKind.Absolute, out var parsedUrl) ? parsedUrl.Host : "an invalid address";
            EngineConsole.Log($"A request to {server} has failed ({e.GetType().Name}).");
            return null;
        }
    }
}

/// <summary>A web page as received from a server.</summary>
/// <param name="Text">The text of the page, or an empty string if it is a web store page.</param>
/// <param name="StorePage">The content of a web store page, or null if the page is plain text.</param>
internal sealed record PageResponse(int Status, string Text, StorePage? StorePage);
