/*
 * Fetches three texts from the getter that the dialog supplies, which must be set before Build
 * runs.
 */
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface ISunsetDialogView : INoticeWithLinkView
{
    void SetDynamicLocalizationGetter(Func<SunsetDialogLocalizationKeys, string?> getter);
}

internal sealed class SunsetDialogView : NoticeWithLinkView, ISunsetDialogView
{
    private Func<SunsetDialogLocalizationKeys, string?> _getText = null!;

    public void SetDynamicLocalizationGetter(Func<SunsetDialogLocalizationKeys, string?> getter) => _getText = getter;

    /// <summary>
    /// There is no key for a subheader; null makes BuildNoticeWindow leave that text out.
    /// </summary>
    protected override UiBuilder Build() => BuildNoticeWindow(
        _getText(SunsetDialogLocalizationKeys.Header),
        null,
        _getText(SunsetDialogLocalizationKeys.Body),
        _getText(SunsetDialogLocalizationKeys.LinkText));
}
