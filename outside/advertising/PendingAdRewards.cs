using Nexo;

namespace Outside.Advertising;

/// <summary>
/// A reward that the player has earned by watching an ad. The game receives it as JSON with these member names, so do not rename them.
/// </summary>
public sealed record AdReward(
    string impressionId,
    string slotName,
    string surfaceName,
    string providerPayload = "",
    string providerPayloadSignature = "",
    string rewardClaim = "",
    string rewardClaimSignature = "");

/// <summary>Stores the rewards that the game has not processed yet, so that they survive a restart.</summary>
internal sealed class PendingAdRewards
{
    private const string Key = "practice_ad_credits";
    private const int MaxRewardCount = 20;
    private List<AdReward>? _rewards;

    public IReadOnlyList<AdReward> All => _rewards ??= Load();

    public void Add(string impressionId, string slot, string? surface)
    {
        var reward = new AdReward(impressionId, slot, surface ?? "");
        Save([.. All.TakeLast(MaxRewardCount - 1), reward]);
    }

    public void Remove(string impressionId) => Save([.. All.Where(reward => reward.impressionId != impressionId)]);

    private static List<AdReward> Load()
    {
        var text = Preferences.GetText(Key);
        if (string.IsNullOrEmpty(text))
        {
            return [];
        }

        try
        {
            return RecordJson.Read<List<AdReward>>(text) ?? [];
        }
        catch (JsonFormatException e)
        {
            EngineConsole.LogWarning(
                $"The stored rewards of the simulated advertisements are deleted, because they cannot be read: {e.Message}");
            return [];
        }
    }

    private void Save(List<AdReward> rewards)
    {
        _rewards = rewards;
        Preferences.SetText(Key, RecordJson.Write(rewards));
        Preferences.SaveSoon();
    }
}
