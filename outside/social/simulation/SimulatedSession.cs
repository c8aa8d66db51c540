using System.Text.Json;
using Nexo;

namespace Outside.Social;

/// <summary>
/// The profile of the signed-in player with their access token or, after a limited login, their identity token. Stored on this device until
/// the player signs out.
/// </summary>
internal sealed record SimulatedSession(SocialProfile Profile, SocialAccessToken? Token = null, SocialIdentityToken? Proof = null)
{
    private const string Key = "practice_network_login";

    public bool IsValid => (Token?.Expires ?? Proof?.Expires) > Clock.UtcNow;

    public static SimulatedSession? Load()
    {
        var text = Preferences.GetText(Key);
        if (string.IsNullOrEmpty(text))
        {
            return null;
        }

        try
        {
            var session = JsonSerializer.Deserialize<SimulatedSession>(text);
            return session?.Profile == null ? null : session;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    public static void Delete()
    {
        Preferences.Delete(Key);
        Preferences.SaveSoon();
    }

    public void Save()
    {
        Preferences.SetSecret(Key, JsonSerializer.Serialize(this));
        Preferences.SaveSoon();
    }
}
