/*
 * Provides the public check methods, which reduce a condition to a bool that is true when the
 * check passes. Each one hands that bool, a default message for its kind of check and the caller's
 * optional message to CheckForFailure. On success that method returns the default result, whose
 * null message converts to true. On failure it builds the text, logs it, calls the installed
 * callback and returns the text in the result. Execution then continues in the caller, which has
 * to test the result itself if it must not go on.
 */
namespace Quenza.Core.ErrorHandling;

/// <summary>Checks arguments and state. A failed check never throws: it logs an error and returns a failed result.</summary>
/// <remarks>
/// A successful check does not allocate, unless its message has more than two arguments. Combine several checks with <c>&amp;</c> instead
/// of <c>&amp;&amp;</c>, so that every failure is logged.
/// </remarks>
public static partial class Preconditions
{
    /// <summary>
    /// The default message is always part of the failure text, with a caller's message after it.
    /// These are public constants, so other assemblies compile the text in and keep the old one
    /// until they are rebuilt.
    /// </summary>
    public const string TrueDefaultMessage = "Statement is not true.";
    public const string FalseDefaultMessage = "Statement is not false.";
    public const string NullObjectDefaultMessage = "Object is not null when it's supposed to be null.";
    public const string NotNullObjectDefaultMessage = "Object is null when it's supposed to be not null.";
    public const string NullStructDefaultMessage = "Nullable struct is not null when it's supposed to be null.";
    public const string NotNullStructDefaultMessage = "Nullable struct is null when it's supposed to be not null.";
    public const string NullOrEmptyDefaultMessage = "String is not null or empty when it's supposed to be null or empty.";
    public const string NotNullOrEmptyDefaultMessage = "String is null or empty when it's supposed to be not null or empty.";

    /// <summary>
    /// A non-empty msg is parsed as a format string even without arguments, so literal braces in it
    /// must be doubled.
    /// </summary>
    public static PreconditionsResult True(bool b, string? msg = null) => CheckForFailure(b, TrueDefaultMessage, msg);

    /// <summary>
    /// The argument stays typed until the check fails; only then is it put into an object array and
    /// formatted. If msg is null or empty, the argument is left out of the text.
    /// </summary>
    public static PreconditionsResult True<A>(bool b, string? msg, A a) => CheckForFailure(b, TrueDefaultMessage, msg, a);

    public static PreconditionsResult True<A, B>(bool b, string? msg, A a1, B a2) => CheckForFailure(b, TrueDefaultMessage, msg, a1, a2);

    /// <summary>
    /// Serves calls with three or more arguments. The caller builds the array, and boxes value
    /// types, before b is tested, so this costs something even on success. A null args is treated
    /// as an empty array.
    /// </summary>
    public static PreconditionsResult True(bool b, string? msg, params object?[]? args) =>
        CheckForFailure(b, TrueDefaultMessage, msg, args);

    /// <summary>
    /// Passes !b, because CheckForFailure expects true for a passed check.
    /// </summary>
    public static PreconditionsResult False(bool b, string? msg = null) => CheckForFailure(!b, FalseDefaultMessage, msg);

    public static PreconditionsResult False<A>(bool b, string? msg, A a) => CheckForFailure(!b, FalseDefaultMessage, msg, a);

    public static PreconditionsResult False<A, B>(bool b, string? msg, A a1, B a2) => CheckForFailure(!b, FalseDefaultMessage, msg, a1, a2);

    public static PreconditionsResult False(bool b, string? msg, params object?[]? args) =>
        CheckForFailure(!b, FalseDefaultMessage, msg, args);

    /// <summary>
    /// For a type parameter constrained to class, == compares references, so an == operator
    /// overloaded by the actual type is not used.
    /// </summary>
    public static PreconditionsResult Null<T>(T? o, string? msg = null)
        where T : class => CheckForFailure(o == null, NullObjectDefaultMessage, msg);

    public static PreconditionsResult Null<T, A>(T? o, string? msg, A a)
        where T : class => CheckForFailure(o == null, NullObjectDefaultMessage, msg, a);

    public static PreconditionsResult Null<T, A, B>(T? o, string? msg, A a1, B a2)
        where T : class => CheckForFailure(o == null, NullObjectDefaultMessage, msg, a1, a2);

    public static PreconditionsResult Null<T>(T? o, string? msg, params object?[]? args)
        where T : class => CheckForFailure(o == null, NullObjectDefaultMessage, msg, args);

