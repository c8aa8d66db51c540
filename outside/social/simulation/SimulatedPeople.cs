/*
 * Builds the requests to the practice network and turns its answers into the program's own types.
 * List and SignIn report a missing answer as null, whereas Ask returns a SocialAnswer that carries
 * either the raw body or an error text. A session from SignIn holds the token that Ask later
 * expects as its bearer token.
 */
using System.Net.Http.Json;
using Nexo;
using Outside.Simulation;

namespace Outside.Social;

/// <summary>Somebody made up.</summary>
internal sealed record SimulatedPerson(string Id, string Name);

/// <summary>The servers of the practice network, which keep its people and know their tokens. None when they do not answer.</summary>
internal static class SimulatedPeople
{
    public const string Silence = "The practice network does not answer.";

    private const string Address = "https://people.example/";
    private const string Graph = "https://graph.people.example/";

    public static Task<SimulatedPerson[]?> List() => SimulationClient.Ask<SimulatedPerson[]>(HttpMethod.Get, Address);

    public static async Task<SimulatedSession?> SignIn(string person, LoginRequest wish)
    {
        // The permissions are joined first and escaped as one value, so the comma is escaped too:
        // a and b become permissions=a%2Cb. The nonce is appended only if the request has one.
        var address = $"{Address}FB/{Uri.EscapeDataString(person)}/tokens?permissions={Uri.EscapeDataString(string.Join(',', wish.Permissions))}"
            + (wish.Nonce == null ? "" : $"&nonce={Uri.EscapeDataString(wish.Nonce)}");
        // An answer without a profile counts as no answer, because a session cannot be built
        // without one.
        if (await SimulationClient.Ask<Issued>(HttpMethod.Post, address) is not { Profile: { } known } issued)
        {
            return null;
        }

        var profile = new SocialProfile(person, known.Name, known.FirstName, null, known.LastName, known.Email, $"{Graph}{person}/picture?width=200&height=200");
        var end = issued.Expires.UtcDateTime;
        // The nonce in the answer, not the one in the request, decides the kind of session:
        // without it an access token with the permissions, with it an identity token.
        return issued.Nonce == null
            ? new SimulatedSession(profile, new SocialToken(issued.Token, end, wish.Permissions, person, Clock.UtcNow))
            : new SimulatedSession(profile, Proof: new SocialProof(issued.Token, issued.Nonce, end));
    }

    /// <summary>Asks in the name of whoever has the token.</summary>
    public static Task<SocialAnswer> Ask(HttpMethod method, string path, IReadOnlyDictionary<string, string>? form, string? token) => SimulationClient.Ask(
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

    /// <summary>
    /// Both levels can be null, in which case Ask uses the status code as the error text, for
    /// example "404".
    /// </summary>
    private sealed record Refusal(Reason? Error);

    private sealed record Reason(string? Message);
}
