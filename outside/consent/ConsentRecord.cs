using System.Text.Json;
using Nexo;

namespace Outside.Consent;

/// <summary>The player's decisions, as the simulated consent platform stores them on this device.</summary>
/// <param name="ControllerId">The platform's ID of the player.</param>
/// <param name="Decisions">
/// Whether each company may receive the player's data, by the ID of the company. Null until the player has decided.
/// </param>
internal sealed record ConsentRecord(string ControllerId, IReadOnlyDictionary<string, bool>? Decisions = null, string TCString = "")
{
    private const string Key = "consent_platform";

    /// <summary>
    /// Returns the stored record, or a new one for a player who has not decided. Never cached, so that deleted data cannot reappear.
    /// </summary>
    public static ConsentRecord Load()
    {
        if (Preferences.GetText(Key) is { Length: > 0 } text)
        {
            try
            {
                if (JsonSerializer.Deserialize<ConsentRecord>(text) is { ControllerId.Length: > 0 } record)
                {
                    return record;
                }
            }
            catch (JsonException e)
            {
                EngineConsole.LogWarning(
                    $"The player is asked for consent again, because the stored decisions cannot be read: {e.Message}");
            }
        }

        return new ConsentRecord(Guid.NewGuid().ToString("N"));
    }

    public static void Delete()
    {
        Preferences.Delete(Key);
        Preferences.SaveSoon();
    }

    public void Save()
    {
        Preferences.SetText(Key, JsonSerializer.Serialize(this));
        Preferences.SaveSoon();
    }

    /// <summary>
    /// Returns whether a company may receive the player's data. If the player has not decided, only essential companies may.
    /// </summary>
    public bool IsAllowed(ConsentCompany company) =>
        company.Purpose == ConsentPurpose.Essential || Decisions?.GetValueOrDefault(company.TemplateId) == true;

    public ServiceConsent[] ToConsents() =>
    [
        .. ConsentCompanies.All.Select(company =>
            new ServiceConsent(company.TemplateId, IsAllowed(company), company.Name, company.Purpose == ConsentPurpose.Essential)),
    ];
}
