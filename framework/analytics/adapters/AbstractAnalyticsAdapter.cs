/*
 * Gives analytics adapters a common contract, with lifecycle methods that do nothing until
 * overridden, and one way to read typed settings. The three SetConfig methods cover classes, enums
 * and a nullable bool, and pass the work to TryReadSetting, which tells a missing setting from one
 * of the wrong type. Failure is reported by the return value and an error log, so a derived class
 * decides whether to go on and sets _isReady itself.
 */
using Vrelworks.Framework.Logging;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Base class of the analytics adapters. Reads their settings from the analytics context.</summary>
public abstract class AbstractAnalyticsAdapter : IAnalyticsAdapter
{
    protected const string ParameterIsoCurrencyCode = "isoCurrencyCode";
    private const string MissingSettingMessage = "The context does not contain mandatory property '{0}'. Analytics Service will not be initialized.";
    private const string InvalidSettingMessage = "The context does not contain a valid {0}. It should be type of {1}.";

    protected readonly Logger _logger;
    protected IAnalyticsService? _service;
    protected bool _isReady;

    /// <summary>
    /// GetType() returns the concrete class, so log messages carry the derived adapter's type.
    /// </summary>
    protected AbstractAnalyticsAdapter() => _logger = Logger.Factory.Create(GetType());

    public abstract event Action? OnSessionEnding;

    public abstract event Action? OnSessionEnded;

    public abstract event Action? OnSessionCreated;

    [Flags]
    protected enum ConfigOptions
    {
        None = 0,

        /// <summary>The setting must exist.</summary>
        Required = 1,

        /// <summary>A value of the wrong type counts as null.</summary>
        Nullable = 2,
    }

    public virtual void SetService(IAnalyticsService? service) => _service = service;

    public IAnalyticsService? GetService() => _service;

    public abstract object? CreateServerRevenueEvent(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping);

    public abstract void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping);

    public abstract void TrackEvent(string eventName, IDictionary<string, string?>? eventData);

    public abstract void AddConfigFromContext(string key, Func<string?> data);

    public abstract void RemoveConfigFromContext(string key);

    public virtual void Start()
    {
    }

    public virtual void Awake()
    {
    }

    public virtual void Destroy()
    {
    }

    public bool IsReady() => _isReady;

    public abstract string GetImplementationId();

    public abstract void DestroyAnalyticsData();

    public virtual bool IsFullyiOS14Compliant() => false;

    public abstract void Enable(bool isEnabled);

    public virtual void OnServiceReady()
    {
    }

    /// <summary>
    /// Compares with the whole option instead of testing for non-zero, so a combined value counts
    /// only if all its bits are set. Checking for None gives true for every input.
    /// </summary>
    protected static bool IsOptionEnabled(ConfigOptions options, ConfigOptions optionToCheck) => (options & optionToCheck) == optionToCheck;

    /// <summary>
    /// A missing dictionary or key gives "USD", but a key that is present with a null value gives
    /// an empty string.
    /// </summary>
    protected static string GetIsoCurrencyCode(IDictionary<string, string?>? parameters) =>
        parameters != null && parameters.TryGetValue(ParameterIsoCurrencyCode, out var code) ? code ?? "" : "USD";

    /// <summary>
    /// Reads a setting of the analytics service into <paramref name="config"/>. Returns false if a required setting is missing, or if its
    /// value has the wrong type and <paramref name="options"/> does not contain <see cref="ConfigOptions.Nullable"/>.
    /// </summary>
    /// <remarks>An optional setting that is missing leaves <paramref name="config"/> unchanged.</remarks>
    protected bool SetConfigFromContext<T>(ref T? config, string contextKey, ConfigOptions options)
        where T : class => TryReadSetting(ref config, contextKey, options);

    /// <inheritdoc cref="SetConfigFromContext"/>
    protected bool SetConfigEnumFromContext<T>(ref T config, string contextKey, ConfigOptions options)
        where T : struct, Enum => TryReadSetting(ref config, contextKey, options);

    /// <inheritdoc cref="SetConfigFromContext"/>
    protected bool SetConfigBoolFromContext(ref bool? config, string contextKey, ConfigOptions options) =>
        TryReadSetting(ref config, contextKey, options);

    /// <summary>
    /// T is the nullable type itself when called for a bool, but the plain enum type when called
    /// for an enum. The caller's variable is written only on the two paths that assign it, so it
    /// keeps its default after a failure.
    /// </summary>
    private bool TryReadSetting<T>(ref T? value, string settingKey, ConfigOptions options)
    {
        var settings = Settings.GetInstance();
        if (!settings.ContainsData(AnalyticsServiceConsts.Context.Name, settingKey))
        {
            if (!IsOptionEnabled(options, ConfigOptions.Required))
            {
                return true;
            }

            _logger.Error(MissingSettingMessage, settingKey);
            return false;
        }

        // A null value does not match this pattern, so it is handled below like a value of the
        // wrong type.
        if (settings.GetData(AnalyticsServiceConsts.Context.Name, settingKey) is T setting)
        {
            value = setting;
            return true;
        }

        if (IsOptionEnabled(options, ConfigOptions.Nullable))
        {
            // The default is null for classes and for the nullable bool, but the zero value for an
            // enum.
            value = default;
            return true;
        }

        // Unwraps the nullable bool, so that the message names Boolean instead of the generic
        // Nullable type.
        var expectedType = Nullable.GetUnderlyingType(typeof(T)) ?? typeof(T);
        _logger.Error(InvalidSettingMessage, settingKey, expectedType.Name);
        return false;
    }
}
