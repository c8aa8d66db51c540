namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Draws the window of a dialog. The same view is used by all dialogs of its type, one after another.</summary>
public interface IDialogView : ILocalizationView
{
    void SetRootViewController(IDialogRootViewController? dialogRootViewController);

    void Initialize();

    /// <summary>Makes the view visible. While it is visible, its texts are updated when the language changes.</summary>
    void Show();

    void Dismiss();

    /// <summary>Removes the window and detaches the view from the root view, so that another view can be shown.</summary>
    void Reset();
}

/// <summary>An empty view for dialogs that the consent platform draws itself.</summary>
public readonly record struct NoView : IDialogView
{
    public bool IsVisible => false;

    public void Localize(ILocalization localization)
    {
    }

    public void SetRootViewController(IDialogRootViewController? dialogRootViewController)
    {
    }

    public void Initialize()
    {
    }

    public void Show()
    {
    }

    public void Dismiss()
    {
    }

    public void Reset()
    {
    }
}
