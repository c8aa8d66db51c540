using System.Diagnostics.CodeAnalysis;
using Nexo;
using Vrelworks.Framework.Core.Collections;
using Vrelworks.Framework.Core.Exceptions;

namespace Vrelworks.Framework.Core.Context;

/// <summary>The named settings of the process: written once at start-up, then read by the services. Nothing observes them.</summary>
public class Context
{
    private static readonly Lock Gate = new();
    private static Context? _instance;
    private static int _changes;

    // Services read their settings on any thread, also while others are still written.
    private readonly Dictionary<string, KeyValueContainer<string, object?>> _contextMap = [];

    static Context() => ProcessState.OnReset(Destroy);

    private Context()
    {
    }

    /// <summary>Another number after each change of any context, so that who reads a value all the time can keep it until then.</summary>
    public static int Changes => Volatile.Read(ref _changes);

    public static Context GetInstance()
    {
        lock (Gate)
        {
            return _instance ??= new Context();
        }
    }

    public static void Destroy()
    {
        lock (Gate)
        {
            _instance = null;
            _changes++;
        }
    }

    /// <summary>Makes sure that the context exists; an existing one keeps its data unless it is to be replaced.</summary>
    public void CreateContext(string? contextKey, bool forceOverrideFlag = false)
    {
        if (string.IsNullOrEmpty(contextKey))
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.ParametersNullOrCannotBeValidated, typeof(Context), ["contextKey is null or empty"]);
        }

        lock (Gate)
        {
            if (forceOverrideFlag || !_contextMap.ContainsKey(contextKey))
            {
                _contextMap[contextKey] = new KeyValueContainer<string, object?>(contextKey);
                _changes++;
            }
        }
    }

    public bool HasContext(string? contextKey) => Find(contextKey) != null;

    public object? GetData(string? contextKey, string? dataKey)
    {
        lock (Gate)
        {
            return Find(contextKey)?.Get(dataKey);
        }
    }

    /// <summary>False when the context does not exist. A present key keeps its value unless it may be updated.</summary>
    public bool PutData(string? contextKey, string? dataKey, object? dataValue, bool updateIfExists = false)
    {
        lock (Gate)
        {
            if (string.IsNullOrEmpty(dataKey) || Find(contextKey) is not { } context)
            {
                return false;
            }

            context.Put(dataKey, dataValue, updateIfExists);
            _changes++;
            return true;
        }
    }

    public void RemoveData(string? contextKey, string? dataKey)
    {
        lock (Gate)
        {
            Find(contextKey)?.Remove(dataKey);
            _changes++;
        }
    }

    public bool ContainsData(string? contextKey, string? dataKey)
    {
        lock (Gate)
        {
            return !string.IsNullOrEmpty(dataKey) && Find(contextKey)?.Contains(dataKey) == true;
        }
    }

    public bool TryGet<TData>(string? contextKey, string? dataKey, [MaybeNullWhen(false)] out TData data) =>
        TryGet(contextKey, dataKey, out data, out _);

    /// <summary>Reads a value of exactly the asked type, or says why it cannot.</summary>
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
        if (value is TData typed)
        {
            data = typed;
            return true;
        }

        errorMessage = $"Data type is not matched with given template. Requested Type='{typeof(TData).FullName}', Actual='{value?.GetType().FullName}'.";
        return false;
    }

    private KeyValueContainer<string, object?>? Find(string? contextKey)
    {
        lock (Gate)
        {
            return string.IsNullOrEmpty(contextKey) ? null : _contextMap.GetValueOrDefault(contextKey);
        }
    }
}
