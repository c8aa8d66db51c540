namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>What happens between a player's answer and the next dialog.</summary>
[Flags]
public enum DialogNavigatingOptions : uint
{
    None = 0,

    /// <summary>Without a connection the answer cannot be used: the player is told so, and the dialog comes back.</summary>
    CheckConnectivityBeforeResult = 1,

    /// <summary>After an answer the waiting dialogs wait on, until another one is added.</summary>
    DontExecuteQueueAfterDismiss = 2,
}
