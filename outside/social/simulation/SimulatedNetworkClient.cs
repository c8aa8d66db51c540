using System.Net.Http.Json;
using System.Text.Json;
using Nexo;
using Outside.Simulation;

namespace Outside.Social;

/// <summary>An invented person with an account on the simulated social network.</summary>
internal sealed record SimulatedPerson(string Id, string Name);

/// <summary>
/// Sends requests to the servers of the simulated social network, which store its people and their tokens. Results are null if the servers
/// do not respond.
/// </summary>
internal static class SimulatedNetworkClient
{
    public const string NoResponseMessage = "The social network is not responding.";

    private const string PeopleUrl = "https://people.example/";
    private const string ApiUrl = "https://graph.people.example/";

    public static Task<SimulatedPerson[]?> GetPeople() => SimulatedServerClient.Send<SimulatedPerson[]>(HttpMethod.Get, PeopleUrl);

    public static async Task<SimulatedSession?> SignIn(string personId, LoginRequest request)
    {
        var permissions = Uri.EscapeDataString(string.Join(',', request.Permissions));
        var url = $"{PeopleUrl}FB/{Uri.EscapeDataString(personId)}/tokens?permissions={permissions}";
        if (request.Nonce != null)
        {
            url += $"&nonce={Uri.EscapeDataString(request.Nonce)}";
        }

        var response = await SimulatedServerClient.Send<TokenResponse>(HttpMethod.Post, url);
        if (response?.Profile == null)
        {
            return null;
        }

        var (name, firstName, lastName, email) = response.Profile;
        var picture = $"{ApiUrl}{personId}/picture?width=200&height=200";
        var profile = new SocialProfile(personId, name, firstName, MiddleName: null, lastName, email, picture);
        var expiry = response.Expires.UtcDateTime;
        return response.Nonce == null
            ? new SimulatedSession(profile, new SocialAccessToken(response.Token, expiry, request.Permissions, personId, Clock.UtcNow))
            : new SimulatedSession(profile, Proof: new SocialIdentityToken(response.Token, response.Nonce, expiry));
    }

    /// <summary>Calls the API of the simulated social network on behalf of a player.</summary>
    /// <param name="token">The player's access token or identity token, or null to send the request without a token.</param>
    public static Task<SocialResponse> CallApi(HttpMethod method, string path, IReadOnlyDictionary<string, string>? form, string? token) =>
        SimulatedServerClient.Send(
            () => new HttpRequestMessage(method, ApiUrl + path.TrimStart('/'))
            {
                Content = method == HttpMethod.Post ? new FormUrlEncodedContent(form ?? new Dictionary<string, string>()) : null,
                Headers = { { "Authorization", $"Bearer {token}" } },
            },
            ReadResponse,
            static _ => new SocialResponse(NoResponseMessage));

    private static async Task<SocialResponse> ReadResponse(HttpResponseMessage response, CancellationToken cancellationToken)
    {
        if (response.IsSuccessStatusCode)
        {
            var text = await response.Content.ReadAsStringAsync(cancellationToken);

            // Throws if another server has responded, for example with the login page of a public network.
            using var json = JsonDocument.Parse(text);
            return new SocialResponse(Raw: text);
        }

        var body = await response.Content.ReadFromJsonAsync<ErrorResponse>(cancellationToken);
        return new SocialResponse(body?.Error?.Message ?? $"{(int)response.StatusCode}");
    }

    private sealed record TokenResponse(string Token, DateTimeOffset Expires, string? Nonce, PersonProfile? Profile);

    private sealed record PersonProfile(string Name, string FirstName, string LastName, string Email);

    private sealed record ErrorResponse(ErrorDetails? Error);

    private sealed record ErrorDetails(string? Message);
}
