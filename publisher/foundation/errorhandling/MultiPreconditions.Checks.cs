/*
 * Mirrors the check methods of Preconditions as instance methods that also remember failures. Each
 * method first runs the static check of the same name, which logs a failure and calls the
 * callback, and then passes the result to CheckForFailure, which counts it and stores its message.
 * A failure does not stop later checks, so a caller runs all of them on one instance and reads
 * IsSuccessful, ErrorMessage or AsPreconditionsResult at the end. These methods change the
 * struct's fields, so they must be called on the same variable and not on a copy.
 */
namespace Quenza.Core.ErrorHandling;

/// <content>
/// The same checks as in <see cref="Preconditions"/>. The messages of failed checks are added to <see cref="ErrorMessage"/>.
/// </content>
public partial struct MultiPreconditions
{
    /// <summary>
    /// A passed check returns a result with a null message, and CheckForFailure then leaves the
    /// count and the collected text unchanged.
    /// </summary>
    public PreconditionsResult True(bool b, string? msg = null) => CheckForFailure(Preconditions.True(b, msg));

    public PreconditionsResult True<A>(bool b, string? msg, A a) => CheckForFailure(Preconditions.True(b, msg, a));

    /// <summary>
    /// With b false, msg "{0} &gt; {1}" and the arguments 5 and 3, the text added is "Precondition
    /// Failed! Statement is not true. 5 &gt; 3".
    /// </summary>
    public PreconditionsResult True<A, B>(bool b, string? msg, A a1, B a2) => CheckForFailure(Preconditions.True(b, msg, a1, a2));

    public PreconditionsResult True(bool b, string? msg, params object?[]? args) => CheckForFailure(Preconditions.True(b, msg, args));

    public PreconditionsResult False(bool b, string? msg = null) => CheckForFailure(Preconditions.False(b, msg));

    public PreconditionsResult False<A>(bool b, string? msg, A a) => CheckForFailure(Preconditions.False(b, msg, a));

    public PreconditionsResult False<A, B>(bool b, string? msg, A a1, B a2) => CheckForFailure(Preconditions.False(b, msg, a1, a2));

    public PreconditionsResult False(bool b, string? msg, params object?[]? args) => CheckForFailure(Preconditions.False(b, msg, args));

    /// <summary>
    /// The returned result describes this check alone. It converts to true if o is null, even when
    /// an earlier check on this instance has failed; IsSuccessful covers them all.
    /// </summary>
    public PreconditionsResult Null<T>(T? o, string? msg = null)
        where T : class => CheckForFailure(Preconditions.Null(o, msg));

    public PreconditionsResult Null<T, A>(T? o, string? msg, A a)
        where T : class => CheckForFailure(Preconditions.Null(o, msg, a));

    public PreconditionsResult Null<T, A, B>(T? o, string? msg, A a1, B a2)
        where T : class => CheckForFailure(Preconditions.Null(o, msg, a1, a2));

    public PreconditionsResult Null<T>(T? o, string? msg, params object?[]? args)
        where T : class => CheckForFailure(Preconditions.Null(o, msg, args));

    /// <summary>
    /// The result can guard a dependent check: joined with &amp;&amp;, a second check that uses o
    /// is skipped when o is null, and only the null failure is collected.
    /// </summary>
    public PreconditionsResult NotNull<T>(T? o, string? msg = null)
        where T : class => CheckForFailure(Preconditions.NotNull(o, msg));

    public PreconditionsResult NotNull<T, A>(T? o, string? msg, A a)
        where T : class => CheckForFailure(Preconditions.NotNull(o, msg, a));

    public PreconditionsResult NotNull<T, A, B>(T? o, string? msg, A a1, B a2)
        where T : class => CheckForFailure(Preconditions.NotNull(o, msg, a1, a2));

    public PreconditionsResult NotNull<T>(T? o, string? msg, params object?[]? args)
        where T : class => CheckForFailure(Preconditions.NotNull(o, msg, args));

    public PreconditionsResult NullStruct<T>(T? o, string? msg = null)
        where T : struct => CheckForFailure(Preconditions.NullStruct(o, msg));

    public PreconditionsResult NullStruct<T, A>(T? o, string? msg, A a)
        where T : struct => CheckForFailure(Preconditions.NullStruct(o, msg, a));

    public PreconditionsResult NullStruct<T, A, B>(T? o, string? msg, A a1, B a2)
        where T : struct => CheckForFailure(Preconditions.NullStruct(o, msg, a1, a2));

    public PreconditionsResult NullStruct<T>(T? o, string? msg, params object?[]? args)
        where T : struct => CheckForFailure(Preconditions.NullStruct(o, msg, args));

    /// <summary>
    /// Tests only whether a value is present, so an int? that holds 0 passes.
    /// </summary>
    public PreconditionsResult NotNullStruct<T>(T? o, string? msg = null)
        where T : struct => CheckForFailure(Preconditions.NotNullStruct(o, msg));

    public PreconditionsResult NotNullStruct<T, A>(T? o, string? msg, A a)
        where T : struct => CheckForFailure(Preconditions.NotNullStruct(o, msg, a));

    public PreconditionsResult NotNullStruct<T, A, B>(T? o, string? msg, A a1, B a2)
        where T : struct => CheckForFailure(Preconditions.NotNullStruct(o, msg, a1, a2));

    public PreconditionsResult NotNullStruct<T>(T? o, string? msg, params object?[]? args)
        where T : struct => CheckForFailure(Preconditions.NotNullStruct(o, msg, args));

    public PreconditionsResult NullOrEmpty(string? str, string? msg = null) => CheckForFailure(Preconditions.NullOrEmpty(str, msg));

    public PreconditionsResult NullOrEmpty<A>(string? str, string? msg, A a) => CheckForFailure(Preconditions.NullOrEmpty(str, msg, a));

    public PreconditionsResult NullOrEmpty<A, B>(string? str, string? msg, A a1, B a2) =>
        CheckForFailure(Preconditions.NullOrEmpty(str, msg, a1, a2));

    public PreconditionsResult NullOrEmpty(string? str, string? msg, params object?[]? args) =>
        CheckForFailure(Preconditions.NullOrEmpty(str, msg, args));

    /// <summary>
    /// Failures are not deduplicated. The same failing check run twice adds its message twice and
    /// uses two of the 16 message places; from the 17th failure on, only a count of omitted
    /// messages is updated.
    /// </summary>
    public PreconditionsResult NotNullOrEmpty(string? str, string? msg = null) => CheckForFailure(Preconditions.NotNullOrEmpty(str, msg));

    public PreconditionsResult NotNullOrEmpty<A>(string? str, string? msg, A a) =>
        CheckForFailure(Preconditions.NotNullOrEmpty(str, msg, a));

    public PreconditionsResult NotNullOrEmpty<A, B>(string? str, string? msg, A a1, B a2) =>
        CheckForFailure(Preconditions.NotNullOrEmpty(str, msg, a1, a2));

    /// <summary>
    /// The message arrives here already formatted, so args is not needed after the inner call
    /// returns.
    /// </summary>
    public PreconditionsResult NotNullOrEmpty(string? str, string? msg, params object?[]? args) =>
        CheckForFailure(Preconditions.NotNullOrEmpty(str, msg, args));
}
