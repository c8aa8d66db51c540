namespace Quenza.Ads.TestConsole;

/// <summary>The steps in the life of an ad, for which a panel has buttons.</summary>
[Flags]
public enum PanelSteps
{
    None = 0,
    Create = 1,
    Precache = 2,
    Show = 4,
    Hide = 8,
    Dispose = 16,
}
