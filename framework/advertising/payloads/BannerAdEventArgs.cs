/*
 * Carries the data of three banner ad events to listeners: a general event, a failed display and a
 * failed memory threshold. Each class fixes the ad type to BannerAd and hands the optional stage
 * to its base class, and the failure classes pass a null error message.
 */
namespace Vrelworks.Framework.Services.Advertising;

public class BannerAdEventArgs(string? stage = null) : AdEventArgsBase(AdType.BannerAd, stage);

public class BannerAdFailedToDisplayEventArgs : AdFailedToDisplayEventArgsBase
{
    public BannerAdFailedToDisplayEventArgs()
        : base(AdType.BannerAd, errorMessage: null)
    {
    }

    public BannerAdFailedToDisplayEventArgs(string? stage)
        : base(AdType.BannerAd, stage, errorMessage: null)
    {
    }
}

public class BannerAdFailedMemoryThresholdEventArgs : AdFailedMemoryThresholdEventArgsBase
{
    public BannerAdFailedMemoryThresholdEventArgs()
        : base(AdType.BannerAd, errorMessage: null)
    {
    }

    public BannerAdFailedMemoryThresholdEventArgs(string? stage)
        : base(AdType.BannerAd, stage, errorMessage: null)
    {
    }
}
