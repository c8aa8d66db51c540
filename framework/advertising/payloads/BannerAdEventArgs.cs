namespace Vrelworks.Framework.Services.Advertising;

public class BannerAdEventArgs(string? stage = null) : AdEventArgsBase(AdType.BannerAd, stage);

public class BannerAdFailedToDisplayEventArgs : AdFailedToDisplayEventArgsBase
{
    public BannerAdFailedToDisplayEventArgs()
        : base(AdType.BannerAd, null)
    {
    }

    public BannerAdFailedToDisplayEventArgs(string? stage)
        : base(AdType.BannerAd, stage, null)
    {
    }
}

public class BannerAdFailedMemoryThresholdEventArgs : AdFailedMemoryThresholdEventArgsBase
{
    public BannerAdFailedMemoryThresholdEventArgs()
        : base(AdType.BannerAd, null)
    {
    }

    public BannerAdFailedMemoryThresholdEventArgs(string? stage)
        : base(AdType.BannerAd, stage, null)
    {
    }
}
