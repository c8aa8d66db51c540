using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Outside.Simulation;

namespace Vrelworks.Orchado;

/// <summary>Sends commands of developers to the backend, for example to simulate faults, change the clock or create records.</summary>
internal static class BackendControl
{
    private const string BaseUrl = "https://world.example/";

    /// <summary>
    /// Sends a request and returns the response. If it fails, shows an error message in the panel and returns null.
    /// Must be called on the main thread.
    /// </summary>
    public static Task<JToken?> Send(HttpMethod method, string path, object? body = null)
    {
        // What the world remembers may be longer than any other answer.
        return SimulationClient.Send(Create, Read, ShowError, completion: HttpCompletionOption.ResponseHeadersRead);

        HttpRequestMessage Create() => new(method, BaseUrl + path)
        {
            Content = body == null ? null : new StringContent(JsonConvert.SerializeObject(body), Encoding.UTF8, "application/json"),
        };

        async Task<JToken?> Read(HttpResponseMessage answer, CancellationToken end)
        {
            var text = await answer.Content.ReadAsStringAsync(end);
            if (answer.IsSuccessStatusCode)
            {
                return JToken.Parse(text);
            }

            DeveloperPanel.ShowMessage($"The world refuses to change its {path}: {text}");
            return null;
        }
    }

    /// <summary>Sends a request and shows a message in the panel if it succeeds.</summary>
    public static async Task SendAndConfirm(HttpMethod method, string path, object? body, string successMessage)
    {
        if (await Send(method, path, body) != null)
        {
            DeveloperPanel.ShowMessage(successMessage);
        }
    }

    private static JToken? ShowError(Exception e)
    {
        DeveloperPanel.ShowMessage(e is OperationCanceledException
            ? $"The world has not answered for {SimulationClient.DefaultTimeout.TotalSeconds} seconds."
            : $"The world does not answer: {e.Message}");
        return null;
    }
}
