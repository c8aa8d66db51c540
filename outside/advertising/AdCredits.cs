using Nexo;

namespace Outside.Advertising;

/// <summary>
/// A reward that the player has earned by watching an ad. The game receives it as JSON with these member names, so do not rename them.
/// </summary>
public sealed record AdCredit(
    string impressionId,
    string slotName,
    string surfaceName,
    string providerPayload = "",
    string providerPayloadSignature = "",
    string rewardClaim = "",
    string rewardClaimSignature = "");

/// <summary>Stores the rewards that the game has not processed yet, so that they survive a restart.</summary>
internal sealed class AdCredits
{
    private const string Key = "practice_ad_credits";
    private const int MaximumCredits = 20;
    private List<AdCredit>? _credits;

    public IReadOnlyList<AdCredit> All => _credits ??= Load();

    public void Add(string impressionId, string slot, string? surface)
    {
        var credit = new AdCredit(impressionId, slot, surface ?? "");
        Save([.. All.TakeLast(MaximumCredits - 1), credit]);
    }

    public void Remove(string impressionId) => Save([.. All.Where(credit => credit.impressionId != impressionId)]);

    private static List<AdCredit> Load()
    {
        var text = Preferences.GetText(Key);
        if (string.IsNullOrEmpty(text))
        {
            return [];
        }

        try
        {
            return RecordJson.Read<List<AdCredit>>(text) ?? [];
        }
        catch (JsonFormatException e)
        {
            EngineConsole.LogWarning(
                $"The stored rewards of the simulated advertisements are deleted, because they cannot be read: {e.Message}");
            return [];
        }
    }

    private void Save(List<AdCredit> credits)
    {
        _credits = credits;
        Preferences.SetText(Key, RecordJson.Write(credits));
        Preferences.SaveSoon();
    }
}
