namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A screen on the way to the player's data. Each raises only what its buttons are for.</summary>
public interface IShowPersonalDataDialogView : IDialogView
{
    event EventHandler? OnDismiss;

    event EventHandler<string>? OnSubmitEmail
    {
        add { }
        remove { }
    }

    /// <summary>Raised with the address that the player has written, if it is one.</summary>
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

    /// <param name="email">Where e-mail is sent, if that is known.</param>
    /// <param name="isRefused">Whether what was written before could not be used.</param>
    void SetEmail(string? email, bool isRefused);
}
