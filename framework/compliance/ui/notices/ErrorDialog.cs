using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public enum ErrorType
{
    Default = 0,
    ConnectionError = 1,
    CMPDialogCannotShow = 2,
}

/// <summary>Says that something has gone wrong, and what the player can do.</summary>
public sealed class ErrorDialog(ErrorType errorType) : DialogDismissibleAbstract<Result>
{
    public override string TrackEventName => "error";

    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.OnDismiss;

    protected override UiPart Build()
    {
        var (title, body, ok) = errorType == ErrorType.ConnectionError
            ? (LocalizationKeys.Connection_Error_Title, LocalizationKeys.Connection_Error_Body, LocalizationKeys.Connection_Error_Ok)
            : (LocalizationKeys.Error_Title, LocalizationKeys.Error_Body, LocalizationKeys.Error_Ok);
        return Message(Text(title), Text(body), Text(ok), DispatchDismissed);
    }
}
