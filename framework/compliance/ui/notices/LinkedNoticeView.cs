/*
 * Builds a notice window for derived views and reports the player's choice through two events, one
 * for closing and one for the link button.
 */
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface ILinkedNoticeView : IDialogView
{
    event EventHandler? OnDismiss;

    event EventHandler? OnTapLink;
}

internal abstract class LinkedNoticeView : ViewAbstract, ILinkedNoticeView
{
    public event EventHandler? OnDismiss;

    public event EventHandler? OnTapLink;

    /// <summary>
    /// Null texts become empty strings, but a null or empty subheader produces no headline.
    /// </summary>
    protected UiBuilder Notice(string? header, string? subheader, string? body, string? link) => Window(
        header ?? "",
        () => OnDismiss?.Invoke(this, EventArgs.Empty),
        string.IsNullOrEmpty(subheader) ? null : Headline(subheader),
        Reading(body ?? ""),
        Ui.Answers(Ui.Button(link ?? "", Styles.Green).OnClick(() => OnTapLink?.Invoke(this, EventArgs.Empty))));
}
