/*
 * Holds the event data for interstitial and prestitial ads: general events, failures to display or
 * load, and, for interstitials, a failed memory threshold. Each constructor fixes the ad type and
 * forwards the stage, slot name or error message it receives to a shared base class. The
 * interstitial classes keep the surface name themselves, and the prestitial classes have none.
 */
namespace Vrelworks.Framework.Services.Advertising;

public class InterstitialAdEventArgs(string? surfaceName, string? slotName, string? stage) : AdEventArgsBase(AdType.InterstitialAd, slotName, stage)
{
    /// <summary>
    /// With two strings the second is the stage. With three, the slot name takes second place and
    /// the stage moves to third.
    /// </summary>
    public InterstitialAdEventArgs(string? surfaceName, string? stage = null)
        : this(surfaceName, slotName: null, stage)
    {
    }

    public string? SurfaceName => surfaceName;
}

public class InterstitialAdFailedToDisplayEventArgs : AdFailedToDisplayEventArgsBase
{
    public InterstitialAdFailedToDisplayEventArgs(string? surfaceName)
        : base(AdType.InterstitialAd, errorMessage: null) => SurfaceName = surfaceName;

    /// <summary>
    /// The stage has no default, so a call with only a surface name goes to the shorter
    /// constructor. To give a message without a stage, pass null as the stage.
    /// </summary>
    public InterstitialAdFailedToDisplayEventArgs(string? surfaceName, string? stage, string? errorMessage = null)
        : base(AdType.InterstitialAd, stage, errorMessage) => SurfaceName = surfaceName;

    public string? SurfaceName { get; }
}

public class InterstitialAdFailedToLoadEventArgs : AdFailedToLoadEventArgsBase
{
    public InterstitialAdFailedToLoadEventArgs(string? surfaceName)
        : base(AdType.InterstitialAd, errorMessage: null) => SurfaceName = surfaceName;

    public InterstitialAdFailedToLoadEventArgs(string? surfaceName, string? stage, string? errorMessage = null)
        : base(AdType.InterstitialAd, stage, errorMessage) => SurfaceName = surfaceName;

    public string? SurfaceName { get; }
}

public class InterstitialAdFailedMemoryThresholdEventArgs : AdFailedMemoryThresholdEventArgsBase
{
    public InterstitialAdFailedMemoryThresholdEventArgs(string? surfaceName)
        : base(AdType.InterstitialAd, errorMessage: null) => SurfaceName = surfaceName;

    public InterstitialAdFailedMemoryThresholdEventArgs(string? surfaceName, string? stage)
        : this(surfaceName, slotName: null, stage)
    {
    }

    /// <summary>
    /// Three positional strings mean surface, slot and stage here, whereas in the display and load
    /// failure classes above the third string is the error message.
    /// </summary>
    public InterstitialAdFailedMemoryThresholdEventArgs(string? surfaceName, string? slotName, string? stage, string? errorMessage = null)
        : base(AdType.InterstitialAd, slotName, stage, errorMessage) => SurfaceName = surfaceName;

    public string? SurfaceName { get; }
}

public class PrestitialAdEventArgs(string? stage = null) : AdEventArgsBase(AdType.PrestitialAd, stage);

public class PrestitialAdFailedToDisplayEventArgs : AdFailedToDisplayEventArgsBase
{
    public PrestitialAdFailedToDisplayEventArgs()
        : base(AdType.PrestitialAd, errorMessage: null)
    {
    }

    /// <summary>
    /// A single string is taken as the stage, not as the error message.
    /// </summary>
    public PrestitialAdFailedToDisplayEventArgs(string? stage, string? errorMessage = null)
        : base(AdType.PrestitialAd, stage, errorMessage)
    {
    }
}

public class PrestitialAdFailedToLoadEventArgs : AdFailedToLoadEventArgsBase
{
    public PrestitialAdFailedToLoadEventArgs()
        : base(AdType.PrestitialAd, errorMessage: null)
    {
    }

    public PrestitialAdFailedToLoadEventArgs(string? stage, string? errorMessage = null)
        : base(AdType.PrestitialAd, stage, errorMessage)
    {
    }
}
