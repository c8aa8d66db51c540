using System.Net.Http.Json;
using Nexo;
using Outside.Practice;

namespace Outside.Social;

/// <summary>An invented person with an account on the simulated social network.</summary>
internal sealed record PracticePerson(string Id, string Name);

/// <summary>
/// Calls the servers of the simulated social network, which manage its people and their tokens. Results are null if the servers do not respond.
/// </summary>
internal static class PracticePeople
{
    public const string Silence = "The practice network does not answer.";

    private const string Address = "https://people.example/";
    private const string Graph = "https://graph.people.example/";

    public static Task<PracticePerson[]?> List() => PracticeServer.Ask<PracticePerson[]>(HttpMethod.Get, Address);

    public static async Task<PracticeSession?> SignIn(string person, PracticeWish wish)
    {
        var address = $"{Address}FB/{Uri.EscapeDataString(person)}/tokens?permissions={Uri.EscapeDataString(string.Join(',', wish.Permissions))}"
            + (wish.Nonce == null ? "" : $"&nonce={Uri.EscapeDataString(wish.Nonce)}");
        if (await PracticeServer.Ask<Issued>(HttpMethod.Post, address) is not { Profile: { } known } issued)
        {
            return null;
        }

        var profile = new SocialProfile(person, known.Name, known.FirstName, null, known.LastName, known.Email, $"{Graph}{person}/picture?width=200&height=200");
        var end = issued.Expires.UtcDateTime;
        return issued.Nonce == null
            ? new PracticeSession(profile, new SocialToken(issued.Token, end, wish.Permissions, person, Clock.UtcNow))
            : new PracticeSession(profile, Proof: new SocialProof(issued.Token, issued.Nonce, end));
    }

    /// <summary>Calls the network's API on behalf of the owner of a token.</summary>
    public static Task<SocialAnswer> Ask(HttpMethod method, string path, IReadOnlyDictionary<string, string>? form, string? token) => PracticeServer.Ask(
        () => new HttpRequestMessage(method, Graph + path.TrimStart('/'))
        {
            Content = method == HttpMethod.Post ? new FormUrlEncodedContent(form ?? new Dictionary<string, string>()) : null,
            Headers = { { "Authorization", $"Bearer {token}" } },
        },
        static async (answer, end) => answer.IsSuccessStatusCode
            ? new SocialAnswer(Raw: await answer.Content.ReadAsStringAsync(end))
            : new SocialAnswer((await answer.Content.ReadFromJsonAsync<Refusal>(end))?.Error?.Message ?? $"{(int)answer.StatusCode}"),
        static _ => new SocialAnswer(Silence));

    private sealed record Issued(string Token, DateTimeOffset Expires, string? Nonce, Known? Profile);

    private sealed record Known(string Name, string FirstName, string LastName, string Email);

    private sealed record Refusal(Reason? Error);

    private sealed record Reason(string? Message);
}
