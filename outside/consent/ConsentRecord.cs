using System.Text.Json;
using Nexo;

namespace Outside.Consent;

/// <summary>What the practice platform keeps on this device.</summary>
/// <param name="ControllerId">By which it knows the player.</param>
/// <param name="Decisions">By the ids of the companies; none until the player has answered.</param>
internal sealed record ConsentRecord(string ControllerId, IReadOnlyDictionary<string, bool>? Decisions = null, string TCString = "")
{
    private const string Key = "consent_platform";

    /// <summary>The kept one, or that of a player who has decided nothing. Read anew each time, so that what is erased stays erased.</summary>
    public static ConsentRecord Read()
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
                EngineConsole.LogWarning($"The player decides about his data anew, since what is kept of it cannot be read: {e.Message}");
            }
        }

        return new ConsentRecord(Guid.NewGuid().ToString("N"));
    }

    public static void Erase()
    {
        Preferences.Delete(Key);
        Preferences.SaveSoon();
    }

    public void Write()
    {
        Preferences.SetText(Key, JsonSerializer.Serialize(this));
        Preferences.SaveSoon();
    }

    /// <summary>Without a decision, a company gets nothing that it can do without.</summary>
    public bool Allows(ConsentCompany company) =>
        company.Purpose == ConsentPurpose.Essential || Decisions?.GetValueOrDefault(company.TemplateId) == true;

    public ServiceConsent[] ToConsents() =>
    [
        .. ConsentCompanies.All.Select(company =>
            new ServiceConsent(company.TemplateId, Allows(company), company.Name, company.Purpose == ConsentPurpose.Essential)),
    ];
}
