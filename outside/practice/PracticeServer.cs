using System.Net.Http.Json;
using System.Text.Json;
using Nexo;

namespace Outside.Practice;

/// <summary>Asks the servers that play the companies and people outside. None when they do not answer, or not as they should.</summary>
public static class PracticeServer
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    /// <param name="language">In which the player would like to read.</param>
    public static Task<string?> Read(string address, string? language = null) =>
        Ask(HttpMethod.Get, address, null, static async (answer, end) => (string?)await answer.ReadAsStringAsync(end), language);

    /// <param name="body">Sent as JSON.</param>
    public static Task<T?> Ask<T>(HttpMethod method, string address, object? body = null)
        where T : class =>
        Ask(method, address, body, static (answer, end) => answer.ReadFromJsonAsync<T>(end));

    private static async Task<T?> Ask<T>(HttpMethod method, string address, object? body, Func<HttpContent, CancellationToken, Task<T?>> read, string? language = null)
        where T : class
    {
        try
        {
            using var end = new CancellationTokenSource(Patience, Clock.Source);
            using var request = new HttpRequestMessage(method, address) { Content = body == null ? null : JsonContent.Create(body) };
            if (!string.IsNullOrEmpty(language))
            {
                request.Headers.TryAddWithoutValidation("Accept-Language", language);
            }

            using var answer = await WebDoor.Client.SendAsync(request, end.Token);
            return await read(answer.EnsureSuccessStatusCode().Content, end.Token);
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException or JsonException or IOException)
        {
            // The message may quote a token.
            EngineConsole.Log($"{new Uri(address).Host} does not answer as it should ({e.GetType().Name}).");
            return null;
        }
    }
}
