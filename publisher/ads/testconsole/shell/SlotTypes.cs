namespace Quenza.Ads.TestConsole;

/// <summary>The type codes of ad slots, as used in the tree of ad slots.</summary>
internal static class SlotTypes
{
    public const string Banner = "BAN";
    public const string Prestitial = "PRE";
    public const string Interstitial = "I12";
    public const string Rewarded = "RWD";
    public const string SeveralRewarded = "RMD";
    public const string Placement = "DAP";
    public const string SeveralPlacements = "DAP_DAP";
    public const string PlacementWithInterstitial = "DAP_I12";
    public const string PlacementWithRewarded = "DAP_RWD";
    public const string CustomContent = "CC";
}
