namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>What the player sees of a dialog. It serves all dialogs of its kind, one after another.</summary>
public interface IDialogView : ILocalizationView
{
    void SetRootViewController(IDialogRootViewController? dialogRootViewController);

    void Initialize();

    /// <summary>Shows the view, which follows the language from here on.</summary>
    void Show();

    void Dismiss();

    /// <summary>Clears the place for the next view.</summary>
    void Reset();
}

/// <summary>The view of a dialog that somebody else draws.</summary>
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
