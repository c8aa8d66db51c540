namespace Vrelworks.Framework.Services.Compliance.UI;

public enum ResultType
{
    /// <summary>The player has completed the dialog.</summary>
    Success = 0,

    /// <summary>An intermediate result. The dialog stays open and reports again.</summary>
    Deferred = 1,

    /// <summary>The player has closed the dialog without completing it.</summary>
    Dismissed = 2,

    /// <summary>The dialog could not be shown.</summary>
    Error = 3,
}

public interface IDialogResult
{
    ResultType ResultType { get; }
}

/// <summary>The result of one type of dialog.</summary>
/// <remarks>The default value means success, so failures must always be created with <see cref="Error"/>.</remarks>
public interface IDialogResult<TSelf> : IDialogResult
    where TSelf : struct, IDialogResult<TSelf>
{
    static abstract TSelf Error();
}

/// <summary>The result of a dialog that provides no further data.</summary>
public readonly record struct Result(ResultType ResultType) : IDialogResult<Result>
{
    public static Result Success() => new(ResultType.Success);

    public static Result Dismissed() => new(ResultType.Dismissed);

    public static Result Error() => new(ResultType.Error);
}
