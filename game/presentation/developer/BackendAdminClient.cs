using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Outside.Simulation;

namespace Vrelworks.Orchado;

/// <summary>Sends developer commands to the backend, for example to simulate faults, change the clock or create records.</summary>
internal static class BackendAdminClient
{
    private const string BaseUrl = "https://world.example/";

    /// <summary>
    /// Sends a request and returns the response. If it fails, shows an error message in the console and returns null.
    /// Must be called on the main thread.
    /// </summary>
    public static Task<JToken?> Send(HttpMethod method, string path, object? body = null)
    {
        // Lists of records can exceed the size limit for responses, which applies only to responses that are buffered as a whole.
        return SimulatedServerClient.Send(CreateRequest, ReadResponse, ShowError, completion: HttpCompletionOption.ResponseHeadersRead);

        HttpRequestMessage CreateRequest()
        {
            var request = new HttpRequestMessage(method, BaseUrl + path);
            if (body != null)
            {
                request.Content = new StringContent(JsonConvert.SerializeObject(body), Encoding.UTF8, "application/json");
            }

            return request;
        }

        async Task<JToken?> ReadResponse(HttpResponseMessage response, CancellationToken cancellationToken)
        {
            var text = await response.Content.ReadAsStringAsync(cancellationToken);
            if (response.IsSuccessStatusCode)
            {
                return JToken.Parse(text);
            }

            DeveloperPanel.ShowMessage($"The backend has rejected the request '{method} {path}': {text}");
            return null;
        }
    }

    /// <summary>Sends a request and shows a message in the console if it succeeds.</summary>
    public static async Task SendAndShowSuccess(HttpMethod method, string path, object? body, string successMessage)
    {
        var response = await Send(method, path, body);
        if (response != null)
        {
            DeveloperPanel.ShowMessage(successMessage);
        }
    }

    /// <summary>Shows why a request has failed, and returns null in place of its response.</summary>
    private static JToken? ShowError(Exception exception)
    {
        var isTimeout = exception is OperationCanceledException;
        DeveloperPanel.ShowMessage(isTimeout
            ? $"The backend has not responded for {SimulatedServerClient.DefaultTimeout.TotalSeconds} seconds."
            : $"The backend cannot be reached: {exception.Message}");
        return null;
    }
}
