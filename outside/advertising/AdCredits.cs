using Nexo;

namespace Outside.Advertising;

/// <summary>A reward that the player has earned by watching an ad. Sent to the program under these member names.</summary>
public sealed record AdCredit(
    string impressionId,
    string slotName,
    string surfaceName,
    string providerPayload = "",
    string providerPayloadSignature = "",
    string rewardClaim = "",
    string rewardClaimSignature = "");

/// <summary>Stores the rewards that the program has not processed yet, so that they survive a restart.</summary>
internal sealed class AdCredits
{
    private const string Key = "practice_ad_credits";
    private const int Most = 20;
    private List<AdCredit>? _all;

    public IReadOnlyList<AdCredit> All => _all ??= Read();

    public void Add(string impression, string slot, string? surface)
    {
        var credit = new AdCredit(impression, slot, surface ?? "");
        Write([.. All.TakeLast(Most - 1), credit]);
    }

    public void Remove(string impression) => Write([.. All.Where(credit => credit.impressionId != impression)]);

    private static List<AdCredit> Read()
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
            EngineConsole.LogWarning($"The stored rewards of the simulated advertisements are deleted, because they cannot be read: {e.Message}");
            return [];
        }
    }

    private void Write(List<AdCredit> credits)
    {
        _all = credits;
        Preferences.SetText(Key, RecordJson.Write(credits));
        Preferences.SaveSoon();
    }
}
