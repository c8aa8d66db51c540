using Nexo;
using Outside.Practice;

namespace Outside.Social;

/// <summary>Somebody made up.</summary>
internal sealed record PracticePerson(string Id, string Name);

/// <summary>The servers of the practice network, which keep its people and know their tokens. None when they do not answer.</summary>
internal static class PracticePeople
{
    public const string Silence = "The practice network does not answer.";

    private const string Address = "https://people.example/";

    public static Task<PracticePerson[]?> List() => PracticeServer.Ask<PracticePerson[]>(HttpMethod.Get, Address);

    public static async Task<SocialToken?> SignIn(string person, IReadOnlyList<string> permissions) =>
        await PracticeServer.Ask<Issued>(HttpMethod.Post, $"{Address}FB/{Uri.EscapeDataString(person)}/tokens") is { } issued
            ? new SocialToken(issued.Token, issued.Expires.UtcDateTime, permissions, person, Clock.UtcNow)
            : null;

    private sealed record Issued(string Token, DateTimeOffset Expires);
}
