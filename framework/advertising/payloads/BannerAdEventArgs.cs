namespace Vrelworks.Framework.Services.Advertising;

public class BannerAdEventArgs(string? stage = null) : AdEventArgsBase(AdType.BannerAd, null, stage);

public class BannerAdFailedToDisplayEventArgs() : AdFailedToDisplayEventArgsBase(AdType.BannerAd, null, null, hasStage: false);

public class BannerAdFailedMemoryThresholdEventArgs(string? stage)
    : AdFailedMemoryThresholdEventArgsBase(AdType.BannerAd, null, stage, null, hasStage: true);
