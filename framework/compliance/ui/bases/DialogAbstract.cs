/*
 * Lays typed members over the untyped ones of DialogBaseAbstract. The base keeps the only
 * reference to the view and options, which View and Options cast on each read, while a result goes
 * out on a typed event and then an untyped one. A dismissal has its own event and carries no
 * result.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Base class of dialogs with their own types of view, options and result.</summary>
public abstract class DialogAbstract<TView, TOptions, TResult> : DialogBaseAbstract, IDialog<TView, TOptions, TResult>
    where TView : IDialogView
    where TOptions : struct, IDialogOptions
    where TResult : struct, IDialogResult
{
    public new event EventHandler<TResult>? OnResult;

    public new TView View => (TView)base.View!;

    /// <summary>
    /// Unboxes the stored options, so reading this before SetOptions throws a
    /// NullReferenceException, and options of another type throw an InvalidCastException.
    /// </summary>
    public new TOptions Options => (TOptions)base.Options!;

    public void SetOptions(TOptions options) => base.SetOptions(options);

    protected virtual void DispatchResult(TResult result)
    {
        OnResult?.Invoke(this, result);
        // Without the base qualifier this would pick the typed overload and call itself endlessly.
        base.DispatchResult(result);
    }
}

/// <summary>Base class of dialogs that the player can close without completing them.</summary>
public abstract class DialogDismissibleAbstract<TView, TOptions, TResult> : DialogAbstract<TView, TOptions, TResult>, IDialogDismissible
    where TView : IDialogView
    where TOptions : struct, IDialogOptions
    where TResult : struct, IDialogResult
{
    public event EventHandler? OnDismissed;

    public virtual void PreDismiss()
    {
    }

    public virtual void PostDismiss()
    {
    }

    public virtual void ForceDismiss() => DispatchDismissed();

    protected virtual void DispatchDismissed() => OnDismissed?.Invoke(this, EventArgs.Empty);
}
