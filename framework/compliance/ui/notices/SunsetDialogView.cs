using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface ISunsetDialogView : ILinkedNoticeView
{
    void SetDynamicLocalizationGetter(Func<SunsetDialogLocalizationKeys, string?> getter);
}

internal sealed class SunsetDialogView : LinkedNoticeView, ISunsetDialogView
{
    private Func<SunsetDialogLocalizationKeys, string?> _getText = null!;

    public void SetDynamicLocalizationGetter(Func<SunsetDialogLocalizationKeys, string?> getter) => _getText = getter;

    protected override UiBuilder Build() => BuildNoticeWindow(
        _getText(SunsetDialogLocalizationKeys.Header),
        null,
        _getText(SunsetDialogLocalizationKeys.Body),
        _getText(SunsetDialogLocalizationKeys.LinkText));
}
