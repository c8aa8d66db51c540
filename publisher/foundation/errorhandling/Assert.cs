/*
 * Offers static checks that all end in DoAssert when they fail. It builds an AssertionException
 * and either passes it to the installed callback or throws it. The callback is shared by all
 * threads and guarded by a lock, and a reset of the static state removes it. With a callback
 * installed, a failed check returns normally, so code after it must cope with the condition being
 * false.
 */
using System.Collections;
using System.Globalization;
using Nexo;

namespace Quenza.Core.Util;

/// <summary>Thrown when an assertion fails.</summary>
public class AssertionException(string msg) : Exception(msg);

/// <summary>Assertions for development builds. A failed assertion throws, or calls the installed callback instead.</summary>
public sealed class Assert
{
    /// <summary>
    /// Guards reads and writes of the callback and is also held while the callback runs.
    /// </summary>
    private static readonly Lock CallbackLock = new();
    private static Action<AssertionException>? _assertCallback;

    static Assert() => StaticState.OnReset(DisableAssertCallback);

    /// <summary>
    /// Installs a callback that is called instead of throwing when an assertion fails. Only one thread at a time calls the callback.
    /// </summary>
    public static void EnableAssertCallback(Action<AssertionException> callback)
    {
        lock (CallbackLock)
        {
            _assertCallback = callback;
        }
    }

    public static void DisableAssertCallback()
    {
        lock (CallbackLock)
        {
            _assertCallback = null;
        }
    }

    public static void True(bool b, string? msg = null, params object?[] args) => RequireCondition(b, "Statement not true.", msg, args);

    public static void False(bool b, string? msg = null, params object?[] args) => RequireCondition(!b, "Statement not false.", msg, args);

    public static void Null(object? o, string? msg = null, params object?[] args) =>
        RequireCondition(o == null, "Object is not null, when it's supposed to be null.", msg, args);

    public static void NotNull(object? o, string? msg = null, params object?[] args) =>
        RequireCondition(o != null, "Object is null, when it's suppose to be not null.", msg, args);

    public static void Equal(object? expected, object? actual, string? msg = null, params object?[] args)
    {
        // Compares with Equals, so boxed numbers of different types differ: an int 1 and a long 1
        // fail the check.
        if (!Equals(expected, actual))
        {
            // The text with both values is only a default; a custom message replaces it entirely.
            DoAssert(Format("{0} expected, but {1} actual.", expected, actual), msg, args);
        }
    }

    public static void NotEqual(object? notExpected, object? actual, string? msg = null, params object?[] args)
    {
        if (Equals(notExpected, actual))
        {
            DoAssert(Format("{0} is equal to expected.", actual), msg, args);
        }
    }

    public static void Same(object? expected, object? actual, string? msg = null, params object?[] args)
    {
        // Compares references. Value types are boxed separately for each argument, so even Same(1,
        // 1) fails; use Equal for them.
        if (!ReferenceEquals(expected, actual))
        {
            DoAssert(Format("{0} expected, but is not same as {1} actual.", expected, actual), msg, args);
        }
    }

    public static void NotSame(object? expected, object? actual, string? msg = null, params object?[] args)
    {
        if (ReferenceEquals(expected, actual))
        {
            DoAssert(Format("{0} expected, but is same as {1} actual.", expected, actual), msg, args);
        }
    }

    public static void Fail(string? msg = null, params object?[] args) => DoAssert("Should not reach this point.", msg, args);

    /// <summary>Returns a coroutine that ends immediately and never fails. Checks over a period of time are not implemented.</summary>
    public static IEnumerator Becomes(object? expected, Func<object?> check, float time, string? msg = null, params object?[] args)
    {
        // Makes the method an iterator without any steps, so the check delegate is never called.
        yield break;
    }

    /// <inheritdoc cref="Becomes(object?, Func{object?}, float, string?, object?[])"/>
    public static IEnumerator Becomes(object? expected, Func<object?> check, TimeSpan time, string? msg = null, params object?[] args) =>
        Becomes(expected, check, (float)time.TotalSeconds, msg, args);

    private static void RequireCondition(bool condition, string defaultMsg, string? customMsg, object?[] args)
    {
        if (!condition)
        {
            DoAssert(defaultMsg, customMsg, args);
        }
    }

    private static void DoAssert(string defaultMessage, string? customMessage, object?[] args)
    {
        // A custom message is treated as a format string even without arguments, so literal braces
        // in it must be doubled or formatting throws a FormatException instead.
        var message = customMessage == null ? defaultMessage : Format(customMessage, args);
        var exception = new AssertionException("Assertion Failed! " + message);
        lock (CallbackLock)
        {
            if (_assertCallback != null)
            {
                // Running inside the lock keeps other threads out until the callback returns, so a
                // slow callback delays their failed assertions. The same thread can enter the lock
                // again, so the callback may call DisableAssertCallback.
                _assertCallback(exception);
                return;
            }
        }

        // Reached only without a callback, and after the lock has been released.
        throw exception;
    }

    /// <summary>
    /// The invariant culture makes messages the same on every device: 1.5 is never written as
    /// "1,5".
    /// </summary>
    private static string Format(string format, params object?[] args) => string.Format(CultureInfo.InvariantCulture, format, args);
}
