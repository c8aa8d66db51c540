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

/// <summary>A test panel that can be shown together with the panels of other ad slots. All its buttons are then always enabled.</summary>
public interface IQADESharedAdPanel
{
    void CreateForShared();

    void PrecacheForShared();

    void ShowForShared();

    void HideForShared();

    void DisposeForShared();
}
