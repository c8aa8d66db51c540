using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Shows the most recently earned reward on a test panel.</summary>
internal sealed class RewardDisplay
{
    private const string NoReward = "Reward: None";

    public Label rewardLabel = null!;

    /// <summary>A description of the last reward for the log, with a masked signature, or null if there is none.</summary>
    public string? currentReward { get; private set; }

    public string? currentRewardLabel { get; private set; }

    public UiBuilder Build() => Ui.InfoText(NoReward).StoreIn(out rewardLabel);

    public void Show(CreditSuccessEventArgs credit)
    {
        currentReward =
            $"{credit.RewardType}, {credit.RewardValue}; Validity: {credit.RewardValidity}; ValiditySignature: {SecretMask.Mask} "
            + $"at slotname: {credit.SlotName} surface:{credit.SurfaceName}";
        currentRewardLabel = $"{credit.RewardType} = {credit.RewardValue}";
        rewardLabel.Text = $"Reward: {currentRewardLabel}";
    }

    public void Clear()
    {
        currentReward = null;
        currentRewardLabel = null;
        rewardLabel.Text = NoReward;
    }
}
