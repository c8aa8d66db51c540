using System.Net.Http.Json;
using System.Text.Json;
using Nexo;

namespace Outside.Social;

/// <summary>Somebody made up.</summary>
internal sealed record PracticePerson(string Id, string Name);

/// <summary>Asks the servers of the practice network, which keep its people and know their tokens. None when they do not answer.</summary>
internal static class PracticePeople
{
    public const string Silence = "The practice network does not answer.";

    private const string Address = "https://people.example/";
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    public static Task<PracticePerson[]?> List() => Ask<PracticePerson[]>(HttpMethod.Get, "");

    public static async Task<SocialToken?> SignIn(string person, IReadOnlyList<string> permissions) =>
        await Ask<Issued>(HttpMethod.Post, $"FB/{Uri.EscapeDataString(person)}/tokens") is { } issued
            ? new SocialToken(issued.Token, issued.Expires.UtcDateTime, permissions, person, Clock.UtcNow)
            : null;

    private static async Task<T?> Ask<T>(HttpMethod method, string path)
        where T : class
    {
        try
        {
            using var end = new CancellationTokenSource(Patience, Clock.Source);
            using var request = new HttpRequestMessage(method, Address + path);
            using var answer = await WebDoor.Client.SendAsync(request, end.Token);
            return await answer.EnsureSuccessStatusCode().Content.ReadFromJsonAsync<T>(end.Token);
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException or JsonException or IOException)
        {
            // Its message may quote a token.
            EngineConsole.Log($"{Silence} ({e.GetType().Name})");
            return null;
        }
    }

    private sealed record Issued(string Token, DateTimeOffset Expires);
}
