using System.Text.Json;
using Nexo;

namespace Outside.Social;

/// <summary>Who is signed in on the practice network, and with what. It is kept until he signs out.</summary>
internal sealed record SimulatedSession(SocialProfile Profile, SocialToken? Token = null, SocialProof? Proof = null)
{
    private const string Key = "practice_network_login";

    public bool IsValid => (Token?.Expires ?? Proof?.Expires) > Clock.UtcNow;

    public static SimulatedSession? Load()
    {
        try
        {
            return Preferences.GetText(Key) is { Length: > 0 } stored && JsonSerializer.Deserialize<SimulatedSession>(stored) is { Profile: not null } session
                ? session
                : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    public static void Forget()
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
