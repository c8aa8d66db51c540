using System.Diagnostics.CodeAnalysis;
using Nexo;
using Vrelworks.Framework.Core.Collections;
using Vrelworks.Framework.Core.Exceptions;

namespace Vrelworks.Framework.Core.Context;

/// <summary>
/// Stores the named settings of the process, which are written at startup and read by services. Can be used from any thread.
/// </summary>
public class Context
{
    private static readonly Lock ContextLock = new();
    private static Context? _instance;
    private static int _changeCount;

    // Accessed only while ContextLock is held, because services read their settings on any thread while others are still being written.
    private readonly Dictionary<string, KeyValueContainer<string, object?>> _contextMap = [];

    static Context() => StaticState.OnReset(Destroy);

    private Context()
    {
    }

    /// <summary>
    /// The number of changes to all contexts so far. Callers that read a value often can cache it until this number changes.
    /// </summary>
    public static int ChangeCount => Volatile.Read(ref _changeCount);

    public static Context GetInstance()
    {
        lock (ContextLock)
        {
            return _instance ??= new Context();
        }
    }

    /// <summary>Deletes all contexts.</summary>
    public static void Destroy()
    {
        lock (ContextLock)
        {
            _instance = null;
            _changeCount++;
        }
    }

    /// <summary>Creates a context. An existing context keeps its data unless <paramref name="forceOverrideFlag"/> is set.</summary>
    public void CreateContext(string? contextKey, bool forceOverrideFlag = false)
    {
        if (string.IsNullOrEmpty(contextKey))
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.ParametersNullOrCannotBeValidated, typeof(Context), ["contextKey is null or empty"]);
        }

        lock (ContextLock)
        {
            if (forceOverrideFlag || !_contextMap.ContainsKey(contextKey))
            {
                _contextMap[contextKey] = new KeyValueContainer<string, object?>(contextKey);
                _changeCount++;
            }
        }
    }

    public bool HasContext(string? contextKey) => FindContext(contextKey) != null;

    public object? GetData(string? contextKey, string? dataKey)
    {
        lock (ContextLock)
        {
            return FindContext(contextKey)?.Get(dataKey);
        }
    }

    /// <summary>
    /// Stores a value and returns whether the context exists. An existing value is kept unless <paramref name="updateIfExists"/> is set.
    /// </summary>
    public bool PutData(string? contextKey, string? dataKey, object? dataValue, bool updateIfExists = false)
    {
        lock (ContextLock)
        {
            var context = FindContext(contextKey);
            if (context == null || string.IsNullOrEmpty(dataKey))
            {
                return false;
            }

            context.Put(dataKey, dataValue, updateIfExists);
            _changeCount++;
            return true;
        }
    }

    public void RemoveData(string? contextKey, string? dataKey)
    {
        lock (ContextLock)
        {
            FindContext(contextKey)?.Remove(dataKey);
            _changeCount++;
        }
    }

    public bool ContainsData(string? contextKey, string? dataKey)
    {
        lock (ContextLock)
        {
            return !string.IsNullOrEmpty(dataKey) && FindContext(contextKey)?.Contains(dataKey) == true;
        }
    }

    public bool TryGet<TData>(string? contextKey, string? dataKey, [MaybeNullWhen(false)] out TData data) =>
        TryGet(contextKey, dataKey, out data, out _);

    /// <summary>Reads a value if it has the requested type. Otherwise returns false and an error message.</summary>
    public bool TryGet<TData>(string? contextKey, string? dataKey, [MaybeNullWhen(false)] out TData data, out string? errorMessage)
    {
        data = default;
        errorMessage = null;
        if (!HasContext(contextKey))
        {
            errorMessage = $"Context '{contextKey}' is not found.";
            return false;
        }

        if (!ContainsData(contextKey, dataKey))
        {
            errorMessage = $"Context '{contextKey}' does NOT have any data '{dataKey}'.";
            return false;
        }

        var value = GetData(contextKey, dataKey);
        if (value is TData typedValue)
        {
            data = typedValue;
            return true;
        }

        errorMessage = "Data type is not matched with given template. "
            + $"Requested Type='{typeof(TData).FullName}', Actual='{value?.GetType().FullName}'.";
        return false;
    }

    private KeyValueContainer<string, object?>? FindContext(string? contextKey)
    {
        lock (ContextLock)
        {
            return string.IsNullOrEmpty(contextKey) ? null : _contextMap.GetValueOrDefault(contextKey);
        }
    }
}
