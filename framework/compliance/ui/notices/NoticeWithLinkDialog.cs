/*
 * Turns the two events of a notice view into results: a tap on the link becomes success, closing
 * becomes dismissed. PreOpen attaches the handlers and PreClose has to remove the same ones, or
 * they would stay attached to the view.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Base class of notices with a link. The caller provides the texts.</summary>
public abstract class NoticeWithLinkDialog<TView, TOptions> : DialogAbstract<TView, TOptions, Result>
    where TView : INoticeWithLinkView
    where TOptions : struct, IDialogOptions
{
    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    public override void PreOpen()
    {
        View.OnTapLink += HandleOnTapLink;
        View.OnDismiss += HandleOnDismiss;
    }

    public override void PreClose()
    {
        View.OnTapLink -= HandleOnTapLink;
        View.OnDismiss -= HandleOnDismiss;
    }

    private void HandleOnTapLink(object? sender, EventArgs args) => DispatchResult(Result.Success());

    private void HandleOnDismiss(object? sender, EventArgs args) => DispatchResult(Result.Dismissed());
}
