/*
 * Passes the caller's text getter on to the view; NoticeWithLinkDialog turns the player's choice
 * into a result.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

public enum SunsetDialogLocalizationKeys
{
    Header = 0,
    Body = 1,
    LinkText = 2,
}

public readonly record struct SunsetDialogOptions(Func<SunsetDialogLocalizationKeys, string?> DynamicLocalizationGetter) : IDialogOptions;

/// <summary>Notifies the player that the game will be shut down.</summary>
public sealed class SunsetDialog : NoticeWithLinkDialog<ISunsetDialogView, SunsetDialogOptions>
{
    public override IDialogView InitializeView() => RootViewController.GetSunsetDialogView();

    public override void Initialize()
    {
        base.Initialize();
        // The view calls the getter while building its window, so it has to be handed over before.
        View.SetDynamicLocalizationGetter(Options.DynamicLocalizationGetter);
    }
}
