using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Debugging;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk.Pallix;

/// <summary>Base class for the settings of an experiment. Reads them from the variables of the player's variant.</summary>
/// <remarks>The getters return the caller's default if a variable is missing or malformed.</remarks>
public abstract class PallixDataAbstract
{
    /// <summary>The variant of players who are excluded from an experiment.</summary>
    public const string VariantHoldout = "holdout";

    /// <summary>The variant of the control group, which sees no change.</summary>
    public const string VariantControl = "control";

    private readonly Dictionary<Type, object?> _cachedJsonValues = [];
    private PallixAssignment? _pallixAssignmentResult;

    protected PallixDataAbstract() => logger = Logger.Factory.Create(GetType());

    private delegate bool TryParse<T>(string text, out T value);

    public virtual string? Experiment => _pallixAssignmentResult?.Experiment;

    public virtual string? Variant => _pallixAssignmentResult?.Variant;

    protected Logger logger { get; }

    public static T FromAssigmentResult<T>(PallixAssignment pallixAssignmentResult)
        where T : PallixDataAbstract, new()
    {
        ArgumentNullException.ThrowIfNull(pallixAssignmentResult);
        var settings = new T();
        settings.SetAssignmentResult(pallixAssignmentResult);
        return settings;
    }

    public void SetAssignmentResult(PallixAssignment pallixAssignmentResult) => _pallixAssignmentResult = pallixAssignmentResult;

    /// <summary>
    /// Creates a copy of these settings whose values can be overridden for debugging. Returns false if the program does not support this.
    /// </summary>
    public bool TryCreateDebugWith<TDebuggable, TParent>([NotNullWhen(true)] out TDebuggable? debuggable)
        where TParent : PallixDataAbstract
        where TDebuggable : IPallixDebuggable<TParent> => DebuggableUtils.TryCreateDebugWith(this, out debuggable);

    public override string ToString() => $"{GetType().Name}(Experiment={Experiment}, Variant={Variant})";

    protected bool GetBool(string key, bool defaultValue) => ParseVariable(key, defaultValue, "boolean", bool.TryParse);

    protected int GetInt(string key, int defaultValue) => ParseVariable(
        key,
        defaultValue,
        "integer",
        static (string text, out int value) => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out value));

    protected float GetFloat(string key, float defaultValue) => ParseVariable(
        key,
        defaultValue,
        "float",
        static (string text, out float value) => float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out value));

    protected string? GetString(string key, string? defaultValue) => FindVariable(key) ?? defaultValue;

    /// <summary>
    /// Returns the object that an experiment variable contains as JSON, and caches it. Use only one key for each type, because the cache
    /// ignores the key.
    /// </summary>
    protected T? GetCachedObject<T>(string key, T? defaultValue)
        where T : class, new()
    {
        if (_cachedJsonValues.TryGetValue(typeof(T), out var cachedValue))
        {
            return (T?)cachedValue;
        }

        var json = FindVariable(key);
        var parsedObject = string.IsNullOrEmpty(json) ? defaultValue : ParseObject(key, json, defaultValue);
        _cachedJsonValues[typeof(T)] = parsedObject;
        return parsedObject;
    }

    private T? ParseObject<T>(string key, string json, T? defaultValue)
        where T : class, new()
    {
        try
        {
            var parsedObject = new T();
            if (parsedObject is not IJsonSerializable<T> jsonSerializable)
            {
                return RecordJson.Read<T>(json);
            }

            // The result is ignored, because the values before an error in the JSON are still used.
            jsonSerializable.FromJson(json);
            return parsedObject;
        }
        catch (Exception e)
        {
            logger.Error($"Cannot deserialize Pallix variant '{Variant}' key '{key}'. Error: {e.Message}", e);
            return defaultValue;
        }
    }

    private string? FindVariable(string key) => _pallixAssignmentResult?.Variables?.GetValueOrDefault(key);

    private T ParseVariable<T>(string key, T defaultValue, string typeName, TryParse<T> parse)
    {
        if (FindVariable(key) is not { } variableText)
        {
            logger.Error($"Assignment '{Variant}' does not have '{key}' key.");
            return defaultValue;
        }

        if (parse(variableText, out var parsedValue))
        {
            return parsedValue;
        }

        logger.Error($"Assignment '{Variant}' key '{key}' value could not convert to {typeName} value: '{variableText}'");
        return defaultValue;
    }
}
