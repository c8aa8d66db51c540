/*
 * Declares and implements the view for an error with a title, a body and a confirmation text. The
 * type is stored first and read in Build, so setting it later does not change a window already
 * built.
 */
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

    /// <summary>
    /// ConnectionError has its own texts; Default and CMPDialogCannotShow both get the general
    /// ones.
    /// </summary>
    protected override UiBuilder Build() => _errorType == ErrorType.ConnectionError
        ? BuildErrorWindow(LocalizationKeys.Connection_Error_Title, LocalizationKeys.Connection_Error_Body, LocalizationKeys.Connection_Error_Ok)
        : BuildErrorWindow(LocalizationKeys.Error_Title, LocalizationKeys.Error_Body, LocalizationKeys.Error_Ok);

    private UiBuilder BuildErrorWindow(string titleKey, string bodyKey, string okKey) =>
        MessageWindow(Text(titleKey), Text(bodyKey), Text(okKey), () => OnDismiss?.Invoke(this, EventArgs.Empty));
}
