namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A question to the player, or a notice for him, as others see it.</summary>
public interface IDialogBase
{
    /// <summary>Its name in the statistics, if it is counted.</summary>
    string? TrackEventName { get; }

    AnalyticsOptions TrackingOptions { get; }
}

/// <summary>Marks a dialog that the player can leave without an answer.</summary>
public interface IDialogDismissible : IDialogBase
{
    /// <summary>Leaves it in the player's place.</summary>
    void ForceDismiss();
}

/// <summary>Marks a dialog that only fills the time until the next one, and reports nothing.</summary>
public interface IAutoDismissibleDialog;
