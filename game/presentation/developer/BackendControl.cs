using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Outside.Simulation;

namespace Vrelworks.Orchado;

/// <summary>Moves the levers of the world behind the servers: its faults, its clock, its players.</summary>
internal static class BackendControl
{
    private const string Address = "https://world.example/";

    /// <summary>Asks the world on the main thread. None, and a word to the developer, when it does not answer as it should.</summary>
    public static Task<JToken?> Ask(HttpMethod method, string path, object? body = null)
    {
        // What the world remembers may be longer than any other answer.
        return SimulationClient.Send(Create, Read, Complain, completion: HttpCompletionOption.ResponseHeadersRead);

        HttpRequestMessage Create() => new(method, Address + path)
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

            DeveloperPanel.Say($"The world refuses to change its {path}: {text}");
            return null;
        }
    }

    /// <summary>Changes something and says so when it has worked.</summary>
    public static async Task Move(HttpMethod method, string path, object? body, string done)
    {
        if (await Ask(method, path, body) != null)
        {
            DeveloperPanel.Say(done);
        }
    }

    private static JToken? Complain(Exception e)
    {
        DeveloperPanel.Say(e is OperationCanceledException
            ? $"The world has not answered for {SimulationClient.DefaultTimeout.TotalSeconds} seconds."
            : $"The world does not answer: {e.Message}");
        return null;
    }
}
