namespace Quenza.Ads.TestConsole;

/// <summary>The actions for testing an ad. A test panel has a button for each action that its kind of ad supports.</summary>
[Flags]
public enum PanelActions
{
    None = 0,
    Create = 1,
    Precache = 2,
    Show = 4,
    Hide = 8,
    Dispose = 16,
}
