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

/// <summary>A test panel that can be shown in a group, which tests a placement and the full-screen ads opened from it.</summary>
/// <remarks>In a group, all buttons of the panel are always enabled.</remarks>
public interface IQADESharedAdPanel
{
    void CreateForShared();

    void PrecacheForShared();

    void ShowForShared();

    void HideForShared();

    void DisposeForShared();
}
