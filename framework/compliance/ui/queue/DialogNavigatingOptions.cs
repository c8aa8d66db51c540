namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Options for how the dialog manager proceeds after a dialog has returned its result and before it opens the next one.</summary>
[Flags]
public enum DialogNavigatingOptions : uint
{
    None = 0,

    /// <summary>If there is no Internet connection, shows an error and reopens the dialog instead of reporting the result.</summary>
    CheckConnectivityBeforeResult = 1,

    /// <summary>After this dialog has closed, the queue pauses until another dialog is added.</summary>
    DontExecuteQueueAfterDismiss = 2,
}
