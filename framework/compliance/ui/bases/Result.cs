namespace Vrelworks.Framework.Services.Compliance.UI;

public enum ResultType
{
    /// <summary>The player has gone through with it.</summary>
    Success = 0,

    /// <summary>News on the way; the dialog stays open and reports again.</summary>
    Deferred = 1,

    /// <summary>The player has left without going through with it.</summary>
    Dismissed = 2,

    /// <summary>The question could not be put, so there is no answer.</summary>
    Error = 3,
}

/// <summary>What a dialog reports.</summary>
public interface IDialogResult
{
    ResultType ResultType { get; }
}

/// <summary>What a dialog of one kind reports.</summary>
/// <remarks>The default value of a result reads as a success, so failures are always made with <see cref="Error"/>.</remarks>
public interface IDialogResult<TSelf> : IDialogResult
    where TSelf : struct, IDialogResult<TSelf>
{
    static abstract TSelf Error();
}

/// <summary>The outcome of a dialog that asks nothing more than yes or no.</summary>
public readonly record struct Result(ResultType ResultType) : IDialogResult<Result>
{
    public static Result Success() => new(ResultType.Success);

    public static Result Dismissed() => new(ResultType.Dismissed);

    public static Result Error() => new(ResultType.Error);
}
