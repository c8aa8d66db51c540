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

/// <summary>A panel that is shown together with other panels of the same placement. All its steps are always available.</summary>
public interface IQADESharedAdPanel
{
    void CreateForShared();

    void PrecacheForShared();

    void ShowForShared();

    void HideForShared();

    void DisposeForShared();
}
