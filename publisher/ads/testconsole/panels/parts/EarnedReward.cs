using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>What a panel knows of the reward that was earned last.</summary>
internal sealed class EarnedReward
{
    private const string None = "Reward: None";

    public Label rewardLabel = null!;

    /// <summary>All that is known of it, but for the signature that proves it.</summary>
    public string? currentReward { get; private set; }

    public string? currentRewardLabel { get; private set; }

    public UiBuilder Build() => Ui.Fact(None).Out(out rewardLabel);

    public void Take(CreditSuccessEventArgs credit)
    {
        currentReward = $"{credit.RewardType}, {credit.RewardValue}; Validity: {credit.RewardValidity}; ValiditySignature: {SecretMask.Mask} "
            + $"at slotname: {credit.SlotName} surface:{credit.SurfaceName}";
        currentRewardLabel = $"{credit.RewardType} = {credit.RewardValue}";
        rewardLabel.Text = $"Reward: {currentRewardLabel}";
    }

    public void Forget()
    {
        currentReward = currentRewardLabel = null;
        rewardLabel.Text = None;
    }
}
