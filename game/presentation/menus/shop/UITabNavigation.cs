using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A tab bar with one selected tab.</summary>
public sealed class UITabNavigation : Component
{
    private readonly Dictionary<string, UITab> _tabs = [];

    /// <summary>Raised when a tab is selected, with the ID of the tab.</summary>
    public event Action<string>? OnTabSelected;

    /// <summary>The ID of the selected tab. Does not change when <see cref="OnTabChanged"/> shows another tab as selected.</summary>
    public string activeTabID { get; private set; } = "";

    public string GetActiveTab() => activeTabID;

    /// <summary>Adds a listener, and then calls all listeners with the current tab.</summary>
    public void AddListener(Action<string> listener)
    {
        OnTabSelected += listener;
        SafeInvoker.Raise(OnTabSelected, activeTabID);
    }

    public void SetActiveTab(string tabId)
    {
        activeTabID = tabId;
        SafeInvoker.Raise(OnTabSelected, tabId);
        _tabs[tabId].SetTab(true);
    }

    /// <summary>Shows a tab as selected without raising <see cref="OnTabSelected"/>, because the caller fills the list itself.</summary>
    public void OnTabChanged(string id)
    {
        DeactiveAllTabs();
        _tabs[id].SetTab(true);
    }

    public void DeactiveAllTabs()
    {
        foreach (var tab in _tabs.Values)
        {
            tab.SetTab(false);
        }
    }

    protected override void OnCreated()
    {
        // The tabs become active only after this component, so even visible ones still count as inactive. Hidden tabs are left out.
        foreach (var tab in Object.GetAllInChildren<UITab>(includeInactive: true).FindAll(static tab => tab.Object.ActiveSelf))
        {
            _tabs.Add(tab.id, tab);
            tab.OnClickEvent += OnTabClicked;
        }

        if (_tabs.Count > 0)
        {
            DeactiveAllTabs();
            SetActiveTab(_tabs.Keys.First());
            UiUtils.Shop.OnTabChanged += OnTabChanged;
        }
    }

    protected override void OnDestroyed() => UiUtils.Shop.OnTabChanged -= OnTabChanged;

    private void OnTabClicked(UITab tab)
    {
        GameServices.PlayEffect("uitap");
        DeactiveAllTabs();
        SetActiveTab(tab.id);
    }
}
