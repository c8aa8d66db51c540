namespace Quenza.Ads.TestConsole;

/// <summary>The steps in the life cycle of an ad. Testers run each step with a button on a test panel.</summary>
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
