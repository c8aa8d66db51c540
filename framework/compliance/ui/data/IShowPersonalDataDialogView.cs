namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The view for one step of a request for the player's data. Each view raises only the events for which it has buttons.</summary>
public interface IShowPersonalDataDialogView : IDialogView
{
    event EventHandler? OnDismiss;

    event EventHandler<string>? OnSubmitEmail
    {
        add { }
        remove { }
    }

    /// <summary>Raised with the e-mail address that the player has entered, or null if the address is invalid.</summary>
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
