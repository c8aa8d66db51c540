/*
 * Gives derived views a common notice window and reports closing and taps on the link through
 * separate events, so that a listener can tell them apart.
 */
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface INoticeWithLinkView : IDialogView
{
    event EventHandler? OnDismiss;

    event EventHandler? OnTapLink;
}

internal abstract class NoticeWithLinkView : ViewAbstract, INoticeWithLinkView
{
    public event EventHandler? OnDismiss;

    public event EventHandler? OnTapLink;

    /// <summary>
    /// Null texts become empty strings, and a null or empty subheader adds no main text.
    /// </summary>
    protected UiBuilder BuildNoticeWindow(string? header, string? subheader, string? body, string? linkText)
    {
        var linkButton = Ui.Button(linkText ?? "", Styles.Green).OnClick(() => OnTapLink?.Invoke(this, EventArgs.Empty));
        return Window(
            header ?? "",
            onClose: () => OnDismiss?.Invoke(this, EventArgs.Empty),
            string.IsNullOrEmpty(subheader) ? null : MainText(subheader),
            LongText(body ?? ""),
            Ui.DialogButtons(linkButton));
    }
}
