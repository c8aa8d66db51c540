namespace Quenza.Ads.TestConsole;

/// <summary>Creates, loads, shows and disposes the ad of one slot.</summary>
public interface IQADEAdPanel
{
    string? SlotName { get; set; }

    void Create();

    void Precache();

    void Show();

    void Hide();

    void Dispose();
}

/// <summary>
/// A test panel that can be shown in a group: the panels of a placement and of the full-screen ads opened from it. All its buttons are then
/// always enabled.
/// </summary>
public interface IQADESharedAdPanel
{
    void CreateForShared();

    void PrecacheForShared();

    void ShowForShared();

    void HideForShared();

    void DisposeForShared();
}
