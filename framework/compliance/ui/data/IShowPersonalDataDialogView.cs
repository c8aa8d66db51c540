namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>
/// The view for one step of the dialog that sends players a copy of their data. Each view raises only the events of its own buttons.
/// </summary>
public interface IShowPersonalDataDialogView : IDialogView
{
    event EventHandler? OnDismiss;

    event EventHandler<string>? OnSubmitEmail
    {
        add { }
        remove { }
    }

    /// <summary>
    /// Raised when the player wants to enter the code from the e-mail. The argument is the entered e-mail address, or null if the address
    /// is invalid.
    /// </summary>
    event EventHandler<string?>? OnEnterCode
    {
        add { }
        remove { }
    }

    event EventHandler<string>? OnSubmitCode
    {
        add { }
        remove { }
    }

    event EventHandler? OnRequestNewCode
    {
        add { }
        remove { }
    }

    /// <param name="email">The e-mail address to which the code was sent, or null if unknown.</param>
    /// <param name="isRejected">Whether the player's previous input was rejected.</param>
    void SetEmail(string? email, bool isRejected);
}
