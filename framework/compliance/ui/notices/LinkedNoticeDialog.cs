/*
 * Builds notices with a link button and holds the two dialogs that use them. Each dialog asks its
 * delegate for the texts by key and passes them to Notice, which builds the window and dispatches
 * the result. Nothing here opens a page: whoever receives the success result has to act on it.
 */
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A notice whose texts come from whoever shows it, with a way to read more.</summary>
public abstract class LinkedNoticeDialog : DialogAbstract<Result>
{
    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    /// <summary>
    /// Closing gives a dismissed result, the link button a success. A null header, body or link
    /// text becomes an empty string, while a null or empty subheader yields no headline at all.
    /// </summary>
    protected UiPart Notice(string? header, string? subheader, string? body, string? link) => Window(
        header ?? "",
        () => DispatchResult(Result.Dismissed()),
        string.IsNullOrEmpty(subheader) ? null : Headline(subheader),
        Reading(body ?? ""),
        Ui.Answers(Ui.Button(link ?? "", Looks.Green).OnClick(() => DispatchResult(Result.Success()))));
}

public enum PolicyChangeDialogLocalizationKeys
{
    Header = 0,
    Subheader = 1,
    Body = 2,
    LinkText = 3,
}

/// <summary>Tells of a change of terms or policy.</summary>
public sealed class PolicyChangeDialog(Func<PolicyChangeDialogLocalizationKeys, string?> getLocalization) : LinkedNoticeDialog
{
    protected override UiPart Build() => Notice(
        getLocalization(PolicyChangeDialogLocalizationKeys.Header),
        getLocalization(PolicyChangeDialogLocalizationKeys.Subheader),
        getLocalization(PolicyChangeDialogLocalizationKeys.Body),
        getLocalization(PolicyChangeDialogLocalizationKeys.LinkText));
}

public enum SunsetDialogLocalizationKeys
{
    Header = 0,
    Body = 1,
    LinkText = 2,
}

/// <summary>Says goodbye when the game is going to be closed down.</summary>
public sealed class SunsetDialog(Func<SunsetDialogLocalizationKeys, string?> getLocalization) : LinkedNoticeDialog
{
    /// <summary>
    /// The keys include no subheader, so null is passed and the headline is left out.
    /// </summary>
    protected override UiPart Build() => Notice(
        getLocalization(SunsetDialogLocalizationKeys.Header),
        null,
        getLocalization(SunsetDialogLocalizationKeys.Body),
        getLocalization(SunsetDialogLocalizationKeys.LinkText));
}
