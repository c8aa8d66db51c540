/*
 * Passes the caller's text getter on to the view; handling of the view's events comes from
 * NoticeWithLinkDialog.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>
/// Keys with which the view asks the getter for its texts. The getter may return null for a key.
/// </summary>
public enum PolicyChangeDialogLocalizationKeys
{
    Header = 0,
    Subheader = 1,
    Body = 2,
    LinkText = 3,
}

public readonly record struct PolicyChangeDialogOptions(
    Func<PolicyChangeDialogLocalizationKeys, string?> DynamicLocalizationGetter) : IDialogOptions;

/// <summary>Notifies the player of changed terms or policies.</summary>
public sealed class PolicyChangeDialog : NoticeWithLinkDialog<IPolicyChangeDialogView, PolicyChangeDialogOptions>
{
    public override IDialogView InitializeView() => RootViewController.GetPolicyChangeDialogView();

    public override void Initialize()
    {
        base.Initialize();
        View.SetDynamicLocalizationGetter(Options.DynamicLocalizationGetter);
    }
}
