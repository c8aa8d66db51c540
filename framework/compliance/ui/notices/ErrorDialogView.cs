using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface IErrorDialogView : IDialogView
{
    event EventHandler? OnDismiss;

    void SetErrorType(ErrorType errorType);
}

internal sealed class ErrorDialogView : ViewAbstract, IErrorDialogView
{
    private ErrorType _errorType;

    public event EventHandler? OnDismiss;

    public void SetErrorType(ErrorType errorType) => _errorType = errorType;

    protected override UiBuilder Build()
    {
        var (title, body, ok) = _errorType == ErrorType.ConnectionError
            ? (LocalizationKeys.Connection_Error_Title, LocalizationKeys.Connection_Error_Body, LocalizationKeys.Connection_Error_Ok)
            : (LocalizationKeys.Error_Title, LocalizationKeys.Error_Body, LocalizationKeys.Error_Ok);
        return Message(Text(title), Text(body), Text(ok), () => OnDismiss?.Invoke(this, EventArgs.Empty));
    }
}
