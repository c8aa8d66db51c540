/*
 * Fetches four texts from the getter that the dialog supplies and lets NoticeWithLinkView build
 * the window from them.
 */
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface IPolicyChangeDialogView : INoticeWithLinkView
{
    void SetDynamicLocalizationGetter(Func<PolicyChangeDialogLocalizationKeys, string?> getter);
}

internal sealed class PolicyChangeDialogView : NoticeWithLinkView, IPolicyChangeDialogView
{
    /// <summary>
    /// Null until SetDynamicLocalizationGetter is called, which must happen before Build, as Build
    /// calls it without a check.
    /// </summary>
    private Func<PolicyChangeDialogLocalizationKeys, string?> _getText = null!;

    public void SetDynamicLocalizationGetter(Func<PolicyChangeDialogLocalizationKeys, string?> getter) => _getText = getter;

    protected override UiBuilder Build() => BuildNoticeWindow(
        _getText(PolicyChangeDialogLocalizationKeys.Header),
        _getText(PolicyChangeDialogLocalizationKeys.Subheader),
        _getText(PolicyChangeDialogLocalizationKeys.Body),
        _getText(PolicyChangeDialogLocalizationKeys.LinkText));
}
