using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Moves the levers of the world behind the servers: its faults, its clock, its players.</summary>
internal static class WorldLevers
{
    private const string Address = "https://world.example/";
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    /// <summary>Asks the world on the main thread. None, and a word to the developer, when it does not answer as it should.</summary>
    public static async Task<JToken?> Ask(HttpMethod method, string path, object? body = null)
    {
        try
        {
            using var request = new HttpRequestMessage(method, Address + path);
            if (body != null)
            {
                request.Content = new StringContent(JsonConvert.SerializeObject(body), Encoding.UTF8, "application/json");
            }

            using var end = new CancellationTokenSource(Patience, Clock.Source);

            // What the world remembers may be longer than any other answer.
            using var answer = await WebDoor.Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, end.Token);
            var text = await answer.Content.ReadAsStringAsync(end.Token);
            if (answer.IsSuccessStatusCode)
            {
                return JToken.Parse(text);
            }

            DeveloperPanel.Say($"The world refuses to change its {path}: {text}");
        }
        catch (OperationCanceledException)
        {
            DeveloperPanel.Say($"The world has not answered for {Patience.TotalSeconds} seconds.");
        }
        catch (Exception e) when (e is HttpRequestException or JsonException or IOException)
        {
            DeveloperPanel.Say($"The world does not answer: {e.Message}");
        }

        return null;
    }

    /// <summary>Changes something and says so when it has worked.</summary>
    public static async Task Move(HttpMethod method, string path, object? body, string done)
    {
        if (await Ask(method, path, body) != null)
        {
            DeveloperPanel.Say(done);
        }
    }
}