    /// <summary>
    /// The compiler does not learn from the result that o is not null, so callers still need the !
    /// operator afterwards, as EventsUtil does with its log.
    /// </summary>
    public static PreconditionsResult NotNull<T>(T? o, string? msg = null)
        where T : class => CheckForFailure(o != null, NotNullObjectDefaultMessage, msg);

    public static PreconditionsResult NotNull<T, A>(T? o, string? msg, A a)
        where T : class => CheckForFailure(o != null, NotNullObjectDefaultMessage, msg, a);

    public static PreconditionsResult NotNull<T, A, B>(T? o, string? msg, A a1, B a2)
        where T : class => CheckForFailure(o != null, NotNullObjectDefaultMessage, msg, a1, a2);

    public static PreconditionsResult NotNull<T>(T? o, string? msg, params object?[]? args)
        where T : class => CheckForFailure(o != null, NotNullObjectDefaultMessage, msg, args);

    /// <summary>
    /// T? is Nullable&lt;T&gt; here, so the comparison tests for a missing value and not for a
    /// default one: an int? that holds 0 fails this check.
    /// </summary>
    public static PreconditionsResult NullStruct<T>(T? o, string? msg = null)
        where T : struct => CheckForFailure(o == null, NullStructDefaultMessage, msg);

    public static PreconditionsResult NullStruct<T, A>(T? o, string? msg, A a)
        where T : struct => CheckForFailure(o == null, NullStructDefaultMessage, msg, a);

    public static PreconditionsResult NullStruct<T, A, B>(T? o, string? msg, A a1, B a2)
        where T : struct => CheckForFailure(o == null, NullStructDefaultMessage, msg, a1, a2);

    public static PreconditionsResult NullStruct<T>(T? o, string? msg, params object?[]? args)
        where T : struct => CheckForFailure(o == null, NullStructDefaultMessage, msg, args);

    public static PreconditionsResult NotNullStruct<T>(T? o, string? msg = null)
        where T : struct => CheckForFailure(o != null, NotNullStructDefaultMessage, msg);

    public static PreconditionsResult NotNullStruct<T, A>(T? o, string? msg, A a)
        where T : struct => CheckForFailure(o != null, NotNullStructDefaultMessage, msg, a);

    public static PreconditionsResult NotNullStruct<T, A, B>(T? o, string? msg, A a1, B a2)
        where T : struct => CheckForFailure(o != null, NotNullStructDefaultMessage, msg, a1, a2);

    public static PreconditionsResult NotNullStruct<T>(T? o, string? msg, params object?[]? args)
        where T : struct => CheckForFailure(o != null, NotNullStructDefaultMessage, msg, args);

    /// <summary>
    /// White space is not trimmed, so a string with a single space counts as not empty and fails
    /// here.
    /// </summary>
    public static PreconditionsResult NullOrEmpty(string? str, string? msg = null) =>
        CheckForFailure(string.IsNullOrEmpty(str), NullOrEmptyDefaultMessage, msg);

    public static PreconditionsResult NullOrEmpty<A>(string? str, string? msg, A a) =>
        CheckForFailure(string.IsNullOrEmpty(str), NullOrEmptyDefaultMessage, msg, a);

    public static PreconditionsResult NullOrEmpty<A, B>(string? str, string? msg, A a1, B a2) =>
        CheckForFailure(string.IsNullOrEmpty(str), NullOrEmptyDefaultMessage, msg, a1, a2);

    public static PreconditionsResult NullOrEmpty(string? str, string? msg, params object?[]? args) =>
        CheckForFailure(string.IsNullOrEmpty(str), NullOrEmptyDefaultMessage, msg, args);

    /// <summary>
    /// The exact opposite of NullOrEmpty: null and "" fail with the same default message, so the
    /// text does not tell which of them was passed, while " " passes.
    /// </summary>
    public static PreconditionsResult NotNullOrEmpty(string? str, string? msg = null) =>
        CheckForFailure(!string.IsNullOrEmpty(str), NotNullOrEmptyDefaultMessage, msg);

    public static PreconditionsResult NotNullOrEmpty<A>(string? str, string? msg, A a) =>
        CheckForFailure(!string.IsNullOrEmpty(str), NotNullOrEmptyDefaultMessage, msg, a);

    public static PreconditionsResult NotNullOrEmpty<A, B>(string? str, string? msg, A a1, B a2) =>
        CheckForFailure(!string.IsNullOrEmpty(str), NotNullOrEmptyDefaultMessage, msg, a1, a2);

    public static PreconditionsResult NotNullOrEmpty(string? str, string? msg, params object?[]? args) =>
        CheckForFailure(!string.IsNullOrEmpty(str), NotNullOrEmptyDefaultMessage, msg, args);
}
