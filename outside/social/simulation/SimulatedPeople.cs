using System.Net.Http.Json;
using Nexo;
using Outside.Simulation;

namespace Outside.Social;

/// <summary>An invented person with an account on the simulated social network.</summary>
internal sealed record SimulatedPerson(string Id, string Name);

/// <summary>
/// Calls the servers of the simulated social network, which manage its people and their tokens. Results are null if the servers do not respond.
/// </summary>
internal static class SimulatedPeople
{
    public const string Silence = "The practice network does not respond.";

    private const string Address = "https://people.example/";
    private const string Graph = "https://graph.people.example/";

    public static Task<SimulatedPerson[]?> List() => SimulationClient.Ask<SimulatedPerson[]>(HttpMethod.Get, Address);

    public static async Task<SimulatedSession?> SignIn(string person, LoginRequest wish)
    {
        var permissions = Uri.EscapeDataString(string.Join(',', wish.Permissions));
        var address = $"{Address}FB/{Uri.EscapeDataString(person)}/tokens?permissions={permissions}";
        if (wish.Nonce != null)
        {
            address += $"&nonce={Uri.EscapeDataString(wish.Nonce)}";
        }

        var response = await SimulationClient.Ask<Issued>(HttpMethod.Post, address);
        if (response?.Profile == null)
        {
            return null;
        }

        var (name, firstName, lastName, email) = response.Profile;
        var picture = $"{Graph}{person}/picture?width=200&height=200";
        var profile = new SocialProfile(person, name, firstName, MiddleName: null, lastName, email, picture);
        var expiry = response.Expires.UtcDateTime;
        return response.Nonce == null
            ? new SimulatedSession(profile, new SocialToken(response.Token, expiry, wish.Permissions, person, Clock.UtcNow))
            : new SimulatedSession(profile, Proof: new SocialProof(response.Token, response.Nonce, expiry));
    }

    /// <summary>Calls the network's API on behalf of the owner of a token.</summary>
    public static Task<SocialAnswer> Ask(HttpMethod method, string path, IReadOnlyDictionary<string, string>? form, string? token) => SimulationClient.Ask(
        () => new HttpRequestMessage(method, Graph + path.TrimStart('/'))
        {
            Content = method == HttpMethod.Post ? new FormUrlEncodedContent(form ?? new Dictionary<string, string>()) : null,
            Headers = { { "Authorization", $"Bearer {token}" } },
        },
        ReadResponse,
        static _ => new SocialAnswer(Silence));

    private static async Task<SocialAnswer> ReadResponse(HttpResponseMessage response, CancellationToken cancellationToken)
    {
        if (response.IsSuccessStatusCode)
        {
            return new SocialAnswer(Raw: await response.Content.ReadAsStringAsync(cancellationToken));
        }

        var body = await response.Content.ReadFromJsonAsync<Refusal>(cancellationToken);
        return new SocialAnswer(body?.Error?.Message ?? $"{(int)response.StatusCode}");
    }

    private sealed record Issued(string Token, DateTimeOffset Expires, string? Nonce, Known? Profile);

    private sealed record Known(string Name, string FirstName, string LastName, string Email);

    private sealed record Refusal(Reason? Error);

    private sealed record Reason(string? Message);
}
