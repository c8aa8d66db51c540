namespace Vrelworks.Framework.Services.Advertising;

public class BannerAdEventArgs(string? stage = null) : AdEventArgsBase(AdType.BannerAd, stage);

public class BannerAdFailedToDisplayEventArgs : AdFailedToDisplayEventArgsBase
{
    public BannerAdFailedToDisplayEventArgs()
        : base(AdType.BannerAd, null, null, hasStage: false)
    {
    }

    public BannerAdFailedToDisplayEventArgs(string? stage)
        : base(AdType.BannerAd, stage, null, hasStage: true)
    {
    }
}

public class BannerAdFailedMemoryThresholdEventArgs : AdFailedMemoryThresholdEventArgsBase
{
    public BannerAdFailedMemoryThresholdEventArgs()
        : base(AdType.BannerAd, null, null, null, hasStage: false)
    {
    }

    public BannerAdFailedMemoryThresholdEventArgs(string? stage)
        : base(AdType.BannerAd, null, stage, null, hasStage: true)
    {
    }
}
