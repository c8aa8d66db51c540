namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A dialog that reports results of its own kind.</summary>
public abstract class DialogAbstract<TResult> : DialogBaseAbstract
    where TResult : struct, IDialogResult<TResult>
{
    /// <summary>Told the result, one frame after the player has given it.</summary>
    public Action<TResult>? OnResult { get; init; }

    internal override void Fail() => OnResult?.Invoke(TResult.Error());

    protected void DispatchResult(TResult result) => Report(new DialogReport(result.ResultType, () => OnResult?.Invoke(result)));
}

/// <summary>A dialog that the player can leave without a result.</summary>
public abstract class DialogDismissibleAbstract<TResult> : DialogAbstract<TResult>, IDialogDismissible
    where TResult : struct, IDialogResult<TResult>
{
    /// <summary>Runs one frame after the player has left.</summary>
    public Action? OnDismiss { get; init; }

    public void ForceDismiss() => DispatchDismissed();

    internal override void Fail()
    {
        if (OnResult == null)
        {
            OnDismiss?.Invoke();
        }

        base.Fail();
    }

    protected void DispatchDismissed() => Report(new DialogReport(null, () => OnDismiss?.Invoke()));
}
