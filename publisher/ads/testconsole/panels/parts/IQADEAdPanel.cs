namespace Quenza.Ads.TestConsole;

/// <summary>Leads the ad of a slot through its life.</summary>
public interface IQADEAdPanel
{
    string? SlotName { get; set; }

    void Create();

    void Precache();

    void Show();

    void Hide();

    void Dispose();
}

/// <summary>A panel that stands beside others of one placement. It offers all its steps all the time.</summary>
public interface IQADESharedAdPanel
{
    void CreateForShared();

    void PrecacheForShared();

    void ShowForShared();

    void HideForShared();

    void DisposeForShared();
}
